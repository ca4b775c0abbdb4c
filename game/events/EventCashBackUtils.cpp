#include "events/EventCashBackUtils.h"
#include "data/EventTables.h"
#include "engine/Context.h"
#include "framework/EventUtils.h"
#include "framework/RedDotUtils.h"
#include "player/ItemUtils.h"
#include "player/ServerManager.h"
#include "shop/ShopUtils.h"
#include <algorithm>

class EventCashBackReceiveInfo : public LadderReceiveInfo {};
class EventCashBackReceiveInfoManager : public LadderReceiveInfoManager<EventCashBackReceiveInfoManager, EventCashBackReceiveInfo> {};
SERVER_TABLE(EventCashBackReceiveInfoManager)

namespace {
struct Purchases {
    Purchases()
    {
        EventUtils::AddEventListener(EventName::PurchaseSuccess, +[] { EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshEventCashBack); });
        EventUtils::AddEventListener(EventName::RefreshEventCashBack, &EventCashBackUtils::RefreshRedDot);
    }
};
const RedDotSources::Fill redDot{ RedDotSource::EventCashBack,
    +[] {
        State<Purchases>();
        EventCashBackUtils::RefreshRedDot();
    } };
}

double EventCashBackUtils::GetCurrentConditionAmount() { return ShopUtils::GetAmountBoughtForMoney(ItemUtils::ITEM_ID_MILEAGE); }

const RewardLadder EventCashBackRewards({
    .steps =
        +[] {
            std::vector<LadderStep> steps;
            for (const MetaEventCashBackInfo* row : MetaInfoManager::metaEventCashbackInfos)
                steps.push_back({ row->level, row->conditionAmount, row->rewardItemInfos });
            return steps;
        },
    .reached = &EventCashBackUtils::GetCurrentConditionAmount,
    .isReceived = &EventCashBackReceiveInfoManager::IsReceived,
    .receive = &EventCashBackReceiveInfoManager::Receive,
    .saveReason = "EventCashBackPass",
    .change = EventName::RefreshEventCashBack,
});

void EventCashBackUtils::RefreshRedDot() { RedDotUtils::ChangeValue(RedDotUtils::EVENT_CASH_BACK, EventCashBackRewards.CanReceiveAny()); }

std::vector<LadderStep> EventCashBackUtils::GetListedSteps()
{
    std::vector<LadderStep> steps = EventCashBackRewards.GetSteps();
    const auto reached = std::ranges::count_if(steps, [bought = GetCurrentConditionAmount()](const LadderStep& step) { return step.need <= bought; });
    const auto& rows = MetaInfoManager::metaEventCashbackInfos;
    std::erase_if(steps, [&](const LadderStep& step) { return (*std::ranges::find(rows, step.id, &MetaEventCashBackInfo::level))->appearLevel > reached; });
    return steps;
}

#include "events/EventNewbieMissionUtils.h"
#include "battle/StageUtils.h"
#include "data/ShopTables.h"
#include "dungeons/ContentsUtils.h"
#include "engine/Context.h"
#include "engine/Format.h"
#include "engine/Rounding.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/LocalUtils.h"
#include "framework/NumberUtils.h"
#include "framework/RedDotUtils.h"
#include "growth/PromotionUtils.h"
#include "player/Deeds.h"
#include "player/ItemUtils.h"
#include "player/PlayerInfo.h"
#include "player/PlayerUtils.h"
#include "player/RewardUtils.h"
#include "player/UserUtils.h"
#include "shop/ShopUtils.h"
#include "social/OwnProfiles.h"
#include "start/GameStart.h"
#include <algorithm>

using enum EventNewbieMissionType;
using namespace EventNewbieMissionUtils;

class EventNewbieMissionProgressInfo : public ServerInfo {
public:
    EventNewbieMissionType newbieMissionType{};
    Saved<double> progress;
    FIELDS(ServerInfo, newbieMissionType, progress)
};
class EventNewbieMissionProgressInfoManager
    : public ServerManager<EventNewbieMissionProgressInfoManager, EventNewbieMissionProgressInfo, &EventNewbieMissionProgressInfo::newbieMissionType> {};
class EventNewbieMissionReceiveInfo : public ServerInfo {
public:
    int newbieMissionId = 0;
    Saved<bool> isReceive;
    FIELDS(ServerInfo, newbieMissionId, isReceive)
};
class EventNewbieMissionReceiveInfoManager
    : public ServerManager<EventNewbieMissionReceiveInfoManager, EventNewbieMissionReceiveInfo, &EventNewbieMissionReceiveInfo::newbieMissionId> {};
SERVER_TABLE(EventNewbieMissionProgressInfoManager)
SERVER_TABLE(EventNewbieMissionReceiveInfoManager)

static void CountDeed(int goal, Name, double amount)
{
    if (const auto type = static_cast<EventNewbieMissionType>(goal); type == NewbieMissionWatchAD)
        EventNewbieMissionProgressInfoManager::Instance()->FindOrAdd(type).progress += amount;
    RefreshRedDots();
}
static const DeedTable counted{ DeedCounter::NewbieMissions, &CountDeed,
    { { Deed::DayBegun, "", static_cast<int>(NewbieMissionLogin) }, { Deed::AdWatched, "", static_cast<int>(NewbieMissionWatchAD) },
        { Deed::StageCleared, "", static_cast<int>(NewbieMissionStage) }, { Deed::DungeonCleared, "", static_cast<int>(NewbieMissionTower) },
        { Deed::DiamondsSpent, "", static_cast<int>(NewbieMissionUseDia) }, { Deed::GoodsBought, "", static_cast<int>(NewbieMissionUseCash) } } };
namespace {
struct Promotions {
    Promotions() { EventUtils::AddEventListener(EventName::RefreshPromotion, &RefreshRedDots); }
};
const StartSteps::Fill start{ StartStep::NewbieMissions,
    +[]() -> Task<> {
        State<Promotions>();
        RefreshRedDots();
        co_return;
    } };
}

// --- how far he is ----------------------------------------------------------------------------------------------------

const Row* EventNewbieMissionUtils::FindMetaInfo(int id) { return MetaInfoManager::metaEventNewbieMissionInfoDic.Find(id); }
std::vector<const Row*> EventNewbieMissionUtils::GetMissionsOfDay(int day)
{
    std::vector<const Row*> rows;
    for (const Row* row : MetaInfoManager::metaEventNewbieMissionInfoDicForDay.Find(day))
        if (row->id != EventNewbieId_Final)
            rows.push_back(row);
    return rows;
}

int EventNewbieMissionUtils::GetLoginDay()
{
    const auto& account = UserUtils::AccountInfo();
    return account ? static_cast<int>(GameUtils::GetTime().DayNumber() - account->create_date.DayNumber()) + 1 : 1;
}

// Jade that was bought for money and isn't in the bag. An offer that could also be had for jade counts as if that had been paid.
static double SpentCash()
{
    double bought = ShopUtils::GetAmountBoughtForMoney(ItemUtils::ITEM_ID_CASH);
    for (const MetaSpecialShopInfo* offer : MetaInfoManager::metaSpecialShopInfos)
        if (const int count = ShopUtils::GetBuyCount(offer->cashProductKeys))
            if (const MetaProductInfo* product = ShopUtils::FindMetaProductInfo(offer->productKeys); product && product->priceItemId == ItemUtils::ITEM_ID_CASH)
                bought += product->priceItemAmount * count;
    return bought - ItemUtils::GetItemAmount(ItemUtils::ITEM_ID_CASH);
}

double EventNewbieMissionUtils::GetNewbieMissionProgress(EventNewbieMissionType missionType)
{
    const PlayerInfo* player = PlayerUtils::CurrServerInfo();
    switch (missionType) {
    case NewbieMissionLogin: return GetLoginDay();
    case NewbieMissionStage: return player ? player->currentHighLevel.Get() : 0;
    case NewbieMissionPromotion: return std::max(PromotionUtils::GetMaxPromotionId(), 0);
    case NewbieMissionUseDia: return ProfileUtils::GetCondition(ProfileCondition::DiaUse, {});
    case NewbieMissionDragonDmg: return player ? player->dealRankHighScore.Get() : 0;
    case NewbieMissionTower: return ContentsTowerUtils::GetCurFloor(ContentsTowerType::Normal);
    case NewbieMissionUseCash: return SpentCash();
    default: {
        const EventNewbieMissionProgressInfo* record = EventNewbieMissionProgressInfoManager::Instance()->Find(missionType);
        return record ? record->progress.Get() : 0;
    }
    }
}
double EventNewbieMissionUtils::GetNewbieMissionProgress(const Row& row)
{
    const auto type = EnumFromName<EventNewbieMissionType>(row.missionType.Text());
    return type ? GetNewbieMissionProgress(*type) : 0;
}

std::string EventNewbieMissionUtils::GetNewbieMissionLocalText(const Row& row)
{
    const std::string text = Text(row.localId);
    const int goal = ToInteger(row.missionConditionAmount);
    switch (EnumFromName<EventNewbieMissionType>(row.missionType.Text()).value_or(NewbieMissionFinal)) {
    case NewbieMissionPromotion: {
        const MetaPromotionInfo* rank = PromotionUtils::FindMetaPromotionInfo(goal);
        return rank ? Format(text, Text(rank->localId)) : "";
    }
    case NewbieMissionStage: return Format(text, StageUtils::GetStageSimpleString(goal));
    case NewbieMissionDragonDmg: return Format(text, NumberUtils::ComputeNumberString(row.missionConditionAmount, 2));
    default: return Format(text, FormatNumber(row.missionConditionAmount, "N0"));
    }
}

// --- claiming ---------------------------------------------------------------------------------------------------------

bool EventNewbieMissionUtils::IsReceivedReward(const Row& row)
{
    const EventNewbieMissionReceiveInfo* record = EventNewbieMissionReceiveInfoManager::Instance()->Find(row.id);
    return record && record->isReceive;
}
bool EventNewbieMissionUtils::CanReceiveReward(const Row& row)
{
    return !IsReceivedReward(row) && IsDayCheck(row.day) && !row.rewardItemId.empty() && EnumFromName<EventNewbieMissionType>(row.missionType.Text())
        && GetNewbieMissionProgress(row) >= row.missionConditionAmount;
}
bool EventNewbieMissionUtils::IsAllReceived()
{
    const auto& rows = MetaInfoManager::metaEventNewbieMissionInfos;
    return rows.begin() != rows.end() && std::ranges::all_of(rows, [](const Row* row) { return IsReceivedReward(*row); });
}

void EventNewbieMissionUtils::ReceiveReward(const Row& row)
{
    if (!CanReceiveReward(row))
        return;
    if (row.id != EventNewbieId_Final)
        EventNewbieMissionProgressInfoManager::Instance()->FindOrAdd(NewbieMissionFinal).progress += 1;
    EventNewbieMissionReceiveInfoManager::Instance()->FindOrAdd(row.id).isReceive = true;
    RewardUtils::Give(JoinAmounts(row.rewardItemId, row.rewarditemAmount), "newbieReward", { .depthTag = UIUtils::DEPTH_40 });
    RefreshRedDots();
    EventUtils::TriggerEventListener(EventName::RefreshNewbieMission);
}

void EventNewbieMissionUtils::RefreshRedDots()
{
    const Row* last = FindMetaInfo(EventNewbieId_Final);
    bool isAny = last && CanReceiveReward(*last);
    for (int day = 1; day <= EventNewbieMaxDay; day++) {
        const bool isOn = IsDayCheck(day) && std::ranges::any_of(GetMissionsOfDay(day), [](const Row* row) { return CanReceiveReward(*row); });
        RedDotUtils::ChangeValue(RedDotUtils::DayTag(RedDotUtils::EVENT_NEWBIE_MISSION_DAY, day), isOn);
        isAny |= isOn;
    }
    RedDotUtils::ChangeValue(RedDotUtils::EVENT_NEWBIE_MISSION_ANY, isAny);
}

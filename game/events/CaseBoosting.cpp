#include "events/CaseBoosting.h"
#include "data/ShopTables.h"
#include "displays/ItemDisplay.h"
#include "displays/RewardTrackDisplay.h"
#include "engine/Format.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "events/EventBoostingUtils.h"
#include "events/EventContentUtils.h"
#include "events/EventsPopup.h"
#include "framework/EventUtils.h"
#include "framework/GaugeDisplay.h"
#include "framework/LocalUtils.h"
#include "framework/RemainTimer.h"
#include "framework/SlotGenerator.h"
#include "framework/TimerUtils.h"
#include "framework/UIButton.h"
#include "framework/UITabGroup.h"
#include "quests/TutorialEffect.h"
#include "shop/ShopUtils.h"
#include <algorithm>
#include <cmath>

COMPONENT(BoostingBuffSlot)
COMPONENT(BoostingBuffIconSlot)
COMPONENT(BoostingPassSlot)
COMPONENT(CaseBoosting)

static constexpr const char* pagePath = "templates/events/BoostingPage";
static const NeededTemplates templates{ [] { return std::vector{ NeededTemplate::With<CaseBoosting>(pagePath) }; } };
static const EventPages::Fill page{ EventPage::EventBoosting,
    +[]() -> EventPageInfo {
        const bool hasNormal = BoostingPassRewards.IsAllReceived(), hasPremium = BoostingPassPremiumRewards.IsAllReceived();
        const bool isRewardWaiting = EventBoostingUtils::IsPassRewardWaiting();
        return { .path = pagePath,
            .lockId = "MainUI_BoostingEvent",
            .isAllReceived = hasNormal && (hasPremium || !EventBoostingUtils::IsPremiumPurchased()),
            .hasRedDot = !EventBoostingUtils::IsNormalBoostOn() || isRewardWaiting,
            .outlastsEvent = isRewardWaiting || std::ranges::any_of(MetaInfoManager::metaEventBoostingBuffInfos, &EventBoostingUtils::IsBuffActive) };
    } };

// --- the boosts -------------------------------------------------------------------------------------------------------

void BoostingBuffSlot::OnEnabled()
{
    for (const EventName change : { EventName::RefreshBoostingMission, EventName::BuyProduct }) // the first comes each second
        EventUtils::Listen(Shown(), change, { this, &BoostingBuffSlot::Refresh });
    Refresh();
}

void BoostingBuffSlot::Refresh()
{
    const EventBoostingUtils::Row* row = EventBoostingUtils::FindBuffInfo(isPremium);
    if (!row)
        return;
    const bool isActive = EventBoostingUtils::IsBuffActive(row);
    const bool isOwned = isPremium ? EventBoostingUtils::IsPremiumPurchased() : EventBoostingUtils::IsNormalBoostOn();
    const double total = EventBoostingUtils::GetBoostTime(isPremium) > 0 ? EventBoostingUtils::GetBoostTime(isPremium) : row->boostTime;
    const double left = isOwned ? EventBoostingUtils::GetRemainBoostTime(isPremium) : total;
    const std::string status = Text(
        isActive    ? "event_boosting_buff_status_start"
        : isOwned   ? "event_boosting_buff_status_used"
        : isPremium ? "event_boosting_buff_status_purchase"
                    : "event_boosting_buff_status_stop");
    titleText->SetText(Text(isPremium ? "event_boosting_buff_premium" : "event_boosting_buff_free"));
    statusText->SetText(status);
    std::size_t place = 0;
    options->Show<BoostingBuffIconSlot>(row->boostIconPaths, [&](BoostingBuffIconSlot& slot, Name picture) {
        slot.SetInfo(picture, place < row->boostStatValues.size() ? row->boostStatValues[place] : 0);
        place++;
    });
    gauge->SetInfo(left, total);
    isActive ? gauge->ResetFillColor() : gauge->SetFillColor({ 0.5f, 0.5f, 0.5f });
    timeText->SetText(TimerUtils::GetTimeString(TimeSpan::Seconds(left), TIME_TYPE::COMMON_TIME));
    button->SetEnable(!isOwned);
    button->Get<TutorialEffectGenerator>()->SetLeads(makesStronger, !isPremium);
    const MetaProductInfo* product = isPremium ? ShopUtils::FindMetaProductInfo(row->productKey) : nullptr;
    if (price) {
        price->Object().SetActive(!isOwned && product);
        if (product) {
            price->SetInfo(product->priceItemId, product->priceItemAmount);
            button->SetRefusing(ShopUtils::ComputeBuyState(product) != BuyState::CanBuy);
        }
    }
    buttonText->Object().SetActive(isOwned || !isPremium);
    buttonText->SetText(isOwned ? status : Text("ui_start"));
}

void BoostingBuffSlot::OnClickStart()
{
    if (isPremium)
        ShopUtils::Buy(ShopUtils::FindMetaProductInfo(EventBoostingUtils::FindBuffInfo(true)->productKey));
    else
        EventBoostingUtils::StartNormalBuff();
    Refresh();
}

void BoostingBuffIconSlot::SetInfo(Name picture, double value)
{
    icon->SetPicture(picture);
    valueText->SetText(Format(Text("event_boosting_buff_option_desc"), value));
}

// --- the pass ---------------------------------------------------------------------------------------------------------

static void ShowRewards(const std::vector<Ref<RewardTrackSlot>>& slots, const RewardLadder& ladder, const LadderStep& step)
{
    for (std::size_t i = 0; i < slots.size(); i++) {
        slots[i]->Object().SetActive(i < step.rewards.size());
        if (i < step.rewards.size())
            slots[i]->SetInfo({ .itemId = step.rewards[i].itemId, .amount = step.rewards[i].amount, .state = ladder.GetState(step) },
                [&ladder, step] { ladder.ReceiveReward(step); });
    }
}

void BoostingPassSlot::SetInfo(std::size_t place, const LadderStep& step, const LadderStep& premiumStep)
{
    needText->SetText(Format(Text("event_boosting_pass_mission_progress_desc"), FormatNumber(step.need, "N0")));
    line->SetInfo(BoostingPassRewards, place);
    Get<ClaimDisplay>()->SetState(BoostingPassRewards.GetState(step));
    ShowRewards(freeSlots, BoostingPassRewards, step);
    ShowRewards(premiumSlots, BoostingPassPremiumRewards, premiumStep);
}

void CaseBoosting::OnEnabled()
{
    for (const EventName change : { EventName::RefreshBoostingMission, EventName::BuyProduct })
        EventUtils::Listen(Shown(), change, { this, &CaseBoosting::RefreshPass });
}

void CaseBoosting::Init(std::string key)
{
    tabGroup->InitAt(key);
    RefreshPass();
}

void CaseBoosting::RefreshPass()
{
    const bool isOngoing = EventContentUtils::IsEventOngoing(EventContentUtils::EventBoostingInfoKey); // its rewards wait for longer
    remainTimer->Object().SetActive(isOngoing);
    if (isOngoing)
        remainTimer->SetInfo(EventContentUtils::FindEventContentInfo(EventContentUtils::EventBoostingInfoKey)->end_time.ticks);
    progressText->SetText(
        Format(Text("event_boosting_pass_mission_progress_desc"), FormatNumber(std::floor(EventBoostingUtils::GetAccumulatedConnectTime()), "N0")));
    tabGroup->FindTab("buff")->SetRedDotOn(!EventBoostingUtils::IsNormalBoostOn());
    const bool isRewardWaiting = EventBoostingUtils::IsPassRewardWaiting();
    UITabBase* pass = tabGroup->FindTab("pass");
    pass->SetRedDotOn(isRewardWaiting);
    pass->Object().GetOrAdd<TutorialEffectGenerator>().SetLeads(makesStronger, isRewardWaiting && !pass->IsSelect() && EventBoostingUtils::IsNormalBoostOn());
    premiumLock->SetActive(!EventBoostingUtils::IsPremiumPurchased());
    const auto premium = BoostingPassPremiumRewards.GetSteps();
    std::size_t place = 0;
    passSlots->Show<BoostingPassSlot>(BoostingPassRewards.GetSteps(), [&](BoostingPassSlot& slot, const LadderStep& step) {
        slot.SetInfo(place, step, premium[place]);
        place++;
    });
}

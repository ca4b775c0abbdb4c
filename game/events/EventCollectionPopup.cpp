#include "events/EventCollectionPopup.h"
#include "conquest/RankPopup.h"
#include "displays/BuyItemSlot.h"
#include "displays/GoodsChest.h"
#include "displays/ItemDisplay.h"
#include "displays/LockCover.h"
#include "displays/MissionDisplay.h"
#include "displays/RankSlot.h"
#include "dungeons/ContentsCards.h"
#include "dungeons/ContentsUtils.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "engine/LongList.h"
#include "events/EventCollectionMissionUtils.h"
#include "events/EventCollectionUtils.h"
#include "events/EventContentUtils.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/GaugeDisplay.h"
#include "framework/LocalUtils.h"
#include "framework/NumberUtils.h"
#include "framework/RedDotUtils.h"
#include "framework/RemainTimer.h"
#include "framework/ScrollRectUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/UIButton.h"
#include "framework/UITabGroup.h"
#include "growth/CollectionDisplay.h"
#include "growth/CollectionUtils.h"
#include "hud/MainUIPopup.h"
#include "player/ContentsLockUtils.h"
#include "player/ContentsTimerUtils.h"
#include "quests/TutorialEffect.h"
#include "shop/ShopProductPage.h"

POPUP(EventCollectionPopup)
POPUP(EventCollectionRewardPopup)
COMPONENT(EventCollectionInitializer)
COMPONENT(EventCollectionMissionSlot)
COMPONENT(EventCollectionMissionInitializer)
COMPONENT(CollectionContentsSlot)
COMPONENT(EventCollectionContentsInitializer)
COMPONENT(CaseCollectionRankInitializer)
COMPONENT(EventCollectionShopCase)

static const EventBanners::Fill banner{ EventBanner::EventCollection,
    +[]() -> EventBannerInfo {
        const EventContentInfo* festival = EventCollectionUtils::GetCurrEventContentInfo();
        if (!festival || !ContentsLockUtils::CanEnterContents("MainUI_CollectionEvent"))
            return {};
        return { .isOpen = true,
            .picture = "pictures/scenes/festival",
            .name = EventCollectionUtils::GetEventName(),
            .endTime = festival->end_time,
            .hasRedDot = RedDotUtils::GetValue(RedDotUtils::EVENT_COLLECTION_MISSION_RED_DOT),
            .popup = "EventCollectionPopup",
            .open = [] { EventCollectionPopup::CreatePopup().Forget(); } };
    } };

// --- what all pages have ----------------------------------------------------------------------------------------------

void FestivalPage::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::RefreshEventCollection, { this, &FestivalPage::Refresh });
    EventUtils::Listen(Shown(), EventName::RefreshEvent, [this] { Init({}); }); // another one may have begun
}

void FestivalPage::Init(std::string)
{
    titleText->SetText(EventCollectionUtils::GetEventName());
    if (const EventContentInfo* festival = EventCollectionUtils::GetCurrEventContentInfo())
        remainTimer->SetInfo(festival->end_time.ticks);
    Refresh();
}

// --- the picture and the chest ----------------------------------------------------------------------------------------

void EventCollectionInitializer::OnCreated()
{
    openButton->AddPointerDownEvent({ this, &EventCollectionInitializer::Open });
    openButton->AddPointerUpEvent(&EventCollectionUtils::GrantPendingLevelRewards);
}

void EventCollectionInitializer::Refresh()
{
    const EventCollectionUtils::Row* row = EventCollectionUtils::GetCurrMetaInfo();
    if (!row)
        return;
    if (const EventCollectionInfo* record = EventCollectionInfoManager::Instance()->Find(row->collection_id);
        record && record->event_reward_level < record->event_level)
        EventCollectionUtils::GrantPendingLevelRewards(); // the dungeon raises levels, too
    picture->SetInfo(row->collection_id);
    const auto levels = EventCollectionUtils::GetLevels();
    const auto next = std::ranges::find(levels, row->event_level + 1, &EventCollectionUtils::Row::event_level);
    chest->Show(next == levels.end() ? ItemAmounts() : EventCollectionUtils::GetRewards(**next));
    descText->SetText(next == levels.end() ? Text("event_collection_rankOnly") : CollectionUtils::GetCollectionName(row->collection_id));
    levelText->SetText(Format(Text("event_collection_reward_box"), row->event_level));
    const double passed = EventCollectionUtils::GetExp() - (row->event_exp_sum - row->event_exp), needed = next == levels.end() ? 0 : row->event_exp;
    gauge->SetInfo(std::clamp(passed, 0.0, needed), needed);
    pointsDisplay->SetInfo(row->priceItemId);
    price->SetInfo(row->priceItemId, row->priceItemAmount);
    openButton->Get<TutorialEffectGenerator>()->SetLeads(makesStronger, EventCollectionUtils::CountBoxes() >= 1);
}

void EventCollectionInitializer::Open()
{
    const EventCollectionUtils::Opening opening = EventCollectionUtils::OpenBox();
    if (opening == EventCollectionUtils::Opening::Opened)
        return;
    openButton->SetPointerDownEvent(false);
    if (opening == EventCollectionUtils::Opening::LevelPassed)
        EventCollectionUtils::GrantPendingLevelRewards();
}

void EventCollectionInitializer::OnClickTooltip() { EventCollectionRewardPopup::CreatePopup().Forget(); }

// --- missions ---------------------------------------------------------------------------------------------------------

void EventCollectionMissionInitializer::OnCreated() { weeks->SetOnSetTab({ this, &EventCollectionMissionInitializer::ShowWeek }); }
void EventCollectionMissionInitializer::OnEnabled()
{
    FestivalPage::OnEnabled();
    EventUtils::Listen(Shown(), EventName::RefreshMission, { this, &EventCollectionMissionInitializer::Refresh }); // he fights on meanwhile
    shownWeek.clear();
    weeks->SetKey(std::to_string(EventCollectionMissionUtils::FindWeekToShow()));
}

void EventCollectionMissionInitializer::Refresh()
{
    EventCollectionMissionUtils::RefreshRedDots();
    claimAllButton->SetRefusing(!RedDotUtils::GetValue(RedDotUtils::EVENT_COLLECTION_WEEK_ANY));
    for (int week = 1; week <= EventCollectionMissionUtils::WEEK_COUNT; week++)
        if (const auto rows = EventCollectionMissionUtils::GetCurrCollectionMetaInfos(week); !rows.empty())
            weeks->FindTab(std::to_string(week))->SetTitle(rows.front()->tabName.Text());
    weeks->Init();
}

void EventCollectionMissionInitializer::ShowWeek(const std::string& key)
{
    const auto rows = EventCollectionMissionUtils::GetCurrCollectionMetaInfos(std::stoi(key));
    weekDesc->SetText(rows.empty() ? "" : Text(rows.front()->tabDesc));
    missions->Show<EventCollectionMissionSlot>(rows, [](EventCollectionMissionSlot& slot, const EventCollectionMissionUtils::Row* row) { slot.SetInfo(*row); });
    if (std::exchange(shownWeek, key) != key) // not after each claim
        ScrollRectUtils::ScrollToStart(*missions);
}

void EventCollectionMissionSlot::SetInfo(const EventCollectionMissionUtils::Row& row)
{
    const int left = EventCollectionMissionUtils::GetRemainMissionCount(row);
    mission->SetInfo(
        { .picture = row.imgPath,
            .text = EventCollectionMissionUtils::GetMissionText(row),
            .progress = EventCollectionMissionUtils::GetCurrStepProgress(row),
            .required = row.requireAmount,
            .rewards = { { row.rewardItemId, row.rewardItemAmount } },
            .isClaimed = left == 0,
            .isLocked = !EventCollectionMissionUtils::IsWeekUnlocked(row.week),
            .timesLeft = left,
            .isCountingOn = left > 1,
            .writeAmount = [&row](double amount) { return EventCollectionMissionUtils::GetMissionAmountText(row, amount); } },
        [&row] { EventCollectionMissionUtils::ReceiveReward(row); });
    _lockGbj->SetText(EventCollectionMissionUtils::IsWeekUnlocked(row.week) ? "" : Format(Text("event_collection_mission_lock_desc"), row.week));
}

void EventCollectionMissionInitializer::ClickedReceiveAllReward() { EventCollectionMissionUtils::ReceiveAllReward(); }

// --- the dungeon ------------------------------------------------------------------------------------------------------

void CollectionContentsSlot::SetInfo(const std::string& name, const ItemAmounts& rewards, bool isCleared)
{
    stageText->SetText(name);
    BuyItemSlot::ShowAll(*rewardSlots, rewards);
    clearMark->SetActive(isCleared);
}

void EventCollectionContentsInitializer::Refresh()
{
    const MetaContentsInfo* dungeon = EventCollectionUtils::GetCurrEventCollectionDungeonMetaInfo();
    if (!dungeon)
        return;
    if (!card)
        card = GameUtils::Instance()->CreateObject<ContentsCard>("templates/dungeons/DungeonCard", cardPlace.Get());
    card->SetInfo(*dungeon);
    ticketDisplay->SetInfo(dungeon->enterItemId);
    const int cleared = ContentsUtils::GetSweptStage(*dungeon);
    std::vector<int> all;
    for (int stage = 1; stage <= dungeon->maxStage; stage++)
        all.push_back(stage);
    const bool isNew = stages->Show<CollectionContentsSlot>(all, [=](CollectionContentsSlot& slot, int stage) {
        slot.SetInfo(Format(Text(dungeon->stageLocalId), stage), ContentsUtils::GetRewardItemInfos(*dungeon, stage), stage <= cleared);
    });
    if (isNew)
        stages->JumpTo(static_cast<std::size_t>(std::min(cleared, dungeon->maxStage - 1)), 0.2f);
}

// --- the ranking ------------------------------------------------------------------------------------------------------

void CaseCollectionRankInitializer::OnEnabled()
{
    FestivalPage::OnEnabled();
    EventUtils::Listen(Shown(), EventName::RefreshRank, { this, &CaseCollectionRankInitializer::Refresh });
}
void CaseCollectionRankInitializer::Init(std::string key)
{
    FestivalPage::Init(std::move(key));
    EventCollectionUtils::RefreshRankInfos().Forget();
}

void CaseCollectionRankInitializer::Refresh()
{
    const auto score = [](const LeaderboardEntry& entry) { return entry.score > 0 ? NumberUtils::ComputeNumberString(entry.score, 2) : Text("record_empty"); };
    const std::vector<LeaderboardEntry>* told = EventCollectionUtils::GetRankList();
    const std::vector<LeaderboardEntry> all = told ? *told : std::vector<LeaderboardEntry>();
    podium->SetInfo(all, score);
    const std::vector belowPodium(all.begin() + std::min<std::ptrdiff_t>(3, std::ssize(all)), all.end());
    ranks->Show<RankSlot>(belowPodium, [score](RankSlot& slot, const LeaderboardEntry& entry) { slot.SetInfo(entry, score(entry)); });
    emptyObject->SetActive(told && all.empty());
    untoldObject->SetActive(!told);
    if (const LeaderboardEntry* own = EventCollectionUtils::GetMyRank())
        myRankSlot->SetInfo(*own, score(*own));
    else
        myRankSlot->SetUnrankedInfo(EventCollectionUtils::IsMyRankKnown() ? Text("record_empty") : "");
}
void CaseCollectionRankInitializer::OnClickTooltip() { EventCollectionRewardPopup::CreatePopup("rank").Forget(); }

// --- the shop ---------------------------------------------------------------------------------------------------------

void EventCollectionShopCase::Init(std::string key)
{
    FestivalPage::Init(std::move(key));
    goods->Init({});
}

// --- the popups -------------------------------------------------------------------------------------------------------

void EventCollectionPopup::OnCreated()
{
    CommonPopup::OnCreated();
    TutorialEffectGenerator::LeadToTabs(*tabs, "EventCollectionPopup");
}
void EventCollectionPopup::OnEnabled()
{
    CommonPopup::OnEnabled();
    for (const EventName change : { EventName::RefreshEventCollection, EventName::RefreshEvent })
        EventUtils::Listen(Shown(), change, { this, &EventCollectionPopup::CloseAfterEnd });
    ContentsTimerUtils::FollowDays(*this, [this] { SetInfo({}); }).Forget(); // another week opens, or it is over
}
void EventCollectionPopup::CloseAfterEnd()
{
    if (!EventCollectionUtils::isOnGoingEvent())
        PopupManager::Instance()->HidePopup(this);
}
void EventCollectionPopup::SetInfo(const std::string& tabKey)
{
    tabs->InitAt(tabKey);
    CloseAfterEnd();
}

void EventCollectionRewardPopup::OnCreated()
{
    CommonPopup::OnCreated();
    tabs->SetOnSetTab({ this, &EventCollectionRewardPopup::ShowTab });
}
void EventCollectionRewardPopup::OnEnabled()
{
    CommonPopup::OnEnabled();
    EventUtils::Listen(Shown(), EventName::RefreshEvent, [this] {
        if (!EventCollectionUtils::isOnGoingEvent())
            PopupManager::Instance()->HidePopup(this);
        else if (festival != EventCollectionUtils::GetCurrCollectionId()) // else he reads on where he is
            SetInfo(tabs->GetKey());
    });
}
void EventCollectionRewardPopup::SetInfo(const std::string& tabKey)
{
    festival = EventCollectionUtils::GetCurrCollectionId();
    titleText->SetText(EventCollectionUtils::GetEventName());
    tabs->InitAt(tabKey);
}

void EventCollectionRewardPopup::ShowTab(const std::string& key)
{
    ScrollRectUtils::ScrollToStart(*rewards);
    if (key == "rank")
        return rewards->Show<RankRewardSlot>(
            MetaInfoManager::metaEventCollectionRankRewardInfos, [](RankRewardSlot& slot, const MetaRankRewardInfo* row) { slot.SetInfo(*row); });
    const auto all = EventCollectionUtils::GetLevels();
    std::vector<std::pair<int, ItemAmounts>> levels;
    if (key == "final" && !all.empty())
        levels.emplace_back(all.back()->event_level, JoinAmounts(all.back()->rewardIds_finish, all.back()->rewardValues_finish));
    else
        for (std::size_t i = 1; i < all.size(); i++) // he begins on the first
            levels.emplace_back(all[i]->event_level, EventCollectionUtils::GetRewards(*all[i]));
    rewards->Show<RankRewardSlot>(
        levels, [](RankRewardSlot& slot, const auto& level) { slot.SetInfo(Format(Text("event_collection_reward_slot_title"), level.first), level.second); });
}

#include "events/CaseEventNewbieMission.h"
#include "battle/StageUtils.h"
#include "displays/BuyItemSlot.h"
#include "displays/GoodsChest.h"
#include "displays/LockCover.h"
#include "displays/MissionDisplay.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "events/EventNewbieMissionUtils.h"
#include "events/EventsPopup.h"
#include "framework/ClaimDisplay.h"
#include "framework/EventUtils.h"
#include "framework/GaugeDisplay.h"
#include "framework/LocalUtils.h"
#include "framework/NumberUtils.h"
#include "framework/RedDotUtils.h"
#include "framework/SlotGenerator.h"
#include "quests/TutorialEffect.h"
#include <algorithm>
#include <optional>
#include <utility>

COMPONENT(EventNewbieMissionSlot)
COMPONENT(CaseEventNewbieMission)

using namespace EventNewbieMissionUtils;

static constexpr const char* pagePath = "templates/events/NewbieMissionPage";
static const NeededTemplates templates{ [] { return std::vector{ NeededTemplate::With<CaseEventNewbieMission>(pagePath) }; } };
static const EventPages::Fill page{ EventPage::NewbieMission,
    +[]() -> EventPageInfo {
        const Row* last = FindMetaInfo(EventNewbieId_Final);
        return { .path = pagePath,
            .lockId = "MainUI_NewbieMission",
            .isAllReceived = IsAllReceived(),
            .hasRedDot = RedDotUtils::GetValue(RedDotUtils::EVENT_NEWBIE_MISSION_ANY),
            .reached = last ? GetNewbieMissionProgress(*last) : 0,
            .wanted = last ? last->missionConditionAmount : 0 };
    } };

static ClaimState StateOf(const Row& row) { return ClaimStateOf(IsReceivedReward(row), CanReceiveReward(row)); }

void CaseEventNewbieMission::OnEnabled()
{
    for (const EventName change : { EventName::RefreshNewbieMission, EventName::RefreshStage }) // he fights on meanwhile
        EventUtils::Listen(Shown(), change, { this, &CaseEventNewbieMission::Refresh });
}

static bool IsWaiting(int day) { return RedDotUtils::GetValue(RedDotUtils::DayTag(RedDotUtils::EVENT_NEWBIE_MISSION_DAY, day)); }
static bool IsAnyWaiting(int first, int last) // also of no days
{
    while (first <= last && !IsWaiting(first))
        first++;
    return first <= last;
}

static std::optional<int> FindWaitingDay()
{
    for (int day = 1; day <= EventNewbieMaxDay; day++)
        if (IsWaiting(day))
            return day;
    return {};
}

void CaseEventNewbieMission::Init(std::string)
{
    RefreshRedDots();
    ShowDay(FindWaitingDay().value_or(GetLoginDay()));
}

// Whoever has taken all of a day needn't page through those that are done.
void CaseEventNewbieMission::Claim(const Row& row)
{
    ReceiveReward(row);
    if (!IsWaiting(selectDay))
        ShowDay(FindWaitingDay().value_or(selectDay));
}

void CaseEventNewbieMission::ShowDay(int day)
{
    selectDay = std::clamp(day, 1, EventNewbieMaxDay);
    if (const Row* last = FindMetaInfo(EventNewbieId_Final)) {
        descText->SetText(GetNewbieMissionLocalText(*last));
        finalProgress->SetInfo(GetNewbieMissionProgress(*last), last->missionConditionAmount);
        const ItemAmounts rewards = JoinAmounts(last->rewardItemId, last->rewarditemAmount);
        chest->Show(rewards);
        BuyItemSlot::ShowAll(*finalRewards, rewards);
        finalClaim->SetState(StateOf(*last));
    }
    dayText->SetText(Format(Text("event_pass_mission_day"), selectDay));
    leftArrow->SetActive(selectDay > 1);
    rightArrow->SetActive(selectDay < EventNewbieMaxDay);
    const bool isLeftWaiting = IsAnyWaiting(1, selectDay - 1), isRightWaiting = IsAnyWaiting(selectDay + 1, EventNewbieMaxDay);
    leftRedDot->SetActive(isLeftWaiting);
    rightRedDot->SetActive(isRightWaiting);
    leftArrow->Get<TutorialEffectGenerator>()->SetUsable(isLeftWaiting);
    rightArrow->Get<TutorialEffectGenerator>()->SetUsable(isRightWaiting);

    missions->Show<EventNewbieMissionSlot>(
        GetMissionsOfDay(selectDay), [this](EventNewbieMissionSlot& slot, const Row* row) { slot.SetInfo(*row, [this, row] { Claim(*row); }); });
}

void CaseEventNewbieMission::ClickReceive()
{
    if (const Row* last = FindMetaInfo(EventNewbieId_Final))
        ReceiveReward(*last);
}

static std::string AmountText(EventNewbieMissionType type, double amount)
{
    if (type == EventNewbieMissionType::NewbieMissionStage && amount > 0)
        return StageUtils::GetStageSimpleString(static_cast<int>(amount));
    return type == EventNewbieMissionType::NewbieMissionDragonDmg ? NumberUtils::ComputeNumberString(amount, 2) : FormatNumber(amount, "N0");
}

void EventNewbieMissionSlot::SetInfo(const Row& row, Handler<> claim)
{
    static constexpr const char* pictures[] = { "allClear", "login", "stage", "levelEquip", "useDia", "advertShop", "dungeon9", "tower", "useDia" }; // by type
    const auto type = EnumFromName<EventNewbieMissionType>(row.missionType.Text()).value_or(EventNewbieMissionType::NewbieMissionFinal);
    mission->SetInfo(
        { .picture = Name("pictures/signs/" + std::string(pictures[static_cast<int>(type)])),
            .text = GetNewbieMissionLocalText(row),
            .progress = GetNewbieMissionProgress(row),
            .required = row.missionConditionAmount,
            .rewards = JoinAmounts(row.rewardItemId, row.rewarditemAmount),
            .isClaimed = IsReceivedReward(row),
            .isLocked = !IsDayCheck(row.day),
            .writeAmount = [type](double amount) { return AmountText(type, amount); } },
        std::move(claim));
    _lockGbj->SetText(IsDayCheck(row.day) ? "" : Format(Text("event_pass_mission_lock_desc"), row.day));
}

#include "missions/MissionCaseInitializer.h"
#include "data/ResetRules.h"
#include "displays/MissionDisplay.h"
#include "engine/Format.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/LocalUtils.h"
#include "framework/RedDotActive.h"
#include "framework/RedDotUtils.h"
#include "framework/RemainTimer.h"
#include "framework/ScrollRectUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/UIButton.h"
#include "framework/UITabGroup.h"
#include "missions/MissionUtils.h"
#include "quests/QuestLogPopup.h"

COMPONENT(MissionCaseInitializer)
TAB_PAGE(QuestLogPages, QuestLogTab::Mission, MissionCaseInitializer, "templates/missions/MissionPage")

void MissionCaseInitializer::OnCreated() { missionTabGroup->SetOnSetTab({ this, &MissionCaseInitializer::SetMissionTab }); }
void MissionCaseInitializer::OnEnabled() { EventUtils::Listen(Shown(), EventName::RefreshMission, { this, &MissionCaseInitializer::RefreshMissionSlots }); }
void MissionCaseInitializer::Init(std::string) { missionTabGroup->Init({ .needFirstKeyInit = true }); }

static constexpr std::string_view dots[] = { RedDotUtils::MISSION_REPEAT, RedDotUtils::MISSION_DAILY, RedDotUtils::MISSION_WEEKLY };

void MissionCaseInitializer::SetMissionTab(const std::string& key)
{
    currCategory = EnumFromName<MissionCategory>(key).value_or(MissionCategory::Repeat);
    allReceiveButtonReddot->ChangeTag(dots[static_cast<int>(currCategory)]);
    remainTimer->Object().SetActive(currCategory != MissionCategory::Repeat);
    CountDown();
    RefreshMissionSlots();
    ScrollRectUtils::ScrollToStart(*missionSlotGenerator);
}
void MissionCaseInitializer::CountDown()
{
    if (currCategory == MissionCategory::Repeat)
        return;
    const bool isDaily = currCategory == MissionCategory::Daily;
    remainTimer->SetInfo(
        isDaily ? GameUtils::GetKstNextDayTicks() : ResetRules::NextWeek(GameUtils::GetKstTime()).ticks, { this, &MissionCaseInitializer::CountDown });
}

static Mission MissionOf(const MetaMissionInfo& row)
{
    return { .picture = row.imgPath,
        .text = Format(Text(row.descId), FormatNumber(row.requireAmount, "N0")),
        .progress = MissionUtils::GetCurrentMissionProgress(row),
        .required = row.requireAmount,
        .rewards = { { row.rewardItemId, row.rewardItemAmount } },
        .isClaimed = MissionUtils::IsMissionCompleted(row),
        .isCountingOn = row.missionCategory == MissionCategory::Repeat };
}

void MissionCaseInitializer::RefreshMissionSlots()
{
    allReceiveButtonReddot->Get<UIButton>()->SetRefusing(!RedDotUtils::GetValue(dots[static_cast<int>(currCategory)]));
    allTypeMissionReceive->SetRefusing(!RedDotUtils::GetValue(RedDotUtils::MISSION_ANY));
    missionSlotGenerator->Show<MissionDisplay>(MissionUtils::FindMissionInfos(currCategory),
        [](MissionDisplay& slot, const MetaMissionInfo* row) { slot.SetInfo(MissionOf(*row), [row] { MissionUtils::ReceiveMissionReward(*row); }); });
}

void MissionCaseInitializer::OnClickTypeReceiveAll() { MissionUtils::ReceiveAll(MissionUtils::FindMissionInfos(currCategory)); }
void MissionCaseInitializer::OnClickAllTypeReceiveAll()
{
    MissionUtils::ReceiveAll({ MetaInfoManager::metaMissionInfos.begin(), MetaInfoManager::metaMissionInfos.end() });
}

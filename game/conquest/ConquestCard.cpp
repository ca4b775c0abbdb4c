#include "conquest/ConquestCard.h"
#include "conquest/ConquestMapPopup.h"
#include "conquest/ConquestRanks.h"
#include "data/ConquestRules.h"
#include "engine/Format.h"
#include "engine/Image.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/LocalUtils.h"
#include "framework/NumberUtils.h"
#include "framework/RedDotUtils.h"
#include "framework/RemainTimer.h"
#include "framework/SlotGenerator.h"
#include "framework/SwitchComponent.h"
#include "framework/ToastPopup.h"
#include "player/PlayerUtils.h"
#include "quests/TutorialEffect.h"

COMPONENT(ContentsConquestSlot)
COMPONENT(ContentsConquestChallengeNodeSlot)
static constexpr const char* path = "templates/conquest/ConquestCard";
static const ContentsCards::Fill card{ ContentsPlace::Conquest, +[] { return ContentsCardInfo{ "dungeon_dominance", path, ConquestUtils::IsShown() }; } };
static const NeededTemplates templates{ [] { return std::vector{ NeededTemplate::With<ContentsConquestSlot>(path) }; } };

void ContentsConquestSlot::OnEnabled()
{
    for (const EventName change : { EventName::RefreshConquest, EventName::RefreshConquestMission })
        EventUtils::Listen(Shown(), change, { this, &ContentsConquestSlot::Refresh });
}
void ContentsConquestSlot::SetInfo(const MetaContentsInfo& row)
{
    _name->SetText(Text(row.localId));
    Refresh();
    RefreshRanks().Forget();
}
LifeTask ContentsConquestSlot::RefreshRanks()
{
    co_await ConquestUtils::RefreshMyConquestRanks();
    Refresh();
}

void ContentsConquestSlot::Refresh()
{
    const DateTime now = GameUtils::GetKstTime();
    const bool isRunning = ConquestRules::GetIsStartSeason(now);
    resetRemainTimer->SetPrefixLocalId(isRunning ? "conquest_season_remain_time" : "conquest_start_season_remain_time");
    resetRemainTimer->SetInfo((isRunning ? ConquestRules::GetRemainSeasonTime(now) : ConquestRules::GetRemainStartSeasonTime(now)).ticks);
    expectedPoint->SetActive(isRunning);
    expectedPointText->SetText(Format(Text("ui_perDay"), NumberUtils::ComputeNumberString(ConquestUtils::GetExpectedPointPerDay(), 2)));
    mapButton->Get<TutorialEffectGenerator>()->SetLeads(makesStronger, ConquestUtils::FindFreeFort() || RedDotUtils::GetValue(RedDotUtils::CONQUEST_CLAIM_ANY));
    nodeSlotGenerator->Show<ContentsConquestChallengeNodeSlot>(ConquestUtils::GetMyNodes(), [](auto& slot, const auto* node) { slot.SetInfo(node); });
}

void ContentsConquestSlot::OnClickChallenge()
{
    if (PlayerUtils::IsOnRoad())
        ConquestMapPopup::CreatePopup().Forget();
    else
        ToastPopup::CreatePopup("unableJoinDungeon").Forget();
}

void ContentsConquestChallengeNodeSlot::SetInfo(const MetaContentsConquestInfo* node)
{
    occupySwitch->SetCase(node ? "OCCUPIED" : "OCCUPYAVAILABLE");
    if (!node)
        return;
    fort->SetPicture(node->imgPath);
    nodeNameText->SetText(Text(node->localId));
    rankText->SetText(ConquestUtils::GetRankText(node->nodeId));
}

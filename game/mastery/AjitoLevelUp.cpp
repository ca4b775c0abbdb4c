#include "mastery/AjitoLevelUp.h"
#include "battle/StageUtils.h"
#include "displays/ItemDisplay.h"
#include "displays/ToastPopupWithImage.h"
#include "engine/Format.h"
#include "framework/ConfirmPopup.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/GaugeDisplay.h"
#include "framework/LocalUtils.h"
#include "framework/RemainTimer.h"
#include "framework/SwitchComponent.h"
#include "framework/UIButton.h"
#include "mastery/AjitoBuildUtils.h"
#include "mastery/AjitoResearchUtils.h"
#include "player/ItemUtils.h"
#include "quests/TutorialEffect.h"
#include <algorithm>
#include <cmath>

COMPONENT(AjitoLevelUp)

using namespace AjitoBuildUtils;

void AjitoLevelUp::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::RefreshAjitoBuild, { this, &AjitoLevelUp::Refresh });
    EventUtils::Listen(Shown(), EventName::RefreshAjitoResearch, { this, &AjitoLevelUp::Refresh });
    EventUtils::Listen(Shown(), EventName::RefreshItemAmount, Handler<Name>([this](Name item) {
        const Row* row = CurrentRow(buildType);
        if (row && (item == row->fastLevelUpPriceId || std::ranges::count(row->levelUpPriceIds, item)))
            Refresh();
    }));
    EachSecond().Forget();
}
void AjitoLevelUp::SetInfo(BuildType next)
{
    buildType = next;
    for (TutorialEffectGenerator* pointer : Object().GetAllInChildren<TutorialEffectGenerator>(GameObject::Hidden::Include))
        pointer->SetLeads(GuideQuestType::levelUp_bulidng, buildType == BuildType::CommandCenter);
    Refresh();
}

void AjitoLevelUp::Refresh()
{
    const Row* row = CurrentRow(buildType);
    if (!row)
        return;
    const std::string state = ComputeBuildingState(GetAjitoBuildServerInfo(buildType));
    stateSwitch->SetCase(state == "BuildingEmpty" ? "LevelUpStart" : state);
    for (const auto& text : nextLevelTexts)
        text->SetText(Format(Text("ui_buildTo"), row->level + 1));
    ShowStart(*row);
    ShowRest();
}

void AjitoLevelUp::ShowStart(const Row& row)
{
    if (row.levelUpPriceIds.empty())
        return;
    const Name item = row.levelUpPriceIds[0];
    const double missing = row.levelUpPriceAmounts[0] - ItemUtils::GetItemAmount(item);
    startText->SetText(Text(row.level ? "ui_levelUp" : "ui_build"));
    startPrice->SetInfo(item, row.levelUpPriceAmounts[0]);
    startButton->SetRefusing(!CanStartLevelUp(buildType));
    startButton->Get<TutorialEffectGenerator>()->SetLeads(makesStronger, IsWorthRaising(buildType)); // wherever he is now
    durationText->SetText(GetLevelUpTimeText(row.levelUpSeconds));
    if (!conditionText)
        return;
    const MetaStageInfo* stage = StageUtils::GetMetaStageInfo(row.requireStage);
    conditionText->SetText(
        !IsStageUnlock(row) ? Format(Text("ajito_build_condition_alert"), stage->_chapter, stage->_stage)
        : missing > 0       ? Format(Text("ui_stillNeeded"), ItemUtils::GetItemName(item), FormatNumber(std::ceil(missing), "N0"))
                            : "");
}

// The price falls while the player looks at it.
void AjitoLevelUp::ShowRest()
{
    const Building* building = GetAjitoBuildServerInfo(buildType);
    const DateTime now = GameUtils::GetKstTime();
    const auto price = building && building->is_level_up_start ? ComputeFastPrice(*building, now) : std::nullopt;
    if (!price)
        return;
    const Row& row = *CurrentRow(buildType);
    const DateTime end = IsConstructionCompleteTime(*building);
    remainTimer->SetInfo(end.ticks, { this, &AjitoLevelUp::Refresh });
    gauge->SetInfo((now - building->level_up_start_time).TotalSeconds(), row.levelUpSeconds);
    fastPrice->SetInfo(row.fastLevelUpPriceId, price->amount);
    constexpr int longWork = 600, shortest = 10; // seconds: only with the first is the wait worth a word, below the other it has no unit
    fastTimer->Object().SetActive(row.levelUpSeconds >= longWork && price->end < end && (price->end - now).WholeSeconds() >= shortest);
    fastTimer->SetInfo(price->end.ticks);
    fastButton->SetRefusing(!ItemUtils::HasItem(row.fastLevelUpPriceId, price->amount));
}
LifeTask AjitoLevelUp::EachSecond()
{
    while (co_await GameTime::Delay(1) == Wait::Done)
        ShowRest();
}

void AjitoLevelUp::OnClickLevelUpStartButton() { StartLevelUp(buildType).Forget(); }
void AjitoLevelUp::OnClickLevelUpButton() { AddBuildingLevel(buildType, Finish::Due).Forget(); }
void AjitoLevelUp::OnClickImmidtlyLevelUpButton()
{
    const Building* building = GetAjitoBuildServerInfo(buildType);
    const auto price = building ? ComputeFastPrice(*building, GameUtils::GetKstTime()) : std::nullopt;
    const Row* row = CurrentRow(buildType);
    if (price && !ItemUtils::HasItem(row->fastLevelUpPriceId, price->amount))
        return ToastPopupWithImage::CreatePopupWithLackMsg(row->fastLevelUpPriceId, { ToastPlace::inHideout }).Forget();
    YNPopup::CreatePopup("ajito_build_fast_complete_alert", [type = buildType] { AddBuildingLevel(type, Finish::Paid).Forget(); }).Forget();
}

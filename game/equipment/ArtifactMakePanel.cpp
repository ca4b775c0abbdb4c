#include "equipment/ArtifactMakePanel.h"
#include "data/EquipmentTables.h"
#include "displays/ItemDisplay.h"
#include "displays/RevealMotion.h"
#include "engine/Format.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "engine/Tween.h"
#include "equipment/ArtifactInventoryPopup.h"
#include "equipment/ArtifactRatePopup.h"
#include "equipment/ArtifactUtils.h"
#include "equipment/GainArtifactPopup.h"
#include "framework/EventUtils.h"
#include "framework/GaugeDisplay.h"
#include "framework/LocalUtils.h"
#include "framework/SoundManager.h"
#include "framework/SuccessMotion.h"
#include "framework/UIButton.h"
#include "player/ItemUtils.h"
#include "player/ServerSaveUtils.h"
#include "quests/TutorialEffect.h"
#include "shop/SpecialShopUtils.h"
#include <algorithm>
#include <cmath>

COMPONENT(ArtifactRateLevelPanel)
COMPONENT(ArtifactMakePanel)
COMPONENT(ArtifactInitializer)

using namespace ArtifactUtils;

// --- the level --------------------------------------------------------------------------------------------------------

void ArtifactRateLevelPanel::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::RefreshArtifact, { this, &ArtifactRateLevelPanel::SetInfo });
    SetInfo();
}

void ArtifactRateLevelPanel::SetInfo()
{
    const MakeProgress progress = GetMakeProgress();
    levelText->SetText(Format(Text("artifact_make_level_info"), progress.level));
    _expInfoGaugeDisplay->SetInfo(progress.isMax ? 1 : progress.gained, progress.isMax ? 1 : progress.needed);
    _expInfoText->SetText(progress.isMax ? "MAX" : Format("{0:N0}/{1:N0}", progress.gained, progress.needed));
}

// --- the page ---------------------------------------------------------------------------------------------------------

void ArtifactInitializer::Init(std::string)
{
    Get<ArtifactMakePanel>()->SetInfo();
    EventUtils::TriggerEventListener(EventName::SelectedArtifactTab);
}

void ArtifactMakePanel::OnCreated()
{
    _makeButton->onPointerDown.Add([this] { _makeStartTime = GameTime::RealSeconds(); });
    _makeButton->Get<ConsecutiveButton>()->AddPointerDownEvent({ this, &ArtifactMakePanel::OnClickExecuteMakeArtifact });
}

void ArtifactMakePanel::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::RefreshArtifact, Handler<>([this] { _reservedMakeCount = -1; })); // there may be more tickets
    EventUtils::Listen(Shown(), EventName::ArtifactMakeStart, { this, &ArtifactMakePanel::OnArtifactMakeStart });
    EventUtils::Listen(Shown(), EventName::ArtifactMakeComplete, Handler<ServerArtifactInfo&>(this, &ArtifactMakePanel::OnArtifactMakeComplete));
}

void ArtifactMakePanel::SetInfo()
{
    _reservedMakeCount = -1;
    ShowMade();
    Refresh();
    SpecialShopUtils::CheckConditionInfo(SpecialShopCondition::ReachArtifactSummonLevel);
    ServerSaveUtils::UpdateServerInfos("Artifact");
}

// The best one stands in the ring.
void ArtifactMakePanel::ShowMade()
{
    _makeResultArtifactInfo = GetHeightestRarityNotTakeServerArtifactInfo();
    const int count = GetCompletedMakeCount();
    confirmBadge->SetActive(count > 0);
    _confirmArtifactCount->SetText(FormatNumber(count, "N0"));
    _executeConfirmButton->SetRefusing(count == 0);
    _makeResutIconSpriteChanger->Object().SetActive(count > 0);
    bestText->Object().SetActive(count > 0);
    iconBack->Object().SetActive(count > 0);
    _makeEffect_Making->SetActive(GetReservedMakeCount() > 0);
    _makeEffect_Idle->SetActive(GetReservedMakeCount() == 0 && count == 0);
    if (!_makeResultArtifactInfo)
        return;
    const ArtifactRarity rarity{ _makeResultArtifactInfo->rarity };
    const MetaArtifactInfo* row = FindMetaArtifactInfo(_makeResultArtifactInfo->artifactId);
    _makeResutIconSpriteChanger->SetPicture(GetArtifactImgPath(*_makeResultArtifactInfo));
    iconBack->color = GreatMoment::ColorOf(rarity.Shown()).WithAlpha(0.85f);
    bestText->SetText(Format(Text("artifact_bestMade"), GetRarityText(rarity) + " " + (row ? Text(row->localId) : "")));
}

void ArtifactMakePanel::Refresh()
{
    const int count = GetReservedMakeCount();
    _makeDescGbj->SetActive(count < 1);
    _remainingGaugeDisplay->Object().SetActive(count > 0);
    if (count > 0)
        _remainingGaugeDisplay->SetInfo(GetElapsedMakeTime(), maxMakeTime);
    if (count == _reservedMakeCount)
        return;
    _reservedMakeCount = count;
    if (count == 0)
        ShowMade(); // the queue may have ended without another one
    _remainingGaugeText->SetText(count > 0 ? Format(Text("artifact_make_reserved_count"), FormatNumber(count, "N0")) : "");
    makePrice->SetInfo(ItemUtils::ITEM_ID_ARTIFACT_SUMMON_TICKET, 1);
    _makeButton->SetRefusing(CanMake(1) != MakeCheck::Allowed);

    // Where the quest leads that wants some taken apart: they are made, collected, and lie in the bag.
    const bool areAnyMade = GetCompletedMakeCount() > 0, areAnyIdle = !GetUnwornArtifacts().empty();
    _executeConfirmButton->Get<TutorialEffectGenerator>()->SetUsable(areAnyMade);
    bagButton->Get<TutorialEffectGenerator>()->SetUsable(!areAnyMade && areAnyIdle);
    _makeButton->Get<TutorialEffectGenerator>()->SetLeads(GuideQuestType::disassemble_artifact, !areAnyMade && !areAnyIdle);
}

// --- ordering ---------------------------------------------------------------------------------------------------------

// A short tap orders one. A hold begins to after its first delay, one at a time and after five seconds eleven.
void ArtifactMakePanel::OnClickExecuteMakeArtifact()
{
    constexpr double rampSeconds = 5, more = 10;
    const double share = std::clamp((GameTime::RealSeconds() - _makeStartTime) / rampSeconds, 0.0, 1.0);
    if (!ReserveMakeArtifact(static_cast<int>(std::floor(more * share * share * share)) + 1))
        return _makeButton->Get<ConsecutiveButton>()->OnPointerUpEvent();
    SoundManager::PlayUI("Sfx_UI_ArtifactMakeButton");
    UIUtils::Jump(makePrice->Object());
    Refresh();
}

void ArtifactMakePanel::OnArtifactMakeStart()
{
    _makeEffect_Idle->SetActive(false);
    if (_makeEffect_Making->IsActive())
        return;
    SoundManager::PlayUI("Sfx_UI_ArtifactMakeStart");
    _makeEffect_Making->SetActive(true);
}

void ArtifactMakePanel::OnArtifactMakeComplete(ServerArtifactInfo& made)
{
    const bool isBetter = !_makeResultArtifactInfo || made.rarity >= _makeResultArtifactInfo->rarity;
    ShowMade();
    _makeEffect_Finish->Play();
    UIUtils::Jump(*ring);
    SoundManager::PlayUI("Sfx_UI_ArtifactMakeDone");
    if (!isBetter)
        return;
    GameObject& icon = _makeResutIconSpriteChanger->Object();
    Tween::KillAll(icon);
    icon.SetLocalScale({ 0.8f, 0.8f, 1 });
    Tween::Start(Alive()).Append(To::Scale(icon, 1, 0.5f, Ease::OutQuart));
    ServerSaveUtils::UpdateServerInfos("Artifact");
}

// --- collecting, and where else it leads ------------------------------------------------------------------------------

void ArtifactMakePanel::OnClickExecuteConfirmPopup()
{
    RequestTakeArtifacts([self = Ref<ArtifactMakePanel>(this)](bool isSuccess, const ArtifactList& taken) {
        if (!isSuccess)
            return;
        GainArtifactPopup::CreatePopup(taken, [] { ArtifactInventoryPopup::CreatePopup().Forget(); }).Forget();
        if (self)
            self->ShowMade(); // another one may have been made meanwhile
    }).Forget();
}
void ArtifactMakePanel::OnClickArtifactRateButton() { ArtifactRatePopup::CreatePopup().Forget(); }
void ArtifactMakePanel::OnClickInventoryButton() { ArtifactInventoryPopup::CreatePopup().Forget(); }

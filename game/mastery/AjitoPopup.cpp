#include "mastery/AjitoPopup.h"
#include "battle/StageUtils.h"
#include "data/TextUtils.h"
#include "engine/Figure.h"
#include "engine/Format.h"
#include "engine/Tween.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/GaugeDisplay.h"
#include "framework/LocalUtils.h"
#include "framework/RemainTimer.h"
#include "framework/SlotGenerator.h"
#include "framework/SoundManager.h"
#include "framework/SwitchComponent.h"
#include "framework/ToastPopup.h"
#include "framework/UIButton.h"
#include "hud/MainUI_RightMenuPopup.h"
#include "mastery/AjitoBuildInfoPopup.h"
#include "mastery/AjitoBuildUtils.h"
#include "mastery/AjitoResearchInfoPopup.h"
#include "mastery/AjitoResearchUtils.h"
#include "player/ItemUtils.h"
#include "player/UserUtils.h"
#include "quests/TutorialEffect.h"
#include <algorithm>
#include <optional>

COMPONENT(AjitoBuildResearchSlot)
COMPONENT(AjitoBuildHolder)
POPUP(AjitoPopup)
static const RightMenu::Fill button{ RightMenuButton::Ajito, +[] { AjitoPopup::CreatePopup().Forget(); } };

void AjitoPopup::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::RefreshStage, { this, &AjitoPopup::Build }); // he fights on meanwhile
    EventUtils::Listen(Shown(), EventName::RefreshAjitoBuild, { this, &AjitoPopup::Refresh });
    EventUtils::Listen(Shown(), EventName::RefreshAjitoResearch, { this, &AjitoPopup::Refresh });
    EachSecond().Forget();
}
void AjitoPopup::SetInfo()
{
    SoundManager::PlayUI("Sfx_UI_AjitoPopup");
    titleText->SetText(Format(Text("ajito_build_nickname"), Label::Plain(UserUtils::GetUserNickname())));
    AjitoBuildUtils::RefreshRedDot();
    Build();
}
void AjitoPopup::Build()
{
    if (building.IsDone())
        building = AjitoBuildUtils::CreateUnlockedBuildings();
}
void AjitoPopup::Refresh()
{
    const auto time = AjitoBuildUtils::FindNextRewardTime();
    const bool isWaiting = time && *time > GameUtils::GetKstTime();
    collectButton->SetRefusing(!time || isWaiting);
    waitTimer->Object().SetActive(isWaiting);
    if (isWaiting)
        waitTimer->SetInfo(time->ticks, { this, &AjitoPopup::Refresh });
    const auto next = AjitoBuildUtils::FindToVisit();
    for (AjitoBuildHolder* holder : Object().GetAllInChildren<AjitoBuildHolder>())
        holder->Get<TutorialEffectGenerator>()->SetLeads(makesStronger, holder->Type() == next);
}
LifeTask AjitoPopup::EachSecond()
{
    Refresh();
    while (co_await GameTime::Delay(1) == Wait::Done)
        Refresh();
}

// The goods fly first. They are his even if he leaves meanwhile: he has seen the bubbles burst.
static Task<> Collect(std::vector<Ref<AjitoBuildHolder>> burst, std::optional<BuildType> only)
{
    co_await GameTime::Delay(AjitoBuildHolder::burstSeconds);
    if (only)
        co_await AjitoBuildUtils::GetBuildingReward(*only);
    else
        co_await AjitoBuildUtils::GetAllBuildingReward();
    for (const auto& holder : burst)
        if (holder)
            holder->EndBurst();
}
void AjitoPopup::OnClickAllRewardButton()
{
    const auto holders = Object().GetAllInChildren<AjitoBuildHolder>();
    std::vector<Ref<AjitoBuildHolder>> burst;
    for (AjitoBuildHolder* holder : holders)
        if (holder->Burst(PursePlace()))
            burst.push_back(holder);
    if (!burst.empty())
        Collect(std::move(burst), {}).Forget();
    else if (std::ranges::none_of(holders, &AjitoBuildHolder::IsBursting)) // else a second tap: the first one's goods are on their way
        AjitoBuildUtils::GetAllBuildingReward().Forget();
}

// --- a building -------------------------------------------------------------------------------------------------------

// "Stage 8-10 must be cleared", in the order of the language.
static std::string LockWords(const MetaAjitoBuildInfo& first, const char* between)
{
    const MetaStageInfo* stage = StageUtils::GetMetaStageInfo(first.requireStage);
    const std::string which = TextUtils::Colored(Format(Text("ajito_build_require_stage_info"), stage->_chapter, stage->_stage), "#FFDF8C");
    const std::string clear = Text("ajito_build_require_clear");
    return LocalUtils::IsGreaterChina() ? clear + between + which : which + between + clear;
}

void AjitoBuildHolder::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::RefreshAjitoBuild, { this, &AjitoBuildHolder::Refresh });
    Refresh();
    EachSecond().Forget();
}
LifeTask AjitoBuildHolder::EachSecond()
{
    while (co_await GameTime::Delay(1) == Wait::Done)
        RefreshSlot();
}

void AjitoBuildHolder::Refresh()
{
    const MetaAjitoBuildInfo* first = AjitoBuildUtils::FindMetaAjitoBuildInfo(buildType, 0);
    const ServerAjitoBuildInfo* present = AjitoBuildUtils::GetAjitoBuildServerInfo(buildType);
    const bool isOpen = first && AjitoBuildUtils::IsStageUnlock(*first);
    const std::string_view state = AjitoBuildUtils::ComputeBuildingState(present);
    const bool isRising = isOpen && (state == "Leveling" || state == "LevelUp");

    building->SetPicture(AjitoBuildUtils::GetBuildingTypeImagePath(buildType));
    building->color = isOpen ? Color{ 1, 1, 1 } : Color{ 0.53f, 0.58f, 0.63f };
    nameText->SetText(Text(first ? first->localId.Text() : "ajito_coming_soon"));
    padlock->SetActive(first && !isOpen);
    for (const auto& each : life)
        each->SetActive(isOpen);
    stateSwitch->SetCase(!first ? "building_comming_soon" : !isOpen ? "building_lock" : isRising ? "building_constructed" : "building_producing");
    if (first && !isOpen)
        lockText->SetText(LockWords(*first, "\n"));
    if (isRising) {
        timerSwitch->SetCase(state == "Leveling" ? "building_timer" : "building_timer_end");
        remainTimer->SetInfo(AjitoBuildUtils::IsConstructionCompleteTime(*present).ticks, { this, &AjitoBuildHolder::Refresh });
    }
    worker->Object().SetActive(state == "Leveling");
    if (state == "Leveling")
        worker->Play("attack_02", { .speed = 0.7f, .loop = Figure::PlayOptions::Looping });
    store = Store::Unknown;
    RefreshSlot();
}

void AjitoBuildHolder::RefreshSlot()
{
    std::vector<int> busy;
    for (int slot = 0; buildType == BuildType::Research && slot < AjitoResearchUtils::RESEARCH_SLOT_COUNT; slot++)
        if (!AjitoResearchUtils::IsEmptySlot(AjitoResearchUtils::GetSlotInfo(slot)))
            busy.push_back(slot);
    researches->Object().SetActive(!busy.empty());
    researches->Show<AjitoBuildResearchSlot>(busy, [](AjitoBuildResearchSlot& cell, int slot) { cell.Refresh(slot); });

    if (isBursting)
        return;
    const ServerAjitoBuildInfo* present = AjitoBuildUtils::GetAjitoBuildServerInfo(buildType);
    const Store now = !AjitoBuildUtils::CanReceiveReward(present) ? Store::Nothing : AjitoBuildUtils::IsMaxReward(*present) ? Store::Full : Store::Something;
    if (store == now)
        return;
    store = now;
    bubble->SetActive(store != Store::Nothing);
    if (store == Store::Nothing)
        return;
    bubbleFrame->Object().SetLocalScale({ 1, 1, 1 });
    bubbleFrame->SetAlpha(1);
    bubbleTail->SetAlpha(1);
    bubbleFrame->SetPicture(store == Store::Full ? "pictures/ui/bubble-full" : "pictures/ui/bubble");
    bubbleTail->SetPicture(store == Store::Full ? "pictures/ui/bubble-full-tail" : "pictures/ui/bubble-tail");
    bubbleSlots->DestroySlots(); // those of the last one have flown away
    bubbleSlots->Show<Image>(
        AjitoBuildUtils::CurrentRow(buildType)->minuteRewardIds, [](Image& icon, Name item) { icon.SetPicture(ItemUtils::FindImageInfo(item)->imgPath); });
    AjitoBuildUtils::RefreshRedDot();
}

void AjitoBuildHolder::OnClickPopup()
{
    const MetaAjitoBuildInfo* first = AjitoBuildUtils::FindMetaAjitoBuildInfo(buildType, 0);
    if (!first)
        return ToastPopup::CreatePopup("ajito_coming_soon_desc").Forget();
    if (!AjitoBuildUtils::IsStageUnlock(*first))
        return ToastPopup::CreatePopup(LockWords(*first, " ")).Forget();
    if (buildType == BuildType::Research)
        AjitoResearchInfoPopup::CreatePopup().Forget();
    else
        AjitoBuildInfoPopup::CreatePopup(buildType).Forget();
}

void AjitoBuildHolder::OnClickRewardButton()
{
    if (Burst(Object().GetInParents<AjitoPopup>()->PursePlace()))
        Collect({ this }, buildType).Forget();
}

bool AjitoBuildHolder::Burst(Vec3 purse)
{
    if (isBursting || !bubble->IsActive())
        return false;
    isBursting = true;
    constexpr float pop = 0.1f;
    Tween::Start(Shown()).Append(To::Scale(bubbleFrame->Object(), 1.2f, pop)).Join(To::Alpha(*bubbleFrame, 0, pop)).Join(To::Alpha(*bubbleTail, 0, pop));
    for (const auto& icon : bubbleSlots->GetSlots())
        Tween::Start(Shown()).Append(To::Position(*icon, purse, burstSeconds, Ease::InCubic)).Join(To::Scale(*icon, 0, burstSeconds, Ease::InCubic));
    return true;
}

void AjitoBuildHolder::EndBurst()
{
    isBursting = false;
    Refresh();
}

void AjitoBuildResearchSlot::Refresh(int slotIndex)
{
    const AjitoResearchInfo& slot = *AjitoResearchUtils::GetSlotInfo(slotIndex);
    if (const MetaAjitoResearchInfo* row = AjitoResearchUtils::FindMetaResearchInfo(slot.research_index))
        icon->SetPicture(row->imgPath);
    const AjitoResearchUtils::Progress progress = AjitoResearchUtils::GetProgress(slot);
    gauge->SetInfo(progress.Done(), progress.all);
    doneMark->SetActive(AjitoResearchUtils::CanComplete(&slot));
}

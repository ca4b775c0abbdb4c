#include "dungeons/ContentsFailPopup.h"
#include "battle/ContentsRuns.h"
#include "battle/PlayerSpawn.h"
#include "battle/StageManager.h"
#include "dungeons/ContentsUtils.h"
#include "engine/Figure.h"
#include "engine/Format.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/SoundManager.h"
#include "framework/SwitchComponent.h"
#include "framework/ToastPopup.h"
#include "framework/Windows.h"
#include "hud/MainUIButtonPopup.h"
#include "player/PlayerUtils.h"
#include "quests/Advice.h"
#include "quests/Defeats.h"
#include "quests/GuideQuestUtils.h"
#include "quests/Rounds.h"
#include "quests/TutorialEffect.h"
#include <algorithm>

POPUP(ContentsFailPopup)

static void ReopenScreen(const MetaContentsInfo* row) { ContentsRuns::ReopenScreen(row, ContentsRuns::Parting::Lost).Forget(); }
static constexpr const char *CASE_KEY_STAGE = "Stage", *CASE_KEY_CONTENTS = "Contents";

Task<> ContentsFailPopup::CreatePopup(const MetaContentsInfo* metaInfo, int curStageNum)
{
    if (!metaInfo && PopupManager::Instance()->IsPlayerElsewhere()) { // the road has gone on by the time he sees it
        Rounds::RememberDefeat(nullptr);
        co_return;
    }
    const Ref<ContentsFailPopup> popup = co_await PopupManager::CreatePopup<ContentsFailPopup>();
    if (!popup)
        co_return;
    // What passes by says the same.
    PopupManager::Instance()->HidePopup(PopupManager::Instance()->FindPopup<ToastPopup>(), { .sendHidePopupEvent = false });
    popup->Object().MoveToFirst(); // others of its depth lie over it
    popup->SetInfo(metaInfo, curStageNum);
}

std::optional<GuideStep> ContentsFailPopup::Best() const { return best ? std::optional(*best) : std::nullopt; }
void ContentsFailPopup::ShowAdvice()
{
    const auto found = Advice::Ask();
    best = found ? std::make_shared<const GuideStep>(*found) : nullptr;
    adviceText->SetText(best ? GuideQuestUtils::TellBest(*best) : Text("contentsFail_desc"));
    const struct {
        GameObject& button;
        std::string_view popup;
        bool isAlwaysShown = true;
    } ways[] = {
        { *_moveToTrainingBtn, "CharacterTrainingPopup" },
        { *_moveToTacticsBtn, "TacticsPopup" },
        { *_moveToEquipmentBtn, "EquipmentPopup" },
        { *_moveToShopBtn, "ShopPopup" },
        { *moveToDungeonBtn, "ContentsPopup", false },
        { *moveToHideoutBtn, "AjitoPopup", false },
    };
    for (const auto& [button, popup, isAlwaysShown] : ways) {
        const bool isBest = best && best->popup == popup;
        button.SetActive(isBest || (isAlwaysShown && !MainUIButtonPopup::IsLocked(popup)));
        button.FindChild("badge")->SetActive(isBest);
        button.GetOrAdd<TutorialEffectGenerator>().LeadTo(popup);
    }
    const bool isElsewhere = best && std::ranges::none_of(ways, [&](const auto& way) { return way.popup == best->popup; });
    moveToBestBtn->SetActive(isElsewhere);
    if (!isElsewhere)
        return;
    moveToBestBtn->GetOrAdd<TutorialEffectGenerator>().LeadTo(best->popup);
    static constexpr std::pair<std::string_view, const char*> pictures[] = { { "DailyTimeRewardPopup", "pictures/menu/reward" },
        { "AttendancePopup", "pictures/menu/daily" }, { "AccountInfoPopup", "pictures/menu/title" }, { "PostPopup", "pictures/menu/mail" },
        { "InventoryPopup", "pictures/menu/bag" }, { "QuestLogPopup", "pictures/menu/quest" }, { "EventsPopup", "pictures/menu/gift" },
        { "EventCollectionPopup", "pictures/menu/gift" }, { "GuildPopup", "pictures/menu/guild" } };
    for (const auto& [popup, picture] : pictures)
        if (popup == best->popup)
            moveToBestBtn->FindChild("icon")->Get<Image>()->SetPicture(picture);
    const char* menu = MainUIButtonPopup::TitleOf(best->popup);
    moveToBestBtn->FindChild("label")->Get<Label>()->SetText(Text(*menu ? menu : best->title));
}
void ContentsFailPopup::OnClickMoveToBest()
{
    if (best)
        MoveTo(best->popup);
}

// Whoever opens a menu by the bar below doesn't come back to his defeat.
void ContentsFailPopup::OnEnabled()
{
    CommonPopup::OnEnabled();
    EventUtils::Listen(Shown(), EventName::PopupShow, Handler<CommonPopup&>([this](CommonPopup& popup) {
        if (MainUIButtonPopup::GetBtnType(&popup) == MainUIButtonPopup::PopupType::None || _isChangedStage || _isClickCloseBtn)
            return;
        if (PlayerUtils::IsOnRoad())
            CloseNow();
        else
            ReturnToRoad(UIUtils::DEPTH_10, [](ContentsFailPopup& lost) { lost.CloseNow(); });
    }));
}

void ContentsFailPopup::MoveTo(std::string_view popup)
{
    const GuideStep way = best && best->popup == popup ? *best : GuideStep{ popup };
    OnClickCloseBtn([way] { PopupRegistration::Find(way.popup)->openAt(std::string(way.tab), std::string(way.subTab)).Forget(); });
}

void ContentsFailPopup::SetInfo(const MetaContentsInfo* contents, int curStageNum)
{
    metaInfo = contents;
    _isChangedStage = _isClickCloseBtn = false;
    _descSwtich->SetCase(contents ? CASE_KEY_CONTENTS : CASE_KEY_STAGE);
    if (contents)
        _stageNameText->SetText(Text(contents->localId) + " " + Format(Text(contents->stageLocalId), curStageNum));
    Rounds::RememberDefeat(contents);
    bossText->SetText(Defeats::TellBoss(contents));
    bossText->Object().SetActive(!bossText->Text().empty());
    ShowAdvice();
    PlayerUtils::SetupSkeletonForCostume(hero.Get());
    hero->Play("death_01");
    SoundManager::PlayBattle("Sfx_UI_ContentsFailPopup");
    tickCts.Renew();
    Tick(tickCts.Token()).Forget();
}

LifeTask ContentsFailPopup::Tick(CancelToken closed)
{
    constexpr double seconds = 5;
    if (!metaInfo && co_await GameTime::Until([this] { return !IsCovered(*this); }, closed) == Wait::Cancelled) // the road goes on beneath a question
        co_return;
    if (co_await GameTime::Delay(seconds, closed) == Wait::Cancelled || _isChangedStage || _isClickCloseBtn)
        co_return;
    ReturnToRoad(UIUtils::DEPTH_10, [](ContentsFailPopup& popup) {
        if (popup._isClickCloseBtn) // on one of the ways from here
            return;
        popup.CloseNow();
        if (!ContentsRuns::HasGoneElsewhere())
            ReopenScreen(popup.metaInfo);
    });
}

void ContentsFailPopup::ReturnToRoad(std::string_view fadeDepth, std::function<void(ContentsFailPopup&)> whenDark)
{
    _isChangedStage = true;
    StageManager::Instance()->ChangeCurrentStage(
        { .isResetDPS = true, .fadeDepth = fadeDepth, .onFadeOut = [self = Ref<ContentsFailPopup>(this), whenDark = std::move(whenDark)] {
             if (self)
                 whenDark(*self);
         } });
}

void ContentsFailPopup::OnClickCancelButton()
{
    OnClickCloseBtn([contents = metaInfo] { ReopenScreen(contents); });
}

void ContentsFailPopup::OnClickCloseBtn(Handler<> onStageChange)
{
    if (std::exchange(_isClickCloseBtn, true))
        return;
    const auto close = [onStageChange = std::move(onStageChange)](ContentsFailPopup& popup) {
        popup.CloseNow();
        onStageChange();
    };
    if (_isChangedStage || PlayerUtils::IsOnRoad())
        close(*this);
    else
        ReturnToRoad(UIUtils::DEPTH_40, close);
}

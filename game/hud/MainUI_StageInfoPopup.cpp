#include "hud/MainUI_StageInfoPopup.h"
#include "battle/EnemyUtils.h"
#include "battle/MapUtils.h"
#include "battle/PlayerStatUtils.h"
#include "battle/StageManager.h"
#include "battle/StageMovePopup.h"
#include "battle/StageUtils.h"
#include "data/GlobalValueUtils.h"
#include "data/TextUtils.h"
#include "engine/Context.h"
#include "engine/Tween.h"
#include "framework/EventUtils.h"
#include "framework/GaugeDisplay.h"
#include "framework/SoundManager.h"
#include "framework/SwitchComponent.h"
#include "player/AutoPlay.h"
#include "player/PlayerUtils.h"
#include "quests/GuideQuestUtils.h"
#include "quests/Rounds.h"

POPUP(MainUI_StageInfoPopup)

static constexpr const char *CASE_KEY_REPEAT = "Repeat", *CASE_KEY_BREAK = "Break";

Task<Ref<MainUI_StageInfoPopup>> MainUI_StageInfoPopup::CreatePopup() { return PopupManager::ShowPopup<MainUI_StageInfoPopup>(); }

void MainUI_StageInfoPopup::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::RefrechChangeLanguage, [this] { RefreshStage(); });
}

void MainUI_StageInfoPopup::SetInfo()
{
    RefreshStage();
    RefreshRepeatBreakSwitch();
}

void MainUI_StageInfoPopup::RefreshStage()
{
    const MetaStageInfo* stage = StageUtils::GetMetaStageInfo(StageUtils::GetCurrentStageLevel());
    if (!stage)
        return;
    _chapterNumAndNameText->SetText(
        TextUtils::Colored(StageUtils::GetChapterString(stage->_chapter), "#FFB667") + " "
        + MapUtils::GetMapName(EnemyUtils::ComputeEnemyMapId(stage->_level)));
    _stageText->SetText(StageUtils::GetStageString(stage->_stage));
}

void MainUI_StageInfoPopup::RefreshRepeatBreakSwitch()
{
    const bool isBreak = GlobalValueUtils::IsStageBreak();
    if (!isBreak && _repeatBreakSwitch->GetCurrentCaseKey() == CASE_KEY_BREAK)
        Rounds::RememberDefeat();
    _repeatBreakSwitch->SetCase(isBreak ? CASE_KEY_BREAK : CASE_KEY_REPEAT);
    turning.Kill();
    if (isBreak)
        return;
    _repeatIconRT->SetLocalRotation({});
    turning = Tween::Start(Shown()).Append(To::Rotation(*_repeatIconRT, -360, 5, Ease::Linear)).Loops(0);
}

void MainUI_StageInfoPopup::RefreshStageGauge(double value, double maxValue)
{
    value = std::min(value, maxValue);
    if (value == shownValue && maxValue == shownMax) // told in each frame
        return;
    _stageGauge->SetInfo(shownValue = value, shownMax = maxValue, 0);
}

// The player wants to go on, or to stay: both from the farthest stage. After a lost fight going on
// begins at once: that fight's end would turn it off again.
void MainUI_StageInfoPopup::OnClickRepeatBreakButton()
{
    const bool isBreak = !GlobalValueUtils::IsStageBreak();
    GlobalValueUtils::SetStageBreak(isBreak);
    RefreshRepeatBreakSwitch();
    GuideQuestUtils::CheckGuideQuestException(); // one asks for it
    if (StageUtils::GetCurrentStageLevel() < StageUtils::GetCurrentStageHighLevel() || (isBreak && StageManager::Instance()->IsOver()))
        StageManager::Instance()->ChangeHighStage();
    SoundManager::Instance()->PlayBgmWithLocalId(isBreak ? "Bgm_Stage_Boss" : "Bgm_Stage", "BGM");
}

void MainUI_StageInfoPopup::OnClickStagePopup()
{
    if (const MetaStageInfo* stage = StageUtils::GetMetaStageInfo(StageUtils::GetCurrentStageLevel()))
        StageMovePopup::CreatePopup(stage->_level).Forget();
}

// After a lost fight against the boss he trains first: until he is clearly stronger, or for ten minutes.
namespace {
struct LastTry {
    double strength = 0, at = 0;
};
}
static const Habits::Fill boss{ Habit::Boss,
    +[] {
        LastTry& last = State<LastTry>();
        const LastTry now{ PlayerStatUtils::CombatPoint.ComputeValue(), GameTime::RealSeconds() };
        auto* road = PopupManager::Instance()->FindPopup<MainUI_StageInfoPopup>();
        if (GlobalValueUtils::IsStageBreak())
            last = now;
        else if (road && PlayerUtils::IsOnRoad() && (now.strength > last.strength * 1.2 || now.at > last.at + 600))
            road->OnClickRepeatBreakButton();
    } };

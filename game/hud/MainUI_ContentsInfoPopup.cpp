#include "hud/MainUI_ContentsInfoPopup.h"
#include "battle/StageManager.h"
#include "data/GlobalValueUtils.h"
#include "engine/Format.h"
#include "engine/Tween.h"
#include "framework/GaugeDisplay.h"
#include "player/PlayerUtils.h"
#include <algorithm>

POPUP(MainUI_ContentsInfoPopup)

Task<Ref<MainUI_ContentsInfoPopup>> MainUI_ContentsInfoPopup::CreatePopup()
{
    return PopupManager::ShowPopup<MainUI_ContentsInfoPopup>();
}

void MainUI_ContentsInfoPopup::SetInfo() { _contentsNameGbj->SetActive(false); }

void MainUI_ContentsInfoPopup::ShowContetntsName(const std::string& contentsName)
{
    _contentsNameGbj->SetActive(true);
    _contentsNameText->SetText(contentsName);
}

void MainUI_ContentsInfoPopup::SetGaugeDesc(const std::string& desc)
{
    if (_gaugeDescText->Text() != desc)
        _gaugeDescText->SetText(desc);
}

static float Share(double current, double max) { return max > 0 ? static_cast<float>(std::clamp(current / max, 0.0, 1.0)) : 0; }

void MainUI_ContentsInfoPopup::ShowProgress(double current, double max)
{
    shownCurrent = current;
    shownMax = max;
    _progressGauge->SetInfo(current, max, 0);
}

void MainUI_ContentsInfoPopup::InitProcessGauge(int, double current, double max)
{
    ShowProgress(current, max);
    following.Kill();
    followed = Share(current, max);
    _followGauge->SetValue(followed);
}

void MainUI_ContentsInfoPopup::RefreshProcessGauge(int, double current, double max)
{
    if (current == shownCurrent && max == shownMax) // told in each frame
        return;
    ShowProgress(current, max);
    followed = Share(current, max);
    following.Kill();
    following = Tween::Start(Shown()).Append(To::Value(*_followGauge, followed, 0.65f));
}

void MainUI_ContentsInfoPopup::RefreshRemainTime(float remainTime, float maxTime)
{
    _remainTimeSlider->SetValue(maxTime > 0.001f ? remainTime / maxTime : 0);
    _remainTimeText->SetText(FormatNumber(remainTime, "0.#"));
}

void MainUI_ContentsInfoPopup::OnClickRetreat()
{
    StageManager* stages = StageManager::Instance();
    if (!stages->CanRetreat())
        return;
    if (PlayerUtils::IsOnRoad())
        stages->FailStage({});
    else
        stages->FailContents(false).Forget();
}

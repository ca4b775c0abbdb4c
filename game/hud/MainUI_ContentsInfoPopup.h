#pragma once
#include "battle/FightPanel.h"
#include "engine/Tween.h"

class GaugeDisplay;
class Label;
class Slider;

// Over a boss of the road and most dungeons: a gauge with what it means, the time, and the way out.
class MainUI_ContentsInfoPopup : public FightPanel {
public:
    static constexpr PopupKind kind{ .path = "templates/hud/MainUI_ContentsInfoPopup", .depthTag = UIUtils::DEPTH_10, .IsSaveWhenHidePopup = false, .CanHideUseBackButton = false };
    static Task<Ref<MainUI_ContentsInfoPopup>> CreatePopup();

    void SetInfo();
    void ShowContetntsName(const std::string& contentsName);
    void OnClickRetreat();

    void SetGaugeDesc(const std::string& desc) override;
    void InitProcessGauge(int index, double current, double max) override;
    void RefreshProcessGauge(int index, double current, double max) override;
    void RefreshRemainTime(float remainTime, float maxTime) override;
    FIELDS(FightPanel, _contentsNameGbj, _contentsNameText, _gaugeDescText, _progressGauge, _followGauge, _remainTimeSlider, _remainTimeText)
    OPERATIONS(MainUI_ContentsInfoPopup, FightPanel, OnClickRetreat)

private:
    void ShowProgress(double current, double max);

    Needed<GameObject> _contentsNameGbj;
    Needed<Label> _contentsNameText, _gaugeDescText;
    Needed<GaugeDisplay> _progressGauge;
    Needed<Slider> _followGauge; // stays behind what is lost
    Needed<Slider> _remainTimeSlider;
    Needed<Label> _remainTimeText;
    Tween following;
    float followed = 0; // where the follow bar goes
    double shownCurrent = -1, shownMax = -1;
};

#pragma once
#include "battle/FightPanel.h"
#include "engine/Tween.h"

class GaugeDisplay;
class Label;
class SwitchComponent;

// Over the road: where the hero is, how many have fallen until the boss comes, and the switch that lets him come or not.
class MainUI_StageInfoPopup : public FightPanel {
public:
    static constexpr PopupKind kind{
        .path = "templates/hud/MainUI_StageInfoPopup", .depthTag = UIUtils::DEPTH_10, .IsSaveWhenHidePopup = false, .CanHideUseBackButton = false
    };
    static Task<Ref<MainUI_StageInfoPopup>> CreatePopup();

    void SetInfo();
    void RefreshStage();
    void RefreshRepeatBreakSwitch();
    void RefreshStageGauge(double value, double maxValue);
    void OnClickRepeatBreakButton();
    void OnClickStagePopup();

    void RefreshProcessGauge(int, double current, double max) override { RefreshStageGauge(current, max); }
    void OnEnabled() override;
    FIELDS(FightPanel, _chapterNumAndNameText, _stageText, _stageGauge, _repeatBreakSwitch, _repeatIconRT)
    OPERATIONS(MainUI_StageInfoPopup, FightPanel, OnClickRepeatBreakButton, OnClickStagePopup)

private:
    Needed<Label> _chapterNumAndNameText, _stageText;
    Needed<GaugeDisplay> _stageGauge;
    Needed<SwitchComponent> _repeatBreakSwitch;
    Needed<GameObject> _repeatIconRT; // turns while the stage repeats
    Tween turning;
    double shownValue = -1, shownMax = -1;
};

#pragma once
#include "engine/Tween.h"
#include "framework/CommonPopup.h"

class Label;

// After every change of the hero's stats: his strength runs from what it was to what it is, green upwards and red downwards. It
// keeps clear of what the player works with on the screen that is open, and of what is told meanwhile, as why he is weaker. A change too
// small to be read shows nothing.
class BattlePointToastPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/popups/BattlePointToastPopup",
        .depthTag = UIUtils::DEPTH_50,
        .isShowTriggered = false,
        .IsSaveWhenHidePopup = false,
        .CanHideUseBackButton = false };

    static Task<> CreatePopup();
    static Task<> OpenSample();
    static void ResetCachedBattlePoint(); // from here on changes count
    static void SkipShow();               // leaves out the next one

    void Hide(bool isForceNotSave = false) override;
    void OnFrame() override { KeepOffToasts(); }
    FIELDS(CommonPopup, panel, prevBattlePointText, nextBattlePointText)
    OPERATIONS(BattlePointToastPopup, CommonPopup)

private:
    void Show(double before, double now);
    void KeepOffToasts();
    using CommonPopup::Show;

    Needed<RectTransform> panel;
    Needed<Label> prevBattlePointText, nextBattlePointText;
    Tween seq;
    double first = 0, shown = 0; // steps in quick succession, as of a held button, are one change
};

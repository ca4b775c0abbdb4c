#pragma once
#include "framework/PopupManager.h"

// The panel over a fight: what it is about, how far it has got, how long it lasts. One shows at a time; whoever sends the enemies
// finds it with FightPanel::Open() and fills it, and does without when there is none.
class FightPanel : public CommonPopup {
public:
    static FightPanel* Open();
    static void HideAll();

    // Gauges count from 0; most panels have one. A panel ignores what it has no place for.
    virtual void InitProcessGauge(int /*index*/, double /*current*/, double /*max*/) {}    // stands there at once
    virtual void RefreshProcessGauge(int /*index*/, double /*current*/, double /*max*/) {} // the lost part stays behind for a moment
    virtual void RefreshRemainTime(float /*remainTime*/, float /*maxTime*/) {}
    virtual void SetGaugeDesc(int /*index*/, const std::string& /*desc*/) {} // whose or what it is
    virtual void SetStage(const std::string& /*stage*/) {}                   // that a climb has reached
    virtual void ShowDamage(double /*dealt*/, bool /*isNewRecord*/) {}

    float bannerDrop = 0; // how much lower bosses are announced than elsewhere, for it reaches further down

    FIELDS(CommonPopup, bannerDrop)
};

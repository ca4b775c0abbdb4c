#pragma once
#include "framework/PopupManager.h"

class ChosenFrame;
class GaugeDisplay;
class Label;
class RemainTimer;
class SlotGenerator;
class SpriteChanger;
class UIButton;
struct MetaAdBuffInfo;

// What adverts bring: an hour of strength each, and levels.
class AdBuffPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/device/AdBuffPopup" };
    static Task<Ref<AdBuffPopup>> CreatePopup() { return PopupManager::CreatePopup<AdBuffPopup>(); }

    void Refresh();
    void OnEnabled() override;
    FIELDS(CommonPopup, slots, neverAgain)

private:
    Needed<SlotGenerator> slots;
    Needed<GameObject> neverAgain; // leads to a life without adverts
};

class AdBuffSlot : public Component {
public:
    void SetInfo(const MetaAdBuffInfo* row);
    void OnClickLevelUp();
    void OnClickWatch();
    FIELDS(Component, icon, nameText, valueText, levelText, expGauge, levelUpButton, levelUpRedDot, advertPlace, watchButton, remainTimer)
    OPERATIONS(AdBuffSlot, Component, OnClickLevelUp, OnClickWatch)

private:
    const MetaAdBuffInfo* row = nullptr;
    Needed<SpriteChanger> icon;
    Needed<Label> nameText, valueText, levelText;
    Needed<GaugeDisplay> expGauge;
    Needed<UIButton> levelUpButton;
    Needed<GameObject> levelUpRedDot, advertPlace, watchButton;
    Needed<RemainTimer> remainTimer;
};

#pragma once
#include "battle/DpsUtils.h"
#include "engine/GameObject.h"
#include "engine/Tween.h"

class GaugeDisplay;
class Label;
class SlotGenerator;
class SpriteChanger;
class UITabGroupBase;

// One source of damage on the panel.
class DpsSlot : public Component {
public:
    void SetInfo(const DpsUtils::Source& source, double totalDamage, bool isTotal);
    FIELDS(Component, iconBackSprite, iconFrameSprite, iconSprite, nameText, damageText, gaugeDisplay)

private:
    Needed<SpriteChanger> iconBackSprite, iconFrameSprite, iconSprite;
    Needed<Label> nameText, damageText;
    Needed<GaugeDisplay> gaugeDisplay;
};

// The damage meter on the main screen: a button opens the panel, which lists the sources of damage, the strongest first, in all
// or for each use.
class DpsDisplay : public Component {
public:
    bool IsOpen() const { return isDpsPanelOpened; }
    void OnClickDisplayButton();
    void OnClickDpsResetButton();
    void RefreshDps(); // begins anew and closes

    void OnCreated() override;
    void OnFrame() override;
    FIELDS(Component, dpsPanelGbj, dpsDisplayBtnSpriteChanger, slotGenerator, uiTabGroupBase)
    OPERATIONS(DpsDisplay, Component, OnClickDisplayButton, OnClickDpsResetButton)

private:
    void ClickTabGroup(const std::string& key);
    void RefreshSlot();

    Needed<GameObject> dpsPanelGbj;
    Needed<SpriteChanger> dpsDisplayBtnSpriteChanger;
    Needed<SlotGenerator> slotGenerator;
    Needed<UITabGroupBase> uiTabGroupBase;
    Tween motion;
    double refreshTime = 0; // seconds to the next refresh
    bool isDpsPanelOpened = false;
};

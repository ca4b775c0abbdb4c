#pragma once
#include "battle/DpsUtils.h"
#include "engine/Tween.h"
#include "engine/GameObject.h"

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
    Ref<SpriteChanger> iconBackSprite, iconFrameSprite, iconSprite;
    Ref<Label> nameText, damageText;
    Ref<GaugeDisplay> gaugeDisplay;
};

// The damage meter on the main screen: a button opens the panel, which lists the sources of damage, the strongest first, in all
// or for each use.
class DpsDisplay : public Component {
public:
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

    Ref<GameObject> dpsPanelGbj;
    Ref<SpriteChanger> dpsDisplayBtnSpriteChanger;
    Ref<SlotGenerator> slotGenerator;
    Ref<UITabGroupBase> uiTabGroupBase;
    Tween motion;
    double refreshTime = 0; // seconds to the next refresh
    bool isDpsPanelOpened = false;
};

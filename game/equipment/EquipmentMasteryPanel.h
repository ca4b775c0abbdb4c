#pragma once
#include "data/EquipmentTables.h"
#include "engine/GameObject.h"

class GaugeDisplay;
class GrowthButton;
class Label;
class PriceDisplay;
class SuccessMotion;
class UIButton;

// The mastery of one kind of equipment: it is raised step by step, and awakened at the last one.
class EquipmentMasteryPanel : public Component {
public:
    void SetInfo(EquipType type);
    void Refresh();
    void OnClickAwakeLv();

    void OnEnabled() override;
    FIELDS(Component, _titleText, _statText, _gaugeDisplay, _reinforcebutton, _awakeButton, _awakeLvPrice, success)
    OPERATIONS(EquipmentMasteryPanel, Component, OnClickAwakeLv)

private:
    Needed<Label> _titleText, _statText;
    Needed<GaugeDisplay> _gaugeDisplay;
    Needed<GrowthButton> _reinforcebutton;
    Needed<UIButton> _awakeButton;
    Needed<PriceDisplay> _awakeLvPrice;
    Needed<SuccessMotion> success;
    EquipType type{};
    const MetaEquipmentMasteryInfo* metaInfo = nullptr;
};

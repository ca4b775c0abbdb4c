#pragma once
#include "framework/SwitchComponent.h"

class Image;
class Label;
class SlotGenerator;
class UIButton;
class UITabGroupBase;

// The altars of one grade, and the way to more material.
class CharacterAltarInitializer : public CaseInitializer {
public:
    void Init(std::string key) override;
    void Refresh();
    void OnClickGradeTab(const std::string& key);
    void ClickAltarAllLevelUp();

    void OnCreated() override;
    void OnEnabled() override;
    FIELDS(CaseInitializer, stone, slots, _totalLevelText, altarSummonMoveText, summonButton, altarAllLevelUp, _gradeTabGroup)
    OPERATIONS(CharacterAltarInitializer, CaseInitializer, ClickAltarAllLevelUp)

private:
    void RefreshGrade2TabVisible();
    void RefreshTotal();

    Needed<Image> stone;
    Needed<SlotGenerator> slots;
    Needed<Label> _totalLevelText, altarSummonMoveText;
    Needed<GameObject> summonButton;
    Needed<UIButton> altarAllLevelUp;
    Needed<UITabGroupBase> _gradeTabGroup;
    int currentGrade = 1;
};

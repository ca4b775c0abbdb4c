#pragma once
#include "engine/GameObject.h"
#include "engine/Handler.h"
#include <vector>

class Image;
class Label;
class UIButton;
class UIToggle;
struct MetaSkillInfo;

// One of the hero's skills in the fight: how long it still needs, and that it waits for its turn. A tap casts it.
class SkillEquipCoolTimeSlot : public Component {
public:
    void SetInfo(int place, int preset); // places count from 0
    void UpdateCoolTime();
    const MetaSkillInfo* Row() const { return row; }
    Event<> onClick;

    void OnCreated() override;
    FIELDS(Component, icon, coolTimeImage, coolTimeText, ready)

private:
    Needed<Image> icon, coolTimeImage; // the second one covers what its time has left
    Needed<Label> coolTimeText;
    Needed<GameObject> ready;
    const MetaSkillInfo* row = nullptr;
    int shownTenths = 0; // of a second; below 0 a word stands there
};

// The skills of the preset in force, side by side, and whether the hero casts them by himself.
class MainUISkillInfo : public Component {
public:
    void Refresh();
    void OnUseSkill(const MetaSkillInfo* row);
    void OnClickEmpty(int place);
    void OnClickAutoHuntToggle(UIToggle& toggle);

    void OnCreated() override;
    void OnEnabled() override;
    void OnFrame() override;
    FIELDS(Component, _slots, _autoSkillToggle)

private:
    std::vector<Ref<SkillEquipCoolTimeSlot>> _slots;
    Needed<UIToggle> _autoSkillToggle;
};

// Which presets are in force: of what is worn, of random options, of perks. A tap on one steps on to the next that holds something, and
// without one it isn't there: beside the quest's reward a finger soon goes astray.
class MainUIPresetInfo : public Component {
public:
    void RefreshPresetTexts();
    void OnClickSkillPreset();
    void OnClickContentsOptionPreset();
    void OnClickPerkPreset();

    void OnCreated() override;
    void OnEnabled() override;
    FIELDS(Component, _presetButtonList, _presetTextList, _challengeDimObject)

private:
    std::vector<Ref<UIButton>> _presetButtonList;
    std::vector<Ref<Label>> _presetTextList;
    Needed<GameObject> _challengeDimObject; // while a boss is fought with a preset of its own
};

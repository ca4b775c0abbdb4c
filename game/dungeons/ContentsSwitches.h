#pragma once
#include "engine/GameObject.h"
#include "engine/Handler.h"

class UIToggle;
struct MetaContentsInfo;

// Whether a dungeon is fought with a preset of its own, and the way to it. Switched on while nobody in it fights, it opens.
class ContentsPresetSwitch : public Component {
public:
    void SetInfo(const MetaContentsInfo& row);
    void OnClickChangePreset();

    void OnCreated() override;
    void OnEnabled() override;
    FIELDS(Component, usePresetToggle)
    OPERATIONS(ContentsPresetSwitch, Component, OnClickChangePreset)

private:
    void Refresh();
    void OnClickPresetToggle(UIToggle& toggle);
    Needed<UIToggle> usePresetToggle;
    const MetaContentsInfo* metaInfo = nullptr;
};

// Whether a victory is followed by the next run.
class AutoChallengeSwitch : public Component {
public:
    void SetInfo(const MetaContentsInfo& row);
    Event<> onChange; // by the player

    void OnCreated() override;
    void OnEnabled() override;
    FIELDS(Component, _autoChallengeToggle)

private:
    void Refresh();
    Needed<UIToggle> _autoChallengeToggle;
    const MetaContentsInfo* metaInfo = nullptr;
};

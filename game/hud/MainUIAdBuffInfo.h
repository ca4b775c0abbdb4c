#pragma once
#include "engine/FeatureCalls.h"
#include "engine/GameObject.h"
#include "engine/Task.h"
#include <vector>

class Image;
class SlotGenerator;

// What strengthens the hero for a time, as small signs under the player's money. Each feature tells which of its own there are.
struct HudBuff {
    Name picture;
    bool isActive = false;
    bool hasRedDot = false;
};
enum class HudBuffSource { Adverts, Guild, Boosting, Count };
using HudBuffs = FeatureCalls<HudBuffSource, std::vector<HudBuff>()>;

class MainUIAdBuffInfo : public Component {
public:
    static Task<> TellEnd(std::string localId); // why the hero is weaker: who sleeps reads it when he wakes
    void Refresh();
    void OnClick();

    void OnEnabled() override;
    FIELDS(Component, slots)
    OPERATIONS(MainUIAdBuffInfo, Component, OnClick)

private:
    Needed<SlotGenerator> slots;
};

class MainUIAdBuffSlot : public Component {
public:
    void SetInfo(const HudBuff& buff);
    FIELDS(Component, _iconImage, _effect, _redDotGbj)

private:
    Needed<Image> _iconImage;
    Needed<GameObject> _effect, _redDotGbj;
};

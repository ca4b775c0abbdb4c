#pragma once
#include "events/RewardLadder.h"
#include "framework/SwitchComponent.h"

class GaugeDisplay;
class Image;
class Label;
class PriceDisplay;
class RemainTimer;
class RewardTrackSlot;
class SlotGenerator;
class UIButton;
class UITabGroupBase;

// One of the two boosts: what it multiplies, and how much of it is left.
class BoostingBuffSlot : public Component {
public:
    void Refresh();
    void OnClickStart(); // or buy

    void OnEnabled() override;
    FIELDS(Component, isPremium, titleText, statusText, options, gauge, timeText, button, buttonText, price)
    OPERATIONS(BoostingBuffSlot, Component, OnClickStart)

private:
    bool isPremium = false;
    Needed<Label> titleText, statusText, timeText, buttonText;
    Needed<SlotGenerator> options;
    Needed<GaugeDisplay> gauge;
    Needed<UIButton> button;
    Ref<PriceDisplay> price; // of the one that is bought
};

// What a boost does to one kind of find: "×2".
class BoostingBuffIconSlot : public Component {
public:
    void SetInfo(Name picture, double value);
    FIELDS(Component, icon, valueText)

private:
    Needed<Image> icon;
    Needed<Label> valueText;
};

// A step of the pass, with its free and its bought rewards.
class BoostingPassSlot : public Component {
public:
    void SetInfo(std::size_t place, const LadderStep& step, const LadderStep& premiumStep);
    FIELDS(Component, line, needText, freeSlots, premiumSlots)

private:
    Needed<LadderLine> line;
    Needed<Label> needText;
    std::vector<Ref<RewardTrackSlot>> freeSlots, premiumSlots;
};

// Boost time: the boosts, and the pass for playing meanwhile.
class CaseBoosting : public CaseInitializer {
public:
    void Init(std::string key) override; // "buff" or "pass"

    void OnEnabled() override;
    FIELDS(CaseInitializer, tabGroup, remainTimer, progressText, passSlots, premiumLock)

private:
    void RefreshPass();
    Needed<UITabGroupBase> tabGroup;
    Needed<RemainTimer> remainTimer;
    Needed<Label> progressText;
    Needed<SlotGenerator> passSlots;
    Needed<GameObject> premiumLock;
};

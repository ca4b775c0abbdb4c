#pragma once
#include "engine/Handler.h"
#include "framework/ClaimDisplay.h"
#include <string>

class BuyItemSlot;
class GaugeDisplay;
class Label;
class SlotGenerator;
class UIButton;

struct RewardStep {
    double need = 0;
    Name itemId;
    double amount = 0;
    ClaimState state{};
    std::string needText = {}; // a finished text; empty: the number
};

// Rewards at equal distances along a gauge. The one that can be claimed shines; a tap on others tells what they are.
class RewardTrackDisplay : public Component {
public:
    void SetInfo(double reached, const std::vector<RewardStep>& steps, std::function<void(int step)> onClaim);
    void ShowClaimed(int step); // just now

    FIELDS(Component, gauge, steps)

private:
    Needed<GaugeDisplay> gauge;
    Needed<SlotGenerator> steps;
};

// One of them; a ClaimDisplay beside it shows its state.
class RewardTrackSlot : public Component {
public:
    void SetInfo(const RewardStep& step, Handler<> onClaim);
    void Claim() { onClaim(); }
    void ShowClaimed() { Get<ClaimDisplay>()->ShowClaimed(); }

    FIELDS(Component, itemSlot, needText)
    OPERATIONS(RewardTrackSlot, Component, Claim)

private:
    Needed<BuyItemSlot> itemSlot;
    Needed<Label> needText;
    Handler<> onClaim;
};

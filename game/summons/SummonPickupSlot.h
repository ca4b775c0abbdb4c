#pragma once
#include "engine/GameObject.h"
#include "summons/SummonTacticsUtils.h"

class BuyItemSlot;
class GaugeDisplay;
class Graphic;
class ItemDisplay;
class Label;
class LockCover;
class RemainTimer;
class RewardTrackDisplay;
class SummonButton;
class SwitchComponent;

// The card of a summon that favours a piece: which one, for how long, and what summoning there brings besides. Where the player has the
// choice, he makes it first.
class SummonPickupSlot : public Component {
public:
    void SetInfo(const SummonPickup& next);
    void Refresh(); // what is summoned there has changed, or the week is over
    void OnClickProbability();
    void OnClickSelectPickup();

    void OnEnabled() override;
    FIELDS(Component, ground, choiceSwitch, _titleText, nameText, itemSlot, remainTimer, _summonTicketDisplay, invitationText, expText, rewardTrack,
        _smallSummonButton, _largeSummonButton, selectTitleText, selectTimer, _selectPickupText, _lockGbj)
    OPERATIONS(SummonPickupSlot, Component, OnClickProbability, OnClickSelectPickup)

private:
    void OnTimeOver();

    Needed<Graphic> ground;
    Needed<SwitchComponent> choiceSwitch; // "chosen" or "open"
    Needed<Label> _titleText, nameText, invitationText, expText, selectTitleText, _selectPickupText;
    Needed<BuyItemSlot> itemSlot;
    Needed<RemainTimer> remainTimer, selectTimer;
    Needed<ItemDisplay> _summonTicketDisplay;
    Needed<RewardTrackDisplay> rewardTrack;
    Needed<SummonButton> _smallSummonButton, _largeSummonButton;
    Needed<LockCover> _lockGbj;
    SummonPickup pickup;
};

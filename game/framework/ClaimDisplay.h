#pragma once
#include "engine/GameObject.h"
#include "engine/Graphic.h"
#include <vector>

NAMED_ENUM(ClaimState, UnderWay, Claimable, Claimed)
constexpr ClaimState ClaimStateOf(bool isClaimed, bool isEarned)
{
    return isClaimed ? ClaimState::Claimed : isEarned ? ClaimState::Claimable : ClaimState::UnderWay;
}

// How a reward stands, in missions, tracks and passes: what is waited for, what can be taken, what was taken. The template
// says what belongs to each, by the names of the fields.
class ClaimDisplay : public Component {
public:
    void SetState(ClaimState next);
    bool IsClaimable() const { return state == ClaimState::Claimable; }
    void SetUsualColor(Color color) { usualColor = color; } // from the next state on
    void ShowClaimed();                                     // just now: the seal falls on it

    void OnSetUp() override; // the ground is its own, unless the template names another
    void OnCreated() override { SetState(state); }
    FIELDS(Component, underWay, claimable, claimed, contents, ground, usualColor, claimableColor, claimedColor, state)

private:
    std::vector<Ref<GameObject>> underWay, claimable, claimed; // shown in their state only
    Ref<GroupAlpha> contents;                                  // pale once it is claimed
    Ref<Graphic> ground;
    Color usualColor, claimableColor; // of the ground
    Color claimedColor{ 0, 0, 0, 0 }; // without alpha it is as usual again
    ClaimState state = ClaimState::UnderWay;
};

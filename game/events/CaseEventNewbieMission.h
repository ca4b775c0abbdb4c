#pragma once
#include "data/EventTables.h"
#include "framework/SwitchComponent.h"

class ClaimDisplay;
class GaugeDisplay;
class GoodsChest;
class Label;
class LockCover;
class MissionDisplay;
class RedDotActive;
class SlotGenerator;

// A mission of one day.
class EventNewbieMissionSlot : public Component {
public:
    void SetInfo(const MetaEventNewbieMissionInfo& row, Handler<> claim);
    FIELDS(Component, mission, _lockGbj)

private:
    Needed<MissionDisplay> mission;
    Needed<LockCover> _lockGbj;
};

// The newcomer's missions: the great prize for all of them above, those of one day below.
class CaseEventNewbieMission : public CaseInitializer {
public:
    void Init(std::string key) override; // begins with the first day that has something to claim
    void OnClickNegative() { ShowDay(selectDay - 1); }
    void OnClickPositive() { ShowDay(selectDay + 1); }
    void ClickReceive(); // the great prize

    void OnEnabled() override;
    FIELDS(CaseInitializer, descText, finalProgress, chest, finalRewards, finalClaim, dayText, leftArrow, rightArrow, leftRedDot, rightRedDot, missions)
    OPERATIONS(CaseEventNewbieMission, CaseInitializer, OnClickNegative, OnClickPositive, ClickReceive)

private:
    void ShowDay(int day);
    void Refresh() { ShowDay(selectDay); }
    void Claim(const MetaEventNewbieMissionInfo& row);

    Needed<Label> descText, dayText;
    Needed<GaugeDisplay> finalProgress;
    Needed<GoodsChest> chest;
    Needed<SlotGenerator> finalRewards, missions;
    Needed<ClaimDisplay> finalClaim;
    Needed<GameObject> leftArrow, rightArrow, leftRedDot, rightRedDot; // something waits on a day before, or after
    int selectDay = 1;
};

#pragma once
#include "data/ConquestTables.h"
#include "dungeons/ContentsCards.h"
#include "engine/Task.h"

class Label;
class RemainTimer;
class SlotGenerator;

// A place on the conquest's card: the fort that the player holds there, and his rank.
class ContentsConquestChallengeNodeSlot : public Component {
public:
    void SetInfo(const MetaContentsConquestInfo* node); // null: it is free
    FIELDS(Component, occupySwitch, fort, nodeNameText, rankText)

private:
    Needed<class SwitchComponent> occupySwitch;
    Needed<class Image> fort;
    Needed<Label> nodeNameText, rankText;
};

// The conquest in the dungeons' hub: the player's forts, what they bring a day, and the way to the map.
class ContentsConquestSlot : public ContentsCard {
public:
    void SetInfo(const MetaContentsInfo& row) override;
    void Refresh();
    void OnClickChallenge();

    void OnEnabled() override;
    FIELDS(ContentsCard, _name, resetRemainTimer, expectedPoint, expectedPointText, nodeSlotGenerator, mapButton)
    OPERATIONS(ContentsConquestSlot, ContentsCard, OnClickChallenge)

private:
    LifeTask RefreshRanks();

    Needed<GameObject> expectedPoint; // while a season runs
    Needed<GameObject> mapButton;
    Needed<Label> _name, expectedPointText;
    Needed<RemainTimer> resetRemainTimer;
    Needed<SlotGenerator> nodeSlotGenerator;
};

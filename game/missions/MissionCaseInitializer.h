#pragma once
#include "data/MissionTables.h"
#include "framework/SwitchComponent.h"

class RedDotActive;
class RemainTimer;
class SlotGenerator;
class UIButton;
class UITabGroupBase;

// The missions of the quest log: one period at a time.
class MissionCaseInitializer : public CaseInitializer {
public:
    void Init(std::string key) override;
    void SetMissionTab(const std::string& key);
    void RefreshMissionSlots();
    void OnClickTypeReceiveAll();
    void OnClickAllTypeReceiveAll();

    void OnCreated() override;
    void OnEnabled() override;
    FIELDS(CaseInitializer, missionSlotGenerator, missionTabGroup, allReceiveButtonReddot, allTypeMissionReceive, remainTimer)
    OPERATIONS(MissionCaseInitializer, CaseInitializer, OnClickTypeReceiveAll, OnClickAllTypeReceiveAll)

private:
    void CountDown(); // and again from there

    Needed<SlotGenerator> missionSlotGenerator;
    Needed<UITabGroupBase> missionTabGroup;
    Needed<RedDotActive> allReceiveButtonReddot; // of the button for the period; the other claims all of them
    Needed<UIButton> allTypeMissionReceive;
    Needed<RemainTimer> remainTimer; // until the period is over
    MissionCategory currCategory{};
};

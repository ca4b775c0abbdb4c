#pragma once
#include "framework/PopupManager.h"

class SlotGenerator;
class UITabGroupBase;

// What there is to do on the map this season, alone and with the guild.
class ConquestMissionPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/conquest/ConquestMissionPopup" };
    static Task<Ref<ConquestMissionPopup>> CreatePopup() { return PopupManager::ShowPopup<ConquestMissionPopup>(); }

    void SetInfo();
    void Refresh();
    void OnClickReceiveAll();

    void OnEnabled() override;
    FIELDS(CommonPopup, missionTabGroup, missionSlotGenerator)
    OPERATIONS(ConquestMissionPopup, CommonPopup, OnClickReceiveAll)

private:
    Needed<UITabGroupBase> missionTabGroup;
    Needed<SlotGenerator> missionSlotGenerator;
};

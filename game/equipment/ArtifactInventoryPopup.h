#pragma once
#include "framework/PopupManager.h"

class Label;
class LongList;
class UIButton;

// The artifacts that wait to be worn or taken apart: for each part the best one first, where it beats what is worn.
class ArtifactInventoryPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/equipment/ArtifactInventoryPopup" };
    static constexpr int COL_CNT = 6;
    static Task<Ref<ArtifactInventoryPopup>> CreatePopup() { return PopupManager::ShowPopup<ArtifactInventoryPopup>(); }

    void SetInfo(); // also when strengths may have changed
    void OnClickAutoEquip();
    void OnClickAllDisassemble();

    void OnEnabled() override;
    FIELDS(CommonPopup, scroller, autoEquipBtn, allDisassembleBtn, arrow, betterText, emptyGbj)
    OPERATIONS(ArtifactInventoryPopup, CommonPopup, OnClickAutoEquip, OnClickAllDisassemble)

private:
    void RefreshSlots();

    Needed<LongList> scroller;
    Needed<UIButton> autoEquipBtn, allDisassembleBtn;
    Needed<GameObject> arrow, emptyGbj;
    Needed<Label> betterText;
};

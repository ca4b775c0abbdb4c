#pragma once
#include "framework/PopupManager.h"

class ArtifactInfoPanel;
class ArtifactSlot;
class Label;
class SlotGenerator;
class UIButton;

// One of the seven parts, with what is worn there.
class EquipArtifactSlot : public Component {
public:
    void SetInfo(int part);
    void SetSelect(bool isSelected);
    Event<> onClick;

    void OnCreated() override;
    FIELDS(Component, button, artifactSlot, emptyObject, levelText, reddotObject)

private:
    Needed<UIButton> button;
    Needed<ArtifactSlot> artifactSlot;
    Needed<GameObject> emptyObject;
    Ref<Label> levelText;         // of the part, also of an empty one
    Ref<GameObject> reddotObject; // it can be raised
};

// Where the level of a part goes: a tap on another one swaps the two.
class ArtifactLevelChangePanel : public Component {
public:
    void Show(int part);
    void Hide() { Object().SetActive(false); }
    FIELDS(Component, equipEquipSlotBtns)
    OPERATIONS(ArtifactLevelChangePanel, Component, Hide)

private:
    void OnClickSlotEquipSlotBtn(int part);
    Needed<SlotGenerator> equipEquipSlotBtns;
    int part_1 = 0;
};

// The worn artifacts, over the page where they are made.
class ArtifactEquipInfoPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/equipment/ArtifactEquipInfoPopup", .IsSaveWhenHidePopup = false, .CanHideUseBackButton = false };
    static Task<Ref<ArtifactEquipInfoPopup>> CreatePopup() { return PopupManager::ShowPopup<ArtifactEquipInfoPopup>(); }

    void SetInfo();
    void SelectArtifactEquipSlot(int artifactPart); // -1: none
    void ShowLevelChange(int part);

    bool CanHideUseBackButton() const override { return artifactLevelChangePanel->Object().IsActive(); } // that panel only
    void OnClickCancelButton() override { artifactLevelChangePanel->Hide(); }

    void OnEnabled() override;
    FIELDS(CommonPopup, equipSlotGenerator, chooseHint, equipInfoPanel, artifactLevelChangePanel)

private:
    void OnRefreshArtifact();
    void RefreshSlots();
    void ClickSlot(int part);

    Needed<SlotGenerator> equipSlotGenerator;
    Needed<GameObject> chooseHint; // while something is worn and nothing chosen
    Needed<ArtifactInfoPanel> equipInfoPanel;
    Needed<ArtifactLevelChangePanel> artifactLevelChangePanel;
    int selectedArtifactPart = -1;
};

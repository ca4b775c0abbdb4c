#pragma once
#include "framework/PopupManager.h"

class Image;
class Label;
class MainUIButton;
class SwitchComponent;
class UIButton;

// Along the lower edge: the six menus and the way back. One menu is open at a time, and its button is lit meanwhile. A menu is there
// as soon as the game has a popup of its name; nothing has to be registered here.
class MainUIButtonPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/hud/MainUIButtonPopup", .IsSaveWhenHidePopup = false, .CanHideUseBackButton = false };
    static Task<Ref<MainUIButtonPopup>> CreatePopup();

    enum class PopupType { None, Training, Tactics, Equipment, Contents, QuestLog, Shop, Chat }; // the chat has no button
    static PopupType GetBtnType(const CommonPopup* popup);
    static bool IsLocked(std::string_view popup);       // its menu, if it has one
    static const char* TitleOf(std::string_view popup); // the text id on that menu's button; "": it has none
    static void HideAllDependencyPanels(PopupType except = PopupType::None);

    void OnClickedBtn(PopupType type); // after the button has changed
    void OnClickedLockedBtn(PopupType type);
    void OnClickedReturn();
    void RefreshLockObject();
    void RefreshEquipmentRedDot();

    void OnCreated() override;
    void OnLateFrame() override { ArtifactProgressUpdate(); }
    FIELDS(CommonPopup, _buttons, _lockedButtons, _btnLockSwitchComponents, _centerDeco, _returnButton, _rewardDotGbj, _equipmentRedDotGbj, _artifactRedDotGbj,
        _artifactRedDotNumText, _artifactProgressGbj, _artifactProgressImg)
    OPERATIONS(MainUIButtonPopup, CommonPopup, OnClickedReturn)

private:
    void OnShowPopup(CommonPopup& popup);
    void OnHidePopup(CommonPopup& popup);
    void SetMenuOpen(PopupType type, bool isOpen);
    void ArtifactProgressUpdate();
    void RefreshRewardDot();

    // By PopupType, from Training on.
    std::vector<Ref<MainUIButton>> _buttons;
    std::vector<Ref<UIButton>> _lockedButtons;
    std::vector<Ref<SwitchComponent>> _btnLockSwitchComponents;
    Needed<GameObject> _centerDeco, _returnButton;
    Needed<GameObject> _rewardDotGbj; // on the way back: the quest line has something to give
    // On the equipment's button: a plain dot or the number of artifacts that wait, and how far the next one is.
    Needed<GameObject> _equipmentRedDotGbj, _artifactRedDotGbj, _artifactProgressGbj;
    Needed<Label> _artifactRedDotNumText;
    Needed<Image> _artifactProgressImg;
};

#pragma once
#include "framework/PopupManager.h"
#include "tactics/TacticsBuildUtils.h"

class GaugeDisplay;
class Image;
class Label;
class SlotGenerator;
class SuccessMotion;
class UIButton;

// A build's banner; the chosen one hangs lower.
class TacticsBuildInfoTabSlot : public Component {
public:
    void SetInfo(const MetaTacticsBuildInfo& row);
    void SetSelect(bool isSelected);
    void RefreshRedDot();
    const MetaTacticsBuildInfo& MetaInfo() const { return *metaInfo; }
    void OnClick() { onClick(); }

    Event<> onClick;
    FIELDS(Component, banner, chosenBanner, nameText, redDotObject)
    OPERATIONS(TacticsBuildInfoTabSlot, Component, OnClick)

private:
    Needed<Image> banner, chosenBanner;
    Needed<Label> nameText;
    Needed<GameObject> redDotObject;
    const MetaTacticsBuildInfo* metaInfo = nullptr;
};

// What of a build is of one kind, and how far that is awakened.
class TacticsBuildPieces : public Component {
public:
    void SetInfo(const TacticsBuildUtils::Pieces& pieces);
    void Jump(); // each piece, from left to right
    FIELDS(Component, awakeText, slots)

private:
    Needed<Label> awakeText;
    Needed<SlotGenerator> slots;
};

// All builds: what belongs to one, how far it is, and a button that puts it on.
class TacticsBuildInfoPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/tactics/TacticsBuildInfoPopup" };
    static Task<Ref<TacticsBuildInfoPopup>> CreatePopup() { return PopupManager::ShowPopup<TacticsBuildInfoPopup>(); }

    void SetInfo(); // begins with the first build
    void OnClickTabBuildType(const MetaTacticsBuildInfo& row);
    void OnClickBuildLevelUp();
    void OnClickAutoEquip();

    void OnEnabled() override;
    FIELDS(CommonPopup, tabSlots, frame, icon, levelText, nameText, descText, statText, nextLevel, totalAwakeLevelGauge, pieces, buildLevelUpButton,
        buildLevelUpRedDot, maxObject, autoEquipButton, levelUpFx)
    OPERATIONS(TacticsBuildInfoPopup, CommonPopup, OnClickBuildLevelUp, OnClickAutoEquip)

private:
    void Refresh();
    void RefreshTacticsBuildLevelDependency();

    Needed<SlotGenerator> tabSlots;
    Needed<Image> frame, icon;
    Needed<Label> levelText, nameText, descText, statText;
    Needed<GaugeDisplay> totalAwakeLevelGauge; // from this level to the next
    std::vector<Ref<TacticsBuildPieces>> pieces;
    Needed<UIButton> buildLevelUpButton, autoEquipButton;
    Needed<GameObject> nextLevel, buildLevelUpRedDot, maxObject;
    Needed<SuccessMotion> levelUpFx;
    const MetaTacticsBuildInfo* selectedMetaInfo = nullptr;
};

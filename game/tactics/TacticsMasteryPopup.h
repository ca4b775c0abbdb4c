#pragma once
#include "data/SharedEnums.h"
#include "engine/Tween.h"
#include "framework/PopupManager.h"
#include "player/LateSave.h"

class GrowthButton;
class Image;
class Label;

// An element on the ring, and what the mastery gives it.
//     <TacticsMasterySlot elementType="Fire">
class TacticsMasterySlot : public Component {
public:
    void SetInfo(TacticsType type);
    FIELDS(Component, elementType, levelText, statText)

private:
    ElementType elementType{};
    Needed<Label> levelText, statText;
};

// The mastery of one kind of pieces: a book whose light reaches all seven elements.
class TacticsMasteryPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/tactics/TacticsMasteryPopup" };
    static Task<Ref<TacticsMasteryPopup>> CreatePopup(TacticsType type = TacticsType::Skill) { return PopupManager::ShowPopup<TacticsMasteryPopup>(type); }

    void SetInfo(TacticsType type);
    void TooltipOpen();
    void TooltipClose();

    void OnDisabled() override { save.Finish(); }
    FIELDS(CommonPopup, titleText, bookSprite, masteryLevelText, slots, light, reinforceLevelButton, tooltipCloseButton)
    OPERATIONS(TacticsMasteryPopup, CommonPopup, TooltipOpen, TooltipClose)

private:
    void Refresh();
    void Shine();

    Needed<Label> titleText, masteryLevelText;
    Needed<Image> bookSprite, light;
    std::vector<Ref<TacticsMasterySlot>> slots;
    Needed<GrowthButton> reinforceLevelButton;
    Needed<GameObject> tooltipCloseButton; // with the explanation on it
    TacticsType tacticsType{};
    LateSave save{ "TacticsMasteryReinforce" };
    Tween shining;
};

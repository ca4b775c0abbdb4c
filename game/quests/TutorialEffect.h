#pragma once
#include "data/MissionTables.h"
#include "engine/RectTransform.h"
#include <optional>
#include <tuple>

class UITabGroupBase;
struct GuideStep;

// On which side of what it points at the arrow stands. EMPTY: only the ring.
NAMED_ENUM(Direction, LEFT, RIGHT, UP, DOWN, EMPTY)

// The one pointer of the game: a lit ring and an arrow that hops.
class TutorialEffect : public Component {
public:
    static constexpr float usualMargin = 72; // of the arrow's middle from the edge
    static void Create(Direction direction, GameObject& parent, float tutorialScale = 1, float margin = usualMargin);
    static void Hide();
    GameObject* Place() const { return place.Get(); } // what it points at

    void OnLateFrame() override; // it goes along
    void OnDisabled() override;  // others may take it
    FIELDS(Component, arrowRect, ring)

private:
    void SetInfo(Direction direction, GameObject& element, float tutorialScale, float margin);

    Ref<GameObject> place; // it lies beside it, over all neighbours

    Needed<RectTransform> arrowRect;
    Needed<GameObject> ring; // not around what is long
};

// A place that the player should touch for some guide quests. Of all that show now, the one on the highest depth has the pointer, of
// equal ones the one with the highest subDepth, and of those one that can be used now. Nobody has it while a reward waits to be claimed, or a dialog speaks.
class TutorialEffectGenerator : public Component {
public:
    void AddGuideQuestType(GuideQuestType guideQuestType);
    void ClearQuestTypes();
    void LeadOnlyTo(std::optional<GuideQuestType> quest); // none: the pointer has no business here now
    void SetUsable(bool isUsable); // the others of its kind go first while it can't be paid
    // For all quests that are done there: a menu's button, and each of its tabs, while it isn't open.
    void LeadTo(std::string_view popup) { linkedPopup = Name(popup); }
    static void LeadToTabs(UITabGroupBase& tabs, std::string_view popup, std::string_view outerTab = {}); // those inside a tab

    static void RefreshAll(); // once in this frame, however often it is asked

    void OnEnabled() override;
    void OnDisabled() override;
    FIELDS(Component, arrowDirection, tutorialScale, arrowMargin, subDepth, guideQuestTypes, linkedPopup, linkedTab)

private:
    static void Compete();
    bool Serves(const GuideStep& step) const;
    std::tuple<int, int, bool> Rank() const; // of its depth, and there

    Direction arrowDirection = Direction::UP;
    float tutorialScale = 1, arrowMargin = TutorialEffect::usualMargin;
    int subDepth = 0;
    bool isUsable = true;
    std::vector<GuideQuestType> guideQuestTypes;
    Name linkedPopup; // its class
    Name linkedTab;   // around an inner one
};

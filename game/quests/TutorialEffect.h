#pragma once
#include "data/MissionTables.h"
#include "engine/RectTransform.h"
#include <optional>
#include <tuple>

class ScrollView;
class UITabGroupBase;
struct GuideStep;

// Of a button that makes the hero stronger and that no quest of its own asks for: it serves those that ask for a stage.
inline constexpr GuideQuestType makesStronger = GuideQuestType::stageClear;

// Of a button that comes before all others: the bell keeper has just told of it, or it goes on with what he is at. No quest that asks for
// kills has any.
inline constexpr GuideQuestType comesFirst = GuideQuestType::monsterKill;

// On which side of what it points at the arrow stands. EMPTY: nowhere, as inside pages, where it would hide what else is read there.
NAMED_ENUM(Direction, LEFT, RIGHT, UP, DOWN, EMPTY)

// The one pointer of the game: a ring or a frame of light, and an arrow that hops.
class TutorialEffect : public Component {
public:
    static void Create(Direction direction, GameObject& parent, float tutorialScale = 1);
    static void Hide();
    static const GameObject* Present(); // where the player is being led; null: nowhere
    // Why, if the quest asks for something else, and to which place: text ids.
    static std::pair<std::string_view, std::string_view> Reason();
    static bool IsAt(const GameObject& place) { return Present() == &place; }
    static const GuideStep* FindStepAt(const GameObject& place); // that he is led to there; null: he isn't
    GameObject* Place() const { return place.Get(); }            // what it points at
    bool HasRing() const { return ring->IsActive(); }            // which lies on its words, where a frame goes around them

    void OnLateFrame() override; // it goes along
    void OnDisabled() override;  // others may take it
    FIELDS(Component, arrowRect, frame, ring)

private:
    void SetInfo(Direction direction, GameObject& element, float tutorialScale);

    Ref<GameObject> place; // it lies beside it, over all neighbours

    Needed<RectTransform> arrowRect, frame; // around what is long
    Needed<GameObject> ring;                // around all else
};

// A place that the player should touch for some guide quests. Of all that show and do something now, the one on the highest depth has the
// pointer; of equal ones the way to another tab, as what stands on the present one is done there, then that with the highest subDepth, of a
// list's rows the first. Where a page covers it, the way back has it. Nobody has it while a dialog speaks.
class TutorialEffectGenerator : public Component {
public:
    void AddGuideQuestType(GuideQuestType guideQuestType);
    void ClearQuestTypes();
    void SetLeads(GuideQuestType quest, bool isNext);     // besides the others
    void LeadOnlyTo(std::optional<GuideQuestType> quest); // none: the pointer has no business here now
    void SetUsable(bool isUsable);                        // false: something else has to be done first
    // For all quests that are done there: a menu's button, and each of its tabs, while it isn't open.
    void LeadTo(std::string_view popup, Direction arrow = Direction::EMPTY) { linkedPopups = { Name(popup) }, arrowDirection = arrow; }
    static void LeadToTabs(UITabGroupBase& tabs, std::string_view popup, std::string_view outerTab = {}); // those inside a tab

    static bool Press(GuideQuestType quest);         // the button on the main screen that serves it; false: there is none now
    static void RefreshAll();                        // once in this frame, however often it is asked
    static void KeepInPlace(const ScrollView* list); // he came for what it shows: the pointer doesn't scroll it. Null: it may again

    void OnEnabled() override;
    void OnDisabled() override;
    FIELDS(Component, arrowDirection, tutorialScale, subDepth, redDot, guideQuestTypes, linkedPopups, linkedTab, isWayBack)

private:
    static void Compete();
    static std::optional<GuideStep> FindStep(); // that it leads to now
    static const TutorialEffectGenerator* FindInWindowOver(const GameObject& place);
    bool Serves(const GuideStep& step) const;
    bool IsDoingSomething() const;           // and doesn't say what is missing
    std::tuple<int, bool, int> Rank() const; // of its depth, whether it is such a way, and there

    Direction arrowDirection = Direction::EMPTY;
    float tutorialScale = 1;
    int subDepth = 0;
    bool isUsable = true;
    Name redDot; // it leads there only while this one shows; none: always
    std::vector<GuideQuestType> guideQuestTypes;
    std::vector<Name> linkedPopups; // their classes
    Name linkedTab;                 // around an inner one
    bool isWayBack = false;         // to the fight, or to what is left to do below its window
};

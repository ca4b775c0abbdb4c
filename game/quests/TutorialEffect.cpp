#include "quests/TutorialEffect.h"
#include "dungeons/ContentsFailPopup.h"
#include "engine/Canvas.h"
#include "engine/Context.h"
#include "engine/DeveloperCommand.h"
#include "engine/Drawing.h"
#include "engine/Format.h"
#include "engine/Input.h"
#include "engine/Label.h"
#include "engine/Loop.h"
#include "engine/Task.h"
#include "engine/Template.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/PopupManager.h"
#include "framework/RedDotUtils.h"
#include "framework/ScrollRectUtils.h"
#include "framework/TabStrip.h"
#include "framework/UIButton.h"
#include "framework/UITabGroup.h"
#include "quests/Advice.h"
#include "quests/Rounds.h"
#include "quests/TutorialDialogPopup.h"
#include "quests/Ways.h"
#include <algorithm>
#include <cmath>
#include <unordered_map>

COMPONENT(TutorialEffect)
COMPONENT(TutorialEffectGenerator)

static constexpr const char* path = "templates/quests/TutorialEffect";
static const NeededTemplates needed{ [] { return std::vector{ NeededTemplate::With<TutorialEffect>(path) }; } };

namespace {
struct Revealed {
    LifeRef<const TutorialEffectGenerator> place;
    LifeRef<const ScrollView> list; // that it stands in
    GuideQuestType quest{};
    std::string chosen{}; // beside a tab that it stands on: as the strip moves to another chosen one, this may have left
};
struct PointerState {
    Ref<TutorialEffect> effect;
    std::vector<Ref<TutorialEffectGenerator>> places; // those that show
    // The last one in each window, also while another lies over it. Who scrolls on from there is left alone, until another quest leads to it.
    std::unordered_map<const CommonPopup*, Revealed> revealed;
    LifeRef<const CommonPopup> window; // where it led last
    std::pair<std::string_view, std::string_view> reason;
    GuideStep step;
    LifeRef<const ScrollView> keptInPlace;
    bool isWaiting = false, isWatching = false;
};

Vec2 PixelsOf(const GameObject& place) { return place.GetInParents<Canvas>()->ToPixels().Point(place.Rect()->World().Middle()); }

// A touch there means this place, and nothing that lies over it.
bool IsInReach(const GameObject& place)
{
    const Graphic* touched = Drawing::Touched(PixelsOf(place));
    if (!touched || touched->Object().IsBelow(place))
        return touched;
    const PointerHandler* taking = touched->Object().GetInParents<PointerHandler>();
    return taking && taking == place.GetInParents<PointerHandler>();
}
}

// --- the arrow --------------------------------------------------------------------------------------------------------

// The dots, counts and words on the place once more, as the ring or frame lies over them.
class PointedSigns : public Graphic {
public:
    void Draw(Painter& painter, const Affine&, Color) override
    {
        static const Name badge = "badge";
        const auto* pointer = Object().GetInParents<TutorialEffect>();
        const GameObject* place = pointer->Place();
        const Affine toPixels = Object().GetInParents<Canvas>()->ToPixels();
        for (Graphic* part : place ? place->GetAllInChildren<Graphic>() : std::vector<Graphic*>()) {
            bool isSign = pointer->HasRing() && dynamic_cast<const Label*>(part);
            for (const GameObject* at = &part->Object(); at != place; at = at->Parent())
                isSign |= at->tag == badge;
            if (isSign)
                part->Draw(painter, toPixels * part->Object().World(), part->color);
        }
    }
    FIELDS(Graphic)
};
COMPONENT(PointedSigns)

void TutorialEffect::Create(Direction direction, GameObject& parent, float tutorialScale)
{
    Ref<TutorialEffect>& effect = State<PointerState>().effect;
    if (!effect)
        effect = GameUtils::Instance()->CreateObject<TutorialEffect>(path, parent.Parent());
    if (effect)
        effect->SetInfo(direction, parent, tutorialScale);
}

void TutorialEffect::Hide()
{
    if (const auto& effect = State<PointerState>().effect)
        effect->Object().SetActive(false);
}

const GameObject* TutorialEffect::Present()
{
    const auto& effect = State<PointerState>().effect;
    return effect && effect->Object().IsActive() ? effect->Place() : nullptr;
}

std::pair<std::string_view, std::string_view> TutorialEffect::Reason()
{
    return Present() ? State<PointerState>().reason : std::pair<std::string_view, std::string_view>();
}

const GuideStep* TutorialEffect::FindStepAt(const GameObject& place) { return IsAt(place) ? &State<PointerState>().step : nullptr; }

void TutorialEffect::SetInfo(Direction direction, GameObject& element, float tutorialScale)
{
    constexpr float margin = 72, rim = 12; // of the arrow's middle and of the frame from the edge
    struct Side {
        Vec2 way;
        float turn; // the picture points downwards
    };
    static constexpr Side sides[] = { { { -1, 0 }, 90 }, { { 1, 0 }, -90 }, { { 0, 1 }, 0 }, { { 0, -1 }, 180 } };
    place = &element;
    Object().SetParent(element.Parent());
    Object().MoveToLast();
    Object().SetLocalScale({ tutorialScale, tutorialScale, 1 });
    const Vec2 size = element.Rect()->Size() * element.LocalScale().x;
    const bool isLong = size.x >= size.y * (size.y > 180 ? 3 : 1.4f); // a menu's picture isn't
    ring->SetActive(!isLong);
    frame->Object().SetActive(isLong);
    frame->SetSize((size + Vec2{ 2 * rim, 2 * rim }) * (1 / tutorialScale));
    arrowRect->Object().SetActive(direction != Direction::EMPTY);
    if (direction != Direction::EMPTY) {
        const Side& side = sides[static_cast<int>(direction)];
        arrowRect->SetAnchoredPosition({ side.way.x * (size.x / 2 / tutorialScale + margin), side.way.y * (size.y / 2 / tutorialScale + margin) });
        arrowRect->Object().SetLocalRotation({ 0, 0, side.turn });
    }
    Object().SetActive(true);
    OnLateFrame();
}

void TutorialEffect::OnLateFrame()
{
    if (!place || !place->IsActive())
        return Object().SetActive(false);
    const Vec2 middle = place->Rect()->World().Middle();
    Object().SetPosition({ middle.x, middle.y, 0 });
}

void TutorialEffect::OnDisabled() { TutorialEffectGenerator::RefreshAll(); }

static const DeveloperCommand pointer{ "pointer",
    "where the guide quests' pointer leads: X Y for a tap, the window's class and the element's name; "
    "nothing while it is hidden",
    [](const Arguments&) {
        const auto& effect = State<PointerState>().effect;
        if (!effect || !effect->Object().IsActive() || !effect->Place())
            return std::string();
        const GameObject& place = *effect->Place();
        const Vec2 middle = PixelsOf(place) * (1080 / Screen::Size().x);
        const CommonPopup* window = place.GetInParents<CommonPopup>();
        return Format("{0} {1} {2} {3}", std::lround(middle.x), std::lround(middle.y), window->KindName(), place.name);
    } };

// --- who has it -------------------------------------------------------------------------------------------------------

// Time alone brings the next step, and uncovers where it is done.
static Task<> Watch()
{
    constexpr double beat = 0.5; // seconds
    for (;;) {
        co_await GameTime::DelayReal(beat);
        Rounds::CountTime(beat * GameTime::Scale());
        TutorialEffectGenerator::RefreshAll();
    }
}

void TutorialEffectGenerator::OnEnabled()
{
    for (const EventName change : { EventName::RefreshGuideQuest, EventName::RefreshMission, EventName::PopupShow, EventName::PopupHide, EventName::RefreshStat,
             EventName::RefreshGuideQuestEffect })
        EventUtils::Listen(Shown(), change, &TutorialEffectGenerator::RefreshAll);
    State<PointerState>().places.emplace_back(this);
    RefreshAll();
    if (!std::exchange(State<PointerState>().isWatching, true))
        Watch().Forget();
}

void TutorialEffectGenerator::OnDisabled()
{
    std::erase(State<PointerState>().places, this);
    RefreshAll();
}

void TutorialEffectGenerator::AddGuideQuestType(GuideQuestType guideQuestType)
{
    if (std::ranges::find(guideQuestTypes, guideQuestType) != guideQuestTypes.end())
        return;
    guideQuestTypes.push_back(guideQuestType);
    RefreshAll();
}
void TutorialEffectGenerator::ClearQuestTypes() { guideQuestTypes.clear(); }
void TutorialEffectGenerator::SetLeads(GuideQuestType quest, bool isNext)
{
    if (isNext)
        AddGuideQuestType(quest);
    else
        std::erase(guideQuestTypes, quest);
}
void TutorialEffectGenerator::LeadOnlyTo(std::optional<GuideQuestType> quest)
{
    ClearQuestTypes();
    if (quest)
        AddGuideQuestType(*quest);
}

void TutorialEffectGenerator::SetUsable(bool next)
{
    if (std::exchange(isUsable, next) != next)
        RefreshAll();
}

void TutorialEffectGenerator::LeadToTabs(UITabGroupBase& tabs, std::string_view popup, std::string_view outerTab)
{
    for (UITabBase* tab : tabs.Object().GetAllInChildren<UITabBase>(GameObject::Hidden::Include)) {
        auto& leader = tab->Object().GetOrAdd<TutorialEffectGenerator>();
        leader.LeadTo(popup);
        leader.linkedTab = Name(outerTab);
    }
}

bool TutorialEffectGenerator::Serves(const GuideStep& step) const
{
    if (step.isWayBack)
        return isWayBack;
    if (linkedPopups.empty()) {
        const bool isHere = step.quest != makesStronger || PopupManager::Instance()->IsOnPage(step.popup); // other pages have such buttons, too
        return isHere && std::ranges::find(guideQuestTypes, step.quest) != guideQuestTypes.end();
    }
    if (std::ranges::find(linkedPopups, step.popup, &Name::Text) == linkedPopups.end())
        return false;
    const UITabBase* tab = Get<UITabBase>();
    if (linkedTab)
        return step.tab == linkedTab.Text() && tab->GetKey() == step.subTab && !tab->IsSelect();
    return tab ? tab->GetKey() == (step.tab.empty() ? step.subTab : step.tab) && !tab->IsSelect()
               : isWayBack || !PopupManager::Instance()->IsOnPopup(step.popup);
}

bool TutorialEffectGenerator::IsDoingSomething() const
{
    const auto* button = Get<UIButton>();
    return isUsable && (!redDot || RedDotUtils::GetValue(redDot)) && (!button || (button->IsEnabled() && !button->IsRefusing()));
}

bool TutorialEffectGenerator::Press(GuideQuestType quest)
{
    for (const auto& place : State<PointerState>().places)
        if (auto* button = place->Get<UIButton>();
            button && std::ranges::find(place->guideQuestTypes, quest) != place->guideQuestTypes.end() && place->IsDoingSomething())
            return button->onClick(), true;
    return false;
}

std::tuple<int, bool, int> TutorialEffectGenerator::Rank() const
{
    const bool isTab = !linkedPopups.empty() && Get<UITabBase>();
    for (const GameObject* above = &Object(); above; above = above->Parent())
        if (const auto depth = std::ranges::find(UIUtils::depthList, above->tag.Text()); depth != UIUtils::depthList.end())
            return { static_cast<int>(depth - UIUtils::depthList.begin()), isTab, subDepth };
    return { 0, isTab, subDepth };
}

void TutorialEffectGenerator::RefreshAll()
{
    if (!std::exchange(State<PointerState>().isWaiting, true))
        Loop::Register(Loop::Repeat::EndOfFrame, [] {
            Compete();
            return false;
        });
}

void TutorialEffectGenerator::KeepInPlace(const ScrollView* list) { State<PointerState>().keptInPlace = list; }

static bool IsPageOpening(const GameObject& place)
{
    constexpr double opening = 1; // seconds
    return GameTime::RealSeconds() - place.GetInParents<CommonPopup>()->CameAt() < opening;
}

static constexpr double working = 1; // seconds without a touch: what he is about to tap doesn't glide away

// What lies further down a list comes into view. False: not yet.
static bool Reveal(GameObject& place)
{
    auto* list = place.GetInParents<ScrollView>();
    if (!list || !list->viewport || list == State<PointerState>().keptInPlace.Get())
        return true;
    UIUtils::Refresh(list->content->Object());
    constexpr float rim = 20; // room for the frame
    if (list->isVertical)
        ScrollRectUtils::ScrollIntoView_Vertical(*list, *place.Rect());
    if (place.GetInParents<TabStrip>() && !IsPageOpening(place)) // tabs stay where he has seen them: he is led to the strip's arrow
        return false;
    if (list->isHorizontal)
        ScrollRectUtils::ScrollIntoView_Horizontal(*list, *place.Rect(), rim);
    return true;
}

std::optional<GuideStep> TutorialEffectGenerator::FindStep()
{
    if (PopupManager::Instance()->IsOnPopup<ContentsFailPopup>() && Ways::FindPage().empty()) // else it came up behind what he is at
        return PopupManager::Instance()->FindPopup<ContentsFailPopup>()->Best();
    for (const auto& place : State<PointerState>().places)
        if (std::ranges::find(place->guideQuestTypes, comesFirst) != place->guideQuestTypes.end() && place->IsDoingSomething())
            return GuideStep{ .popup = place->Object().GetInParents<CommonPopup>()->KindName(), .quest = comesFirst };
    return Advice::FindNextStep();
}

// Of the window that lies over the place: what helps there, or the way out.
const TutorialEffectGenerator* TutorialEffectGenerator::FindInWindowOver(const GameObject& place)
{
    const Graphic* touched = Drawing::Touched(PixelsOf(place));
    const CommonPopup* window = touched ? touched->Object().GetInParents<CommonPopup>() : nullptr;
    if (!window || !window->CanHideUseBackButton() || window == place.GetInParents<CommonPopup>())
        return nullptr;
    const TutorialEffectGenerator *helping = nullptr, *wayOut = nullptr;
    for (const auto& one : State<PointerState>().places)
        if (one->IsDoingSomething() && one->Object().GetInParents<CommonPopup>() == window) {
            const bool helps = std::ranges::find(one->guideQuestTypes, makesStronger) != one->guideQuestTypes.end();
            if (one->isWayBack)
                wayOut = one.Get();
            else if (helps && IsInReach(one->Object()) && (!helping || one->Rank() > helping->Rank()))
                helping = one.Get();
        }
    return helping ? helping : wayOut;
}

void TutorialEffectGenerator::Compete()
{
    PointerState& state = State<PointerState>();
    state.isWaiting = false;
    if (PopupManager::Instance()->IsOnPopup<TutorialDialogPopup>())
        return; // it has the pointer to itself
    const auto step = FindStep();
    if (!step)
        return TutorialEffect::Hide();
    state.reason = { Ways::FindReason(*step), step->title };
    state.step = *step;
    const auto find = [&](bool isCoveredToo) {
        const TutorialEffectGenerator* found = nullptr;
        for (const auto& place : state.places)
            if (place->Serves(*step) && place->IsDoingSomething() && (!found || place->Rank() > found->Rank()) && (isCoveredToo || IsInReach(place->Object())))
                found = place.Get();
        return found;
    };
    const TutorialEffectGenerator* best = find(true);
    if (best) {
        const auto* page = best->Object().GetInParents<CommonPopup>();
        if (IsPageOpening(best->Object()))
            UIUtils::Refresh(page->Object()); // until then its parts lie over each other, and this one would seem out of reach
        Revealed& last = state.revealed[page];
        const auto* list = best->Object().GetInParents<ScrollView>();
        const auto* tabs = best->Get<UITabBase>() ? best->Object().GetInParents<UITabGroupBase>() : nullptr;
        const std::string chosen = tabs ? tabs->GetKey() : std::string();
        const bool isNext = last.place.Get() != best || last.quest != step->quest || last.chosen != chosen;
        const bool isBack = std::exchange(state.window, page).Get() != page; // from another window
        if (isNext && (!list || last.list.Get() != list || isBack || Input::IdleSeconds() > working) && Reveal(best->Object()))
            last = { best, list, step->quest, chosen };
    }
    if (const auto* strip = best ? best->Object().GetInParents<TabStrip>() : nullptr)
        if (GameObject* way = strip->FindWayTo(best->Object()); way && IsInReach(*way)) { // which brings the tab into view
            const bool isLeft = best->Object().Rect()->World().x < way->Rect()->World().x;
            return TutorialEffect::Create(isLeft ? Direction::RIGHT : Direction::LEFT, *way, 0.5f); // a ring alone would lie half beyond the screen's edge
        }
    if (best && !IsInReach(best->Object()) && !PopupManager::Instance()->IsOnPopup(step->popup))
        best = find(false); // a window that belongs to the page may be open without it
    else if (best && !IsInReach(best->Object()))
        best = FindInWindowOver(best->Object());
    if (!best && !PopupManager::Instance()->IsOnPopup(step->popup))
        for (const auto& place : state.places)
            if (place->isWayBack && place->IsDoingSomething() && IsInReach(place->Object()))
                best = place.Get();
    if (!best || !IsInReach(best->Object()))
        return TutorialEffect::Hide();
    TutorialEffect::Create(
        PopupManager::Instance()->IsPageOpen() ? Direction::EMPTY : best->arrowDirection, best->Object(), best->tutorialScale); // it would hide the tabs
}

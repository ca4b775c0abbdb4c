#include "engine/Canvas.h"
#include "engine/DeveloperCommand.h"
#include "engine/Drawing.h"
#include "engine/Image.h"
#include "engine/Input.h"
#include "engine/Label.h"
#include "engine/Log.h"
#include "engine/Loop.h"
#include "engine/StartOptions.h"
#include "engine/Widgets.h"
#include "framework/ObjectPoolManager.h"
#include "framework/PopupManager.h"
#include "framework/PopupTour.h"
#include "framework/ScrollRectUtils.h"
#include "framework/UIButton.h"
#include "framework/UITabGroup.h"
#include <algorithm>
#include <map>
#include <optional>
#include <ranges>
#include <set>
#include <stdexcept>

// Opens every popup and presses everything in it with a finger, to find what answers nothing.
namespace {
constexpr int mostFrames = 30;  // until something has to be seen
constexpr int mostAttempts = 4; // a counter may be at its end, an entry may be chosen already

// What isn't pressed, as the end of its path.
constexpr std::string_view leftOut[] = {
    "YNPopup/yesButton", // ends the program
    "_retreatBtn",       // out of a dungeon that nobody is in
};
constexpr std::string_view leftOutOffline[] = { "_profileBtn", "rankingButton", "useButton", "_largeSummonButton", "summonButtons" }; // wait for the server

bool IsLeftOut(std::string_view path)
{
    const auto isEnd = [&](std::string_view end) { return path.ends_with(end); };
    return std::ranges::any_of(leftOut, isEnd) || (State<StartOptions>().isOffline && std::ranges::any_of(leftOutOffline, isEnd));
}

// The popups as far as a press may change them: which graphics there are, with their pictures and texts.
using Look = std::map<const Graphic*, std::pair<const void*, std::string>>;

struct Target {
    Ref<PointerHandler> handler;
    std::string path; // the same for all entries of a list
    Vec2 pixels;
    bool isTab;
};

std::string PathOf(const GameObject& object, const GameObject& screen)
{
    const auto* tab = object.Get<UITabBase>();
    const std::string own = object.name + (tab ? ":" + tab->GetKey() : "");
    return &object == &screen || !object.Parent() ? own : PathOf(*object.Parent(), screen) + "/" + own;
}

bool IsButton(const PointerHandler* handler)
{
    return dynamic_cast<const UIButton*>(handler) || dynamic_cast<const PushButton*>(handler) || dynamic_cast<const CheckBox*>(handler);
}

class Presser {
public:
    int count = 0;
    std::string faults;

    void PressAll(const PopupRegistration& registration)
    {
        attempts.clear();
        scrolledTo.clear();
        tabs.clear();
        FindRestless(registration);
        while (CommonPopup* popup = Reopen(registration)) {
            const std::optional<Target> target = FindNext(popup->Object());
            if (!target)
                break;
            Press(*target);
            if (Loop::IsEnding())
                throw std::runtime_error(faults + target->path + " ends the program");
        }
        PopupTour::HideOthers();
        for (const auto& [path, tried] : attempts)
            if (tried.count && !tried.isAnswered)
                faults += path + " does nothing\n";
    }

private:
    struct Attempts {
        int count = 0, missed = 0;
        bool isAnswered = false;
    };

    static void RunFrame() { PopupTour::RunFrames(1); }

    // On the tabs that were shown last.
    CommonPopup* Reopen(const PopupRegistration& registration)
    {
        PopupTour::HideOthers(registration.name);
        if (!PopupManager::Instance()->IsOnPopup(registration.name)) {
            registration.open().Forget();
            PopupTour::RunFrames(PopupTour::openingFrames);
            PopupTour::HideOthers(registration.name);
        }
        const std::vector<CommonPopup*> shown = PopupTour::Shown(registration.name);
        if (shown.empty())
            return nullptr;
        const GameObject& screen = shown.front()->Object();
        for (const std::string& path : tabs)
            for (UITabBase* tab : screen.GetAllInChildren<UITabBase>())
                if (!tab->IsSelect() && PathOf(tab->Object(), screen) == path)
                    tab->OnClickTab();
        return shown.front();
    }

    // What changes by itself is no answer: money that is won, time that runs down.
    void FindRestless(const PopupRegistration& registration)
    {
        restless.clear();
        if (!Reopen(registration))
            return;
        const Look before = TakeLook();
        for (int i = 0; i < 65; i++) // a little more than a second
            RunFrame();
        const Look after = TakeLook();
        for (const auto& [graphic, look] : before)
            if (const auto now = after.find(graphic); now == after.end() || now->second != look)
                restless.insert(graphic);
    }

    // All of a page come before its next tab. What was silent gets its next turns from the end backwards and with another entry of its list.
    std::optional<Target> FindNext(const GameObject& screen)
    {
        std::vector<Target> found;
        for (const Drawing::Item& item : Drawing::Items()) {
            if (!item.canvas || !item.canBeTouched || !item.graphic->catchesTouches || !item.graphic->Object().IsBelow(screen))
                continue;
            auto* handler = item.graphic->Object().GetInParents<PointerHandler>();
            if (!IsButton(handler))
                continue;
            const auto* tab = handler->Object().GetInParents<UITabBase>();
            const std::string path = PathOf(tab ? tab->Object() : handler->Object(), screen);
            const Attempts& tried = attempts[path];
            if ((tab && tab->IsSelect()) || tried.isAnswered || tried.count == mostAttempts || IsLeftOut(path))
                continue;
            const Box own = item.graphic->Object().Rect()->Local();
            found.push_back({ handler, path, item.place.Point((own.Min() + own.Max()) / 2), tab != nullptr });
        }
        const auto hidden = std::ranges::stable_partition(found, &IsInReach);
        const auto isNew = [this](const Target& target) { return !target.isTab && attempts[target.path].count == 0; };
        if (std::ranges::none_of(found.begin(), hidden.begin(), isNew))
            for (const Target& target : hidden)
                if (isNew(target) && scrolledTo.insert(target.path).second && BringIntoView(target.handler->Object()))
                    return FindNext(screen);
        found.erase(hidden.begin(), found.end());
        if (found.empty())
            return {};
        const auto turn = [this](const Target& target) { return std::pair(target.isTab, attempts[target.path].count); };
        const auto first = std::ranges::min_element(found, {}, turn);
        const int passes = attempts[first->path].count;
        const auto last = std::ranges::find_if(found | std::views::reverse, [&](const Target& target) { return turn(target) == turn(*first); });
        const std::string path = passes % 2 == 0 ? first->path : last->path;
        std::erase_if(found, [&](const Target& target) { return target.path != path; });
        return found[static_cast<std::size_t>(passes) % found.size()];
    }

    static bool IsInReach(const Target& target)
    {
        const Graphic* touched = Drawing::Touched(target.pixels);
        return touched && touched->Object().GetInParents<PointerHandler>() == target.handler.Get();
    }

    static bool BringIntoView(GameObject& button) // further down a list
    {
        auto* list = button.GetInParents<ScrollView>();
        if (!list)
            return false;
        if (list->isHorizontal)
            ScrollRectUtils::ScrollToCenter_Horizontal(*list, *button.Rect());
        else
            ScrollRectUtils::ScrollToCenter_Vertical(list, button.Rect());
        RunFrame();
        return true;
    }

    // Of the popups only, and without what passes by: the fight goes on below them.
    Look TakeLook() const
    {
        Look look;
        for (const Drawing::Item& item : Drawing::Items()) {
            if (!item.canvas || restless.contains(item.graphic) || !item.graphic->Object().GetInParents<CommonPopup>()
                || item.graphic->Object().GetInParents<PooledObjectTracker>())
                continue;
            const auto* image = dynamic_cast<const Image*>(item.graphic);
            const auto* label = dynamic_cast<const Label*>(item.graphic);
            look[item.graphic] = { image ? image->picture.get() : nullptr, label ? label->Text() : "" };
        }
        return look;
    }

    void Press(const Target& target)
    {
        if (target.isTab) {
            const std::string group = target.path.substr(0, target.path.rfind('/') + 1);
            std::erase_if(tabs, [&](const std::string& tab) { return tab.starts_with(group); });
            tabs.push_back(target.path);
        }
        constexpr int pause = 25;   // frames between two presses at one place: the second isn't meant for what has just come there
        constexpr float place = 80; // units
        if ((target.pixels - std::exchange(pressed, target.pixels)).Length() < place * Screen::Size().x / 1080)
            PopupTour::RunFrames(pause);
        Attempts& tried = attempts[target.path];
        if (!IsInReach(target) && tried.missed++ < mostAttempts) // what the last press has opened lies over it by now
            return;
        const std::size_t logged = Log::Lines().size();
        const int lines = Log::Count(Log::Level::Information); // a web page that opens is told there
        const Look before = TakeLook();
        Input::Press(target.pixels);
        RunFrame();
        Input::Lift();
        for (int i = 0; i < mostFrames && !tried.isAnswered; i++) {
            RunFrame();
            const auto* tab = target.isTab && target.handler ? target.handler->Object().GetInParents<UITabBase>() : nullptr;
            tried.isAnswered = (tab && tab->IsSelect()) || TakeLook() != before || Log::Count(Log::Level::Information) != lines;
        }
        count += tried.count++ == 0;
        faults += PopupTour::ErrorsSince(logged, target.path);
    }

    std::map<std::string, Attempts> attempts; // by path
    std::set<std::string> scrolledTo;
    std::set<const Graphic*> restless;
    std::vector<std::string> tabs; // outer ones first
    Vec2 pressed;                  // the last place
};

std::string CheckPresses(const Arguments& arguments)
{
    Presser presser;
    for (const PopupRegistration& popup : PopupTour::Choose(arguments.Text(0, "")))
        presser.PressAll(popup);
    if (!presser.faults.empty())
        throw std::runtime_error(presser.faults);
    return "all " + std::to_string(presser.count) + " buttons answer";
}
const DeveloperCommand press{ "press", "[POPUP]: opens all popups and presses each button once: what does nothing, logs an error or ends the program",
    &CheckPresses };
}

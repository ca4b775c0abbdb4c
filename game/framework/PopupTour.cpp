/*
 * Walks through popups page by page, so that a command can look at each one. ForEachPage clears
 * the screen, has the visitor open the popup, then goes down through its tabs with VisitTabs; the
 * visitor decides how many frames pass in between. The order matters: tabs are looked for only
 * after the visitor has shown the page they stand on. The "visit" command at the end draws what it
 * meets this way.
 */
#include "framework/PopupTour.h"
#include "engine/DeveloperCommand.h"
#include "engine/Display.h"
#include "engine/Driver.h"
#include "engine/Log.h"
#include "engine/Loop.h"
#include "framework/PopupManager.h"
#include "framework/UITabGroup.h"
#include <ranges>
#include <set>

// Each frame advances the game by a fixed 1/60 s, however long the answers before it took.
void PopupTour::RunFrames(int count)
{
    while (count-- > 0) {
        while (awaitAnswers(0.1)) {}
        Loop::RunFrame(1.0 / 60);
    }
}

std::vector<PopupRegistration> PopupTour::Choose(const std::string& only)
{
    std::vector<PopupRegistration> chosen = PopupRegistration::All();
    // A popup asked for by name is kept even if it has no pages; an unknown name gives an empty
    // list.
    std::erase_if(chosen, [&](const PopupRegistration& popup) { return only.empty() ? !popup.hasPages() : popup.name != only; });
    return chosen;
}

std::vector<CommonPopup*> PopupTour::Shown(std::string_view name)
{
    std::vector<CommonPopup*> shown;
    for (const Ref<CommonPopup>& popup : PopupManager::Instance()->Popups())
        if (popup && popup->KindName() == name && popup->Object().IsActive())
            shown.push_back(popup.Get());
    return shown;
}

void PopupTour::HideOthers(std::string_view name)
{
    // Loops over a copy, since hiding may change the manager's own list.
    for (const Ref<CommonPopup>& popup : std::vector(PopupManager::Instance()->Popups()))
        if (popup && popup->KindName() != name && popup->KindName() != "MainUIPopup")
            PopupManager::Instance()->HidePopup(popup.Get(), { .isForceNotSave = true });
}

// Those of the outermost groups first, then what each of their pages brings.
static void VisitTabs(GameObject& screen, const std::string& name, std::set<const UITabGroupBase*> known, const PopupTour::Visit& visit)
{
    // `known` is passed by value: a group found here is skipped further down, which ends the
    // recursion, but what one tab brings stays new to its siblings. Inactive groups aren't
    // recorded, so a later page can still find them.
    std::vector<UITabGroupBase*> groups = screen.GetAllInChildren<UITabGroupBase>();
    std::erase_if(groups, [&](const UITabGroupBase* group) { return !group->Object().IsActive() || !known.insert(group).second; });
    for (const UITabGroupBase* group : groups)
        for (const Ref<UITabBase>& tab : std::vector(group->Tabs())) {
            if (!tab || !tab->Object().IsActive())
                continue;
            // The name grows with the depth: tab "b" on the page of tab "a" in popup "P" is "P a
            // b".
            const std::string page = name + " " + tab->GetKey();
            visit(page, [&] {
                if (tab)
                    tab->OnClickTab();
            });
            // Relies on `visit` having called its second argument; otherwise the groups on this
            // tab's page are still inactive and get left out.
            VisitTabs(screen, page, known, visit);
        }
}

void PopupTour::ForEachPage(const PopupRegistration& popup, const Visit& visit)
{
    HideOthers();
    visit(std::string(popup.name), [&] { popup.open().Forget(); });
    for (const CommonPopup* shown : Shown(popup.name))
        VisitTabs(shown->Object(), std::string(popup.name), {}, visit);
    HideOthers();
}

std::string PopupTour::ErrorsSince(std::size_t line, const std::string& where)
{
    std::string errors;
    for (const Log::Line& logged : Log::Lines() | std::views::drop(line))
        if (logged.level == Log::Level::Error && logged.text.find("at sounds/") == std::string::npos) // they are made by a target of their own
            errors += where + " logs: " + logged.text + "\n";
    return errors;
}

static const DeveloperCommand visit{ "visit", "[POPUP]: opens all popups and their tabs, one after the other, and draws them as a window would",
    [](const Arguments& arguments) {
        constexpr int frames = 5;
        for (const PopupRegistration& popup : PopupTour::Choose(arguments.Text(0, "")))
            PopupTour::ForEachPage(popup, [](const std::string&, const std::function<void()>& show) {
                show();
                for (int i = 0; i < frames; i++) {
                    PopupTour::RunFrames(1);
                    Display::Rehearse(Display::NewPictures::Rastered);
                }
            });
    } };

#include "engine/DeveloperCommand.h"
#include "engine/Display.h"
#include "engine/Driver.h"
#include "engine/Format.h"
#include "engine/Loop.h"
#include "framework/PopupManager.h"
#include "framework/UITabGroup.h"
#include <algorithm>
#include <ctime>
#include <map>
#include <set>

// What it costs to open a popup or a tab that the player has seen before.
namespace {
constexpr int rounds = 4, frames = 5; // the first round isn't counted, and chance makes a round only dearer

class Openings {
public:
    std::map<std::string, double> costs; // milliseconds of the dearest frame

    void MeasurePopup(const PopupRegistration& popup)
    {
        for (int round = 0; round < rounds; round++) {
            HideAll();
            Measure(std::string(popup.name), round, [&] { popup.open().Forget(); });
        }
        for (const Ref<CommonPopup>& shown : std::vector(PopupManager::Instance()->Popups()))
            if (shown && shown->KindName() == popup.name && shown->Object().IsActive())
                MeasureTabs(shown->Object(), std::string(popup.name), {});
        HideAll();
    }

private:
    static void HideAll()
    {
        for (const Ref<CommonPopup>& popup : std::vector(PopupManager::Instance()->Popups()))
            if (popup && popup->KindName() != "MainUIPopup")
                PopupManager::Instance()->HidePopup(popup.Get(), true, false);
        RunFrame();
    }
    static void RunFrame()
    {
        while (awaitAnswers(0.1)) {}
        Loop::RunFrame(1.0 / 60);
        Display::Rehearse();
    }
    void Measure(const std::string& name, int round, const std::function<void()>& open)
    {
        double dearest = 0;
        std::clock_t last = std::clock();
        open();
        for (int i = 0; i < frames; i++) {
            RunFrame();
            const std::clock_t now = std::clock();
            dearest = std::max(dearest, static_cast<double>(now - last) * 1000 / CLOCKS_PER_SEC);
            last = now;
        }
        if (round > 0)
            costs[name] = round == 1 ? dearest : std::min(costs[name], dearest);
    }
    // Of the outermost groups first, then of those on each of their pages.
    void MeasureTabs(GameObject& screen, const std::string& name, std::set<const UITabGroupBase*> known)
    {
        std::vector<UITabGroupBase*> groups = screen.GetAllInChildren<UITabGroupBase>();
        std::erase_if(groups, [&](UITabGroupBase* group) { return !group->Object().IsActive() || !known.insert(group).second; });
        for (UITabGroupBase* group : groups) {
            const std::vector<Ref<UITabBase>> tabs = group->Tabs();
            const auto select = [](const Ref<UITabBase>& tab) {
                if (tab)
                    tab->OnClickTab();
            };
            for (int round = 0; round < rounds; round++)
                for (const Ref<UITabBase>& tab : tabs)
                    if (tab && tab->Object().IsActive())
                        Measure(name + " " + tab->GetKey(), round, [&] { select(tab); });
            for (const Ref<UITabBase>& tab : tabs)
                if (tab && tab->Object().IsActive()) {
                    select(tab);
                    RunFrame();
                    MeasureTabs(screen, name + " " + tab->GetKey(), known);
                }
        }
    }
};

std::string MeasureOpenings(const Arguments& arguments)
{
    const std::string only = arguments.Text(0, "");
    Openings openings;
    for (const PopupRegistration& popup : PopupRegistration::All())
        if (only.empty() ? popup.hasPages() : popup.name == only)
            openings.MeasurePopup(popup);
    std::vector<std::pair<double, std::string>> sorted;
    for (const auto& [name, cost] : openings.costs)
        sorted.emplace_back(cost, name);
    std::ranges::sort(sorted, std::greater());
    std::string list;
    for (const auto& [cost, name] : sorted)
        list += Format("{0:F1} {1}\n", cost, name);
    return list;
}
const DeveloperCommand openings{ "openings", "[POPUP]: opens all popups and their tabs again and again: processor milliseconds of the dearest frame, worst first", &MeasureOpenings };
}

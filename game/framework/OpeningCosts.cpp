#include "engine/DeveloperCommand.h"
#include "engine/Display.h"
#include "engine/Format.h"
#include "framework/PopupManager.h"
#include "framework/PopupTour.h"
#include <algorithm>
#include <ctime>
#include <map>

// What it costs to open a popup or a tab that the player has seen before.
namespace {
constexpr int rounds = 4, frames = 5; // the first round isn't counted, and chance makes a round only dearer

class Openings {
public:
    std::map<std::string, double> costs; // milliseconds of the dearest frame

    void MeasurePopup(const PopupRegistration& popup)
    {
        for (int round = 0; round < rounds; round++) {
            PopupTour::ForEachPage(popup, [&](const std::string& page, const std::function<void()>& show) { Measure(page, round, show); });
            RunFrame(); // without it
        }
    }

private:
    static void RunFrame()
    {
        PopupTour::RunFrames(1);
        Display::Rehearse();
    }
    void Measure(const std::string& page, int round, const std::function<void()>& show)
    {
        double dearest = 0;
        std::clock_t last = std::clock();
        show();
        for (int i = 0; i < frames; i++) {
            RunFrame();
            const std::clock_t now = std::clock();
            dearest = std::max(dearest, static_cast<double>(now - last) * 1000 / CLOCKS_PER_SEC);
            last = now;
        }
        if (round > 0)
            costs[page] = round == 1 ? dearest : std::min(costs[page], dearest);
    }
};

std::string MeasureOpenings(const Arguments& arguments)
{
    Openings openings;
    for (const PopupRegistration& popup : PopupTour::Choose(arguments.Text(0, "")))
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

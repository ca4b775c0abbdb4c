#include "engine/DeveloperCommand.h"
#include "engine/Display.h"
#include "engine/Format.h"
#include "framework/PopupManager.h"
#include "framework/PopupTour.h"
#include <algorithm>
#include <ctime>
#include <map>

// What it costs to open a popup or a tab, for the first time and when the player has seen it before.
namespace {
constexpr int rounds = 4, frames = 5;

struct Cost { double first = 0, again = 0; }; // milliseconds of the dearest frame; chance makes a round only dearer

class Openings {
public:
    std::map<std::string, Cost> costs;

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
        Display::Rehearse(Display::NewPictures::Rastered);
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
        Cost& cost = costs[page];
        if (round == 0)
            cost.first = dearest;
        else
            cost.again = round == 1 ? dearest : std::min(cost.again, dearest);
    }
};

std::string MeasureOpenings(const Arguments& arguments)
{
    Openings openings;
    for (const PopupRegistration& popup : PopupTour::Choose(arguments.Text(0, "")))
        openings.MeasurePopup(popup);
    std::vector<std::pair<std::string, Cost>> sorted(openings.costs.begin(), openings.costs.end());
    std::ranges::sort(sorted, std::greater(), [](const auto& page) { return page.second.again; });
    std::string list;
    for (const auto& [name, cost] : sorted)
        list += Format("{0:F1} {1}, first {2:F1}\n", cost.again, name, cost.first);
    return list;
}
const DeveloperCommand openings{ "openings", "[POPUP]: opens all popups and their tabs again and again: processor milliseconds of the dearest frame, "
                                             "worst first, and those of the first time", &MeasureOpenings };
}

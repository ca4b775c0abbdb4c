#include "engine/Canvas.h"
#include "engine/DeveloperCommand.h"
#include "engine/Display.h"
#include "engine/Drawing.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "engine/Layout.h"
#include "engine/Log.h"
#include "engine/ScrollView.h"
#include "framework/LocalUtils.h"
#include "framework/ObjectPoolManager.h"
#include "framework/PopupManager.h"
#include "framework/PopupTour.h"
#include <algorithm>
#include <cctype>
#include <ranges>
#include <set>
#include <sstream>
#include <stdexcept>

// Opens popups in every language and looks for texts that players could not read.
namespace {
constexpr float leastShare = 0.7f; // of the size that the template gives a text
constexpr float leastSize = 20;    // units
constexpr float tolerance = 6;     // units by which lines may touch
constexpr float mostGap = 0.15f;   // of the screen's width

struct SeenText {
    const Label* label;
    Box lines; // on the screen, in units: as much as a list shows of them
};

Box ToUnits(const Drawing::Item& item, const Box& own)
{
    const Vec2 a = item.place.Point(own.Min()), b = item.place.Point(own.Max());
    return { std::min(a.x, b.x) / item.unit, std::min(a.y, b.y) / item.unit, std::abs(a.x - b.x) / item.unit, std::abs(a.y - b.y) / item.unit };
}

bool Holds(const Box& outer, const Box& inner, float slack)
{
    return inner.x >= outer.x - slack && inner.y >= outer.y - slack && inner.Max().x <= outer.Max().x + slack && inner.Max().y <= outer.Max().y + slack;
}

bool Covers(const Drawing::Item& item, const Box& text)
{
    const auto* image = dynamic_cast<const Image*>(item.graphic);
    return image && !image->isGlow && image->color.a > 0.9f && Holds(ToUnits(item, item.graphic->Object().Rect()->Local()), text, 0);
}

// Rows and grids over the whole width whose contents keep to one side of it. A grid's only line may have just begun.
std::vector<std::string> FindGaps(const GameObject& screen)
{
    std::vector<std::string> faults;
    const Canvas* canvas = screen.GetInParents<Canvas>();
    const Box all = canvas->Object().Rect()->World();
    for (const LayoutGroup* group : screen.GetAllInChildren<LayoutGroup>()) {
        const Box bar = group->Object().Rect()->World();
        if (dynamic_cast<const ColumnLayout*>(group) || bar.width < all.width * 0.9f)
            continue;
        float left = all.Max().x, right = all.x;
        std::set<float> lines;
        int count = 0;
        for (const GameObject* child : group->Object().Children())
            if (child->IsActive() && child->Rect() && !child->Rect()->floats) {
                left = std::min(left, child->Rect()->World().x);
                right = std::max(right, child->Rect()->World().Max().x);
                lines.insert(child->Rect()->World().y);
                count++;
            }
        const float gap = std::abs((all.Max().x - right) - (left - all.x)) / all.width;
        const bool isScrolled = left < all.x || right > all.Max().x;
        const bool hasBegun = dynamic_cast<const GridLayout*>(group) && lines.size() == 1;
        if (count > 2 && gap > mostGap && !isScrolled && !hasBegun)
            faults.push_back(group->Object().name + " leaves " + std::to_string(static_cast<int>(gap * 100)) + " % of the screen empty on one side");
    }
    return faults;
}

// "notice_summon": a text that the tables lack shows its id.
bool IsId(const std::string& text)
{
    return text.find('_') != std::string::npos && std::ranges::all_of(text, [](unsigned char letter) { return letter == '_' || std::isalnum(letter); });
}

std::vector<std::string> FindFaults(const GameObject& screen, int& textCount)
{
    std::vector<std::string> faults = FindGaps(screen);
    std::vector<SeenText> texts;
    const auto report = [&](const Label& label, const std::string& what) { faults.push_back("\"" + label.Text() + "\" " + what); };
    for (const Drawing::Item& item : Drawing::Items()) {
        if (!item.canvas || !item.graphic->Object().IsBelow(screen) || item.graphic->color.a < 0.05f) // the popup itself may still be fading in
            continue;
        auto* label = dynamic_cast<Label*>(item.graphic);
        if (!label) {
            std::erase_if(texts, [&](const SeenText& text) { return Covers(item, text.lines); });
            continue;
        }
        if (label->Text().empty() || label->Object().GetInParents<PooledObjectTracker>()) // what passes by may lie on others
            continue;
        const auto [lines, size] = label->HowItFits();
        const Box written = ToUnits(item, lines);
        const Box clip{ item.clip.x / item.unit, item.clip.y / item.unit, item.clip.width / item.unit, item.clip.height / item.unit };
        if (!clip.Overlaps(written))
            continue; // further down a list
        if (IsId(label->Text()))
            report(*label, "is an id");
        if (label->Text().find("{0}") != std::string::npos)
            report(*label, "lacks its number");
        if (size < label->FontSize() * leastShare || size < leastSize)
            report(*label, "comes out too small: " + std::to_string(static_cast<int>(size)) + " of " + std::to_string(static_cast<int>(label->FontSize())));
        else if (!Holds(ToUnits(item, label->Object().Rect()->Local()), { written.x, written.y + written.height * 0.15f, written.width, written.height * 0.7f },
                     tolerance))
            report(*label, "leaves its place");
        const Vec2 all = Screen::Size() / item.unit;
        const auto* strip = label->Object().GetInParents<ScrollView>(); // whose entries go on beyond the edge
        if ((written.x < 0 || written.Max().x > all.x) && !(strip && strip->isHorizontal))
            report(*label, "leaves the screen");
        const SeenText seen{ label, written.Common(clip) };
        for (const SeenText& other : texts) {
            const Box common = other.lines.Common(seen.lines);
            if (common.width > tolerance && common.height > std::min(other.lines.height, seen.lines.height) * 0.35f)
                report(*label, "lies on \"" + other.label->Text() + "\"");
        }
        texts.push_back(seen);
        textCount++;
    }
    return faults;
}

struct Findings {
    std::string list; // a line for each
    int pages = 0, texts = 0;
};

// The shared blocks themselves, and whole screens made of them.
void CheckGallery(const std::string& where, Findings& findings)
{
    const GameObject& parent = *UIUtils::FindDepthParent(UIUtils::DEPTH_40);
    std::istringstream pages(DeveloperCommand::Run("gallery"));
    std::string page;
    for (pages >> page >> page; pages >> page;) { // "Battle of Battle Buttons"
        DeveloperCommand::Run("gallery " + page);
        PopupTour::RunFrames(4);
        for (const std::string& fault : FindFaults(*parent.Children().back(), findings.texts))
            findings.list += where + " gallery " + page + ": " + fault + "\n";
    }
    DeveloperCommand::Run("gallery none");
}

void CheckPopup(const PopupRegistration& popup, const std::string& where, Findings& findings)
{
    PopupTour::ForEachPage(popup, [&](const std::string& page, const std::function<void()>& show) {
        const std::size_t logged = Log::Lines().size();
        show();
        PopupTour::RunFrames(PopupTour::openingFrames);
        const std::string place = where + " " + page;
        for (const CommonPopup* shown : PopupTour::Shown(popup.name)) {
            findings.pages++;
            for (const std::string& fault : FindFaults(shown->Object(), findings.texts))
                findings.list += place + ": " + fault + "\n";
        }
        findings.list += PopupTour::ErrorsSince(logged, place);
    });
}

std::string CheckFit(const Arguments& arguments)
{
    const std::string only = arguments.Text(0, "");
    const std::string languageBefore = LocalUtils::GetLanguageTypeToString();
    const Vec2 sizeBefore = Screen::Size();
    Findings findings;
    constexpr const char* languages[] = { "en", "ko", "ja", "zhs", "zht", "th", "vi", "id" };
    constexpr Vec2 screens[] = { { 1080, 1920 }, { 1080, 2400 }, { 1536, 2048 } }; // the usual phone, a tall one and a tablet
    for (const Vec2 size : screens)
        for (const char* language : languages) {
            Display::Resize(size);
            DeveloperCommand::Run(std::string("language ") + language);
            const std::string where = std::to_string(static_cast<int>(size.x)) + "x" + std::to_string(static_cast<int>(size.y)) + " " + language;
            for (const PopupRegistration& popup : PopupTour::Choose(only))
                CheckPopup(popup, where, findings);
            if (only.empty())
                CheckGallery(where, findings);
        }
    Display::Resize(sizeBefore);
    DeveloperCommand::Run("language " + languageBefore);

    if (!findings.list.empty())
        throw std::runtime_error(std::to_string(std::ranges::count(findings.list, '\n')) + " things don't fit\n" + findings.list);
    return "all " + std::to_string(findings.texts) + " texts on " + std::to_string(findings.pages) + " pages fit";
}
const DeveloperCommand fit{ "fit",
    "[POPUP]: opens all popups and their tabs in all languages and on three screens: texts that are too small, overlap, leave their place or "
    "show an id, rows that leave a side empty, errors in the log",
    &CheckFit };
}

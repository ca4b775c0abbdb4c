#include "engine/Canvas.h"
#include "engine/DeveloperCommand.h"
#include "engine/Display.h"
#include "engine/Drawing.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "engine/Layout.h"
#include "engine/Loop.h"
#include "engine/ScrollView.h"
#include "framework/LocalUtils.h"
#include "framework/ObjectPoolManager.h"
#include "framework/PopupManager.h"
#include <algorithm>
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
    Box lines, room; // on the screen, in units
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

// Rows and grids over the whole width whose contents keep to one side of it.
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
        int count = 0;
        for (const GameObject* child : group->Object().Children())
            if (child->IsActive() && child->Rect() && !child->Rect()->floats) {
                left = std::min(left, child->Rect()->World().x);
                right = std::max(right, child->Rect()->World().Max().x);
                count++;
            }
        const float gap = std::abs((all.Max().x - right) - (left - all.x)) / all.width;
        const bool isScrolled = left < all.x || right > all.Max().x;
        if (count > 2 && gap > mostGap && !isScrolled)
            faults.push_back(group->Object().name + " leaves " + std::to_string(static_cast<int>(gap * 100)) + " % of the screen empty on one side");
    }
    return faults;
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
        const SeenText seen{ label, ToUnits(item, lines), ToUnits(item, label->Object().Rect()->Local()) };
        const Box clip{ item.clip.x / item.unit, item.clip.y / item.unit, item.clip.width / item.unit, item.clip.height / item.unit };
        if (!clip.Overlaps(seen.lines))
            continue; // further down a list
        if (size < label->FontSize() * leastShare || size < leastSize)
            report(*label, "comes out too small: " + std::to_string(static_cast<int>(size)) + " of " + std::to_string(static_cast<int>(label->FontSize())));
        else if (!Holds(seen.room, { seen.lines.x, seen.lines.y + seen.lines.height * 0.15f, seen.lines.width, seen.lines.height * 0.7f }, tolerance))
            report(*label, "leaves its place");
        const Vec2 all = Screen::Size() / item.unit;
        const auto* strip = label->Object().GetInParents<ScrollView>(); // whose entries go on beyond the edge
        if ((seen.lines.x < 0 || seen.lines.Max().x > all.x) && !(strip && strip->isHorizontal))
            report(*label, "leaves the screen");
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

void RunFrames(int count)
{
    while (count--)
        Loop::RunFrame(1.0 / 60);
}

struct Findings {
    std::vector<std::string> faults;
    int openings = 0, texts = 0;
};

// The shared blocks themselves, and whole screens made of them.
void CheckGallery(const std::string& where, Findings& findings)
{
    const GameObject& parent = *UIUtils::FindDepthParent(UIUtils::DEPTH_40);
    std::istringstream pages(DeveloperCommand::Run("gallery"));
    std::string page;
    for (pages >> page >> page; pages >> page;) { // "Battle of Battle Buttons"
        DeveloperCommand::Run("gallery " + page);
        RunFrames(4);
        for (const std::string& fault : FindFaults(*parent.Children().back(), findings.texts))
            findings.faults.push_back(where + " gallery " + page + ": " + fault);
    }
    DeveloperCommand::Run("gallery none");
}

void CheckPopups(const std::string& only, const std::string& where, Findings& findings)
{
    for (const PopupRegistration& popup : PopupRegistration::All()) {
        if (!only.empty() && popup.name != only)
            continue;
        popup.open().Forget();
        RunFrames(16); // its texts are there, its sizes settled, and what slides in has arrived
        for (const Ref<CommonPopup>& shown : std::vector(PopupManager::Instance()->Popups())) {
            if (!shown || shown->KindName() != popup.name || !shown->Object().IsActive())
                continue;
            findings.openings++;
            for (const std::string& fault : FindFaults(shown->Object(), findings.texts))
                findings.faults.push_back(where + " " + std::string(popup.name) + ": " + fault);
            PopupManager::Instance()->HidePopup(shown.Get(), true, false);
        }
    }
}

std::string CheckFit(const Arguments& arguments)
{
    const std::string only = arguments.Text(0, "");
    const std::string languageBefore = LocalUtils::GetLanguageTypeToString();
    const Vec2 sizeBefore = Screen::Size();
    Findings findings;
    // The lengths of words matter on the usual screen. A tall phone and a tablet show what is tied to which edge.
    const std::pair<Vec2, std::vector<const char*>> screens[] = {
        { { 1080, 1920 }, { "en", "ko", "ja", "zhs", "zht", "th", "vi", "id" } },
        { { 720, 1560 }, { "vi" } },
        { { 1536, 2048 }, { "vi" } },
    };
    for (const auto& [size, languages] : screens)
        for (const char* language : languages) {
            Display::Resize(size);
            DeveloperCommand::Run(std::string("language ") + language);
            const std::string where = std::to_string(static_cast<int>(size.x)) + "x" + std::to_string(static_cast<int>(size.y)) + " " + language;
            CheckPopups(only, where, findings);
            if (only.empty())
                CheckGallery(where, findings);
        }
    Display::Resize(sizeBefore);
    DeveloperCommand::Run("language " + languageBefore);

    std::string list;
    for (const std::string& fault : findings.faults)
        list += fault + "\n";
    if (!findings.faults.empty())
        throw std::runtime_error(std::to_string(findings.faults.size()) + " things don't fit\n" + list);
    return "all " + std::to_string(findings.texts) + " texts in " + std::to_string(findings.openings) + " openings fit";
}
const DeveloperCommand fit{ "fit", "[POPUP]: opens all popups in all languages and on three screens: texts that are too small, overlap or leave their place, rows that leave a side empty", &CheckFit };
}

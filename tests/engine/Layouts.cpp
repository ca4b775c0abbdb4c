/*
 * Builds small trees of elements under a screen of 1000 by 1000, lets the layouts place them, and
 * compares the boxes with sums done by hand. Changes to sizes, activity or children show after the
 * next Loop::RunFrame, or within the call after Layout::RebuildNow. Places are read relative to
 * the parent, so a case needs only its own numbers.
 */
#include "engine/Context.h"
#include "engine/Label.h"
#include "engine/Loop.h"
#include <doctest/doctest.h>

namespace {
struct Fixture {
    // Declared before the screen, because members are initialised in this order and the context
    // has to be there when the screen is created.
    Context context;
    GameObject& screen = GameObject::Create("screen", nullptr, true);
    Fixture() { screen.Rect()->SetSizeDelta({ 1000, 1000 }); }
    GameObject& Make(GameObject& parent, Vec2 size)
    {
        GameObject& made = GameObject::Create("element", &parent, true);
        made.Rect()->SetSizeDelta(size);
        return made;
    }
    // Distances from the left and upper side of the parent.
    Box PlaceOf(const GameObject& element)
    {
        // World's y grows upwards, so the distance from the upper side is the difference of the
        // upper edges.
        const Box outer = element.Parent()->Rect()->World(), own = element.Rect()->World();
        return { own.x - outer.x, outer.Max().y - own.Max().y, own.width, own.height };
    }
};
}

TEST_CASE_FIXTURE(Fixture, "A row gives each child its size and the stretching ones the rest, and follows every change")
{
    GameObject& row = Make(screen, { 500, 100 });
    RowLayout& layout = row.Add<RowLayout>();
    layout.SetSpacing(10);
    layout.SetPadding({ 20, 5, 30, 5 });
    layout.SetAlign(Align::MiddleLeft);
    GameObject &icon = Make(row, { 60, 60 }), &name = Make(row, {}), &button = Make(row, { 100, 40 });
    name.Rect()->SetAnchors({ 0, 0 }, { 1, 1 });
    Loop::RunFrame(0);
    CHECK(PlaceOf(icon) == Box{ 20, 20, 60, 60 });
    // The rest is 500 - 20 - 30 of padding - 2 * 10 of spacing - 60 - 100 = 270, and it begins at
    // 20 + 60 + 10 = 90.
    CHECK(PlaceOf(name) == Box{ 90, 5, 270, 90 });
    CHECK(PlaceOf(button) == Box{ 370, 30, 100, 40 });
    icon.SetActive(false);
    row.Rect()->SetSizeDelta({ 600, 100 });
    Loop::RunFrame(0);
    // A hidden child takes its gap along: 600 - 50 - 10 - 100 = 440.
    CHECK(PlaceOf(name) == Box{ 20, 5, 440, 90 });
    button.Destroy();
    Loop::RunFrame(0);
    CHECK(PlaceOf(name) == Box{ 20, 5, 550, 90 });
}

TEST_CASE_FIXTURE(Fixture, "On a wide screen the contents keep to a column in the middle")
{
    GameObject& sheet = Make(screen, { 900, 100 });
    ColumnLayout& layout = sheet.Add<ColumnLayout>();
    layout.SetPadding({ 20, 0, 20, 0 });
    layout.SetWidest(600);
    GameObject &row = Make(sheet, {}), &button = Make(sheet, { 100, 40 });
    row.Rect()->SetAnchors({ 0, 0 }, { 1, 1 });
    Loop::RunFrame(0);
    // Between the paddings there would be 860, more than 600, so the column starts at (900 - 600)
    // / 2 = 150. The row gets the height that the button leaves, 100 - 40 = 60.
    CHECK(PlaceOf(row) == Box{ 150, 0, 600, 60 });
    CHECK(PlaceOf(button) == Box{ 150, 60, 100, 40 });
    sheet.Rect()->SetSizeDelta({ 500, 100 });
    Loop::RunFrame(0);
    // 500 - 40 = 460 is below the limit, so the padding decides again.
    CHECK(PlaceOf(row) == Box{ 20, 0, 460, 60 });
}

TEST_CASE_FIXTURE(Fixture, "What fits itself to its contents has its final size within the call, from the innermost element outwards")
{
    GameObject& window = Make(screen, { 400, 0 });
    window.Add<ColumnLayout>().SetPadding({ 10, 10, 10, 10 });
    window.Add<SizeFitter>().height = true;
    GameObject& list = Make(window, { 300, 0 });
    list.Add<ColumnLayout>().SetSpacing(5);
    list.Add<SizeFitter>().height = true;
    Make(list, { 300, 50 });
    // A rebuild that starts at the inner list still has to reach the window around it: 50 + 2 * 10
    // = 70.
    Layout::RebuildNow(list);
    CHECK(window.Rect()->Size().y == 70);
    GameObject& second = Make(list, { 300, 30 });
    Layout::RebuildNow(window);
    // 50 + 5 + 30 in the list and 20 of padding.
    CHECK(window.Rect()->Size().y == 105);
    CHECK(PlaceOf(second) == Box{ 0, 55, 300, 30 });
    second.Rect()->SetSizeDelta({ 300, 10 });
    Loop::RunFrame(0);
    CHECK(window.Rect()->Size().y == 85);
}

TEST_CASE_FIXTURE(Fixture, "A box has the size of a text set a moment ago, and one too wide wraps")
{
    GameObject& box = Make(screen, {});
    box.Add<ColumnLayout>().SetPadding({ 20, 20, 20, 20 });
    SizeFitter& fitter = box.Add<SizeFitter>();
    fitter.width = fitter.height = true;
    GameObject& line = Make(box, {});
    Label& label = line.Add<Label>();
    label.fit = TextFit::Wrap;
    SizeFitter& lineFitter = line.Add<SizeFitter>();
    lineFitter.width = lineFitter.height = true;
    lineFitter.atMost.x = 400;

    label.SetText("Strong");
    Layout::RebuildNow(box);
    const Vec2 single = box.Rect()->Size();
    CHECK(single.x < 200);
    label.SetText("Thunder hurts soaked foes more, and the river breaks the dam");
    Layout::RebuildNow(box);
    const Vec2 wrapped = box.Rect()->Size();
    CHECK(wrapped.x > 300);
    // At most 400 for the line, and 20 of padding on either side.
    CHECK(wrapped.x <= 440);
    // Without the 40 of padding the text must be at least two lines high; the 1 leaves room for
    // rounding.
    CHECK(wrapped.y - 40 > 2 * (single.y - 40) - 1);
    Loop::RunFrame(0);
    CHECK(box.Rect()->Size() == wrapped);
}

TEST_CASE_FIXTURE(Fixture, "A grid fills lines from its start corner and aligns the block")
{
    GameObject& element = Make(screen, { 340, 400 });
    GridLayout& grid = element.Add<GridLayout>();
    grid.SetCellSize({ 100, 50 });
    grid.SetSpacing({ 10, 10 });
    grid.SetAlign(Align::UpperCenter);
    std::vector<GameObject*> cells;
    for (int i = 0; i < 5; i++)
        cells.push_back(&Make(element, {}));
    Loop::RunFrame(0);
    // Three columns need 320 of the 340, a fourth would need 430. The block starts at (340 - 320)
    // / 2 = 10, so the third cell stands at 10 + 2 * 110 = 230.
    CHECK(PlaceOf(*cells[2]) == Box{ 230, 0, 100, 50 });
    // The shorter last line keeps to the block's columns instead of being centred by itself.
    CHECK(PlaceOf(*cells[4]) == Box{ 120, 60, 100, 50 });
    grid.SetConstraint(GridConstraint::FixedColumnCount, 2);
    Loop::RunFrame(0);
    // Two columns are 210 wide, which leaves 65 on the left, and the fifth cell begins the third
    // line at 2 * 60.
    CHECK(PlaceOf(*cells[4]) == Box{ 65, 120, 100, 50 });
}

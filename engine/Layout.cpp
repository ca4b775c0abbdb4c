/*
 * Gives elements places and sizes that follow from their contents, in a pass that the frame loop
 * runs. Changed() climbs to the outermost layout concerned and puts it on a waiting list;
 * LayoutPass::Run() works through the list, going down each tree for X and then again for Y. On
 * the way a parent asks its children for their preferred sizes before it places them, so questions
 * go down ahead of the results. Results end in Write(), which reports only real changes and puts
 * layouts that stretch with a resized element on the list again.
 */
#include "engine/Layout.h"
#include "engine/Context.h"
#include "engine/Graphic.h"
#include "engine/Loop.h"
#include <climits>

COMPONENT(SizeFitter)
COMPONENT(RowLayout)
COMPONENT(ColumnLayout)
COMPONENT(GridLayout)

bool FromText(std::string_view text, Margins& value)
{
    float sides[4];
    for (int count = 0; count < 4; count++) {
        const std::size_t gap = text.find(' ');
        if (!FromText(text.substr(0, gap), sides[count]))
            return false;
        if (gap == std::string_view::npos) {
            value = count == 0 ? Margins{ sides[0], sides[0], sides[0], sides[0] } : Margins{ sides[0], sides[1], sides[2], sides[3] };
            return count == 0 || count == 3;
        }
        text.remove_prefix(gap + 1);
    }
    return false;
}

static float Part(Vec2 value, int axis) { return axis ? value.y : value.x; }

// --- the pass --------------------------------------------------------------------------------------------------------

class LayoutPass {
public:
    static void Run()
    {
        // Each round takes the whole list away, so what is added meanwhile waits for the next one.
        // Elements that are gone or inactive drop out; OnEnabled() queues a layout again when it
        // returns. What is left after ten rounds waits for the next run.
        auto& waiting = State<Waiting>().elements;
        // New sizes may wake further layouts below; a layout that never settles must not hold up the frame.
        for (int round = 0; round < 10 && !waiting.empty(); round++)
            for (const Ref<RectTransform>& rect : std::exchange(waiting, {}))
                if (rect && std::exchange(rect->isLayoutWaiting, false) && rect->Object().IsActive()) {
                    Arrange(*rect, Layout::X);
                    Arrange(*rect, Layout::Y);
                }
    }
    static void Add(RectTransform& rect)
    {
        if (!std::exchange(rect.isLayoutWaiting, true))
            State<Waiting>().elements.push_back(rect);
    }
    // Layouts that stretch with the element have to follow its new size.
    static void WakeStretched(const GameObject& element)
    {
        for (const GameObject* child : element.Children())
            if (RectTransform* rect = child->Rect(); rect && rect->AnchorMin() != rect->AnchorMax()) {
                if (rect->layouts)
                    Add(*rect);
                WakeStretched(*child);
            }
    }
    static float PreferredSize(GameObject& element, Layout::Axis axis, float maxWidth = Graphic::unlimited)
    {
        // An active group decides even when a graphic comes before it among the components;
        // without a group the first graphic counts, and without either the size written in the
        // element.
        Graphic* graphic = nullptr;
        for (Component* component : element.Components())
            if (auto* group = dynamic_cast<LayoutGroup*>(component); group && group->IsActive())
                return static_cast<Layout*>(group)->PreferredSize(axis);
            else if (!graphic)
                graphic = dynamic_cast<Graphic*>(component);
        if (!graphic)
            return Part(element.Rect()->SizeDelta(), axis);
        // A text's height needs the width that the X pass has set by now, so X has to be complete
        // before Y is asked for.
        return axis == Layout::X ? graphic->PreferredSize(maxWidth).x : graphic->PreferredSize(element.Rect()->Size().x).y;
    }
    static SizeFitter* FitterOf(const RectTransform& rect, Layout::Axis axis)
    {
        SizeFitter* fitter = rect.layouts ? rect.Object().Get<SizeFitter>() : nullptr;
        return fitter && fitter->IsActive() && (axis ? fitter->height : fitter->width) ? fitter : nullptr;
    }

    // Gives one axis of a rectangle a new place and size; `low` is the distance of its left or lower side from the parent's.
    static void Settle(RectTransform& rect, int axis, float low, float size, bool stretches)
    {
        float& anchorMin = axis ? rect.anchorMin.y : rect.anchorMin.x;
        float& anchorMax = axis ? rect.anchorMax.y : rect.anchorMax.x;
        if (!stretches)
            anchorMin = anchorMax = axis ? 1 : 0;
        const float outer = Part(rect.Object().Parent()->Rect()->Size(), axis), pivot = Part(rect.pivot, axis);
        // In a parent 400 wide, a child of 100 that begins at 50 with its pivot at 0.5 has that
        // pivot at 100. Anchored at 0 it gets place 100 and size delta 100; stretched from 0 to 1
        // they are 100 - 200 = -100 and 100 - 400 = -300.
        const float place = low + size * pivot - outer * Lerp(anchorMin, anchorMax, pivot);
        Write(rect, axis, place, size - outer * (anchorMax - anchorMin));
    }
    static void Resize(RectTransform& rect, int axis, float size)
    {
        const float outer = rect.Object().Parent() && rect.Object().Parent()->Rect() ? Part(rect.Object().Parent()->Rect()->Size(), axis) : 0;
        Write(rect, axis, Part(rect.anchoredPosition, axis), size - outer * Part(rect.anchorMax - rect.anchorMin, axis));
    }

private:
    static void Write(RectTransform& rect, int axis, float place, float sizeDelta)
    {
        float& oldPlace = axis ? rect.anchoredPosition.y : rect.anchoredPosition.x;
        float& oldSize = axis ? rect.sizeDelta.y : rect.sizeDelta.x;
        // Equal values end here without a signal; otherwise layouts would go on waking each other
        // and never settle.
        if (oldPlace == place && oldSize == sizeDelta)
            return;
        const bool isResized = std::exchange(oldSize, sizeDelta) != sizeDelta;
        oldPlace = place;
        rect.Changed();
        if (isResized)
            WakeStretched(rect.Object());
    }

    struct Waiting {
        std::vector<Ref<RectTransform>> elements;
    };

    static void Arrange(RectTransform& rect, Layout::Axis axis)
    {
        // The descent also reaches children that wait on the list themselves; with the flag
        // cleared Run() passes over their entries, as they have just been done.
        rect.isLayoutWaiting = false;
        // The element's own size comes first, because its group shares that room out, and the
        // children last, because the group may have resized them.
        if (SizeFitter* fitter = FitterOf(rect, axis))
            static_cast<Layout*>(fitter)->Arrange(axis);
        for (Component* component : rect.Object().Components())
            if (auto* group = dynamic_cast<LayoutGroup*>(component); group && group->IsActive())
                static_cast<Layout*>(group)->Arrange(axis);
        for (GameObject* child : rect.Object().Children())
            if (child->Rect() && child->Rect()->layouts && child->IsActive())
                Arrange(*child->Rect(), axis);
    }
};

static const Loop::Part layoutPart{ Loop::Place::Layout, &LayoutPass::Run };

void Layout::Resized(const GameObject& element)
{
    Changed(element);
    LayoutPass::WakeStretched(element);
}

void Layout::Changed(const GameObject& element)
{
    // Whatever fits itself to this element changes with it, so the outermost one of them begins.
    RectTransform* outermost = nullptr;
    // A text in a row in a column on a plain panel queues the column. The element itself need not
    // hold a layout, but the first ancestor without one ends the climb.
    for (const GameObject* at = &element; at && at->Rect(); at = at->Parent())
        if (at->Rect()->layouts)
            outermost = at->Rect();
        else if (at != &element)
            break;
    if (outermost)
        LayoutPass::Add(*outermost);
}

void Layout::RebuildNow(GameObject& element)
{
    Changed(element);
    LayoutPass::Run();
}

void Layout::OnEnabled()
{
    if (!Object().Rect())
        return;
    // Counted first, since Changed() sees only elements with a count above 0; OnDisabled() goes
    // the other way round for the same reason.
    Object().Rect()->layouts++;
    Changed(Object());
}

void Layout::OnDisabled()
{
    if (!Object().Rect())
        return;
    Changed(Object());
    Object().Rect()->layouts--;
}

// --- sizes that follow from contents ---------------------------------------------------------------------------------

float SizeFitter::PreferredSize(Axis axis)
{
    // A text that wants 450 with 300 at most is measured as wrapped at 300. When the least is
    // above the most, the least wins, which also keeps the clamp's bounds in order.
    const float least = Part(atLeast, axis), most = Part(atMost, axis) > 0 ? Part(atMost, axis) : Graphic::unlimited;
    return std::clamp(LayoutPass::PreferredSize(Object(), axis, axis == X ? most : Graphic::unlimited), least, std::max(least, most));
}

void SizeFitter::Arrange(Axis axis) { LayoutPass::Resize(*Object().Rect(), axis, PreferredSize(axis)); }

// --- groups ----------------------------------------------------------------------------------------------------------

std::vector<RectTransform*> LayoutGroup::Cells() const
{
    std::vector<RectTransform*> cells;
    for (const GameObject* child : Object().Children())
        if (child->IsActiveSelf() && child->Rect() && !child->Rect()->floats)
            cells.push_back(child->Rect());
    return cells;
}

float LayoutGroup::Inner(Axis axis) const
{
    const float around = axis == X ? padding.left + padding.right : padding.top + padding.bottom;
    return Part(Object().Rect()->Size(), axis) - around - 2 * Spare(axis);
}

float LayoutGroup::Spare(Axis axis) const
{
    return axis == X && widest > 0 ? std::max(0.0f, Object().Rect()->Size().x - padding.left - padding.right - widest) / 2 : 0;
}

float LayoutGroup::StartOffset(Axis axis, float needed) const
{
    const int place = static_cast<int>(align);
    const float share = static_cast<float>(axis == X ? place % 3 : place / 3) / 2; // none, half or all of the free room
    return (axis == X ? padding.left : padding.top) + Spare(axis) + (Inner(axis) - needed) * share;
}

static bool Stretches(const RectTransform& rect, int axis) { return Part(rect.AnchorMin(), axis) != Part(rect.AnchorMax(), axis); }

void LayoutGroup::Place(RectTransform& child, Axis axis, float offset, float size, Stretch stretch)
{
    const float outer = Part(child.Object().Parent()->Rect()->Size(), axis);
    LayoutPass::Settle(child, axis, axis == X ? offset : outer - offset - size, size, stretch == Stretch::Keep && Stretches(child, axis));
}

float LayoutGroup::SizeOf(RectTransform& child, Axis axis)
{
    // The child's fitter runs only after its parent has placed it, so its answer is asked for
    // here. A stretching child's size delta is only a difference from its parent's size, so its
    // contents answer instead.
    if (SizeFitter* fitter = LayoutPass::FitterOf(child, axis))
        return fitter->PreferredSize(axis);
    return Stretches(child, axis) ? LayoutPass::PreferredSize(child.Object(), axis) : Part(child.SizeDelta(), axis);
}

float LineLayout::PreferredSize(Axis axis)
{
    float longest = 0, sum = -spacing;
    for (RectTransform* child : Cells()) {
        const float size = SizeOf(*child, axis);
        longest = std::max(longest, size);
        sum += size + spacing;
    }
    const float around = axis == X ? padding.left + padding.right : padding.top + padding.bottom;
    return around + (axis == along ? std::max(sum, 0.0f) : longest);
}

void LineLayout::Arrange(Axis axis)
{
    const auto cells = Cells();
    std::vector<float> sizes; // negative: takes what is left
    const float inner = Inner(axis);
    int filling = 0;
    // An empty group counts as one cell here, or the unsigned subtraction would wrap round.
    float needed = spacing * static_cast<float>(std::max<std::size_t>(cells.size(), 1) - 1);
    for (RectTransform* child : cells) {
        const bool fills = Stretches(*child, axis) && !LayoutPass::FitterOf(*child, axis);
        sizes.push_back(fills ? -1 : SizeOf(*child, axis));
        filling += fills;
        needed += fills ? 0 : sizes.back();
    }
    if (axis != along) {
        for (std::size_t i = 0; i < cells.size(); i++) {
            // Runs from -1 to 1, so five cells are moved by 1, 0.25, 0, 0.25 and 1 times the bend.
            // One that fills the room loses as much from its size, which keeps its far side in
            // place.
            const float fromMiddle = cells.size() < 2 ? 0 : 2 * static_cast<float>(i) / static_cast<float>(cells.size() - 1) - 1;
            const float back = bend * fromMiddle * fromMiddle, size = sizes[i] < 0 ? inner : sizes[i];
            Place(*cells[i], axis, StartOffset(axis, size) + back, sizes[i] < 0 ? size - back : size);
        }
        return;
    }
    // With 500 inside, spacing 10, one cell of 100 and two that fill, 120 are needed and each of
    // the two gets 190. When nothing is left they get 0 and the line may run over.
    const float share = filling ? std::max(0.0f, (inner - needed) / static_cast<float>(filling)) : 0;
    float offset = StartOffset(axis, needed + share * static_cast<float>(filling));
    for (std::size_t i = 0; i < cells.size(); i++) {
        const float size = sizes[i] < 0 ? share : sizes[i];
        Place(*cells[i], axis, offset, size);
        offset += size + spacing;
    }
}

Vec2 GridLayout::RoomFor(int columns, int rows) const
{
    const Vec2 count{ static_cast<float>(columns), static_cast<float>(rows) };
    return count * cellSize + (count - Vec2{ 1, 1 }) * spacing;
}

// The last line begins like the others here; it is asked for separately so that an override can
// move a line that is not full.
Vec2 GridLayout::LineOffset(const Block& block, bool) const
{
    const Vec2 room = RoomFor(block.columns, block.rows);
    return { StartOffset(X, room.x), StartOffset(Y, room.y) };
}

float GridLayout::PreferredSize(Axis axis)
{
    const int count = static_cast<int>(Cells().size()), fixed = std::max(constraintCount, 1);
    const auto lines = [count](int perLine) { return (count + perLine - 1) / perLine; };
    // While widths are sought a flexible grid has none to go by, so it aims at a square: 7 cells
    // make 3 columns. For the height its width is settled, and the columns that fit are counted.
    int columns = fixed;
    if (constraint == GridConstraint::FixedRowCount)
        columns = lines(fixed);
    else if (constraint == GridConstraint::Flexible && axis == X)
        columns = static_cast<int>(std::ceil(std::sqrt(static_cast<float>(count))));
    else if (constraint == GridConstraint::Flexible)
        columns = std::max(1, static_cast<int>((Inner(X) + spacing.x + 0.001f) / std::max(1.0f, cellSize.x + spacing.x)));
    const Vec2 room = count ? RoomFor(columns, lines(std::max(columns, 1))) : Vec2{};
    return axis == X ? room.x + padding.left + padding.right : room.y + padding.top + padding.bottom;
}

void GridLayout::Arrange(Axis axis)
{
    const auto cells = Cells();
    const int count = static_cast<int>(cells.size()), fixed = std::max(constraintCount, 1);
    if (axis == X) { // only sizes: how many fit is known when both sides of the grid are
        for (RectTransform* cell : cells)
            Place(*cell, X, 0, cellSize.x, Stretch::End);
        return;
    }
    if (!count)
        return;

    // Written without adding perLine to count, which would overflow for the INT_MAX that fitting()
    // returns when steps take no room.
    const auto lines = [count](int perLine) { return (count - 1) / perLine + 1; };
    const auto fitting = [&](Axis side) {
        const float step = Part(cellSize + spacing, side);
        return step <= 0 ? INT_MAX : std::max(1, static_cast<int>((Inner(side) + Part(spacing, side) + 0.001f) / step));
    };
    int columns = fitting(X), rows = fitting(Y);
    if (constraint == GridConstraint::FixedColumnCount)
        columns = fixed, rows = lines(fixed);
    else if (constraint == GridConstraint::FixedRowCount)
        rows = fixed, columns = lines(fixed);

    const bool isHorizontal = startAxis == GridAxis::Horizontal;
    const int perLine = isHorizontal ? columns : rows;
    // Cuts the block down to what the cells need: 7 cells filled along rows, with room for 3 by 5,
    // make 3 by 3 with 1 in the last line. Four cells filled downwards in 3 fixed columns take 2
    // rows and so only 2 columns.
    Block block{ std::clamp(columns, 1, isHorizontal ? count : lines(rows)), std::clamp(rows, 1, isHorizontal ? lines(columns) : count), count % perLine };
    // No remainder means a full last line, not an empty one.
    if (!block.last)
        block.last = std::min(perLine, count);

    const bool isFromRight = static_cast<int>(startCorner) % 3 == 2, isFromBottom = static_cast<int>(startCorner) / 3 == 2;
    const Vec2 usual = LineOffset(block, false), last = LineOffset(block, true);
    for (int i = 0; i < count; i++) {
        int column = isHorizontal ? i % perLine : i / perLine, row = isHorizontal ? i / perLine : i % perLine;
        column = isFromRight ? block.columns - 1 - column : column;
        row = isFromBottom ? block.rows - 1 - row : row;
        const Vec2 place = (i >= count - block.last ? last : usual) + Vec2{ static_cast<float>(column), static_cast<float>(row) } * (cellSize + spacing);
        // The X pass left all cells at offset 0; their columns are set only now, when both sides
        // of the grid are known.
        Place(*cells[i], X, place.x, cellSize.x, Stretch::End);
        Place(*cells[i], Y, place.y, cellSize.y, Stretch::End);
    }
}

#include "framework/ArcLayout.h"

COMPONENT(ArcRow)
COMPONENT(ArcColumn)

void ArcLayout::Arrange(Axis axis)
{
    LineLayout::Arrange(axis);
    const auto cells = Cells();
    if (axis != across || cells.size() < 2)
        return;
    for (std::size_t i = 0; i < cells.size(); i++) {
        RectTransform& cell = *cells[i];
        const float fromMiddle = 2 * static_cast<float>(i) / static_cast<float>(cells.size() - 1) - 1, back = bend * fromMiddle * fromMiddle;
        const Vec2 stretch = cell.AnchorMax() - cell.AnchorMin();
        const bool fills = (axis == X ? stretch.x : stretch.y) != 0;
        const float size = fills ? Inner(axis) : SizeOf(cell, axis);
        Place(cell, axis, StartOffset(axis, size) + back, fills ? size - back : size);
    }
}

#include "framework/GridLayoutGroupCenter.h"

COMPONENT(GridLayoutGroupCenter)

Vec2 GridLayoutGroupCenter::LineOffset(const Block& block, bool isLastLine) const
{
    Vec2 offset = GridLayout::LineOffset(block, isLastLine);
    if (isLastLine && startAxis == GridAxis::Horizontal)
        offset.x = StartOffset(X, RoomFor(block.last, 1).x);
    else if (isLastLine)
        offset.y = StartOffset(Y, RoomFor(1, block.last).y);
    return offset;
}

#include "engine/Layout.h"
#include <algorithm>

// A grid whose first line begins where a full one would: the only thing that a filter leaves stays at the left.
class SteadyGrid : public GridLayout {
protected:
    Vec2 LineOffset(const Block& block, bool isLastLine) const override
    {
        const int fitting = static_cast<int>((Inner(X) + spacing.x + 0.001f) / std::max(1.0f, cellSize.x + spacing.x));
        const Block full{ std::max(block.columns, constraint == GridConstraint::Flexible ? fitting : constraintCount), block.rows, block.last };
        return GridLayout::LineOffset(full, isLastLine);
    }
};
COMPONENT(SteadyGrid)

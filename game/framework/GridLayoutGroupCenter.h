#pragma once
#include "engine/Layout.h"

// A grid whose last line, when it isn't full, is aligned by itself: five rewards stand as three over two in the middle.
class GridLayoutGroupCenter : public GridLayout {
protected:
    Vec2 LineOffset(const Block& block, bool isLastLine) const override;
};

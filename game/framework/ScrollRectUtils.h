#pragma once
#include "engine/ScrollView.h"

namespace ScrollRectUtils {
// Brings an entry of a list to the middle of its view, as far as the list goes.
void ScrollToCenter_Vertical(ScrollView* sr, RectTransform* target, float extraOffsetPx = 0);
void ScrollToCenter_Horizontal(ScrollView& view, const RectTransform& target);
// No further than it must: most of what was seen stays.
void ScrollIntoView_Horizontal(ScrollView& view, const RectTransform& target, float rim);
void ScrollIntoView_Vertical(ScrollView& view, RectTransform& target);
void ScrollToStart(const Component& entries);                            // others stand in the list now, as of another tab; it begins with what waits there
void ScrollToClaim(const Component& entries);                            // to the first that can be claimed, unless one is in sight
bool IsWellInSight(const ScrollView& view, const RectTransform& target); // up and down, and not at an edge, which may be covered
// Moves a grid's view by less than a row, so that it begins with a whole one. At its end it stays there.
void AlignToRow(ScrollView& view);
// Where the content's anchored y may lie: from its upper end at the view's to its lower one. One that fits stays where it is.
struct RangeY {
    float low = 0, high = 0;
};
RangeY GetClampRangeY(const RectTransform* content, const RectTransform* viewport, const RectTransform* parent);
}

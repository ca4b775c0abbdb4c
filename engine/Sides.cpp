#include "engine/Sides.h"
#include "engine/Layout.h"

void Sides::Side::Take(const Side& later)
{
    if (later.IsSized()) {
        if (low && high)
            low.reset(), high.reset();
        size = later.size, isFitted = later.isFitted;
    }
    if (later.low || (later.high && IsSized()))
        low = later.low;
    if (later.high || (later.low && IsSized()))
        high = later.high;
    if (low && high && !later.IsSized())
        size.reset(), isFitted = false;
}

void Sides::Take(const Sides& later)
{
    x.Take(later.x);
    y.Take(later.y);
    if (later.pivot)
        pivot = later.pivot;
    if (later.offset)
        offset = later.offset;
}

Sides::Result Sides::Set(std::string_view name, std::string_view value)
{
    bool isRead = true;
    const auto number = [&](std::string_view text) {
        float read = 0;
        isRead &= FromText(text, read);
        return read;
    };
    const auto setSize = [&](Side& side, std::string_view text) {
        side.isFitted = text == "fit";
        side.size.reset();
        if (!side.isFitted)
            side.size = number(text);
    };
    if (name == "left")
        x.low = number(value);
    else if (name == "right")
        x.high = number(value);
    else if (name == "top")
        y.high = number(value);
    else if (name == "bottom")
        y.low = number(value);
    else if (name == "width")
        setSize(x, value);
    else if (name == "height")
        setSize(y, value);
    else if (name == "size") {
        const std::size_t gap = value.find(' ');
        setSize(x, value.substr(0, gap));
        setSize(y, gap == std::string_view::npos ? value : value.substr(gap + 1));
    } else if (name == "margin") {
        Margins margins;
        isRead = FromText(value, margins);
        x.low = margins.left, x.high = margins.right;
        y.low = margins.bottom, y.high = margins.top;
    } else if (name == "pos" || name == "pivot") {
        Vec2 both;
        isRead = FromText(value, both);
        (name == "pos" ? offset : pivot) = both;
    } else
        return Unknown;
    return isRead ? Done : Unreadable;
}

void Sides::Apply(RectTransform& rect) const
{
    struct {
        float anchorMin, anchorMax, place, size, pivot;
    } made[2];
    for (int axis = 0; axis < 2; axis++) {
        const Side& side = axis ? y : x;
        auto& [anchorMin, anchorMax, place, size, middle] = made[axis];
        const float low = side.low.value_or(0), high = side.high.value_or(0);
        // What grows with its contents stays where it is tied.
        middle = side.isFitted && side.low ? 0 : side.isFitted && side.high ? 1 : 0.5f;
        if (pivot)
            middle = axis ? pivot->y : pivot->x;
        size = side.size.value_or(0);
        if (!side.IsSized()) { // what isn't said fills the parent
            anchorMin = 0, anchorMax = 1;
            place = low * (1 - middle) - high * middle;
            size = -low - high;
        } else if (side.low) {
            anchorMin = anchorMax = 0;
            place = low + size * middle;
        } else if (side.high) {
            anchorMin = anchorMax = 1;
            place = -high - size * (1 - middle);
        } else {
            anchorMin = anchorMax = 0.5f;
            place = size * (middle - 0.5f);
        }
    }
    const auto& [across, up] = made;
    rect.SetPivot({ across.pivot, up.pivot });
    rect.SetAnchors({ across.anchorMin, up.anchorMin }, { across.anchorMax, up.anchorMax });
    rect.SetAnchoredPosition(Vec2{ across.place, up.place } + offset.value_or(Vec2{}));
    rect.SetSizeDelta({ across.size, up.size });
}

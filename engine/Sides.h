#pragma once
#include "engine/RectTransform.h"
#include <optional>
#include <string_view>

// Where a rectangle lies, in the words of templates: left, right, top, bottom, width, height, size, margin, pos, pivot.
struct Sides {
    struct Side {                             // of one axis
        std::optional<float> low, high, size; // low is the distance from the left or lower side
        bool isFitted = false;                // as large as its text or elements

        bool IsSized() const { return size || isFitted; }
        bool IsTooMuch() const { return low && high && IsSized(); }
        void Take(const Side& later);
    };
    Side x, y;
    std::optional<Vec2> pivot, offset;

    enum Result { Done, Unreadable, Unknown };
    Result Set(std::string_view name, std::string_view value);
    void Take(const Sides& later); // what is said later, by the user of a building block, replaces what contradicts it
    void Apply(RectTransform& rect) const;
};

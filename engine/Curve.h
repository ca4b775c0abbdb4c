#pragma once
#include "engine/Kind.h"
#include <string_view>
#include <vector>

// A value over time, led smoothly through keys that have a slope on each side (cubic Hermite). Before the first key and
// after the last it stays. A template writes the keys as "time value slopeIn slopeOut, ..."; slopes left out are 0.
struct Curve {
    struct Key {
        float time = 0, value = 0, in = 0, out = 0;
    };
    std::vector<Key> keys{ { 0, 0, 0, 0 }, { 1, 1, 1, 1 } }; // 2t² - t³

    float At(float time) const;
};
bool FromText(std::string_view text, Curve::Key& key);
bool FromText(std::string_view text, Curve& curve);

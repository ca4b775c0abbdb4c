#include "engine/Curve.h"
#include "engine/Format.h"

float Curve::At(float time) const
{
    if (keys.empty())
        return 0;
    if (time <= keys.front().time)
        return keys.front().value;
    for (std::size_t i = 1; i < keys.size(); i++) {
        const Key &from = keys[i - 1], &to = keys[i];
        if (time >= to.time)
            continue;
        const float length = to.time - from.time, t = (time - from.time) / length, rest = 1 - t;
        return rest * rest * ((1 + 2 * t) * from.value + t * length * from.out) + t * t * ((3 - 2 * t) * to.value - rest * length * to.in);
    }
    return keys.back().value;
}

bool FromText(std::string_view text, Curve::Key& key)
{
    float numbers[] = { key.time, key.value, key.in, key.out };
    const int count = ReadNumbers(text, numbers, 4);
    key = { numbers[0], numbers[1], numbers[2], numbers[3] };
    return count >= 2;
}

bool FromText(std::string_view text, Curve& curve) { return FromText(text, curve.keys) && !curve.keys.empty(); }

#include "engine/Curve.h"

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
        return rest * rest * ((1 + 2 * t) * from.value + t * length * from.out)
            + t * t * ((3 - 2 * t) * to.value - rest * length * to.in);
    }
    return keys.back().value;
}

bool FromText(std::string_view text, Curve::Key& key)
{
    float* const numbers[] = { &key.time, &key.value, &key.in, &key.out };
    int count = 0;
    while (!text.empty()) {
        const std::size_t start = text.find_first_not_of(' ');
        if (start == std::string_view::npos)
            break;
        const std::size_t end = std::min(text.find(' ', start), text.size());
        if (count == 4 || !FromText(text.substr(start, end - start), *numbers[count++]))
            return false;
        text = text.substr(end);
    }
    return count >= 2;
}

bool FromText(std::string_view text, Curve& curve) { return FromText(text, curve.keys) && !curve.keys.empty(); }

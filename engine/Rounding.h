#pragma once
#include <algorithm>
#include <cmath>
#include <limits>

// Rounding, named after what becomes of a half.

namespace detail {
template<class Round>
double RoundAt(double value, int places, Round round)
{
    static constexpr double powers[] = { 1, 1e1, 1e2, 1e3, 1e4, 1e5, 1e6, 1e7, 1e8, 1e9, 1e10, 1e11, 1e12, 1e13, 1e14, 1e15 };
    const double power = powers[std::clamp(places, 0, 15)];
    return std::abs(value) < 1e16 ? round(value * power) / power : value; // larger ones are whole
}
}

// 2.5 gives 3, -2.5 gives -3. 1.005 is a little less in binary and becomes 1 with two places.
inline double RoundAwayFromZero(double value, int places = 0)
{
    return detail::RoundAt(value, places, [](double scaled) { return std::round(scaled); });
}

// 2.5 gives 2, 3.5 gives 4.
inline double RoundToEven(double value, int places = 0)
{
    return detail::RoundAt(value, places, [](double scaled) { return std::nearbyint(scaled); });
}

// Without the decimals. What doesn't fit gives the nearest that does, and what is no number gives 0.
template<class Int = int>
Int ToInteger(double value)
{
    using Limits = std::numeric_limits<Int>;
    constexpr double end = -2.0 * static_cast<double>(Limits::min() / 2); // the first that is too large
    static_assert(Limits::is_signed);
    return std::isnan(value) ? 0 : value >= end ? Limits::max() : value <= -end ? Limits::min() : static_cast<Int>(value);
}

#pragma once
#include "engine/Geometry.h"
#include <algorithm>

// How far the hero, his companions and all skills come, and directions there. Enemies also stand a little further up.
namespace Battlefield {
inline constexpr Vec2 lowerLeft{ -9, -13 }, upperRight{ 9, 7.2f }, upperRightOfEnemies{ 9, 7.4f };
inline constexpr float fullTurn = 6.2831853f;

inline Vec2 Inside(Vec2 place, Vec2 most = upperRight) { return { std::clamp(place.x, lowerLeft.x, most.x), std::clamp(place.y, lowerLeft.y, most.y) }; }
inline Vec2 Direction(float angle) { return { std::cos(angle), std::sin(angle) }; }  // radians, from the right to the left over the top
inline float Angle(Vec2 way) { return std::atan2(way.y, way.x) * (360 / fullTurn); } // degrees
}

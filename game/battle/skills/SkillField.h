#pragma once
#include "engine/Geometry.h"

// Where skills may fall and fly, and directions there.
namespace SkillField {
inline constexpr Vec2 lowerLeft{ -9, -13 }, upperRight{ 9, 7.2f };
inline constexpr float fullTurn = 6.2831853f;

inline Vec2 Inside(Vec2 place) { return { std::clamp(place.x, lowerLeft.x, upperRight.x), std::clamp(place.y, lowerLeft.y, upperRight.y) }; }
inline Vec2 Direction(float angle) { return { std::cos(angle), std::sin(angle) }; }            // radians, from the right to the left over the top
inline float Angle(Vec2 way) { return std::atan2(way.y, way.x) * (360 / fullTurn); }           // degrees
}

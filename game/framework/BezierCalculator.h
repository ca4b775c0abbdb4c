#pragma once
#include "engine/Geometry.h"

// A way from p1 to p3 that bends towards p2; mu runs from 0 to 1.
namespace BezierCalculator {
template<class T>
T Bezier(T p1, T p2, T p3, float mu)
{
    const float rest = 1 - mu;
    return p1 * (rest * rest) + p2 * (2 * rest * mu) + p3 * (mu * mu);
}
inline Vec2 Bezier2(Vec2 p1, Vec2 p2, Vec2 p3, float mu) { return Bezier(p1, p2, p3, mu); }
inline Vec3 Bezier3(Vec3 p1, Vec3 p2, Vec3 p3, float mu) { return Bezier(p1, p2, p3, mu); }
}

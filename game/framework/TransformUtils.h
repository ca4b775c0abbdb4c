#pragma once
#include "engine/GameObject.h"

// Turning and mirroring in the plane.
namespace TransformUtils {
inline constexpr Vec3 ScaleRight{ 1, 1, 1 }, ScaleLeft{ -1, 1, 1 }; // times a figure's own scale: where it faces

inline Vec3 Multiply(Vec3 left, Vec3 right) { return { left.x * right.x, left.y * right.y, left.z * right.z }; }
inline Vec2 Multiply(Vec2 left, Vec2 right) { return left * right; }

// The object's x axis points at the target, less `degreeRevision`.
void LookAt2D(GameObject& object, Vec3 targetPos, float degreeRevision = 0);
inline void LookAt2D(GameObject& object, const GameObject& target, float degreeRevision = 0) { LookAt2D(object, target.Position(), degreeRevision); }
// Its y axis does.
inline void LookAtDirection2D(GameObject& object, Vec3 direction) { LookAt2D(object, object.Position() + direction, 90); }
}

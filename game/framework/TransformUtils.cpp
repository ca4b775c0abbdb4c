#include "framework/TransformUtils.h"
#include <numbers>

void TransformUtils::LookAt2D(GameObject& object, Vec3 targetPos, float degreeRevision)
{
    const Vec3 way = targetPos - object.Position();
    const float degrees = way.Length() > 0.00001f ? std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float> : 0;
    object.SetRotation({ 0, 0, degrees - degreeRevision });
}

#include "framework/PhysicsUtils.h"
#include "engine/Context.h"
#include <numbers>
#include <unordered_map>

namespace {
struct Buffers {
    std::unordered_map<int, std::vector<Collider*>> colliderDictionary; // by size
};
}

std::span<Collider*> PhysicsUtils::GetColliders(int size)
{
    auto& buffer = State<Buffers>().colliderDictionary[size];
    buffer.assign(static_cast<std::size_t>(std::max(size, 0)), nullptr);
    return buffer;
}

float PhysicsUtils::GetSqrMagnitude(const Collider& col, Vec3 point) { return (col.Object().Position() - point).SqrLength(); }

Collider* PhysicsUtils::OverlapCircle(Vec2 point, float radius, Name layer)
{
    Collider* found[1];
    return Overlap::Circle(point, radius, layer, found).empty() ? nullptr : found[0];
}

std::span<Collider*> PhysicsUtils::OverlapCircleAll(Vec3 point, float radius, Name layer, int size)
{
    return Overlap::Circle(point.XY(), radius, layer, GetColliders(size));
}

Collider* PhysicsUtils::OverlapCircleFarDistance(Vec3 point, float radius, Name layer, int size)
{
    Collider* farthest = nullptr;
    float best = 0;
    for (Collider* col : OverlapCircleAll(point, radius, layer, size))
        if (const float distance = GetSqrMagnitude(*col, point); distance > best)
            best = distance, farthest = col;
    return farthest;
}

Collider* PhysicsUtils::OverlapCircleMinDistance(Vec3 point, float radius, Name layer, int size)
{
    Collider* nearest = nullptr;
    float best = 9999;
    for (Collider* col : OverlapCircleAll(point, radius, layer, size))
        if (const float distance = GetSqrMagnitude(*col, point); distance < best)
            best = distance, nearest = col;
    return nearest;
}

std::span<Collider*> PhysicsUtils::OverlapCircleMinDistanceArray(Vec3 point, float radius, Name layer, int maxCollider, int size)
{
    const auto found = OverlapCircleAll(point, radius, layer, std::max(maxCollider, size));
    InsertionSort(found, point);
    return found;
}

void PhysicsUtils::InsertionSort(std::span<Collider*> cols, Vec3 point)
{
    for (std::size_t i = 1; i < cols.size(); i++) {
        Collider* moved = cols[i];
        const float distance = GetSqrMagnitude(*moved, point);
        std::size_t place = i;
        for (; place > 0 && GetSqrMagnitude(*cols[place - 1], point) > distance; place--)
            cols[place] = cols[place - 1];
        cols[place] = moved;
    }
}

Collider* PhysicsUtils::OverlapBox(Vec2 center, Vec2 boxSize, Name layer, Vec2 offset)
{
    Collider* found[1];
    return Overlap::Box(center + offset, boxSize, layer, found).empty() ? nullptr : found[0];
}

std::span<Collider*> PhysicsUtils::OverlapBoxAll(Vec2 center, Vec2 boxSize, Name layer, Vec2 offset, int size)
{
    return Overlap::Box(center + offset, boxSize, layer, GetColliders(size));
}

std::span<Collider*> PhysicsUtils::OverlapAreaAll(Vec2 point, Vec2 halfSize, Name layer)
{
    return Overlap::Area(point - halfSize, point + halfSize, layer, GetColliders(10));
}

std::vector<Collider*> PhysicsUtils::OverlapCirSector(float angleRange, float distance, Vec3 point, Vec2 forward, Name layer, int maxCollider)
{
    const float edge = std::cos(angleRange / 2 * std::numbers::pi_v<float> / 180);
    std::vector<Collider*> inside;
    for (Collider* col : OverlapCircleMinDistanceArray(point, distance, layer, maxCollider, 10)) {
        const Vec2 way = col->Object().Position().XY() - point.XY(), direction = way.Normalized();
        if (way.Length() < distance && edge < forward.x * direction.x + forward.y * direction.y)
            inside.push_back(col);
    }
    return inside;
}

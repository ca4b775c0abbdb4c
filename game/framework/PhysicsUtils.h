#pragma once
#include "engine/Collider.h"
#include <span>
#include <vector>

// Which fighters of a layer are near: around the hero, in front of a blow, under a falling rock.
//     for (Collider* enemy : PhysicsUtils::OverlapCircleAll(place, 3, "Enemy", 30)) ...
// What a query finds stands in one buffer for each size asked for, until the next query of that size. Distances are
// measured to the places of the fighters' objects.
namespace PhysicsUtils {
std::span<Collider*> GetColliders(int size); // the buffer, emptied

Collider* OverlapCircle(Vec2 point, float radius, Name layer); // any; null: nobody is there
std::span<Collider*> OverlapCircleAll(Vec3 point, float radius, Name layer, int size);
Collider* OverlapCircleFarDistance(Vec3 point, float radius, Name layer, int size); // never one that stands on the point itself
Collider* OverlapCircleMinDistance(Vec3 point, float radius, Name layer, int size); // none that is a hundred units away
std::span<Collider*> OverlapCircleMinDistanceArray(Vec3 point, float radius, Name layer, int maxCollider, int size); // the nearest first

Collider* OverlapBox(Vec2 center, Vec2 boxSize, Name layer, Vec2 offset = {});
std::span<Collider*> OverlapBoxAll(Vec2 center, Vec2 boxSize, Name layer, Vec2 offset, int size);
std::span<Collider*> OverlapAreaAll(Vec2 point, Vec2 halfSize, Name layer); // ten at most

// Those in a slice of a circle that opens towards `forward`, the nearest first. The list is the caller's own.
std::vector<Collider*> OverlapCirSector(float angleRange, float distance, Vec3 point, Vec2 forward, Name layer, int maxCollider);

void InsertionSort(std::span<Collider*> cols, Vec3 point); // the nearest first; equal ones keep their order
float GetSqrMagnitude(const Collider& col, Vec3 point);
}

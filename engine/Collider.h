#pragma once
#include "engine/GameObject.h"
#include <span>

// The box in which a fighter is found and hit: upright, at his object, as large and as turned around as that is.
//
// One that is switched off has its numbers still, so a template can keep the reach of a blow in one.
class Collider : public Component {
public:
    Box Bounds() const;           // in the world, now
    Vec2 offset, size{ 1, 1 };    // in the object's own space
    Component* fighter = nullptr; // whom a hit on it hurts: set once by game code, so that nobody searches

    void OnEnabled() override;
    void OnDisabled() override;
    FIELDS(Component, offset, size)
};

// Which of them overlap a shape at this very moment. Fills the caller's buffer in order of age, as far as it goes, and
// returns the filled part:
//     Collider* found[30];
//     for (Collider* enemy : Overlap::Circle(Object().Position().XY(), 3, enemyLayer, found)) ...
// A layer that no collider has been on stands for layer "31".
namespace Overlap {
std::span<Collider*> Circle(Vec2 middle, float radius, Name layer, std::span<Collider*> buffer);
std::span<Collider*> Box(Vec2 middle, Vec2 size, Name layer, std::span<Collider*> buffer);
std::span<Collider*> Area(Vec2 corner, Vec2 oppositeCorner, Name layer, std::span<Collider*> buffer);
}

#pragma once
#include "engine/GameObject.h"
#include <span>
#include <vector>

class ContactForwarder;

// A shape that follows its object, in one of two roles. A *body* (a fighter) can be found and hit. An *area* (a shot, a
// blow) names the layers whose bodies it meets, and after each physics step the components around it hear of every body
// that it has begun to overlap: OnContact(own, other), the area's side first, in order of age.
//
// One that is switched off has its numbers still, so a template can keep the reach of a blow in one.
//
// Switching a collider off and on, or hiding and showing its object, begins all its contacts anew, however short it was
// off. A hook that switches its collider off hears nothing more in that pass.
//
// The components on the collider's own object are told, and those on the nearest object above with a ContactOwner. If the
// object has a ContactForwarder, that one alone is told.
class Collider : public Component {
public:
    Vec2 Offset() const { return offset; } // in the object's own space, also while the collider is off
    void SetOffset(Vec2 offset);
    const std::vector<Name>& Meets() const { return meets; } // layers; a collider that names none is a body
    void SetMeets(std::vector<Name> layers);
    bool isSwept = false; // an area that is tested along its way since the last physics step, so that it jumps over nobody

    Box Bounds();                 // the upright box around it in the world, now
    Vec2 ClosestPoint(Vec2 to);   // of the collider, to a point of the world; a point inside is its own closest
    Component* fighter = nullptr; // whom a hit on this collider hurts: set once by game code, so that nobody searches

    void OnEnabled() override;
    void OnDisabled() override;
    void OnDestroyed() override;
    void OnParentChanged() override { isAudienceKnown = false; }
    FIELDS(Component, offset, meets, isSwept)

    // Its shape in the world: a convex polygon, or one point, with a radius around it.
    struct Outline {
        Vec2 points[8];
        int count = 0;
        float radius = 0;
        Box bounds;
        bool isUpright = false; // `bounds` is the exact shape

        static Outline Of(Vec2 middle, float radius);
        static Outline Of(const Box& box);
        Outline Along(Vec2 way) const;
        void FindBounds();
        float SqrDistance(Vec2 from, Vec2* closest = nullptr) const; // without the radius; 0 inside
        bool Touches(const Outline& other) const;
    };

protected:
    virtual Outline FindOutline(const Affine& place) const = 0;
    void Reshaped();

    Vec2 offset;

private:
    friend class GameObject;
    friend class Contacts;
    void MarkMoved(); // and the others on the object
    const Outline& Current();
    bool IsIn(std::uint32_t showing) const { return start == showing && IsActive(); }
    void FindAudience();
    void Tell(ComponentKind::Hook hook, Collider& other);

    std::vector<Name> meets;
    Outline outline;
    class Contacts* contacts = nullptr; // while it is on
    Collider* next = nullptr;           // on the same object
    int place = 0;                      // among the bodies
    std::uint32_t start = 0;            // a new number each time it is switched on
    bool isMoved = false;               // `outline` has to be found anew
    bool hasWay = false;
    Vec2 lastPlace;                     // where the last physics step left a swept area
    bool isAudienceKnown = false;
    ContactForwarder* forwarder = nullptr;
    GameObject* owner = nullptr;
};

class BoxCollider : public Collider {
public:
    Vec2 Size() const { return size; }
    void SetSize(Vec2 size);
    FIELDS(Collider, size)

private:
    Outline FindOutline(const Affine& place) const override;
    Vec2 size{ 1, 1 };
};

class CircleCollider : public Collider {
public:
    float Radius() const { return radius; }
    void SetRadius(float radius);
    FIELDS(Collider, radius)

private:
    Outline FindOutline(const Affine& place) const override;
    float radius = 0.5f;
};

// On the object whose components answer for the colliders below it.
class ContactOwner : public Component {};

// Base of a component that hears the contacts of the colliders on its object in place of everybody else.
class ContactForwarder : public Component {};

// Which bodies of a layer overlap a shape at this very moment. Fills the caller's buffer in order of age, as far as it
// goes, and returns the filled part:
//     Collider* found[30];
//     for (Collider* enemy : Overlap::Circle(Object().Position().XY(), 3, enemyLayer, found)) ...
// A layer that no collider has been on stands for layer "31".
namespace Overlap {
std::span<Collider*> Circle(Vec2 middle, float radius, Name layer, std::span<Collider*> buffer);
std::span<Collider*> Box(Vec2 middle, Vec2 size, Name layer, std::span<Collider*> buffer);
std::span<Collider*> Area(Vec2 corner, Vec2 oppositeCorner, Name layer, std::span<Collider*> buffer);
}

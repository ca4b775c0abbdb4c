#pragma once
#include "engine/Graphic.h"
#include <vector>

// A ribbon behind whatever moves its object: the way of a blade or a shot. Switched off, it is gone; shown again or cleared,
// it begins anew where the object is then.
class Trail : public Graphic {
public:
    float seconds = 0.3f; // until a point of the way has faded
    float width = 0.3f;   // at the object, in world units; it ends in a point
    Color endColor{ 1, 1, 1, 0 };
    bool isGlow = false;

    void Clear() { points.clear(); }

    void Draw(Painter& painter, const Affine& place, Color tint) override;
    void OnLateFrame() override;
    void OnDisabled() override;
    FIELDS(Graphic, seconds, width, endColor, isGlow)
    OPERATIONS(Trail, Graphic, Clear)

private:
    struct Point {
        Vec2 at;
        float left; // in the world; seconds
    };
    std::vector<Point> points; // from the oldest to where the object was last
};

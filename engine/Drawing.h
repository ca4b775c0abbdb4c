#pragma once
#include "engine/Graphic.h"
#include <vector>

class Camera;
class Canvas;

// Who lies over whom in the world: the layers that its graphics name, from back to front. The game has one such table.
struct WorldLayers {
    WorldLayers(std::initializer_list<Name> names);
};

// The scene as it is drawn: first the world as the main camera sees it, then the canvases in their order, each from the
// root of its tree to the leaves. What is hidden isn't there.
namespace Drawing {
struct Item {
    Graphic* graphic;
    const Canvas* canvas; // null in the world
    Affine place;         // from the object's own space to the screen's pixels
    Box clip;             // in pixels; nothing of it is drawn or touched outside
    float alpha;          // of the groups above
    bool canBeTouched;
    float unit; // pixels
};
const std::vector<Item>& Items(); // from back to front, as things stand now; good until the next call

// The topmost graphic at a point of the screen that catches touches.
Graphic* Touched(Vec2 pixels);
// The topmost one with a reach that lies beside that point, over what was touched there.
Graphic* Beside(Vec2 pixels, const Graphic* touched);
void Draw(Painter& painter);

void AddToWorld(Graphic& graphic, bool isThere);
void AddCanvas(Canvas& canvas, bool isThere);
void AddCamera(Camera& camera, bool isThere);
}

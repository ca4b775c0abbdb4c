#pragma once
#include "engine/RectTransform.h"

// The window, or the picture that stands for it, in pixels.
namespace Screen {
Vec2 Size();
void SetSize(Vec2 pixels);
}

// The root of a screen's elements. It keeps a reference size of 1080 x 1920 units however large the window is: `match` 0
// keeps the width, 1 the height, and the other side grows or shrinks. The middle of the screen is the origin.
// A canvas below another one only has its own place in the drawing order: among all canvases, or with the outer one's order
// where it stands in the tree. Switched off, it is neither drawn nor touched, while its components run on.
class Canvas : public Component {
public:
    Vec2 referenceSize{ 1080, 1920 };
    float match = 0;
    int order = 0; // later ones are drawn over earlier ones and touched first

    Affine ToPixels() const; // from the canvas's units to the screen's pixels, whose y grows downwards
    Vec2 FromPixels(Vec2 pixels) const { return ToPixels().Inverse().Point(pixels); }
    void Fit(); // takes the screen's present size

    void OnCreated() override { Fit(); }
    void OnFrame() override { Fit(); }
    void OnEnabled() override;
    void OnDisabled() override;
    static constexpr DrawRole drawRole = DrawRole::Canvas;
    FIELDS(Component, referenceSize, match, order)

private:
    float PixelsPerUnit() const;
    const Canvas& Outermost() const;
};

// Looks at the world: orthographic, `halfHeight` world units above and below its object. The world is drawn as the one
// with the tag "MainCamera" sees it.
class Camera : public Component {
public:
    float halfHeight = 9.6f; // 1 unit is then 100 units of the canvas
    Affine ToPixels() const;
    Vec2 FromPixels(Vec2 pixels) const { return ToPixels().Inverse().Point(pixels); }

    void OnEnabled() override;
    void OnDisabled() override;
    FIELDS(Component, halfHeight)
};

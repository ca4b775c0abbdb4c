#include "engine/Canvas.h"
#include "engine/Context.h"

COMPONENT(Canvas)
COMPONENT(Camera)

namespace {
struct ScreenState {
    Vec2 size{ 1080, 1920 };
};

// Units with y upwards around the middle of the screen, to pixels with y downwards from its upper left.
Affine AroundMiddle(float pixelsPerUnit)
{
    const Vec2 screen = Screen::Size();
    return { pixelsPerUnit, 0, 0, -pixelsPerUnit, screen.x / 2, screen.y / 2 };
}
}

Vec2 Screen::Size() { return State<ScreenState>().size; }
void Screen::SetSize(Vec2 pixels) { State<ScreenState>().size = pixels; }

float Canvas::PixelsPerUnit() const
{
    const Vec2 share{ Screen::Size().x / referenceSize.x, Screen::Size().y / referenceSize.y };
    return std::pow(share.x, 1 - match) * std::pow(share.y, match);
}

const Canvas& Canvas::Outermost() const
{
    const Canvas* outer = this;
    for (const GameObject* at = Object().Parent(); at; at = at->Parent())
        if (const Canvas* above = at->Get<Canvas>())
            outer = above;
    return *outer;
}

Affine Canvas::ToPixels() const { return AroundMiddle(Outermost().PixelsPerUnit()); }

void Canvas::Fit()
{
    const Vec2 units = Screen::Size() / PixelsPerUnit();
    if (RectTransform* rect = Object().Rect(); rect && rect->SizeDelta() != units && &Outermost() == this)
        rect->SetSizeDelta(units);
}

Affine Camera::ToPixels() const
{
    const Vec3 place = Object().Position();
    return AroundMiddle(Screen::Size().y / (2 * halfHeight)) * Affine::Move({ -place.x, -place.y });
}

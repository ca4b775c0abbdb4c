#include "engine/RectTransform.h"
#include "engine/Layout.h"

COMPONENT(RectTransform)

static Box ParentBox(const GameObject& object)
{
    const GameObject* parent = object.Parent();
    return parent && parent->Rect() ? parent->Rect()->Local() : Box{};
}

void RectTransform::Changed() { Object().MarkMoved(); }

void RectTransform::SizeChanged()
{
    Changed();
    if (Object().IsActive())
        Layout::Resized(Object());
}

void RectTransform::SetAnchors(Vec2 min, Vec2 max)
{
    if (anchorMin != min || anchorMax != max)
        anchorMin = min, anchorMax = max, SizeChanged();
}

void RectTransform::SetPivot(Vec2 next) { pivot = next, Changed(); }
void RectTransform::SetAnchoredPosition(Vec2 position) { anchoredPosition = position, Changed(); }

void RectTransform::SetSizeDelta(Vec2 size)
{
    if (sizeDelta != size)
        sizeDelta = size, SizeChanged();
}

void RectTransform::SetSize(Vec2 size) { SetSizeDelta(size - ParentBox(Object()).Size() * (anchorMax - anchorMin)); }

Vec2 RectTransform::Size() const { return anchorMin == anchorMax ? sizeDelta : ParentBox(Object()).Size() * (anchorMax - anchorMin) + sizeDelta; }

Box RectTransform::Local() const
{
    const Vec2 size = Size();
    return { -pivot.x * size.x, -pivot.y * size.y, size.x, size.y };
}

Vec2 RectTransform::PlaceInParent() const
{
    const Box outer = ParentBox(Object());
    return outer.Min() + outer.Size() * (anchorMin + (anchorMax - anchorMin) * pivot) + anchoredPosition;
}

RectTransform::Corners RectTransform::WorldCorners() const
{
    const Box box = Local();
    const Affine& world = Object().World();
    return { world.Point(box.Min()), world.Point({ box.x, box.Max().y }), world.Point(box.Max()), world.Point({ box.Max().x, box.y }) };
}

Box RectTransform::World() const
{
    const Corners c = WorldCorners();
    const auto [left, right] = std::minmax({ c.lowerLeft.x, c.upperLeft.x, c.upperRight.x, c.lowerRight.x });
    const auto [low, high] = std::minmax({ c.lowerLeft.y, c.upperLeft.y, c.upperRight.y, c.lowerRight.y });
    return { left, low, right - left, high - low };
}

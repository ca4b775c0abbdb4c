#include "engine/ZoomView.h"

COMPONENT(ZoomView)

void ZoomView::ZoomAt(Vec2 place, float factor)
{
    const Vec2 seen = viewport->Size(), whole = content->Size();
    const float least = std::max({ leastZoom, seen.x / whole.x, seen.y / whole.y });
    const float zoom = std::clamp(Zoom() * factor, least, std::max(least, mostZoom));
    const GameObject& surface = content->Object();
    const Vec2 held = surface.ToLocal(place);
    content->Object().SetLocalScale({ zoom, zoom, 1 });
    Move(surface.Parent()->ToLocal(place) - surface.Parent()->ToLocal(surface.ToWorld(held)));
    MoveInside();
}

void ZoomView::ShowPlace(const GameObject& element)
{
    StopMovement();
    const GameObject& space = *content->Object().Parent();
    Move(space.ToLocal(viewport->World().Middle()) - space.ToLocal(element.World().Point({})));
    MoveInside();
}

void ZoomView::OnLateFrame()
{
    if (const Vec2 size = viewport->Size(); std::exchange(filled, size) != size)
        ZoomAt(viewport->World().Middle(), 1);
}

void ZoomView::OnDrag(const Pointer& pointer)
{
    const auto other = Input::HeldBeside(pointer.finger);
    if (!other)
        return ScrollView::OnDrag(pointer);
    // The surface stays under both fingers.
    StopMovement();
    const float before = (pointer.position - pointer.moved - other->position).Length();
    ZoomAt(other->position, (pointer.position - other->position).Length() / std::max(before, 1.0f));
}

bool ZoomView::TakesWheel(const Pointer& pointer, float steps)
{
    StopMovement();
    ZoomAt(pointer.position, std::pow(1.15f, steps));
    return true;
}

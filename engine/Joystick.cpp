#include "engine/Joystick.h"

COMPONENT(Joystick)

Vec2 Joystick::Direction() const
{
    if (held != Vec2{} || !IsActive() || Input::Focused())
        return held;
    return Input::Arrows().Normalized();
}

void Joystick::OnPointerDown(const Pointer& pointer)
{
    if (base) {
        middle = pointer.In(Object()) - Object().Rect()->Local().Middle();
        base->SetAnchoredPosition(middle);
        base->Object().SetActive(true);
    }
    Point(pointer);
}

void Joystick::Point(const Pointer& pointer)
{
    Vec2 way = (pointer.In(Object()) - Object().Rect()->Local().Middle() - middle) / radius;
    if (way.Length() > 1)
        way = way.Normalized();
    constexpr float deadZone = 0.1f; // shares of the radius that count as the middle
    held = way.Length() < deadZone ? Vec2{} : way;
    if (knob)
        knob->SetAnchoredPosition(way * radius);
}

void Joystick::Release()
{
    held = {};
    if (knob)
        knob->SetAnchoredPosition({});
    if (base)
        base->Object().SetActive(false);
}

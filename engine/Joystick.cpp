#include "engine/Joystick.h"

COMPONENT(Joystick)

Vec2 Joystick::Direction() const
{
    if (held != Vec2{} || !IsActive() || Input::Focused())
        return held;
    return Input::Arrows().Normalized();
}

void Joystick::Point(const Pointer& pointer)
{
    Vec2 way = (pointer.In(Object()) - Object().Rect()->Local().Middle()) / radius;
    if (way.Length() > 1)
        way = way.Normalized();
    held = way.Length() < deadZone ? Vec2{} : way;
    if (knob)
        knob->SetAnchoredPosition(way * radius);
}

void Joystick::Release()
{
    held = {};
    if (knob)
        knob->SetAnchoredPosition({});
}

#pragma once
#include "engine/Input.h"
#include "engine/RectTransform.h"

// Gives a direction from where the finger is, and from the arrow keys.
class Joystick : public PointerHandler {
public:
    Vec2 Direction() const; // of length 0 to 1, exactly 0 when released

    void OnPointerDown(const Pointer& pointer) override { Point(pointer); }
    void OnPointerUp(const Pointer&) override { Release(); }
    bool TakesDrag(const Pointer&) override { return true; }
    void OnDrag(const Pointer& pointer) override { Point(pointer); }
    void OnDragEnd(const Pointer&) override { Release(); }
    void OnDisabled() override { Release(); }

    Ref<RectTransform> knob;
    float radius = 100;   // how far the finger moves it
    float deadZone = 0.1f; // shares of the radius that count as the middle
    FIELDS(PointerHandler, knob, radius, deadZone)

private:
    void Point(const Pointer& pointer);
    void Release();
    Vec2 held;
};

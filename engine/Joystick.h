#pragma once
#include "engine/Input.h"
#include "engine/RectTransform.h"

// Gives a direction from where the finger is, and from the arrow keys. With a `base` the stick isn't seen until the finger comes
// down somewhere on the element; there it is then.
class Joystick : public PointerHandler {
public:
    Vec2 Direction() const; // of length 0 to 1, exactly 0 when released

    void OnPointerDown(const Pointer& pointer) override;
    void OnPointerUp(const Pointer&) override { Release(); }
    bool TakesDrag(const Pointer&) override { return true; }
    void OnDrag(const Pointer& pointer) override { Point(pointer); }
    void OnDragEnd(const Pointer&) override { Release(); }
    void OnDisabled() override { Release(); }

    Ref<RectTransform> knob, base;
    float radius = 100; // how far the finger moves it
    FIELDS(PointerHandler, knob, base, radius)

private:
    void Point(const Pointer& pointer);
    void Release();
    Vec2 held;
    Vec2 middle; // of the stick, from the element's own
};

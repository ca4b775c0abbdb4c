#pragma once
#include "engine/Input.h"
#include "engine/RectTransform.h"

// Shows a value of a range as the length of its fill.
class Slider : public Component {
public:
    float Value() const { return value; }
    void SetValue(float next);                                                         // kept within the range
    void SetShare(float share) { SetValue(minValue + (maxValue - minValue) * share); } // from 0 to 1

    void OnCreated() override { Show(); }
    Ref<RectTransform> fill; // grows from the left of the element around it
    FIELDS(Component, fill, value, minValue, maxValue)

private:
    void Show();
    float value = 0, minValue = 0, maxValue = 1;
};

// A finger sets the slider below it: the value goes to where it is touched, and follows.
class SliderTouch : public PointerHandler {
public:
    Event<float> onChange;
    void OnPointerDown(const Pointer& pointer) override { Follow(pointer); }
    bool TakesDrag(const Pointer& pointer) override; // a list around it still scrolls
    void OnDrag(const Pointer& pointer) override { Follow(pointer); }
    FIELDS(PointerHandler, slider, onChange)

private:
    void Follow(const Pointer& pointer);
    Needed<Slider> slider;
};

// A plain button.
class PushButton : public PointerHandler {
public:
    Event<> onClick;
    void OnPointerClick(const Pointer&) override { onClick(); }
    FIELDS(PointerHandler, onClick)
};

// A touch turns it over. Its handlers run on a real change only, so they may set the box themselves.
class CheckBox : public PointerHandler {
public:
    Event<bool> onChange;
    bool IsChecked() const { return isChecked; }
    void SetChecked(bool checked);

    void OnCreated() override { Show(); }
    void OnPointerClick(const Pointer&) override { SetChecked(!isChecked); }
    Ref<GameObject> mark; // shown while it is checked
    FIELDS(PointerHandler, mark, isChecked, onChange)

private:
    void Show()
    {
        if (mark)
            mark->SetActive(isChecked);
    }
    bool isChecked = false;
};

#include "engine/Widgets.h"
#include <algorithm>

COMPONENT(Slider)
COMPONENT(SliderTouch)
COMPONENT(PushButton)
COMPONENT(CheckBox)

void Slider::SetValue(float next)
{
    next = std::clamp(next, minValue, std::max(minValue, maxValue));
    if (next == value)
        return;
    value = next;
    Show();
}

void Slider::Show()
{
    if (fill)
        fill->SetAnchors({ 0, 0 }, { maxValue > minValue ? (value - minValue) / (maxValue - minValue) : 0, 1 });
}

bool SliderTouch::TakesDrag(const Pointer& pointer)
{
    const Vec2 way = pointer.position - pointer.start;
    return std::abs(way.x) > std::abs(way.y);
}

void SliderTouch::Follow(const Pointer& pointer)
{
    const Box area = slider->Object().Rect()->Local();
    slider->SetShare((pointer.In(slider->Object()).x - area.x) / area.width);
    onChange(slider->Value());
}

void CheckBox::SetChecked(bool checked)
{
    if (checked == isChecked)
        return;
    isChecked = checked;
    Show();
    onChange(checked);
}

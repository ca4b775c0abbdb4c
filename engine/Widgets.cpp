#include "engine/Widgets.h"
#include <algorithm>

COMPONENT(Slider)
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

void Slider::SetRange(float min, float max)
{
    minValue = min, maxValue = max;
    value = std::clamp(value, min, std::max(min, max));
    Show();
}

void Slider::Show()
{
    if (fill)
        fill->SetAnchors({ 0, 0 }, { maxValue > minValue ? (value - minValue) / (maxValue - minValue) : 0, 1 });
}

void CheckBox::SetChecked(bool checked)
{
    if (checked == isChecked)
        return;
    isChecked = checked;
    Show();
    onChange(checked);
}

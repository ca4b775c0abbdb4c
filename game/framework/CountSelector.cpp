#include "framework/CountSelector.h"
#include "engine/Format.h"
#include <cmath>

COMPONENT(CountSelector)

void CountSelector::SetInfo(double initValue, double step, double most, bool negative, bool zero, Handler<double> onChange)
{
    onClickChangeValue = std::move(onChange);
    enableNegative = negative;
    enableZero = zero;
    marginValue = step;
    maxValue = most;
    if (initValue != value)
        SetValue(initValue);
}

void CountSelector::SetValue(double next)
{
    const double before = value;
    SetValueWithoutNotify(next);
    if (value != before && onClickChangeValue)
        onClickChangeValue(value);
}

void CountSelector::SetValueWithoutNotify(double next)
{
    if (!std::isfinite(next))
        return;
    if (maxValue != unlimited)
        next = std::min(next, maxValue);
    if (marginValue > 0)
        next -= std::fmod(next, marginValue);
    if (next < 0 && !enableNegative)
        next = 0;
    if (next != 0 || enableZero)
        value = next + 0.0; // no minus before a zero
    if (countInputField)
        countInputField->SetText(FormatNumber(value, "F0"));
}

void CountSelector::OnEndEdit()
{
    double typed = 0;
    const bool isAmount = countInputField && ReadNumber(countInputField->Text(), typed) && std::isfinite(typed);
    SetValue(isAmount ? typed : value);
}

#include "framework/CountSelector.h"
#include "engine/Format.h"
#include "framework/UIButton.h"
#include <cmath>
#include <utility>

COMPONENT(CountSelector)

double CountSelector::MostOf(double affordable) const { return affordable == unlimited || enableZero ? affordable : std::max(affordable, marginValue); }

void CountSelector::SetInfo(double initValue, double step, double most, Handler<double> onChange)
{
    onClickChangeValue = std::move(onChange);
    marginValue = step;
    maxValue = MostOf(most);
    if (initValue != value)
        SetValue(initValue);
    ShowWhatIsPossible();
}

void CountSelector::SetMost(double most)
{
    if (MostOf(most) == std::exchange(maxValue, MostOf(most)))
        return; // he may be typing
    SetValue(value);
}

void CountSelector::SetValue(double next)
{
    const double before = value;
    SetValueWithoutNotify(next);
    if (value != before && onClickChangeValue)
        onClickChangeValue(value);
}

double CountSelector::Allowed(double next) const
{
    if (!std::isfinite(next))
        return value;
    if (maxValue != unlimited)
        next = std::min(next, maxValue);
    if (marginValue > 0)
        next -= std::fmod(next, marginValue);
    if (next < 0 && !enableNegative)
        next = 0;
    return next != 0 || enableZero ? next + 0.0 : value; // no minus before a zero
}

void CountSelector::SetValueWithoutNotify(double next)
{
    value = Allowed(next);
    countInputField->SetText(FormatNumber(value, "F0"));
    ShowWhatIsPossible();
}

void CountSelector::ShowWhatIsPossible()
{
    for (const auto& [button, next] : { std::pair(&least, 1.0), { &less, value - marginValue }, { &more, value + marginValue }, { &most, maxValue } })
        (*button)->SetEnable(Allowed(next) != value);
}

void CountSelector::OnEndEdit()
{
    double typed = 0; // in an emptied field, too: the former amount he has just taken away
    const bool isAmount = countInputField->Text().empty() || (ReadNumber(countInputField->Text(), typed) && std::isfinite(typed));
    SetValue(!isAmount ? value : typed != 0 || enableZero ? typed : marginValue);
}

#pragma once
#include "engine/NumberField.h"

class UIButton;

// Picks an amount: a number that can be typed, with buttons for less, more, the least and the most.
class CountSelector : public Component {
public:
    double Value() const { return value; }
    void SetInfo(double initValue, double marginValue, double maxValue, Handler<double> onClickChangeValue = {});
    void SetValue(double next); // tells of a change
    void SetValueWithoutNotify(double next);
    void SetMost(double most); // he can pay for other amounts now

    void OnClickNegative() { SetValue(value - marginValue); }
    void OnClickPositive() { SetValue(value + marginValue); }
    void OnClickMaxNegative() { SetValue(1); }
    void OnClickMaxPositive() { SetValue(maxValue); }
    void OnEndEdit();

    void OnCreated() override { ShowWhatIsPossible(); }
    FIELDS(Component, countInputField, least, less, more, most, marginValue, value, enableNegative, enableZero, maxValue)
    OPERATIONS(CountSelector, Component, OnClickNegative, OnClickPositive, OnClickMaxNegative, OnClickMaxPositive, OnEndEdit)

private:
    static constexpr double unlimited = -1;
    double MostOf(double affordable) const; // at least one: who can't pay for it is told so
    double Allowed(double next) const;      // what would stand there
    void ShowWhatIsPossible();
    Needed<NumberField> countInputField;
    Needed<UIButton> least, less, more, most; // dull at the ends
    double marginValue = 0;                   // the step; amounts are multiples of it
    double value = 0;
    bool enableNegative = false, enableZero = false; // as its template says
    double maxValue = 0;
    Handler<double> onClickChangeValue;
};

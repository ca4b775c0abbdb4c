#pragma once
#include "engine/NumberField.h"

// Picks an amount: a number that can be typed, with buttons for less, more, the least and the most.
class CountSelector : public Component {
public:
    double Value() const { return value; }
    void SetInfo(double initValue, double marginValue, double maxValue, bool enableNegative, bool enableZero, Handler<double> onClickChangeValue);
    void SetValue(double next); // tells of a change
    void SetValueWithoutNotify(double next);

    void OnClickNegative() { SetValue(value - marginValue); }
    void OnClickPositive() { SetValue(value + marginValue); }
    void OnClickMaxNegative() { SetValue(1); }
    void OnClickMaxPositive() { SetValue(maxValue); }
    void OnEndEdit();

    FIELDS(Component, countInputField, marginValue, value, enableNegative, enableZero, maxValue)
    OPERATIONS(CountSelector, Component, OnClickNegative, OnClickPositive, OnClickMaxNegative, OnClickMaxPositive, OnEndEdit)

private:
    static constexpr double unlimited = -1;
    Ref<NumberField> countInputField;
    double marginValue = 0; // the step; amounts are multiples of it
    double value = 0;
    bool enableNegative = false, enableZero = false;
    double maxValue = 0;
    Handler<double> onClickChangeValue;
};

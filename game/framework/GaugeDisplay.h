#pragma once
#include "engine/Image.h"
#include "engine/Label.h"
#include "engine/Widgets.h"
class GaugeDisplay : public Component {
public:
    void SetInfo(double currentAmount, double maxAmount, int digits);
    FIELDS(Component, currentSlashMaxText, gaugeSlider, isGameNumber)
private:
    Ref<Label> currentSlashMaxText;
    Ref<Slider> gaugeSlider;
    bool isGameNumber = false;
};

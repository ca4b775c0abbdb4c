#include "framework/GaugeDisplay.h"
#include "engine/Format.h"
#include "framework/NumberUtils.h"
COMPONENT(GaugeDisplay)
void GaugeDisplay::SetInfo(double currentAmount, double maxAmount, int digits)
{
    const auto text = [&](double amount) { return isGameNumber ? NumberUtils::ComputeNumberString(amount, 2) : FormatNumber(amount, "F" + std::to_string(digits)); };
    if (currentSlashMaxText)
        currentSlashMaxText->SetText(text(currentAmount) + "/" + text(maxAmount));
    if (gaugeSlider)
        gaugeSlider->SetValue(maxAmount == 0 ? 1 : static_cast<float>(std::min(1.0, currentAmount / maxAmount)));
}

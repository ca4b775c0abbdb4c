#include "framework/GaugeDisplay.h"
#include "engine/Format.h"
#include "framework/LocalUtils.h"
#include "framework/NumberUtils.h"

COMPONENT(GaugeDisplay)

void GaugeDisplay::OnCreated()
{
    if (!prelocalText.empty())
        prefix = LocalUtils::GetLocalText(prelocalText) + ' ';
}

std::string GaugeDisplay::AmountText(double amount, int digits) const
{
    if (writer)
        return writer(amount);
    return isGameNumber ? NumberUtils::ComputeNumberString(amount, 2) : FormatNumber(amount, "N" + std::to_string(digits));
}

void GaugeDisplay::SetInfo(double currentAmount, double maxAmount, int digits)
{
    const auto show = [](const Ref<Label>& label, const std::string& text) {
        if (label)
            label->SetText(text);
    };
    const std::string current = (hasBracket ? "(" : "") + AmountText(currentAmount, digits), max = AmountText(maxAmount, digits) + (hasBracket ? ")" : "");
    const std::string percent = maxAmount == 0 ? "100%" : "( " + FormatNumber(currentAmount / maxAmount * 100, "F0") + "% )";
    show(currentAmountText, current);
    show(maxAmountText, max);
    const std::string end = maxAmount == 0 ? LocalUtils::GetLocalText("ui_max") : ""; // after the last step
    show(currentSlashMaxText, !end.empty() ? end : prefix + current + "/" + max + postfix);
    show(currentPercentText, !end.empty() ? end : current + " " + percent);
    show(onlyPercentText, prefix + percent);

    float ratio = maxAmount == 0 ? 1 : std::min(static_cast<float>(currentAmount / maxAmount), 1.0f);
    if (isInverseGauge)
        ratio = 1 - ratio;
    const float fill = maxAmount == 0 ? 1 : ratio;
    if (gaugeImage)
        gaugeImage->fillAmount = fill;
    if (gaugeSlider)
        gaugeSlider->SetValue(fill);
    if (gaugeFillImage)
        if (const PictureRef& sprite = ratio < 1 ? gaugeFillSpriteIncomplete : gaugeFillSpriteComplete)
            gaugeFillImage->picture = sprite;
    if (const Color& color = ratio < 1 ? incompleteColor : completeColor; color.a > 0)
        ShowColor(color);
    if (!gaugeHandle)
        return;
    Vec2 place = gaugeHandle->AnchoredPosition();
    if (isVertical && height > 0)
        place.y = ratio * height;
    if (isHorizontal && width > 0)
        place.x = ratio * width;
    gaugeHandle->SetAnchoredPosition(place);
}

Image* GaugeDisplay::SliderFill() const { return gaugeSlider && gaugeSlider->fill ? gaugeSlider->fill->Get<Image>() : nullptr; }

void GaugeDisplay::ShowColor(Color color)
{
    for (Image* image : { gaugeImage.Get(), gaugeFillImage.Get(), SliderFill() })
        if (image)
            image->color = color;
}

void GaugeDisplay::SetFillColor(Color color)
{
    const auto colorOf = [](const Image* image) { return image ? image->color : Color(); };
    if (!ownColors)
        ownColors = { colorOf(gaugeImage.Get()), colorOf(gaugeFillImage.Get()), colorOf(SliderFill()) };
    ShowColor(color);
}

void GaugeDisplay::ResetFillColor()
{
    if (!ownColors)
        return;
    const std::pair<Image*, Color> images[] = { { gaugeImage.Get(), ownColors->gauge }, { gaugeFillImage.Get(), ownColors->fill },
        { SliderFill(), ownColors->slider } };
    for (const auto& [image, color] : images)
        if (image)
            image->color = color;
}

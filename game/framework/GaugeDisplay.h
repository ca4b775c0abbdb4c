#pragma once
#include "engine/Image.h"
#include "engine/Label.h"
#include "engine/Widgets.h"
#include <functional>
#include <optional>

// How far something has come: a gauge and up to five texts of it, each shown where the template has it.
class GaugeDisplay : public Component {
public:
    void SetInfo(double currentAmount, double maxAmount, int digits = 0); // a maximum of 0 is reached
    using Writer = std::function<std::string(double amount)>;
    void SetWriter(Writer next) { writer = std::move(next); } // of the amounts that are set next; empty: as the template says
    void SetFillColor(Color color);
    void ResetFillColor(); // as it was before the first SetFillColor

    void OnCreated() override;
    FIELDS(Component, currentAmountText, maxAmountText, currentSlashMaxText, currentPercentText, onlyPercentText, gaugeImage, gaugeSlider, gaugeFillImage,
        gaugeFillSpriteIncomplete, gaugeFillSpriteComplete, gaugeHandle, isVertical, isHorizontal, height, width, hasBracket, isGameNumber, prelocalText,
        prefix, postfix, isInverseGauge, incompleteColor, completeColor)

private:
    std::string AmountText(double amount, int digits) const;
    void ShowColor(Color color);
    Image* SliderFill() const;

    Ref<Label> currentAmountText, maxAmountText, currentSlashMaxText, currentPercentText, onlyPercentText;
    Ref<Image> gaugeImage;
    Ref<Slider> gaugeSlider;
    Ref<Image> gaugeFillImage; // its picture tells whether the maximum is reached
    PictureRef gaugeFillSpriteIncomplete, gaugeFillSpriteComplete;
    Color incompleteColor{ 0, 0, 0, 0 }, completeColor{ 0, 0, 0, 0 }; // of the gauge; without alpha it keeps its own
    Ref<RectTransform> gaugeHandle;                                   // moves along the gauge, so far:
    bool isVertical = false, isHorizontal = false;
    float height = 0, width = 0;
    bool hasBracket = false;
    bool isGameNumber = false; // amounts in the short form
    std::string prelocalText;  // text id of the prefix
    std::string prefix, postfix;
    bool isInverseGauge = false; // runs empty

    Writer writer;
    struct FillColors {
        Color gauge, fill, slider;
    };
    std::optional<FillColors> ownColors;
};

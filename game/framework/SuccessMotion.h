#pragma once
#include "engine/Label.h"
#include "engine/Tween.h"

// How everything shows that it has grown, was won or made: it jumps, a halo lights up around it, a spark flies off its edge, and what
// was gained rises from it. It belongs to the building block Success, which stands inside the thing's picture.
class SuccessMotion : public Component {
public:
    void Play(const std::string& gain = ""); // a finished text: "+10"

    void OnDisabled() override;
    FIELDS(Component, halo, spark, gainText, glowColor)

private:
    Needed<Graphic> halo, spark;
    Needed<Label> gainText;
    Color glowColor{ 1, 0.87f, 0.55f }; // from Epic on that of the rarity
    Tween shine, rise;
};

#pragma once
#include "engine/Label.h"
#include "engine/Tween.h"

// How everything shows that it has grown, was won or made: it jumps, a halo lights up around it, a spark flies off its edge, and what
// was gained rises from it. It belongs to the building block Success, which stands inside the thing's picture.
class SuccessMotion : public Component {
public:
    static constexpr Color usualLight{ 1, 0.87f, 0.55f };
    void Play(const std::string& gain = "", Color light = usualLight); // a finished text: "+10"

    void OnDisabled() override;
    FIELDS(Component, halo, spark, gainText)

private:
    Needed<Graphic> halo, spark;
    Needed<Label> gainText;
    Tween shine, rise;
};

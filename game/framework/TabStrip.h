#pragma once
#include "engine/ScrollView.h"

// Tabs of which not all fit side by side: arrows in the margins tell that there are more, with a dot if there is something to do there, and the
// selected one comes into view.
class TabStrip : public Component {
public:
    void Reveal(const GameObject& tab);

    void OnFrame() override;
    FIELDS(Component, strip, moreLeft, moreRight, dotLeft, dotRight)

private:
    Needed<ScrollView> strip;
    Needed<GameObject> moreLeft, moreRight, dotLeft, dotRight;
};

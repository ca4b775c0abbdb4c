#pragma once
#include "engine/ScrollView.h"

// Tabs of which not all fit side by side: arrows in the margins tell that there are more, with a dot if there is something to do there, and lead
// on to them. The selected one comes into view.
class TabStrip : public Component {
public:
    void Reveal(const GameObject& tab);
    GameObject* FindWayTo(const GameObject& tab) const; // the arrow at that end; null: it is in view
    void ShowPrevious() { Turn(-1); }
    void ShowNext() { Turn(1); }

    void OnFrame() override;
    FIELDS(Component, strip, moreLeft, moreRight, dotLeft, dotRight)
    OPERATIONS(TabStrip, Component, ShowPrevious, ShowNext)

private:
    void Turn(float views);

    Needed<ScrollView> strip;
    Needed<GameObject> moreLeft, moreRight, dotLeft, dotRight;
};

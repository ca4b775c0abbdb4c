#pragma once
#include "engine/GameObject.h"
#include "summons/Summon.h"

class Label;
class PriceDisplay;
class UIButton;

// One of a summon's buttons: how many come, and for how much. It summons and shows what came. The main one shines while tickets pay.
class SummonButton : public Component {
public:
    void SetInfo(AnySummon next, int nextCount);
    void OnClick();

    void OnEnabled() override;
    FIELDS(Component, countText, price, redDot, isMain)
    OPERATIONS(SummonButton, Component, OnClick)

private:
    void Refresh();
    Needed<Label> countText;
    Needed<PriceDisplay> price;
    Needed<GameObject> redDot; // there are tickets for it
    bool isMain = false;
    AnySummon summon;
    int count = 0;
};

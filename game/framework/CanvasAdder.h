#pragma once
#include "engine/GameObject.h"

class CommonPopup;

// Gives its element a place of its own in the drawing order: over everything else of its popup, wherever it stands there.
class CanvasAdder : public Component {
public:
    void RefreshCanvas(); // after a change of the order

    void OnSetUp() override { RefreshCanvas(); }
    FIELDS(Component, sortingOrder, parentPopup)

private:
    int sortingOrder = 401;
    Ref<CommonPopup> parentPopup;
};

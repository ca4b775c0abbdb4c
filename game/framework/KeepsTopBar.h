#pragma once
#include "engine/FeatureCalls.h"
#include "engine/GameObject.h"
#include "engine/Task.h"

class CommonPopup;

inline FeatureCall<bool()> hasFightTopBar{ "hasFightTopBar" }; // a dungeon has none: there it shows over pages only

// On a page: the player's name and money stay above it, and below what opens later. They are the popup with the tag "topBar".
class KeepsTopBar : public Component {
public:
    void OnEnabled() override;
    void OnDisabled() override;
    FIELDS(Component)

private:
    void Lift();
    LifeTask LiftSoon();
    void OnPopupShow(CommonPopup& popup);
};

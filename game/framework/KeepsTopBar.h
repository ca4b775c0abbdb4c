#pragma once
#include "engine/GameObject.h"
#include "engine/Task.h"

class CommonPopup;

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

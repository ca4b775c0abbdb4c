#pragma once
#include "engine/Image.h"

// The frame of a list's entry, which marks the chosen one, and the one whose button is held.
class ChosenFrame : public Component {
public:
    void SetChosen(bool chosen) { isChosen = chosen, Show(); }
    void SetHeld(bool held) { isHeld = held, Show(); }

    void OnCreated() override;
    FIELDS(Component, chosenPicture)
    OPERATIONS(ChosenFrame, Component, SetChosen)

private:
    void Show();
    PictureRef usualPicture, chosenPicture;
    bool isChosen = false, isHeld = false;
};

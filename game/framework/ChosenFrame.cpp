#include "framework/ChosenFrame.h"

COMPONENT(ChosenFrame)

void ChosenFrame::OnCreated()
{
    if (const auto* image = Get<Image>())
        usualPicture = image->picture;
}

void ChosenFrame::Show()
{
    if (auto* image = Get<Image>())
        image->picture = isChosen || isHeld ? chosenPicture : usualPicture;
}

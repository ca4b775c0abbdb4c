#include "framework/TipButton.h"
#include "engine/Drawing.h"
#include "engine/Graphic.h"
#include "framework/UIButton.h"

COMPONENT(TipButton)

void TipButton::OnCreated() { Get<UIButton>()->onClick.Add({ this, &TipButton::OnClickTooltipBtn }); }

void TipButton::OnFrame()
{
    if (!tip->IsActiveSelf() || !Input::IsPointerDown())
        return;
    const Graphic* touched = Drawing::Touched(Input::PointerPixels());
    if (!touched || !touched->Object().IsBelow(Object())) // the button's own click does it otherwise
        tip->SetActive(false);
}

#include "framework/TipButton.h"
#include "framework/UIButton.h"

COMPONENT(TipButton)

void TipButton::OnCreated() { Get<UIButton>()->onClick.Add({ this, &TipButton::OnClickTooltipBtn }); }

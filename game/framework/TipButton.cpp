#include "framework/TipButton.h"
#include "framework/UIButton.h"

COMPONENT(TipButton)

void TipButton::OnCreated() { Get<UIButton>()->onClick.Add({ this, &TipButton::OnClickTooltipBtn }); }

void TipButton::OnClickTooltipBtn()
{
    const bool isShown = tip->IsActive();
    OnClickTooltipCloseBtn();
    tip->SetActive(!isShown);
    if (!isShown)
        HideLater(tooltipCts.Token());
}
void TipButton::OnClickTooltipCloseBtn()
{
    tooltipCts.Renew();
    tip->SetActive(false);
}
LifeTask TipButton::HideLater(CancelToken touched)
{
    if (co_await GameTime::Delay(5, touched) != Wait::Cancelled)
        OnClickTooltipCloseBtn();
}

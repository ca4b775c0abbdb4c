#include "framework/ClaimDisplay.h"
#include "framework/UIButton.h"
#include "framework/UIUtils.h"

COMPONENT(ClaimDisplay)

void ClaimDisplay::OnSetUp()
{
    if (!ground)
        ground = Get<Graphic>();
}

void ClaimDisplay::SetState(ClaimState next)
{
    constexpr float paleAlpha = 0.45f;
    state = next;
    const auto show = [&](const std::vector<Ref<GameObject>>& elements, ClaimState when) {
        for (const Ref<GameObject>& each : elements)
            each->SetActive(state == when);
    };
    show(underWay, ClaimState::UnderWay);
    show(claimable, ClaimState::Claimable);
    show(claimed, ClaimState::Claimed);
    if (contents)
        contents->alpha = state == ClaimState::Claimed ? paleAlpha : 1;
    if (!ground)
        return;
    ground->color = state == ClaimState::Claimable ? claimableColor : state == ClaimState::Claimed && claimedColor.a > 0 ? claimedColor : usualColor;
    if (auto* button = ground->Get<UIButton>(); button && button->GetImage() == ground.Get())
        button->SetColor(ground->color); // else a touch would bring back the button's own
}

void ClaimDisplay::ShowClaimed()
{
    SetState(ClaimState::Claimed);
    for (const Ref<GameObject>& each : claimed)
        UIUtils::Stamp(*each);
}

#include "framework/TabStrip.h"
#include "framework/ScrollRectUtils.h"
#include <algorithm>

COMPONENT(TabStrip)

void TabStrip::OnFrame()
{
    const float place = strip->NormalizedPosition().x, hidden = strip->content->Size().x - strip->viewport->Size().x;
    moreLeft->SetActive(hidden > 1 && place > 0.01f);
    moreRight->SetActive(hidden > 1 && place < 0.99f);

    const Box view = strip->viewport->World();
    const auto isLit = [&](auto isBeyond) {
        return std::ranges::any_of(strip->content->Object().Children(), [&](const GameObject* tab) {
            const GameObject* dot = isBeyond(tab->Rect()->World().Max().x) ? tab->FindChild("redDot") : nullptr; // it sits in the right corner
            return dot && dot->IsActive();
        });
    };
    dotLeft->SetActive(isLit([&](float corner) { return corner < view.x; }));
    dotRight->SetActive(isLit([&](float corner) { return corner > view.Max().x; }));
}

void TabStrip::Reveal(const GameObject& tab)
{
    const Box own = tab.Rect()->World(), view = strip->viewport->World();
    if (own.x < view.x || own.Max().x > view.Max().x)
        ScrollRectUtils::ScrollToCenter_Horizontal(*strip, *tab.Rect());
}

GameObject* TabStrip::FindWayTo(const GameObject& tab) const
{
    const float middle = tab.Rect()->World().Middle().x;
    const Box view = strip->viewport->World();
    return middle < view.x ? &*moreLeft : middle > view.Max().x ? &*moreRight : nullptr;
}

void TabStrip::Turn(float views)
{
    constexpr float share = 0.75f; // so that a tab that was cut off at the edge is whole then
    const float hidden = strip->content->Size().x - strip->viewport->Size().x;
    strip->StopMovement();
    strip->SetNormalizedPosition({ std::clamp(strip->NormalizedPosition().x + views * share * strip->viewport->Size().x / hidden, 0.0f, 1.0f), 0 });
}

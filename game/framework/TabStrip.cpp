#include "framework/TabStrip.h"
#include "framework/ScrollRectUtils.h"

COMPONENT(TabStrip)

void TabStrip::OnFrame()
{
    const float place = strip->NormalizedPosition().x, hidden = strip->content->Size().x - strip->viewport->Size().x;
    moreLeft->SetActive(hidden > 1 && place > 0.01f);
    moreRight->SetActive(hidden > 1 && place < 0.99f);
}

void TabStrip::Reveal(const GameObject& tab)
{
    const Box own = tab.Rect()->World(), view = strip->viewport->World();
    if (own.x < view.x || own.Max().x > view.Max().x)
        ScrollRectUtils::ScrollToCenter_Horizontal(*strip, *tab.Rect());
}

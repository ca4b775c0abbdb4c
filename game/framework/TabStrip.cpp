#include "framework/TabStrip.h"
#include "framework/UIUtils.h"
#include <algorithm>

COMPONENT(TabStrip)

static float Hidden(const ScrollView& strip) { return strip.content->Size().x - strip.viewport->Size().x; }

void TabStrip::OnFrame()
{
    const float place = strip->NormalizedPosition().x, hidden = Hidden(*strip);
    moreLeft->SetActive(hidden > 1 && place > 0.01f);
    moreRight->SetActive(hidden > 1 && place < 0.99f);
}

void TabStrip::Reveal(const GameObject& tab)
{
    UIUtils::Refresh(strip->content->Object());
    const float hidden = Hidden(*strip);
    if (hidden <= 0)
        return;
    const Box all = strip->content->World(), own = tab.Rect()->World(), view = strip->viewport->World();
    if (own.x >= view.x && own.Max().x <= view.Max().x)
        return;
    const float unit = all.width / strip->content->Size().x;
    strip->SetNormalizedPosition({ std::clamp(((own.Middle().x - all.x) / unit - strip->viewport->Size().x / 2) / hidden, 0.0f, 1.0f), 0 });
}

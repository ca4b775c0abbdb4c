#include "framework/InputBlockers.h"
#include "framework/IndicatorPopup.h"

POPUP(IndicatorPopup)
POPUP(ScreenBlockPopup)
POPUP(DontShowIndicatorPopup)

namespace {
template<class T>
struct Cover {
    int count = 0;
    Ref<T> popup;
};

// Raises or lowers the count. The popup is made by the first call and only switched from then on.
template<class T>
Task<> Hold(int by)
{
    if (!State<Cover<T>>().popup) {
        PopupManager::Preload(T::kind.path); // a load that blocks the screen would wait for this very popup
        const Ref<T> opened = co_await PopupManager::CreatePopup<T>();
        State<Cover<T>>().popup = opened;
    }
    Cover<T>& cover = State<Cover<T>>();
    cover.count = std::max(cover.count + by, 0);
    if (cover.popup)
        cover.popup->Object().SetActive(cover.count > 0);
}
}

Task<> IndicatorUtils::Create() { return Hold<IndicatorPopup>(1); }
Task<> IndicatorUtils::HideIndicator() { return Hold<IndicatorPopup>(-1); }
int IndicatorUtils::GetIndicatorCount() { return State<Cover<IndicatorPopup>>().count; }
Task<> ScreenBlockUtils::Create() { return Hold<ScreenBlockPopup>(1); }
Task<> ScreenBlockUtils::Hide() { return Hold<ScreenBlockPopup>(-1); }
int ScreenBlockUtils::GetScreenBlockCount() { return State<Cover<ScreenBlockPopup>>().count; }
Task<> DontShowIndicatorUtils::Create() { return Hold<DontShowIndicatorPopup>(1); }
Task<> DontShowIndicatorUtils::Hide() { return Hold<DontShowIndicatorPopup>(-1); }
int DontShowIndicatorUtils::GetIndicatorCount() { return State<Cover<DontShowIndicatorPopup>>().count; }

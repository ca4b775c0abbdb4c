#include "framework/Windows.h"
#include "framework/PopupManager.h"

bool IsWindow(const CommonPopup& popup)
{
    const PopupRegistration* found = PopupRegistration::Find(popup.KindName());
    return !found || (found->kind->isShowTriggered && found->kind->depthTag >= UIUtils::DEPTH_30);
}

#include "framework/Windows.h"
#include "framework/PopupManager.h"

bool IsWindow(const CommonPopup& popup)
{
    const PopupRegistration* found = PopupRegistration::Find(popup.KindName());
    return !found || (!passesBy(popup) && found->kind->isShowTriggered && found->kind->depthTag >= UIUtils::DEPTH_30);
}

bool IsPage(const CommonPopup& popup)
{
    const PopupRegistration* found = PopupRegistration::Find(popup.KindName());
    return found && found->kind->depthTag == UIUtils::DEPTH_30;
}

bool IsMessage(const CommonPopup& popup)
{
    const PopupRegistration* found = PopupRegistration::Find(popup.KindName());
    return found && found->kind->staysInFront;
}

void BringToFront(CommonPopup& popup)
{
    popup.Object().MoveToLast();
    if (!IsMessage(popup))
        for (const auto& other : PopupManager::Instance()->Popups())
            if (other && IsMessage(*other) && other->Object().IsActive() && other->Object().Parent() == popup.Object().Parent())
                other->Object().MoveToLast();
}

#include "framework/Windows.h"
#include "engine/Scene.h"
#include "framework/PopupManager.h"
#include <algorithm>

bool IsWindow(const CommonPopup& popup)
{
    if (popup.KindName() == "MainUIButtonPopup") // the bar at the foot
        return false;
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

bool IsCovered(const CommonPopup& popup)
{
    const auto shown = State<Scene>().FindAll<CommonPopup>(); // as they lie
    return std::any_of(std::ranges::find(shown, &popup), shown.end(), [&popup](const CommonPopup* other) { return other != &popup && IsWindow(*other); });
}

void BringToFront(CommonPopup& popup)
{
    popup.Object().MoveToLast();
    if (IsMessage(popup))
        return;
    std::vector<GameObject*> messages; // as they lie
    for (GameObject* beside : popup.Object().Parent()->Children())
        if (const auto* other = beside->Get<CommonPopup>(); other && beside->IsActive() && IsMessage(*other))
            messages.push_back(beside);
    for (GameObject* message : messages)
        message->MoveToLast();
}

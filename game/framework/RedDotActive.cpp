#include "framework/RedDotActive.h"
#include "framework/RedDotUtils.h"
#include "framework/UIButton.h"

COMPONENT(RedDotActive)

void RedDotActive::RefreshRedDot(bool isActive)
{
    redDotObject->SetActive(isActive);
    if (isOnlyReason)
        Get<UIButton>()->SetRefusing(!isActive);
}

void RedDotActive::ChangeTag(Name tag)
{
    redDotTag = tag;
    redDotDisposable = {};
    RefreshRedDot(false);
    if (tag.IsEmpty() || tag == RedDotUtils::DEFAULT)
        return;
    Reactive<bool>* value = RedDotUtils::Find(tag);
    if (!value)
        return Log::Error(
            "RedDotActive Error: there is no red dot " + tag.Text() + ", " + Object().name + (Object().Parent() ? ", " + Object().Parent()->name : ""));
    redDotDisposable = value->Subscribe([this](bool isOn) { RefreshRedDot(isOn); });
}

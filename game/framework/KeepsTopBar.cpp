#include "framework/KeepsTopBar.h"
#include "framework/CommonPopup.h"
#include "framework/EventUtils.h"

COMPONENT(KeepsTopBar)

static constexpr std::string_view barTag = "topBar";

static GameObject* FindBar() // a hidden one, too
{
    for (const std::string_view depthTag : UIUtils::depthList)
        if (const GameObject* parent = UIUtils::FindDepthParent(depthTag))
            for (GameObject* popup : parent->Children())
                if (popup->tag == barTag)
                    return popup;
    return nullptr;
}

static void MoveBar(GameObject* parent, bool isShown)
{
    if (GameObject* bar = FindBar(); bar && parent) {
        bar->SetParent(parent);
        bar->MoveToLast();
        bar->SetActive(isShown);
    }
}
static void Lower() { MoveBar(UIUtils::FindDepthParent(UIUtils::DEPTH_20), hasFightTopBar()); }

void KeepsTopBar::Lift()
{
    if (const CommonPopup* popup = Object().GetInParents<CommonPopup>())
        MoveBar(popup->Object().Parent(), true);
}

void KeepsTopBar::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::PopupShow, { this, &KeepsTopBar::OnPopupShow });
    EventUtils::Listen(Shown(), EventName::PopupHide, Handler<CommonPopup&>([this](CommonPopup&) { LiftSoon(); })); // which may have had the bar
    LiftSoon();
}

// The popup takes its own place after its contents are there.
LifeTask KeepsTopBar::LiftSoon()
{
    co_await GameTime::NextFrame();
    Lift();
}

void KeepsTopBar::OnPopupShow(CommonPopup& popup)
{
    if (popup.Object().tag == barTag || &popup == Object().GetInParents<CommonPopup>()) // opened once more, it has gone over the bar
        Lift();
}

// The popup has gone on to something that has no place for the bar, unless another page of it has come by now.
static Task<> LowerWithoutPage(Ref<CommonPopup> popup)
{
    co_await GameTime::EndOfFrame();
    if (popup && !popup->Object().GetInChildren<KeepsTopBar>())
        Lower();
}

// A page of another popup lifts it again.
void KeepsTopBar::OnDisabled()
{
    CommonPopup* popup = Object().GetInParents<CommonPopup>(GameObject::Hidden::Include);
    if (popup && popup->Object().IsActiveSelf())
        LowerWithoutPage(popup).Forget();
    else if (popup)
        Lower();
}

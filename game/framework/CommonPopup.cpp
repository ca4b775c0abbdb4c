#include "framework/CommonPopup.h"
#include "engine/Loop.h"
#include "engine/ScrollView.h"
#include "engine/Tween.h"
#include "framework/PopupManager.h"
#include "framework/SoundManager.h"
#include "framework/SwitchComponent.h"
#include <ranges>

COMPONENT(ClosesPopup)
COMPONENT(BackPresses)

void ClosesPopup::OnPointerClick(const Pointer&)
{
    CommonPopup* popup = Object().GetInParents<CommonPopup>();
    if (popup && (!isBeside || popup->ClosesBeside()))
        popup->OnClickCancelButton();
}

// The first below it that moves: a page's sheet stands inside the page, which may stand inside another part.
static GameObject* FindBlock(const GameObject& around)
{
    for (GameObject* child : around.Children()) {
        GameObject* block = child->tag == "window" || child->tag == "page" ? child : FindBlock(*child);
        if (block)
            return block;
    }
    return nullptr;
}

void CommonPopup::OnSetUp()
{
    if (!cg)
        cg = Get<GroupAlpha>();
    GameObject* block = holderRT ? nullptr : FindBlock(Object());
    if (!block)
        return;
    holderRT = block->Rect();
    (block->tag == "window" ? isAutoPlayTween_ScaleType : isAutoPlayTween_PositionType) = true;
    cg = Object().GetOrAdd<GroupAlpha>();
}

void CommonPopup::OnCreated()
{
    if (holderRT)
        holderAnchoredPos = holderRT->AnchoredPosition();
}

void CommonPopup::Show()
{
    if (isAutoPlayTween_PositionType)
        PlayTween_PositionType();
    if (isAutoPlayTween_ScaleType)
        PlayTween_ScaleType();
}

void CommonPopup::StopTweens()
{
    if (cg)
        Tween::KillAll(*cg);
    if (holderRT) {
        Tween::KillAll(*holderRT);
        Tween::KillAll(holderRT->Object());
    }
}

LifeTask CommonPopup::PlayTween_PositionType()
{
    constexpr float below = 300, seconds = 0.2f;
    StopTweens();
    if (cg)
        cg->alpha = 0;
    if (holderRT)
        holderRT->SetAnchoredPosition(holderAnchoredPos - Vec2{ 0, below });
    co_await GameTime::NextFrame();
    if (cg)
        Tween::Start(Shown()).Append(To::Alpha(*cg, 1, seconds, Ease::Linear)).Unscaled();
    if (holderRT)
        Tween::Start(Shown()).Append(To::AnchoredY(*holderRT, holderAnchoredPos.y, seconds, Ease::OutQuart)).Unscaled();
    if (isPlaySound)
        SoundManager::PlayUI("Sfx_UI_CommonPopup1");
}

LifeTask CommonPopup::PlayTween_ScaleType()
{
    constexpr float small = 0.8f, seconds = 0.2f;
    if (cg)
        cg->alpha = 0;
    if (holderRT) {
        Tween::KillAll(holderRT->Object());
        holderRT->Object().SetLocalScale({ small, small, small });
    }
    co_await GameTime::NextFrame();
    if (cg)
        cg->alpha = 1;
    if (holderRT)
        Tween::Start(Shown()).Append(To::Scale(holderRT->Object(), 1, seconds, Ease::OutBack)).Unscaled();
    if (isPlaySound)
        SoundManager::PlayUI("Sfx_UI_CommonPopup2");
}

void CommonPopup::PlayTween_Immediately()
{
    StopTweens();
    if (cg)
        cg->alpha = 1;
    if (holderRT) {
        holderRT->SetAnchoredPosition(holderAnchoredPos);
        holderRT->Object().SetLocalScale({ 1, 1, 1 });
    }
}

// The callbacks are taken out first: one that fails or adds another can't keep the popup open.
void CommonPopup::Hide(bool isForceNotSave)
{
    for (const auto& onHide : onHides.Take())
        Loop::Guard("CommonPopup::Hide", onHide);
    StopTweens();
    Object().SetActive(false);
    // Whoever opens it anew sees what comes first, unless it leads him elsewhere. Who only looked at another tab finds his place again.
    for (ScrollView* list : Object().GetAllInChildren<ScrollView>(GameObject::Hidden::Include))
        list->ReturnToStart();
    if (IsSaveWhenHidePopup() && !isForceNotSave)
        updateServerInfos();
}

void CommonPopup::OnClickCancelButton()
{
    if (onCancel)
        onCancel();
    PopupManager::Instance()->HidePopup(this);
}

void CommonPopup::AllDisable()
{
    for (SwitchComponent* pages : Object().GetAllInChildren<SwitchComponent>(GameObject::Hidden::Include))
        pages->SetChildDisable();
}

void CommonPopup::AllEnable()
{
    for (SwitchComponent* pages : Object().GetAllInChildren<SwitchComponent>(GameObject::Hidden::Include))
        pages->SetChildEnable();
}

void CommonPopup::OnlyFirstEnable()
{
    for (SwitchComponent* pages : Object().GetAllInChildren<SwitchComponent>(GameObject::Hidden::Include) | std::views::reverse)
        pages->SetChildOnlyFirstEnable();
}

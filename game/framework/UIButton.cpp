#include "framework/UIButton.h"
#include "engine/ScrollView.h"
#include "framework/ChosenFrame.h"
#include "framework/PopupManager.h"
#include "framework/SoundManager.h"
#include "framework/VResources.h"
#include "framework/Windows.h"
#include <algorithm>

COMPONENT(UIButton)
COMPONENT(UIButtonEvent)
COMPONENT(ConsecutiveButton)

void UIButton::OnSetUp()
{
    if (!image)
        image = &Object().GetOrAdd<Image>();
    constexpr float thumb = 12; // beside a button it means the button, also one that lies unseen over something else
    image->reach = std::max(image->reach, thumb);
    tweenColor = &Object().GetOrAdd<QUELT::UITweenColor>();
    tweenScale = &Object().GetOrAdd<QUELT::UITweenScale>();
    tweenColor->graphic = image;
    tweenScale->target = Object().Rect();
    if (!baseSprite)
        baseSprite = image->picture;
    shown = image->picture;
    if (!caption && disabledSprite)
        caption = Object().GetInChildren<Label>(GameObject::Hidden::Include);
    image->color = normalColor;
    AimTweens({}, scaleDuration);
}

void UIButton::AimTweens(const Curve& curve, float seconds)
{
    tweenColor->from = normalColor;
    tweenColor->to = pressedColor;
    tweenColor->duration = fadeDuration;
    tweenScale->from = normalScale;
    tweenScale->to = pressedScale;
    tweenScale->tweenCurve = curve;
    tweenScale->duration = seconds;
}

void UIButton::OnEnabled()
{
    AimTweens({}, scaleDuration);
    Object().SetLocalScale(normalScale);
    tweenScale->Init();
    if (isEnabled)
        tweenColor->Init();
}

void UIButton::ShowSprite(const PictureRef& sprite)
{
    image->picture = shown = disabledSprite && (!isEnabled || IsRefusing()) ? disabledSprite : sprite ? sprite : baseSprite;
}

void UIButton::OnPointerDown(const Pointer& pointer)
{
    if (!isEnabled)
        return;
    isPressed = true;
    if (image->picture != shown) // its user has given it another since, which a press keeps
        SetBaseSprite(image->picture);
    const LifeRef<UIButton> self = this;
    PointerDown(pointer);
    if (!self || !isEnabled) // a handler may close the screen
        return;
    ShowSprite(pointerDownSprite);
    AimTweens({}, scaleDuration);
    tweenColor->TweenForward();
    tweenScale->TweenForward();
}

// Also of one that was disabled under the finger: a held "+" at its highest amount would go on, and "−" do nothing.
void UIButton::OnPointerLeave(const Pointer& pointer)
{
    if (!std::exchange(isPressed, false))
        return;
    const LifeRef<UIButton> self = this;
    PointerUp(pointer);
    if (!self || !isEnabled)
        return;
    ShowSprite(pointerUpSprite);
    AimTweens(releaseCurve, releaseDuration > 0 ? releaseDuration : scaleDuration);
    tweenColor->TweenReverse();
    tweenScale->TweenReverse();
}

bool UIButton::KeepsFinger() const
{
    const auto* held = Get<ConsecutiveButton>();
    return held && held->IsRepeating();
}

void UIButton::OnPointerClick(const Pointer& pointer)
{
    if (!isEnabled)
        return;
    PointerClick(pointer);
    SoundManager::PlayUI("Sfx_UI_Button");
}

void UIButton::SetEnable(bool isEnable)
{
    isEnabled = isEnable;
    tweenColor->Stop();
    if (!isEnable) {
        Object().SetLocalScale(tweenScale->from);
        tweenScale->Stop();
    }
    image->catchesTouches = isEnable;
    image->color = isEnable ? normalColor : disabledColor;
    if (text)
        text->color = image->color;
    ShowWhetherUsable();
}

void UIButton::SetRefusing(bool refuses)
{
    isRefusing = refuses;
    ShowWhetherUsable();
}

void UIButton::SetTooDear(bool isDear)
{
    isTooDear = isDear;
    ShowWhetherUsable();
}

void UIButton::ShowWhetherUsable()
{
    if (!disabledSprite)
        return;
    ShowSprite(baseSprite);
    const bool isUsable = isEnabled && !IsRefusing();
    if (disabledOnly)
        disabledOnly->SetActive(!isUsable);
    if (!caption || isDull != isUsable)
        return;
    isDull = !isUsable;
    if (isDull)
        captionColor = std::exchange(caption->color, disabledTextColor), captionOutline = std::exchange(caption->outline, 0.0f);
    else
        caption->color = captionColor, caption->outline = captionOutline;
}

void UIButton::SetNormalColor(Color32 color)
{
    normalColor = color;
    image->color = color;
    tweenColor->from = color;
}

void UIButton::SetPressedColor(Color32 color)
{
    pressedColor = color;
    tweenColor->to = color;
}

void UIButton::SetDisabledColor(Color32 color) { disabledColor = color; }

void UIButton::SetColor(Color32 color)
{
    SetNormalColor(color);
    SetPressedColor(color);
    SetDisabledColor(color);
}

void UIButton::SetBaseSprite(PictureRef sprite)
{
    baseSprite = pointerDownSprite = pointerUpSprite = std::move(sprite);
    if (image)
        ShowSprite(baseSprite);
}

void UIButton::SetBaseSprite(Name path)
{
    SetBaseSprite(VResources::Load<Picture>(path));
    VResources::ReleaseAsset(path); // the image keeps its share
}

// --- held buttons ----------------------------------------------------------------------------------------------------

// Beside a button it follows that button's presses, unless the template binds something else.
void ConsecutiveButton::OnSetUp()
{
    auto* button = Get<UIButton>();
    if (!button || !button->onPointerDown.boundCalls.empty())
        return;
    button->onPointerDown.boundCalls.push_back({ this, KindOf<ConsecutiveButton>().FindOperation("OnPointerDownEvent"), "" });
    button->onPointerUp.boundCalls.push_back({ this, KindOf<ConsecutiveButton>().FindOperation("OnPointerUpEvent"), "" });
    button->onClick.boundCalls.push_back({ this, KindOf<ConsecutiveButton>().FindOperation("OnClickEvent"), "" });
}

void ConsecutiveButton::SetRequireHoldForFirstFire(bool value, float firstDelaySeconds)
{
    requireHoldForFirstFire = value;
    if (firstDelaySeconds > 0)
        firstDelay = firstDelaySeconds;
}

void ConsecutiveButton::OnPointerDownEvent()
{
    if (isPointerDown)
        return;
    SetHeld(true);
    firstFired = false;
    const CancelToken released = pointerUp.Token();
    if (!requireHoldForFirstFire && !Object().GetInParents<ScrollView>()) { // who pushes a list doesn't buy what he touches for it
        firstFired = true;
        eventPointerDown();
        if (!isPointerDown)
            return;
    }
    Repeat(released);
}

void ConsecutiveButton::SetHeld(bool isHeld)
{
    isPointerDown = isHeld;
    if (auto* frame = Object().GetInParents<ChosenFrame>(GameObject::Hidden::Include))
        frame->SetHeld(isHeld);
}

void ConsecutiveButton::SetPointerDownEvent(bool isDown)
{
    if (!isDown)
        pointerUp.Renew();
    SetHeld(isDown);
}

// Then he no longer sees what he does.
static bool HasWindowOpenedSince(double pressedAt)
{
    return std::ranges::any_of(PopupManager::Instance()->Popups(),
        [=](const Ref<CommonPopup>& popup) { return popup && popup->Object().IsActive() && popup->CameAt() >= pressedAt && IsWindow(*popup); });
}

LifeTask ConsecutiveButton::Repeat(CancelToken released)
{
    const double pressedAt = GameTime::RealSeconds();
    for (float delay = firstDelay; co_await GameTime::Delay(delay, released) == Wait::Done; delay = consecutiveDelay) {
        if (HasWindowOpenedSince(pressedAt))
            co_return OnPointerUpEvent();
        firstFired = true;
        eventPointerDown();
        if (!isPointerDown || released.IsCancelled())
            co_return;
    }
}

void ConsecutiveButton::OnPointerUpEvent()
{
    if (!isPointerDown)
        return;
    pointerUp.Renew();
    SetHeld(false);
    eventPointerUp();
}

// A tap that was too short for the first one. The end of the press follows.
void ConsecutiveButton::OnClickEvent()
{
    if (isPointerDown && !std::exchange(firstFired, true))
        eventPointerDown();
}

// The screen closes under the finger: nothing more is bought, but what was bought is still told.
void ConsecutiveButton::OnDisabled() { OnPointerUpEvent(); }

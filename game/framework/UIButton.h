#pragma once
#include "engine/Input.h"
#include "engine/Task.h"
#include "framework/QueltTween.h"

// The button behind nearly everything that can be tapped: pressed it takes another tint, size and picture, disabled it
// looks so and lets touches through. Templates bind its three events; code adds handlers to the same.
//
// With a `disabledSprite` a disabled button takes that frame, and the first text in it the colour of stone.
class UIButton : public PointerHandler {
public:
    Event<> onPointerDown, onPointerUp, onClick;

    bool IsEnabled() const { return isEnabled; }
    void SetEnable(bool isEnable);
    void SetRefusing(bool isRefusing); // looks disabled but can be pressed: a tap then says what is missing
    void SetTooDear(bool isTooDear);   // likewise: what it costs says so by itself
    bool IsRefusing() const { return isRefusing || isTooDear; }
    void SetNormalColor(Color32 color);   // shown at once
    void SetPressedColor(Color32 color);  // at the next press
    void SetDisabledColor(Color32 color); // when it is disabled the next time
    void SetColor(Color32 color);         // the same in every state
    void SetBaseSprite(PictureRef sprite);
    void SetBaseSprite(Name path);
    Image* GetImage() const { return image.Get(); }

    virtual void PointerDown(const Pointer&) { onPointerDown(); }
    virtual void PointerUp(const Pointer&) { onPointerUp(); }
    virtual void PointerClick(const Pointer&) { onClick(); }

    void OnSetUp() override;
    void OnCreated() override { SetEnable(isEnabled); }
    void OnEnabled() override;
    void OnPointerDown(const Pointer& pointer) override;
    void OnPointerClick(const Pointer& pointer) override;
    void OnPointerLeave(const Pointer& pointer) override;
    bool KeepsFinger() const override; // while a hold repeats: a list doesn't take the thumb that rolls a little
    FIELDS(PointerHandler, image, baseSprite, pointerDownSprite, pointerUpSprite, disabledSprite, text, normalColor, pressedColor, disabledColor, fadeDuration,
        normalScale, pressedScale, scaleDuration, releaseDuration, releaseCurve, tweenColor, tweenScale, caption, disabledTextColor, disabledOnly,
        onPointerDown, onPointerUp, onClick, isEnabled, isRefusing)

private:
    void ShowSprite(const PictureRef& sprite);
    void ShowWhetherUsable();
    void AimTweens(const Curve& curve, float seconds);

    Ref<Image> image;                                                          // the touch target, on the same object
    PictureRef baseSprite, pointerDownSprite, pointerUpSprite, disabledSprite; // none: the base one
    PictureRef shown;                                                          // of these
    Ref<Label> text;                                                           // takes the state's colour when the template names one
    Color32 normalColor, pressedColor{ 200, 200, 200, 255 }, disabledColor{ 200, 200, 200, 255 };
    float fadeDuration = 0.1f;
    Vec3 normalScale{ 1, 1, 1 }, pressedScale{ 1, 1, 1 };
    float scaleDuration = 0.1f;
    float releaseDuration = 0; // 0: as long as the press
    Curve releaseCurve;        // read backwards: 1 is pressed, 0 normal
    Ref<QUELT::UITweenColor> tweenColor;
    Ref<QUELT::UITweenScale> tweenScale;
    Ref<Label> caption; // only with a disabledSprite
    Color disabledTextColor;
    Ref<GameObject> disabledOnly; // shown while it looks disabled
    bool isEnabled = true, isPressed = false, isRefusing = false, isTooDear = false;
    bool isDull = false; // the caption has the colour of stone; its own is kept here
    Color captionColor;
    float captionOutline = 0;
};

// Its handlers also get the finger.
class UIButtonEvent : public UIButton {
public:
    Event<const Pointer&> onPointerDownEventData, onPointerUpEventData, onClickEventData;

    void PointerDown(const Pointer& pointer) override { UIButton::PointerDown(pointer), onPointerDownEventData(pointer); }
    void PointerUp(const Pointer& pointer) override { UIButton::PointerUp(pointer), onPointerUpEventData(pointer); }
    void PointerClick(const Pointer& pointer) override { UIButton::PointerClick(pointer), onClickEventData(pointer); }
    FIELDS(UIButton, onPointerDownEventData, onPointerUpEventData, onClickEventData)
};

// Turns a hold into repeated firing: an upgrade that goes on while the finger stays down and is saved at the end. The list's
// entry around it is marked meanwhile.
class ConsecutiveButton : public Component {
public:
    void AddPointerDownEvent(Handler<> action) { eventPointerDown.Add(std::move(action)); } // the repeated one
    void AddPointerUpEvent(Handler<> action) { eventPointerUp.Add(std::move(action)); }     // once at the end
    void SetRequireHoldForFirstFire(bool value, float firstDelaySeconds = 0);
    void SetPointerDownEvent(bool isDown); // fires nothing; false ends the hold
    bool IsRepeating() const { return isPointerDown && firstFired; }

    void OnPointerDownEvent();
    void OnPointerUpEvent();
    void OnClickEvent();

    void OnSetUp() override;
    void OnDisabled() override;
    FIELDS(Component, firstDelay, consecutiveDelay, requireHoldForFirstFire, eventPointerDown, eventPointerUp)
    OPERATIONS(ConsecutiveButton, Component, OnPointerDownEvent, OnPointerUpEvent, OnClickEvent)

private:
    LifeTask Repeat(CancelToken released);
    void SetHeld(bool isHeld);

    float firstDelay = 0.4f, consecutiveDelay = 0.03f; // scaled seconds
    bool requireHoldForFirstFire = false;              // a short tap then fires once when it is lifted, as in every list that can be pushed
    Event<> eventPointerDown, eventPointerUp;
    CancelSource pointerUp;
    bool isPointerDown = false, firstFired = false;
};

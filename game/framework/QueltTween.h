#pragma once
#include "engine/Curve.h"
#include "engine/FeatureCalls.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "engine/RectTransform.h"
#include "engine/Widgets.h"

// Tweens that are set up in a template and play one value from a start to an end, step by step with the physics: the press
// of a button, a counter that runs up, the flash of a hit. Popups move with the library in engine/Tween.h instead.
namespace QUELT {

NAMED_ENUM(TweenType, Once, Ping_pong, Ping_pong_Auto, Loop)

class QueltTween : public Component {
public:
    Curve tweenCurve;
    float duration = 0; // seconds
    bool playAutomatically = false, playOnEnable = false;
    TweenType tweenType = TweenType::Once;
    bool needInitAwake = false, needInitOnEnable = false; // shows the start value then
    bool isScaledTime = false;

    void TweenForward() { Start(false); } // the value is first written at the next physics step
    void TweenReverse() { Start(true); }
    void Init(); // stands at the start value
    virtual void Stop() { isPlay = false; }
    bool IsPlay() const { return isPlay; }
    bool IsFinished() const { return duration <= currTime; }
    float GetEvaluate() const { return tweenCurve.At(GetRatio()); }
    float GetRatio() const;
    void SetCallbackFinished(std::function<void()> callback) { callbackFinished = std::move(callback); }

    void OnCreated() override;
    void OnEnabled() override;
    void OnStep() override;
    FIELDS(Component, tweenCurve, duration, playAutomatically, playOnEnable, tweenType, needInitAwake, needInitOnEnable, isScaledTime)
    OPERATIONS(QueltTween, Component, TweenForward, TweenReverse, Init, Stop)

protected:
    virtual void PingPongInit() = 0;
    virtual void UpdateTween() = 0;

private:
    void Start(bool reversed);
    float currTime = 0;
    bool isPlay = false, isReverse = false;
    std::function<void()> callbackFinished;
};

template<class T>
class ValueTween : public QueltTween {
public:
    T from{}, to{};
    const T& GetValue() const { return curr; }
    void Stop() override
    {
        QueltTween::Stop();
        SetValue(from);
    }
    FIELDS(QueltTween, from, to)

protected:
    virtual void SetValue(const T& value) = 0;
    void PingPongInit() override { std::swap(from, to); }
    void UpdateTween() override
    {
        const T next = Between(GetEvaluate());
        if constexpr (std::is_same_v<T, float>)
            if (next == curr)
                return;
        curr = next;
        SetValue(curr);
    }

private:
    T Between(float share) const
    {
        if constexpr (std::is_same_v<T, long long>) // exact at both ends, whatever the size
            return from + static_cast<long long>(static_cast<long double>(to - from) * share);
        else
            return from + (to - from) * share;
    }
    T curr{};
};
using TweenColor = ValueTween<Color>;
using TweenFloat = ValueTween<float>;
using TweenLong = ValueTween<long long>;
using TweenVector2 = ValueTween<Vec2>;
using TweenVector3 = ValueTween<Vec3>;

// A tween that leads something of a target, which is the fitting component of its own object unless the template names another.
#define TARGET_TWEEN(Name, Base, Value, Target, target, ...)                            \
    class Name : public Base {                                                          \
    public:                                                                             \
        Ref<Target> target;                                                             \
        void OnSetUp() override { if (!target) target = Get<Target>(); }                \
        FIELDS(Base, target)                                                            \
    protected:                                                                          \
        void SetValue(Value value) override { if (target) { __VA_ARGS__; } }            \
    };
TARGET_TWEEN(TweenGauge, TweenFloat, const float&, Image, image, image->fillAmount = value)
TARGET_TWEEN(TweenSliderGauge, TweenFloat, const float&, Slider, slider, slider->SetValue(value))
TARGET_TWEEN(UITweenAlpha, TweenFloat, const float&, Graphic, target, target->SetAlpha(value))
TARGET_TWEEN(UITweenGroupAlpha, TweenFloat, const float&, GroupAlpha, group, group->alpha = value)
TARGET_TWEEN(TweenSpriteColor, TweenColor, const Color&, SpriteRenderer, spriteRenderer, spriteRenderer->color = value)
TARGET_TWEEN(UITweenColor, TweenColor, const Color&, Graphic, graphic, graphic->color = value)
TARGET_TWEEN(UITweenSize, TweenVector2, const Vec2&, RectTransform, rect, rect->SetSize(value))
TARGET_TWEEN(UITweenPosition, TweenVector3, const Vec3&, RectTransform, target, target->SetAnchoredPosition(value.XY()))
TARGET_TWEEN(UITweenScale, TweenVector3, const Vec3&, RectTransform, target, target->Object().SetLocalScale(value))
// The flash of a fighter that is hit.
TARGET_TWEEN(TweenSkeletonShaderFloat, TweenFloat, const float&, Graphic, renderer, renderer->flash = value)
#undef TARGET_TWEEN

// Objects are what these two move.
class TweenPosition : public TweenVector3 {
public:
    Ref<GameObject> target;
    void OnSetUp() override
    {
        if (!target)
            target = Object();
    }
    FIELDS(TweenVector3, target)
protected:
    void SetValue(const Vec3& value) override
    {
        if (target)
            target->SetLocalPosition(value);
    }
};
class TweenScale : public TweenVector3 {
public:
    Ref<GameObject> trScale;
    void OnSetUp() override
    {
        if (!trScale)
            trScale = Object();
    }
    FIELDS(TweenVector3, trScale)
protected:
    void SetValue(const Vec3& value) override
    {
        if (trScale)
            trScale->SetLocalScale(value);
    }
};

class TweenFloatValue : public TweenFloat {
public:
    float value = 0; // for other code to read
protected:
    void SetValue(const float& next) override { value = next; }
};

// The same flash on many pictures at once: its own, or all below it.
class TweenShaderFloat : public TweenFloat {
public:
    std::vector<Ref<Graphic>> images;
    bool hasChildren = false;
    void OnSetUp() override;
    FIELDS(TweenFloat, images, hasChildren)
protected:
    void SetValue(const float& value) override;
};

class TweenNumber : public TweenLong {
public:
    Ref<Label> text;
    bool addComma = true; // the short form for large numbers
    std::string prefix, postfix;
    void OnSetUp() override
    {
        if (!text)
            text = Get<Label>();
    }
    FIELDS(TweenLong, text, addComma, prefix, postfix)
protected:
    void SetValue(const long long& value) override;
};

NAMED_ENUM(Alignment, TOP_LEFT, TOP_CENTER, TOP_RIGHT, MIDDLE_LEFT, MIDDLE_CENTER, MIDDLE_RIGHT, BOTTOM_LEFT, BOTTOM_CENTER, BOTTOM_RIGHT)

// Lays its children out in rows and lets them fly there from the grid's origin. MIDDLE_CENTER centres them, MIDDLE_RIGHT
// mirrors them, all others begin at the origin.
class GridBase : public Component {
public:
    Vec2 margin;    // between columns and between rows
    int column = 0; // cells in a row; below 1 all stand in one
    Alignment alignment = Alignment::TOP_LEFT;
    float duration = 0;
    void ResetPosition();
    FIELDS(Component, margin, column, alignment, duration)
    OPERATIONS(GridBase, Component, ResetPosition)

protected:
    virtual Vec2 Centre(int count) const = 0;                   // how far the block moves to be centred
    virtual TweenVector3& TweenOf(GameObject& child) const = 0; // its position tween, added when missing
};
class TweenGrid : public GridBase {
    Vec2 Centre(int count) const override;
    TweenVector3& TweenOf(GameObject& child) const override;
};
class UITweenGrid : public GridBase {
public:
    Vec2 pivot{ 0.5f, 0.5f }; // given to every child
    FIELDS(GridBase, pivot)

private:
    Vec2 Centre(int count) const override;
    TweenVector3& TweenOf(GameObject& child) const override;
};
}

#pragma once
#include "engine/Canvas.h"
#include "engine/Graphic.h"
#include <array>
#include <cstdint>
#include <cstring>
#include <functional>

class Slider;

NAMED_ENUM(Ease, Linear, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, OutQuart, InSine, OutSine, InOutSine, InBack, OutBack)
float Eased(Ease ease, float share); // share from 0 to 1

// Leads one value of an object to an end. Make one with the functions in `To`.
struct TweenStep {
    using Values = std::array<float, 4>;
    struct Property {
        Values (*get)(Referable& target);
        void (*set)(Referable& target, const Values& values);
    };

    const Property* property = nullptr;
    Ref<Referable> target;
    Values from{}, to{};
    std::function<void(double)> call; // in place of a property, with a value between these two
    double callFrom = 0, callTo = 0;
    float seconds = 0, delay = 0;
    Ease ease = Ease::OutQuad;
    std::uint32_t shake = 0; // a seed: `to` holds strength, vibrations, randomness and fading

    TweenStep After(float seconds) &&
    {
        delay = seconds;
        return std::move(*this);
    }

    float begin = 0; // from here on for Tween
    bool hasFrom = false, isOver = false;
};

// Steps that play one after the other and together:
//
//     motion.Kill();
//     motion = Tween::Start(Shown())
//         .Append(To::Alpha(group, 1, 0.2f))
//         .Interval(0.8f)
//         .Append(To::Anchored(rect, { 0, 150 }, 0.3f, Ease::InCubic))
//         .Join(To::Alpha(group, 0, 0.3f))
//         .OnComplete([this] { Hide(); });
//
// It begins to count in the next frame. The value from which a step starts is read when that step begins. It ends with the
// scope that it was given, and quietly when one of its targets is destroyed. The handle may be kept, copied and forgotten.
class Tween {
public:
    static Tween Start(Scope& scope);

    Tween& Append(TweenStep step);           // once everything before has ended
    Tween& Join(TweenStep step);             // together with the last one appended; an interval counts as one
    Tween& Insert(float at, TweenStep step); // seconds from the start
    Tween& Interval(float seconds);
    Tween& Unscaled();                                     // goes on while the time scale is 0
    Tween& Whole(Ease ease);                               // over the whole, on top of each step's own
    enum class Repeat { Anew, Onward, Back };              // each from the beginning, from the last value on, or there and back
    Tween& Loops(int count, Repeat repeat = Repeat::Anew); // less than 1: without end

    Tween& OnStep(std::function<void()> action); // after each frame's values
    Tween& OnComplete(std::function<void()> action);

    void Kill();                              // stops where it stands, and OnComplete stays out
    static void KillAll(const Referable& of); // those that move this object or component
    bool IsPlaying() const { return Find(); }
    static int Count();

private:
    friend class TweenPlayer;
    struct Playing;
    Playing* Find() const;
    Tween& Add(float begin, TweenStep step);

    Playing* playing = nullptr;
    std::uint32_t life = 0;
};

// What can be led where. `Ease::OutQuad` when none is named.
namespace To {
template<auto get, auto set, class T, class V>
TweenStep Property(T& target, V to, float seconds, Ease ease)
{
    static_assert(sizeof(V) <= sizeof(TweenStep::Values) && std::is_trivially_copyable_v<V>);
    static constexpr TweenStep::Property access{
        [](Referable& of) {
            TweenStep::Values values{};
            const V value = std::invoke(get, static_cast<T&>(of));
            std::memcpy(values.data(), &value, sizeof value);
            return values;
        },
        [](Referable& of, const TweenStep::Values& values) {
            V value;
            std::memcpy(static_cast<void*>(&value), values.data(), sizeof value);
            std::invoke(set, static_cast<T&>(of), value);
        },
    };
    TweenStep step;
    step.property = &access;
    step.target = target;
    std::memcpy(step.to.data(), &to, sizeof to);
    step.seconds = seconds;
    step.ease = ease;
    return step;
}
// Any field: To::Field<&Image::fillAmount>(*bar, 0.5f, 0.65f)
template<auto field, class T, class V>
TweenStep Field(T& target, V to, float seconds, Ease ease = Ease::OutQuad)
{
    using Owner = decltype([]<class C, class F>(F C::*) -> C* { return nullptr; }(field));
    return Property<field, [](auto& of, V value) { of.*field = value; }>(static_cast<std::remove_pointer_t<Owner>&>(target), to, seconds, ease);
}
// Any number through a function.
TweenStep Number(double from, double to, float seconds, std::function<void(double)> set, Ease ease = Ease::OutQuad);

TweenStep Alpha(Graphic& graphic, float to, float seconds, Ease ease = Ease::OutQuad);
TweenStep Alpha(GroupAlpha& group, float to, float seconds, Ease ease = Ease::OutQuad);
TweenStep Color(Graphic& graphic, ::Color to, float seconds, Ease ease = Ease::OutQuad);
TweenStep Scale(GameObject& object, float to, float seconds, Ease ease = Ease::OutQuad);
TweenStep Scale(GameObject& object, Vec3 to, float seconds, Ease ease = Ease::OutQuad);
TweenStep Rotation(GameObject& object, float degrees, float seconds, Ease ease = Ease::OutQuad); // local, about z
TweenStep Position(GameObject& object, Vec3 to, float seconds, Ease ease = Ease::OutQuad);       // in the world
TweenStep Local(GameObject& object, Vec3 to, float seconds, Ease ease = Ease::OutQuad);
TweenStep LocalX(GameObject& object, float to, float seconds, Ease ease = Ease::OutQuad);
TweenStep LocalY(GameObject& object, float to, float seconds, Ease ease = Ease::OutQuad);
TweenStep Anchored(RectTransform& rect, Vec2 to, float seconds, Ease ease = Ease::OutQuad);
TweenStep AnchoredX(RectTransform& rect, float to, float seconds, Ease ease = Ease::OutQuad);
TweenStep AnchoredY(RectTransform& rect, float to, float seconds, Ease ease = Ease::OutQuad);
TweenStep Value(Slider& slider, float to, float seconds, Ease ease = Ease::OutQuad);
TweenStep HalfHeight(Camera& camera, float to, float seconds, Ease ease = Ease::OutQuad);

// Shakes the local position and ends where it began.
struct ShakeOptions {
    float strength = 1;
    int vibrations = 10;   // in a second
    float randomness = 90; // degrees, 0 shakes along one line
    bool fadesOut = true;
};
TweenStep Shake(GameObject& object, float seconds, ShakeOptions options = {});
}

#include "engine/Tween.h"
#include "engine/Context.h"
#include "engine/Loop.h"
#include "engine/Task.h"
#include "engine/Widgets.h"
#include <algorithm>
#include <numbers>

float Eased(Ease ease, float t)
{
    constexpr float quarter = std::numbers::pi_v<float> / 2, overshoot = 1.70158f;
    const float rest = 1 - t;
    switch (ease) {
    case Ease::Linear: return t;
    case Ease::InQuad: return t * t;
    case Ease::OutQuad: return 1 - rest * rest;
    case Ease::InOutQuad: return t < 0.5f ? 2 * t * t : 1 - 2 * rest * rest;
    case Ease::InCubic: return t * t * t;
    case Ease::OutCubic: return 1 - rest * rest * rest;
    case Ease::OutQuart: return 1 - rest * rest * rest * rest;
    case Ease::InSine: return 1 - std::cos(t * quarter);
    case Ease::OutSine: return std::sin(t * quarter);
    case Ease::InOutSine: return (1 - std::cos(t * 2 * quarter)) / 2;
    case Ease::InBack: return t * t * ((overshoot + 1) * t - overshoot);
    case Ease::OutBack: return 1 - rest * rest * ((overshoot + 1) * rest - overshoot);
    }
    return t;
}

// --- playing ---------------------------------------------------------------------------------------------------------

struct Tween::Playing {
    std::vector<TweenStep> steps; // in order of their beginnings
    float lastAppended = 0, length = 0;
    double position = 0;
    Scope* scope = nullptr;
    Ease whole = Ease::Linear;
    Repeat repeat = Repeat::Anew;
    int loopsLeft = 1; // 0: without end
    bool isUnscaled = false, goesBack = false, isOver = false;
    std::uint64_t startFrame = 0;
    std::uint32_t life = 1; // rises when it ends, and all handles to it are void
    std::function<void()> onStep, onComplete;
};

class TweenPlayer {
public:
    using Playing = Tween::Playing;

    Playing& Add(Scope& scope)
    {
        if (unused.empty())
            unused.push_back(std::make_unique<Playing>());
        Playing& added = *running.emplace_back(std::move(unused.back()));
        unused.pop_back();
        added.scope = &scope;
        added.startFrame = GameTime::FrameCount();
        return added;
    }

    // What it holds is let go at the end of the next pass: one of its own functions may be running.
    void End(Playing& tween, std::function<void()> last = nullptr)
    {
        tween.life++;
        tween.isOver = true;
        if (last)
            Loop::Guard("Tween", last);
    }

    template<class F>
    void KillIf(F&& isMeant)
    {
        for (std::size_t i = 0; i < running.size(); i++)
            if (Playing& tween = *running[i]; !tween.isOver && isMeant(tween))
                End(tween);
    }

    void Run()
    {
        const std::size_t count = running.size(); // those that begin meanwhile wait for the next frame
        for (std::size_t i = 0; i < count; i++) {
            Playing& tween = *running[i];
            const double seconds = tween.isUnscaled ? GameTime::RealDelta() : GameTime::Delta();
            if (tween.isOver || seconds <= 0 || tween.startFrame == GameTime::FrameCount())
                continue;
            if (!Loop::Guard("Tween", [&] { Advance(tween, seconds); }) && !tween.isOver)
                End(tween);
        }
        std::size_t kept = 0;
        for (auto& tween : running) {
            if (!tween->isOver) {
                std::swap(running[kept++], tween);
                continue;
            }
            const std::uint32_t life = tween->life;
            std::vector<TweenStep> steps = std::move(tween->steps);
            steps.clear();
            *tween = {};
            tween->life = life;
            tween->steps = std::move(steps); // their memory serves again
            unused.push_back(std::move(tween));
        }
        running.resize(kept);
    }

    int Count() const
    {
        return static_cast<int>(std::count_if(running.begin(), running.end(), [](const auto& tween) { return !tween->isOver; }));
    }

private:
    void Advance(Playing& tween, double seconds)
    {
        tween.position += seconds;
        while (!tween.isOver) {
            const float reached = std::min(static_cast<float>(tween.position), tween.length);
            const float place = tween.whole == Ease::Linear || tween.length <= 0 ? reached : Eased(tween.whole, reached / tween.length) * tween.length;
            tween.goesBack ? ApplyBack(tween, tween.length - place) : Apply(tween, place);
            const bool isAtEnd = tween.position >= tween.length;
            if (isAtEnd && tween.loopsLeft != 1 && !tween.isOver) {
                tween.loopsLeft -= tween.loopsLeft > 0;
                tween.position = tween.length > 0 ? tween.position - tween.length : 0;
                BeginLoop(tween);
                if (tween.position > 0)
                    continue;
            }
            if (tween.onStep && !tween.isOver)
                tween.onStep();
            if (isAtEnd && tween.loopsLeft == 1 && tween.position >= tween.length && !tween.isOver)
                End(tween, std::move(tween.onComplete));
            break;
        }
    }

    void Apply(Playing& tween, float place)
    {
        for (std::size_t i = 0; i < tween.steps.size() && !tween.isOver; i++) {
            TweenStep& step = tween.steps[i];
            if (step.begin > place)
                break;
            if (step.isOver)
                continue;
            const float share = step.seconds > 0 ? std::min(1.0f, (place - step.begin) / step.seconds) : 1;
            step.isOver = share == 1;
            Lead(tween, step, share);
        }
    }

    void ApplyBack(Playing& tween, float place)
    {
        for (std::size_t i = tween.steps.size(); i-- > 0 && !tween.isOver;)
            if (TweenStep& step = tween.steps[i]; step.hasFrom && place < step.begin + step.seconds)
                Lead(tween, step, std::max(0.0f, (place - step.begin) / step.seconds));
    }

    void BeginLoop(Playing& tween)
    {
        if (tween.repeat == Tween::Repeat::Back)
            tween.goesBack = !tween.goesBack;
        for (std::size_t i = tween.steps.size(); i-- > 0 && !tween.isOver;) {
            TweenStep& step = tween.steps[i];
            step.isOver = false;
            if (tween.repeat == Tween::Repeat::Anew)
                Lead(tween, step, 0);
            if (tween.repeat != Tween::Repeat::Onward)
                continue;
            for (std::size_t n = 0; n < step.to.size() && !step.shake; n++)
                step.to[n] += step.to[n] - std::exchange(step.from[n], step.to[n]);
            step.callTo += step.callTo - std::exchange(step.callFrom, step.callTo);
        }
    }

    static Vec2 ShakenTo(const TweenStep& step, float share)
    {
        const auto [strength, vibrations, randomness, fades] = step.to;
        const float along = share * vibrations;
        const auto corner = [&](int index) {
            if (index == 0 || index >= static_cast<int>(vibrations))
                return Vec2{};
            const std::uint32_t mixed = (step.shake + index) * 2654435761u;
            const float turn = (index * 180 + randomness * ((mixed >> 16) / 32768.0f - 1)) * std::numbers::pi_v<float> / 180;
            return Vec2{ std::cos(turn), std::sin(turn) } * (strength * (fades > 0 ? 1 - index / vibrations : 1));
        };
        const int index = static_cast<int>(along);
        return Lerp(corner(index), corner(index + 1), along - index);
    }

    void Lead(Playing& tween, TweenStep& step, float share)
    {
        if (step.call) {
            step.hasFrom = true;
            return step.call(Lerp(step.callFrom, step.callTo, static_cast<double>(Eased(step.ease, share))));
        }
        if (!step.target)
            return End(tween);
        if (!std::exchange(step.hasFrom, true))
            step.from = step.property->get(*step.target);
        TweenStep::Values values = step.from;
        if (step.shake) {
            const Vec2 shaken = ShakenTo(step, share);
            values[0] += shaken.x, values[1] += shaken.y;
        } else {
            const float eased = Eased(step.ease, share);
            for (std::size_t i = 0; i < values.size(); i++)
                values[i] = Lerp(step.from[i], step.to[i], eased);
        }
        step.property->set(*step.target, values);
    }

    std::vector<std::unique_ptr<Playing>> running, unused; // the running ones in order of their start
};

static const Loop::Part tweens{ Loop::Place::Tweens, [] { State<TweenPlayer>().Run(); } };

// --- building --------------------------------------------------------------------------------------------------------

Tween Tween::Start(Scope& scope)
{
    if (!std::exchange(scope.endsTweens, true))
        scope.OnEnd([&scope] {
            scope.endsTweens = false;
            State<TweenPlayer>().KillIf([&](const Playing& tween) { return tween.scope == &scope; });
        });
    Tween made;
    made.playing = &State<TweenPlayer>().Add(scope);
    made.life = made.playing->life;
    return made;
}

Tween::Playing* Tween::Find() const { return playing && playing->life == life ? playing : nullptr; }

Tween& Tween::Add(float begin, TweenStep step)
{
    if (Playing* tween = Find()) {
        step.begin = begin + step.delay;
        tween->length = std::max(tween->length, step.begin + step.seconds);
        const auto later =
            std::upper_bound(tween->steps.begin(), tween->steps.end(), step.begin, [](float at, const TweenStep& other) { return at < other.begin; });
        tween->steps.insert(later, std::move(step));
    }
    return *this;
}

Tween& Tween::Append(TweenStep step)
{
    if (Playing* tween = Find())
        Add(tween->lastAppended = tween->length, std::move(step));
    return *this;
}

Tween& Tween::Join(TweenStep step) { return Find() ? Add(playing->lastAppended, std::move(step)) : *this; }
Tween& Tween::Insert(float at, TweenStep step) { return Add(at, std::move(step)); }

Tween& Tween::Interval(float seconds)
{
    if (Playing* tween = Find()) {
        tween->lastAppended = tween->length;
        tween->length += seconds;
    }
    return *this;
}

Tween& Tween::Loops(int count, Repeat repeat)
{
    if (Playing* tween = Find()) {
        tween->loopsLeft = std::max(count, 0);
        tween->repeat = repeat;
    }
    return *this;
}

Tween& Tween::Unscaled()
{
    if (Find())
        playing->isUnscaled = true;
    return *this;
}
Tween& Tween::Whole(Ease ease)
{
    if (Find())
        playing->whole = ease;
    return *this;
}
Tween& Tween::OnStep(std::function<void()> action)
{
    if (Find())
        playing->onStep = std::move(action);
    return *this;
}
Tween& Tween::OnComplete(std::function<void()> action)
{
    if (Find())
        playing->onComplete = std::move(action);
    return *this;
}

void Tween::Kill()
{
    if (Playing* tween = Find())
        State<TweenPlayer>().End(*tween);
}

void Tween::KillAll(const Referable& of)
{
    State<TweenPlayer>().KillIf([&](const Playing& tween) {
        return std::any_of(tween.steps.begin(), tween.steps.end(), [&](const TweenStep& step) { return step.target.Get() == &of; });
    });
}

int Tween::Count() { return State<TweenPlayer>().Count(); }

// --- what can be led where -------------------------------------------------------------------------------------------

TweenStep To::Number(double from, double to, float seconds, std::function<void(double)> set, Ease ease)
{
    TweenStep step;
    step.call = std::move(set);
    step.callFrom = from, step.callTo = to;
    step.seconds = seconds;
    step.ease = ease;
    return step;
}

TweenStep To::Shake(GameObject& object, float seconds, ShakeOptions options)
{
    TweenStep step = Local(object, {}, seconds);
    step.to = { options.strength, std::max(1.0f, std::round(options.vibrations * seconds)), options.randomness, options.fadesOut ? 1.0f : 0.0f };
    step.shake = static_cast<std::uint32_t>(GameTime::FrameCount()) * 97 + 1;
    return step;
}

#define LED(Name, Target, Type, get, set)                                                                             \
    TweenStep To::Name(Target& target, Type to, float seconds, Ease ease)                                             \
    {                                                                                                                 \
        return Property<[](Target& of) -> Type { return get; }, [](Target& of, Type value) { set; }>(target, to, seconds, ease); \
    }
LED(Alpha, Graphic, float, of.color.a, of.SetAlpha(value))
LED(Alpha, GroupAlpha, float, of.alpha, of.alpha = value)
LED(Color, Graphic, ::Color, of.color, of.color = value)
LED(Scale, GameObject, Vec3, of.LocalScale(), of.SetLocalScale(value))
LED(Rotation, GameObject, float, of.LocalRotation().z, of.SetLocalRotation({ of.LocalRotation().x, of.LocalRotation().y, value }))
LED(Position, GameObject, Vec3, of.Position(), of.SetPosition(value))
LED(Local, GameObject, Vec3, of.LocalPosition(), of.SetLocalPosition(value))
LED(LocalX, GameObject, float, of.LocalPosition().x, of.SetLocalPosition({ value, of.LocalPosition().y, of.LocalPosition().z }))
LED(LocalY, GameObject, float, of.LocalPosition().y, of.SetLocalPosition({ of.LocalPosition().x, value, of.LocalPosition().z }))
LED(Anchored, RectTransform, Vec2, of.AnchoredPosition(), of.SetAnchoredPosition(value))
LED(AnchoredX, RectTransform, float, of.AnchoredPosition().x, of.SetAnchoredPosition({ value, of.AnchoredPosition().y }))
LED(AnchoredY, RectTransform, float, of.AnchoredPosition().y, of.SetAnchoredPosition({ of.AnchoredPosition().x, value }))
LED(Value, Slider, float, of.Value(), of.SetValue(value))
LED(HalfHeight, Camera, float, of.halfHeight, of.halfHeight = value)

TweenStep To::Scale(GameObject& object, float to, float seconds, Ease ease) { return Scale(object, Vec3{ to, to, to }, seconds, ease); }

#include "engine/UIAnimator.h"
#include "engine/Graphic.h"
#include "engine/RectTransform.h"
#include <algorithm>

COMPONENT(UIAnimator)

void UIAnimator::OnCreated()
{
    const RectTransform* rect = Object().Rect();
    rest = rect ? Vec3(rect->AnchoredPosition()) : Object().LocalPosition();
    restScale = Object().LocalScale();
    if (const auto* graphic = Get<Graphic>())
        restAlpha = graphic->color.a;
}

void UIAnimator::Restart()
{
    Show(0);
    Play();
}

void UIAnimator::Show(float time)
{
    // What doesn't move here may be led by others.
    if (alpha.keys.size() > 1) {
        if (auto* group = Get<GroupAlpha>())
            group->alpha = alpha.At(time);
        else if (auto* graphic = Get<Graphic>())
            graphic->SetAlpha(restAlpha * alpha.At(time));
    }
    const Vec3 place = rest + Vec3{ x.At(time), y.At(time) };
    if (x.keys.size() + y.keys.size() > 2)
        Object().Rect() ? Object().Rect()->SetAnchoredPosition(place.XY()) : Object().SetLocalPosition(place);
    if (scale.keys.size() > 1)
        Object().SetLocalScale(restScale * scale.At(time));
    if (turn.keys.size() > 1)
        Object().SetLocalRotation({ 0, 0, turn.At(time) });
}

LifeTask UIAnimator::Play()
{
    float end = 0;
    for (const Curve* curve : { &alpha, &x, &y, &scale, &turn })
        end = curve->keys.empty() ? end : std::max(end, curve->keys.back().time);
    const int own = ++plays;
    for (float time = 0; time < end;) {
        co_await GameTime::NextFrame();
        if (own != plays)
            co_return;
        time += static_cast<float>(isUnscaled ? GameTime::RealDelta() : GameTime::Delta());
        Show(std::min(time, end));
        if (time >= end && isLooping)
            time -= end;
    }
}

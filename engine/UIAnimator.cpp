#include "engine/UIAnimator.h"
#include "engine/Graphic.h"
#include "engine/RectTransform.h"
#include <algorithm>

COMPONENT(UIAnimator)

void UIAnimator::OnCreated()
{
    rest = Object().LocalPosition();
    restScale = Object().LocalScale();
}

void UIAnimator::Restart()
{
    Show(0);
    Play();
}

void UIAnimator::Show(float time)
{
    if (auto* group = Get<GroupAlpha>())
        group->alpha = alpha.At(time);
    else if (auto* graphic = Get<Graphic>())
        graphic->SetAlpha(alpha.At(time));
    Object().SetLocalPosition(rest + Vec3{ x.At(time), y.At(time) });
    Object().SetLocalScale(restScale * scale.At(time));
}

LifeTask UIAnimator::Play()
{
    float end = 0;
    for (const Curve* curve : { &alpha, &x, &y, &scale })
        end = curve->keys.empty() ? end : std::max(end, curve->keys.back().time);
    const int own = ++plays;
    for (float time = 0; time < end;) {
        co_await GameTime::NextFrame();
        if (own != plays)
            co_return;
        time += static_cast<float>(GameTime::Delta());
        Show(std::min(time, end));
        if (time >= end && isLooping)
            time -= end;
    }
}

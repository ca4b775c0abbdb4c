#include "framework/SlideMotion.h"
#include "engine/RectTransform.h"
#include "engine/Tween.h"

COMPONENT(SlideMotion)

void SlideMotion::From(float distance)
{
    constexpr float seconds = 0.14f;
    RectTransform* rect = Object().Rect();
    if (!rect || !IsActive())
        return;
    if (!rest)
        rest = rect->AnchoredPosition();
    Tween::KillAll(*rect);
    rect->SetAnchoredPosition(*rest + Vec2{ distance, 0 });
    Tween::Start(Shown()).Append(To::AnchoredX(*rect, rest->x, seconds)).Unscaled();
}

void SlideMotion::OnDisabled()
{
    if (rest)
        Object().Rect()->SetAnchoredPosition(*rest);
}

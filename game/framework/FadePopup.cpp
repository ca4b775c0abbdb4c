#include "framework/FadePopup.h"

POPUP(FadePopup)

// Leads the alpha from what it is after the first wait to `to`, exactly.
Task<Wait> FadePopup::Fade(Ref<FadePopup> self, float to, FadeOptions options)
{
    if (co_await GameTime::LastPhase(options.token) == Wait::Cancelled)
        co_return Wait::Cancelled;
    const Color start = self ? self->fadeImage->color : Color{};
    for (double time = 0; self && time < options.duration; time += GameTime::Delta()) {
        self->fadeImage->color = start.WithAlpha(Lerp(start.a, to, static_cast<float>(time / options.duration)));
        if (co_await GameTime::LastPhase(options.token) == Wait::Cancelled)
            co_return Wait::Cancelled;
    }
    if (self)
        self->fadeImage->SetAlpha(to);
    co_return Wait::Done;
}

Task<bool> FadePopup::FadeOut(Ref<FadePopup> self, FadeOptions options)
{
    if (options.duration <= 0) {
        self->fadeImage->color = { 0, 0, 0, 1 };
        co_return false;
    }
    if (options.isSetAlphaReset)
        self->fadeImage->color = { 0, 0, 0, 0 };
    const Wait end = co_await Fade(self, 1, options);
    if (end == Wait::Cancelled && self)
        self->HideCurtain();
    co_return end == Wait::Cancelled;
}

Task<bool> FadePopup::FadeIn(Ref<FadePopup> self, FadeOptions options)
{
    Wait end = Wait::Done;
    if (options.duration > 0) {
        if (options.isSetAlphaReset)
            self->fadeImage->color = { 0, 0, 0, 1 };
        end = co_await Fade(self, 0, options);
    }
    if (self)
        self->HideCurtain();
    co_return end == Wait::Cancelled;
}

#include "framework/SuccessMotion.h"
#include "framework/UIUtils.h"

COMPONENT(SuccessMotion)

void SuccessMotion::Play(const std::string& gain, Color light)
{
    constexpr float shineSeconds = 0.25f, riseSeconds = 0.5f, fadeSeconds = 0.2f, height = 60;
    if (!IsActive())
        return;
    if (Object().Parent())
        UIUtils::Jump(*Object().Parent());
    shine.Kill();
    const Color colors[] = { light, {} };
    Graphic* const lights[] = { halo.Get(), spark.Get() };
    for (std::size_t i = 0; i < std::size(lights); i++) {
        lights[i]->color = colors[i];
        lights[i]->Object().SetActive(true);
    }
    shine =
        Tween::Start(Shown())
            .Append(To::Alpha(*halo, 0, shineSeconds, Ease::InQuad))
            .Join(To::Alpha(*spark, 0, shineSeconds, Ease::InQuad))
            .OnComplete([this] { halo->Object().SetActive(false), spark->Object().SetActive(false); })
            .Unscaled();
    if (gain.empty())
        return;
    rise.Kill();
    gainText->SetText(gain);
    gainText->SetAlpha(1);
    gainText->Object().SetActive(true);
    gainText->Object().Rect()->SetAnchoredPosition({});
    rise = Tween::Start(Shown())
               .Append(To::AnchoredY(*gainText->Object().Rect(), height, riseSeconds))
               .Insert(riseSeconds - fadeSeconds, To::Alpha(*gainText, 0, fadeSeconds))
               .OnComplete([this] { gainText->Object().SetActive(false); })
               .Unscaled();
}

void SuccessMotion::OnDisabled()
{
    for (Graphic* each : { halo.Get(), spark.Get(), static_cast<Graphic*>(gainText.Get()) })
        each->Object().SetActive(false);
}

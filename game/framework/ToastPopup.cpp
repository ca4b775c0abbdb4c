#include "framework/ToastPopup.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/SoundManager.h"
#include "framework/Windows.h"
#include <algorithm>

POPUP(ToastPopup)
COMPONENT(FloatingText)

Task<Ref<ToastPopup>> ToastPopup::CreatePopup(std::string localId, ToastOptions options)
{
    const Ref<ToastPopup> toast = co_await Shared<ToastPopup>();
    toast->SetInfo(localId, options);
    co_return toast;
}

void ToastBase::OnSetUp()
{
    CommonPopup::OnSetUp();
    if (!canvasGroup)
        canvasGroup = &rectTransform->Object().GetOrAdd<GroupAlpha>();
}

void ToastBase::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::PopupShow, { this, &ToastBase::OnPopup });
    EventUtils::Listen(Shown(), EventName::PopupHide, Handler<CommonPopup&>([this](CommonPopup& popup) {
        constexpr std::uint64_t moment = 20; // frames: one that closes sooner has told why
        const bool hasLeft = refusedStroke->IsActive() && IsWindow(popup) && GameTime::FrameCount() > toldInFrame + moment;
        if (hasLeft || (IsPage(popup) && rectTransform->AnchorMin().y == 1)) // else it would cover what he comes back to, as the boss's life
            EndEarly();
    }));
}

// What opens behind it hasn't been opened by the player. The road's own curtain leaves him the menus.
static bool IsCurtainDown()
{
    const GameObject* road = UIUtils::FindDepthParent(UIUtils::DEPTH_10);
    return std::ranges::any_of(PopupManager::Instance()->Popups(),
        [road](const auto& popup) { return popup && popup->KindName() == "FadePopup" && popup->Object().IsActive() && popup->Object().Parent() != road; });
}

// What is told along with a window, as what a purchase brings besides its goods, stays to be read, and so does why a fight has ended when its
// screen comes back behind the curtain. But a refusal is told once: a message has better words for it.
void ToastBase::OnPopup(CommonPopup& popup)
{
    const bool isExplained = refusedStroke->IsActive() && popup.KindName() == "ConfirmPopup";
    const bool isToldAlong = GameTime::FrameCount() == toldInFrame || IsCurtainDown();
    if (IsWindow(popup) && (isExplained || !isToldAlong))
        EndEarly();
}

void ToastBase::OnFrame()
{
    if (refusedStroke->IsActive() && GameTime::FrameCount() > toldInFrame && (Input::IsPointerDown() || Input::IsBackDown()))
        isPassedOver = true;
    if (isPassedOver && GameTime::RealSeconds() >= readAt)
        EndEarly();
}

void ToastBase::EndEarly()
{
    if (!isNews)
        Object().SetActive(false);
}

void ToastBase::SetInfo(const std::string& localId, const ToastOptions& options)
{
    const std::string text = LocalUtils::GetLocalText(localId);
    constexpr double perLetter = 0.045, least = 1, most = 2.8; // seconds; of dense scripts each letter counts more, as its bytes do
    toldInFrame = GameTime::FrameCount();
    readAt = GameTime::RealSeconds() + std::clamp(perLetter * static_cast<double>(text.size()), least, most);
    isPassedOver = false;
    isNews = options.isNews;
    Object().MoveToLast(); // a window may have opened since the last one
    toastText->SetText(text);
    doneStroke->SetActive(options.isDone);
    refusedStroke->SetActive(!options.isDone);
    sound = options.soundLocalId;
    Sound().Forget();
    options.place.Put(*rectTransform);
    KeepApart();
    rectTransform->Object().SetLocalScale({ 0, 0, 0 });
    canvasGroup->alpha = 0;

    constexpr float popIn = 0.3f, rise = 2.5f, fadeIn = 0.15f, fadeOut = 0.5f;
    seq.Kill();
    seq = Tween::Start(Shown())
              .Append(To::Scale(rectTransform->Object(), 1, popIn, Ease::OutBack))
              .Join(To::Alpha(*canvasGroup, 1, fadeIn))
              .Append(To::AnchoredY(*rectTransform, rectTransform->AnchoredPosition().y + drift, rise))
              .Join(To::Alpha(*canvasGroup, 0, fadeOut).After(rise - fadeOut))
              .OnComplete([this] { Object().SetActive(false); });
}

// With the frame in which it is seen: one that a better word replaced at once would be heard for nothing.
LifeTask ToastBase::Sound()
{
    co_await GameTime::NextFrame();
    if (const Name heard = std::exchange(sound, Name()))
        SoundManager::PlayUI(heard);
}

void ToastBase::KeepApart()
{
    constexpr float gap = 12;
    place = rectTransform->World();
    for (const auto& popup : PopupManager::Instance()->Popups()) {
        auto* other = dynamic_cast<ToastBase*>(popup.Get());
        if (!other || other == this || !other->IsActive() || !place.Overlaps(other->place))
            continue;
        if (other->toldInFrame != toldInFrame) {
            other->Object().SetActive(false);
            continue;
        }
        const float up = other->place.Max().y + gap - place.y;
        rectTransform->SetAnchoredPosition(rectTransform->AnchoredPosition() + Vec2{ 0, up });
        place.y += up;
    }
}

// On a text that explains something: a line would cover it.
class EndsToasts : public Component {
public:
    void OnEnabled() override
    {
        for (const auto& popup : PopupManager::Instance()->Popups())
            if (auto* toast = dynamic_cast<ToastBase*>(popup.Get()))
                toast->Object().SetActive(false);
    }
    FIELDS(Component)
};
COMPONENT(EndsToasts)

// Beside a label it moves that one, unless the template names another.
void FloatingText::OnSetUp()
{
    floatingRT = floatingRT ? floatingRT : Ref(Object().Rect());
    text = text ? text : Ref(Get<Label>());
    canvasGroup = canvasGroup ? canvasGroup : Ref(Get<GroupAlpha>());
}

void FloatingText::SetInfo(const std::string& next)
{
    if (!floatingRT)
        return Object().SetActive(false);
    if (!next.empty() && text)
        text->SetText(next);
    floatingRT->SetAnchoredPosition({});
    Tween::KillAll(*floatingRT);
    Tween::Start(Shown()).Append(To::AnchoredY(*floatingRT, speed * duration, duration, Ease::OutCubic)).OnComplete([this] { Object().SetActive(false); });
    if (!canvasGroup)
        return;
    canvasGroup->alpha = 1;
    Tween::KillAll(*canvasGroup);
    Tween::Start(Shown()).Append(To::Alpha(*canvasGroup, 0, fadeInTime).After(duration - fadeInTime));
}

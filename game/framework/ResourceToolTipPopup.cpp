#include "framework/ResourceToolTipPopup.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/Windows.h"

POPUP(ResourceToolTipPopup)

Task<Ref<ResourceToolTipPopup>> ResourceToolTipPopup::CreatePopup(std::string localId, std::string desc, Vec3 position, std::string_view depth, float away)
{
    if (auto* shown = PopupManager::Instance()->FindPopup<ResourceToolTipPopup>())
        shown->HidePopup();
    co_await GameTime::NextFrame();
    const Ref<ResourceToolTipPopup> popup = co_await PopupManager::CreatePopup<ResourceToolTipPopup>(depth);
    if (popup) {
        popup->away = away;
        popup->isBeside = false;
        popup->SetInfo(localId, desc, position);
    }
    co_return popup;
}

Task<Ref<ResourceToolTipPopup>> ResourceToolTipPopup::CreatePopupBeside(std::string localId, std::string desc, const GameObject& tapped, std::string_view depth)
{
    const LifeRef<const GameObject> shown = &tapped;
    const Box place = tapped.Rect()->World();
    const Ref<ResourceToolTipPopup> popup = co_await CreatePopup(std::move(localId), std::move(desc), place.Middle(), depth, place.height / 2);
    if (popup) {
        popup->tapped = shown;
        popup->isBeside = true;
    }
    co_return popup;
}

void ResourceToolTipPopup::SetInfo(const std::string& localId, const std::string& desc, Vec3 position)
{
    nameText->Object().SetActive(true);
    nameText->SetText(LocalUtils::GetLocalText(localId));
    const std::string text = LocalUtils::GetLocalText(desc);
    const bool isFinished = text.find("{0}") == text.npos && text.find("(#") == text.npos;
    descText->SetText(isFinished ? text : "");
    PlaceAt(position);
}

void ResourceToolTipPopup::SetInfo(const std::string& desc, Vec3 position)
{
    nameText->Object().SetActive(false);
    descText->SetText(desc);
    PlaceAt(position);
}

void ResourceToolTipPopup::PlaceAt(Vec3 position)
{
    UIUtils::Refresh(pivotRectTransform->Object());
    constexpr float tailLength = 28, fromCorner = 72, edge = 20; // of the tail, and of the screen
    const Box screen = Object().Rect()->World();
    const bool isRight = position.x > 0;
    // Buttons stand below what they are about, so it lies above that, unless there is no room.
    const bool isBelow = position.y + away + tailLength + pivotRectTransform->World().height > screen.Max().y - edge;
    const float distance = (away + tailLength) * (isBelow ? -1 : 1);
    rectTransform->Object().SetPosition(position);
    pivotRectTransform->SetPivot({ isRight ? 1.0f : 0.0f, isBelow ? 1.0f : 0.0f });
    pivotRectTransform->SetAnchoredPosition({ isRight ? fromCorner : -fromCorner, distance });
    // Near the edge it stays inside, and the tail still points there.
    const Box box = pivotRectTransform->World();
    const float inside = std::clamp(box.x, screen.x + edge, std::max(screen.x + edge, screen.Max().x - edge - box.width));
    pivotRectTransform->SetAnchoredPosition(pivotRectTransform->AnchoredPosition() + Vec2{ inside - box.x, 0 });
    tail->SetAnchoredPosition({ 0, distance });
    tail->Object().SetLocalScale({ 1, isBelow ? -1.0f : 1.0f, 1 });
    CloseLater();
}

LifeTask ResourceToolTipPopup::CloseLater()
{
    closing.Renew();
    if (co_await GameTime::Delay(duration, closing.Token()) == Wait::Done)
        HidePopup();
}

void ResourceToolTipPopup::HidePopup() { PopupManager::Instance()->HidePopup(this, { .sendHidePopupEvent = false }); }
void ResourceToolTipPopup::OnEnabled()
{
    for (const EventName change : { EventName::PopupShow, EventName::PopupHide })
        EventUtils::Listen(Shown(), change, { this, &ResourceToolTipPopup::OnPopup });
}

// In a list that was pushed on it would explain another thing.
void ResourceToolTipPopup::OnFrame()
{
    if (!isBeside)
        return;
    const Vec2 place = rectTransform->Object().Position().XY();
    if (!tapped || !tapped->IsActive() || (tapped->Rect()->World().Middle() - place).Length() > away)
        HidePopup();
}

void ResourceToolTipPopup::OnPopup(CommonPopup& popup)
{
    if (&popup != this && IsWindow(popup))
        HidePopup();
}

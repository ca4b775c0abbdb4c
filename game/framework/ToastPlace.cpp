#include "framework/ToastPlace.h"
#include "engine/Canvas.h"
#include "engine/Context.h"
#include "engine/Drawing.h"
#include "engine/Graphic.h"
#include "engine/Input.h"
#include "engine/Layout.h"
#include "framework/UIButton.h"
#include <algorithm>
#include <vector>

COMPONENT(StaysInSight)

namespace {
struct KeptInSight {
    std::vector<const StaysInSight*> all;
};

// No page or window lies over it.
bool IsInSight(const GameObject& element)
{
    const Vec2 middle = element.GetInParents<Canvas>()->ToPixels().Point(element.Rect()->World().Middle());
    const Graphic* touched = Drawing::Touched(middle);
    return touched && touched->Object().IsBelow(element);
}
}

void StaysInSight::OnEnabled() { State<KeptInSight>().all.push_back(this); }
void StaysInSight::OnDisabled() { std::erase(State<KeptInSight>().all, this); }

// What is counted from below stands over a page's head on the usual screen. A taller one has more room further down, so it keeps its distance from above.
static ToastPlace OnThisScreen(ToastPlace place)
{
    constexpr float usualHeight = 1920;
    return place.anchorY == 0 ? ToastPlace{ 1, place.posY - usualHeight } : place;
}

// Above the button that he has just pressed: he wants to see it, and may press it again. A card or a picture is large enough to be covered in part.
static void KeepOffPressed(RectTransform& toast)
{
    constexpr float gap = 8, largest = 160;
    const Graphic* touched = Drawing::Touched(Input::PointerPixels());
    const UIButton* button = touched ? touched->Object().GetInParents<UIButton>() : nullptr;
    const Box area = toast.World(), pressed = button ? button->Object().Rect()->World() : Box();
    const float up = pressed.Max().y + gap - area.y, top = toast.Object().GetInParents<Canvas>()->Object().Rect()->World().Max().y;
    if (pressed.height <= largest && pressed.Overlaps(area) && area.Max().y + up < top)
        toast.SetAnchoredPosition(toast.AnchoredPosition() + Vec2{ 0, up });
}

void ToastPlace::Put(RectTransform& toast) const
{
    constexpr float gap = 36; // it drifts upwards
    const ToastPlace place = OnThisScreen(*this);
    toast.SetAnchors({ 0.5f, place.anchorY }, { 0.5f, place.anchorY });
    toast.SetAnchoredPosition({ 0, place.posY });
    toast.Object().SetLocalScale({ 1, 1, 1 });
    Layout::RebuildNow(toast.Object());
    KeepOffPressed(toast);

    std::vector<Box> kept;
    for (const StaysInSight* one : State<KeptInSight>().all)
        if (IsInSight(one->Object()))
            kept.push_back(one->Object().Rect()->World());
    std::ranges::sort(kept, std::greater(), &Box::y); // from above
    for (const Box& one : kept)
        if (const Box area = toast.World(); one.Overlaps({ area.x, area.y, area.width, area.height + gap }))
            toast.SetAnchoredPosition(toast.AnchoredPosition() - Vec2{ 0, area.Max().y + gap - one.y });
}

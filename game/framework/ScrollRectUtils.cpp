#include "framework/ScrollRectUtils.h"
#include "engine/Layout.h"
#include "framework/ClaimDisplay.h"
#include "framework/UIUtils.h"
#include <algorithm>
#include <cmath>

void ScrollRectUtils::ScrollToCenter_Vertical(ScrollView* sr, RectTransform* target, float extraOffsetPx)
{
    if (!sr || !target || !sr->content)
        return;
    RectTransform& content = *sr->content;
    UIUtils::Refresh(content.Object());
    const RectTransform* viewport = sr->viewport ? sr->viewport.Get() : sr->Object().Rect();
    const RectTransform* parent = content.Object().Parent() ? content.Object().Parent()->Rect() : nullptr;
    if (!viewport || !parent)
        return;
    const float way = target->World().Middle().y - viewport->World().Middle().y - extraOffsetPx;
    const float delta = parent->Object().World().Inverse().Vector({ 0, way }).y;
    const RangeY range = GetClampRangeY(&content, viewport, parent);
    const Vec2 place = content.AnchoredPosition();
    content.SetAnchoredPosition({ place.x, std::clamp(place.y - delta, range.low, range.high) });
    sr->StopMovement();
}

void ScrollRectUtils::ScrollToStart(const Component& entries)
{
    if (ScrollView* list = entries.Object().GetInParents<ScrollView>())
        list->SetNormalizedPosition({ 0, 1 });
    ScrollToClaim(entries);
}

void ScrollRectUtils::ScrollToClaim(const Component& entries)
{
    auto rewards = entries.Object().GetAllInChildren<ClaimDisplay>();
    std::erase_if(rewards, [](const ClaimDisplay* reward) { return !reward->IsClaimable(); });
    ScrollView* list = entries.Object().GetInParents<ScrollView>();
    if (rewards.empty() || !list)
        return;
    UIUtils::Refresh(list->content->Object());
    if (std::ranges::none_of(rewards, [=](const ClaimDisplay* reward) { return IsWellInSight(*list, *reward->Object().Rect()); }))
        ScrollToCenter_Vertical(list, rewards.front()->Object().Rect());
}

static constexpr float well = 0.3f; // in sight: a share of the view, from its middle
bool ScrollRectUtils::IsWellInSight(const ScrollView& view, const RectTransform& target)
{
    const Box seen = view.viewport->World();
    return std::abs(target.World().Middle().y - seen.Middle().y) <= well * seen.height;
}

void ScrollRectUtils::ScrollIntoView_Vertical(ScrollView& view, RectTransform& target)
{
    constexpr float clearly = 0.2f;
    const Box seen = view.viewport->World();
    if (!IsWellInSight(view, target))
        ScrollToCenter_Vertical(&view, &target, std::copysign(clearly * seen.height, target.World().Middle().y - seen.Middle().y));
}

void ScrollRectUtils::AlignToRow(ScrollView& view)
{
    const auto& grid = *view.content->Object().Get<GridLayout>();
    const float row = grid.CellSize().y + grid.Spacing().y, edge = grid.Padding().top - grid.Spacing().y; // just below the row before
    const Vec2 place = view.content->AnchoredPosition();
    const RangeY range = GetClampRangeY(view.content.Get(), view.viewport.Get(), view.content->Object().Parent()->Rect());
    if (place.y > range.high - 0.5f) // the last row is seen whole
        return;
    const float rows = std::round((place.y - range.low - edge) / row);
    view.content->SetAnchoredPosition({ place.x, rows < 1 ? range.low : std::min(range.low + rows * row + edge, range.high) });
}

void ScrollRectUtils::ScrollToCenter_Horizontal(ScrollView& view, const RectTransform& target)
{
    UIUtils::Refresh(view.content->Object());
    const float hidden = view.content->Size().x - view.viewport->Size().x;
    if (hidden <= 0)
        return;
    const Box all = view.content->World();
    const float middle = (target.World().Middle().x - all.x) / all.width * view.content->Size().x;
    view.SetNormalizedPosition({ std::clamp((middle - view.viewport->Size().x / 2) / hidden, 0.0f, 1.0f), 0 });
}

void ScrollRectUtils::ScrollIntoView_Horizontal(ScrollView& view, const RectTransform& target, float rim)
{
    UIUtils::Refresh(view.content->Object());
    const Box own = target.World(), seen = view.viewport->World();
    const float hidden = view.content->World().width - seen.width;
    const float way = std::max(own.Max().x + rim - seen.Max().x, 0.0f) + std::min(own.x - rim - seen.x, 0.0f);
    if (hidden > 0 && way != 0)
        view.SetNormalizedPosition({ std::clamp(view.NormalizedPosition().x + way / hidden, 0.0f, 1.0f), 0 });
}

ScrollRectUtils::RangeY ScrollRectUtils::GetClampRangeY(const RectTransform* content, const RectTransform* viewport, const RectTransform* parent)
{
    if (!content || !viewport || !parent)
        return {};
    const float y = content->AnchoredPosition().y;
    if (content->Size().y <= viewport->Size().y + 0.5f)
        return { y, y };
    const Affine toParent = parent->Object().World().Inverse();
    const Box all = content->World(), seen = viewport->World();
    const float top = y - toParent.Vector({ 0, all.Max().y - seen.Max().y }).y, bottom = y - toParent.Vector({ 0, all.Min().y - seen.Min().y }).y;
    return { std::min(top, bottom), std::max(top, bottom) };
}

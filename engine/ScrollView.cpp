#include "engine/ScrollView.h"
#include "engine/Layout.h"

COMPONENT(ScrollView)

namespace {
constexpr float dragDistance = 20;  // units until a touch becomes a drag
constexpr float fast = 150;         // units a second: a finger that comes down means to stop it
constexpr float slowing = 0.135f;   // what is left of the speed after a second
constexpr float returnTime = 0.08f; // seconds for about two thirds of the way back
}

void ScrollView::OnSetUp()
{
    if (!viewport)
        viewport = Object().Rect();
    if (!content && !viewport->Object().Children().empty()) // under a name of its own
        content = viewport->Object().Children().front()->Rect();
}

ScrollView::Beyond ScrollView::FindBeyond() const
{
    if (!content || !viewport)
        return {};
    const Box whole = content->World(), seen = viewport->World();
    const GameObject& space = *content->Object().Parent(); // in which the content moves
    return { space.ToLocal(seen.Min()) - space.ToLocal(whole.Min()), space.ToLocal(whole.Max()) - space.ToLocal(seen.Max()) };
}

static float Share(float low, float high, float whenSmaller) { return low + high > 0.5f ? std::clamp(low / (low + high), 0.0f, 1.0f) : whenSmaller; }

Vec2 ScrollView::NormalizedPosition() const
{
    const Beyond beyond = FindBeyond();
    return { Share(beyond.low.x, beyond.high.x, 0), Share(beyond.low.y, beyond.high.y, 1) };
}

void ScrollView::SetNormalizedPosition(Vec2 position)
{
    if (!content)
        return;
    Layout::RebuildNow(content->Object());
    velocity = {};
    Move(FindWay(position));
}

Vec2 ScrollView::FindWay(Vec2 position) const
{
    const Beyond beyond = FindBeyond();
    const auto way = [](float low, float high, float share, float whenSmaller) {
        return low + high > 0.5f ? low - (low + high) * share : whenSmaller > 0 ? -high : low;
    };
    return { isHorizontal ? way(beyond.low.x, beyond.high.x, position.x, 0) : 0, isVertical ? way(beyond.low.y, beyond.high.y, position.y, 1) : 0 };
}

void ScrollView::ReturnToStart()
{
    velocity = {};
    Move(FindWay({ 0, 1 }));
}

Vec2 ScrollView::Gap() const
{
    const Beyond beyond = FindBeyond();
    const auto back = [](float low, float high, bool startsHigh) {
        if (low + high <= 0) // smaller than the view: it lies at its beginning
            return startsHigh ? -high : low;
        return low < 0 ? low : high < 0 ? -high : 0;
    };
    return { isHorizontal ? back(beyond.low.x, beyond.high.x, false) : 0, isVertical ? back(beyond.low.y, beyond.high.y, true) : 0 };
}

// A list that has become shorter, or a larger window, would leave it above the view.
void ScrollView::OnLateFrame()
{
    if (!content || !viewport)
        return;
    const std::pair sizes{ content->Size(), viewport->Size() };
    if (std::exchange(known, sizes) != sizes && !isDragged)
        MoveInside();
}

void ScrollView::Move(Vec2 way)
{
    if (content && way != Vec2{})
        content->SetAnchoredPosition(content->AnchoredPosition() + way);
}

bool ScrollView::TakesDrag(const Pointer& pointer)
{
    const Vec2 way = pointer.position - pointer.start;
    const bool isSideways = std::abs(way.x) > std::abs(way.y), isStopped = way == Vec2{} && velocity.Length() > fast;
    const auto [low, high] = FindBeyond();
    const bool canMove = isSideways ? isHorizontal && low.x + high.x > 0.5f : isVertical && low.y + high.y > 0.5f;
    if (!content || (!isStopped && (way.Length() < dragDistance || !canMove)))
        return false;
    isDragged = true;
    velocity = {};
    return true;
}

void ScrollView::OnDrag(const Pointer& pointer)
{
    Vec2 way = pointer.moved * Vec2{ isHorizontal ? 1.0f : 0.0f, isVertical ? 1.0f : 0.0f };
    const float frame = static_cast<float>(std::max(GameTime::RealDelta(), 0.001));
    velocity = Lerp(velocity, way / frame, 0.5f);
    const Vec2 gap = Gap(); // beyond the end it follows ever less
    way = way * Vec2{ 1 / (1 + std::abs(gap.x) / 60), 1 / (1 + std::abs(gap.y) / 60) };
    Move(way);
}

void ScrollView::OnDragEnd(const Pointer&)
{
    isDragged = false;
    Glide();
}

bool ScrollView::TakesWheel(const Pointer&, float steps)
{
    if (!content || !(isVertical || isHorizontal))
        return false;
    velocity = {};
    Move(isVertical ? Vec2{ 0, -steps * wheelStep } : Vec2{ steps * wheelStep, 0 });
    Move(Gap());
    return true;
}

LifeTask ScrollView::Glide()
{
    const int own = ++glides;
    while (own == glides && !isDragged) {
        const float frame = static_cast<float>(GameTime::RealDelta());
        Move(velocity * frame);
        const Vec2 gap = Gap();
        if (gap != Vec2{})
            velocity = velocity * std::exp(-frame / returnTime);
        Move(gap.Length() < 0.5f ? gap : gap * (1 - std::exp(-frame / returnTime)));
        velocity = velocity * std::pow(slowing, frame);
        if (velocity.Length() < 10) {
            velocity = {};
            if (gap.Length() < 0.5f)
                break;
        }
        co_await GameTime::NextFrame();
        if (Input::IsPointerDown()) // a finger stops it
            velocity = {};
    }
}

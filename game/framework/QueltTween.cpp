/*
 * Moves values over time and lays out children with the same means. Start and Init set the clock,
 * OnStep advances it each frame while isPlay is set, and GetRatio turns it into progress,
 * backwards if reversed. The SetValue methods put a result on graphics or a text. A grid computes
 * a slot for each active child and lets a position tween carry the child there.
 */
#include "framework/QueltTween.h"
#include "engine/Task.h"
#include "framework/GameUtils.h"

namespace QUELT {
COMPONENT(TweenFloatValue)
COMPONENT(TweenGauge)
COMPONENT(TweenSliderGauge)
COMPONENT(TweenShaderFloat)
COMPONENT(TweenSkeletonShaderFloat)
COMPONENT(UITweenAlpha)
COMPONENT(UITweenGroupAlpha)
COMPONENT(TweenNumber)
COMPONENT(TweenSpriteColor)
COMPONENT(UITweenColor)
COMPONENT(UITweenSize)
COMPONENT(TweenPosition)
COMPONENT(TweenScale)
COMPONENT(UITweenPosition)
COMPONENT(UITweenScale)
COMPONENT(TweenGrid)
COMPONENT(UITweenGrid)

void QueltTween::Start(bool reversed)
{
    currTime = 0;
    isPlay = true;
    isReverse = reversed;
}

void QueltTween::Init()
{
    currTime = 0;
    isPlay = false;
    isReverse = false;
    UpdateTween();
}

float QueltTween::GetRatio() const
{
    if (duration <= 0)
        return 0;
    // With a duration of 2 and currTime 0.5 this is 0.25, or 0.75 in reverse. It isn't limited to
    // 1: OnStep sets currTime back to the duration at the end.
    const float ratio = currTime / duration;
    return isReverse ? 1 - ratio : ratio;
}

void QueltTween::OnCreated()
{
    isPlay = playAutomatically;
    if (playAutomatically || needInitAwake)
        UpdateTween();
}

void QueltTween::OnEnabled()
{
    // Init also clears isPlay, so playing has to be switched on after it.
    if (needInitOnEnable || playOnEnable)
        Init();
    if (playOnEnable)
        isPlay = true;
}

void QueltTween::OnStep()
{
    if (!isPlay)
        return;
    currTime += static_cast<float>(isScaledTime ? GameTime::Delta() : GameTime::RealDelta());
    UpdateTween();
    if (currTime < duration)
        return;

    // A start from inside the callback doesn't count: the end of this play comes after it.
    if (callbackFinished)
        callbackFinished();
    isPlay = false;
    // The last frame mostly overshoots, say 0.51 of 0.5; the second update lands exactly on the
    // end value. Restarting comes last, or these lines would stop the new play.
    currTime = duration;
    UpdateTween();
    if (tweenType == TweenType::Ping_pong || tweenType == TweenType::Ping_pong_Auto)
        PingPongInit();
    if (tweenType == TweenType::Ping_pong_Auto || tweenType == TweenType::Loop)
        TweenForward();
}

void TweenShaderFloat::OnSetUp()
{
    // Images that are already assigned take precedence over the search.
    if (!images.empty())
        return;
    if (hasChildren)
        for (Graphic* image : Object().GetAllInChildren<Graphic>(GameObject::Hidden::Include))
            images.push_back(image);
    else if (auto* own = Get<Graphic>())
        images.push_back(own);
}

void TweenShaderFloat::SetValue(const float& value)
{
    for (const auto& image : images)
        if (image)
            image->flash = value;
}

void TweenNumber::SetValue(const long long& value)
{
    if (text)
        text->SetText(prefix + (addComma ? GameUtils::ComputeGameNumber(value) : std::to_string(value)) + postfix);
}

// --- grids -----------------------------------------------------------------------------------------------------------

void GridBase::ResetPosition()
{
    // Inactive children take no slot, so the others close up without a gap.
    std::vector<GameObject*> children;
    for (GameObject* child : Object().Children())
        if (child->IsActive())
            children.push_back(child);
    const int count = static_cast<int>(children.size());
    const Vec2 shift = alignment == Alignment::MIDDLE_CENTER && count ? Centre(count) : Vec2{};
    for (int i = 0; i < count; i++) {
        // With 3 columns child 4 gets row 1 and place 4 - 3 = 1 in it; below 1 column everything
        // stays in one row.
        const int row = column >= 1 ? i / column : 0;
        Vec2 slot{ static_cast<float>(i - row * column) * margin.x, static_cast<float>(row) * margin.y };
        if (column < 1)
            slot.x = static_cast<float>(i) * margin.x;
        if (alignment == Alignment::MIDDLE_RIGHT)
            slot = -slot;
        TweenVector3& tween = TweenOf(*children[i]);
        tween.from = {};
        // Three children in a row with margin 100 have slots 0, 100 and 200; a shift of 100
        // centres them at -100, 0 and 100.
        tween.to = slot - shift;
        tween.duration = duration;
        tween.tweenType = TweenType::Once;
        // Each call sends all children out from the local origin again, wherever they stood.
        children[i]->SetLocalPosition({});
        tween.TweenForward();
    }
}

Vec2 TweenGrid::Centre(int count) const { return margin * (static_cast<float>(count - 1) / 2); }
TweenVector3& TweenGrid::TweenOf(GameObject& child) const { return child.GetOrAdd<TweenPosition>(); }

Vec2 UITweenGrid::Centre(int count) const
{
    // A row that isn't full counts only its own children: 2 of 3 columns with margin 100 shift by
    // 50. Five children in 3 columns make two rows, as (5 - 1) / 3 is 1, so y shifts by half a
    // margin. `count` must not be 0, since it would become the divisor; ResetPosition sees to
    // that.
    const int columns = column >= 1 ? std::min(column, count) : count;
    return { margin.x * static_cast<float>(columns - 1) / 2, margin.y * static_cast<float>((count - 1) / columns) / 2 };
}

TweenVector3& UITweenGrid::TweenOf(GameObject& child) const
{
    if (child.Rect())
        child.Rect()->SetPivot(pivot);
    // A tween the child already has is used again, so repeated layouts don't pile up components.
    return child.GetOrAdd<UITweenPosition>();
}
}

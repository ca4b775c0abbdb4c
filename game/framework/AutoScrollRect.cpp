#include "framework/AutoScrollRect.h"
#include "engine/ScrollView.h"
#include "engine/Task.h"

COMPONENT(AutoScrollRect)

void AutoScrollRect::OnSetUp()
{
    if (!scrollRect)
        scrollRect = Get<ScrollView>();
    if (!contentTransform && scrollRect)
        contentTransform = scrollRect->content;
}

void AutoScrollRect::SetAuto(bool isAutoScroll, float slotsWidth, float scrollWidth)
{
    isAuto = isAutoScroll;
    if (scrollRect)
        scrollRect->SetOn(isAuto);
    isRightScroll = true;
    maxXPos = slotsWidth - scrollWidth;
    if (contentTransform)
        contentTransform->SetAnchoredPosition({});
}

void AutoScrollRect::OnFrame()
{
    if (!isAuto || !contentTransform)
        return;
    const float way = moveSpeed * static_cast<float>(GameTime::Delta());
    const Vec2 place = contentTransform->AnchoredPosition() + Vec2{ isRightScroll ? -way : way, 0 };
    contentTransform->SetAnchoredPosition(place);
    if (place.x < -maxXPos)
        isRightScroll = false;
    else if (place.x > 0)
        isRightScroll = true;
}

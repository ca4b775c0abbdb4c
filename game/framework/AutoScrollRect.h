#pragma once
#include "engine/RectTransform.h"

class ScrollView;

// Moves a strip that is wider than its view to its end and back, on and on.
class AutoScrollRect : public Component {
public:
    void SetAuto(bool isAutoScroll, float slotsWidth, float scrollWidth); // begins at the strip's start

    void OnSetUp() override;
    void OnFrame() override;
    FIELDS(Component, scrollRect, contentTransform, moveSpeed, isAuto, maxXPos, isRightScroll)

private:
    Ref<ScrollView> scrollRect; // can be moved by a finger as long as the strip moves
    Ref<RectTransform> contentTransform;
    float moveSpeed = 80; // units a second
    bool isAuto = false;
    float maxXPos = 0;          // how much the strip is wider
    bool isRightScroll = false; // towards its end: the contents move to the left
};

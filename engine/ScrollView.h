#pragma once
#include "engine/Input.h"
#include "engine/RectTransform.h"
#include "engine/Task.h"

// Moves its content under a finger or the wheel. A finger that has moved a small distance scrolls, and what it had pressed
// loses its click. Let go, the content glides on, until a finger stops it, which presses nothing; beyond its ends it resists
// and comes back.
class ScrollView : public PointerHandler {
public:
    // From 0 (left, lower end) to 1 (right, upper end). What is smaller than the view stays at 0 and 1.
    Vec2 NormalizedPosition() const;
    void SetNormalizedPosition(Vec2 position);
    void StopMovement() { velocity = {}; }
    virtual void ReturnToStart(); // also while it is hidden

    bool TakesDrag(const Pointer& pointer) override;
    void OnDrag(const Pointer& pointer) override;
    void OnDragEnd(const Pointer& pointer) override;
    void OnPointerClick(const Pointer&) override { onClick(); }
    bool TakesWheel(const Pointer& pointer, float steps) override;
    void OnDisabled() override { velocity = {}; }
    void OnLateFrame() override;
    void OnSetUp() override;

    Ref<RectTransform> content;
    Ref<RectTransform> viewport; // what of it can be seen; the element's own rectangle if there is none
    bool isHorizontal = false, isVertical = true;
    float wheelStep = 120;
    Event<> onClick; // where no entry answers a tap
    FIELDS(PointerHandler, content, viewport, isHorizontal, isVertical, wheelStep, onClick)

protected:
    void Move(Vec2 way);
    void MoveInside() { Move(Gap()); }

private:
    // How much of the content lies beyond each side of the view. Negative: there is a gap.
    struct Beyond {
        Vec2 low, high;
    };
    Beyond FindBeyond() const;
    Vec2 Gap() const; // the way back for a content that was pulled too far
    Vec2 FindWay(Vec2 position) const;
    LifeTask Glide();

    std::pair<Vec2, Vec2> known; // sizes of content and view
    Vec2 velocity;               // units a second
    int glides = 0;
    bool isDragged = false;
};

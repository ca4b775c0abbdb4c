#pragma once
#include "engine/ScrollView.h"

// A map or a tree that is larger than its view: one finger pushes it, two fingers or the wheel zoom it. It always fills the
// view.
class ZoomView : public ScrollView {
public:
    ZoomView() { isHorizontal = true; }
    float Zoom() const { return content->Object().LocalScale().x; }
    void ZoomAt(Vec2 place, float factor);     // the place, in units of the canvas, stays where it is
    void ShowPlace(const GameObject& element); // in the middle, as far as the edges let it

    void OnLateFrame() override;
    void ReturnToStart() override {} // it stays where the player was
    void OnDrag(const Pointer& pointer) override;
    bool TakesWheel(const Pointer& pointer, float steps) override;
    float leastZoom = 0.5f, mostZoom = 2;
    FIELDS(ScrollView, leastZoom, mostZoom)

private:
    Vec2 filled; // the view's size when it was last filled
};

#pragma once
#include "engine/GameObject.h"

// The rectangle of an object on a screen. Its size and place follow the parent's rectangle: with both anchors at one
// point it keeps `sizeDelta` as its size, between distant anchors it stretches and `sizeDelta` is what it is larger by.
// The object's own space has its origin at the pivot. Units are those of the canvas, y upwards.
class RectTransform : public Component {
public:
    Vec2 AnchorMin() const { return anchorMin; }
    Vec2 AnchorMax() const { return anchorMax; }
    void SetAnchors(Vec2 min, Vec2 max);
    Vec2 Pivot() const { return pivot; }
    void SetPivot(Vec2 pivot);
    Vec2 AnchoredPosition() const { return anchoredPosition; } // of the pivot, from the anchors' point
    void SetAnchoredPosition(Vec2 position);
    Vec2 SizeDelta() const { return sizeDelta; }
    void SetSizeDelta(Vec2 size);

    Vec2 Size() const;
    void SetSize(Vec2 size); // whatever the anchors are
    Box Local() const;       // the rectangle in the object's own space
    Box World() const;       // the upright box around its four corners
    struct Corners {
        Vec2 lowerLeft, upperLeft, upperRight, lowerRight;
    };
    Corners WorldCorners() const;

    bool floats = false; // a layout around it leaves it where it is

    FIELDS(Component, anchorMin, anchorMax, pivot, anchoredPosition, sizeDelta, floats)

private:
    friend class GameObject;
    friend class Layout;
    friend class LayoutPass;
    Vec2 PlaceInParent() const; // of the pivot, in the parent's own space
    void Changed();
    void SizeChanged();

    Vec2 anchorMin{ 0.5f, 0.5f }, anchorMax{ 0.5f, 0.5f }, pivot{ 0.5f, 0.5f };
    Vec2 anchoredPosition, sizeDelta{ 100, 100 };
    std::uint8_t layouts = 0; // how many of its components arrange sizes
    bool isLayoutWaiting = false;
};

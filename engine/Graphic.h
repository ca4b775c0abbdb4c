#pragma once
#include "engine/GameObject.h"

class Painter;

// Everything that can be seen: images, texts, figures, particles. Below a canvas it is drawn in the order of the tree,
// children over their parent; elsewhere it stands in the world and is ordered by layer, order number, depth and age.
class Graphic : public Component {
public:
    Color color;                // multiplied with the alpha of the groups above
    bool catchesTouches = true; // below a canvas; also when nothing of it can be seen
    float reach = 0;            // units beyond its edge where a thumb still meets it, if it meets no other widget there
    Name sortingLayer;          // in the world, one of WorldLayers
    int sortingOrder = 0;
    float flash = 0;             // strength of a second, bright pass: the look of a hit
    bool hidesAllBehind = false; // once it fills the screen, nothing below it is drawn

    // `place` leads from the object's own space to pixels. A graphic may draw itself several times, elsewhere and paler.
    virtual void Draw(Painter& painter, const Affine& place, Color tint) = 0;
    static constexpr float unlimited = 1e9f;
    // The size that shows it whole, at most so wide if it can be broken into lines. A layout asks for it.
    virtual Vec2 PreferredSize(float /*maxWidth*/ = unlimited) { return {}; }
    void SetAlpha(float alpha) { color.a = alpha; }

    void OnEnabled() override; // a derived class that replaces these calls them
    void OnDisabled() override;
    void OnParentChanged() override;
    static constexpr DrawRole drawRole = DrawRole::Graphic;
    FIELDS(Component, color, catchesTouches, reach, sortingLayer, sortingOrder, hidesAllBehind)
};

// Fades a whole subtree, and can switch off its touches.
class GroupAlpha : public Component {
public:
    float alpha = 1;
    bool catchesTouches = true;
    static constexpr DrawRole drawRole = DrawRole::Group;
    FIELDS(Component, alpha, catchesTouches)
};

// Nothing of its subtree is drawn or touched outside its rectangle.
class Mask : public Component {
public:
    static constexpr DrawRole drawRole = DrawRole::Mask;
    FIELDS(Component)
};

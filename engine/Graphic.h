#pragma once
#include "engine/GameObject.h"
#include "engine/Painter.h"

// Everything that can be seen: images, texts, figures, particles. Below a canvas it is drawn in the order of the tree,
// children over their parent; elsewhere it stands in the world and is ordered by layer, order number, depth and age.
class Graphic : public Component {
public:
    Color color;                // multiplied with the alpha of the groups above
    bool catchesTouches = true; // also when nothing of it can be seen
    Name sortingLayer;          // of the world: "Background", "" (bodies), "Effect", "Number", in this order
    int sortingOrder = 0;
    float flash = 0;            // strength of a second, bright pass: the look of a hit

    virtual void Draw(Painter& painter, const Affine& place, Color tint) = 0;
    // The size that shows it whole; a layout asks for it.
    virtual Vec2 PreferredSize() { return {}; }
    void SetAlpha(float alpha) { color.a = alpha; }

    void OnEnabled() override;  // a derived class that replaces these calls them
    void OnDisabled() override;
    FIELDS(Component, color, catchesTouches, sortingLayer, sortingOrder)
};

// Fades a whole subtree, and can switch off its touches.
class GroupAlpha : public Component {
public:
    float alpha = 1;
    bool catchesTouches = true;
    FIELDS(Component, alpha, catchesTouches)
};

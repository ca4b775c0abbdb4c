#pragma once
#include "engine/Graphic.h"
#include "engine/Picture.h"

NAMED_ENUM(FillKind, Whole, Horizontal, Vertical, Radial)

// A picture or a plain colour in the element's rectangle: stretched, or with the fixed borders that the picture has. A new
// picture doesn't change the rectangle.
class Image : public Graphic {
public:
    PictureRef picture; // none: plain colour
    float borderScale = 1;
    bool keepsProportions = false; // in the middle of the rectangle, as large as fits
    bool isCropped = false;        // fills the rectangle in its proportions: what is too much is cut off above, or at both sides
    bool isGlow = false;           // added to what lies behind
    // How much of it is there: from the left, from below, or clockwise from the top. A picture with borders keeps its ends.
    FillKind fillKind = FillKind::Whole;
    float fillAmount = 1;
    bool isFillReversed = false; // from the right, from above, counterclockwise

    void SetPicture(Name path); // a missing one changes nothing

    void Draw(Painter& painter, const Affine& place, Color tint) override;
    Vec2 PreferredSize(float maxWidth = unlimited) override;
    FIELDS(Graphic, picture, borderScale, keepsProportions, isCropped, isGlow, fillKind, fillAmount, isFillReversed)

private:
    void DrawSector(Painter& painter, const Affine& place, const Box& area, Color tint) const;
};

// A picture in the world, a hundred of its units to each unit there.
class SpriteRenderer : public Graphic {
public:
    PictureRef picture;
    Vec2 pivot{ 0.5f, 0.5f }; // the point of the picture that lies on the object
    bool isGlow = false;

    void SetPicture(Name path); // a missing one changes nothing

    void Draw(Painter& painter, const Affine& place, Color tint) override;
    Vec2 PreferredSize(float maxWidth = unlimited) override;
    FIELDS(Graphic, picture, pivot, isGlow)
};

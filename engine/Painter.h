#pragma once
#include "engine/Geometry.h"
#include "engine/Picture.h"
#include <cstdint>
#include <span>

enum class Blend : std::uint8_t { Normal, Add };

// Collects the triangles of a frame and hands them to the window in as few calls as textures, blends and clips allow.
// `place` leads from the caller's own space to the target's pixels (there y grows downwards; the matrix turns it over).
class Painter {
public:
    struct Vertex {
        float x, y;
        Color32 color;
        float u, v; // in texels of the picture, from its upper left; the painter finds its place in the atlas
    };

    // A picture stretched over an area of the caller's space, with its fixed borders if it has any.
    void Draw(const Picture& picture, const Affine& place, const Box& area, Color tint, Blend blend = Blend::Normal);
    // A part of a picture, `source` from 0 to 1 with y downwards.
    void DrawPart(const Picture& picture, const Box& source, const Affine& place, const Box& area, Color tint, Blend blend = Blend::Normal);
    // Triangles of one picture; three indices each. No picture: plain colour.
    void Triangles(const Picture* picture, std::span<const Vertex> vertices, std::span<const std::uint16_t> indices,
                   const Affine& place, Color tint, Blend blend = Blend::Normal);
    void Fill(const Affine& place, const Box& area, Color color, Blend blend = Blend::Normal);

    // Nothing is drawn outside the area, in pixels, until it is taken back.
    void PushClip(const Box& pixels);
    void PopClip();
    bool IsVisible(const Affine& place, const Box& area) const; // whether anything of it can be seen
};

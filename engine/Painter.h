#pragma once
#include "engine/Atlas.h"
#include "engine/Geometry.h"
#include "engine/Picture.h"
#include <cstdint>
#include <span>
#include <vector>

enum class Blend : std::uint8_t { Normal, Add };

// Collects the triangles of a frame, in as few batches as the textures allow: neither blends nor clips begin a new one.
// `place` leads from the caller's own space to the target's pixels (there y grows downwards; the matrix turns it over).
class Painter {
public:
    struct Vertex {
        float x, y;
        Color32 color;
        float u, v; // in the picture's own units, from its upper left
    };

    // A picture stretched over an area of the caller's space. Its fixed borders, if it has any, keep their size times
    // `borderScale`.
    void Draw(const Picture& picture, const Affine& place, const Box& area, Color tint, Blend blend = Blend::Normal, float borderScale = 1);
    // A part of a picture, `source` from 0 to 1 with y downwards.
    void DrawPart(const Picture& picture, const Box& source, const Affine& place, const Box& area, Color tint, Blend blend = Blend::Normal);
    // Corners of one picture, four to each convex shape in the order around it. No picture: plain colour. `scale`: units of
    // the caller's space for each unit of the picture, so that it is rastered finely enough.
    void Quads(const Picture* picture, std::span<const Vertex> corners, const Affine& place, Color tint, Blend blend = Blend::Normal, float scale = 1);
    // The same between two lines whose corners come in pairs, one of each: a ribbon, a frame, a fan around a point.
    void Band(const Picture* picture, std::span<const Vertex> pairs, const Affine& place, Color tint, Blend blend = Blend::Normal, float scale = 1);
    // All that was drawn since there were `first` corners (VertexCount), once more for each step in pixels: an outline is a shape that is
    // seen on all sides of itself. Not where something is clipped.
    void Repeat(std::size_t first, std::span<const Vec2> steps);
    // An ellipse, and what lies between two of them; `outerAlpha` is left of the tint at the outer one.
    void Ellipse(const Affine& place, Vec2 radius, Color tint);
    void Ring(const Affine& place, Vec2 inner, Vec2 outer, Color tint, float outerAlpha = 1);
    void Fill(const Affine& place, const Box& area, Color color, Blend blend = Blend::Normal);
    // Something in the atlas with one colour at its upper and one at its lower edge, as letters are drawn. The colours have
    // their alpha multiplied in (see Ink).
    void DrawSpot(const Atlas::Entry& spot, const Affine& place, const Box& area, Color32 upper, Color32 lower);
    Color32 Ink(Color color, Blend blend = Blend::Normal) const;

    // Nothing is drawn outside the area, in pixels, until it is taken back.
    void PushClip(const Box& pixels);
    void PopClip();
    bool IsVisible(const Affine& place, const Box& area) const; // whether anything of it can be seen

    // While it is on, everything is added to what is there: the second pass that makes a hit flash.
    void SetBright(bool isBright) { this->isBright = isBright; }
    bool IsBright() const { return isBright; }
    // How many pixels one unit has where nothing is scaled. Pictures are rastered for that size, so that a scale that
    // moves doesn't raster them again and again. On screens what isn't scaled is also laid on whole pixels.
    void SetUnit(float pixels, bool isOnPixels) { unit = pixels, this->isOnPixels = isOnPixels; }
    float Unit() const { return unit; }
    bool IsOnPixels(const Affine& place) const; // whether what is drawn there is laid on whole pixels
    float Sharpness(const Affine& place) const; // texels for each unit of the caller's space that suit what is drawn there
    Atlas& Textures() { return *atlas; }

    // --- for the display
    struct Batch {
        int page;
        std::size_t firstVertex, vertexCount; // four to a quad
    };
    void Begin(Atlas& atlas, Vec2 pixels, bool isHurried);
    void End(); // all textures are ready, and the batches can be drawn
    const std::vector<Batch>& Batches() const { return batches; }
    const Vertex* Vertices() const { return vertices.data(); } // u and v from 0 to 1
    std::size_t VertexCount() const { return vertexCount; }
    static const std::uint32_t* Order(std::size_t vertexCount); // six indices for each quad, as triangles take its corners

private:
    struct Edges {
        float left, top, right, low;
    };

    // Null for what can't be seen.
    const Atlas::Entry* Find(const Picture& picture, float scale, const Affine& place, const Box& area);
    const Atlas::Entry* Raster(const Picture& picture, float scale);
    void DrawBorders(const Picture& picture, Affine place, Box area, Color32 ink, float borderScale);
    bool LayOnPixels(Affine& place, Box& area) const;
    // `source`: its part of the page `on` which it lies, from 0 to 1.
    void Quad(int on, Edges source, const Affine& place, Box area, Color32 upper, Color32 lower);
    void Polygon(int on, Vertex* corners, int count); // cut at the clip
    Vertex* Add(int on, std::size_t quads);
    template<class Corner>
    void Mesh(const Picture* picture, std::size_t quads, Corner cornerAt, const Affine& place, Color tint, Blend blend, float scale);
    void SwitchTo(int next);
    void EndBatch();
    int PlainPage() const;

    Atlas* atlas = nullptr;
    std::vector<Vertex> vertices;
    std::size_t vertexCount = 0; // in use; the list only grows
    std::vector<Batch> batches;
    int page = -1;            // of the latest batch
    std::vector<Edges> clips; // the first is the target
    Edges clip{};
    float unit = 1;
    bool isOnPixels = false, isBright = false, isHurried = false;
    std::uint32_t frame = 0;
};

#include "engine/MemoryScreen.h"
#include "engine/Parallel.h"
#include <algorithm>
#include <cmath>

namespace {
using Vertex = Painter::Vertex;

// Four parts of a colour, side by side in one number each.
struct Parts {
    std::uint32_t rb, ga; // 0x00BB00RR and 0x00AA00GG
    static Parts Of(std::uint32_t texel) { return { texel & 0xFF00FF, texel >> 8 & 0xFF00FF }; }
    std::uint32_t Texel() const { return rb | ga << 8; }
};
Parts Mix(Parts a, Parts b, std::uint32_t share) // 0 to 256
{
    return { (a.rb * (256 - share) + b.rb * share) >> 8 & 0xFF00FF, (a.ga * (256 - share) + b.ga * share) >> 8 & 0xFF00FF };
}

std::uint32_t Sample(const Atlas::Page& page, float u, float v)
{
    const float x = u * Atlas::pageSize - 0.5f, y = v * Atlas::pageSize - 0.5f;
    const int left = static_cast<int>(std::floor(x)), top = static_cast<int>(std::floor(y));
    const auto at = [&](int column, int row) {
        return Parts::Of(
            page.texels[static_cast<std::size_t>(std::clamp(row, 0, Atlas::pageSize - 1)) * Atlas::pageSize + std::clamp(column, 0, Atlas::pageSize - 1)]);
    };
    const auto right = static_cast<std::uint32_t>((x - left) * 256 + 0.5f), low = static_cast<std::uint32_t>((y - top) * 256 + 0.5f);
    if (right == 0 && low == 0)
        return at(left, top).Texel();
    return Mix(Mix(at(left, top), at(left + 1, top), right), Mix(at(left, top + 1), at(left + 1, top + 1), right), low).Texel();
}

std::uint32_t Tinted(std::uint32_t texel, const float color[4], std::uint32_t ground)
{
    std::uint32_t result = 0;
    const float alpha = (texel >> 24) * color[3] / 255; // 0 to 255
    for (int part = 0; part < 4; part++) {
        const float source = (texel >> part * 8 & 255) * color[part] / 255;
        const float mixed = source + (ground >> part * 8 & 255) * (1 - alpha / 255);
        result |= static_cast<std::uint32_t>(std::min(255.0f, mixed + 0.5f)) << part * 8;
    }
    return result;
}

// The pixels whose middle lies inside, in the rows from `first` to before `end`. Of two triangles that share an edge, exactly
// one draws a pixel on it.
void Triangle(const Vertex& a, const Vertex& b, const Vertex& c, const Atlas::Page& page, std::uint32_t* pixels, int width, int first, int end)
{
    const float area = (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
    if (area == 0 || !std::isfinite(area))
        return;
    if (area < 0)
        return Triangle(a, c, b, page, pixels, width, first, end);
    const auto firstMiddle = [](float edge) { return static_cast<int>(std::ceil(std::clamp(edge, -1e6f, 1e6f) - 0.5f)); };
    const int top = std::max(first, firstMiddle(std::min({ a.y, b.y, c.y }))), low = std::min(end, firstMiddle(std::max({ a.y, b.y, c.y })) + 1);
    const int left = std::max(0, firstMiddle(std::min({ a.x, b.x, c.x }))), right = std::min(width, firstMiddle(std::max({ a.x, b.x, c.x })) + 1);

    struct Edge {
        float perX, perY, start;
        bool isOwn; // pixels exactly on it are ours
        Edge(const Vertex& from, const Vertex& to) : perX(from.y - to.y), perY(to.x - from.x), isOwn(perX > 0 || (perX == 0 && perY > 0))
        {
            const Vertex& counted = isOwn ? from : to; // the same end for both triangles, or pixels fall between them
            start = -(perX * counted.x + perY * counted.y);
        }
        float At(float x, float y) const { return perX * x + perY * y + start; }
        bool Has(float value) const { return value > 0 || (value == 0 && isOwn); }
    };
    const Edge edges[3] = { { b, c }, { c, a }, { a, b } };
    const bool isPlain = a.color == b.color && b.color == c.color;
    float color[4] = { float(a.color.r), float(a.color.g), float(a.color.b), float(a.color.a) };
    for (int y = top; y < low; y++)
        for (int x = left; x < right; x++) {
            const float px = x + 0.5f, py = y + 0.5f;
            const float wa = edges[0].At(px, py), wb = edges[1].At(px, py), wc = edges[2].At(px, py);
            if (!edges[0].Has(wa) || !edges[1].Has(wb) || !edges[2].Has(wc))
                continue;
            const float sa = wa / area, sb = wb / area, sc = wc / area;
            if (!isPlain) {
                const auto mixed = [&](std::uint8_t Color32::* part) { return a.color.*part * sa + b.color.*part * sb + c.color.*part * sc; };
                color[0] = mixed(&Color32::r), color[1] = mixed(&Color32::g), color[2] = mixed(&Color32::b), color[3] = mixed(&Color32::a);
            }
            const std::uint32_t texel = Sample(page, a.u * sa + b.u * sb + c.u * sc, a.v * sa + b.v * sb + c.v * sc);
            if (texel == 0)
                continue;
            std::uint32_t& pixel = pixels[static_cast<std::size_t>(y) * width + x];
            pixel = Tinted(texel, color, pixel);
        }
}
}

void DrawInMemory(const Painter& painter, const Atlas& atlas, std::uint32_t* pixels, int width, int height)
{
    constexpr int bandHeight = 64;
    Parallel((height + bandHeight - 1) / bandHeight, [&](int band) {
        for (const Painter::Batch& batch : painter.Batches()) {
            const Vertex* vertices = painter.Vertices() + batch.firstVertex;
            const int first = band * bandHeight, end = std::min(height, first + bandHeight);
            for (const Vertex* quad = vertices; quad < vertices + batch.vertexCount; quad += 4) {
                Triangle(quad[0], quad[1], quad[2], atlas.At(batch.page), pixels, width, first, end);
                Triangle(quad[0], quad[2], quad[3], atlas.At(batch.page), pixels, width, first, end);
            }
        }
    });
}

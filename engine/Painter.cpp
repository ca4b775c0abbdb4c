#include "engine/Painter.h"
#include "engine/Content.h"
#include "engine/Log.h"
#include "engine/PictureFile.h"
#include <cmath>

namespace {
constexpr float largestSide = 2048;     // texels of one picture: what is wider than a screen is soft ground or sky
constexpr std::uint32_t calmFrames = 30; // a picture whose size moves is rastered anew once it rests

std::uint8_t Byte(float part) { return static_cast<std::uint8_t>(std::clamp(part, 0.0f, 1.0f) * 255.0f + 0.5f); }
float Length(float x, float y) { return y == 0 ? std::abs(x) : x == 0 ? std::abs(y) : std::sqrt(x * x + y * y); }
}

void Painter::Begin(Atlas& target, Vec2 pixels, bool hurried)
{
    atlas = &target;
    atlas->NextFrame();
    frame++;
    isHurried = hurried;
    vertexCount = indexCount = 0;
    batches.clear();
    clip = { 0, 0, pixels.x, pixels.y };
    clips.assign(1, clip);
    isBright = false;
    SetUnit(1, false);
}

void Painter::End() { atlas->FinishFills(); }

Color32 Painter::Ink(Color color, Blend blend) const
{
    return { Byte(color.r * color.a), Byte(color.g * color.a), Byte(color.b * color.a), blend == Blend::Add || isBright ? std::uint8_t(0) : Byte(color.a) };
}

// --- clips -----------------------------------------------------------------------------------------------------------

void Painter::PushClip(const Box& pixels)
{
    clip.left = std::max(clip.left, pixels.x);
    clip.top = std::max(clip.top, pixels.y);
    clip.right = std::max(clip.left, std::min(clip.right, pixels.x + pixels.width));
    clip.low = std::max(clip.top, std::min(clip.low, pixels.y + pixels.height));
    clips.push_back(clip);
}

void Painter::PopClip()
{
    clips.pop_back();
    clip = clips.back();
}

bool Painter::IsVisible(const Affine& place, const Box& area) const
{
    const Vec2 middle = place.Point(area.Middle());
    const float across = (std::abs(place.xx) * area.width + std::abs(place.yx) * area.height) / 2;
    const float along = (std::abs(place.xy) * area.width + std::abs(place.yy) * area.height) / 2;
    return middle.x + across > clip.left && middle.x - across < clip.right && middle.y + along > clip.top && middle.y - along < clip.low;
}

// --- triangles -------------------------------------------------------------------------------------------------------

void Painter::SwitchTo(int page)
{
    batches.push_back({ page, static_cast<std::uint32_t>(vertexCount), 0, static_cast<std::uint32_t>(indexCount), 0 });
}

Painter::Vertex* Painter::Add(int page, int moreVertices, int moreIndices)
{
    if (batches.empty() || batches.back().page != page)
        SwitchTo(page);
    if (vertexCount + moreVertices > vertices.size())
        vertices.resize(std::max<std::size_t>(4096, vertices.size() * 2 + moreVertices));
    if (indexCount + moreIndices > indices.size())
        indices.resize(std::max<std::size_t>(6144, indices.size() * 2 + moreIndices));
    Batch& batch = batches.back();
    Vertex* added = &vertices[vertexCount];
    newIndices = &indices[indexCount];
    base = batch.vertexCount;
    vertexCount += moreVertices;
    indexCount += moreIndices;
    batch.vertexCount += moreVertices;
    batch.indexCount += moreIndices;
    return added;
}

void Painter::Quad(int page, const Edges& texels, const Affine& place, const Box& area, Color32 upper, Color32 lower)
{
    const float right = area.x + area.width, top = area.y + area.height;
    const Vec2 a = place.Point({ area.x, top }), b = place.Point({ right, top }), c = place.Point({ right, area.y }), d = place.Point({ area.x, area.y });
    const float minX = std::min(std::min(a.x, b.x), std::min(c.x, d.x)), maxX = std::max(std::max(a.x, b.x), std::max(c.x, d.x));
    const float minY = std::min(std::min(a.y, b.y), std::min(c.y, d.y)), maxY = std::max(std::max(a.y, b.y), std::max(c.y, d.y));
    if (minX >= clip.right || maxX <= clip.left || minY >= clip.low || maxY <= clip.top)
        return;
    const Atlas::Page& sheet = atlas->At(page);
    const float u = 1.0f / sheet.width, v = 1.0f / sheet.height;
    Vertex corners[4] = { { a.x, a.y, upper, texels.left * u, texels.top * v }, { b.x, b.y, upper, texels.right * u, texels.top * v },
        { c.x, c.y, lower, texels.right * u, texels.low * v }, { d.x, d.y, lower, texels.left * u, texels.low * v } };
    if (clips.size() > 1 && (minX < clip.left || maxX > clip.right || minY < clip.top || maxY > clip.low))
        return Polygon(page, corners, 4);
    std::copy_n(corners, 4, Add(page, 4, 6));
    const std::uint32_t i = base;
    newIndices[0] = i, newIndices[1] = i + 1, newIndices[2] = i + 2;
    newIndices[3] = i, newIndices[4] = i + 2, newIndices[5] = i + 3;
}

void Painter::Polygon(int page, Vertex* corners, int count)
{
    Vertex cut[12], source[12];
    std::copy_n(corners, count, source);
    const auto cutAt = [&](auto inside) { // inside: how far a corner lies within the edge
        int kept = 0;
        for (int i = 0; i < count; i++) {
            const Vertex &from = source[i], &to = source[(i + 1) % count];
            const float start = inside(from), end = inside(to);
            if (start >= 0)
                cut[kept++] = from;
            if ((start >= 0) != (end >= 0)) {
                const float share = start / (start - end);
                const auto part = [&](std::uint8_t a, std::uint8_t b) { return static_cast<std::uint8_t>(Lerp<float>(a, b, share) + 0.5f); };
                cut[kept++] = { Lerp(from.x, to.x, share), Lerp(from.y, to.y, share),
                    { part(from.color.r, to.color.r), part(from.color.g, to.color.g), part(from.color.b, to.color.b), part(from.color.a, to.color.a) },
                    Lerp(from.u, to.u, share), Lerp(from.v, to.v, share) };
            }
        }
        std::copy_n(cut, count = kept, source);
    };
    cutAt([&](const Vertex& v) { return v.x - clip.left; });
    cutAt([&](const Vertex& v) { return clip.right - v.x; });
    cutAt([&](const Vertex& v) { return v.y - clip.top; });
    cutAt([&](const Vertex& v) { return clip.low - v.y; });
    if (count < 3)
        return;
    std::copy_n(source, count, Add(page, count, (count - 2) * 3));
    for (int i = 0; i < count - 2; i++)
        newIndices[i * 3] = base, newIndices[i * 3 + 1] = base + i + 1, newIndices[i * 3 + 2] = base + i + 2;
}

void Painter::Triangles(const Picture* picture, std::span<const Vertex> corners, std::span<const std::uint16_t> order, const Affine& place, Color tint, Blend blend, float scale)
{
    const Atlas::Entry* entry = picture ? Find(*picture, Sharpness(place) * scale) : nullptr;
    if ((picture && !entry) || tint.a <= 0)
        return;
    const int page = entry ? entry->page : PlainPage();
    const Atlas::Page& sheet = atlas->At(page);
    const Vec2 step = entry ? Vec2{ entry->width / picture->size.x, entry->height / picture->size.y } : Vec2{};
    const Vec2 start = entry ? Vec2(entry->x, entry->y) : Vec2{ Atlas::whiteTexel + 0.5f, Atlas::whiteTexel + 0.5f };
    const float acrossSheet = 1.0f / sheet.width, downSheet = 1.0f / sheet.height;
    Color32 color, ink = Ink(Color(color) * tint, blend); // most neighbours have the same
    const auto put = [&](const Vertex& v, Vertex& placed) {
        if (v.color != color)
            ink = Ink(Color(color = v.color) * tint, blend);
        const Vec2 at = place.Point({ v.x, v.y });
        placed.x = at.x; // part by part: a vertex copied as a whole would wait for its parts
        placed.y = at.y;
        placed.color = ink;
        placed.u = (start.x + v.u * step.x) * acrossSheet;
        placed.v = (start.y + v.v * step.y) * downSheet;
    };
    if (clips.size() > 1) {
        for (std::size_t i = 0; i + 2 < order.size(); i += 3) {
            Vertex triangle[3];
            for (int corner = 0; corner < 3; corner++)
                put(corners[order[i + corner]], triangle[corner]);
            Polygon(page, triangle, 3);
        }
        return;
    }
    Vertex* added = Add(page, static_cast<int>(corners.size()), static_cast<int>(order.size()));
    for (std::size_t i = 0; i < corners.size(); i++)
        put(corners[i], added[i]);
    for (std::size_t i = 0; i < order.size(); i++)
        newIndices[i] = base + order[i];
}

std::span<const std::uint16_t> Painter::QuadOrder(std::size_t quads)
{
    static const auto order = [] {
        std::vector<std::uint16_t> made;
        for (int i = 0; i < 1024; i++)
            for (const int corner : { 0, 1, 2, 0, 2, 3 })
                made.push_back(static_cast<std::uint16_t>(i * 4 + corner));
        return made;
    }();
    return std::span(order).first(quads * 6);
}

// --- pictures --------------------------------------------------------------------------------------------------------

float Painter::Sharpness(const Affine& place) const
{
    const float actual = std::max(Length(place.xx, place.xy), Length(place.yx, place.yy)), ratio = actual / unit;
    if (ratio > 0.55f && ratio < 1.2f)
        return unit;
    return ratio > 1 ? actual : unit * std::exp2(std::ceil(std::log2(std::max(ratio, 0.01f)) - 0.14f));
}

const Atlas::Entry* Painter::Find(const Picture& picture, float scale)
{
    scale = std::min(scale, picture.mostScale);
    const bool isMoving = isHurried && frame - picture.rasterFrame < calmFrames;
    const float least = isMoving ? 0.4f : 0.97f, most = isMoving ? 1.3f : 1.01f;
    for (const Picture::Raster& raster : picture.rasters)
        if (const float ratio = scale / raster.scale; ratio >= least && ratio <= most)
            if (const Atlas::Entry* entry = atlas->Find(raster.spot))
                return entry;
    return Raster(picture, scale);
}

const Atlas::Entry* Painter::Raster(const Picture& picture, float scale)
{
    std::erase_if(picture.rasters, [&](const Picture::Raster& raster) { return !atlas->Has(raster.spot); });
    // When the textures are full of what this frame shows, a coarse picture is better than none.
    float made = std::min(scale, largestSide / std::max(picture.size.x, picture.size.y));
    for (int attempt = 0; attempt < 4; attempt++, made /= 2) {
        const int width = std::max(1, static_cast<int>(std::lround(picture.size.x * made))), height = std::max(1, static_cast<int>(std::lround(picture.size.y * made)));
        const Atlas::Handle spot = atlas->Add(width, height);
        if (spot.index < 0)
            continue;
        const auto file = std::make_shared<PictureFile>(Content::ReadText(picture.file).value_or(""));
        atlas->FillLater(spot, picture.path.Text(), [file, width, height](int firstRow, int rows) { return file->Rows(width, height, firstRow, rows); });
        picture.rasters.push_back({ scale, spot });
        picture.rasterFrame = frame;
        return atlas->Find(spot);
    }
    Log::ErrorOnce("[Painter] No room for " + picture.path.Text());
    return nullptr;
}

bool Painter::IsOnPixels(const Affine& place) const
{
    return isOnPixels && place.xy == 0 && place.yx == 0 && std::abs(place.xx - unit) < unit * 0.001f && std::abs(place.yy + unit) < unit * 0.001f;
}

void Painter::LayOnPixels(Affine& place, Box& area) const
{
    if (!IsOnPixels(place))
        return;
    const Vec2 upperLeft = place.Point({ area.x, area.y + area.height }), lowerRight = place.Point({ area.x + area.width, area.y });
    const float left = std::round(upperLeft.x), top = std::round(upperLeft.y);
    area = { left, -std::round(lowerRight.y), std::round(lowerRight.x) - left, std::round(lowerRight.y) - top };
    place = { 1, 0, 0, -1, 0, 0 };
}

void Painter::Draw(const Picture& picture, const Affine& place, const Box& area, Color tint, Blend blend, float borderScale)
{
    if (tint.a <= 0 || !IsVisible(place, area))
        return;
    if (picture.hasBorders)
        return DrawBorders(picture, place, area, Ink(tint, blend), borderScale);
    const Atlas::Entry* entry = Find(picture, Sharpness(place) * std::max(area.width / picture.size.x, area.height / picture.size.y));
    if (!entry)
        return;
    Affine laid = place;
    Box box = area;
    LayOnPixels(laid, box);
    if (IsOnPixels(place) && std::abs(box.width - entry->width) <= 1 && std::abs(box.height - entry->height) <= 1)
        box.width = entry->width, box.height = entry->height; // texel on pixel
    const Edges whole{ float(entry->x), float(entry->y), float(entry->x + entry->width), float(entry->y + entry->height) };
    if (!picture.isInlaid) {
        const Color32 ink = Ink(tint, blend);
        return Quad(entry->page, whole, laid, box, ink, ink);
    }

    // The ink below, the tint, and the upper part once more, lighter: a flat shape looks like inlay.
    constexpr float cut = 0.48f, lighter = 0.55f, shadowUnits = 3;
    const Color own = Color(picture.tint) * tint, light = Lerp(own, Color().WithAlpha(own.a), lighter);
    const float drop = shadowUnits * (IsOnPixels(place) ? std::max(1.0f, std::round(unit)) : isOnPixels ? 1 : 0.01f);
    Box shadow = box, upper = box;
    shadow.y -= drop;
    upper.y += box.height * (1 - cut);
    upper.height *= cut;
    const Color32 inks[] = { Ink(Color(0.043f, 0.067f, 0.09f, own.a), blend), Ink(own, blend), Ink(light, blend) };
    Quad(entry->page, whole, laid, shadow, inks[0], inks[0]);
    Quad(entry->page, whole, laid, box, inks[1], inks[1]);
    Quad(entry->page, { whole.left, whole.top, whole.right, whole.top + entry->height * cut }, laid, upper, inks[2], inks[2]);
}

void Painter::DrawBorders(const Picture& picture, Affine place, Box area, Color32 ink, float borderScale)
{
    const Atlas::Entry* entry = Find(picture, Sharpness(place) * borderScale);
    if (!entry)
        return;
    const bool isLaid = IsOnPixels(place);
    LayOnPixels(place, area);
    const Vec2 scale{ entry->width / picture.size.x, entry->height / picture.size.y };
    // Whole texels of the borders, then the size that these have in the caller's space.
    const Picture::Borders& nine = picture.nine;
    const float texels[4] = { std::ceil(nine.left * scale.x), std::ceil(nine.top * scale.y), std::ceil(nine.right * scale.x), std::ceil(nine.bottom * scale.y) };
    const Vec2 size = isLaid ? Vec2{ 1, 1 } : Vec2{ borderScale / scale.x, borderScale / scale.y };
    const float narrow = std::min(1.0f, area.width / std::max(0.001f, (texels[0] + texels[2]) * size.x));
    const float flat = std::min(1.0f, area.height / std::max(0.001f, (texels[1] + texels[3]) * size.y));
    const float right = area.x + area.width, top = area.y + area.height;
    const float x[4] = { area.x, area.x + texels[0] * size.x * narrow, right - texels[2] * size.x * narrow, right };
    const float y[4] = { top, top - texels[1] * size.y * flat, area.y + texels[3] * size.y * flat, area.y };
    const float u[4] = { float(entry->x), entry->x + texels[0], entry->x + entry->width - texels[2], float(entry->x + entry->width) };
    const float v[4] = { float(entry->y), entry->y + texels[1], entry->y + entry->height - texels[3], float(entry->y + entry->height) };
    // A stretched middle begins in the middle of its first texel, or the border would smear into it.
    const float inU = x[2] - x[1] > (u[2] - u[1]) * size.x * 1.01f ? 0.5f : 0, inV = y[1] - y[2] > (v[2] - v[1]) * size.y * 1.01f ? 0.5f : 0;
    for (int row = 0; row < 3; row++)
        for (int column = 0; column < 3; column++)
            if (x[column + 1] > x[column] && y[row] > y[row + 1]) {
                const float cutU = column == 1 ? inU : 0, cutV = row == 1 ? inV : 0;
                Quad(entry->page, { u[column] + cutU, v[row] + cutV, u[column + 1] - cutU, v[row + 1] - cutV }, place,
                    { x[column], y[row + 1], x[column + 1] - x[column], y[row] - y[row + 1] }, ink, ink);
            }
}

void Painter::DrawPart(const Picture& picture, const Box& source, const Affine& place, const Box& area, Color tint, Blend blend)
{
    if (tint.a <= 0 || !IsVisible(place, area))
        return;
    const Atlas::Entry* entry = Find(picture, Sharpness(place) * std::max(area.width / (source.width * picture.size.x), area.height / (source.height * picture.size.y)));
    if (!entry)
        return;
    const Color32 ink = Ink(tint, blend);
    const float left = entry->x + source.x * entry->width, top = entry->y + source.y * entry->height;
    Quad(entry->page, { left, top, left + source.width * entry->width, top + source.height * entry->height }, place, area, ink, ink);
}

// Any texture has a white spot, but those of single large pictures.
int Painter::PlainPage()
{
    if (!batches.empty() && !atlas->At(batches.back().page).isOwn)
        return batches.back().page;
    return atlas->SharedPage();
}

void Painter::Fill(const Affine& place, const Box& area, Color color, Blend blend)
{
    if (color.a <= 0)
        return;
    Affine laid = place;
    Box box = area;
    LayOnPixels(laid, box);
    constexpr float white = Atlas::whiteTexel + 0.5f;
    const Color32 ink = Ink(color, blend);
    Quad(PlainPage(), { white, white, white, white }, laid, box, ink, ink);
}

void Painter::DrawSpot(const Atlas::Entry& spot, const Affine& place, const Box& area, Color32 upper, Color32 lower)
{
    Quad(spot.page, { float(spot.x), float(spot.y), float(spot.x + spot.width), float(spot.y + spot.height) }, place, area, upper, lower);
}

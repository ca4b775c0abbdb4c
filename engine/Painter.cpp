#include "engine/Painter.h"
#include "engine/Canvas.h"
#include "engine/Content.h"
#include "engine/Context.h"
#include "engine/DeveloperCommand.h"
#include "engine/DrawnPictures.h"
#include "engine/Format.h"
#include "engine/PictureFile.h"
#include <array>
#include <cmath>
#include <numbers>
#include <set>

namespace {
constexpr Box everywhere{ -1e6f, -1e6f, 2e6f, 2e6f };
constexpr std::uint32_t calmFrames = 30; // a picture whose size moves is rastered anew once it rests

std::uint8_t Byte(float part) { return static_cast<std::uint8_t>(std::clamp(part, 0.0f, 1.0f) * 255.0f + 0.5f); }
float Round(float x) { return static_cast<float>(std::lrint(x)); }
float Length(float x, float y) { return y == 0 ? std::abs(x) : x == 0 ? std::abs(y) : std::sqrt(x * x + y * y); }

// The pictures of this run, for the list of those that are drawn ahead; empty until somebody asks.
struct Shown {
    bool isAsked = false;
    std::set<std::string> known;
    std::string list;
};
const DeveloperCommand shown{ "shown", "the pictures drawn since it was first asked for, as content/pictures/ahead.txt lists them",
    [](const Arguments&) {
        State<Shown>().isAsked = true;
        return State<Shown>().list;
    } };

void Record(const std::string& file, float width, const char* place)
{
    width /= DrawnPictures::Unit(Screen::Size(), place);
    Shown& shown = State<Shown>();
    if (shown.known.insert(Format("{0} {1:0} {2}", file, width, place)).second)
        shown.list += Format("{0} {1:0.##} {2}\n", file, width, place);
}
}

void Painter::Begin(Atlas& target, Vec2 pixels, bool hurried)
{
    atlas = &target;
    atlas->NextFrame();
    frame++;
    isHurried = hurried;
    vertexCount = 0;
    batches.clear();
    page = -1;
    clip = { 0, 0, pixels.x, pixels.y };
    clips.assign(1, clip);
    isBright = false;
    SetUnit(1, false);
}

void Painter::End()
{
    EndBatch();
    atlas->FinishFills();
}

const std::uint32_t* Painter::Order(std::size_t vertexCount)
{
    static std::vector<std::uint32_t> order;
    for (auto next = static_cast<std::uint32_t>(order.size() / 6 * 4); next < vertexCount; next += 4)
        order.insert(order.end(), { next, next + 1, next + 2, next, next + 2, next + 3 });
    return order.data();
}

Color32 Painter::Ink(Color color, Blend blend) const
{
    if (color == Color() && blend == Blend::Normal && !isBright)
        return {};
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

void Painter::SwitchTo(int next)
{
    EndBatch();
    page = next;
    batches.push_back({ page, vertexCount, 0 });
}

void Painter::EndBatch()
{
    if (!batches.empty())
        batches.back().vertexCount = vertexCount - batches.back().firstVertex;
}

inline Painter::Vertex* Painter::Add(int on, std::size_t quads)
{
    if (on != page) [[unlikely]]
        SwitchTo(on);
    if (vertexCount + quads * 4 > vertices.size()) [[unlikely]]
        vertices.resize(std::max<std::size_t>(4096, vertices.size() * 2 + quads * 4));
    Vertex* added = &vertices[vertexCount];
    vertexCount += quads * 4;
    return added;
}

void Painter::Quad(int on, Edges source, const Affine& place, Box area, Color32 upper, Color32 lower)
{
    const float right = area.x + area.width, top = area.y + area.height;
    Vec2 a, b, c, d; // clockwise from the upper left
    Edges reach;
    if (place.xy == 0 && place.yx == 0) { // the most usual case
        a = { place.xx * area.x + place.x, place.yy * top + place.y };
        c = { place.xx * right + place.x, place.yy * area.y + place.y };
        b = { c.x, a.y };
        d = { a.x, c.y };
        reach = { std::min(a.x, c.x), std::min(a.y, c.y), std::max(a.x, c.x), std::max(a.y, c.y) };
    } else {
        a = place.Point({ area.x, top }), b = place.Point({ right, top }), c = place.Point({ right, area.y }), d = place.Point({ area.x, area.y });
        reach = { std::min(std::min(a.x, b.x), std::min(c.x, d.x)), std::min(std::min(a.y, b.y), std::min(c.y, d.y)),
            std::max(std::max(a.x, b.x), std::max(c.x, d.x)), std::max(std::max(a.y, b.y), std::max(c.y, d.y)) };
    }
    if (reach.left >= clip.right || reach.right <= clip.left || reach.top >= clip.low || reach.low <= clip.top)
        return;
    const bool isCut = clips.size() > 1 && (reach.left < clip.left || reach.right > clip.right || reach.top < clip.top || reach.low > clip.low);
    Vertex corners[4];
    Vertex* to = isCut ? corners : Add(on, 1);
    // Part by part: a vertex copied as a whole would wait for its parts.
    const auto put = [](Vertex& vertex, Vec2 at, Color32 color, float u, float v) {
        vertex.x = at.x, vertex.y = at.y, vertex.color = color, vertex.u = u, vertex.v = v;
    };
    put(to[0], a, upper, source.left, source.top);
    put(to[1], b, upper, source.right, source.top);
    put(to[2], c, lower, source.right, source.low);
    put(to[3], d, lower, source.left, source.low);
    if (isCut)
        Polygon(on, corners, 4);
}

void Painter::Polygon(int on, Vertex* corners, int count)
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
    // A fan of quads; a triangle left over repeats its last corner.
    for (int i = 1; i + 1 < count; i += 2) {
        Vertex* quad = Add(on, 1);
        quad[0] = source[0], quad[1] = source[i], quad[2] = source[i + 1], quad[3] = source[std::min(i + 2, count - 1)];
    }
}

template<class Corner>
void Painter::Mesh(const Picture* picture, std::size_t quads, Corner cornerAt, const Affine& place, Color tint, Blend blend, float scale)
{
    const Atlas::Entry* entry = picture ? Find(*picture, Sharpness(place) * scale, place, everywhere) : nullptr;
    if ((picture && !entry) || tint.a <= 0)
        return;
    const int on = entry ? entry->page : PlainPage();
    const Vec2 step = entry ? Vec2{ (entry->right - entry->left) / picture->size.x, (entry->low - entry->top) / picture->size.y } : Vec2{};
    const Vec2 start = entry ? Vec2{ entry->left, entry->top } : Vec2{ Atlas::white, Atlas::white };
    Color32 color, ink = Ink(Color(color) * tint, blend); // most neighbours have the same
    const auto put = [&](const Vertex& v, Vertex& placed) {
        if (v.color != color)
            ink = Ink(Color(color = v.color) * tint, blend);
        const Vec2 at = place.Point({ v.x, v.y });
        placed.x = at.x; // part by part: a vertex copied as a whole would wait for its parts
        placed.y = at.y;
        placed.color = ink;
        placed.u = start.x + v.u * step.x;
        placed.v = start.y + v.v * step.y;
    };
    if (clips.size() > 1) {
        for (std::size_t i = 0; i < quads; i++) {
            Vertex quad[4];
            for (std::size_t corner = 0; corner < 4; corner++)
                put(cornerAt(i * 4 + corner), quad[corner]);
            Polygon(on, quad, 4);
        }
        return;
    }
    Vertex* added = Add(on, quads);
    for (std::size_t i = 0; i < quads * 4; i++)
        put(cornerAt(i), added[i]);
}

void Painter::Quads(const Picture* picture, std::span<const Vertex> corners, const Affine& place, Color tint, Blend blend, float scale)
{
    Mesh(picture, corners.size() / 4, [&](std::size_t i) -> const Vertex& { return corners[i]; }, place, tint, blend, scale);
}

void Painter::Band(const Picture* picture, std::span<const Vertex> pairs, const Affine& place, Color tint, Blend blend, float scale)
{
    constexpr std::size_t around[] = { 0, 2, 3, 1 }; // two pairs after each other, in the order around what lies between them
    Mesh(picture, pairs.size() / 2 - 1, [&](std::size_t i) -> const Vertex& { return pairs[i / 4 * 2 + around[i % 4]]; }, place, tint, blend, scale);
}

void Painter::Repeat(std::size_t first, std::span<const Vec2> steps)
{
    const std::size_t last = vertexCount, batchCount = batches.size();
    std::size_t oldest = std::max<std::size_t>(batchCount, 1) - 1; // of those that hold a part of it, nearly always one
    while (oldest > 0 && batches[oldest].firstVertex > first)
        oldest--;
    for (const Vec2 step : steps)
        for (std::size_t i = oldest; i < batchCount; i++) {
            const std::size_t from = std::max(first, batches[i].firstVertex), end = i + 1 < batchCount ? batches[i + 1].firstVertex : last;
            Vertex* added = Add(batches[i].page, (end - from) / 4);
            for (std::size_t corner = from; corner < end; corner++, added++) {
                const Vertex& like = vertices[corner];
                added->x = like.x + step.x, added->y = like.y + step.y, added->color = like.color, added->u = like.u, added->v = like.v;
            }
        }
}

// Corners of a circle, the first one again at the end.
static constexpr int corners = 28;
static const std::array<Vec2, corners + 1>& Circle()
{
    static const auto circle = [] {
        std::array<Vec2, corners + 1> made;
        for (int i = 0; i <= corners; i++) {
            const float angle = static_cast<float>(i % corners) / corners * 2 * std::numbers::pi_v<float>;
            made[i] = { std::cos(angle), std::sin(angle) };
        }
        return made;
    }();
    return circle;
}

void Painter::Ellipse(const Affine& place, Vec2 radius, Color tint)
{
    Vertex sides[corners + 2], *next = sides; // from one end to the other, a corner on each side
    for (int i = 0; i <= corners / 2; i++)
        for (const Vec2 way : { Circle()[i], Circle()[corners - i] })
            *next++ = { way.x * radius.x, way.y * radius.y, {}, 0, 0 };
    Band(nullptr, sides, place, tint);
}

void Painter::Ring(const Affine& place, Vec2 inner, Vec2 outer, Color tint, float outerAlpha)
{
    Vertex edges[2 * (corners + 1)], *next = edges;
    for (const Vec2 way : Circle()) {
        *next++ = { way.x * inner.x, way.y * inner.y, {}, 0, 0 };
        *next++ = { way.x * outer.x, way.y * outer.y, { 255, 255, 255, Byte(outerAlpha) }, 0, 0 };
    }
    Band(nullptr, edges, place, tint);
}

// --- pictures --------------------------------------------------------------------------------------------------------

float Painter::Sharpness(const Affine& place) const
{
    const float actual = std::max(Length(place.xx, place.xy), Length(place.yx, place.yy));
    const auto isNear = [&](float rest) { return actual > rest * 0.55f && actual < rest * 1.2f; };
    if (isNear(unit))
        return unit;
    const float screenUnit = unit / 100; // what a unit of a screen is in the world: texts there are scaled to it
    if (!isOnPixels && isNear(screenUnit))
        return screenUnit;
    return actual > unit ? actual : unit * std::exp2(std::ceil(std::log2(std::max(actual / unit, 0.001f)) - 0.14f));
}

const Atlas::Entry* Painter::Find(const Picture& picture, float scale, const Affine& place, const Box& area)
{
    if (!IsVisible(place, area))
        return nullptr;
    scale = std::min({ scale, picture.mostScale, static_cast<float>(atlas->MostSide()) / std::max(picture.size.x, picture.size.y) });
    const bool isMoving = isHurried && frame - picture.rasterFrame < calmFrames;
    const float least = isMoving ? 0.4f : 0.97f, most = isMoving ? 1.3f : 1.01f;
    const Atlas::Entry* found = nullptr;
    Atlas::Handle spot;
    for (const Picture::Raster& raster : picture.rasters)
        if (scale >= raster.scale * least && scale <= raster.scale * most && atlas->Has(raster.spot)) {
            found = atlas->Find(spot = raster.spot);
            break;
        }
    if (spot.index < 0) {
        found = Raster(picture, scale);
        spot = picture.rasters.back().spot;
    }
    if (isHurried && picture.rasters.size() > 1 && !atlas->IsMade(spot)) // until it is, another size of it serves
        for (const Picture::Raster& other : picture.rasters)
            if (atlas->Has(other.spot) && atlas->IsMade(other.spot))
                return atlas->Find(other.spot);
    return found;
}

const Atlas::Entry* Painter::Raster(const Picture& picture, float scale)
{
    const auto [content, width, height] = DrawnPictures::Key::Of(picture.content, picture.size, scale);
    if (State<Shown>().isAsked)
        Record(picture.file, picture.size.x * scale, picture.isShape ? "shape" : isOnPixels ? "screen" : "world");
    const Atlas::Handle spot = atlas->Add(width, height, picture.weak_from_this().lock(), content);
    if (!atlas->IsMade(spot)) {
        const auto file = std::make_shared<PictureFile>(Content::ReadText(picture.file).value_or(""));
        atlas->FillLater(spot, picture.path.Text(),
            [file, width, height, isShape = picture.isShape](int firstRow, int rows) { return file->Rows(width, height, firstRow, rows, isShape); });
    }
    std::erase_if(picture.rasters, [&](const Picture::Raster& raster) { return !atlas->Has(raster.spot); });
    picture.rasters.push_back({ scale, spot });
    picture.rasterFrame = frame;
    return atlas->Find(spot);
}

bool Painter::IsOnPixels(const Affine& place) const
{
    return isOnPixels && place.xy == 0 && place.yx == 0 && std::abs(place.xx - unit) < unit * 0.001f && std::abs(place.yy + unit) < unit * 0.001f;
}

bool Painter::LayOnPixels(Affine& place, Box& area) const
{
    if (!IsOnPixels(place))
        return false;
    const Vec2 upperLeft = place.Point({ area.x, area.y + area.height }), lowerRight = place.Point({ area.x + area.width, area.y });
    const float left = Round(upperLeft.x), top = Round(upperLeft.y);
    area = { left, -Round(lowerRight.y), Round(lowerRight.x) - left, Round(lowerRight.y) - top };
    place = { 1, 0, 0, -1, 0, 0 };
    return true;
}

void Painter::Draw(const Picture& picture, const Affine& place, const Box& area, Color tint, Blend blend, float borderScale)
{
    if (tint.a <= 0)
        return;
    if (picture.hasBorders)
        return DrawBorders(picture, place, area, Ink(tint, blend), borderScale);
    const Atlas::Entry* entry = Find(picture, Sharpness(place) * std::max(area.width / picture.size.x, area.height / picture.size.y), place, area);
    if (!entry)
        return;
    const Edges whole{ entry->left, entry->top, entry->right, entry->low };
    if (!isOnPixels && !picture.isInlaid) {
        const Color32 ink = Ink(tint, blend);
        return Quad(entry->page, whole, place, area, ink, ink);
    }
    Affine laid = place;
    Box box = area;
    const bool isLaid = LayOnPixels(laid, box);
    if (isLaid && std::abs(box.width - entry->width) <= 1 && std::abs(box.height - entry->height) <= 1)
        box.width = entry->width, box.height = entry->height; // texel on pixel
    if (!picture.isInlaid) {
        const Color32 ink = Ink(tint, blend);
        return Quad(entry->page, whole, laid, box, ink, ink);
    }

    // The ink below, the tint, and the upper part once more, lighter: a flat shape looks like inlay.
    constexpr float cut = 0.48f, lighter = 0.55f, shadowUnits = 3;
    const Color own = Color(picture.tint) * tint, light = Lerp(own, Color().WithAlpha(own.a), lighter);
    const float drop = shadowUnits * (isLaid ? std::max(1.0f, Round(unit)) : isOnPixels ? 1 : 0.01f);
    Box shadow = box, upper = box;
    shadow.y -= drop;
    upper.y += box.height * (1 - cut);
    upper.height *= cut;
    const Color32 inks[] = { Ink(Color(0.043f, 0.067f, 0.09f, own.a), blend), Ink(own, blend), Ink(light, blend) };
    Quad(entry->page, whole, laid, shadow, inks[0], inks[0]);
    Quad(entry->page, whole, laid, box, inks[1], inks[1]);
    Quad(entry->page, { whole.left, whole.top, whole.right, Lerp(whole.top, whole.low, cut) }, laid, upper, inks[2], inks[2]);
}

void Painter::DrawBorders(const Picture& picture, Affine place, Box area, Color32 ink, float borderScale)
{
    const Atlas::Entry* entry = Find(picture, Sharpness(place) * borderScale, place, area);
    if (!entry)
        return;
    const bool isLaid = LayOnPixels(place, area);
    const Vec2 scale{ entry->width / picture.size.x, entry->height / picture.size.y };
    // Whole texels of the borders, then the size that these have in the caller's space.
    const Picture::Borders& nine = picture.nine;
    const float texels[4] = { std::ceil(nine.left * scale.x), std::ceil(nine.top * scale.y), std::ceil(nine.right * scale.x),
        std::ceil(nine.bottom * scale.y) };
    const Vec2 size = isLaid ? Vec2{ 1, 1 } : Vec2{ borderScale / scale.x, borderScale / scale.y };
    const float narrow = std::min(1.0f, area.width / std::max(0.001f, (texels[0] + texels[2]) * size.x));
    const float flat = std::min(1.0f, area.height / std::max(0.001f, (texels[1] + texels[3]) * size.y));
    const float right = area.x + area.width, top = area.y + area.height;
    const float x[4] = { area.x, area.x + texels[0] * size.x * narrow, right - texels[2] * size.x * narrow, right };
    const float y[4] = { top, top - texels[1] * size.y * flat, area.y + texels[3] * size.y * flat, area.y };
    const Vec2 texel{ (entry->right - entry->left) / entry->width, (entry->low - entry->top) / entry->height };
    const float u[4] = { entry->left, entry->left + texels[0] * texel.x, entry->right - texels[2] * texel.x, entry->right };
    const float v[4] = { entry->top, entry->top + texels[1] * texel.y, entry->low - texels[3] * texel.y, entry->low };
    // A stretched middle begins in the middle of its first texel, or the border would smear into it.
    const float inU = x[2] - x[1] > (entry->width - texels[0] - texels[2]) * size.x * 1.01f ? texel.x / 2 : 0;
    const float inV = y[1] - y[2] > (entry->height - texels[1] - texels[3]) * size.y * 1.01f ? texel.y / 2 : 0;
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
    if (tint.a <= 0)
        return;
    // Its width tells: rows that are drawn out, as below the end of a map, need no sharper picture.
    const Atlas::Entry* entry = Find(picture, Sharpness(place) * area.width / (source.width * picture.size.x), place, area);
    if (!entry)
        return;
    const Color32 ink = Ink(tint, blend);
    const float width = entry->right - entry->left, height = entry->low - entry->top;
    const float left = entry->left + source.x * width, top = entry->top + source.y * height;
    Quad(entry->page, { left, top, left + source.width * width, top + source.height * height }, place, area, ink, ink);
}

int Painter::PlainPage() const { return batches.empty() ? 0 : batches.back().page; } // each has a white spot

void Painter::Fill(const Affine& place, const Box& area, Color color, Blend blend)
{
    if (color.a <= 0)
        return;
    Affine laid = place;
    Box box = area;
    LayOnPixels(laid, box);
    constexpr float white = Atlas::white;
    const Color32 ink = Ink(color, blend);
    Quad(PlainPage(), { white, white, white, white }, laid, box, ink, ink);
}

void Painter::DrawSpot(const Atlas::Entry& spot, const Affine& place, const Box& area, Color32 upper, Color32 lower)
{
    Quad(spot.page, { spot.left, spot.top, spot.right, spot.low }, place, area, upper, lower);
}

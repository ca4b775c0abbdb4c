#include "engine/MapView.h"
#include "engine/Canvas.h"
#include "engine/Content.h"
#include "engine/Context.h"
#include "engine/Figure.h"
#include "engine/Json.h"
#include "engine/Painter.h"
#include "engine/Task.h"
#include <numbers>

COMPONENT(MapView)
COMPONENT(GroundShadow)

static constexpr float unit = 0.01f; // of the world, for each unit of a drawing

std::shared_ptr<MapData> MapData::Read(Name path)
{
    const Json from = Content::ReadJson(path.Text() + "/map.json");
    if (from.IsMissing())
        return nullptr;
    const auto map = std::make_shared<MapData>();
    map->fieldTop = from["field"]["top"].Float(map->fieldTop);
    map->fieldBottom = from["field"]["bottom"].Float(map->fieldBottom);
    FromText(from["light"].String(), map->light);
    FromText(from["shadow"].String(), map->shadow);
    for (const Json& row : from["layers"].Items()) {
        const auto pair = [&](std::string_view name, Vec2 otherwise) { return Vec2{ row[name][0].Float(otherwise.x), row[name][1].Float(otherwise.y) }; };
        Layer layer{ Assets::Load<Picture>(path.Text() + "/" + row["picture"].String()) };
        if (!layer.picture)
            continue;
        layer.y = row["y"].Float();
        layer.speed = row["speed"].Float(1);
        layer.isFront = row["front"].Bool();
        layer.isGlow = row["blend"].String() == "add";
        layer.drift = row["drift"].Float();
        layer.sway = row["sway"].Float();
        layer.pulseLeast = row["pulse"][0].Float(1);
        layer.pulseSeconds = row["pulse"][1].Float(1);
        layer.pulseBegun = row["pulse"][2].Float();
        Swarm& swarm = layer.swarm;
        swarm.count = static_cast<int>(row["count"].Integer());
        swarm.size = pair("size", swarm.size);
        swarm.band = pair("band", { 0, 1920 });
        swarm.move = pair("move", {});
        swarm.waver = pair("waver", swarm.waver);
        swarm.spin = row["spin"].Float();
        swarm.flutter = row["flutter"].Float();
        swarm.blink = row["blink"].Float();
        swarm.alpha = row["alpha"].Float(1);
        swarm.frames = std::max(1, static_cast<int>(pair("frames", { 1, 1 }).x));
        swarm.cycle = pair("frames", { 1, 1 }).y;
        const Vec2 cell = pair("cell", { 100, 100 });
        layer.spread = { static_cast<int>(row["pieces"].Integer()), { std::max(cell.x, 20.0f), std::max(cell.y, 20.0f) }, pair("size", { 1, 1 }),
            row["share"].Float(1) };
        map->layers.push_back(std::move(layer));
    }
    return map;
}

// What lies over the fighters, as a thing of its own in the order of drawing.
class MapFront : public Graphic {
public:
    const MapView* view = nullptr;
    void Draw(Painter& painter, const Affine& place, Color tint) override { view->DrawLayers(painter, place, tint, true); }
};

namespace {
struct MapLight {
    Color light, shadow{ 0.13f, 0.13f, 0.12f };
};
}

Color MapView::Shadow() { return State<MapLight>().shadow; }
Color MapView::Mist() { return Lerp(State<MapLight>().shadow, State<MapLight>().light, 0.7f); }

void MapView::OnCreated()
{
    sortingLayer = "Background";
    MapFront& front = Object().Add<MapFront>();
    front.view = this;
    front.sortingLayer = "Foreground";
    if (map)
        SetMap(map);
}

void MapView::SetMap(Name path)
{
    const auto next = data && path == map ? nullptr : Assets::Load<MapData>(path);
    if (!next)
        return;
    map = path;
    data = next;
    seconds = 0;
    Figure::SetLight(data->light);
    State<MapLight>() = { data->light, data->shadow };
}

void MapView::Draw(Painter& painter, const Affine& place, Color tint) { DrawLayers(painter, place, tint, false); }

void MapView::OnFrame() { seconds += GameTime::Delta(); }

// It reaches over the whole field.
static bool IsGround(const MapData& map, const MapData::Layer& layer)
{
    return layer.speed == 1 && layer.y <= map.fieldTop && layer.y + layer.picture->Size().y >= map.fieldBottom;
}

void MapView::DrawLayers(Painter& painter, const Affine& place, Color tint, bool isFront) const
{
    if (!data)
        return;
    const Affine toWorld = place.Inverse();
    const Sight sight{ toWorld.Point({}), toWorld.Point(Screen::Size()) };
    // Most of the time the ground fills the screen. Then nobody misses what it would cover.
    bool isCovered = sight.upperLeft.y <= top && sight.lowerRight.y >= bottom && tint.a >= 1;
    for (const MapData::Layer& layer : data->layers) {
        isCovered = isCovered && !IsGround(*data, layer);
        if (layer.isFront != isFront || isCovered)
            continue;
        if (layer.swarm.count > 0)
            DrawSwarm(layer, painter, place, tint, sight);
        else if (layer.spread.pieces > 0)
            DrawSpread(layer, painter, place, tint, sight);
        else
            DrawLayer(layer, painter, place, tint, sight);
    }
}

static float Wave(double time, float seconds, float begun = 0) { return static_cast<float>(std::sin(2 * std::numbers::pi * (time / seconds + begun))); }
static float Wrap(double value, float length) { return static_cast<float>(value - std::floor(value / length) * length); }

void MapView::DrawLayer(const MapData::Layer& layer, Painter& painter, const Affine& place, Color tint, const Sight& sight) const
{
    const auto [left, high] = sight.upperLeft;
    const auto [right, low] = sight.lowerRight;
    const float middle = (left + right) / 2;
    const Blend blend = layer.isGlow ? Blend::Add : Blend::Normal;
    const Vec2 size = layer.picture->Size() * unit;
    tint.a *= layer.pulseLeast + (1 - layer.pulseLeast) * (0.5f + 0.5f * Wave(seconds, layer.pulseSeconds, layer.pulseBegun));

    if (layer.speed == 0 && layer.drift == 0) { // the sky is as wide as the screen, however much of the world is seen, and reaches the field
        const float scale = std::max({ (right - left) / size.x, (high - low) / 19.2f, (high - top) / size.y });
        return painter.Draw(*layer.picture, place, { middle - size.x * scale / 2, high - size.y * scale, size.x * scale, size.y * scale }, tint, blend);
    }

    // Some rows of the picture between two heights, as often side by side as the screen is wide.
    const float start = middle - 5.4f - Wrap(middle * layer.speed + layer.drift * unit * seconds, size.x);
    const auto draw = [&](float firstRow, float lastRow, float top, float bottom, bool isTurned) {
        if (top <= bottom || bottom >= high || top <= low)
            return;
        const Affine upright = isTurned ? place * Affine{ 1, 0, 0, -1, 0, top + bottom } : place;
        for (float x = start + std::floor((left - start) / size.x) * size.x; x < right; x += size.x)
            painter.DrawPart(*layer.picture, { 0, firstRow * unit / size.y, 1, (lastRow - firstRow) * unit / size.y }, upright,
                { x, bottom, size.x, top - bottom }, tint, blend);
    };
    const float y = layer.y + layer.sway * static_cast<float>(std::sin(0.8 * seconds)), height = layer.picture->Size().y;
    const float fieldFirst = data->fieldTop - y, fieldLast = data->fieldBottom - y; // its rows
    const float upper = top + fieldFirst * unit;                                    // its upper edge
    if (layer.isFront)
        draw(0, height, bottom + fieldLast * unit, bottom + fieldLast * unit - size.y, false);
    else if (!IsGround(*data, layer)) // what begins at the top of the drawing never ends below that of the screen
        draw(0, height, layer.y > 0 ? upper : std::max(upper, high), upper - size.y, false);
    else {
        // The ground: its field again and again, every second time upside down, so that the pieces join.
        draw(0, fieldFirst, upper, top, false);
        const float painted = (fieldLast - fieldFirst) * unit;
        const int pieces = 1 + 2 * static_cast<int>(std::round(std::max(0.0f, ((top - bottom) / painted - 1) / 2)));
        const float piece = (top - bottom) / static_cast<float>(pieces);
        for (int i = 0; i < pieces; i++)
            draw(fieldFirst, fieldLast, top - i * piece, top - (i + 1) * piece, i % 2);
        const float end = bottom - (height - fieldLast) * unit;
        draw(fieldLast, height, bottom, end, false);
        draw(height - 2, height, end, std::min(end, low), false); // further down it stays as it ends
    }
}

// Many small things from one drawing, in front of the camera. Where each is follows from its number and the time alone.
void MapView::DrawSwarm(const MapData::Layer& layer, Painter& painter, const Affine& place, Color tint, const Sight& sight) const
{
    constexpr float margin = 80, turn = 2 * std::numbers::pi_v<float>;
    const MapData::Swarm& swarm = layer.swarm;
    const Vec2 seen{ sight.lowerRight.x - sight.upperLeft.x, sight.upperLeft.y - sight.lowerRight.y };
    const float scale = seen.y / 1920, width = seen.x / scale; // of the screen, in units of the drawing
    const float camera = (sight.upperLeft.x + sight.lowerRight.x) / 2 / unit;
    const Vec2 piece{ layer.picture->Size().x / static_cast<float>(swarm.frames), layer.picture->Size().y };
    for (int i = 1; i <= swarm.count; i++) {
        const float a = Wrap(i * 0.7548777, 1), b = Wrap(i * 0.5698403, 1), c = Wrap(i * 0.6180340, 1), d = Wrap(i * 0.4142136, 1);
        const float size = Lerp(swarm.size.x, swarm.size.y, c); // larger ones are nearer, so they are quicker
        const float x = Wrap(a * (width + 2 * margin) + swarm.move.x * size * seconds - camera * layer.speed, width + 2 * margin) - margin
                      + swarm.waver.x * size * Wave(seconds, swarm.waver.y, d);
        const float along = Wrap(b + swarm.move.y * size * seconds / (swarm.band.y - swarm.band.x), 1);
        const float blink = swarm.blink > 0 ? Wave(seconds, 2 * swarm.blink, d / 2) : 1;
        Color shown = tint;
        shown.a *= swarm.alpha * blink * blink * (swarm.move.y != 0 ? std::min({ 1.0f, 8 * along, 8 * (1 - along) }) : 1); // soft at both ends of its way
        const float angle = swarm.spin > 0 ? -turn * (Wrap(seconds / swarm.spin, 1) * (i % 2 ? 1 : -1) + d) : 0;
        const float across = size * scale, down = across * (swarm.flutter > 0 ? Wave(seconds, swarm.flutter, c + 0.25f) : 1);
        const Vec2 at = sight.upperLeft + Vec2{ x, -Lerp(swarm.band.x, swarm.band.y, along) } * scale;
        const Affine turned{ std::cos(angle) * across, std::sin(angle) * across, -std::sin(angle) * down, std::cos(angle) * down, at.x, at.y };
        const float frame = std::floor(Wrap(seconds / swarm.cycle + d, 1) * static_cast<float>(swarm.frames));
        painter.DrawPart(*layer.picture, { frame / static_cast<float>(swarm.frames), 0, 1.0f / static_cast<float>(swarm.frames), 1 }, place * turned,
            Box::Around({}, piece), shown, layer.isGlow ? Blend::Add : Blend::Normal);
    }
}

// Things that lie on the field, one in a cell. What lies where follows from the cell's numbers alone.
void MapView::DrawSpread(const MapData::Layer& layer, Painter& painter, const Affine& place, Color tint, const Sight& sight) const
{
    const MapData::Spread& spread = layer.spread;
    const auto pieces = static_cast<float>(spread.pieces);
    const Vec2 cell = spread.cell * unit, piece{ layer.picture->Size().x * unit / pieces, layer.picture->Size().y * unit };
    const auto cells = [](float length, float each) { return static_cast<int>(std::floor(length / each)); };
    // A thing may reach into the cells around its own.
    const int firstRow = std::max(0, cells(top - sight.upperLeft.y, cell.y) - 1);
    const int lastRow = std::min(cells(top - sight.lowerRight.y, cell.y) + 1, cells(top - bottom, cell.y) - 1);
    const int firstColumn = cells(sight.upperLeft.x, cell.x) - 1, lastColumn = cells(sight.lowerRight.x, cell.x) + 1;
    for (int row = firstRow; row <= lastRow; row++)
        for (int column = firstColumn; column <= lastColumn; column++) {
            std::uint32_t mixed = (static_cast<std::uint32_t>(column) * 73856093u ^ static_cast<std::uint32_t>(row) * 19349663u) + 2654435769u;
            const auto next = [&] { // from 0 to 1
                mixed ^= mixed << 13, mixed ^= mixed >> 17, mixed ^= mixed << 5;
                return static_cast<float>(mixed >> 8) / 16777216;
            };
            next(); // the first still shows the pattern of the cells
            if (next() >= spread.share)
                continue;
            const float which = std::floor(next() * pieces), size = Lerp(spread.size.x, spread.size.y, next());
            const float x = (static_cast<float>(column) + next()) * cell.x, y = top - (static_cast<float>(row) + next()) * cell.y;
            const float reach = piece.y * size / 2;
            const Affine lying{ next() < 0.5f ? -size : size, 0, 0, size, x, std::min(std::max(y, bottom + reach), top - reach) };
            painter.DrawPart(*layer.picture, { which / pieces, 0, 1 / pieces, 1 }, place * lying, Box::Around({}, piece), tint);
        }
}

void GroundShadow::Draw(Painter& painter, const Affine& place, Color tint)
{
    constexpr float flat = 0.2f; // how the ground is seen: an ellipse five times as wide as high
    painter.Ellipse(place, Vec2{ width, width * flat } / 2, tint * MapView::Shadow() * Color{ 1, 1, 1, 0.3f });
    if (!hasRing)
        return;
    const auto ring = [&](Color color, float thickness) {
        const Vec2 radius = Vec2{ 1, 0.26f } * (width * 0.63f), half{ thickness / 2, thickness / 2 };
        painter.Ring(place, radius - half, radius + half, tint * color);
    };
    ring({ 0.11f, 0.38f, 0.33f, 0.75f }, 0.09f);
    ring({ 0.54f, 0.94f, 0.8f, 0.75f }, 0.04f);
}

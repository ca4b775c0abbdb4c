#include "engine/MapView.h"
#include "engine/Canvas.h"
#include "engine/Context.h"
#include "engine/Figure.h"
#include "engine/JsonFile.h"
#include <numbers>

COMPONENT(MapView)
COMPONENT(GroundShadow)

static constexpr float unit = 0.01f; // of the world, for each unit of a drawing

std::shared_ptr<MapData> MapData::Read(Name path)
{
    using namespace JsonFile;
    const object from = JsonFile::Read(path.Text() + "/map.json");
    if (from.empty())
        return nullptr;
    const auto map = std::make_shared<MapData>();
    map->fieldTop = Number(Object(from, "field"), "top", map->fieldTop);
    map->fieldBottom = Number(Object(from, "field"), "bottom", map->fieldBottom);
    FromText(Text(from, "light"), map->light);
    FromText(Text(from, "shadow"), map->shadow);
    for (const value& entry : List(from, "layers")) {
        const object& layer = Object(&entry);
        if (auto picture = Assets::Load<Picture>(path.Text() + "/" + std::string(Text(layer, "picture"))))
            map->layers.push_back({ std::move(picture), Number(layer, "y"), Number(layer, "speed", 1), Flag(layer, "front") });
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
struct MapLight { Color shadow{ 0.13f, 0.13f, 0.12f }; };
}

Color MapView::Shadow() { return State<MapLight>().shadow; }

void MapView::OnCreated()
{
    sortingLayer = "Background";
    MapFront& front = Object().Add<MapFront>();
    front.view = this;
    front.sortingLayer = "Effect";
    front.sortingOrder = 10000;
    if (name)
        SetMap(name);
}

void MapView::SetMap(Name path)
{
    const auto next = Assets::Load<MapData>(path);
    if (!next)
        return;
    map = next;
    Figure::SetLight(map->light);
    State<MapLight>().shadow = map->shadow;
}

void MapView::Draw(Painter& painter, const Affine& place, Color tint) { DrawLayers(painter, place, tint, false); }

void MapView::DrawLayers(Painter& painter, const Affine& place, Color tint, bool isFront) const
{
    if (!map)
        return;
    const Affine toWorld = place.Inverse();
    const Vec2 upperLeft = toWorld.Point({}), lowerRight = toWorld.Point(Screen::Size());
    const float middle = (upperLeft.x + lowerRight.x) / 2;

    for (const MapData::Layer& layer : map->layers) {
        if (layer.isFront != isFront)
            continue;
        const Vec2 size = layer.picture->Size() * unit;
        const float above = (map->fieldTop - layer.y) * unit; // its upper edge, over the field's
        if (layer.speed == 0) {                               // the sky is as wide as the screen, however much of the world is seen
            const float scale = std::max((lowerRight.x - upperLeft.x) / size.x, (upperLeft.y - lowerRight.y) / 19.2f);
            painter.Draw(*layer.picture, place, { middle - size.x * scale / 2, upperLeft.y - size.y * scale, size.x * scale, size.y * scale }, tint);
            continue;
        }

        // One piece of the picture, from row to row, as often side by side as the screen is wide.
        const auto draw = [&](float firstRow, float lastRow, float high, float low, bool isTurned) {
            if (high <= low || low >= upperLeft.y || high <= lowerRight.y)
                return;
            const Affine upright = isTurned ? place * Affine{ 1, 0, 0, -1, 0, high + low } : place;
            const float start = middle * (1 - layer.speed) - 5.4f;
            for (float x = start + std::floor((upperLeft.x - start) / size.x) * size.x; x < lowerRight.x; x += size.x)
                painter.DrawPart(*layer.picture, { 0, firstRow * unit / size.y, 1, (lastRow - firstRow) * unit / size.y }, upright, { x, low, size.x, high - low }, tint);
        };
        const float height = layer.picture->Size().y;
        const float fieldFirst = map->fieldTop - layer.y, fieldLast = map->fieldBottom - layer.y; // its rows
        if (layer.isFront)
            draw(0, height, bottom + fieldLast * unit, bottom + fieldLast * unit - size.y, false);
        else if (fieldFirst < 0 || fieldLast > height)
            draw(0, height, top + above, top + above - size.y, false);
        else {
            // The ground: its field again and again, every second time upside down, so that the pieces join.
            draw(0, fieldFirst, top + above, top, false);
            const float painted = (fieldLast - fieldFirst) * unit;
            const int pieces = 1 + 2 * static_cast<int>(std::round(std::max(0.0f, ((top - bottom) / painted - 1) / 2)));
            const float piece = (top - bottom) / static_cast<float>(pieces);
            for (int i = 0; i < pieces; i++)
                draw(fieldFirst, fieldLast, top - i * piece, top - (i + 1) * piece, i % 2);
            const float rest = size.y - fieldLast * unit;
            for (int i = 0; rest > 0 && bottom - i * rest > lowerRight.y; i++)
                draw(fieldLast, height, bottom - i * rest, bottom - (i + 1) * rest, i % 2);
        }
    }
}

void GroundShadow::Draw(Painter& painter, const Affine& place, Color tint)
{
    constexpr int corners = 20;
    Painter::Vertex around[corners];
    std::uint16_t order[(corners - 2) * 3];
    for (int i = 0; i < corners; i++) {
        const float turn = static_cast<float>(i) / corners * 2 * std::numbers::pi_v<float>;
        around[i] = { std::cos(turn) * width / 2, std::sin(turn) * width / 10, {}, 0, 0 };
    }
    for (int i = 0; i < corners - 2; i++)
        order[i * 3] = 0, order[i * 3 + 1] = i + 1, order[i * 3 + 2] = i + 2;
    painter.Triangles(nullptr, around, order, place, tint * MapView::Shadow() * Color{ 1, 1, 1, 0.3f });
}

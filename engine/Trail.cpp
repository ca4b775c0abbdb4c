#include "engine/Trail.h"
#include "engine/Painter.h"
#include "engine/Task.h"
#include <algorithm>

COMPONENT(Trail)

static constexpr std::size_t mostPoints = 64;

void Trail::OnLateFrame()
{
    const float passed = static_cast<float>(GameTime::Delta());
    std::size_t gone = 0;
    for (Point& point : points)
        gone += (point.left -= passed) <= 0;
    gone = std::max(gone, points.size() == mostPoints ? std::size_t(1) : 0);
    points.erase(points.begin(), points.begin() + gone);
    const Vec2 now = Object().Position().XY();
    if (points.empty() || points.back().at != now)
        points.push_back({ now, seconds });
}

void Trail::OnDisabled()
{
    Graphic::OnDisabled();
    Clear();
}

void Trail::Draw(Painter& painter, const Affine& place, Color tint)
{
    if (points.size() < 2)
        return;
    // Two corners for each point, to both sides of the way.
    Painter::Vertex corners[2 * mostPoints];
    const std::size_t count = points.size();
    for (std::size_t i = 0; i < count; i++) {
        const Vec2 way = (points[std::min(i + 1, count - 1)].at - points[i ? i - 1 : 0].at).Normalized();
        const float share = points[i].left / seconds;
        const Vec2 side = Vec2{ -way.y, way.x } * (width / 2 * share);
        const Color32 color = Lerp(endColor, Color{}, share);
        const Vec2 left = points[i].at + side, right = points[i].at - side;
        corners[2 * i] = { left.x, left.y, color, 0, 0 };
        corners[2 * i + 1] = { right.x, right.y, color, 0, 0 };
    }
    painter.Band(nullptr, { corners, 2 * count }, place * Object().World().Inverse(), tint, isGlow ? Blend::Add : Blend::Normal);
}

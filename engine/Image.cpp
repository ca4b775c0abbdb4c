#include "engine/Image.h"
#include "engine/Painter.h"
#include "engine/RectTransform.h"
#include <numbers>

COMPONENT(Image)
COMPONENT(SpriteRenderer)

static void Exchange(PictureRef& picture, Name path)
{
    if (picture && picture->Path() == path)
        return;
    if (PictureRef loaded = Assets::Load<Picture>(path))
        picture = std::move(loaded);
}

void Image::SetPicture(Name path) { Exchange(picture, path); }
Vec2 Image::PreferredSize(float) { return picture ? picture->Size() : Vec2{}; }

void Image::Draw(Painter& painter, const Affine& place, Color tint)
{
    const RectTransform* rect = Object().Rect();
    const float amount = fillKind == FillKind::Whole ? 1 : std::clamp(fillAmount, 0.0f, 1.0f);
    if (!rect || amount <= 0)
        return;
    const Blend blend = isGlow ? Blend::Add : Blend::Normal;
    Box area = rect->Local();
    if (keepsProportions && picture) {
        const Vec2 size = picture->Size();
        area = Box::Around(area.Middle(), size * std::min(area.width / size.x, area.height / size.y));
    }
    if (fillKind == FillKind::Radial && amount < 1)
        return DrawSector(painter, place, area, tint);

    if (isCropped && picture) {
        const Vec2 size = picture->Size();
        const float scale = std::max(area.width / size.x, area.height / size.y);
        const Vec2 share{ area.width / (size.x * scale), area.height / (size.y * scale) };
        return painter.DrawPart(*picture, { (1 - share.x) / 2, 1 - share.y, share.x, share.y }, place, area, tint, blend);
    }

    Box filled = area, source{ 0, 0, 1, 1 };
    if (fillKind == FillKind::Horizontal) {
        filled.width *= amount;
        source.width = amount;
        if (isFillReversed)
            filled.x += area.width - filled.width, source.x = 1 - amount;
    } else if (fillKind == FillKind::Vertical) {
        filled.height *= amount;
        source.height = amount;
        if (isFillReversed)
            filled.y += area.height - filled.height;
        else
            source.y = 1 - amount;
    }
    if (!picture)
        painter.Fill(place, filled, tint, blend);
    else if (amount == 1 || picture->HasBorders())
        painter.Draw(*picture, place, filled, tint, blend, borderScale);
    else
        painter.DrawPart(*picture, source, place, filled, tint, blend);
}

// A fan around the middle, from the top to where the hand of a clock has come, with a point at each corner on the way.
void Image::DrawSector(Painter& painter, const Affine& place, const Box& area, Color tint) const
{
    constexpr float turn = 2 * std::numbers::pi_v<float>;
    const Vec2 half = area.Size() / 2, size = picture ? picture->Size() : Vec2{ 1, 1 };
    const float end = fillAmount * turn;
    Painter::Vertex fan[12], *next = fan; // the middle and a corner, again and again
    const auto add = [&](Vec2 corner) {   // from the middle, in halves of the area
        if (isFillReversed)
            corner.x = -corner.x;
        for (const Vec2 from : { Vec2{}, corner }) {
            const Vec2 at = area.Middle() + from * half;
            *next++ = { at.x, at.y, {}, (from.x + 1) / 2 * size.x, (1 - from.y) / 2 * size.y };
        }
    };
    add({ 0, 1 });
    for (const float corner : { 1, 3, 5, 7 })
        if (end > corner * turn / 8)
            add({ corner < 4 ? 1.0f : -1.0f, corner == 1 || corner == 7 ? 1.0f : -1.0f });
    const Vec2 hand{ std::sin(end), std::cos(end) };
    add(hand / std::max(std::abs(hand.x), std::abs(hand.y)));
    painter.Band(picture.get(), { fan, next }, place, tint, isGlow ? Blend::Add : Blend::Normal, std::max(area.width / size.x, area.height / size.y));
}

void SpriteRenderer::SetPicture(Name path) { Exchange(picture, path); }
Vec2 SpriteRenderer::PreferredSize(float) { return picture ? picture->Size() / 100 : Vec2{}; }

void SpriteRenderer::Draw(Painter& painter, const Affine& place, Color tint)
{
    if (!picture)
        return;
    const Vec2 size = picture->Size() / 100;
    painter.Draw(*picture, place, { -pivot.x * size.x, -pivot.y * size.y, size.x, size.y }, tint, isGlow ? Blend::Add : Blend::Normal);
}

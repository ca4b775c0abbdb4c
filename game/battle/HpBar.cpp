#include "battle/HpBar.h"
#include "engine/Canvas.h"
#include "engine/Context.h"
#include "engine/Painter.h"
#include "engine/Task.h"
#include "engine/Tween.h"
#include "player/PlayerUtils.h"
#include <algorithm>
#include <numbers>

COMPONENT(MonsterHpBar)
COMPONENT(PlayerHpBar)
COMPONENT(PerilLight)

void HpBar::SetShare(float next, bool isTrailing)
{
    share = std::clamp(next, 0.0f, 1.0f);
    if (isTrailing && share < trail)
        trailStart = trail, trailLeft = trailSeconds;
    else
        trail = share, trailLeft = 0;
}

void HpBar::Fade(float alpha, float seconds)
{
    fadeTo = alpha;
    fadeSpeed = seconds > 0 ? 1 / seconds : 0;
    if (seconds <= 0)
        SetAlpha(alpha);
}

void HpBar::OnLateFrame()
{
    const float passed = static_cast<float>(GameTime::Delta());
    if (trailLeft > 0) {
        trailLeft = std::max(0.0f, trailLeft - passed);
        trail = Lerp(trailStart, share, Eased(Ease::OutQuad, 1 - trailLeft / trailSeconds));
    }
    if (color.a != fadeTo)
        SetAlpha(fadeTo > color.a ? std::min(fadeTo, color.a + fadeSpeed * passed) : std::max(fadeTo, color.a - fadeSpeed * passed));
}

void HpBar::Draw(Painter& painter, const Affine& place, Color tint)
{
    Affine upright = place;
    upright.xx = std::abs(upright.xx); // its fighter may look to the left
    constexpr float edge = 0.035f;
    const auto fill = [&](float from, float to, float margin, Color color) {
        const float inner = width - 2 * edge, left = -width / 2 + edge - margin + inner * from;
        painter.Fill(upright, { left, -height / 2 + edge - margin, inner * (to - from) + 2 * margin, height - 2 * (edge - margin) }, color * tint);
    };
    fill(0, 1, edge, { 0.13f, 0.125f, 0.12f });
    fill(0, 1, 0, { 0.3f, 0.25f, 0.24f });
    if (trail > share)
        fill(share, trail, 0, { 1, 0.85f, 0.35f });
    if (share > 0) {
        fill(0, share, 0, share < lowShare ? lowColor : fullColor);
        Affine raised = upright;
        painter.Fill(raised, { -width / 2 + edge, 0.005f, (width - 2 * edge) * share, height / 2 - edge - 0.005f }, Color{ 1, 1, 1, 0.25f } * tint);
    }
}

void MonsterHpBar::SetInfo()
{
    SetShare(1, false);
    Fade(0, 0);
}

void MonsterHpBar::RefreshHp(float next)
{
    Fade(1, 0);
    SetShare(next, true);
}

void MonsterHpBar::Hide() { Fade(0, 0.3f); }

static float HeroShare()
{
    const PlayerValues& player = State<PlayerValues>();
    return player.MaxHp > 0 ? static_cast<float>(player.Hp / player.MaxHp) : 0;
}

void PlayerHpBar::Show(bool isShow)
{
    Fade(isShow ? 1 : 0, 0);
    SetShare(HeroShare(), false);
}

void PlayerHpBar::OnLateFrame()
{
    if (const float share = HeroShare(); share != Share())
        SetShare(share, true);
    HpBar::OnLateFrame();
}

void PerilLight::OnLateFrame()
{
    constexpr float comes = 0.25f, goes = 0.5f; // seconds
    const float share = HeroShare(), passed = static_cast<float>(GameTime::Delta());
    const double hp = State<PlayerValues>().Hp;
    isHurt = share < HpBar::lowShare && (isHurt || hp < hpBefore);
    hpBefore = hp;
    const float goal = share > 0 ? std::clamp((HpBar::lowShare - share) / HpBar::lowShare + 0.4f, 0.0f, 1.0f) : 0;
    strength = std::clamp(isHurt ? goal : 0, strength - passed / goes, strength + passed / comes);
    seconds = strength > 0 ? seconds + passed : 0;
}

void PerilLight::Draw(Painter& painter, const Affine&, Color tint)
{
    if (strength <= 0)
        return;
    constexpr float depth = 0.22f, beat = 0.8f; // of the screen's width; seconds
    const float pulse = 0.75f + 0.25f * std::cos(seconds / beat * 2 * std::numbers::pi_v<float>);
    const Vec2 screen = Screen::Size();
    Painter::Vertex frame[10], *next = frame; // around the screen, at its edge and inside
    for (const Vec2 corner : { Vec2{ 0, 0 }, { 1, 0 }, { 1, 1 }, { 0, 1 }, { 0, 0 } }) {
        const Vec2 outside = corner * screen, inside = outside + (Vec2{ 1, 1 } - corner * 2) * (screen.x * depth);
        *next++ = { outside.x, outside.y, {}, 0, 0 };
        *next++ = { inside.x, inside.y, { 255, 255, 255, 0 }, 0, 0 };
    }
    painter.Band(nullptr, frame, {}, tint.WithAlpha(tint.a * strength * pulse));
}

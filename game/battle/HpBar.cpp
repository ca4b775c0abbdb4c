#include "battle/HpBar.h"
#include "engine/Context.h"
#include "engine/Task.h"
#include "engine/Tween.h"
#include "player/PlayerUtils.h"

COMPONENT(MonsterHpBar)
COMPONENT(PlayerHpBar)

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
        fill(share, trail, 0, trailColor);
    if (share > 0) {
        fill(0, share, 0, fullColor);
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

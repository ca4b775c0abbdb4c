#pragma once
#include "engine/Graphic.h"

// The life of a fighter: the present share, and a second bar that slides after it when he is hurt.
class HpBar : public Graphic {
public:
    float width = 1.1f, height = 0.13f;                          // in world units
    Color fullColor{ 0.85f, 0.27f, 0.2f }, lowColor = fullColor; // the last below a share of lowShare
    static constexpr float lowShare = 0.3f;

    void SetShare(float share, bool isTrailing);
    float Share() const { return share; }
    void Fade(float alpha, float seconds); // 0: at once

    void Draw(Painter& painter, const Affine& place, Color tint) override;
    void OnLateFrame() override;
    FIELDS(Graphic, width, height, fullColor, lowColor)

private:
    static constexpr float trailSeconds = 0.65f;
    float share = 1, trail = 1, trailStart = 1, trailLeft = 0;
    float fadeTo = 1, fadeSpeed = 0;
};

// Over an enemy: unseen until the first hit, and gone soon after the last.
class MonsterHpBar : public HpBar {
public:
    void SetInfo();
    void RefreshHp(float share);
    void Hide();
};

// Below the hero's feet; it follows his life by itself.
class PlayerHpBar : public HpBar {
public:
    void Show(bool isShow);
    void OnLateFrame() override;
};

// At the edges of the screen, over the fight: it beats while the hero's life runs out.
class PerilLight : public Graphic {
public:
    void OnLateFrame() override;
    void Draw(Painter& painter, const Affine& place, Color tint) override;
    FIELDS(Graphic)

private:
    float strength = 0, seconds = 0;
    double hpBefore = 0;
    bool isHurt = false; // since he was well: more health to have isn't less of it
};

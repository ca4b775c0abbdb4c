#include "battle/FighterLook.h"
#include "battle/EnemyControllerBase.h"
#include "engine/Context.h"
#include "engine/Figure.h"
#include "engine/MapView.h"
#include "engine/Task.h"
#include <algorithm>
#include <numbers>

COMPONENT(FighterLook)
COMPONENT(ShinesThrough)

void FighterLook::OnCreated()
{
    figure = Get<Figure>();
    shadow = Get<GroundShadow>();
}

void FighterLook::Reset()
{
    flashTime = -flashRest;
    joltTime = 0;
    if (figure)
        figure->SetAlpha(1);
}

float FighterLook::Breadth() const { return shadow ? shadow->width / 1.04f : 1; }

void FighterLook::OnLateFrame()
{
    const float passed = static_cast<float>(GameTime::Delta());
    flashTime = std::max(-flashRest, flashTime - passed);
    joltTime = std::max(0.0f, joltTime - passed);

    const GameObject* fighter = Object().Parent();
    const float height = (fighter ? *fighter : Object()).Position().y;
    const float nearness = std::clamp((7.4f - height) / 20.4f, 0.0f, 1.0f); // over the whole field
    const float size = Lerp(0.9f, 1.06f, nearness);
    const float jolt = joltTime > 0 ? 0.12f * std::sin(joltTime / joltSeconds * std::numbers::pi_v<float>) : 0;
    const Vec3 scale{ size * (1 + jolt), size * (1 - jolt * 0.6f), 1 };
    if (scale != Object().LocalScale())
        Object().SetLocalScale(scale);

    const int order = static_cast<int>((forward - height) * 100);
    if (figure) {
        static const Name bodies, effects = "Effect";
        constexpr int aboveSkills = -40;
        figure->sortingLayer = isOnTop ? effects : bodies;
        figure->sortingOrder = isOnTop ? aboveSkills + order / 100 : order;
        figure->flash = 0.85f * flashStrength * std::max(0.0f, flashTime) / flashSeconds;
    }
    if (shadow && figure)
        shadow->SetAlpha(figure->color.a);
}

// --- the hero in a crowd ----------------------------------------------------------------------------------------------

void ShinesThrough::OnCreated()
{
    figure = Get<Figure>();
    ring = Get<GroundShadow>();
    if (GameObject* light = Object().Parent()->FindChild("halo"))
        halo = light->Get<Graphic>();
    look = Get<FighterLook>();
}

bool ShinesThrough::IsCovered() const
{
    constexpr int crowd = 2; // so many around him, and what flashes on them covers him too
    constexpr float around = 2.5f;
    int near = 0;
    constexpr Vec2 reach{ 1, 1.9f }; // half the width of two bodies, and the height of one
    const Vec2 own = Object().Position().XY();
    return std::ranges::any_of(State<EnemyField>().enemies, [&](const EnemyControllerBase* enemy) {
        const Vec2 way = own - enemy->Object().Position().XY();
        const float size = std::abs(enemy->Object().LocalScale().y);
        near += enemy->IsBoss() ? crowd : way.SqrLength() < around * around ? 1 : 0;
        return near >= crowd || (std::abs(way.x) < reach.x * size && way.y > look->forward && way.y < reach.y * size);
    });
}

void ShinesThrough::OnLateFrame()
{
    constexpr float fadeSeconds = 0.15f;
    const float step = static_cast<float>(GameTime::Delta()) / fadeSeconds;
    strength = std::clamp(strength + (IsCovered() ? step : -step), 0.0f, 1.0f);
    flash = std::max(figure->flash, 0.1f * strength);
    if (halo)
        halo->SetAlpha(strength);
}

void ShinesThrough::Draw(Painter& painter, const Affine& place, Color tint)
{
    if (strength > 0)
        ring->Draw(painter, place, tint * Color{ 1, 1, 1, strength });
    figure->DrawBody(painter, place, tint * figure->color);
}

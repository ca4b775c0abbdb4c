#include "battle/FighterLook.h"
#include "battle/EffectUtils.h"
#include "battle/EnemyControllerBase.h"
#include "engine/Canvas.h"
#include "engine/Context.h"
#include "engine/Figure.h"
#include "engine/MapView.h"
#include "engine/Task.h"
#include <algorithm>
#include <numbers>

COMPONENT(FighterLook)
COMPONENT(CrowdMist)

void FighterLook::OnSetUp()
{
    figure = Get<Figure>();
    shadow = Get<GroundShadow>();
}

void FighterLook::OnCreated() { isPlaced = !figure->sortingLayer.IsEmpty(); }

void FighterLook::Reset()
{
    flashTime = -flashRest;
    joltTime = 0;
    figure->SetAlpha(1);
}

float FighterLook::Breadth() const { return shadow->width / 1.04f; }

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

    if (!isPlaced) {
        static const Name bodies, front = "Number";
        constexpr int behindNumbers = -5000;
        figure->sortingLayer = isOnTop ? front : bodies;
        figure->sortingOrder = static_cast<int>(-height * 100) + (isOnTop ? behindNumbers : 0);
    }
    figure->flash = 0.85f * flashStrength * std::max(0.0f, flashTime) / flashSeconds;
    shadow->SetAlpha(figure->color.a);
}

// --- the crowd --------------------------------------------------------------------------------------------------------

void CrowdMist::OnLateFrame()
{
    constexpr float around = 4, few = 3, many = 9, comes = 0.4f, goes = 1.5f; // seconds, the last two
    const Vec2 hero = Object().Position().XY();
    const auto isNear = [&](const EnemyControllerBase* enemy) { return (enemy->Object().Position().XY() - hero).SqrLength() < around * around; };
    const auto near = std::ranges::count_if(State<EnemyField>().enemies, isNear);
    const float crowd = static_cast<float>(near) + static_cast<float>(EffectUtils::CountShown()) / 2, passed = static_cast<float>(GameTime::Delta());
    density = std::clamp(std::clamp((crowd - few) / (many - few), 0.0f, 1.0f), density - passed / goes, density + passed / comes);
}

void CrowdMist::Draw(Painter& painter, const Affine& place, Color tint)
{
    const Affine toWorld = place.Inverse();
    const Vec2 upperLeft = toWorld.Point({}), lowerRight = toWorld.Point(Screen::Size());
    painter.Fill(place, { upperLeft.x, lowerRight.y, lowerRight.x - upperLeft.x, upperLeft.y - lowerRight.y }, MapView::Mist().WithAlpha(tint.a * density));
}

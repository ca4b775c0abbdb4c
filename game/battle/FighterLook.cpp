#include "battle/FighterLook.h"
#include "engine/Figure.h"
#include "engine/MapView.h"
#include "engine/Task.h"
#include <algorithm>
#include <numbers>

COMPONENT(FighterLook)

void FighterLook::OnCreated()
{
    figure = Get<Figure>();
    shadow = Get<GroundShadow>();
}

void FighterLook::Reset()
{
    flashTime = joltTime = 0;
    if (figure)
        figure->SetAlpha(1);
}

void FighterLook::OnLateFrame()
{
    const float passed = static_cast<float>(GameTime::Delta());
    flashTime = std::max(0.0f, flashTime - passed);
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
        figure->sortingOrder = order;
        figure->flash = 0.85f * flashTime / flashSeconds;
    }
    if (shadow && figure)
        shadow->SetAlpha(figure->color.a);
}

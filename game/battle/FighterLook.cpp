#include "battle/FighterLook.h"
#include "battle/Battlefield.h"
#include "battle/EnemyControllerBase.h"
#include "engine/Canvas.h"
#include "engine/Context.h"
#include "engine/Figure.h"
#include "engine/MapView.h"
#include "engine/Painter.h"
#include "engine/Task.h"
#include "engine/Tween.h"
#include <algorithm>
#include <numbers>

COMPONENT(FighterLook)
COMPONENT(BossBanners)
COMPONENT(AmongFighters)
COMPONENT(CrowdMist)

static constexpr Color hurtRim{ 0.93f, 0.2f, 0.14f }, threatRim{ 1, 0.93f, 0.4f };

// What stands nearer is drawn later.
static int OrderAt(float height) { return static_cast<int>(-height * 100); }

void FighterLook::OnSetUp()
{
    figure = Get<Figure>();
    rim = Get<FigureRim>();
    shadow = Get<GroundShadow>();
}

void FighterLook::OnCreated()
{
    calmRim = rim->color;
    calmLine = rim->line;
    struct Tones {
        unsigned given = 0;
    };
    constexpr float tones[] = { 1, 0.8f, 0.9f };
    const float tone = tones[State<Tones>().given++ % std::size(tones)];
    ownColor = figure->color;
    crowdColor = ownColor * Color{ tone, tone, tone };
}

void FighterLook::Reset()
{
    flashTime = -flashRest;
    joltTime = 0;
    riseTime = riseSeconds;
    folded = -1;
}

float FighterLook::Threat() const
{
    static const Name common = "attack_01", heavy = "attack_02";
    if (figure->Playing() != (figure->HasClip(heavy) ? heavy : common))
        return 0;
    constexpr float pace = 6; // the blow lands in the middle of the clip
    return std::clamp(std::min(figure->Share(), 2.0f / 3 - figure->Share()) * pace, 0.0f, 1.0f);
}

float FighterLook::Breadth() const { return shadow->width / 1.04f; }

void FighterLook::OnLateFrame()
{
    const float passed = static_cast<float>(GameTime::Delta());
    flashTime = std::max(-flashRest, flashTime - passed);
    joltTime = std::max(0.0f, joltTime - passed);
    riseTime = std::max(0.0f, riseTime - passed);

    const GameObject* fighter = Object().Parent();
    const float height = (fighter ? *fighter : Object()).Position().y;
    constexpr float top = Battlefield::upperRightOfEnemies.y, bottom = Battlefield::lowerLeft.y;
    const float nearness = std::clamp((top - height) / (top - bottom), 0.0f, 1.0f);
    const float size = Lerp(0.9f, 1.06f, nearness);
    const float jolt = joltTime > 0 ? std::sin(joltTime / joltSeconds * std::numbers::pi_v<float>) : 0;
    const float risen = IsDown() ? 1 - folded : riseTime > 0 ? Eased(Ease::OutBack, 1 - riseTime / riseSeconds) : 1;
    const Vec3 scale{ size * (1 + jolt * 0.12f), size * (1 - jolt * 0.07f) * risen, 1 };
    const Vec3 back{ -0.16f * jolt - (isOnTop ? 0.22f * Breadth() : 0), 0 }; // a boss leaves room for the hero
    if (scale != Object().LocalScale())
        Object().SetLocalScale(scale);
    if (back != Object().LocalPosition())
        Object().SetLocalPosition(back);

    const float flash = flashStrength * std::max(0.0f, flashTime) / flashSeconds;
    figure->flash = 0.85f * flash;
    if (isHero)
        rim->color = Lerp(calmRim, hurtRim, std::min(1.0f, flash * 2));
    else {
        static const Name field = "Field", crowd = "Crowd", boss = "Boss";
        figure->sortingLayer = isOnTop ? boss : IsDown() ? field : crowd;
        figure->sortingOrder = OrderAt(height);
        figure->color = isOnTop ? ownColor : crowdColor;
        const float threat = isOnTop ? Threat() : 0;
        rim->isSlight = !isOnTop;
        rim->color = isOnTop ? Lerp(calmRim, threatRim, threat) : MapView::Mist();
        rim->line = calmLine * (1 + threat);
    }
    shadow->SetAlpha(std::min(1.0f, risen));
}

void BossBanners::OnSetUp()
{
    figure = Get<Figure>();
    wearer = Object().Parent()->Get<Figure>();
}

void BossBanners::OnLateFrame()
{
    constexpr float stiff = 0.5f;    // they lean half as far as his head
    constexpr int behindAll = 10000; // where several bosses fight, nobody's banners cover another one
    const Affine& head = wearer->Head();
    const Vec2 up{ head.yx, head.yy };
    const float height = up.Length(),
                width = height > 0 ? head.Determinant() / height : 0; // below 0 where the head is mirrored; a fallen one has no height left
    Object().SetLocalPosition({ head.x, head.y });
    Object().SetLocalRotation({ 0, 0, Battlefield::Angle({ up.y, -up.x }) * stiff });
    Object().SetLocalScale({ width * length, height * length, 1 });
    figure->sortingLayer = wearer->sortingLayer;
    figure->sortingOrder = wearer->sortingOrder - behindAll;
    figure->flash = wearer->flash;
}

void AmongFighters::OnSetUp() { figure = Get<Figure>(); }
void AmongFighters::OnLateFrame()
{
    const GameObject* whole = Object().Parent(); // a figure may hang above its place
    figure->sortingOrder = OrderAt((whole ? *whole : Object()).Position().y);
}

// --- the crowd --------------------------------------------------------------------------------------------------------

void CrowdMist::OnLateFrame()
{
    constexpr float around = 4, few = 3, many = 9, comes = 0.4f, goes = 1.5f; // seconds, the last two
    const auto& enemies = State<EnemyField>().enemies;
    const Vec2 hero = Object().Position().XY();
    const auto near = std::ranges::count_if(
        enemies, [&](const EnemyControllerBase* enemy) { return (enemy->Object().Position().XY() - hero).SqrLength() < around * around; });
    const float crowd = static_cast<float>(near), passed = static_cast<float>(GameTime::Delta());
    const auto follow = [passed](float& value, float goal) { value = std::clamp(goal, value - passed / goes, value + passed / comes); };
    follow(density, std::clamp((crowd - few) / (many - few), 0.0f, 1.0f));
    const auto bosses = std::ranges::count_if(enemies, &EnemyControllerBase::isBoss);
    follow(veil, bosses > 0 && bosses < std::ssize(enemies) ? density : 0);
}

void CrowdMist::Draw(Painter& painter, const Affine& place, Color tint)
{
    constexpr float ofVeil = 0.5f;
    const Color mist = MapView::Mist();
    painter.Fill({}, { 0, 0, Screen::Size().x, Screen::Size().y }, mist.WithAlpha(tint.a * veil * ofVeil));
    const Affine behind = place * Affine::Move({ 0, 1.1f }); // his body
    constexpr Vec2 around{ 0.7f, 0.7f }, edge{ 2.3f, 2.3f }; // thick so far, and gone there
    const Color shown = mist.WithAlpha(tint.a * density);
    painter.Ellipse(behind, around, shown);
    painter.Ring(behind, around, edge, shown, 0);
}

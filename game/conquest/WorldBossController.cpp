#include "conquest/WorldBossController.h"
#include "battle/CameraUtils.h"
#include "battle/EffectUtils.h"
#include "battle/FighterLook.h"
#include "battle/HpBar.h"
#include "battle/PlayerSpawn.h"
#include "battle/StageManager.h"
#include "conquest/WorldBossUtils.h"
#include "engine/AnimationController.h"
#include "engine/Collider.h"
#include "engine/Figure.h"
#include "engine/Label.h"
#include "engine/Template.h"
#include "framework/ObjectPoolManager.h"
#include "framework/RandomUtils.h"
#include "framework/SoundPlayer.h"
#include <algorithm>

COMPONENT(WorldBossController)
COMPONENT(WorldBossAlly)

static constexpr const char* allyPath = "templates/conquest/WorldBossAlly";
static const NeededTemplates templates{ [] { return std::vector{ NeededTemplate::With<WorldBossAlly>(allyPath) }; } };

// --- the boss ---------------------------------------------------------------------------------------------------------

void WorldBossController::SetInfo(
    EnemyRow info, const MetaEnemyThemeInfo* theme, double power, double life, Handler<CharacterController&> death, EnemyRank rank)
{
    DamageRaceBossController::SetInfo(std::move(info), theme, power, life, std::move(death), rank);
    growth = 0;
    hasFallen = false;
    Appear().Forget();
}

void WorldBossController::OnSpawnEnter() { remainSpawnTime = 60; } // until he has risen

// He comes the way he goes, only backwards.
LifeTask WorldBossController::Appear()
{
    static const Name death = "death_01";
    constexpr float speed = 1.8f;
    constexpr Vec2 places[] = { { -4.8f, -1.9f }, { 4.8f, -2 }, { -5, 1.5f }, { 4.9f, 1.6f } }; // off the hero, who stands beside him
    rest = 60;
    animator->SetOn(false);
    figure->Play(death, { .speed = 0, .share = 1, .loop = Figure::PlayOptions::Once });
    co_await GameTime::Until([] { return !StageManager::Instance()->IsChangingStage(); });
    figure->Play(death, { .speed = -speed, .share = 1, .loop = Figure::PlayOptions::Once });
    co_await GameTime::Until([self = LifeRef<WorldBossController>(this)] { return !self || self->figure->HasEnded(); });
    animator->SetOn(true);
    remainSpawnTime = 0;

    constexpr float warmUp = 3; // his first levels are those of everybody
    rest = warmUp;
    shownLevel = 0;
    const auto allies = WorldBossRecords::GetAllies(WorldBossUtils::CurBattleNodeId()); // a copy: the server may tell of others while they come
    for (std::size_t i = 0; i < std::min(allies.size(), std::size(places)); i++) {
        co_await GameTime::Delay(0.8);
        WorldBossAlly::Join(*this, allies[i], places[i]);
    }
}

void WorldBossController::OnStep()
{
    DamageRaceBossController::OnStep();
    if ((rest -= static_cast<float>(GameTime::Delta())) > 0 || !State<DamageTally>().isRunning)
        return;
    const int level = WorldBossUtils::CurBattleBossLevel();
    if (shownLevel && level > shownLevel)
        Grow();
    shownLevel = level;
}

void WorldBossController::Grow()
{
    static const Name effect = "templates/effects/BossEnter";
    constexpr int most = 8;
    constexpr float step = 0.05f;
    growth = std::min(growth + 1, most);
    rest = 1.5f;
    SetCustomScaleRatio(1 + step * static_cast<float>(growth));
    look->Jolt();
    look->Flash();
    Get<SoundPlayer>()->Play();
    EffectUtils::Show(effect, Object().Position(), { .scale = 2 });
    CameraUtils::StartShake(0.4f, 1.2f);
}

void WorldBossController::Fall()
{
    hasFallen = true;
    Trigger(AnimKey::Death);
    Get<SoundPlayer>()->Play();
    CameraUtils::StartShake(0.8f, 1.5f);
}

// --- who fights at the hero's side ------------------------------------------------------------------------------------

void WorldBossAlly::Join(WorldBossController& boss, const WorldBossRecords::Ally& player, Vec2 place)
{
    static const Name path = allyPath;
    auto* ally = ObjectPoolManager::Instance()->CreateObject<WorldBossAlly>(path, path, nullptr);
    if (!ally)
        return;
    ally->boss = boss;
    ally->nameText->SetText(player.nickname);
    PlayerUtils::SetupSkeletonForCostume(ally->figure, player.armor, PlayerUtils::GetSwordSkinId(player.weapon, nullptr));
    ally->Fight(place).Forget();
}

void WorldBossAlly::OnCreated()
{
    figure = Object().GetInChildren<Figure>(GameObject::Hidden::Include);
    animator = figure->Get<AnimationController>();
    figure->onEvent.Add([this](const Figure::Happening& happening) {
        static const Name effect = "effect";
        if (happening.name == effect)
            EffectUtils::ShowClip(happening.argument, Object().Position(), { .isLeft = Object().LocalScale().x < 0 });
    });
}

void WorldBossAlly::OnFrame()
{
    if (!boss)
        Object().SetActive(false);
}

void WorldBossAlly::Face(bool isLeft)
{
    const float side = isLeft ? -1 : 1;
    Object().SetLocalScale({ side, 1, 1 });
    const Vec3 size = nameText->Object().LocalScale();
    nameText->Object().SetLocalScale({ std::abs(size.x) * side, size.y, 1 }); // to be read from either side
}

LifeTask WorldBossAlly::Fight(Vec2 place)
{
    constexpr float speed = 9, distance = 9;
    const bool isLeft = place.x > 0;
    const Vec3 goal = boss->Object().Position() + Vec3(place);
    Object().SetPosition(goal + Vec3{ isLeft ? distance : -distance, 0 });
    Face(isLeft);
    animator->SetFloat(AnimKey::Speed, 1);
    while ((goal - Object().Position()).SqrLength() > 0) {
        Object().SetPosition(MoveTowards(Object().Position(), goal, speed * static_cast<float>(GameTime::Delta())));
        co_await GameTime::NextFrame();
    }
    animator->SetFloat(AnimKey::Speed, 0);

    constexpr double blow = 0.34;
    for (int blows = 0; State<DamageTally>().isRunning; blows++) {
        animator->SetFloat(AnimKey::AttackIndex, static_cast<float>(blows % 2));
        animator->SetTrigger(AnimKey::Attack);
        co_await GameTime::Delay(blow + (blows % 3 == 2 ? RandomUtils::Range(0.2f, 1.1f) : 0));
    }
    static const Name raiseWeapon = "UseSkill";
    co_await GameTime::Until([boss = boss] { return !boss || boss->HasFallen(); });
    co_await GameTime::Delay(RandomUtils::Range(0.3f, 1.2f));
    animator->SetTrigger(raiseWeapon);
}

#include "battle/CharacterMovement.h"
#include "battle/DpsUtils.h"
#include "battle/EnemyAttackEffect.h"
#include "engine/Collider.h"
#include "engine/Loop.h"
#include "framework/EventUtils.h"
#include "tests/battle/TestBattle.h"
#include <algorithm>

static void Hit(EnemyControllerBase& foe, double damage) { foe.TakeDamage(damage, CriticalType::Normal, AttackMethod::NormalAttack, {}, "NormalAttack"); }

TEST_CASE("A blow hurts at the moment that the clip names, and only who is still there")
{
    TestBattle game;
    game.SpawnBystander();
    const double start = GameTime::RealSeconds();
    game.AddFoe("fox_blade", { 0.8f, 0 });
    while (game.Life() == 1000 && GameTime::RealSeconds() < 20)
        game.RunFrame();
    CHECK(game.Life() == 990);
    // Half a second to appear, the rest of its pause, and 0.2 s until the blade lands.
    CHECK(GameTime::RealSeconds() - start == doctest::Approx(2.2).epsilon(0.03));
    game.Advance(1.9);
    CHECK(game.Life() == 990);
    game.Advance(0.9);
    CHECK(game.Life() == 980);
}

TEST_CASE("Who strolls about doesn't turn to and fro where he has come to")
{
    TestBattle game;
    game.SpawnBystander({ -8, -12 });
    struct Stroller {
        EnemyControllerBase* foe;
        bool isLeft = false;
        int turns = 0;
    };
    std::vector<Stroller> all;
    for (int i = 0; i < 30; i++)
        all.push_back({ &game.AddFoe("fox_blade", { static_cast<float>(i % 6) * 2 - 2, static_cast<float>(i / 6) * 2 - 4 }) });
    game.Advance(0.5);
    int most = 0; // turns in a row, a frame each
    for (int frame = 0; frame < 1800; frame++) {
        game.RunFrame();
        for (Stroller& one : all) {
            one.turns = std::exchange(one.isLeft, one.foe->Object().LocalScale().x < 0) != one.isLeft ? one.turns + 1 : 0;
            most = std::max(most, one.turns);
        }
    }
    CHECK(most < 4);
}

TEST_CASE("A shot flies to where the hero stood")
{
    for (const auto& [stepsAside, frame] :
        { std::pair(false, 1.0 / 60), std::pair(true, 1.0 / 60), std::pair(false, 0.25) }) { // in a long frame it jumps over nobody
        CAPTURE(stepsAside);
        CAPTURE(frame);
        TestBattle game;
        PlayerController& hero = game.SpawnBystander();
        auto* shot = ObjectPoolManager::Instance()->CreateObject<EnemyAttackEffect>("shot", "templates/effects/EnemyAttackEffect", nullptr);
        shot->SetInfo({ -5, 1.5f }, hero.Object().Position() + hero.center, 100, false);
        if (stepsAside)
            hero.Object().SetPosition({ 0, 2 });
        for (double time = 0; time < 1; time += frame)
            Loop::RunFrame(frame);
        CHECK(game.Life() == doctest::Approx(stepsAside ? 1000 : 920)); // ranged hits lose a fifth
        CHECK(shot->Object().IsActive() == stepsAside);
        game.Advance(2.1);
        CHECK_FALSE(shot->Object().IsActive());
    }
}

TEST_CASE("An enemy's shot ends with its fight")
{
    TestBattle game;
    PlayerController& hero = game.SpawnBystander();
    auto* shot = ObjectPoolManager::Instance()->CreateObject<EnemyAttackEffect>("shot", "templates/effects/EnemyAttackEffect", nullptr);
    shot->SetInfo({ -5, 1.5f }, hero.Object().Position() + hero.center, 100, false);
    EventUtils::TriggerEventListener(EventName::StageTransition);
    game.Advance(1);
    CHECK(game.Life() == 1000);
}

TEST_CASE("Whoever aims at the middle of an enemy meets him")
{
    TestBattle game;
    MetaInfoManager::LoadContent();
    for (const MetaEnemyThemeInfo* theme : MetaInfoManager::metaEnemyThemeInfos) {
        CAPTURE(theme->dataId.Text());
        const EnemyControllerBase& foe = game.AddFoe(theme->dataId, {});
        CHECK(foe.GetHitBox().Contains(foe.center.XY()));
    }
}

TEST_CASE("An enemy falls once, and nothing of one life reaches the next")
{
    TestBattle game;
    game.SpawnBystander({ -8, -12 });
    EnemyControllerBase& foe = game.AddFoe("fox_blade", { 6, 0 }, Foe(100));
    foe.ApplyDebuff(DebuffId::burn, 1, { .duration = 9, .dmgRate = 0 });
    foe.ApplyDebuff(DebuffId::reduceMoveAtkSpeedManribingha, 1, { .reduceMoveSpeedRate = 0.9f, .reduceAtkSpeedRate = 0.9f });
    foe.SetCustomScaleRatio(2);
    Hit(foe, 60);
    Hit(foe, 60);
    Hit(foe, 60);
    foe.Death();
    CHECK(game.deaths == 1);
    CHECK(State<EnemyField>().enemies.empty());
    game.Advance(0.4); // he is still falling when the stage takes him away and sends him in again
    foe.Object().SetActive(false);

    EnemyControllerBase& again = game.AddFoe("fox_blade", { 6, 0 }, Foe(100));
    REQUIRE(&again == &foe);
    game.Advance(3);
    CHECK(again.Object().IsActive());
    CHECK_FALSE(again.GetIsDeath());
    CHECK(again.hp == 100);
    CHECK_FALSE(again.HasDebuff(DebuffId::burn));
    CHECK(std::abs(again.Object().LocalScale().x) == 1);
    Collider* found[4];
    CHECK(Overlap::Circle(again.Object().Position().XY() + Vec2{ 0, 1 }, 0.2f, "Enemy", found).size() == 1);
    Hit(again, 100);
    CHECK(game.deaths == 2);
    game.Advance(2);
    CHECK_FALSE(again.Object().IsActive());
}

TEST_CASE("When his reward ends the fight, nobody hears of him any more, and his next life isn't touched")
{
    TestBattle game;
    game.SpawnBystander({ -8, -12 });
    int told = 0;
    EventUtils::AddEventListener(EventName::EnemyDeath, Handler<EnemyControllerBase&>([&](EnemyControllerBase&) { told++; }));
    EnemyControllerBase& foe = game.AddFoe("fox_blade", { 6, 0 }, Foe(100));
    foe.onDeath = [&](CharacterController& fallen) {
        fallen.Object().SetActive(false);
        REQUIRE(&game.AddFoe("fox_blade", { 6, 0 }, Foe(100)) == &foe);
    };
    Hit(foe, 100);
    game.Advance(0.1);
    CHECK(told == 0);
    CHECK_FALSE(foe.GetIsDeath());
}

TEST_CASE("Armour takes 1 of any hit, bosses stand firm, others are pushed force * force / 20 units")
{
    TestBattle game;
    game.SpawnBystander({ -8, -12 });
    auto row = Foe(100, 10, 0);
    row.isArmor = true;
    EnemyControllerBase& armoured = game.AddFoe("jar_brute", { 2, 0 }, row);
    Hit(armoured, 5000);
    CHECK(armoured.hp == 99);
    CHECK(DpsUtils::GetValue(AttackMethod::NormalAttack, "NormalAttack") == 1);

    EnemyControllerBase& boss = game.AddFoe("jar_brute", { 5, 0 }, Foe(100, 10, 0), { .isStageBoss = true, .isBoss = true });
    CHECK(std::abs(boss.Object().LocalScale().x) == doctest::Approx(2.3));
    armoured.KnockbackWithAttackPosition({ 1, 0 }, 8);
    boss.KnockbackWithAttackPosition({ 1, 0 }, 8);
    game.Advance(1);
    CHECK(armoured.Object().Position().x == doctest::Approx(2 + 8 * 8 / 20.0).epsilon(0.03));
    CHECK(boss.Object().Position().x == 5);
}

TEST_CASE("Debuffs: burns tick by their stack, damage rates multiply, slowings wear off")
{
    TestBattle game;
    game.SpawnBystander({ -8, -12 });
    EnemyControllerBase& foe = game.AddFoe("fox_blade", { 6, 0 }, Foe(1e6, 10, 0));
    auto lost = [&, last = 1e6]() mutable { return std::exchange(last, foe.hp.Get()) - foe.hp; };

    foe.ApplyDebuff(DebuffId::dmgRateBonggyeokjin, 1, { .duration = 1, .dmgRate = 0.2 });
    foe.ApplyDebuff(DebuffId::dmgRateBonggyeokjin, 1, { .duration = 1, .dmgRate = 0.5 });         // the latest counts
    foe.ApplyDebuff(DebuffId::dmgRateStelePungsingyeolgye, 1, { .duration = 1, .dmgRate = 0.1 }); // needs no row
    Hit(foe, 100);
    CHECK(lost() == doctest::Approx(165));
    game.Advance(1.1);
    Hit(foe, 100);
    CHECK(lost() == 100);

    foe.ApplyDebuff(DebuffId::burn, 1, { .duration = 1.2f, .dmgRate = 1 });
    game.Advance(0.6);
    CHECK(lost() == 200); // one tick of the hero's 100, doubled
    foe.ApplyDebuff(DebuffId::burn, 1, { .duration = 1.2f, .dmgRate = 1 });
    game.Advance(1.1);
    CHECK(lost() == 2 * 400); // two ticks of two stacks; the time counts from the last one
    game.Advance(1);
    CHECK(lost() == 0);
    CHECK_FALSE(foe.HasDebuff(DebuffId::burn));

    DebuffController slow;
    slow.ApplyDebuff(foe, DebuffId::guardianGirin, 1, { .duration = 2, .reduceMoveSpeedRate = 0.4f, .reduceAtkSpeedRate = 0.2f });
    slow.ApplyDebuff(foe, DebuffId::reduceMoveAtkSpeedManribingha, 1, { .duration = 99, .reduceMoveSpeedRate = 0.5f, .reduceAtkSpeedRate = 0.5f });
    CHECK(slow.MoveFactor() == doctest::Approx(0.3));
    CHECK(slow.AttackFactor() == doctest::Approx(0.4));
    slow.Tick(foe, 1.75f);
    CHECK(slow.MoveFactor() == doctest::Approx(0.8 * 0.5)); // half of its last half second
    slow.Tick(foe, 1.3f);
    CHECK(slow.MoveFactor() == 1);
}

TEST_CASE("What walks by itself turns back at the edge")
{
    TestGame game;
    CharacterMovement& walker = GameObject::Create("walker").Add<CharacterMovement>();
    walker.SetMovementBound(1, -1, 1, -1);
    walker.SetInfo(3);
    walker.MoveToDirection({ 5, 0 });
    float farthest = 0;
    for (int i = 0; i < 60; i++) {
        game.RunFrame();
        farthest = std::max(farthest, walker.Object().Position().x);
    }
    CHECK(farthest > 0.9f);
    CHECK(farthest <= 1);
    walker.MoveToTarget({ -5, 0 });
    game.RunFrame();
    CHECK(walker.Object().LocalScale().x == -1);
}

#include "battle/CameraUtils.h"
#include "battle/DamageText.h"
#include "battle/DpsUtils.h"
#include "battle/EffectUtils.h"
#include "battle/NormalAttackPassive.h"
#include "data/SkillTables.h"
#include "engine/Canvas.h"
#include "engine/Figure.h"
#include "engine/FollowCamera.h"
#include "engine/Joystick.h"
#include "engine/Scene.h"
#include "framework/SettingUtils.h"
#include "tests/FightFixture.h"
#include "tests/battle/TestBattle.h"
#include <algorithm>

namespace {
class SampleProc : public NormalAttackPassive {};
COMPONENT(SampleProc)
}

static void Hurt(PlayerController& hero, double damage) { hero.TakeDamage(damage, CriticalType::Normal, AttackMethod::NormalAttack, {}, "NormalAttack"); }

TEST_CASE("What the hero takes, blocks and survives")
{
    TestBattle game;
    PlayerController& hero = game.SpawnHero();
    PlayerStats& stats = State<PlayerStats>();
    Hurt(hero, 0.3); // at least 1
    CHECK(game.Life() == 999);
    stats.dmgBlockCount_byPerkDmgBlock = 1;
    Hurt(hero, 500);
    CHECK(game.Life() == 999);

    stats.dmgReduce_byHosin = 0.5;
    stats.dmgReduce_byPerkDmgReduceDungeon = 0.5;
    game.SetStat("defense", 100);
    Hurt(hero, 400);
    CHECK(game.Life() == 899);
    State<GlobalValues>()._curContentsId = 5;
    Hurt(hero, 400);
    CHECK(game.Life() == 849);
    stats.dmgReduce_byHosin = 1.2; // two shells at once: a blow doesn't heal
    Hurt(hero, 400);
    CHECK(game.Life() == 849);
    stats.dmgReduce_byHosin = 0;

    stats.dmgImmuneAvailable_byPerkDmgImmune = true;
    stats.dmgImmuneTime_byPerkDmgImmune = 1;
    Hurt(hero, 1e9);
    Hurt(hero, 1e9);
    CHECK(game.Life() == 1);
    hero.Heal(5000);
    CHECK(game.Life() == 1000);
    game.Advance(1.1);
    Hurt(hero, 1e9);
    hero.Heal(5000);
    CHECK(game.Life() < 0);
}

TEST_CASE("The hero dies once, lies still, and stands up for the next fight")
{
    TestBattle game;
    PlayerController& hero = game.SpawnHero();
    int deaths = 0;
    hero.OnPlayerDeath = [&] { deaths++; };
    game.AddFoe("fox_blade", { 1, 0 });
    game.Advance(1);
    CHECK(DpsUtils::GetCount(AttackMethod::NormalAttack, "NormalAttack") > 0);
    Hurt(hero, 900);
    Hurt(hero, 900);
    game.Advance(0.1);
    const int struck = DpsUtils::GetCount(AttackMethod::NormalAttack, "NormalAttack");
    game.Advance(2);
    CHECK(deaths == 1);
    CHECK(hero.GetIsDeath());
    CHECK(DpsUtils::GetCount(AttackMethod::NormalAttack, "NormalAttack") == struck);
    const Figure* figure = hero.Object().GetInChildren<Figure>();
    CHECK(figure->Playing() == "death_01");

    hero.ChangeStateToSpawn();
    game.Advance(0.2);
    CHECK(game.Life() == 1000);
    CHECK(figure->Playing() == "idle_01");
    game.Advance(1);
    CHECK(DpsUtils::GetCount(AttackMethod::NormalAttack, "NormalAttack") > struck);
}

TEST_CASE("Within his reach the hero prefers the far ones, five to three to one; beyond it the nearest")
{
    TestBattle game;
    PlayerController& hero = game.SpawnHero();
    EnemyControllerBase* foes[] = { &game.AddFoe("fox_blade", { 5, 0 }), &game.AddFoe("fox_blade", { 3, 0 }), &game.AddFoe("fox_blade", { 1, 0 }) };
    EnemyControllerBase& outside = game.AddFoe("fox_blade", { -7, 0 });
    int counts[3]{};
    for (int i = 0; i < 9000; i++)
        counts[std::ranges::find(foes, hero.FindAtkTarget()) - foes]++;
    CHECK(std::abs(counts[0] - 5000) < 250);
    CHECK(std::abs(counts[1] - 3000) < 250);
    for (EnemyControllerBase* foe : foes)
        foe->Death();
    CHECK(hero.FindAtkTarget() == &outside);
}

TEST_CASE("He dashes the last units; that blow has no passives in it, the next ones have")
{
    TestBattle game;
    PlayerController& hero = game.SpawnHero();
    MetaPassiveSkillInfo row;
    row.dataId = "passiveSkill_1";
    SampleProc& proc = GameObject::Create("proc").Add<SampleProc>();
    proc.MetaInfo = &row;
    proc.Chance = 1.01;
    proc.DmgRate_NorAtt = 1;
    proc.NorAttDotDuration = 2;
    hero.AppliedPassiveSkillPokryeolbu = proc;
    EnemyControllerBase& foe = game.AddFoe("jar_brute", { 5, 0 }, Foe(1e6, 0, 0));
    struct {
        int dashes = 0, after = 0, normal = 0;
    } seen;
    EventUtils::AddEventListenerWithDouble(EventName::PlayerDashStart, [&](double speed) { seen.dashes += speed == 30; });
    EventUtils::AddEventListener(EventName::PlayerNormalDashAttack, Handler<Vec3>([&](Vec3) { seen.after++; }));
    EventUtils::AddEventListener(EventName::PlayerNormalAttack, Handler<Vec3>([&](Vec3) { seen.normal++; }));

    game.Advance(0.5 + 0.25);
    CHECK(seen.dashes == 1);
    CHECK(seen.after == 1);
    CHECK(foe.hp == 1e6 - 100);
    CHECK_FALSE(foe.HasDebuff(DebuffId::burn));
    game.Advance(0.4);
    CHECK(seen.normal == 1);
    CHECK(foe.hp == 1e6 - 100 - 300); // his own blow and the passive's, twice as strong
    CHECK(foe.HasDebuff(DebuffId::burn));
    CHECK(DpsUtils::GetCount(AttackMethod::PassiveSkill, "passiveSkill_1") == 1);
}

TEST_CASE("He strikes a broad one from its side, wherever a skill has carried him")
{
    TestBattle game;
    MetaInfoManager::LoadContent();
    PlayerController& hero = game.SpawnBystander();
    const EnemyControllerBase& boss = game.AddFoe("siege_turtle", { 8, 1 }, Foe(1e15, 0, 0));
    for (const Vec2 carried : { Vec2{ 8, 1 }, { 8.5f, 2.5f }, { 7, -0.5f } }) { // the field ends right of it
        hero.Object().SetPosition(carried);
        hero.SetIsStop(false);
        game.Advance(1.5);
        CHECK(boss.Object().Position().x - hero.Object().Position().x > boss.GetHitBox().width / 2);
        CHECK(hero.IsInAttackRange(&boss));
    }
}

TEST_CASE("Also in long steps he comes to a stand before a broad one")
{
    TestBattle game;
    MetaInfoManager::LoadContent();
    PlayerController& hero = game.SpawnBystander();
    const EnemyControllerBase& boss = game.AddFoe("siege_turtle", { 4, 0 }, Foe(1e15, 0, 0));
    for (const float begin : { -1.3f, -1.0f, -0.7f, -0.4f, -0.1f }) {
        hero.Object().SetPosition({ begin, 0, 0 });
        hero.SetIsStop(false);
        for (int frame = 0; frame < 30; frame++)
            Loop::RunFrame(1 / 25.0);
        CHECK(hero.IsInAttackRange(&boss));
        const Vec3 stands = hero.Object().Position();
        Loop::RunFrame(1 / 25.0);
        CHECK(hero.Object().Position() == stands);
        hero.SetIsStop(true);
    }
}

TEST_CASE("The joystick takes over, the field has an end, and released he fights on")
{
    TestBattle game;
    PlayerController& hero = game.SpawnHero();
    Joystick& stick = game.Add<Joystick>(game.screen, "stick", { 100, 1500, 200, 200 });
    hero.joystick = stick;
    game.AddFoe("jar_brute", { -3, 0 }, Foe(1e6, 0, 0));
    game.Advance(0.55);
    const MetaSkillInfo tapped;
    hero.OnClickSkill(&tapped);
    Input::KeyDown(Key::Right);
    game.Advance(3);
    CHECK(hero.Object().Position().x == 9);
    CHECK(hero.WaitsWith(tapped));
    CHECK(DpsUtils::Sources().empty());
    Input::KeyUp(Key::Right);
    game.Advance(1.5);
    CHECK_FALSE(hero.WaitsWith(tapped));
    CHECK_FALSE(DpsUtils::Sources().empty());
}

TEST_CASE("The hero wears his weapon, and another player his own, whatever the hero holds")
{
    TestBattle game;
    PlayerController& hero = game.SpawnHero();
    CHECK(PlayerUtils::SpawnPlayer() == &hero);
    CHECK(hero.Object().Position() == Vec3{ 0, -3.84f });
    CHECK(PlayerUtils::GetSwordSkinId() == "weapon/skin_001");
    Figure& figure = GameObject::Create("figure").Add<Figure>();
    figure.SetFigure("figures/hero");
    figure.SetSkins({ "guard", "weapon/crane_blade" });
    PlayerUtils::SetupSkeletonForCostume(&figure, -1, PlayerUtils::GetSwordSkinId(-1, nullptr));
    CHECK(figure.Skins() == std::vector<Name>{ "weapon/skin_001" });
    CHECK(figure.Playing() == "idle_01");
}

TEST_CASE("A number isn't cut: it leaves when the hero comes over it, and keeps clear of panels")
{
    TestBattle game;
    GameObject::Create("camera").Add<Camera>();
    PlayerController& hero = game.SpawnBystander();
    const auto show = [&] {
        DamageText::CreateEnemyDamageText(CriticalType::Normal, 100, { 3, 0 });
        game.RunFrame();
        return State<Scene>().Find<DamageText>()->Count();
    };
    CHECK(show() == 1);
    hero.Object().SetPosition({ 3, -1 });
    game.RunFrame();
    CHECK(State<Scene>().Find<DamageText>()->Count() == 0);
    CHECK(show() == 1); // beside him
    game.Advance(1);
    game.Add<CoversFight>(game.screen, "panel", { 0, 0, 1080, 1920 });
    game.RunFrame();
    CHECK(show() == 0);
}

TEST_CASE("A shake takes the place of one that still runs")
{
    TestBattle game;
    FollowCamera& camera = GameObject::Create("camera").Add<FollowCamera>();
    CameraUtils::StartShake(0.3f, 1);
    game.Advance(0.05);
    CameraUtils::StartShake(0.1f, 2);
    CHECK(camera.amplitude == 2);
    game.Advance(0.13);
    CHECK(camera.amplitude == 0);
    CameraUtils::StartShake(0.5f, 1);
    game.Advance(0.2); // the first one's end would be now
    CHECK(camera.amplitude == 1);
}

TEST_CASE("The camera looks at a newcomer and comes back to the hero, also when the newcomer is gone by then")
{
    TestBattle game;
    FollowCamera& camera = GameObject::Create("camera").Add<FollowCamera>();
    GameObject &hero = GameObject::Create("hero"), &boss = GameObject::Create("boss");
    camera.target = &hero;
    CameraUtils::LookAt(boss, 1);
    CameraUtils::LookAt(boss, 1); // announced twice
    CHECK(camera.target == &boss);
    boss.Destroy();
    game.Advance(1.1);
    CHECK(camera.target == &hero);

    GameObject &first = GameObject::Create("first"), &second = GameObject::Create("second"); // he fell that quickly
    CameraUtils::LookAt(first, 1);
    game.Advance(0.5);
    CameraUtils::LookAt(second, 1);
    game.Advance(0.7);
    CHECK(camera.target == &second);
    game.Advance(0.5);
    CHECK(camera.target == &hero);
}

TEST_CASE("The camera has three distances and comes back to the last one")
{
    TestBattle game;
    GameObject& object = GameObject::Create("camera");
    const Camera& camera = object.Add<Camera>();
    object.Add<FollowCamera>();
    for (const float size : { 11.52f, 7.68f, 9.6f, 11.52f }) {
        CameraUtils::ChangeCameraZoomDepth();
        game.Advance(0.2);
        CHECK(camera.halfHeight == size);
    }
    object.Get<Camera>()->halfHeight = 1;
    game.SpawnHero();
    CHECK(camera.halfHeight == 11.52f);
}

TEST_CASE("The lightning dash strikes the nearest ones in turn, from both sides")
{
    TestBattle game;
    MetaInfoManager::Load({ &MetaInfoManager::META_SKILL_INFO },
        { { "SkillInfo", R"([{"id":19,"dataId":"activeSkill_19","mainElement":"Thunder","elementTypes":"Thunder","range":9,
        "Param01":"2,0,0,0,FIX","Param02":"3,0,0,0,FIX","awakeParam01":"1,0,0,0,FIX","awakeParam02":"0,0,0,0,FIX"}])" } });
    PlayerController& hero = game.SpawnBystander();
    EnemyControllerBase& near = game.AddFoe("jar_brute", { 4, 0 }, Foe(1e6, 0, 0));
    EnemyControllerBase& far = game.AddFoe("jar_brute", { -8, 0 }, Foe(1e6, 0, 0));
    hero.SetIsStop(false);
    hero.OnClickSkill(MetaInfoManager::metaSkillInfos1.Find(19));
    std::vector<float> places;
    for (int strike = 0; strike < 3; strike++) {
        game.Advance(0.2);
        places.push_back(hero.Object().Position().x);
    }
    CHECK(places == std::vector<float>{ 6.2f, -9, 6.2f }); // the field ends at -9
    hero.SetIsStop(true);
    game.Advance(0.3);
    CHECK(near.hp == 1e6 - 2 * 200);
    CHECK(far.hp == 1e6 - 200);
    CHECK(DpsUtils::GetCountValuePair(AttackMethod::ActiveSkill, "activeSkill_19").value == 600);
}

TEST_CASE_FIXTURE(FightFixture, "With simple effects no sparks fly, but a new level is still seen")
{
    State<SettingUtils>().simpleEffectOn = true;
    EffectUtils::Show("figures/effects/hit", {});
    PlayerUtils::AddExp(PlayerUtils::GetExpSumValue(2));
    CHECK(Live("figures/effects/hit") == 0);
    CHECK(Live("figures/effects/level_up") == 1);
}

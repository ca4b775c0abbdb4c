#include "battle/BattlePointToastPopup.h"
#include "battle/DpsUtils.h"
#include "battle/StatKeyUtils.h"
#include "tests/battle/TestBattle.h"

using namespace PlayerStatUtils;

static double fromAltar = 0, seenHalfWay = 0;
static const StatSources::Fill altar{ StatStep::Altar,
    [] {
        AddStat(StatId("atkRate"), fromAltar);
        AddStat(StatId("unheardOf"), fromAltar);
        seenHalfWay = fromAltar > 0 ? Atk.ComputeValue() : 0;
    } };

TEST_CASE("Stats under one name add up, different ones multiply, and unknown ones are dropped")
{
    TestBattle game;
    fromAltar = 0.1;
    game.SetStat("atkRate", 0.4);
    CHECK(GetStat(StatId("atkRate")) == doctest::Approx(0.5));
    CHECK(GetStat(StatId("unheardOf")) == 0);
    CHECK(Atk.ComputeValue() == doctest::Approx(150));
    CHECK(seenHalfWay == 0); // a source that asks gets what is there so far, and nobody keeps it

    fromAltar = 0.6;
    CHECK(Atk.ComputeValue() == doctest::Approx(150));
    EventUtils::TriggerEventListener(EventName::RefreshStat);
    CHECK(Atk.ComputeValue() == doctest::Approx(200));
    fromAltar = 0;
}

TEST_CASE("What the battle uses keeps within its limits")
{
    TestBattle game;
    game.SetStat("atkSpd", 9);
    game.SetStat("moveSpd", 7);
    CHECK(AtkSpeed.ComputeValue() == 5);
    CHECK(MoveSpeed.ComputeValue() == 10);
    CHECK(CoolTimeRate.ComputeValue() == 0.699999988079071);
    game.SetStat("defense", 100);
    CHECK(ReduceDmgRateFromDefense.ComputeValue() == doctest::Approx(0.5));
    CHECK(ComputeDropBonusRate("item_gold") == 1);
}

TEST_CASE("A hit multiplies its circumstances and adds its elements")
{
    TestBattle game;
    GlobalValues& now = State<GlobalValues>();
    PlayerStats& live = State<PlayerStats>();
    game.SpawnHero();
    auto row = Foe();
    row.weaknessTypes = { ElementType::Fire };
    EnemyControllerBase& foe = game.AddFoe("fox_blade", { 5, 0 }, row);
    using enum ElementType;
    const ElementType fire[] = { Fire }, water[] = { Water }, both[] = { Fire, Water };
    const auto damage = [&](ElementTypes elements) { return ComputeDamage(&foe, AttackMethod::ActiveSkill, elements).damage; };

    CHECK(damage({}) == 100);
    CHECK(damage(fire) == 200); // weak to it
    game.SetStat("dmgRateFire", 0.5);
    CHECK(damage(fire) == 300);
    live.dmgRateWater_byHanBingBu = 0.1;
    live.dmgRates_byPet[static_cast<int>(Water)] = 0.1;
    CHECK(damage(water) == doctest::Approx(120));
    CHECK(damage(both) == doctest::Approx(320));

    game.SetStat("dmgRateDungeon", 1);
    CHECK(damage({}) == 100);
    now._curContentsId = 100; // a boss of the road
    CHECK(damage({}) == 100);
    now._curContentsId = 7;
    CHECK(damage({}) == 200);
    now._curContentsId = 3000;
    live._conquestDmgRates[static_cast<int>(Water)] = 1;
    CHECK(damage(water) == doctest::Approx(200 * 2.4));
    now._curContentsId = -1;

    live.dmgRatePerLostHp_byPerkLastStand = 0.01;
    State<PlayerValues>().Hp = 250;
    CHECK(damage({}) == doctest::Approx(175));
    CHECK(ComputeDamage(nullptr, AttackMethod::NormalAttack).damage == 0);
}

TEST_CASE("A critical tier is drawn only when the one below has come")
{
    TestBattle game;
    EnemyControllerBase& foe = game.AddFoe("fox_blade", {});
    const auto hit = [&] { return ComputeDamage(&foe, AttackMethod::NormalAttack); };
    const auto nextDraw = [&] {
        RandomUtils::SetSeed(5);
        hit();
        return RandomUtils::Value();
    };
    game.SetStat("criRate2", 1);
    CHECK(hit().criticalType == CriticalType::Normal);
    RandomUtils::SetSeed(5);
    CHECK(nextDraw() == (RandomUtils::SetSeed(5), RandomUtils::Value()));

    game.SetStat("criRate", 1.01); // the draw may be 1 itself
    game.SetStat("criDmgRate", 1);
    game.SetStat("criRate2", 1.01);
    game.SetStat("criDmgRate2", 0.5);
    CHECK(hit().criticalType == CriticalType::Critical_2);
    CHECK(hit().damage == 300);
}

TEST_CASE("An execution takes the rest of a weak enemy's life")
{
    TestBattle game;
    EnemyControllerBase& foe = game.AddFoe("fox_blade", {}, Foe(1000));
    State<PlayerStats>().executeHpThreshold_byPerkExecute = 10;
    CHECK(ComputeDamage(&foe, AttackMethod::NormalAttack).damage == 100);
    foe.hp = 99;
    const AttackResult hit = ComputeDamage(&foe, AttackMethod::NormalAttack);
    CHECK(hit.damage == 199);
    foe.TakeDamage(hit.damage, hit.criticalType, AttackMethod::NormalAttack, {}, "NormalAttack");
    CHECK(foe.GetIsDeath());
    CHECK(DpsUtils::Sources().empty()); // the meter doesn't count what an execution took
}

TEST_CASE("Strength counts what critical hits are worth")
{
    TestBattle game;
    CHECK(CombatPoint.ComputeValue() == 100);
    CHECK(CompareCombatPoint(nullptr, nullptr) == 100);
    game.SetStat("criRate", 0.5);
    game.SetStat("criDmgRate", 2);
    CHECK(CombatPoint.ComputeValue() == 150);
    const StatChanges more{ { StatId("atk"), 20 } }, less{ { StatId("criRate"), 0.5 } };
    CHECK(CompareCombatPoint(&more, &less) == 120);
}

TEST_CASE("Stats read as the table says")
{
    TestGame game;
    MetaInfoManager::Load({ &MetaInfoManager::META_STAT_KEY_INFO }, { { "StatKeyInfo", R"([
        {"statId":"atk","descId":"Attack","perType":"FIX","profileCategory":"None","combatPointGroup":"None","summaryCalculateRule":"Sum"},
        {"statId":"atkRate","descId":"Attack","perType":"PER","profileCategory":"None","combatPointGroup":"None","summaryCalculateRule":"Sum"}])" } });
    struct {
        const char* stat;
        double value;
        const char *color, *alone, *whole;
    } cases[] = {
        { "atk", 1500, "", "1,500", "Attack +1,500" },
        { "atk", 1500, "#FFD700", "<color=#FFD700>1,500</color>", "Attack <color=#FFD700>+1,500</color>" },
        { "atkRate", 0.1234567, "null", "12.346%", "Attack +12.346%" },
        { "atkRate", 0.125, "#FFD700", "<color=#FFD700>+12.5%</color>", "Attack <color=#FFD700>+12.5%</color>" },
        { "unheardOf", 1, "", "", "" },
    };
    for (const auto& [stat, value, color, alone, whole] : cases) {
        CAPTURE(stat);
        CHECK(StatKeyUtils::GetDescValueWithParam(StatId(stat), value, color) == alone);
        CHECK(StatKeyUtils::GetDescWithParam(StatId(stat), value, color) == whole);
    }
}

TEST_CASE("A change of strength is shown once, when it can be read")
{
    TestBattle game;
    GameObject::Create("depth50", &game.screen, true).tag = "depth50";
    BattlePointToastPopup::ResetCachedBattlePoint();
    const auto change = [&](double atk) {
        DeveloperCommand::Run("stat atk " + std::to_string(atk));
        game.Advance(0.5);
        const bool isShown = game.robot.Sees("nextBattlePointText");
        const std::string text = isShown ? game.Read("prevBattlePointText") + " " + game.Read("nextBattlePointText") : "";
        game.Advance(1.5);
        CHECK_FALSE(game.robot.Sees("nextBattlePointText"));
        return text;
    };
    CHECK(change(250) == "100 250");
    CHECK(change(250.2) == "");
    BattlePointToastPopup::SkipShow();
    CHECK(change(300) == "");
    CHECK(change(200) == "300 200");
}

TEST_CASE("Every stat of the table reaches the fight, not only the number that tells the hero's strength")
{
    TestBattle game;
    MetaInfoManager::LoadContent();
    const auto readAlone = [](std::string_view stat) { // where they are needed
        return stat.ends_with("_conquestBuff") || stat.ends_with("_worldbossBuff") || stat.starts_with("gainBonusRateFrom_")
            || stat.starts_with("gainBonusStageDrop_") || stat.starts_with("research");
    };
    const auto values = [] {
        std::vector<double> values;
        for (const StatCalculator* calculator : StatCalculator::All())
            values.push_back(calculator == &CombatPoint ? 0 : calculator->ComputeValue());
        return values;
    };
    for (const MetaStatKeyInfo* row : MetaInfoManager::metaStatKeyDictionary) {
        const std::string stat = row->statId.Key().Text();
        CAPTURE(stat);
        const std::vector<double> before = values();
        game.SetStat(stat, 0.37);
        CHECK((readAlone(stat) || values() != before));
    }
}

#include "battle/DpsUtils.h"
#include "engine/Format.h"
#include "tests/battle/TestBattle.h"
#include <fstream>
#include <sstream>

// Two waves and a boss with the same chance each time, a line for each second.
static std::string PlayFight()
{
    TestBattle game;
    for (const auto& [stat, value] :
        { std::pair{ "atkSpd", 0.4 }, { "criRate", 0.3 }, { "criDmgRate", 1.0 }, { "criRate2", 0.3 }, { "criDmgRate2", 0.5 }, { "healOnHit", 30.0 } })
        game.SetStat(stat, value);
    const PlayerController& hero = game.SpawnHero();
    std::string story;
    for (int second = 0; second < 30; second++) {
        if (second == 0 || second == 5)
            for (int i = 0; i < 9; i++) {
                const char* looks[] = { "fox_blade", "jar_brute", "lantern_spirit" };
                game.AddFoe(looks[i % 3], RandomUtils::GetRandomVector2({ -7.5f, -4.5f }, { 7.5f, 2.5f }), Foe(second ? 900 : 400, 14))
                    .ApplyDebuff(DebuffId::burn, i % 2, { .duration = 4 });
            }
        if (second == 17)
            game.AddFoe("jar_brute", { 2, 2 }, Foe(6000, 60), { .isStageBoss = true, .isBoss = true });
        game.Advance(1);
        const auto& [count, damage] = DpsUtils::GetCountValuePair(AttackMethod::NormalAttack, "NormalAttack");
        story += Format("{0:D2} s: hero at {1:F1} {2:F1} with {3:F0}, {4} enemies, {5} fallen, {6} blows dealt {7:F0}\n", second + 1,
            hero.Object().Position().x, hero.Object().Position().y, game.Life(), State<EnemyField>().enemies.size(), game.deaths, count, damage);
    }
    return story;
}

TEST_CASE("A whole fight goes as it went before")
{
    const std::string stored = "tests/battle/fight.txt";
    std::ifstream file(stored);
    std::stringstream before;
    before << file.rdbuf();
    const std::string now = PlayFight();
    if (now != before.str())
        std::ofstream("build/fight.txt") << now;
    CHECK_MESSAGE(now == before.str(), "the fight went another way: see build/fight.txt. If that is meant, it becomes ", stored);
}

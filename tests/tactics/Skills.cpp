#include "battle/PlayerStatUtils.h"
#include "battle/skills/ActiveSkillManager.h"
#include "battle/skills/CommonSkill.h"
#include "battle/skills/SkillGeneratorUtils.h"
#include "engine/DeveloperCommand.h"
#include "engine/Figure.h"
#include "engine/Scene.h"
#include "tactics/SkillUtils.h"
#include "tactics/SteleInfo.h"
#include "tests/FightFixture.h"

namespace {
// The hero casts what he is told.
struct Duel : FightFixture {
    void Cast(int number) { REQUIRE(SkillGeneratorUtils::Generate({ .row = SkillUtils.FindMetaInfo(number), .hero = hero, .target = boss })); }
    static int Live() { return FightFixture::Live("templates/skills/"); }
};
}

TEST_CASE("A lone boss takes as many blows of a skill as its damage was reckoned with, at any frame rate, and nothing stays behind")
{
    constexpr struct {
        int skill;
        double hits, tolerance = 0;
    } cases[] = { { 1, 5 }, { 2, 1 }, { 4, 4 }, { 5, 1.5, 1.5 }, { 6, 1 }, { 8, 1 }, { 10, 10 }, { 11, 5 }, { 12, 20 }, { 13, 1.8, 0.5 }, { 14, 12 },
        { 15, 12, 2 }, { 16, 3 }, { 17, 11, 1 }, { 18, 10 }, { 20, 1 }, { 21, 1.2, 0.8 }, { 22, 1 }, { 24, 4 }, { 26, 6 }, { 28, 10 }, { 30, 12 },
        { 32, 6, 2.5 }, { 101, 5 }, { 102, 30 }, { 103, 4 }, { 104, 50 }, { 105, 5 }, { 106, 30 }, { 107, 30 } };
    for (const int rate : { 60, 30 }) {
        Duel duel;
        for (const auto& [skill, hits, tolerance] : cases) {
            CAPTURE(skill);
            CAPTURE(rate);
            const int casts = tolerance > 0 ? 40 : 1; // some fall where they like
            duel.hits = 0;
            for (int cast = 0; cast < casts; cast++) {
                duel.boss->Object().SetPosition({ 2, 0.5f });
                duel.Cast(skill);
                duel.Run(SkillUtils.FindMetaInfo(skill)->rarityType == 7 ? 10 : 8.5, rate);
                CHECK(Duel::Live() == 0);
            }
            const bool burns = skill == 24 || skill == 103; // its ticks count as hits, too
            CHECK(static_cast<double>(duel.hits) / casts >= hits - tolerance);
            if (!burns)
                CHECK(static_cast<double>(duel.hits) / casts <= hits + tolerance);
        }
    }
}

TEST_CASE_FIXTURE(Duel, "A buff makes the hero stronger for its time; two add up and end one after the other")
{
    const auto rate = [] { return State<PlayerStats>().dmgRatePhysical_byGangsin; };
    const double lasts = SkillUtils.GetLevelParam(*SkillUtils.FindMetaInfo(3), 1);
    Cast(3);
    Advance(3);
    const double once = rate();
    CHECK(once > 0);
    Cast(3);
    Advance(0.1);
    CHECK(rate() == doctest::Approx(2 * once));
    Advance(lasts - 3);
    CHECK(rate() == doctest::Approx(once));
    Advance(3.1);
    CHECK(rate() == doctest::Approx(0));

    PlayerStats& stats = State<PlayerStats>();
    Cast(7);
    CHECK(stats.dmgReduce_byHosin > 0);
    CHECK(stats.healRate_byHosin > 1);
    Advance(20);
    CHECK(stats.dmgReduce_byHosin == doctest::Approx(0));
    CHECK(stats.healRate_byHosin == doctest::Approx(1));
}

TEST_CASE_FIXTURE(Duel, "One myth at a time, until the last object of it is gone")
{
    const ActiveSkillManager& skills = *ActiveSkillManager::Instance();
    CHECK_FALSE(skills.IsMythSkillUseLock());
    Cast(104);
    Cast(101);
    Advance(3); // the shorter one has ended
    CHECK(skills.IsMythSkillUseLock());
    Advance(8);
    CHECK_FALSE(skills.IsMythSkillUseLock());
}

TEST_CASE_FIXTURE(Duel, "The hero casts what he wears, in its order, half a second apart")
{
    for (const char* piece : { "activeSkill_1 1", "activeSkill_2 2" })
        DeveloperCommand::Run(std::string("equip ") + piece);
    ActiveSkillManager& skills = *ActiveSkillManager::Instance();
    skills.ResetSkillCoolTime();
    skills.SetGlobalCoolTime(0);
    PlayerUtils::SetAutoSkill(true);
    hero->SetIsStop(false);
    Advance(0.2);
    CHECK(skills.GetRemainCoolTime("activeSkill_1") > 0);
    CHECK(skills.GetRemainCoolTime("activeSkill_2") <= 0);
    Advance(1);
    CHECK(skills.GetRemainCoolTime("activeSkill_2") > 0);
}

TEST_CASE_FIXTURE(Duel, "Steles bring more blows, more objects and larger areas")
{
    const auto hitsOf = [this](int skill) {
        hits = 0;
        Cast(skill);
        Advance(9);
        return hits;
    };
    constexpr struct {
        int skill;
        const char* stele;
        int more;
    } cases[] = {
        { 1, "stele_11", 1 },
        { 4, "stele_39", 1 },
        { 11, "stele_79", 1 },
        { 14, "stele_81", 12 },
        { 20, "stele_44", 1 },
        { 22, "stele_89", 1 },
        { 26, "stele_84", 1 },
        { 28, "stele_86", 1 },
    };
    for (const auto& [skill, stele, more] : cases) {
        CAPTURE(skill);
        const int plain = hitsOf(skill);
        DeveloperCommand::Run(std::string("equip ") + stele);
        CHECK(hitsOf(skill) == plain + more);
    }
}

TEST_CASE_FIXTURE(Duel, "Only what stays long grows paler, no sword in flight and no blow that a stele adds")
{
    DeveloperCommand::Run("equip stele_44");
    SteleInfoManager::Instance()->Find(44)->awakenLevel = 10; // six more thunderbolts
    constexpr struct {
        int skill;
        double time;
        float alpha;
    } cases[] = { { 10, 1.45, 1 }, { 12, 2, 0.5f }, { 20, 2.3, 1 } };
    for (const auto& [skill, time, alpha] : cases) {
        CAPTURE(skill);
        Cast(skill);
        Advance(time);
        CHECK(State<Scene>().Find<CommonSkill>()->Figures().front()->color.a == alpha);
        Advance(9);
    }
}

TEST_CASE_FIXTURE(Duel, "What turns around the hero rests when he falls")
{
    Cast(12);
    Advance(1);
    CHECK(hits > 0);
    PlayerUtils::ResetHp();
    hero->TakeDamage(1e30, {}, {}, {}, {});
    Advance(0.1);
    REQUIRE(hero->GetIsDeath());
    hits = 0;
    Advance(1);
    CHECK(hits == 0);
}

TEST_CASE_FIXTURE(Duel, "What strikes ends with its fight, and what strengthens the hero goes on with him")
{
    DeveloperCommand::Run("equip stele_78");
    SteleInfoManager::Instance()->Find(78)->awakenLevel = 10; // five of them
    Cast(6);
    Cast(23);
    Advance(0.7); // the first one flies
    EventUtils::TriggerEventListener(EventName::StageTransition);
    CHECK(FightFixture::Live("templates/skills/SkillSainchamsageomgyeok") == 0);
    CHECK(State<PlayerStats>().dmgRateFire_byHwayeomjingi > 0);
}

TEST_CASE_FIXTURE(Duel, "A wave hits whoever walks into it, once")
{
    EnemyControllerBase& target = AddFoe({ 2, 0.5f }, 1e15);
    boss->Object().SetPosition({ -6, 5 });
    SkillGeneratorUtils::Generate({ .row = SkillUtils.FindMetaInfo(26), .hero = hero, .target = target });
    Advance(0.3);
    CHECK(hits == 0);
    boss->Object().SetPosition({ 2, 0.5f });
    Advance(0.2);
    CHECK(hits == 1);
}

TEST_CASE_FIXTURE(Duel, "Each whirlwind takes its leave once, however many a stele has added")
{
    DeveloperCommand::Run("equip stele_43");
    Cast(17);
    const int whirls = Live();
    CHECK(whirls > 1);
    int leaving = 0;
    for (int frame = 0; frame < 900; frame++) {
        Loop::RunFrame(1.0 / 60);
        leaving = std::max(leaving, FightFixture::Live("templates/skills/SkillPokpungFinish"));
    }
    CHECK(leaving == whirls);
}

TEST_CASE_FIXTURE(Duel, "A whirlwind draws enemies in to the last")
{
    const EnemyControllerBase& enemy = AddFoe({ 1.5f, 0 }, 1e15, {});
    SkillGeneratorUtils::Make("templates/skills/SkillPokpungFinish", { .row = SkillUtils.FindMetaInfo(17), .hero = hero });
    Advance(0.5);
    CHECK(enemy.Object().Position().x < 1.2f);
}

TEST_CASE_FIXTURE(Duel, "Only what strikes ahead of the hero turns with him; what is written can always be read, and mountains stay where they rose")
{
    const auto look = [this](float side) {
        hero->Object().SetLocalScale({ side, 1, 1 });
        hero->Object().SetPosition({ side, 0 });
    };
    constexpr struct {
        int skill;
        float width, place;
    } cases[] = {
        // of its first picture, and where the skill is, once he has turned to the left
        { 1, 1, 1 },
        { 5, 1, 0 },
        { 9, 1, -1 },
        { 28, -1, -1 },
        { 102, 1, 0 },
        { 107, 1, 1 },
    };
    for (const auto& [number, width, place] : cases)
        for (const float first : { 1.0f, -1.0f }) {
            CAPTURE(number);
            CAPTURE(first);
            look(first);
            Cast(number);
            Advance(0.1);
            look(-1);
            Advance(0.1);
            const CommonSkill* skill = State<Scene>().Find<CommonSkill>();
            REQUIRE(skill);
            CHECK(skill->Figures().front()->Object().Scale().x * width > 0);
            if (place != 0)
                CHECK(skill->Object().Position().x == (place > 0 ? first : -1));
            Advance(16); // it has ended
        }
}

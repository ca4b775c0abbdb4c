#include "battle/PlayerStatUtils.h"
#include "framework/LocalUtils.h"
#include "framework/RedDotUtils.h"
#include "player/ItemUtils.h"
#include "tactics/PassiveSkillUtils.h"
#include "tactics/PetUtils.h"
#include "tactics/SkillUtils.h"
#include "tactics/TacticsBuildUtils.h"
#include "tactics/TacticsMasteryPopup.h"
#include "tactics/TacticsMasteryUtils.h"
#include "tests/Guest.h"
#include "tests/TestGame.h"

namespace {
struct Planner : TestGame {
    Planner() { BeginAsGuest(); }
    double Stat(const char* stat)
    {
        RunFrame(); // stats are summed up at the end of a frame
        PlayerStatUtils::EnsureTotalStatsApplied();
        return PlayerStatUtils::GetStat(StatId(stat));
    }
};
}

TEST_CASE_FIXTURE(Planner, "A build rises with the awakenings of all its pieces together, for nothing")
{
    using namespace TacticsBuildUtils;
    const Row& build = *MetaInfoManager::metaTacticsBuildInfos.Find(1);
    const int asked = GetRequiredAwakeLevel(build, 1);
    const auto awaken = [](const TacticsRules& rules, Name piece, int times) {
        ItemUtils::AddItemWithEvent(piece, 1e6);
        while (times-- > 0)
            REQUIRE(rules.AddAwakenLevel(rules.FindMetaInfo(piece)));
    };
    REQUIRE(asked > 3);
    awaken(SkillUtils, build.skill[0], asked - 3);
    awaken(PassiveSkillUtils, build.passiveskill[0], 1);
    awaken(PetUtils, build.pet[0], 1);
    CHECK_FALSE(BuildLevelUp(build));
    CHECK(GetBuildLevel(1) == 0);
    CHECK_FALSE(RedDotUtils::GetValue(RedDotUtils::TACTICAL_BUILD_LEVEL_UP_ANY));

    awaken(PetUtils, build.pet[0], 1);
    const double before = Stat("hpAndHealRate_build");
    CHECK(RedDotUtils::GetValue(RedDotUtils::TACTICAL_BUILD_LEVEL_UP_ANY)); // an awakening has opened it
    CHECK(BuildLevelUp(build));
    CHECK_FALSE(BuildLevelUp(build));
    CHECK(GetBuildLevel(1) == 1);
    CHECK(Stat("hpAndHealRate_build") == doctest::Approx(before + build.statReinforceData.GetValue(1)));
    CHECK_FALSE(RedDotUtils::GetValue(RedDotUtils::TACTICAL_BUILD_LEVEL_UP_ANY));
}

TEST_CASE_FIXTURE(Planner, "A build takes over the preset with what the player owns of it, and the next best take the places that are left")
{
    const MetaTacticsBuildInfo& build = *MetaInfoManager::metaTacticsBuildInfos.Find(1);
    const Name other = "activeSkill_10", owned[] = { build.skill[0], build.skill[2], build.passiveskill[1] };
    ItemUtils::AddItemWithEvent(other, 1);
    for (const Name piece : owned)
        ItemUtils::AddItemWithEvent(piece, 1);
    SkillUtils.Equip(SkillUtils.FindMetaInfo(other), 2, 0);
    for (const int preset : { 0, 4 }) { // the second one has never held anything
        CAPTURE(preset);
        TacticsBuildUtils::Equip(build, preset);
        CHECK(SkillUtils.GetEquipMetaInfo(0, preset)->dataId == owned[0]);
        CHECK(SkillUtils.GetEquipMetaInfo(1, preset)->dataId == owned[1]);
        CHECK(SkillUtils.GetEquipMetaInfo(2, preset)->dataId == other);
        CHECK(PassiveSkillUtils.GetEquipMetaInfo(0, preset)->dataId == owned[2]);
    }
}

TEST_CASE_FIXTURE(Planner, "A build that takes the place of raised pieces says so, and leaves them where it has nothing")
{
    using namespace TacticsBuildUtils;
    const Row& build = *MetaInfoManager::metaTacticsBuildInfos.Find(1);
    constexpr int raised[] = { 7, 8 }, finer = 28; // none of them belongs to it
    const auto own = [](int id) { ItemUtils::AddItemWithEvent(SkillUtils.FindMetaInfo(id)->dataId, 1); };
    for (const int place : { 0, 1 }) {
        own(raised[place]);
        SkillUtils.FindRecord(raised[place])->level = 20;
        SkillUtils.Equip(SkillUtils.FindMetaInfo(raised[place]), place, 0);
    }
    own(finer);
    ItemUtils::AddItemWithEvent(build.skill[0], 1); // there is a third place
    CHECK(GetWarning(build, 0).empty());
    Equip(build, 0);
    for (const int id : raised)
        CHECK(SkillUtils.IsEquipped(SkillUtils.FindMetaInfo(id), 0));

    ItemUtils::AddItemWithEvent(build.skill[1], 1);
    CHECK(GetWarning(build, 0).starts_with(Text(SkillUtils.FindMetaInfo(build.skill[1])->localId)));

    constexpr int myth[] = { 1, 2, 101 }; // with its company
    for (const int place : { 0, 1, 2 }) {
        own(myth[place]);
        SkillUtils.Equip(SkillUtils.FindMetaInfo(myth[place]), place, 1);
    }
    CHECK(GetWarning(build, 1).find(Text(SkillUtils.FindMetaInfo(101)->localId)) != std::string::npos);
}

TEST_CASE_FIXTURE(Planner, "A mastery's levels strengthen every element, and many presses are summed up and saved once")
{
    using namespace TacticsMasteryUtils;
    constexpr TacticsType type = TacticsType::Pet;
    const Row& row = *GetFirstMetaInfo(type);
    ItemUtils::AddItemWithEvent(row.priceItemId, GetReinforcePriceAmount(type) + row.priceReinforceData.GetValue(1) + 1);
    TacticsMasteryPopup::CreatePopup(type).Forget();
    const double before = Stat("dmgRateCompanion_skill");
    Advance(0.5);
    int sums = 0;
    Listen(EventName::RefreshStat, [&] { sums++; });
    Tap("reinforceLevelButton");
    Tap("reinforceLevelButton");
    CHECK(GetReinforceLv(type) == 2);
    CHECK(ItemUtils::GetItemAmount(row.priceItemId) == 1);
    CHECK(sums == 0);
    Advance(0.35);
    CHECK(sums == 1);
    CHECK(Stat("dmgRateCompanion_skill") == doctest::Approx(before + 7 * row.statReinforceData.GetValue(2)));
    const MetaTacticsInfo& pet = *PetUtils.FindMetaInfo(1);
    const std::string alone = GetStatText(type, pet.elementTypes.front());
    ItemUtils::AddItemWithEvent(pet.dataId, 1);
    PetUtils.FindRecord(pet.id)->level = 20;
    CHECK(GetStatText(type, pet.elementTypes.front()) != alone); // what he owns of an element adds to it
    AddReinforceLevel(type, row.maxLevel);
    CHECK(IsMaxLevel(type));
    CHECK(IsMaxLevel(TacticsType::Stele)); // there is none
}

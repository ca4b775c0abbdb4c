#include "battle/DpsUtils.h"
#include "battle/HitUtils.h"
#include "battle/PlayerStatUtils.h"
#include "battle/StageManager.h"
#include "companions/CompanionShot.h"
#include "companions/GuardianBlessPopup.h"
#include "companions/GuardianPage.h"
#include "companions/GuardianSkills.h"
#include "companions/PassiveSkills.h"
#include "companions/Pets.h"
#include "dungeons/ContentsUtils.h"
#include "engine/DeveloperCommand.h"
#include "engine/Figure.h"
#include "framework/ConfirmPopup.h"
#include "framework/RandomUtils.h"
#include "framework/SettingUtils.h"
#include "framework/UIButton.h"
#include "player/ItemUtils.h"
#include "tests/FightFixture.h"

namespace {
struct Companions : FightFixture {
    static void Equip(const std::string& piece, int place = 1)
    {
        DeveloperCommand::Run("equip " + piece + " " + std::to_string(place));
        PassiveSkillManager::Instance()->Refresh();
        PetManager::Instance()->Refresh();
    }
    void Attack(bool isAfterDash = false) const
    {
        EventUtils::TriggerEventListener(isAfterDash ? EventName::PlayerNormalDashAttack : EventName::PlayerNormalAttack, boss->Object().Position());
    }
    static double FireRate()
    {
        const PlayerStats& stats = State<PlayerStats>();
        return stats.dmgRateFire_byHwaYeomBu + stats.dmgRateFire_byHwaryongEophwabu + stats.dmgRates_byPet[static_cast<std::size_t>(ElementType::Fire)]
             + stats.dmgRates_byMythSkill[static_cast<std::size_t>(ElementType::Fire)];
    }
};
}

TEST_CASE_FIXTURE(Companions, "What is worn strengthens its element by what it says, once, and takes all of it back")
{
    struct {
        const char* piece;
        double rate;
    } cases[] = { { "passiveSkill_3", 0.12 }, { "passiveSkill_24", 0.11 }, { "pet_3", 0.07 }, { "activeSkill_103", 0.11 } };
    for (const auto& [piece, rate] : cases) {
        CAPTURE(piece);
        CHECK(FireRate() == doctest::Approx(0));
        Equip(piece);
        MythSkillPassiveStatManager::Instance();
        Advance(0.1);
        CHECK(FireRate() == doctest::Approx(rate));
        TacticsKinds::ForEach([](TacticsType, auto kind) { kind()->UnequipAll(0); });
        Advance(0.1);
    }
    CHECK(FireRate() == doctest::Approx(0));
}

TEST_CASE_FIXTURE(Companions, "Pieces that change places, and fights that begin anew, leave one object of each")
{
    Equip("passiveSkill_3", 1);
    Equip("passiveSkill_24", 2);
    Equip("pet_3", 1);
    for (int fight = 0; fight < 10; fight++) {
        Equip(fight % 2 ? "passiveSkill_3" : "passiveSkill_24", 1);
        Equip(fight % 2 ? "passiveSkill_24" : "passiveSkill_3", 2);
        PassiveSkillManager::Instance()->BeginFight();
        PetManager::Instance()->BeginFight();
        Advance(0.1);
        CHECK(Live("passiveSkill_") == 2);
        CHECK(Live("pet_") == 1);
        CHECK(FireRate() == doctest::Approx(0.12 + 0.11 + 0.07));
    }
}

// Hits on a lone boss from what each of them does once.
TEST_CASE_FIXTURE(Companions, "Each striking passive answers its own moment with as many blows as it should, and nothing stays behind")
{
    constexpr struct {
        const char* passive;
        int attacks;
        bool isAfterDash;
        int hits;
    } cases[] = {
        { "passiveSkill_15", 1, true, 1 },
        { "passiveSkill_16", 1, true, 1 },
        { "passiveSkill_17", 1, true, 1 },
        { "passiveSkill_20", 1, true, 1 },
        { "passiveSkill_22", 9, false, 0 },
        { "passiveSkill_22", 10, false, 3 },
        { "passiveSkill_23", 10, true, 1 },
        { "passiveSkill_24", 10, false, 5 },
        { "passiveSkill_25", 10, false, 1 },
        { "passiveSkill_26", 10, false, 1 },
        { "passiveSkill_27", 10, false, 1 },
        { "passiveSkill_28", 10, false, 1 },
        { "passiveSkill_30", 10, true, 0 },
    };
    for (const auto& [passive, attacks, isAfterDash, expected] : cases) {
        CAPTURE(passive);
        CAPTURE(attacks);
        Equip(passive);
        hits = 0;
        for (int attack = 0; attack < attacks; attack++)
            Attack(isAfterDash);
        Advance(4);
        CHECK(hits == expected);
        CHECK(Live("templates/passives/") == 0);
        PassiveSkillUtils.UnequipAll(0);
        PassiveSkillManager::Instance()->Refresh();
    }
}

TEST_CASE_FIXTURE(Companions, "With nobody near the hero, embers and ice swallows go where his attack fell")
{
    boss->Object().SetPosition({ 7.5f, -7 });
    constexpr struct {
        const char* passive;
        int hits;
    } cases[] = { { "passiveSkill_24", 5 }, { "passiveSkill_25", 1 } };
    for (const auto& [passive, expected] : cases) {
        CAPTURE(passive);
        Equip(passive);
        hits = 0;
        for (int attack = 0; attack < 10; attack++)
            Attack();
        Advance(4);
        CHECK(hits == expected);
    }
}

TEST_CASE_FIXTURE(Companions, "A charge that is taken off in its middle takes its arrows from under the hero's feet")
{
    static constexpr const char* arrows = "templates/effects/OpeningCharge";
    Equip("passiveSkill_8");
    EventUtils::TriggerEventListener(EventName::StageTransition);
    Advance(1);
    CHECK(State<PlayerStats>().dmgRatePhysical_byYeokGeunBu > 0);
    CHECK(Live(arrows) == 1);
    PassiveSkillUtils.UnequipAll(0);
    Advance(0.1);
    CHECK(State<PlayerStats>().dmgRatePhysical_byYeokGeunBu == 0);
    CHECK(Live(arrows) == 0);
}

TEST_CASE_FIXTURE(Companions, "Incense put on in the middle of a stage works there, too, and its coil is seen as the setting says")
{
    Equip("passiveSkill_9");
    Advance(9);
    CHECK(State<PlayerStats>().dmgRateMagical_byJusalbu == 0);
    Advance(2);
    CHECK(State<PlayerStats>().dmgRateMagical_byJusalbu > 0);
    const auto coils = ObjectPoolManager::Instance()->GetObjects("templates/effects/SlowIncense");
    REQUIRE(coils.size() == 1);
    for (const bool isSimple : { true, false }) {
        State<SettingUtils>().simpleEffectOn = isSimple;
        Advance(0.1);
        CHECK(!coils.front()->Object().GetInChildren<Figure>() == isSimple);
    }
}

TEST_CASE_FIXTURE(Companions, "A gale rises and thunder fades second by second, as far as they say, and begin anew with each stage")
{
    Equip("passiveSkill_12", 1);
    Equip("passiveSkill_13", 2);
    const PlayerStats& stats = State<PlayerStats>();
    Advance(1.5);
    const double step = stats.dmgRateWind_bySeonpungbu, full = stats.dmgRateThunder_byNoesinbu / 0.95;
    CHECK(step > 0);
    constexpr struct {
        double seconds;
        int steps;
        double share;
    } course[] = { { 0.5, 0, 1 }, { 4, 4, 0.8 }, { 16, 10, 0.25 } };
    for (int stage = 0; stage < 2; stage++) {
        EventUtils::TriggerEventListener(EventName::StageTransition);
        for (const auto& [seconds, steps, share] : course) {
            CAPTURE(seconds);
            Advance(seconds);
            CHECK(stats.dmgRateWind_bySeonpungbu == doctest::Approx(steps * step));
            CHECK(stats.atkSpeedRate_bySeonpungbu == doctest::Approx(steps * 0.02));
            CHECK(stats.dmgRateThunder_byNoesinbu == doctest::Approx(share * full));
        }
    }
}

TEST_CASE_FIXTURE(Companions, "Every attacking pet hits when its clip says so, and then rests")
{
    for (int pet = 1; pet <= 21; pet++) {
        CAPTURE(pet);
        Equip("pet_" + std::to_string(pet));
        hits = 0;
        Advance(2); // its cool time
        CHECK(hits == 0);
        Advance(3.5);
        CHECK((hits > 0) == (pet >= 8));
        PetUtils.UnequipAll(0);
        Advance(3);
    }
    CHECK(Live("templates/pets/") == 0);
}

TEST_CASE_FIXTURE(Companions, "A leaping shot takes each enemy once, and one whose target has died goes on to where he fell")
{
    boss->Object().SetActive(false);
    std::vector<EnemyControllerBase*> row;
    for (int i = 0; i < 6; i++)
        row.push_back(&AddFoe({ static_cast<float>(i) * 2 - 4, -3 }, 1e12, {}));
    const MetaPetInfo& fox = *PetUtils.FindMetaInfo(16);
    CompanionShot::Send(fox.prefabPath2, { -4, 0 }, { .blow = { fox, 1 }, .target = row.front() });
    Advance(2);
    for (std::size_t i = 0; i < row.size(); i++)
        CHECK((row[i]->hp < 1e12) == (i < 5));

    const MetaPetInfo& salamander = *PetUtils.FindMetaInfo(10); // its fire bursts
    EnemyControllerBase& fallen = AddFoe({ 6, 4 }, 1, {});
    EnemyControllerBase& beside = AddFoe({ 6.3f, 4 }, 1e12, {});
    CompanionShot::Send(salamander.prefabPath2, { 0, 4 }, { .blow = { salamander, 1 }, .target = fallen, .goal = Vec2{ 6, 5 } });
    const MetaPetInfo& badger = *PetUtils.FindMetaInfo(13); // its drumming doesn't fly
    const ShotOrder drumming{ .blow = { badger, 1 }, .target = fallen, .goal = Vec2{ 6, 4.5f } };
    RunFrame();
    fallen.Object().SetActive(false);
    Advance(1.5);
    CHECK(beside.hp < 1e12);

    beside.hp = 1e12;
    CompanionShot::Send(badger.prefabPath2, { 0, 4 }, drumming);
    Advance(1);
    CHECK(beside.hp < 1e12);
}

TEST_CASE_FIXTURE(Companions, "A guardian comes three seconds into a stage, then by his cool time, and strikes as often as his skill tells")
{
    constexpr int blows[] = { 6, 11, 5, 10, 6, 10, 1 };
    for (int number = 0; number < 7; number++) {
        CAPTURE(number);
        const MetaGuardianInfo* row = GuardianUtils::FindMetaInfo(number);
        ItemUtils::AddItemWithEvent(row->contractPriceId, row->contractPriceAmount);
        GuardianUtils::Contract(row);
        GuardianUtils::Equip(row, 0);
        GuardianSkillManager::Instance()->BeginFight();
        hits = 0;
        Advance(2.9);
        CHECK(hits == 0);
        Advance(3);
        if (number != 2) // burns
            CHECK(hits == blows[number]);
        CHECK(GuardianSkillManager::Instance()->GetRemainCoolTime() > row->coolTime * 0.5f);
        Advance(2);
    }
}

TEST_CASE_FIXTURE(Companions, "Once a fight is over, pets and the guardian rest")
{
    const MetaGuardianInfo* row = GuardianUtils::FindMetaInfo(0);
    ItemUtils::AddItemWithEvent(row->contractPriceId, row->contractPriceAmount);
    GuardianUtils::Contract(row);
    GuardianUtils::Equip(row, 0);
    Equip("pet_8", 1);
    Equip("pet_17", 2);
    GuardianSkillManager::Instance()->BeginFight();
    StageManager::Instance()->ClearContents(ContentsUtils::FindMetaInfo("dungeon_1"), 1, 100000).Forget();
    Advance(8);
    CHECK(hits == 0);
    CHECK(Live("templates/pets/") == 0); // no shots
    CHECK(Live("templates/guardians/") == 0);
}

TEST_CASE_FIXTURE(Companions, "No shot and no guardian of one fight strikes in the next")
{
    const MetaPetInfo& serpent = *PetUtils.FindMetaInfo(19);
    CompanionShot::Send(serpent.prefabPath2, {}, { .blow = { serpent, 1 }, .target = boss });
    DeveloperCommand::Run("guardian 1");
    EventUtils::TriggerEventListener(EventName::StageTransition);
    Advance(4);
    CHECK(hits == 0);
}

TEST_CASE_FIXTURE(Companions, "Blessings cost each time, come as often as their chances say, and count once the guardian is far enough")
{
    const MetaGuardianInfo* row = GuardianUtils::FindMetaInfo(0);
    const auto* price = GuardianOptionUtils::GetSlotPriceMetaInfo(row->dataId, 1);
    CHECK_FALSE(GuardianOptionUtils::RollSlot(row->dataId, 1)); // an empty purse
    constexpr int rolls = 4000;
    ItemUtils::AddItemWithEvent(price->priceId, rolls * price->priceAmount);
    int common = 0;
    for (int roll = 0; roll < rolls; roll++)
        common += GuardianOptionUtils::RollSlot(row->dataId, 1)->optionRarity == RarityType::Common;
    CHECK(ItemUtils::GetItemAmount(price->priceId) == 0);
    CHECK(common / static_cast<double>(rolls) == doctest::Approx(GuardianOptionUtils::GetRarityRatio(row->dataId, 1, RarityType::Common)).epsilon(0.1));

    const auto add = [&](int slot) {
        ItemUtils::AddItemWithEvent(price->priceId, 1e6);
        const auto* option = GuardianOptionUtils::RollSlot(row->dataId, slot);
        PlayerStatUtils::ApplyTotalStats();
        return PlayerStatUtils::GetStat(GuardianOptionUtils::FindMetaInfo(option)->statId);
    };
    CHECK(add(1) == 0); // nobody is bound yet
    GuardianUtils::Contract(row);
    CHECK(add(1) > 0);
    ContentsOptionGuardianInfoManager::Instance()->ReadRows(Json::EmptyArray());
    CHECK(add(3) == 0); // opens at level 25
    auto* option = GuardianOptionUtils::RollSlot(row->dataId, 1);
    option->optionRarity = static_cast<RarityType>(99); // from a damaged row
    CHECK_FALSE(GuardianOptionUtils::FindMetaInfo(option));
}

TEST_CASE_FIXTURE(Companions, "A held reroll ends with something precious, and the next press asks before it goes")
{
    Assets::Load<Template>("templates/scene/Game")->Model().Copy(nullptr); // where questions open
    const MetaGuardianInfo* row = GuardianUtils::FindMetaInfo(0);
    const auto* price = GuardianOptionUtils::GetSlotPriceMetaInfo(row->dataId, 1);
    ItemUtils::AddItemWithEvent(price->priceId, 1e9);
    auto& popup = Show<GuardianBlessInfoPopup>(GuardianBlessInfoPopup::kind.path);
    popup.SetInfo(row);
    popup.OnClickTab("Option");
    auto* button = popup.Object().GetInChildren<GuardianBlessOptionSlot>()->Object().GetInChildren<ConsecutiveButton>();
    REQUIRE(button);
    const auto rarity = [&] { return GuardianOptionUtils::FindSlotOption(row->dataId, 1)->optionRarity; };
    button->OnPointerDownEvent();
    for (int second = 0; second < 300 && rarity() < RarityType::Legend; second++)
        Advance(1);
    const double left = ItemUtils::GetItemAmount(price->priceId);
    const RarityType won = rarity();
    CHECK(won >= RarityType::Legend);
    Advance(2); // the finger is still down
    CHECK_FALSE(PopupManager::Instance()->IsOnPopup<YNPopup>());
    button->OnPointerUpEvent();
    button->OnPointerDownEvent();
    Advance(2);
    CHECK(PopupManager::Instance()->IsOnPopup<YNPopup>());
    CHECK(ItemUtils::GetItemAmount(price->priceId) == left);
    CHECK(rarity() == won);
}

TEST_CASE_FIXTURE(Companions, "The page marks a guardian while his next level can be paid, also when the stones go elsewhere")
{
    const MetaGuardianInfo* row = GuardianUtils::FindMetaInfo(0);
    ItemUtils::AddItemWithEvent(row->contractPriceId, row->contractPriceAmount);
    GuardianUtils::Contract(row);
    Show<GuardianCaseInitializer>("templates/companions/GuardianPage").Init("");
    const double price = GuardianUtils::GetLevelUpPriceAmount(row);
    ItemUtils::AddItemWithEvent(row->levelUpPriceId, price);
    RunFrame();
    CHECK(robot.Sees("slots/redDotObject"));
    ItemUtils::AddItemWithEvent(row->levelUpPriceId, -1);
    RunFrame();
    CHECK_FALSE(robot.Sees("slots/redDotObject"));
}

#include "battle/PlayerController.h"
#include "battle/PlayerSpawn.h"
#include "battle/PlayerStatUtils.h"
#include "battle/skills/ActiveSkillManager.h"
#include "data/ConstantTables.h"
#include "data/GlobalValueUtils.h"
#include "data/MetaInfoManager.h"
#include "displays/Presets.h"
#include "dungeons/PlayerPresetInfo.h"
#include "engine/DeveloperCommand.h"
#include "engine/Format.h"
#include "framework/LocalUtils.h"
#include "framework/PopupManager.h"
#include "hud/MainUIPopup.h"
#include "player/ContentsLockUtils.h"
#include "quests/GuideQuestUtils.h"
#include "tactics/MainUISkillInfo.h"
#include "tactics/PassiveSkillUtils.h"
#include "tactics/PetUtils.h"
#include "tactics/SkillUtils.h"
#include "tactics/SteleCaseInitializer.h"
#include "tactics/SteleUtils.h"
#include "tactics/TacticsCaseInitializer.h"
#include "tactics/TacticsInfoPopup.h"
#include "tactics/TacticsPopup.h"
#include "tests/TestGame.h"
#include <array>
#include <limits>

namespace {
struct Collector : TestGame {
    Collector()
    {
        MetaInfoManager::LoadContent();
        PlayerUtils::PlayWithoutAccount();
        Assets::Load<Template>("templates/scene/Game")->Model().Copy(nullptr);
    }
    static const MetaSkillInfo* Skill(int number) { return SkillUtils.FindMetaInfo(number); }
    static void Give(std::initializer_list<int> skills, double copies = 1)
    {
        for (const int number : skills)
            ItemUtils::AddItemWithEvent(Skill(number)->dataId, copies);
    }
    bool IsTold(int skill) // of it, in passing
    {
        RunFrame();
        return Read("toastText").find(Text(Skill(skill)->localId)) != std::string::npos;
    }
    static std::vector<int> Worn(int preset = 0)
    {
        std::vector<int> worn;
        for (int place = 0; place < 6; place++)
            worn.push_back(SkillUtils.GetEquipDataId(place, preset));
        return worn;
    }
};
using Places = std::vector<int>;
}

TEST_CASE_FIXTURE(Collector, "The first copy is the skill itself, pages raise it, and its own copies awaken it to higher levels")
{
    const MetaSkillInfo* skill = Skill(1);
    CHECK(SkillUtils.CanLevelUp(skill) == TacticsCheck::NotOwned);
    Give({ 1 }, 5);
    CHECK(SkillUtils.GetLevel(1) == 1);
    CHECK(SkillUtils.GetAmount(1) == 4);

    const double price = SkillUtils.GetLevelUpPriceAmount(skill), most = SkillUtils.GetMaxLevel(skill);
    ItemUtils::AddItemWithEvent(skill->levelUpPriceId, price);
    CHECK(SkillUtils.AddLevel(skill));
    CHECK(SkillUtils.CanLevelUp(skill) == TacticsCheck::Lacking);
    CHECK_FALSE(SkillUtils.AddLevel(skill));
    CHECK(ItemUtils::GetItemAmount(skill->levelUpPriceId) == 0);

    ItemUtils::AddItemWithEvent(skill->levelUpPriceId, 1e9);
    while (SkillUtils.AddLevel(skill)) {}
    CHECK(SkillUtils.GetLevel(1) == most);
    CHECK(SkillUtils.CanLevelUp(skill) == TacticsCheck::Full);
    CHECK(SkillUtils.AddAwakenLevel(skill)); // for 2 copies
    CHECK(SkillUtils.GetAmount(1) == 2);
    CHECK(SkillUtils.AddLevel(skill));
    CHECK(SkillUtils.CanAwakeLevelUp(skill) == TacticsCheck::Lacking); // the next one takes 4
}

TEST_CASE_FIXTURE(Collector, "A place holds what is put there, closed ones refuse, and the game chooses the best that the player owns")
{
    SkillUtils.AutoEquip(0);
    CHECK(Worn() == Places{ -1, -1, -1, -1, -1, -1 });
    Give({ 1, 2, 8, 5 });
    SkillUtils.AutoEquip(0); // by rarity; the fourth place isn't open yet
    CHECK(Worn() == Places{ 5, 8, 2, -1, -1, -1 });
    CHECK(SkillUtils.IsEquippedAllSlots(0));
    SkillUtils.Equip(Skill(1), 3, 0);
    SkillUtils.Equip(Skill(1), -1, 0); // no place at all
    SkillUtils.Equip(Skill(4), 0, 0);  // nobody's
    CHECK(Worn() == Places{ 5, 8, 2, -1, -1, -1 });
    SkillUtils.Equip(Skill(2), 0, 0); // it moves, and what stood there is out
    CHECK(Worn() == Places{ 2, 8, -1, -1, -1, -1 });
    CHECK(ActiveSkillManager::Instance()->GetRemainCoolTime("activeSkill_2") == SkillUtils.GetFinalCoolTime(Skill(2)));
    CHECK(Worn(1) == Places{ -1, -1, -1, -1, -1, -1 });
}

TEST_CASE_FIXTURE(Collector, "The game never chooses a piece that does nothing while it is worn, be it rarer or a place free")
{
    for (const char* passive : { "passiveSkill_1", "passiveSkill_30" })
        ItemUtils::AddItemWithEvent(passive, 1);
    PassiveSkillUtils.AutoEquip(0);
    CHECK(PassiveSkillUtils.GetEquipDataId(0, 0) == 1);
    CHECK(PassiveSkillUtils.GetEquipDataId(1, 0) == -1);
    CHECK_FALSE(PassiveSkillUtils.IsBetterWaiting(0));
}

TEST_CASE_FIXTURE(Collector, "What only raises an element comes after all that strikes, and is raised after it")
{
    Give({ 1, 2, 23 }); // the last one raises fire
    ItemUtils::AddItemWithEvent(Skill(2)->levelUpPriceId, 100);
    CHECK(SkillUtils.FindToRaise(0) == Skill(23)); // he wears none: the finest helps most by being owned
    SkillUtils.AutoEquip(0);
    CHECK(Worn() == Places{ 2, 1, 23, -1, -1, -1 });
    CHECK(SkillUtils.FindToRaise(0)->role == TacticsRole::Strikes);
    CHECK_FALSE(IsTold(23));
    Give({ 8 });
    SkillUtils.AutoEquip(0);
    CHECK(Worn() == Places{ 8, 2, 1, -1, -1, -1 });
    CHECK(IsTold(23)); // why the finest of them stays behind
    CHECK_FALSE(SkillUtils.IsBetterWaiting(0));
}

TEST_CASE_FIXTURE(Collector, "Where the game chooses, only the cool times of newcomers start anew")
{
    const auto left = [](const char* skill) { return ActiveSkillManager::Instance()->GetRemainCoolTime(skill); };
    Give({ 1, 2 });
    SkillUtils.AutoEquip(0);
    for (const char* skill : { "activeSkill_1", "activeSkill_2" })
        ActiveSkillManager::Instance()->SetSkillCoolTime(skill, 1);
    Give({ 5 });
    SkillUtils.AutoEquip(0);
    CHECK(Worn()[0] == 5); // the others have moved
    CHECK(left("activeSkill_5") == SkillUtils.GetFinalCoolTime(Skill(5)));
    CHECK(left("activeSkill_1") == 1);
    CHECK(left("activeSkill_2") == 1);
}

TEST_CASE_FIXTURE(Collector, "A preset for another fight is filled while the skills of this one go on")
{
    Give({ 1, 2 });
    SkillUtils.AutoEquip(0);
    ActiveSkillManager::Instance()->ResetSkillCoolTime();
    constexpr int dungeon = 101;
    SkillUtils.Equip(Skill(1), 0, dungeon);
    SkillUtils.AutoEquip(dungeon);
    for (const char* skill : { "activeSkill_1", "activeSkill_2" })
        CHECK(ActiveSkillManager::Instance()->GetRemainCoolTime(skill) == 0);
}

TEST_CASE_FIXTURE(Collector, "Where a raised skill gives way to a finer new one, the player hears which to raise")
{
    Give({ 1, 2, 9 });
    ItemUtils::AddItemWithEvent(Skill(1)->levelUpPriceId, 1e9);
    for (const int number : { 1, 2, 9 })
        SkillUtils.AddLevel(Skill(number));
    const auto hears = [&] {
        SkillUtils.AutoEquip(0);
        return IsTold(5);
    };
    CHECK_FALSE(hears());
    Give({ 5 });
    CHECK(hears());
    CHECK_FALSE(hears()); // nothing has changed hands
}

TEST_CASE_FIXTURE(Collector, "A myth needs two others of its element beside it")
{
    Give({ 1, 2, 9, 101 });
    SkillUtils.Equip(Skill(1), 0, 0);
    SkillUtils.Equip(Skill(101), 2, 0);
    CHECK(Worn()[2] == -1);
    SkillUtils.Equip(Skill(2), 1, 0);
    SkillUtils.Equip(Skill(101), 2, 0);
    CHECK(Worn()[2] == 101);
    SkillUtils.Equip(Skill(9), 1, 0); // takes the second one's place
    SkillUtils.AutoUnEquipMythSkill(0);
    CHECK(Worn() == Places{ 1, 9, -1, -1, -1, -1 });
}

TEST_CASE_FIXTURE(Collector, "A worn myth stays where the game chooses, and the two finest others of its element with it")
{
    Give({ 1, 2, 101 });
    for (const int place : { 0, 1, 2 })
        SkillUtils.Equip(Skill(std::array{ 1, 2, 101 }[static_cast<std::size_t>(place)]), place, 0);
    CHECK_FALSE(SkillUtils.IsBetterWaiting(0));
    Give({ 9, 5 }); // both are finer, but one is of another element
    CHECK(SkillUtils.IsBetterWaiting(0));
    SkillUtils.AutoEquip(0);
    CHECK(Worn() == Places{ 5, 2, 101, -1, -1, -1 });
    CHECK_FALSE(SkillUtils.IsBetterWaiting(0));
}

TEST_CASE_FIXTURE(Collector, "A myth that he has comes along with its company at one touch, and he hears of it")
{
    Give({ 1, 9, 10, 11, 101 });
    SkillUtils.AutoEquip(0); // one other of its element wouldn't do
    CHECK(Worn() == Places{ 11, 10, 1, -1, -1, -1 });
    Give({ 2 });
    CHECK(SkillUtils.IsBetterWaiting(0));
    SkillUtils.AutoEquip(0);
    CHECK(Worn() == Places{ 2, 1, 101, -1, -1, -1 });
    CHECK(IsTold(101));
    CHECK_FALSE(SkillUtils.IsBetterWaiting(0));
}

TEST_CASE_FIXTURE(Collector, "Copies of fully awakened skills become a myth, and what is left over stays")
{
    const auto awakenFully = [](int number) {
        Give({ number }, 1000);
        while (SkillUtils.AddAwakenLevel(Skill(number))) {}
        return SkillUtils.GetAmount(number);
    };
    const double common = awakenFully(1), fire = awakenFully(24), water = awakenFully(26);
    const int cost = MetaInfoManager::metaGameConstantInfo->mythActiveSkillMakeCost;
    REQUIRE(cost > 100);
    Give({ 2 }, 100);
    const MetaSkillInfo* fallOfTheSun = Skill(103);
    struct {
        int skill;
        double copies;
        AlchemyCheck check;
    } cases[] = {
        { 2, 1, AlchemyCheck::WrongMaterial },          // not awakened
        { 26, 1, AlchemyCheck::WrongMaterial },         // rare enough that its element counts
        { 1, common + 1, AlchemyCheck::WrongMaterial }, // more than there are
        { 1, 1, AlchemyCheck::TooFewPoints },
    };
    for (const auto& [skill, copies, check] : cases) {
        CAPTURE(skill);
        CHECK(SkillUtils.CanAlchemy(fallOfTheSun, { { Skill(skill), copies } }) == check);
    }
    CHECK(water > 0);

    const double copies = std::ceil(cost / 100.0) * 2;
    REQUIRE(fire >= copies);
    CHECK(SkillUtils.Alchemy(fallOfTheSun, { { Skill(24), copies }, { Skill(1), 3 } }));
    CHECK(SkillUtils.GetAmount(24) == fire - copies);
    CHECK(SkillUtils.GetAmount(103) == 1); // two: the skill, and a copy
    CHECK(SkillUtils.GetAlchemyAmount(103) == static_cast<std::int64_t>(copies * 100 + 3) % cost);
    CHECK(TacticsRules::ComputeAlchemyResultAmount({ { Skill(24), 1e30 } }) > std::numeric_limits<int>::max()); // never negative

    CHECK_FALSE(SkillUtils.FindToFuse()); // not open yet
    CHECK(SkillUtils.HasSpares());
    DeveloperCommand::Run("quest 150");
    CHECK_FALSE(SkillUtils.HasSpares()); // he would miss them soon
    DeveloperCommand::Run("quest 160");
    Give({ 1 }, cost);
    const MetaTacticsInfo* lacking = SkillUtils.FindToFuse();
    REQUIRE(lacking);
    CHECK(lacking != fallOfTheSun);
    CHECK(lacking->mainElement == Skill(1)->mainElement); // the only one of which he has two others
    Give({ 15 });
    CHECK(SkillUtils.FindToFuse()->mainElement == Skill(26)->mainElement); // his best pieces will stand beside it, worn or not
    CHECK(SkillUtils.Alchemy(lacking, SkillUtils.FindMaterials(*lacking)));
    CHECK(SkillUtils.FindToFuse() != lacking);
}

TEST_CASE_FIXTURE(Collector, "Whoever chooses a preset hears which one it is, and that nothing is in it")
{
    Give({ 1 });
    SkillUtils.Equip(Skill(1), 0, 0);
    for (const auto& [preset, told] : { std::pair(2, "preset_empty"), { 1, "preset_inUse" } }) {
        CHECK(Presets::Choose(PresetKind::Tactics, preset));
        Advance(0.5);
        CHECK(Read("ToastPopup/toastText") == Format(Text(told), Text("ui_tactics"), preset));
        CHECK(PlayerUtils::GetCurrentStagePresetId() == preset - 1);
    }
}

TEST_CASE_FIXTURE(Collector, "Whoever steps on to the next preset never comes to an empty one")
{
    Give({ 1, 2 });
    SkillUtils.Equip(Skill(1), 0, 0);
    CHECK(Presets::Next(PresetKind::Tactics) == 1);
    SkillUtils.Equip(Skill(2), 0, 3);
    CHECK(Presets::Next(PresetKind::Tactics) == 4);
    Presets::ChooseNext(PresetKind::Tactics);
    CHECK(Presets::Next(PresetKind::Tactics) == 1);
}

TEST_CASE_FIXTURE(Collector, "A saved preset without all its places has them empty")
{
    SkillEquipInfoManager::Instance()->ReadRows(Json::Parse(R"([{"preset":2,"skill_1":5}])"));
    CHECK(Worn(2) == Places{ 5, -1, -1, -1, -1, -1 });
    CHECK(SkillEquipInfoManager::Instance()->GetServerDatas().IsMissing()); // nothing to save
}

TEST_CASE_FIXTURE(Collector, "Skills wait their time, all of them half a second after each, and less with the right stele")
{
    ActiveSkillManager& skills = *ActiveSkillManager::Instance();
    const MetaSkillInfo* foxStep = Skill(8);
    const float plain = SkillUtils.GetFinalCoolTime(foxStep);
    DeveloperCommand::Run("equip stele_13");
    CHECK(SkillUtils.GetFinalCoolTime(foxStep) < plain);
    CHECK(SkillUtils.GetFinalCoolTime(foxStep) >= foxStep->coolTime * 0.699f);
    CHECK(SkillUtils.GetFinalCoolTime(Skill(2)) == Skill(2)->coolTime);

    skills.SetSkillCoolTime("activeSkill_8", 2);
    CHECK_FALSE(skills.IsExpirationSkillCoolTime("activeSkill_1"));
    Advance(0.6);
    CHECK(skills.IsExpirationSkillCoolTime("activeSkill_1"));
    CHECK_FALSE(skills.IsExpirationSkillCoolTime("activeSkill_8"));
    Advance(1.5);
    CHECK(skills.IsExpirationSkillCoolTime("activeSkill_8"));
}

TEST_CASE_FIXTURE(Collector, "A worn stele strengthens the attacks of its kind and element, and only while it is worn")
{
    const ElementType fire[] = { ElementType::Fire }, water[] = { ElementType::Water };
    const auto rate = [&](AttackMethod method, ElementTypes elements) {
        PlayerStatUtils::ApplyTotalStats();
        return SteleUtils.GetDirectDmgRate(method, elements);
    };
    DeveloperCommand::Run("equip stele_6"); // fire, whatever the piece
    REQUIRE(SteleUtils.FindMetaInfo(6)->targetElement == ElementType::Fire);
    CHECK(rate(AttackMethod::ActiveSkill, fire) > 0);
    CHECK(rate(AttackMethod::PetAttack, fire) > 0);
    CHECK(rate(AttackMethod::ActiveSkill, water) == 0);
    CHECK(rate(AttackMethod::NormalAttack, fire) == 0);
    SteleUtils.UnEquip(SteleUtils.FindMetaInfo(6), 0);
    CHECK(rate(AttackMethod::ActiveSkill, fire) == 0);
    DeveloperCommand::Run("equip stele_44 3"); // more thunderbolts
    CHECK(SteleUtils.GetSkillExtraCount("activeSkill_20") == 1);
    CHECK(SteleUtils.GetSkillExtraCount("activeSkill_21") == 0);
}

TEST_CASE_FIXTURE(Collector, "With all places taken the player says which skill goes, and looking at the page changes nothing")
{
    Give({ 1, 2, 9, 4 });
    for (const int place : { 0, 1, 2 })
        SkillUtils.Equip(Skill(std::array{ 1, 2, 9 }[static_cast<std::size_t>(place)]), place, 0);
    ActiveSkillManager::Instance()->ResetSkillCoolTime();
    TacticsPopup::CreatePopup().Forget();
    Advance(0.5);
    CHECK(ActiveSkillManager::Instance()->GetRemainCoolTime("activeSkill_1") == 0);

    auto* page = PopupManager::Instance()->FindPopup<TacticsPopup>()->Object().GetInChildren<TacticsCaseInitializer>();
    REQUIRE(page);
    page->ClickSkillEquip(*Skill(4));
    CHECK(Worn() == Places{ 1, 2, 9, -1, -1, -1 });
    page->ClickEquipSkillSlot(3); // closed: he still has to choose
    page->ClickEquipSkillSlot(1);
    CHECK(Worn() == Places{ 1, 4, 9, -1, -1, -1 });
    page->ClickSkillEquip(*Skill(4)); // once more takes it off
    CHECK(Worn() == Places{ 1, -1, 9, -1, -1, -1 });
}

TEST_CASE_FIXTURE(Collector, "With all niches taken the player chooses which stele gives way, or none; a dungeon's preset keeps its own")
{
    auto* page = Assets::Load<Template>("templates/tactics/StelePage")->Model().Copy(nullptr).Get<SteleCaseInitializer>();
    const auto give = [](int number) {
        const MetaSteleInfo* row = SteleUtils.FindMetaInfo(number);
        ItemUtils::AddItemWithEvent(row->dataId, 1);
        return row;
    };
    constexpr int dungeon = 101;
    for (const int preset : { 0, dungeon }) {
        page->SetInfo(preset);
        int number = preset == dungeon ? 50 : 1;
        while (SteleUtils.GetCanEquipIndex(preset) >= 0)
            page->ClickSteleEquip(*give(number++));
        const int second = SteleUtils.GetEquipSteleId(1, preset);
        const MetaSteleInfo* next = give(number);
        page->ClickSteleEquip(*next);
        page->ClickBG();
        page->ClickSteleEquip(*next);
        CHECK_FALSE(SteleUtils.IsEquipped(next, preset));
        page->ClickEquipSteleSlot(1);
        CHECK(SteleUtils.GetEquipSteleId(1, preset) == next->id);
        CHECK_FALSE(SteleUtils.IsEquipped(SteleUtils.FindMetaInfo(second), preset));
    }
    CHECK(SteleUtils.GetEquipSteleId(0, 0) == 1);
    CHECK(SteleUtils.GetEquipSteleId(0, dungeon) == 50);
}

TEST_CASE_FIXTURE(Collector, "A rarer stele does more than a common one for the same attacks, and a rarer pet strikes harder")
{
    const auto rate = [](const MetaTacticsInfo* row, std::size_t parameter) { return row->levelParams[parameter].GetValue(1); };
    for (int common = 1; common <= 10; common++) {
        CHECK(rate(SteleUtils.FindMetaInfo(common), 0) < rate(SteleUtils.FindMetaInfo(common + 28), 0));
        CHECK(rate(SteleUtils.FindMetaInfo(common + 28), 0) < rate(SteleUtils.FindMetaInfo(common + 66), 0));
    }
    for (int pet = 8; pet <= 18; pet++)
        CHECK(rate(PetUtils.FindMetaInfo(pet), 1) < rate(PetUtils.FindMetaInfo(pet + 3), 1));
}

TEST_CASE_FIXTURE(Collector, "The game chooses the steles that bring most to what is worn: a fresh one takes no raised one's place until that serves nothing")
{
    Give({ 1, 2, 8 });
    for (const int place : { 0, 1, 2 })
        SkillUtils.Equip(Skill(std::array{ 1, 2, 8 }[static_cast<std::size_t>(place)]), place, 0);
    const auto isWorn = [](int stele) { return SteleUtils.IsEquipped(SteleUtils.FindMetaInfo(stele), 0); };
    constexpr int forSkills = 1, forPhysical = 4, forFirst = 11, forSecond = 12;
    for (const int number : { forSkills, forPhysical, forFirst }) {
        const MetaSteleInfo* stele = SteleUtils.FindMetaInfo(number);
        ItemUtils::AddItemWithEvent(stele->dataId, 1);
        ItemUtils::AddItemWithEvent(stele->levelUpPriceId, 1e6);
        for (int i = 0; i < 12; i++)
            REQUIRE(SteleUtils.AddLevel(stele));
    }
    SteleUtils.AutoEquip(0);
    ItemUtils::AddItemWithEvent(SteleUtils.FindMetaInfo(forSecond)->dataId, 1);
    CHECK_FALSE(SteleUtils.IsBetterWaiting(0));
    CHECK(isWorn(forFirst));
    SkillUtils.UnEquip(Skill(1), 0);
    CHECK(SteleUtils.GetGainOfAutoEquip(0) > 1);
    SteleUtils.AutoEquip(0);
    CHECK(isWorn(forSecond));
    CHECK_FALSE(isWorn(forFirst));
    CHECK(SteleUtils.GetGainOfAutoEquip(0) == 1);
}

TEST_CASE_FIXTURE(Collector, "Steles that are chosen before anything else is worn serve what the game would choose then")
{
    Give({ 5 });
    for (const int number : { 11, 12, 13, 15 }) // each for one skill
        ItemUtils::AddItemWithEvent(SteleUtils.FindMetaInfo(number)->dataId, 1);
    SteleUtils.AutoEquip(0);
    CHECK(SteleUtils.IsEquipped(SteleUtils.FindMetaInfo(15), 0));
}

TEST_CASE_FIXTURE(Collector, "Another player's stele shows his level and its cap and nothing to awaken; one's own card does")
{
    const MetaSteleInfo* stele = SteleUtils.FindMetaInfo(1);
    ItemUtils::AddItemWithEvent(stele->dataId, 3);
    TacticsSimpleInfoPopup::CreatePopup(SteleUtils, *stele, 80, 6).Forget();
    RunFrame();
    CHECK(Read("levelText") == "Lv.80 / " + std::to_string(static_cast<int>(stele->maxLevelReinforceData.GetValue(6))));
    CHECK_FALSE(robot.Sees("awakeButton"));
    ShowTacticsInfo(SteleUtils, *stele);
    RunFrame();
    Tap("awakeButton");
    CHECK(SteleUtils.GetAwakeLevel(1) == 1);
}

TEST_CASE_FIXTURE(
    Collector, "The card of a reward tells how many copies the player has and what the first one brings, another player's piece what it brings him")
{
    const MetaSkillInfo& skill = *Skill(1);
    ShowTacticsInfo(SkillUtils, skill);
    RunFrame();
    CHECK(Read("awakeCopiesText") == "0/2");
    const std::string first = Read("ownDescSlotGenerator/tagText");
    Give({ 1 });
    CHECK(CollectedPieces::GetOwnStatDescText(skill, 0, 1) == first);
    TacticsSimpleInfoPopup::CreatePopup(SkillUtils, skill, 80, 6).Forget();
    RunFrame();
    CHECK_FALSE(robot.Sees("awakeCopiesText"));
    CHECK(Read("ownDescSlotGenerator/tagText") == CollectedPieces::GetOwnStatDescText(skill, 0, 80));
}

TEST_CASE_FIXTURE(Collector, "A locked place says what opens it, also before the menu is open that fills it")
{
    Show<MainUIPopup>("templates/hud/MainUIPopup").Object().GetInChildren<MainUISkillInfo>()->OnClickEmpty(3);
    Advance(0.1);
    CHECK(Read("ToastPopup/toastText") == ContentsLockUtils::GetLockMsg("Tactics_Skill_Equip4"));
}

TEST_CASE_FIXTURE(Collector, "An empty place leads to the page that fills it, and to none in a fight with a preset of its own")
{
    DeveloperCommand::Run("quest 10");
    MainUISkillInfo& bar = *Show<MainUIPopup>("templates/hud/MainUIPopup").Object().GetInChildren<MainUISkillInfo>();
    PlayerUtils::GetPlayerPresetInfo(PlayerUtils::StageChallengePresetIndex).is_on = 1;
    for (const int fight : { PlayerUtils::StageChallengePresetIndex, -1 }) {
        CAPTURE(fight);
        State<GlobalValues>()._curContentsId = fight;
        bar.OnClickEmpty(0);
        Advance(0.5);
        CHECK(static_cast<bool>(PopupManager::Instance()->FindPopup<TacticsPopup>()) == (fight == -1));
    }
}

TEST_CASE_FIXTURE(Collector, "Copies that a myth is made of are taken apart only once he has agreed")
{
    GuideQuestUtils::AddGuideQuestReceive(ContentsLockUtils::GetCondition("Tactics_Skill_Myth") - 20); // it opens soon
    Give({ 1 }, 1000);
    while (SkillUtils.AddAwakenLevel(Skill(1))) {}
    TacticsPopup::CreatePopup().Forget();
    Advance(0.5);
    Tap("disassembleButton");
    Advance(0.5);
    CHECK(SkillUtils.GetAmount(1) > 0);
    Tap("yesText");
    Advance(0.5);
    CHECK(SkillUtils.GetAmount(1) == 0);
}

TEST_CASE_FIXTURE(Collector, "Of two skills tapped at once neither is lost: the second one is queued")
{
    MainUISkillInfo& bar = *Show<MainUIPopup>("templates/hud/MainUIPopup").Object().GetInChildren<MainUISkillInfo>();
    const PlayerController& hero = *PlayerUtils::SpawnPlayer();
    ActiveSkillManager::Instance()->SetGlobalCoolTime(0);
    for (const int tapped : { 1, 1, 2 })
        bar.OnUseSkill(Skill(tapped));
    CHECK(hero.useMetaSkillInfo == Skill(1));
    CHECK(State<PlayerValues>()._reservedSkillInfos == std::vector{ 2 });
}

TEST_CASE_FIXTURE(Collector, "A skill that he taps and then takes off isn't cast")
{
    Give({ 1, 2 });
    for (const int worn : { 1, 2 })
        SkillUtils.Equip(Skill(worn), worn - 1, 0);
    PlayerController& hero = *PlayerUtils::SpawnPlayer();
    hero.OnClickSkill(Skill(1));
    for (const int takenOff : { 2, 1 }) {
        SkillUtils.UnEquip(Skill(takenOff), 0);
        Advance(0.1);
        CHECK((hero.useMetaSkillInfo == Skill(1)) == (takenOff == 2));
    }
    SkillUtils.Equip(Skill(1), 0, 0);
    hero.OnClickSkill(Skill(1));
    PlayerUtils::SetCurrentStagePresetId(1); // in which he lacks it
    CHECK_FALSE(hero.useMetaSkillInfo);
}

TEST_CASE_FIXTURE(Collector, "A tapped skill that only waits for the others is queued; a second myth isn't")
{
    MainUISkillInfo& bar = *Show<MainUIPopup>("templates/hud/MainUIPopup").Object().GetInChildren<MainUISkillInfo>();
    PlayerUtils::SpawnPlayer();
    ActiveSkillManager& skills = *ActiveSkillManager::Instance();
    skills.SetSkillCoolTime("activeSkill_2", 5);
    bar.OnUseSkill(Skill(2));
    bar.OnUseSkill(Skill(1));
    CHECK_FALSE(PlayerUtils::ContainsReservedSkillInfo(2));
    CHECK(PlayerUtils::ContainsReservedSkillInfo(1));
    skills.CountMyth(1);
    bar.OnUseSkill(Skill(101));
    CHECK_FALSE(PlayerUtils::ContainsReservedSkillInfo(101));
}

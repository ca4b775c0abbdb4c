#include "battle/PlayerSpawn.h"
#include "battle/PlayerStatUtils.h"
#include "battle/StageManager.h"
#include "battle/StageUtils.h"
#include "battle/StatKeyUtils.h"
#include "companions/GuardianUtils.h"
#include "data/ConstantTables.h"
#include "data/GlobalValueUtils.h"
#include "data/HeroTables.h"
#include "data/MetaInfoManager.h"
#include "displays/GainItemPopup.h"
#include "displays/GrowthButton.h"
#include "dungeons/PlayerPresetInfo.h"
#include "engine/DeveloperCommand.h"
#include "equipment/CostumeUtils.h"
#include "equipment/EquipmentMasteryUtils.h"
#include "framework/PopupManager.h"
#include "framework/RedDotUtils.h"
#include "framework/UIButton.h"
#include "framework/UITabGroup.h"
#include "growth/AlchemyUtils.h"
#include "growth/AltarUtils.h"
#include "growth/BookUtils.h"
#include "growth/CharacterTrainingPopup.h"
#include "growth/CharacterUtils.h"
#include "growth/OfferingUtils.h"
#include "growth/PerkInitialization.h"
#include "growth/PerkUtils.h"
#include "growth/PromotionMissionUtils.h"
#include "guild/GuildBuffUtils.h"
#include "player/ContentsLockUtils.h"
#include "player/Deeds.h"
#include "player/ItemUtils.h"
#include "player/PlayerInfo.h"
#include "player/PlayerUtils.h"
#include "quests/GuideQuestUtils.h"
#include "tactics/TacticsMasteryUtils.h"
#include "tests/Guest.h"
#include "tests/network/TestServer.h"
#include <algorithm>

namespace {
struct Hero : TestGame {
    Hero()
    {
        BeginAsGuest();
        PromotionMissionUtils::RefreshRedDots(); // he has the first rank, whose stats all others build on
    }
    static void Give(Name item, double amount) { ItemUtils::AddItemWithEvent(item, amount); }
    double Strength()
    {
        Advance(0.1); // stats are summed up at the end of a frame
        return PlayerStatUtils::CombatPoint.ComputeValue();
    }
    static double Held(Name item) { return ItemUtils::GetItemAmount(item); }
    static void Train(const char* stat, double levels) { CharacterUtils::AddStatLevel(CharacterUtils::FindMetaCharacterStatInfo(stat), levels); }
};
}

TEST_CASE_FIXTURE(Hero, "Whatever he trains shows in his strength, critical chance before critical damage, too")
{
    for (const MetaCharacterStatInfo* row : MetaInfoManager::metaCharacterStatInfos)
        if (CharacterUtils::IsShowStat(row)) {
            CAPTURE(row->dataId.Text());
            const double before = Strength();
            CharacterUtils::AddStatLevel(row, 10);
            CHECK(Strength() > before);
        }
}

TEST_CASE_FIXTURE(Hero, "Levels cost what is between here and there, to the last one; tempering gives all its points back")
{
    for (const MetaCharacterStatInfo* row : MetaInfoManager::metaCharacterStatInfos) {
        CAPTURE(row->dataId.Text());
        if (!CharacterUtils::IsShowStat(row))
            continue;
        double single = 0;
        const double ten = CharacterUtils::ComputeRequirePrice(row, 10);
        for (int level = 0; level < 10; level++) {
            single += CharacterUtils::ComputeRequirePrice(row, 1);
            CharacterUtils::AddStatLevel(row, 1);
        }
        CHECK(ten == doctest::Approx(single));
        if (const double max = CharacterUtils::GetMaxLevel(row); max > 0) {
            CharacterUtils::AddStatLevel(row, max - 1 - CharacterUtils::GetStatLevel(row));
            CHECK(CharacterUtils::ComputeRequirePrice(row, 1) > 0); // the last level isn't free
            CHECK(CharacterUtils::ComputeRequirePrice(row, 100) == CharacterUtils::ComputeRequirePrice(row, 1));
            CharacterUtils::AddStatLevel(row, 100);
            CHECK(CharacterUtils::GetStatLevel(row) == max);
            CHECK(CharacterUtils::ComputeRequirePrice(row, 1) == 0);
        }
    }
    const int spent = CharacterUtils::ComputeLevelPointStatLevelSum();
    CHECK(spent > 0);
    const double points = Held("item_level"), strength = Strength();
    CharacterUtils::ResetExpStat();
    CHECK(Held("item_level") == points + spent);
    CHECK(Strength() < strength);
}

TEST_CASE_FIXTURE(Hero, "The last claimed mission of a rank leads to the next one, once, with its clothes")
{
    CHECK(PromotionUtils::GetMaxPromotionId() == 0);
    Train(CharacterUtils::CharcterStatKey_GoldAtkUpKey, 1000);
    Train(CharacterUtils::CharcterStatKey_GoldHpUpKey, 1000);
    RunFrame();
    CHECK(RedDotUtils::GetValue(RedDotUtils::TRAINING_PROMOTION)); // wherever the player is
    RedDotUtils::ChangeValue(RedDotUtils::TRAINING_PROMOTION, false);
    Give("item_exp", 1e9);
    RunFrame();
    CHECK(RedDotUtils::GetValue(RedDotUtils::TRAINING_PROMOTION)); // a level changes no stat
    const double before = PlayerStatUtils::CombatPoint.ComputeValue();
    const auto missions = PromotionMissionUtils::GetDisplayMissions();
    REQUIRE(missions.size() == 3);
    for (const auto* mission : missions) {
        REQUIRE(PromotionMissionUtils::CanReceive(mission));
        CHECK(PromotionUtils::GetMaxPromotionId() == 0);
        PromotionMissionUtils::ReceiveMissionReward(*mission);
        CHECK_FALSE(PromotionMissionUtils::CanReceive(mission));
    }
    RunFrame();
    CHECK(PromotionUtils::GetMaxPromotionId() == 0); // he looks at his reward first
    PromotionMissionUtils::Promote();                // and opens the page once more
    PopupManager::Instance()->HidePopup<GainItemPopup>({ .isForceNotSave = true });
    RunFrame();
    CHECK(PromotionUtils::GetMaxPromotionId() == 1);
    CHECK(CostumeUtils::FindCostumeInfo(PromotionUtils::FindMetaPromotionInfo(1)->skin_armor));
    CHECK(PlayerStatUtils::CombatPoint.ComputeValue() > before);
    Advance(1);
    robot.TapAt({ 540, 900 }); // he had tapped on at "Claim"
    CHECK(PopupManager::Instance()->IsOnPopup("PromotionResultPopup"));
}

TEST_CASE_FIXTURE(Hero, "Promoted, he sees the rank that he has reached, on the page that was open")
{
    PromotionUtils::AddPromotion(1);
    CharacterTrainingPopup::CreatePopup(CharacterTrainingType::Promotion).Forget();
    PromotionUtils::AddPromotion(2);
    Advance(0.1);
    const MetaPromotionInfo& reached = *PromotionUtils::FindMetaPromotionInfo(2);
    CHECK(Read("promotionStatText") == StatKeyUtils::GetDescList(reached.statIds, reached.statValues));
}

TEST_CASE_FIXTURE(Hero, "An offering's last level begins the next grade, whose gains take the place of the old ones")
{
    const MetaOfferingInfo* first = OfferingUtils::FindMetaInfo(OfferingType::AtkRate, 0);
    const double levels = first->levelUpStatReinforceData.maxLv;
    CHECK_FALSE(OfferingUtils::LevelUp(OfferingType::AtkRate)); // nothing to give
    Give(first->levelUpPriceItemId, 1e12);
    for (double level = 0; level < levels; level++)
        CHECK(OfferingUtils::LevelUp(OfferingType::AtkRate));
    CHECK(OfferingUtils::GetOfferingGradeAndLevel(OfferingType::AtkRate) == std::pair(1, 0));
    while (OfferingUtils::LevelUp(OfferingType::AtkRate)) {}
    CHECK(OfferingUtils::CanLevelUp(OfferingType::AtkRate) == OfferingUtils::LastGrade);
    CHECK(OfferingUtils::GetGradeSum() == static_cast<int>(MetaInfoManager::metaOfferingInfoLists.Find(OfferingType::AtkRate).Count()) - 1);
}

TEST_CASE_FIXTURE(Hero, "Each level of alchemy is paid at the price of its own grade, and never more than fit in")
{
    const auto* grade = AlchemyUtils::GetCurrentGradeInfo();
    const auto* next = AlchemyUtils::GetNextGradeInfo();
    REQUIRE(next);
    const int toNext = next->levelsum;
    CHECK(AlchemyUtils::CalcTotalLevelUpCost(toNext + 2) == toNext * grade->priceValue + 2 * next->priceValue);
    Give(grade->priceId, AlchemyUtils::CalcTotalLevelUpCost(37));
    CHECK(AlchemyUtils::GetMaxAffordableLevelUpCount(100) == 37);
    const int bought = static_cast<int>(AlchemyUtils::LevelUp(AlchemyUtils::GetMaxAffordableLevelUpCount(100)).size());
    CHECK(AlchemyUtils::GetTotalLevel() == bought);
    CHECK(AlchemyUtils::CanLevelUp(AlchemyUtils::GetTotalMaxLevel()) == AlchemyUtils::Full);
}

TEST_CASE_FIXTURE(Hero, "Altars are sold no more material than they can use, and all of it raises them")
{
    const auto altars = AltarUtils::GetMetaAltarInfosByGrade(1);
    const double useful = AltarUtils::GetCanSummonAltarMaterialNumber(altars);
    const ItemAmounts drawn = AltarUtils::ComputeRandomSummonAltarMaterial(1000, altars, useful);
    for (const ItemAmount& item : drawn)
        Give(item.itemId, item.amount);
    CHECK(AltarUtils::GetCanSummonAltarMaterialNumber(altars) == useful - 1000);
    AltarUtils::AddAllAlterLevel(altars);
    for (const MetaAltarInfo* altar : altars)
        CHECK_FALSE(AltarUtils::CanAltarLevelUp(altar));
    CHECK(AltarUtils::GetTotalLevel(1) > 0);
    for (const MetaAltarInfo* altar : altars)
        Give(altar->priceId, 1e9);
    GuideQuestUtils::AddGuideQuestReceive(ContentsLockUtils::GetCondition("Summon_Equip_Altar"));
    Give(altars.front()->altarSummonTicketId, 1);
    CHECK_FALSE(RedDotUtils::GetValue(RedDotUtils::SUMMON_COMMON_ANI)); // all their gifts are there
    AltarUtils::AddAllAlterLevel(altars);
    CHECK(RedDotUtils::GetValue(RedDotUtils::SUMMON_COMMON_ANI)); // for the high ones
    CHECK(AltarUtils::IsAllAltarMaxLevel(1));
    CHECK(AltarUtils::GetCanSummonAltarMaterialNumber(altars) == 0);
}

TEST_CASE_FIXTURE(Hero, "Whatever is raised takes its price, and stays as it is without")
{
    const MetaAltarInfo& altar = *AltarUtils::GetMetaAltarInfosByGrade(1).front();
    const MetaGuildBuffInfo& drum = *MetaInfoManager::metaGuildBuffInfos[0];
    const MetaGuardianStatInfo& line = **MetaInfoManager::metaGuardianStatInfos1.begin();
    const MetaEquipmentMasteryInfo& smith = *EquipmentMasteryUtils::FindMetaInfo(EquipType::Weapon);
    const struct {
        Name item;
        double price;
        std::function<bool()> buy;
    } cases[] = {
        { altar.priceId, AltarUtils::ComputeAltarPrice(&altar), [&] { return AltarUtils::BuyAltarLevel(&altar); } },
        { drum.priceId, drum.priceAmount, [&] { return GuildBuffUtils::BuyGuildBuff(drum); } },
        { line.priceId, GuardianStatUtils::GetLevelUpPriceAmount(line), [&] { return GuardianStatUtils::BuyStatLevel(line); } },
        { smith.priceItemId, EquipmentMasteryUtils::GetReinforcePriceAmount(smith), [] { return EquipmentMasteryUtils::BuyLevel(EquipType::Weapon); } },
        { TacticsMasteryUtils::GetFirstMetaInfo(TacticsType::Pet)->priceItemId, TacticsMasteryUtils::GetReinforcePriceAmount(TacticsType::Pet),
            [] { return TacticsMasteryUtils::BuyReinforceLevel(TacticsType::Pet); } },
    };
    for (const auto& [item, price, buy] : cases) {
        CAPTURE(item.Text());
        Give(item, price * 1.5 - Held(item));
        CHECK(buy());
        CHECK(Held(item) == price * 0.5);
        CHECK_FALSE(buy());
        CHECK(Held(item) == price * 0.5);
    }
}

TEST_CASE_FIXTURE(Hero, "The buttons of tempering light up with the points of a new level, also while he looks at them")
{
    CharacterTrainingPopup::CreatePopup(CharacterTrainingType::Tempering).Forget();
    Advance(1);
    const GameObject& page = PopupManager::Instance()->FindPopup<CharacterTrainingPopup>()->Object();
    const auto& button = *page.GetInChildren<GrowthButton>()->Get<UIButton>();
    Train("level_atkRate", Held(ItemUtils::ITEM_ID_LEVEL));
    Advance(0.1);
    CHECK(button.IsRefusing());
    PlayerUtils::AddExp(1e6);
    Advance(0.1);
    CHECK_FALSE(button.IsRefusing());
}

TEST_CASE_FIXTURE(FakeServer, "Whoever wants to look at a page while the server doesn't answer stays where he is, and the game goes on")
{
    BeginAsGuest();
    CharacterTrainingPopup::CreatePopup(CharacterTrainingType::Tempering).Forget();
    Advance(0.5);
    answer = [] { return Status(500); };
    const auto* popup = PopupManager::Instance()->FindPopup<CharacterTrainingPopup>();
    auto* tabs = popup->Object().GetInChildren<UITabGroupBase>();
    tabs->SetTab(KeyOf(CharacterTrainingType::Perk));
    Advance(1);
    CHECK(tabs->GetKey() == KeyOf(CharacterTrainingType::Tempering));
    CHECK(popup->CurrentTrainingType() == CharacterTrainingType::Tempering);
    CHECK(GameTime::Scale() > 0);
}

TEST_CASE_FIXTURE(Hero, "A perk waits for those before it, and each preset spends all points anew")
{
    for (const MetaPromotionMissionInfo* mission : MetaInfoManager::metaPromotionMissionInfos)
        PromotionMissionReceiveInfoManager::Instance()->FindOrAdd(mission->id).receiveCount = 1;
    const double points = PerkUtils::GetRemainPerPoint(1);
    const auto steps = PerkUtils::GetPerkInfosGroupedByStep();
    const MetaPerkInfo *root = steps[0][0], *child = PerkUtils::GetChildren(*root).at(0);
    CHECK_FALSE(PerkUtils::TryLevelUp(child));
    CHECK(PerkUtils::FindNext() == root);
    PerkInfoPopup::CreatePopup(root).Forget();
    Advance(0.5);
    robot.Hold("levelUPButton", 1);
    CHECK(PerkUtils::GetSkillLevel(1, root->id) == root->maxLevel);
    CHECK(PerkUtils::GetRemainPerPoint(1) == points - root->maxLevel * root->levelUpPrice);
    CHECK(PerkUtils::GetRemainPerPoint(2) == points);

    RedDotUtils::Refresh(RedDotSource::Perks);
    CHECK(RedDotUtils::GetValue(RedDotUtils::TRAINING_PERK)); // as long as the points are good for something
    const auto& perks = MetaInfoManager::metaPerkInfos;
    while (std::ranges::any_of(perks, &PerkUtils::TryLevelUp)) {}
    CHECK_FALSE(RedDotUtils::GetValue(RedDotUtils::TRAINING_PERK));
    PerkUtils::RefreshPerkCache(); // as each fight does
    CHECK(PlayerStatUtils::GetAttacksPerHeal() < MetaInfoManager::metaGameConstantInfo->healBasicAttackCount);
}

TEST_CASE_FIXTURE(Hero, "A hold raises one perk, and none whose sheet comes under the finger meanwhile")
{
    for (const MetaPromotionMissionInfo* mission : MetaInfoManager::metaPromotionMissionInfos)
        PromotionMissionReceiveInfoManager::Instance()->FindOrAdd(mission->id).receiveCount = 1;
    const auto& perks = MetaInfoManager::metaPerkInfos;
    PerkInfoPopup::CreatePopup(perks[0]).Forget();
    Advance(0.5);
    Listen(EventName::RefreshPerkUI, [] { PerkInfoPopup::CreatePopup(MetaInfoManager::metaPerkInfos[1]).Forget(); });
    robot.Hold("levelUPButton", 1);
    CHECK(PerkUtils::GetSkillLevel(1, perks[0]->id) == 1);
    CHECK(PerkUtils::GetSkillLevel(1, perks[1]->id) == 0);
}

TEST_CASE_FIXTURE(Hero, "The page of perks stays with the preset in force, into which its points go, while fights with presets of their own come and go")
{
    PlayerUtils::SetPlayerPresetInfo(PlayerUtils::StageChallengePresetIndex, 0, 2);
    PlayerUtils::GetPlayerPresetInfo(PlayerUtils::StageChallengePresetIndex).is_on = 1;
    auto& page = Show<PerkInitialization>("templates/growth/PerkPage");
    page.Init("");
    const auto& tabs = *page.Object().GetInChildren<UITabGroupBase>();
    for (const auto& [contents, tab] : { std::pair(PlayerUtils::StageChallengePresetIndex, "preset_02"), std::pair(-1, "preset_01") }) {
        page.OnClickPerk(MetaInfoManager::metaPerkInfos[0]);
        Advance(0.5);
        CHECK(PopupManager::Instance()->IsOnPopup<PerkInfoPopup>());
        State<GlobalValues>()._curContentsId = contents;
        EventUtils::TriggerEventListener(EventName::RefreshStagePreset);
        CHECK(tabs.GetKey() == tab);
        CHECK_FALSE(PopupManager::Instance()->IsOnPopup<PerkInfoPopup>()); // it was that of the other preset
    }
}

TEST_CASE_FIXTURE(Hero, "Fallen enemies fill the book as far as the road has opened it")
{
    const MetaBookInfo* entry = BookUtils::GetEntries(BookType::MonsterKill).at(0);
    const auto kill = [&](int times) {
        for (int i = 0; i < times; i++)
            for (const Name theme : entry->setIds)
                Deeds::Report(Deed::EnemyKilled, theme);
    };
    const auto reach = [](int stage) {
        PlayerUtils::CurrServerInfo()->currentStageLevel = stage;
        if (const auto open = FightStarts::At(FightStart::Book))
            open();
    };
    reach(1);
    kill(entry->requireAmount);
    CHECK(BookUtils::AddBookLevel(BookUtils::FindBookCurrentLevelInfo(entry->id)));
    const int beforeLimit = BookUtils::GetBookLevel(entry->id);
    kill(1'000'000 / 100);
    while (BookUtils::AddBookLevel(BookUtils::FindBookCurrentLevelInfo(entry->id))) {}
    const int atFirstStage = BookUtils::GetBookLevel(entry->id);
    CHECK(atFirstStage >= beforeLimit);
    reach(5000);
    kill(10'000);
    while (BookUtils::AddBookLevel(BookUtils::FindBookCurrentLevelInfo(entry->id))) {}
    CHECK(BookUtils::GetBookLevel(entry->id) > atFirstStage);
}

TEST_CASE_FIXTURE(Hero, "With nothing but training the hero passes stage after stage")
{
    REQUIRE(PlayerUtils::SpawnPlayer());
    StageManager::Instance()->ChangeCurrentStageWithGameStart().Forget();
    DeveloperCommand::Run("autoplay 5 Promotion Training Tempering Boss");
    Advance(300);
    CHECK(StageUtils::GetCurrentStageHighLevel() >= 12);
}

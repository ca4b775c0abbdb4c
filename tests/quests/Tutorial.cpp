#include "battle/ContentsRuns.h"
#include "battle/EnemyControllerBase.h"
#include "battle/EnemyGenerator.h"
#include "battle/PlayerController.h"
#include "battle/PlayerSpawn.h"
#include "battle/PlayerStatUtils.h"
#include "battle/StageManager.h"
#include "companions/GuardianBlessPopup.h"
#include "companions/GuardianUtils.h"
#include "conquest/ConquestRanks.h"
#include "data/ContentsTables.h"
#include "data/GlobalValueUtils.h"
#include "data/HeroTables.h"
#include "data/MetaInfoManager.h"
#include "data/ShopTables.h"
#include "displays/GainItemPopup.h"
#include "displays/GrowthButton.h"
#include "dungeons/ContentsCards.h"
#include "dungeons/ContentsClearPopup.h"
#include "dungeons/ContentsFailPopup.h"
#include "dungeons/ContentsPopup.h"
#include "dungeons/ContentsRecords.h"
#include "dungeons/ContentsUtils.h"
#include "engine/DeveloperCommand.h"
#include "engine/FirstOf.h"
#include "engine/Label.h"
#include "engine/ScrollView.h"
#include "equipment/CharacterBloodInitializer.h"
#include "equipment/ContentsOptionUtils.h"
#include "equipment/EquipUtils.h"
#include "equipment/EquipmentMasteryUtils.h"
#include "equipment/EquipmentPopup.h"
#include "events/EventCollectionPopup.h"
#include "events/EventCollectionUtils.h"
#include "events/EventContentUtils.h"
#include "events/EventNewbieMissionUtils.h"
#include "events/EventsPopup.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/LocalUtils.h"
#include "framework/PopupManager.h"
#include "framework/RedDotUtils.h"
#include "framework/ToastPopup.h"
#include "framework/UIButton.h"
#include "framework/UITabGroup.h"
#include "growth/AlchemyRewardPopup.h"
#include "growth/AlchemyUtils.h"
#include "growth/CharacterTrainingPopup.h"
#include "growth/CharacterUtils.h"
#include "growth/OfferingUtils.h"
#include "growth/PerkUtils.h"
#include "growth/PromotionMissionUtils.h"
#include "hud/MainUIButtonPopup.h"
#include "hud/MainUIPopup.h"
#include "mastery/AjitoBuildUtils.h"
#include "missions/AttendancePopup.h"
#include "missions/AttendanceUtils.h"
#include "missions/MissionUtils.h"
#include "network/NetworkAPI.h"
#include "player/AutoPlay.h"
#include "player/ContentsLockUtils.h"
#include "player/InventoryPopup.h"
#include "player/ItemUtils.h"
#include "player/PlayerInfo.h"
#include "player/PlayerUtils.h"
#include "quests/Advice.h"
#include "quests/Defeats.h"
#include "quests/Gains.h"
#include "quests/GuideQuestUtils.h"
#include "quests/NextDungeon.h"
#include "quests/QuestLogPopup.h"
#include "quests/Rounds.h"
#include "quests/TutorialDialogPopup.h"
#include "quests/TutorialDialogUtils.h"
#include "quests/TutorialEffect.h"
#include "shop/ShopPopup.h"
#include "shop/ShopUtils.h"
#include "summons/SummonResultPopup.h"
#include "tactics/PetUtils.h"
#include "tactics/SkillUtils.h"
#include "tactics/SteleUtils.h"
#include "tactics/TacticsBuildUtils.h"
#include "tactics/TacticsMasteryUtils.h"
#include "tactics/TacticsPopup.h"
#include "tests/Guest.h"
#include "tests/TestGame.h"
#include <sstream>

namespace {
struct Tutorial : TestGame {
    Tutorial()
    {
        BeginAsGuest();
        GuideQuestUtils::RefreshCurrentQuestInfo();
        GlobalValueUtils::SetStageBreak(true); // he gets on
        for (const MetaProductInfo* row : MetaInfoManager::metaProductInfos)
            if (row->priceType == PriceType::FREE) { // he has had today's gifts, and used them
                ShopUtils::BuyProduct(row, {});
                for (const ItemAmount& gift : ShopUtils::GetGoods(row))
                    ItemUtils::AddItemWithEvent(gift.itemId, -gift.amount);
            }
        for (const AttendanceRules* gifts : { &AttendanceUtils, &EventAttendanceUtils })
            for (const ItemAmount& gift : gifts->ReceiveNextDayReward())
                ItemUtils::AddItemWithEvent(gift.itemId, -gift.amount);
        ItemUtils::AddItemWithEvent(ItemUtils::ITEM_ID_DIA, -ItemUtils::GetItemAmount(ItemUtils::ITEM_ID_DIA));
    }
    std::string PointedAt()
    {
        Advance(0.2);
        const GameObject* pages = UIUtils::FindDepthParent(UIUtils::DEPTH_30);
        const auto* pointer = pages->GetInChildren<TutorialEffect>();
        return pointer ? pointer->Place()->name : "";
    }
    Vec2 PointedPlace()
    {
        Advance(0.5);
        std::istringstream answer(DeveloperCommand::Run("pointer"));
        Vec2 place;
        answer >> place.x >> place.y;
        return place;
    }
    void Follow(std::initializer_list<const char*> places) // of the pointer
    {
        for (const char* place : places) {
            CAPTURE(place);
            Advance(1);
            std::istringstream answer(DeveloperCommand::Run("pointer"));
            Vec2 at;
            std::string window, name;
            answer >> at.x >> at.y >> window >> name;
            CHECK(name == place);
            robot.TapAt(at);
        }
    }
    static void MoveTo(GuideQuestType kind)
    {
        while (GuideQuestUtils::GetCurrentQuestInfo()->questType != kind)
            GuideQuestUtils::AddGuideQuestReceive(GuideQuestUtils::GetCurrentQuestInfo()->id);
    }
    static void Unlock(const char* content) // and no touch serves his quest
    {
        while (!ContentsLockUtils::CanEnterContents(content))
            GuideQuestUtils::AddGuideQuestReceive(GuideQuestUtils::GetCurrentQuestInfo()->id);
        MoveTo(GuideQuestType::stageClear);
    }
    static GuideStep Next()
    {
        Rounds::CountTime(0);
        return Advice::FindNextStep().value_or(GuideStep());
    }
    static void Earn() { ItemUtils::AddItemWithEvent(ItemUtils::ITEM_ID_GOLD, 1000); }
    static void SpendAll()
    {
        CharacterUtils::BuyStatLevel(CharacterUtils::FindToTemper(), ItemUtils::GetItemAmount(ItemUtils::ITEM_ID_LEVEL));
        ItemUtils::AddItemWithEvent(ItemUtils::ITEM_ID_GOLD, -ItemUtils::GetItemAmount(ItemUtils::ITEM_ID_GOLD));
    }
    static void LoseToBoss()
    {
        GlobalValueUtils::SetStageBreak(false);
        Rounds::RememberDefeat();
    }
    // To one who has trained all he can. He has a ticket for a dungeon.
    static void LoseWithTicket()
    {
        Unlock("MainUIButton_Dungeon");
        SpendAll();
        ItemUtils::AddItemWithEvent("item_dungeon_EnterTicket1", 5);
        LoseToBoss();
    }
};
}

static Advised FindBest(std::string_view popup = {})
{
    Ways::LookAnew();
    return Ways::FindBest(popup);
}

static void TrainAll() // so that little more doesn't make him many times stronger
{
    for (const MetaCharacterStatInfo* stat : CharacterUtils::GetCanShowStatInfos(CharacterUtils::Training))
        CharacterUtils::AddStatLevel(stat, 100);
}

static void EarnFor(double gain) // gold that would make him so many times stronger, and hardly more
{
    const MetaCharacterStatInfo* attack = CharacterUtils::FindMetaCharacterStatInfo(CharacterUtils::CharcterStatKey_GoldAtkUpKey);
    TrainAll();
    while (FindBest("CharacterTrainingPopup").gain < gain)
        ItemUtils::AddItemWithEvent(ItemUtils::ITEM_ID_GOLD, CharacterUtils::ComputeRequirePrice(attack, 1));
}

TEST_CASE_FIXTURE(Tutorial, "Inside a menu the pointer leads to the tab, then to the row, and leaves when the quest is done")
{
    MoveTo(GuideQuestType::atkUp_training);
    CharacterTrainingPopup::CreatePopup(CharacterTrainingType::Training).Forget();
    CHECK(PointedAt() == "Tab");
    CharacterTrainingPopup::CreatePopup(CharacterTrainingType::Tempering).Forget();
    CHECK(PointedAt() == "ChoiceTab"); // ten at once
    PopupManager::Instance()->FindPopup<CharacterTrainingPopup>()->Object().GetInChildren<GrowthSteps>()->ClickMultiplyTab("10");
    CHECK(PointedAt() == "button");
    SpendAll();
    GuideQuestUtils::AddGuideQuestReceive(GuideQuestUtils::GetCurrentQuestInfo()->id);
    CHECK(PointedAt().empty());
}

TEST_CASE_FIXTURE(Tutorial, "Whoever follows the pointer into a menu comes to its tab, and summons as many at once as his tickets pay")
{
    MoveTo(GuideQuestType::atkUp_training);
    MainUIButtonPopup::CreatePopup().Forget();
    robot.TapAt(PointedPlace());
    CHECK(PointedAt() == "ChoiceTab");
    PopupManager::Instance()->HidePopup<CharacterTrainingPopup>();

    MoveTo(GuideQuestType::summon_weapon);
    ItemUtils::AddItemWithEvent("item_ticket_weapon", 150);
    PopupManager::ShowPopup<SummonResultPopup>(Summons::Of(EquipType::Weapon), SummonResult()).Forget();
    CHECK(PointedPlace().x > 720); // the last of three

    ItemUtils::AddItemWithEvent("item_ticket_weapon", -150);
    ItemUtils::AddItemWithEvent(ItemUtils::ITEM_ID_DIA, 1000);
    const auto isLedToSummon = [] { return Next().popup == "ShopPopup"; };
    CHECK(isLedToSummon());
    MoveTo(GuideQuestType::stageClear); // so few diamonds are only spent where a quest asks for it
    CHECK_FALSE(isLedToSummon());
    PopupManager::Instance()->HidePopup<SummonResultPopup>();
    ItemUtils::AddItemWithEvent("item_ticket_alter", 15);
    ShopPopup::CreatePopup("Summon").Forget();
    CHECK(PointedAt() == "_largeSummonButton");
    ItemUtils::AddItemWithEvent("item_ticket_alter", -10);
    CHECK(PointedAt() != "_smallSummonButton"); // the last few would go one by one
}

TEST_CASE_FIXTURE(Tutorial, "Diamonds go where they make him strongest, and not the last of them")
{
    Unlock("CharacterTraining_Altar");
    const auto isLedWith = [](double diamonds, GuideQuestType summon) {
        ItemUtils::AddItemWithEvent(ItemUtils::ITEM_ID_DIA, diamonds - ItemUtils::GetItemAmount(ItemUtils::ITEM_ID_DIA));
        return FindBest("ShopPopup").step.quest == summon;
    };
    CHECK_FALSE(isLedWith(800, GuideQuestType::summon_weapon));
    CHECK(isLedWith(3000, GuideQuestType::summon_weapon));
    for (const EquipType type : { EquipType::Weapon, EquipType::Armor, EquipType::Accessory, EquipType::Sword }) { // nothing that he could draw is as fine
        ItemUtils::AddItemWithEvent(EquipUtils::FindEquipmentInfo(type, 20)->dataId, 1);
        EquipUtils::AutoEquip(type);
    }
    Advance(1);
    CHECK(isLedWith(3000, GuideQuestType::summon_altar));
}

TEST_CASE_FIXTURE(Tutorial, "What the pointer leads to comes into view once; then the player scrolls where he likes, until he opens the page anew")
{
    MoveTo(GuideQuestType::summon_altar);
    ItemUtils::AddItemWithEvent("item_ticket_alter", 20);
    ShopPopup::CreatePopup("Summon").Forget();
    CHECK(PointedAt() == "_largeSummonButton");
    ScrollView& cards = *PopupManager::Instance()->FindPopup<ShopPopup>()->Object().GetInChildren<ScrollView>();
    cards.SetNormalizedPosition({ 0, 1 });
    Advance(2);
    CHECK(cards.NormalizedPosition().y == doctest::Approx(1));
    PopupManager::ShowPopup<SummonResultPopup>(Summons::Common().back(), SummonResult()).Forget(); // the pointer stands there meanwhile
    Advance(2);
    PopupManager::Instance()->HidePopup<SummonResultPopup>();
    Advance(2);
    CHECK(cards.NormalizedPosition().y == doctest::Approx(1));
    PopupManager::Instance()->HidePopup<ShopPopup>();
    ShopPopup::CreatePopup("Summon").Forget();
    CHECK(PointedAt() == "_largeSummonButton");
}

TEST_CASE_FIXTURE(Tutorial, "Whoever comes to the shop for altars sees them, wherever the pointer leads")
{
    MoveTo(GuideQuestType::summon_weapon);
    ItemUtils::AddItemWithEvent("item_ticket_weapon", 20);
    ShopPopup::CreatePopup("Summon", "altar").Forget();
    CHECK(PointedAt().empty());
    const ScrollView& cards = *PopupManager::Instance()->FindPopup<ShopPopup>()->Object().GetInChildren<ScrollView>();
    CHECK(cards.NormalizedPosition().y < 0.3);
    ShopPopup::CreatePopup("Summon").Forget();
    CHECK(PointedAt() == "_smallSummonButton");
}

TEST_CASE_FIXTURE(Tutorial, "A quest to wear the best leads to the button, also when he does already")
{
    ItemUtils::AddItemWithEvent("weapon_3", 1);
    EquipUtils::AutoEquip(EquipType::Weapon);
    MoveTo(GuideQuestType::autoEquip_weapon);
    EquipmentPopup::CreatePopup("Weapon").Forget();
    CHECK(PointedAt() == "autoEquipButton");
    ItemUtils::AddItemWithEvent("weapon_3", 20); // which make a better one
    CHECK(PointedAt() == "allMergeButton");
}

TEST_CASE_FIXTURE(Tutorial, "Who gets on is left alone; who was beaten is led to what he doesn't use, and to the boss as soon as he is clearly stronger")
{
    PromotionMissionUtils::RefreshRedDots(); // he has the first rank, whose stats all others build on
    MoveTo(GuideQuestType::stageClear);
    Earn();
    CHECK_FALSE(Advice::FindNextStep());

    LoseToBoss();
    const auto next = [] { return Next().quest; };
    CHECK(next() == makesStronger);
    CharacterUtils::AddStatLevel(CharacterUtils::FindMetaCharacterStatInfo(CharacterUtils::CharcterStatKey_TrainingAtkUpKey), 50);
    SpendAll();
    Advance(0.1);
    CHECK(next() == GuideQuestType::clickOvercome);
    CharacterTrainingPopup::CreatePopup(CharacterTrainingType::Tempering).Forget();
    Advance(1);
    CHECK_FALSE(PopupManager::Instance()->FindPopup<CharacterTrainingPopup>()->Object().GetInChildren<TutorialEffect>()); // that button is under the page
}

TEST_CASE_FIXTURE(
    Tutorial, "The pointer keeps to a quest that a touch serves, however long other things have lain there; they have their turn once it asks for time")
{
    MoveTo(GuideQuestType::summon_weapon);
    Earn();
    const auto next = [] {
        Rounds::CountTime(10);
        return Next().quest;
    };
    CHECK(next() == GuideQuestType::summon_weapon);
    MoveTo(GuideQuestType::stageClear);
    CHECK(next() == makesStronger);
    MoveTo(GuideQuestType::disassemble_artifact); // he has none
    CHECK(next() != GuideQuestType::disassemble_artifact);
}

TEST_CASE_FIXTURE(Tutorial, "Once the first lessons are over, what makes him many times stronger comes before a quest's touch")
{
    MoveTo(GuideQuestType::change_blood);
    SpendAll();
    Earn();
    CHECK(Next().quest == makesStronger);
    SpendAll();
    CHECK(Next().quest == GuideQuestType::change_blood);
}

TEST_CASE_FIXTURE(Tutorial, "Before a quest's fight he uses what makes him many times stronger")
{
    MoveTo(GuideQuestType::clear_dungeon1);
    ItemUtils::AddItemWithEvent("item_dungeon_EnterTicket1", 1);
    TrainAll();
    Advance(0.1);
    for (Ways::LookAnew(); Ways::GainOfUsing() < 4.2; Ways::LookAnew())
        ItemUtils::AddItemWithEvent(ItemUtils::ITEM_ID_GOLD, 1000);
    CHECK(Next().popup == "CharacterTrainingPopup");
    SpendAll();
    CHECK(Next().quest == GuideQuestType::clear_dungeon1);
}

TEST_CASE_FIXTURE(Tutorial, "Keys that help much wait for five minutes at most, however many quests follow each other")
{
    MoveTo(GuideQuestType::summon_armor);
    SpendAll();
    ItemUtils::AddItemWithEvent("item_dungeon_EnterTicket1", 5);
    CHECK(Next().quest == GuideQuestType::summon_armor);
    for (int seconds = 0; seconds < 300; seconds += 10)
        Rounds::CountTime(10);
    CHECK(Next().popup == "ContentsPopup");
}

TEST_CASE_FIXTURE(Tutorial, "How many levels are bought at once isn't taken for a tab of the page")
{
    CharacterTrainingPopup::CreatePopup(CharacterTrainingType::Training).Forget();
    for (UITabGroupBase* tabs : PopupManager::Instance()->FindPopup<CharacterTrainingPopup>()->Object().GetAllInChildren<UITabGroupBase>())
        if (tabs->FindTab("100"))
            tabs->SetKey("1");
    CHECK(Ways::IsOn({ "CharacterTrainingPopup", KeyOf(CharacterTrainingType::Training) }));
    CHECK_FALSE(Ways::IsOn({ "CharacterTrainingPopup", KeyOf(CharacterTrainingType::Tempering) }));
}

TEST_CASE_FIXTURE(Tutorial, "A hold ends once its quest has enough, and another stat comes first")
{
    MoveTo(GuideQuestType::drainUp_practice);
    const auto* recovery = CharacterUtils::FindMetaCharacterStatInfo("gold_healOnHit");
    const double before = CharacterUtils::GetStatLevel(recovery);
    ItemUtils::AddItemWithEvent(ItemUtils::ITEM_ID_GOLD, 1e7);
    CharacterTrainingPopup::CreatePopup(CharacterTrainingType::Training).Forget();
    while (PointedAt() != "button")
        robot.TapAt(PointedPlace());
    const double wanted = GuideQuestUtils::GetCurrentQuestInfo()->clearAmount;
    robot.TapAt(PointedPlace(), 8);
    CHECK(CharacterUtils::GetStatLevel(recovery) - before >= wanted);
    CHECK(CharacterUtils::GetStatLevel(recovery) - before < wanted + 11);
}

TEST_CASE_FIXTURE(Tutorial, "A quest for which he has used up all leads to where more comes from, and to nothing of its own while there is none")
{
    const auto next = [] { return Next().quest; };
    MoveTo(GuideQuestType::levelUp_altar);
    CHECK(next() != GuideQuestType::levelUp_altar);
    ItemUtils::AddItemWithEvent("item_ticket_alter", 20);
    CHECK(next() == GuideQuestType::summon_altar);
    ItemUtils::AddItemWithEvent("item_ticket_alter", -20);
    ItemUtils::AddItemWithEvent(MetaInfoManager::metaAltarInfos[0]->priceId, 1);
    CHECK(next() == GuideQuestType::levelUp_altar);

    MoveTo(GuideQuestType::levelUp_bulidng);
    AllDataReaders::At(AllDataReader::Hideout)(Json::Parse(R"({"buildInfos":[{"buildType":0,"level":1}]})"));
    REQUIRE(AjitoBuildUtils::GetBuildingLevel(BuildType::CommandCenter) == 1);
    CHECK(next() != GuideQuestType::levelUp_bulidng);
    ItemUtils::AddItemWithEvent("item_research_point", 1000);
    CHECK(next() == GuideQuestType::levelUp_bulidng);
}

TEST_CASE_FIXTURE(Tutorial, "The boss who had beaten him keeps the pointer while the hero falls to others")
{
    MoveTo(GuideQuestType::stageClear);
    SpendAll();
    StageManager& road = *StageManager::Instance();
    GlobalValueUtils::SetStageBreak(false);
    PlayerUtils::SpawnPlayer();
    road.ChangeCurrentStageWithGameStart().Forget();
    Advance(1);
    road.FailStage({ .delay = 2, .isPlayerDead = true });
    REQUIRE(road.IsOver());
    CHECK(Next().quest == GuideQuestType::clickOvercome);
    Advance(5);
    road.ChangeBossStage();
    Advance(2);
    road.FailStage({ .delay = 2, .isPlayerDead = true });
    CHECK(Next().quest != GuideQuestType::clickOvercome); // not to the one before whom he lies
}

TEST_CASE_FIXTURE(Tutorial, "Who has fallen to a boss is led to him again once he has grown by a fifth, unless he has yet to use much")
{
    PromotionMissionUtils::RefreshRedDots(); // he has the first rank, whose stats all others build on
    MoveTo(GuideQuestType::stageClear);
    StageManager& road = *StageManager::Instance();
    PlayerUtils::SpawnPlayer();
    road.ChangeCurrentStageWithGameStart().Forget();
    Advance(1);
    road.ChangeBossStage();
    Advance(2);
    REQUIRE(road.CurEnemyGenerator()->Boss());
    road.FailStage({ .delay = 2, .isShowFailPopup = true, .isPlayerDead = true });
    Advance(5);
    REQUIRE(PopupManager::Instance()->FindPopup<ContentsFailPopup>()); // it remembers the defeat once more
    Advance(6);
    const double strength = PlayerStatUtils::CombatPoint.ComputeValue();
    const auto isLedAfterGrowing = [&](double times) {
        for (double more = 0; more < 2 && PlayerStatUtils::CombatPoint.ComputeValue() < strength * times; more += 0.01) {
            DeveloperCommand::Run("stat dmgRateAll " + std::to_string(more));
            Advance(0.1);
        }
        ItemUtils::AddItemWithEvent(ItemUtils::ITEM_ID_GOLD, -ItemUtils::GetItemAmount(ItemUtils::ITEM_ID_GOLD)); // that has come in meanwhile
        Rounds::CountTime(0);
        return Defeats::IsBossWeak();
    };
    CHECK_FALSE(isLedAfterGrowing(1.15));
    CHECK_FALSE(Defeats::IsBossNext()); // who had hardly hurt him
    CHECK(isLedAfterGrowing(1.25));
    CHECK(Next().quest == GuideQuestType::clickOvercome);
    Earn();
    CHECK(Next().popup == "CharacterTrainingPopup");

    for (const char* stat : { CharacterUtils::CharcterStatKey_GoldAtkUpKey, CharacterUtils::CharcterStatKey_GoldHpUpKey })
        CharacterUtils::AddStatLevel(CharacterUtils::FindMetaCharacterStatInfo(stat), 1000);
    CHECK(isLedAfterGrowing(1.25));
    ItemUtils::AddItemWithEvent("item_exp", 1e9);
    CHECK_FALSE(isLedAfterGrowing(1.25)); // first he takes the next rank
}

TEST_CASE_FIXTURE(Tutorial, "Who has nearly beaten a boss isn't led back as weak as he was, but after five minutes")
{
    LoseWithTicket(); // he had nothing left of his life
    Advance(6);
    CHECK(Next().quest != GuideQuestType::clickOvercome);
    Advance(300);
    CHECK(Next().quest == GuideQuestType::clickOvercome);
}

TEST_CASE_FIXTURE(Tutorial, "Who has won a dungeon's fight with half of his life isn't sent into the next, harder one")
{
    Unlock("MainUIButton_Dungeon");
    ItemUtils::AddItemWithEvent("item_dungeon_EnterTicket1", 5);
    const MetaContentsInfo& dungeon = *NextDungeon::FindFor(GuideQuestType::clear_dungeon1);
    PlayerValues& hero = State<PlayerValues>();
    hero.MaxHp = 1;
    for (const double life : { 0.8, 0.5 }) {
        hero.Hp = life;
        NextDungeon::RememberVictory(dungeon);
        CHECK(NextDungeon::IsToFight(dungeon) == (life > 0.7));
    }
}

TEST_CASE_FIXTURE(Tutorial, "A window with gifts that has come up over the page of his quest is led to first")
{
    MoveTo(GuideQuestType::drainUp_practice);
    CharacterTrainingPopup::CreatePopup(CharacterTrainingType::Training).Forget();
    AttendancePopup::CreatePopup().Forget();
    Earn();
    CHECK(Next().popup == "CharacterTrainingPopup");
    RedDotUtils::ChangeValue(RedDotUtils::ATTENDANCE_NEWBIE, true);
    CHECK(Next().popup == "AttendancePopup");
}

TEST_CASE_FIXTURE(Tutorial, "For whoever leaves the chat's quest alone no other one is near: he is led to little things sooner")
{
    MoveTo(GuideQuestType::useChat);
    CHECK(GuideQuestUtils::AreQuestsClose());
    Advance(70);
    CHECK_FALSE(GuideQuestUtils::AreQuestsClose());
}

TEST_CASE_FIXTURE(Tutorial, "Books of mastery go where the next level brings most for its price")
{
    GuideQuestUtils::AddGuideQuestReceive(ContentsLockUtils::GetCondition("Equipment_Mastery"));
    ItemUtils::AddItemWithEvent("item_masteryBook", 1000);
    const auto isLedTo = [](const char* tab) {
        Ways::LookAnew();
        return Gains::MasterGear({ .tab = tab }) > 1;
    };
    CHECK(isLedTo("Armor"));
    for (int level = 0; level < 15; level++)
        EquipmentMasteryUtils::AddReinforceLevel(EquipType::Armor);
    CHECK_FALSE(isLedTo("Armor"));
    CHECK(isLedTo("Weapon"));
}

TEST_CASE_FIXTURE(Tutorial, "Points of the conquest become tickets as soon as they pay for many of them")
{
    while (!ContentsLockUtils::CanEnterContents("Contents_Challenge_Dungeon_Conquest"))
        GuideQuestUtils::AddGuideQuestReceive(GuideQuestUtils::GetCurrentQuestInfo()->id);
    PlayerUtils::CurrServerInfo()->currentHighLevel = 500;
    const auto isLedWith = [](double points) {
        ItemUtils::AddItemWithEvent(ItemUtils::ITEM_ID_CONQUEST_POINT, points - ItemUtils::GetItemAmount(ItemUtils::ITEM_ID_CONQUEST_POINT));
        return Gains::ExchangePoints({ .popup = "ShopPopup", .subTab = "Conquest" }) > 1;
    };
    CHECK_FALSE(isLedWith(900));
    REQUIRE(isLedWith(1000));
    Rounds::RememberDefeat();
    ShopPopup::CreatePopup("Exchange", "Conquest").Forget();
    CHECK(PointedAt() == "purchaseBtn");
}

TEST_CASE_FIXTURE(Tutorial, "A free place is filled at once; nobody is led to trade a piece for an untrained one")
{
    Unlock("Tactics_Pet");
    const auto next = [] { return Next().quest; };
    ItemUtils::AddItemWithEvent("pet_8", 1);
    CHECK(next() == GuideQuestType::autoEquip_pet);
    PetUtils.AutoEquip(PlayerUtils::GetCurrentStagePresetId());
    const MetaTacticsInfo* worn = PetUtils.FindMetaInfo("pet_8");
    ItemUtils::AddItemWithEvent(worn->levelUpPriceId, 1e4);
    while (PetUtils.AddLevel(worn)) {}
    ItemUtils::AddItemWithEvent("pet_12", 1);
    CHECK(PetUtils.IsBetterWaiting(PlayerUtils::GetCurrentStagePresetId()));
    CHECK(next() != GuideQuestType::autoEquip_pet);
}

TEST_CASE_FIXTURE(Tutorial, "Of the pieces that he wears he is led to raise the one whose next level brings most for its price")
{
    const int preset = PlayerUtils::GetCurrentStagePresetId();
    for (const char* pet : { "pet_8", "pet_9" })
        ItemUtils::AddItemWithEvent(pet, 1);
    const auto isWorn = [preset](const MetaTacticsInfo* pet) { return PetUtils.IsEquipped(pet, preset); };
    for (; std::ranges::count_if(PetUtils.All(), isWorn) < 2; PetUtils.AutoEquip(preset)) // the second place opens late
        GuideQuestUtils::AddGuideQuestReceive(GuideQuestUtils::GetCurrentQuestInfo()->id);
    ItemUtils::AddItemWithEvent(PetUtils.All().front()->levelUpPriceId, 1000);
    const MetaTacticsInfo* first = PetUtils.FindToRaise(preset);
    REQUIRE(first);
    PetUtils.AddLevel(first);
    const MetaTacticsInfo* next = PetUtils.FindToRaise(preset);
    REQUIRE(next);
    CHECK(next != first);
    CHECK(isWorn(next));
}

TEST_CASE_FIXTURE(Tutorial, "The pointer leads into the window of a piece or of its mastery, and out again once nothing is left to pay there")
{
    Unlock("Tactic_Mastery");
    const MetaSteleInfo* stele = SteleUtils.FindMetaInfo(1);
    ItemUtils::AddItemWithEvent(stele->dataId, 1 + SteleUtils.GetAwakenPriceAmount(stele));
    ItemUtils::AddItemWithEvent(stele->levelUpPriceId, 2 * SteleUtils.GetLevelUpPriceAmount(stele));
    TacticsPopup::CreatePopup("Stele").Forget();
    Follow({ "autoEquipButton", "allAwakeButton", "button", "levelUpButton", "CloseButton" });
    CHECK(SteleUtils.GetLevel(stele->id) == 2);
    CHECK(SteleUtils.GetAwakeLevel(stele->id) == 1);

    const auto* mastery = TacticsMasteryUtils::GetFirstMetaInfo(TacticsType::Pet);
    ItemUtils::AddItemWithEvent(mastery->priceItemId, TacticsMasteryUtils::GetReinforcePriceAmount(TacticsType::Pet));
    TacticsPopup::CreatePopup("Pet").Forget();
    Follow({ "masteryButton", "reinforceLevelButton" });
    CHECK(TacticsMasteryUtils::GetReinforceLv(TacticsType::Pet) == 1);
    CHECK(PointedAt() != "reinforceLevelButton");
}

TEST_CASE_FIXTURE(Tutorial, "Blood is drawn anew where that brings most for its stones, and first he locks what is worth more to him than a new line")
{
    Unlock("CharacterTraining_Blood");
    PromotionUtils::AddPromotion(1);
    ItemUtils::AddItemWithEvent("item_bloodStone", 100);
    for (const char* points : { "stat atk 1e9", "stat hp 1e9" }) // beside which a line's own are nothing
        DeveloperCommand::Run(points);
    const auto slots = [](int rank) { return ContentsOptionUtils::GetSlots(OptionOwner::Blood(rank)); };
    const auto fill = [](ContentsOptionInfo* slot, const char* stat, RarityType rarity) {
        const auto options = ContentsOptionUtils::GetOptions(OptionOwner::Blood(slot->optionIndex));
        slot->optionId = FirstOf(options, StatId(stat), &MetaContentsOptionInfo::effectId)->id;
        slot->optionRarity = static_cast<int>(rarity);
    };
    constexpr const char* stats[] = { "atkRate_blood", "dmgRateAll_blood", "dmgRateBoss_blood", "hpRate_blood" };
    for (const int rank : { 0, 1 })
        for (ContentsOptionInfo* slot : slots(rank))
            fill(slot, stats[slot->slotIndex % 4], rank == 0 && slot->slotIndex > 1 ? RarityType::Common : RarityType::Hero);
    fill(slots(0)[1], "atk_blood", RarityType::Hero);
    slots(0)[1]->isLocked = true;
    EventUtils::TriggerEventListener(EventName::RefreshStat);
    CharacterTrainingPopup::CreatePopup(CharacterTrainingType::Blood).Forget();
    Follow({ "Image", "lockDisc", "lockDisc" });
    CHECK(slots(0)[0]->isLocked);
    CHECK_FALSE(slots(0)[1]->isLocked);
    CHECK(PointedAt() == "_changeButton");
    auto& page = *PopupManager::Instance()->FindPopup<CharacterTrainingPopup>()->Object().GetInChildren<CharacterBloodInitializer>();
    page.ClickedSelect(*PromotionUtils::FindMetaPromotionInfo(1));
    CHECK(PointedAt() == "Image");
    for (ContentsOptionInfo* slot : slots(0))
        fill(slot, stats[slot->slotIndex % 4], RarityType::Hero);
    ItemUtils::AddItemWithEvent("item_bloodStone", -90);
    page.ClickedSelect(*PromotionUtils::FindMetaPromotionInfo(0));
    for (const char* place : { "Image", "lockDisc", "_changeButton" })
        CHECK(PointedAt() != place);
}

TEST_CASE_FIXTURE(Tutorial, "The first guardian is sent for as soon as he can be; who says no isn't asked again")
{
    Unlock("Tactics_Guardian");
    ItemUtils::AddItemWithEvent("item_guardianStone", 100);
    const auto isLedThere = [] { return FindBest().step.tab == "Guardian"; };
    CHECK(isLedThere());
    TacticsPopup::CreatePopup("Guardian").Forget();
    CHECK(PointedAt() == "contractBtn");
    Tap("contractBtn");
    Advance(0.2);
    Tap("noText");
    CHECK_FALSE(isLedThere());
}

TEST_CASE_FIXTURE(Tutorial, "A guardian's stones lead to his blessings before his next level, once he is at the hero's side")
{
    Unlock("Tactics_Guardian");
    const MetaGuardianInfo* guardian = GuardianUtils::FindMetaInfo(0);
    ItemUtils::AddItemWithEvent(guardian->contractPriceId, guardian->contractPriceAmount);
    GuardianUtils::Contract(guardian);
    TacticsPopup::CreatePopup("Guardian").Forget();
    const MetaGuardianStatInfo* blessing = GuardianStatUtils::FindMetaInfos(guardian->dataId).front();
    ItemUtils::AddItemWithEvent(blessing->priceId, GuardianStatUtils::GetLevelUpPriceAmount(*blessing) + GuardianUtils::GetLevelUpPriceAmount(guardian));
    CHECK(PointedAt() == "equipButton");
    Tap("equipButton");
    CHECK(PointedAt() == "blessButton");
    Tap("blessButton");
    Advance(0.5);
    const auto rows = GuardianStatUtils::FindMetaInfos(guardian->dataId);
    const auto best = std::ranges::find(rows, GuardianStatUtils::FindToBless()) - rows.begin();
    auto* window = PopupManager::Instance()->FindPopup<GuardianBlessInfoPopup>();
    REQUIRE(window);
    const auto shown = window->Object().GetAllInChildren<GrowthButton>();
    REQUIRE(best < std::ssize(shown));
    CHECK(TutorialEffect::IsAt(shown[best]->Object()));
    window->OnClickTab("Option"); // where he may have been last
    Advance(0.5);
    CHECK(TutorialEffect::IsAt(window->Object().GetInChildren<UITabGroupBase>()->FindTab("Reinforce")->Object()));
}

TEST_CASE_FIXTURE(Tutorial, "Blessings go on with one guardian until another's are clearly better")
{
    for (int id = 0; id < 3; id++) {
        const MetaGuardianInfo* guardian = GuardianUtils::FindMetaInfo(id);
        ItemUtils::AddItemWithEvent(guardian->contractPriceId, guardian->contractPriceAmount);
        GuardianUtils::Contract(guardian);
        for (const MetaGuardianStatInfo* line : GuardianStatUtils::FindMetaInfos(guardian->dataId))
            GuardianStatInfoManager::Instance()->FindOrAdd(line->id).statLevel = 10;
    }
    ItemUtils::AddItemWithEvent("item_guardianStone", 200);
    int levels = 0, guardians = 0;
    Name last;
    for (const auto* next = GuardianStatUtils::FindToBless(); next; next = GuardianStatUtils::FindToBless(), levels++) {
        guardians += std::exchange(last, next->guardianDataId) != next->guardianDataId;
        REQUIRE(GuardianStatUtils::BuyStatLevel(*next));
        Advance(0.1);
    }
    CAPTURE(levels);
    CHECK(levels >= 10);
    CHECK(guardians <= 3);
}

TEST_CASE_FIXTURE(Tutorial, "What it promises is what he gets, give or take half")
{
    Unlock("CharacterTraining_PurifyBlood");
    PromotionMissionUtils::RefreshRedDots(); // he has the first rank, whose stats all others build on
    for (const char* gear : { "weapon_1", "armor_1", "accessory_1" })
        ItemUtils::AddItemWithEvent(gear, 1);
    for (const EquipType type : { EquipType::Weapon, EquipType::Armor, EquipType::Accessory })
        EquipUtils::AutoEquip(type);
    const auto strength = [this] {
        Advance(0.1);
        return PlayerStatUtils::CombatPoint.ComputeValue();
    };
    constexpr struct {
        Habit use;
        const char* thing;
        double amount;
        std::string_view popup, tab;
    } cases[] = {
        { Habit::Training, "item_gold", 1e5, "CharacterTrainingPopup", KeyOf(CharacterTrainingType::Training) },
        { Habit::Alchemy, "item_alchemyDrop", 200, "CharacterTrainingPopup", KeyOf(CharacterTrainingType::Alchemy) },
        { Habit::Offering, "item_offeringEnhance", 50, "CharacterTrainingPopup", KeyOf(CharacterTrainingType::Offering) },
        { Habit::Neidan, "item_neidanHerb", 100, "CharacterTrainingPopup", KeyOf(CharacterTrainingType::Neidan) },
        { Habit::Altar, "item_altar_1", 20, "CharacterTrainingPopup", KeyOf(CharacterTrainingType::Altar) },
        { Habit::Mastery, "item_masteryBook", 200, "EquipmentPopup", "Weapon" },
        { Habit::Equipment, "weapon_9", 1, "EquipmentPopup", "Weapon" },
        { Habit::Equipment, "armor_1", 125, "EquipmentPopup", "Armor" },
        { Habit::Equipment, "item_enhanceStone", 1e4, "EquipmentPopup", "Weapon" },
    };
    const auto use = [&](Habit habit) {
        for (int second = 0; second < 30; second++, Advance(0.1))
            Habits::At(habit)();
    };
    for (const auto& [name, habit] : EnumValues<Habit>())
        if (habit >= Habit::Training && habit <= Habit::Neidan)
            use(habit); // what he has from the start
    for (const auto& [habit, thing, amount, popup, tab] : cases) {
        CAPTURE(thing);
        ItemUtils::AddItemWithEvent(thing, amount);
        const double before = strength();
        const Advised best = FindBest(popup);
        CHECK(best.step.tab == tab);
        use(habit);
        const double gain = strength() / before;
        CAPTURE(gain);
        CHECK(best.gain - 1 > (gain - 1) / 2);
        CHECK(best.gain - 1 < (gain - 1) * 2);
    }
}

TEST_CASE_FIXTURE(Tutorial, "The stronger something makes him, the sooner it calls him from the fight")
{
    MoveTo(GuideQuestType::stageClear);
    const auto secondsWith = [](double gold) {
        SpendAll();
        Rounds::CountTime(0);
        REQUIRE_FALSE(Advice::FindNextStep());
        ItemUtils::AddItemWithEvent(ItemUtils::ITEM_ID_GOLD, gold);
        int seconds = 0;
        for (; seconds < 2000 && !Advice::FindNextStep(); seconds++)
            Rounds::CountTime(1);
        return seconds;
    };
    CHECK(secondsWith(1000) == 1); // he has just come
    const int much = secondsWith(1000), little = secondsWith(10);
    CHECK(much > 5);
    CHECK(much < 300);
    CHECK(little > 2 * much);
    CHECK(little < 2000);
}

TEST_CASE_FIXTURE(Tutorial, "Stones that double his gear lead first to the better piece that he has yet to wear")
{
    MoveTo(GuideQuestType::stageClear);
    SpendAll();
    ItemUtils::AddItemWithEvent("weapon_1", 1);
    EquipUtils::AutoEquip(EquipType::Weapon);
    ItemUtils::AddItemWithEvent("item_enhanceStone", 1e6);
    CHECK(Next().quest == GuideQuestType::levelUp_weapon);
    ItemUtils::AddItemWithEvent("weapon_9", 1);
    CHECK(Next().quest == GuideQuestType::autoEquip_weapon);
}

TEST_CASE_FIXTURE(Tutorial, "New stones that pay for the better weapon move the pointer there at once")
{
    MoveTo(GuideQuestType::levelUp_weapon);
    ItemUtils::AddItemWithEvent("weapon_1", 1);
    EquipUtils::AutoEquip(EquipType::Weapon);
    ItemUtils::AddItemWithEvent("weapon_9", 1);
    ItemUtils::AddItemWithEvent("item_enhanceStone", EquipUtils::GetEquipmentLevelUpPrice(*EquipUtils::GetCurrentEquipInfo(EquipType::Weapon)));
    EquipmentPopup::CreatePopup("Weapon").Forget();
    CHECK(PointedAt() == "levelUpButton");
    ItemUtils::AddItemWithEvent("item_enhanceStone", 1e6);
    CHECK(PointedAt() == "CollectCell");
}

TEST_CASE_FIXTURE(Tutorial, "Gear that a quest will ask to raise soon isn't raised before")
{
    EquipUtils::AddEquipment(*EquipUtils::FindEquipmentInfo(EquipType::Weapon, 3), 1);
    EquipUtils::AutoEquip(EquipType::Weapon);
    ItemUtils::AddItemWithEvent("item_enhanceStone", 1e4);
    const auto gain = [] { return FindBest("EquipmentPopup").gain; };
    MoveTo(GuideQuestType::autoEquip_weapon); // between the two he does something else
    CHECK(gain() == 1);
    MoveTo(GuideQuestType::levelUp_weapon);
    CHECK(gain() > 1);
}

TEST_CASE_FIXTURE(Tutorial, "A finer piece than the worn one has the pointer until it is raised, whatever other gear would bring")
{
    Unlock(EquipUtils::Kind(EquipType::Armor).lockId);
    SpendAll();
    for (const char* worn : { "weapon_5", "armor_5" })
        ItemUtils::AddItemWithEvent(worn, 1);
    EquipUtils::AutoEquip(EquipType::Weapon);
    EquipUtils::AutoEquip(EquipType::Armor);
    for (int level = 0; level < 100; level++)
        EquipUtils::AddEquipmentLevel(*EquipUtils::GetCurrentEquipInfo(EquipType::Weapon));
    for (const char* finer : { "weapon_6", "armor_5" })
        ItemUtils::AddItemWithEvent(finer, 1);
    ItemUtils::AddItemWithEvent("item_enhanceStone", 2e4);
    EquipmentPopup::CreatePopup("Weapon").Forget();
    CHECK(PointedAt() == "CollectCell");
    ItemUtils::AddItemWithEvent("armor_5", 20); // to merge, for nothing
    CHECK(PointedAt() == "CollectCell");
}

TEST_CASE_FIXTURE(Tutorial, "Where two kinds of gear want whetstones and a third can be merged, nobody is sent back and forth between the first two")
{
    Unlock(EquipUtils::Kind(EquipType::Sword).lockId);
    SpendAll();
    for (const char* piece : { "weapon_5", "armor_5", "accessory_3" })
        ItemUtils::AddItemWithEvent(piece, 1);
    for (const EquipType type : { EquipType::Weapon, EquipType::Armor, EquipType::Accessory })
        EquipUtils::AutoEquip(type);
    ItemUtils::AddItemWithEvent("accessory_3", 20);
    ItemUtils::AddItemWithEvent("item_enhanceStone", 1e5);
    LoseToBoss();
    for (const char* tab : { "Weapon", "Armor" }) {
        EquipmentPopup::CreatePopup(tab).Forget();
        CHECK(Next().tab == "Accessory");
    }
}

TEST_CASE_FIXTURE(Tutorial, "Whetstones that bring much more to the new weapon don't go into the old armour, also while a reward waits")
{
    MoveTo(GuideQuestType::stageClear);
    Unlock(EquipUtils::Kind(EquipType::Armor).lockId);
    SpendAll();
    for (const char* worn : { "weapon_7", "armor_4" })
        ItemUtils::AddItemWithEvent(worn, 1);
    EquipUtils::AutoEquip(EquipType::Weapon);
    EquipUtils::AutoEquip(EquipType::Armor);
    for (int level = 0; level < 20; level++)
        EquipUtils::AddEquipmentLevel(*EquipUtils::GetCurrentEquipInfo(EquipType::Armor));
    ItemUtils::AddItemWithEvent("item_enhanceStone", 500);
    EquipmentPopup::CreatePopup("Armor").Forget();
    CHECK(PointedAt() == "Tab");
    PlayerUtils::CurrServerInfo()->currentHighLevel = 1000;
    CHECK(PointedAt() != "levelUpButton");
}

TEST_CASE_FIXTURE(Tutorial, "Who comes back is led at once through what has lain there, and isn't called away by a quest that is done meanwhile")
{
    MoveTo(GuideQuestType::stageClear);
    Earn();
    CHECK_FALSE(Advice::FindNextStep());
    PlayerUtils::CurrServerInfo()->currentHighLevel = 2;
    Rounds::CountTime(1);
    CHECK(Advice::FindNextStep());
    CharacterTrainingPopup::CreatePopup(CharacterTrainingType::Tempering).Forget();
    PlayerUtils::CurrServerInfo()->currentHighLevel = 1000;
    CHECK(Advice::FindNextStep());
    PopupManager::Instance()->HidePopup<CharacterTrainingPopup>();
    CHECK_FALSE(Advice::FindNextStep()); // first he takes the reward
}

TEST_CASE_FIXTURE(Tutorial, "Nobody is led into a menu that is still locked")
{
    Earn();
    CHECK(FindBest().gain == 1);
    GuideQuestUtils::AddGuideQuestReceive(ContentsLockUtils::GetCondition("MainUIButton_Training"));
    CHECK(FindBest().step.popup == "CharacterTrainingPopup");
}

TEST_CASE_FIXTURE(Tutorial, "The boxes that one dungeon brought don't call him away from the next")
{
    TrainAll();
    LoseWithTicket();
    ItemUtils::AddItemWithEvent("item_goldBox", 100);
    const auto page = [] { return Next().popup; };
    CHECK(page() == "InventoryPopup");
    ContentsPopup::CreatePopup().Forget();
    CHECK(page() == "ContentsPopup");
    Rounds::RememberDefeat(ContentsUtils::FindMetaInfo(1));
    CHECK(page() == "InventoryPopup");
}

TEST_CASE_FIXTURE(Tutorial, "Who can be four times as strong leaves the dungeons for it, also by what came in while he was there")
{
    LoseWithTicket();
    ContentsPopup::CreatePopup().Forget();
    const auto page = [] { return Next().popup; };
    CHECK(page() == "ContentsPopup");
    EarnFor(2.2);
    CHECK(page() == "ContentsPopup");
    EarnFor(4.2);
    CHECK(page() == "CharacterTrainingPopup");
    SpendAll();
    CHECK(page() == "ContentsPopup");
}

TEST_CASE_FIXTURE(Tutorial, "The road is quick while one boss falls after the other, and no longer once that takes half a minute")
{
    const auto isQuickAt = [](int stage) {
        PlayerUtils::CurrServerInfo()->currentHighLevel = stage;
        Rounds::CountTime(0);
        return Defeats::IsRoadQuick();
    };
    CHECK_FALSE(isQuickAt(150)); // he has just come
    CHECK(isQuickAt(151));
    GlobalValueUtils::SetStageBreak(false);
    CHECK_FALSE(isQuickAt(151)); // he fights common enemies
    GlobalValueUtils::SetStageBreak(true);
    Advance(30);
    CHECK_FALSE(isQuickAt(PlayerUtils::CurrServerInfo()->currentHighLevel));
}

TEST_CASE_FIXTURE(Tutorial, "Also towers wait for what would make him clearly stronger")
{
    Unlock("Contents_Challenge_Dungeon_Conquest");
    PlayerUtils::CurrServerInfo()->currentHighLevel = 150;
    LoseWithTicket();
    const auto pageFrom = [](const char* tab) {
        ContentsPopup::CreatePopup(tab).Forget();
        return Next().popup;
    };
    CHECK(pageFrom("Challenge") == "ContentsPopup");
    EarnFor(4.2);
    CHECK(pageFrom("Challenge") == "CharacterTrainingPopup");
}

TEST_CASE_FIXTURE(Tutorial, "A touch on a dungeon counts, also if a window closes under the finger")
{
    Unlock("MainUIButton_Dungeon");
    ContentsPopup::CreatePopup().Forget();
    ItemUtils::AddItemWithEvent("item_dungeon_EnterTicket1", 1);
    ToastPopup::CreatePopup("openYet").Forget();
    Advance(1);
    const Box button = robot.List("_challengeBtn").front().area;
    Input::Press({ button.x + button.width / 2, button.y + button.height / 2 });
    RunFrame();
    PopupManager::Instance()->HidePopup<ToastPopup>();
    Input::Lift();
    Advance(1);
    CHECK(StageManager::Instance()->CurrentStageType() == StageManager::Type::Contents);
}

TEST_CASE_FIXTURE(Tutorial, "Nothing calls away who is on his way to the boss who had beaten him")
{
    Unlock("Contents_Challenge_Dungeon_Conquest");
    ItemUtils::AddItemWithEvent(ContentsRuns::FindTicket(*ContentsUtils::FindMetaInfo("dungeon_Boss")), 5);
    SpendAll();
    LoseToBoss();
    const auto page = [] { return Next().popup; };
    GlobalValueUtils::SetStageBreak(true);
    CHECK(page().empty());
    PlayerUtils::CurrServerInfo()->currentHighLevel = 2; // he has won
    CHECK_FALSE(page().empty());
}

TEST_CASE_FIXTURE(Tutorial, "Nothing calls him out of a dungeon's fight; once he has won he is led back to what lies ready")
{
    GuideQuestUtils::AddGuideQuestReceive(ContentsLockUtils::GetCondition("MainUIButton_Training"));
    MoveTo(GuideQuestType::stageClear);
    Earn();
    LoseToBoss();
    REQUIRE(Advice::FindNextStep());
    State<GlobalValues>()._curContentsId = 1;
    CHECK_FALSE(Advice::FindNextStep());
    ContentsClearPopup::CreatePopup({ .row = ContentsUtils::FindMetaInfo(1) }).Forget();
    CHECK(Advice::FindNextStep());
    SpendAll();
    MoveTo(GuideQuestType::clear_dungeon1);
    CHECK(Next().isWayBack); // unless the window itself offers that
}

TEST_CASE_FIXTURE(Tutorial, "After a hard victory he is led out, unless the next run begins by itself")
{
    const MetaContentsInfo* tower = ContentsUtils::FindMetaInfo("dungeon_tower");
    MoveTo(GuideQuestType::stageClear);
    SpendAll();
    State<GlobalValues>()._curContentsId = tower->id;
    State<PlayerValues>().MaxHp = 1;
    State<PlayerValues>().Hp = 0.5;
    ContentsClearPopup::CreatePopup({ .row = tower, .level = 1 }).Forget();
    for (const bool isAlone : { false, true, false }) {
        Advance(1);
        CHECK(DeveloperCommand::Run("pointer").ends_with(" Button") == !isAlone);
        Tap("_autoChallengeToggle");
    }
}

TEST_CASE_FIXTURE(Tutorial, "Who opens a page by himself is led to what lies ready there, as to gifts")
{
    Unlock("MainUI_NewbieMission");
    EventNewbieMissionUtils::RefreshRedDots();
    const auto isLedThere = [] { return Advice::FindNextStep().value_or(GuideStep()).popup == "EventsPopup"; };
    CHECK_FALSE(isLedThere());
    PopupManager::Instance()->HidePopup("ConfirmPopup"); // no server told of the notices
    EventsPopup::CreatePopup().Forget();
    CHECK(isLedThere());
    CHECK(PointedAt() == "button");
    for (const MetaEventNewbieMissionInfo* row : MetaInfoManager::metaEventNewbieMissionInfos)
        EventNewbieMissionUtils::ReceiveReward(*row);
    CHECK_FALSE(isLedThere());
}

TEST_CASE_FIXTURE(Tutorial, "A new day's gifts have the pointer until all are taken")
{
    Unlock("MainUI_RightMenu_Attendance");
    GameUtils::SetServerTime(GameUtils::GetKstTime() + TimeSpan::Seconds(86400));
    AttendanceUtils.InitAttendance();
    EventAttendanceUtils.InitAttendance();
    PopupManager::Instance()->HidePopup("ConfirmPopup"); // no server told of the notices
    AttendancePopup::CreatePopup().Forget();
    for (const char* place : { "receiveButton", "receiveButton", "close" }) {
        Follow({ place });
        Advance(1);
        PopupManager::Instance()->HidePopup<GainItemPopup>();
    }
}

TEST_CASE_FIXTURE(Tutorial, "The festival's chest has the pointer as long as he has points for it")
{
    DeveloperCommand::Run("clock 2026-03-02 12:00:00");
    EventContentUtils::SetEventContent(Json::Array{ Json::Object{ { "event_key", "EVENT_COLLECTION_2" }, { "event_type", 0 },
        { "start_time", "2026-03-02 00:00:00" }, { "end_time", "2026-03-29 23:59:59" }, { "value_1", 0 }, { "value_2", 1 } } });
    Unlock("MainUI_CollectionEvent");
    PopupManager::Instance()->HidePopup("ConfirmPopup"); // no server told of the notices
    const auto isLedToChest = [this](double more) {
        ItemUtils::AddItemWithEvent("item_eventCollectionExp_000", more);
        EventCollectionPopup::CreatePopup().Forget();
        return PointedAt() == "openButton";
    };
    CHECK_FALSE(isLedToChest(0));
    CHECK(isLedToChest(3));
    EventCollectionPopup::CreatePopup("event_collection_mission").Forget();
    CHECK(PointedAt() == "Tab");
    EventCollectionUtils::OpenBox(3);
    CHECK_FALSE(isLedToChest(0));
    ItemUtils::AddItemWithEvent(EventCollectionUtils::GetCurrEventCollectionDungeonMetaInfo()->enterItemId, 1);
    CHECK(PointedAt() == "Tab");
    EventCollectionPopup::CreatePopup("event_collection_contents").Forget();
    CHECK(PointedAt() == "_challengeBtn"); // which brings more points
}

TEST_CASE_FIXTURE(Tutorial, "A sweep is done also while a reward waits; a fight isn't")
{
    Unlock("Contents_Challenge_Dungeon_Abyss");
    PlayerUtils::CurrServerInfo()->currentHighLevel = 1000;
    REQUIRE(GuideQuestUtils::CanReceiveGuideQuestReward(GuideQuestUtils::GetCurrentQuestInfo()));
    ContentsPopup::CreatePopup("Season").Forget();
    REQUIRE(NextDungeon::FindOther(ContentsCategory::Season));
    CHECK(Next().isWayBack);
    for (const MetaContentsInfo* row : MetaInfoManager::metaContentsInfos)
        if (const ElementType abyss = ContentsUtils::GetElementTypeWithAbyssMetaInfo(*row); abyss != ElementType::None) {
            ContentsAbyssUtils::ProcessClear(abyss, 100);
            Rounds::RememberDefeat(row);
        }
    ItemUtils::AddItemWithEvent("item_dungeon_AbyssSweep", 1);
    CHECK(Next().popup == "ContentsPopup");
}

TEST_CASE_FIXTURE(Tutorial, "Where sweeps pay by the highest floor he first tries how far he gets; who has just lost there sweeps at once")
{
    while (GuideQuestUtils::GetCurrentQuestInfo()->id <= 130) // the last one for the tower
        GuideQuestUtils::AddGuideQuestReceive(GuideQuestUtils::GetCurrentQuestInfo()->id);
    PlayerUtils::CurrServerInfo()->currentHighLevel = 660;
    ContentsAbyssUtils::ProcessClear(ElementType::Physical, 56); // as far as the road
    const MetaContentsInfo &abyss = *ContentsUtils::FindAbyssMetaInfo(ElementType::Physical), &tower = *ContentsUtils::FindMetaInfo("dungeon_tower");
    CHECK_FALSE(NextDungeon::IsToFight(abyss));
    ItemUtils::AddItemWithEvent("item_dungeon_AbyssSweep", 1);
    CHECK(NextDungeon::IsToFight(abyss));
    CHECK_FALSE(NextDungeon::IsToSweep(abyss));
    Rounds::RememberDefeat(&abyss);
    CHECK(NextDungeon::IsToSweep(abyss));

    ContentsTowerUtils::SetCurFloor(ContentsTowerType::Normal, AlchemyRewardPopup::neededFloors);
    ContentsTowerUtils::ProcessLastFloorClear(ContentsTowerType::Normal);
    ItemUtils::AddItemWithEvent(AlchemyRewardPopup::SWEEP_TICKET_KEY, 1);
    ItemUtils::AddItemWithEvent(AlchemyUtils::GetLevelUpPriceId(), 1000);
    CHECK(Gains::SweepForDrops({}) == Gains::nothing);
    CharacterTrainingPopup::CreatePopup(CharacterTrainingType::Alchemy).Forget();
    CHECK(PointedAt() == "levelUpButton100");
    Rounds::RememberDefeat(&tower);
    CHECK(Gains::SweepForDrops({}) > Gains::nothing);
}

TEST_CASE_FIXTURE(Tutorial, "Keys that open all dungeons are used where they help most, once the others are")
{
    while (GuideQuestUtils::GetCurrentQuestInfo()->id <= 130)
        GuideQuestUtils::AddGuideQuestReceive(GuideQuestUtils::GetCurrentQuestInfo()->id);
    PlayerUtils::CurrServerInfo()->currentHighLevel = 660;
    const auto countNext = [] {
        return std::ranges::count_if(
            MetaInfoManager::metaContentsInfos, [](const MetaContentsInfo* row) { return row->enterItemId && NextDungeon::IsToFight(*row); });
    };
    for (const MetaContentsInfo* row : MetaInfoManager::metaContentsInfos)
        if (row->enterItemId)
            ItemUtils::AddItemWithEvent(row->enterItemId, -ItemUtils::GetItemAmount(row->enterItemId));
    CHECK(countNext() == 0);
    ItemUtils::AddItemWithEvent(ItemUtils::ITEM_ID_ALL_ENTER_TICKET, 2);
    CHECK(countNext() == 1);
    ItemUtils::AddItemWithEvent("item_dungeon_EnterTicket1", 1);
    CHECK(countNext() == 1);
    CHECK(NextDungeon::IsToFight(*NextDungeon::FindFor(GuideQuestType::clear_dungeon1)));
}

TEST_CASE_FIXTURE(Tutorial, "Once his quest is done he uses what makes him much stronger on the page, and goes back to his reward before more of it comes in")
{
    MoveTo(GuideQuestType::stageClear);
    CharacterUtils::AddStatLevel(CharacterUtils::FindMetaCharacterStatInfo(CharacterUtils::CharcterStatKey_GoldAtkUpKey), 20);
    const auto earnFor = [](double gain) {
        while (Gains::Train({ .tab = KeyOf(CharacterTrainingType::Training) }) < gain)
            ItemUtils::AddItemWithEvent(ItemUtils::ITEM_ID_GOLD, 5);
    };
    earnFor(1.1);
    CharacterTrainingPopup::CreatePopup(CharacterTrainingType::Training).Forget();
    PlayerUtils::CurrServerInfo()->currentHighLevel = 1000;
    const auto isSentBack = [] { return Advice::FindNextStep()->isWayBack; };
    CHECK(isSentBack()); // the first quests each teach one touch
    earnFor(1.6);
    CHECK_FALSE(isSentBack()); // but he doesn't leave with so much
    Unlock("CharacterTraining_Altar");
    CHECK_FALSE(isSentBack());
    SpendAll();
    CHECK(isSentBack());
    earnFor(1.6);
    CHECK(isSentBack());
    RedDotUtils::ChangeValue(RedDotUtils::TRAINING_PERK, true); // it is free, and a tab away
    CHECK(Advice::FindNextStep()->tab == KeyOf(CharacterTrainingType::Perk));

    PopupManager::Instance()->HidePopup<CharacterTrainingPopup>();
    ItemUtils::AddItemWithEvent("armor_1", 1);
    EquipmentPopup::CreatePopup("Weapon").Forget(); // he doesn't mind that it waits
    CHECK(Advice::FindNextStep()->tab == "Armor");
}

TEST_CASE_FIXTURE(Tutorial, "Who doesn't follow is left alone for seven minutes, however much it would bring")
{
    MoveTo(GuideQuestType::stageClear);
    Earn();
    Rounds::CountTime(0); // he has just come
    const auto countUntil = [](bool isLed) {
        int steps = 0;
        for (; steps < 100 && Advice::FindNextStep().has_value() != isLed; steps++)
            Rounds::CountTime(10);
        return steps;
    };
    for (int round = 0; round < 2; round++) {
        CHECK(countUntil(false) == 12);
        CHECK(countUntil(true) > 40);
    }
}

TEST_CASE_FIXTURE(Tutorial, "Who takes a quest's reward late is led on then: no round has passed unseen meanwhile")
{
    MoveTo(GuideQuestType::stageClear);
    PlayerUtils::CurrServerInfo()->currentHighLevel = 10;
    Earn();
    for (int i = 0; i < 24; i++)
        Rounds::CountTime(10);
    GuideQuestUtils::AddGuideQuestReceive(GuideQuestUtils::GetCurrentQuestInfo()->id);
    MoveTo(GuideQuestType::stageClear);
    Rounds::CountTime(1);
    CHECK(Advice::FindNextStep());

    RedDotUtils::ChangeValue(RedDotUtils::MISSION_REPEAT, true); // a mission's, before he has followed
    Rounds::CountTime(100);
    RedDotUtils::ChangeValue(RedDotUtils::MISSION_REPEAT, false);
    Rounds::CountTime(1);
    CHECK(Advice::FindNextStep());

    MoveTo(GuideQuestType::summon_weapon); // whose pages he sees then
    ShopPopup::CreatePopup().Forget();
    Rounds::CountTime(100);
    PopupManager::Instance()->HidePopup<ShopPopup>();
    MoveTo(GuideQuestType::stageClear);
    Rounds::CountTime(1);
    CHECK(Advice::FindNextStep());
}

TEST_CASE_FIXTURE(Tutorial, "What he can take where he stands comes before a reward that waits, also in the first lessons")
{
    while (GuideQuestUtils::GetCurrentQuestInfo()->id < 9)
        GuideQuestUtils::AddGuideQuestReceive(GuideQuestUtils::GetCurrentQuestInfo()->id);
    MoveTo(GuideQuestType::stageClear);
    REQUIRE(GuideQuestUtils::GetCurrentQuestInfo()->id <= 15);
    PlayerUtils::CurrServerInfo()->currentHighLevel = 1000;
    ItemUtils::AddItemWithEvent("item_goldBox", 1e4);
    InventoryPopup::CreatePopup().Forget();
    CHECK(Advice::FindNextStep()->popup == "InventoryPopup");
    ItemUtils::AddItemWithEvent("item_goldBox", -1e4);
    CHECK(Advice::FindNextStep()->isWayBack);
    PopupManager::Instance()->HidePopup<InventoryPopup>();

    ShopPopup::CreatePopup("Summon").Forget();
    PopupManager::ShowPopup<SummonResultPopup>(Summons::Of(EquipType::Weapon), SummonResult()).Forget();
    Advance(1);
    ItemUtils::AddItemWithEvent("item_ticket_weapon", 10);
    CHECK(Next().popup == "ShopPopup");
    ItemUtils::AddItemWithEvent("item_ticket_weapon", -10);
    CHECK(Next().isWayBack);
}

TEST_CASE_FIXTURE(Tutorial, "Who is often kept before pages is led there no later")
{
    MoveTo(GuideQuestType::stageClear);
    const auto watch = [](int seconds) {
        for (; seconds > 0; seconds--)
            Rounds::CountTime(1);
    };
    const auto halfMinutesWith = [&](int secondsBefore) { // it leads him for longer than one
        Earn();
        Rounds::CountTime(0);
        SpendAll();
        Rounds::CountTime(0);
        ItemUtils::AddItemWithEvent(ItemUtils::ITEM_ID_GOLD, 10);
        int halfMinutes = 0;
        for (; halfMinutes < 60 && !Advice::FindNextStep(); halfMinutes++) {
            CharacterTrainingPopup::CreatePopup(CharacterTrainingType::Altar).Forget();
            watch(secondsBefore);
            PopupManager::Instance()->HidePopup<CharacterTrainingPopup>();
            watch(30 - secondsBefore);
        }
        return halfMinutes;
    };
    CHECK(halfMinutesWith(10) == halfMinutesWith(0));
}

TEST_CASE_FIXTURE(Tutorial, "A round leads to the best first, and goes on to the next")
{
    MoveTo(GuideQuestType::stageClear);
    const auto page = [] { return Next().popup; };
    Earn();
    Rounds::CountTime(10);
    ItemUtils::AddItemWithEvent("weapon_1", 1);
    LoseToBoss();
    CHECK(page() == "CharacterTrainingPopup");
    SpendAll();
    CHECK(page() == "EquipmentPopup");
}

TEST_CASE_FIXTURE(Tutorial, "Who comes back takes small gifts first; after a defeat they wait for what makes him much stronger")
{
    MoveTo(GuideQuestType::stageClear);
    SpendAll();
    RedDotUtils::ChangeValue(RedDotUtils::MAIL_ANI, true);
    const double more = Ways::FindBest().gain + 0.01;
    EarnFor(more);
    CHECK(Ways::FindBest({}, Ways::Order::OfDay, more).step.popup == "CharacterTrainingPopup"); // for less he doesn't make a boss wait
    CHECK(Next().popup == "PostPopup");
    LoseToBoss();
    EarnFor(1.4);
    CHECK(Next().popup == "CharacterTrainingPopup");
}

TEST_CASE_FIXTURE(Tutorial, "Who comes back tries the boss, who may be weak by now; if he falls, he is helped up first")
{
    MoveTo(GuideQuestType::stageClear);
    SpendAll();
    GlobalValueUtils::SetStageBreak(false);
    Defeats::RememberLast();
    Earn();
    RedDotUtils::ChangeValue(RedDotUtils::MISSION_ANY, true); // its reward can wait
    CHECK(Next().quest == GuideQuestType::clickOvercome);
    RedDotUtils::ChangeValue(RedDotUtils::MISSION_ANY, false);
    Advance(1); // he has fought
    LoseToBoss();
    CHECK(Next().popup == "CharacterTrainingPopup");
}

TEST_CASE_FIXTURE(Tutorial, "A gift counts for what it brings itself, however much waits beside it on its page")
{
    Unlock("CharacterTraining_PurifyBlood");
    SpendAll();
    EarnFor(4);
    ContentsTowerInfoManager::Instance()->FindOrAdd(ContentsTowerType::Normal).clear_floor = AlchemyRewardPopup::neededFloors;
    ItemUtils::AddItemWithEvent(AlchemyRewardPopup::SWEEP_TICKET_KEY, 1);
    ItemUtils::AddItemWithEvent("item_petTicketEpic", 1);
    CHECK(Next().popup == "InventoryPopup");
}

TEST_CASE_FIXTURE(Tutorial, "Goods in chests count for what is in them")
{
    MoveTo(GuideQuestType::stageClear);
    CHECK(Ways::GainOfHaving({ { "item_goldBox", 100 } }) >= Gains::much);
}

TEST_CASE_FIXTURE(Tutorial, "On the page of gear merging comes before mastery, which costs something")
{
    GuideQuestUtils::AddGuideQuestReceive(ContentsLockUtils::GetCondition("Equipment_Mastery"));
    MoveTo(GuideQuestType::stageClear);
    ItemUtils::AddItemWithEvent("weapon_1", 20);
    ItemUtils::AddItemWithEvent("item_masteryBook", 1000);
    Rounds::RememberDefeat();
    EquipmentPopup::CreatePopup("Weapon").Forget();
    CHECK(PointedAt() == "allMergeButton");
    Tap("allMergeButton");
    PopupManager::Instance()->HidePopup<GainItemPopup>();
    Tap("autoEquipButton");
    CHECK(PointedAt() == "masteryButton");
}

TEST_CASE_FIXTURE(Tutorial, "Swords, for which no quest asks, are merged first; then the chosen one gets what it needs before the pointer leads to another")
{
    Unlock(EquipUtils::Kind(EquipType::Sword).lockId);
    MoveTo(GuideQuestType::stageClear);
    SpendAll();
    const auto swords = EquipUtils::FindEquipmentInfos(EquipType::Sword);
    const MetaEquipmentInfo& worn = **std::ranges::find_if(swords, [](const MetaEquipmentInfo* row) { return row->optionCount > 0; });
    for (const Name sword : { worn.dataId, swords[0]->dataId })
        ItemUtils::AddItemWithEvent(sword, 1);
    EquipUtils::SetEquipInfo(worn);
    for (int level = 0; level < 40; level++)
        EquipUtils::AddEquipmentLevel(worn);
    ItemUtils::AddItemWithEvent(swords[0]->dataId, swords[0]->requirePromotionAmount);
    ItemUtils::AddItemWithEvent("item_masteryBook", 100);
    ItemUtils::AddItemWithEvent("item_enhanceStone", EquipUtils::GetEquipmentLevelUpPrice(worn) * 0.9); // enough for the plain one
    EquipmentPopup::CreatePopup("Sword").Forget();
    CHECK(PointedAt() == "allMergeButton");
    Tap("allMergeButton");
    PopupManager::Instance()->HidePopup<GainItemPopup>();
    CHECK(PointedAt() == "btnContentsOption");
}

TEST_CASE_FIXTURE(Tutorial, "A worn piece is led to new options, until he can pay none that are likely to be finer")
{
    MoveTo(GuideQuestType::stageClear);
    const auto& pieces = MetaInfoManager::metaEquipmentInfos;
    const MetaEquipmentInfo& weapon =
        **std::ranges::find_if(pieces, [](const MetaEquipmentInfo* row) { return row->type == EquipType::Weapon && row->optionCount > 0; });
    ItemUtils::AddItemWithEvent(weapon.dataId, 1);
    EquipUtils::SetEquipInfo(weapon);
    ItemUtils::AddItemWithEvent("item_masteryBook", 100);
    LoseToBoss();
    EquipmentPopup::CreatePopup("Weapon").Forget();
    Follow({ "btnContentsOption", "_changeButton" });
    for (ContentsOptionInfo* slot : ContentsOptionUtils::GetSlots(OptionOwner(weapon))) {
        slot->optionId = ContentsOptionUtils::GetOptions(OptionOwner(weapon))[0]->id;
        slot->optionRarity = static_cast<int>(RarityType::Elite);
    }
    ItemUtils::AddItemWithEvent("item_masteryBook", -95);
    Follow({ "close" });
}

TEST_CASE_FIXTURE(Tutorial, "A weapon that can grow no further is awakened before its copies melt with the others")
{
    MoveTo(GuideQuestType::stageClear);
    ItemUtils::AddItemWithEvent("weapon_2", 6);
    ItemUtils::AddItemWithEvent("weapon_3", 1);
    const MetaEquipmentInfo& worn = *EquipUtils::FindEquipmentInfo(EquipType::Weapon, 2);
    while (!EquipUtils::IsMaxLevelEquip(worn))
        EquipUtils::AddEquipmentLevel(worn);
    EquipUtils::SetEquipInfo(worn);
    EquipmentPopup::CreatePopup("Weapon").Forget();
    CHECK(PointedAt() == "awakeButton");
    EquipUtils::AddEquipmentAwakeLevel(worn);
    CHECK(PointedAt() != "awakeButton");
}

TEST_CASE_FIXTURE(Tutorial, "Who has asked what helps most is led to it on its page, also while a reward waits")
{
    MoveTo(GuideQuestType::stageClear);
    PlayerUtils::CurrServerInfo()->currentHighLevel = 1000;
    REQUIRE(GuideQuestUtils::CanReceiveGuideQuestReward(GuideQuestUtils::GetCurrentQuestInfo()));
    SpendAll();
    Earn();
    const auto best = Advice::Ask();
    REQUIRE(best->tab == KeyOf(CharacterTrainingType::Training));
    CharacterTrainingPopup::CreatePopup(CharacterTrainingType::Tempering).Forget();
    CHECK(Next().tab == best->tab);
}

TEST_CASE_FIXTURE(Tutorial, "Who has come to what helped most finishes it, also when more of something else comes in")
{
    Unlock("CharacterTraining_Offering");
    SpendAll();
    ItemUtils::AddItemWithEvent(ItemUtils::ITEM_ID_GOLD, 2);
    const auto best = Advice::Ask();
    REQUIRE(best->tab == KeyOf(CharacterTrainingType::Training));
    CharacterTrainingPopup::CreatePopup(CharacterTrainingType::Training).Forget();
    CHECK(Next().tab == best->tab);
    ItemUtils::AddItemWithEvent(ItemUtils::ITEM_ID_OFFERING_ENHANCE, 3000);
    REQUIRE(FindBest("CharacterTrainingPopup").step.tab != best->tab);
    CHECK(Next().tab == best->tab);
}

TEST_CASE_FIXTURE(Tutorial, "Once he has been where something helped most, its rest no longer comes before what helps more")
{
    MoveTo(GuideQuestType::stageClear);
    SpendAll();
    ItemUtils::AddItemWithEvent("weapon_1", 1);
    EquipUtils::AutoEquip(EquipType::Weapon);
    ItemUtils::AddItemWithEvent("item_enhanceStone", 1e6);
    REQUIRE(Advice::Ask()->popup == "EquipmentPopup");
    ItemUtils::AddItemWithEvent("item_enhanceStone", 1000 - 1e6);
    Earn();
    CHECK(Next().popup == "EquipmentPopup");
    EquipmentPopup::CreatePopup("Weapon").Forget();
    Rounds::CountTime(1);
    PopupManager::Instance()->HidePopup<EquipmentPopup>();
    CHECK(Next().popup == "CharacterTrainingPopup");
}

TEST_CASE_FIXTURE(Tutorial, "On the page of tactics he is led to the build that can rise, and up its level")
{
    GuideQuestUtils::AddGuideQuestReceive(ContentsLockUtils::GetCondition("MainUIButton_Tactics"));
    MoveTo(GuideQuestType::stageClear);
    const MetaTacticsBuildInfo& build = *MetaInfoManager::metaTacticsBuildInfos.Find(2);
    for (const Name skill : build.skill) {
        ItemUtils::AddItemWithEvent(skill, 1e6);
        while (!TacticsBuildUtils::CanBuildLevelUp(build) && SkillUtils.AddAwakenLevel(SkillUtils.FindMetaInfo(skill))) {}
        ItemUtils::AddItemWithEvent(skill, -ItemUtils::GetItemAmount(skill)); // no more awakenings
    }
    SkillUtils.AutoEquip(PlayerUtils::GetCurrentStagePresetId());
    TacticsPopup::CreatePopup("Skill").Forget();
    Follow({ "builds", "BuildBanner", "buildLevelUpButton" });
    CHECK(TacticsBuildUtils::GetBuildLevel(2) == 1);
}

TEST_CASE_FIXTURE(Tutorial, "A ticket for the alchemist's goods leads to them, and on to the furnace")
{
    Unlock("CharacterTraining_PurifyBlood");
    SpendAll();
    ContentsTowerInfoManager::Instance()->FindOrAdd(ContentsTowerType::Normal).clear_floor = AlchemyRewardPopup::neededFloors;
    ItemUtils::AddItemWithEvent(AlchemyRewardPopup::SWEEP_TICKET_KEY, 2);
    LoseToBoss();
    CharacterTrainingPopup::CreatePopup(CharacterTrainingType::Alchemy).Forget();
    Follow({ "rewardButton", "most", "sweepButton" }); // both tickets at once
    PopupManager::Instance()->HidePopup<GainItemPopup>();
    Follow({ "CloseButton", "levelUpButton100" });
    CHECK(AlchemyUtils::GetTotalLevel() > 0);
}

TEST_CASE_FIXTURE(Tutorial, "Towers of elements and abysses are led to once the road has grown easy there, one after the other, and not where he has just lost")
{
    constexpr struct {
        const char *tab, *first, *second;
        int easyFrom; // of the road's stages
    } cases[] = {
        { "Challenge", "dungeon_element1", "dungeon_element2", 200 },
        { "Season", "dungeon_abyss1", "dungeon_abyss2", 130 },
    };
    Unlock("Contents_Challenge_Dungeon_Conquest"); // the last of them, by a quest for a later stage
    for (const auto& [tab, first, second, easyFrom] : cases) {
        CAPTURE(tab);
        const auto next = [category = *EnumFromName<ContentsCategory>(tab)] { return NextDungeon::FindOther(category); };
        PlayerUtils::CurrServerInfo()->currentHighLevel = easyFrom - 1;
        CHECK_FALSE(next());
        PlayerUtils::CurrServerInfo()->currentHighLevel = easyFrom;
        CHECK(next() == ContentsUtils::FindMetaInfo(first));
        LoseToBoss();
        ContentsPopup::CreatePopup(tab).Forget();
        Follow({ "Button" });
        Advance(1);
        CHECK(DeveloperCommand::Run("pointer").ends_with(" challengeBtn"));
        Rounds::RememberDefeat(ContentsUtils::FindMetaInfo(first));
        CHECK(next() == ContentsUtils::FindMetaInfo(second));
        ItemUtils::AddItemWithEvent(ItemUtils::ITEM_ID_GOLD, 0); // the window looks again
        Follow({ "FootTab" });
        Advance(1);
        CHECK(DeveloperCommand::Run("pointer").ends_with(" challengeBtn"));
        while (const MetaContentsInfo* tower = next())
            Rounds::RememberDefeat(tower);
        ItemUtils::AddItemWithEvent(ItemUtils::ITEM_ID_GOLD, 0); // the window looks again
        Follow({ "close" });
        PopupManager::Instance()->HidePopup<ContentsPopup>();
    }
}

TEST_CASE_FIXTURE(Tutorial, "A free place in the conquest leads onto its map, to a fort and into the fight there, as long as it is shown")
{
    DeveloperCommand::Run("clock 2026-01-08 12:00:00");
    Unlock("Contents_Challenge_Dungeon_Conquest");
    SpendAll();
    CHECK_FALSE(ConquestUtils::FindFreeFort());
    EventContentUtils::SetEventContent(Json::Array{ Json::Object{ { "event_key", "CONQUEST_CONTENTS" }, { "event_type", 0 }, { "value_1", 1 },
        { "start_time", "2026-01-01T00:00:00" }, { "end_time", "2026-12-31T00:00:00" } } });
    LoseToBoss();
    ContentsPopup::CreatePopup("Season").Forget();
    Follow({ "mapButton", "NodeMark" });
    Advance(1);
    CHECK(DeveloperCommand::Run("pointer").ends_with(" ConquestNodeDetailPopup challengeBtn"));
}

TEST_CASE_FIXTURE(Tutorial, "Tabs stay where he has seen them: to one that is out of sight the strip's arrow leads")
{
    Unlock("CharacterTraining_Offering");
    MoveTo(GuideQuestType::stageClear);
    SpendAll();
    ItemUtils::AddItemWithEvent(ItemUtils::ITEM_ID_OFFERING_ENHANCE, 3000);
    CharacterTrainingPopup::CreatePopup(CharacterTrainingType::Promotion).Forget();
    CHECK(PointedAt() == "Tab");
    Tap("moreLeft");
    PopupManager::Instance()->FindPopup<CharacterTrainingPopup>()->Object().GetInChildren<UITabGroupBase>()->SetTab(KeyOf(CharacterTrainingType::Training));
    Advance(3);
    CHECK(PointedAt() == "moreRight");
    Tap("moreRight");
    CHECK(PointedAt() == "Tab");
}

TEST_CASE_FIXTURE(Tutorial, "What helps on another tab is led to there, not to a button of the present one that could also make him stronger")
{
    GuideQuestUtils::AddGuideQuestReceive(ContentsLockUtils::GetCondition("CharacterTraining_Offering"));
    MoveTo(GuideQuestType::stageClear);
    CharacterUtils::BuyStatLevel(
        CharacterUtils::FindToTemper(), ItemUtils::GetItemAmount(ItemUtils::ITEM_ID_LEVEL) - 2); // too few are left to be worth a visit
    ItemUtils::AddItemWithEvent(ItemUtils::ITEM_ID_OFFERING_ENHANCE, 100);
    CharacterTrainingPopup::CreatePopup(CharacterTrainingType::Tempering).Forget();
    CHECK(PointedAt() == "Tab");
}

TEST_CASE_FIXTURE(Tutorial, "Where a page opens the pointer is at once on the part that helps, not on the way back")
{
    using enum OfferingType;
    GuideQuestUtils::AddGuideQuestReceive(ContentsLockUtils::GetCondition("CharacterTraining_Offering"));
    MoveTo(GuideQuestType::stageClear);
    const auto own = [](Name item, double amount) { ItemUtils::AddItemWithEvent(item, amount - ItemUtils::GetItemAmount(item)); };
    const auto price = [](OfferingType track) { return OfferingUtils::GetRequireLevelUpPriceItemInfo(track).second; };
    own(ItemUtils::ITEM_ID_OFFERING_ENHANCE, 1e6);
    for (const OfferingType track : { AtkRate, HpRate })
        while (price(track) <= price(HealRate))
            REQUIRE(OfferingUtils::LevelUp(track));
    own(ItemUtils::ITEM_ID_OFFERING_ENHANCE, price(HealRate)); // only the last of three tracks can rise
    own(ItemUtils::ITEM_ID_GOLD, 0);
    SpendAll();
    MainUIButtonPopup::CreatePopup().Forget();
    Advance(1);
    CharacterTrainingPopup::CreatePopup(CharacterTrainingType::Offering).Forget();
    CHECK(PointedAt() == "ChoiceTab");
}

TEST_CASE_FIXTURE(Tutorial, "In tempering he is led to what makes him strongest: to attack, to criticals once they bring more; late, to stats that begin anew")
{
    MoveTo(GuideQuestType::stageClear);
    const auto raise = [this](const char* stat, double levels) {
        CharacterUtils::AddStatLevel(CharacterUtils::FindMetaCharacterStatInfo(stat), levels);
        Advance(0.1);
    };
    CHECK(CharacterUtils::FindToTemper()->dataId == "level_atkRate");
    raise("level_atkRate", 4000);
    CHECK(CharacterUtils::FindToTemper()->dataId == "level_criRate");
    raise("level_criRate", 1000);
    CHECK(CharacterUtils::FindToTemper()->dataId == "level_criDmgRate");
    CharacterUtils::ResetExpStat();
    PlayerUtils::AddExp(PlayerUtils::GetExpSumValue(10)); // which brings points
    CharacterTrainingPopup::CreatePopup(CharacterTrainingType::Tempering).Forget();
    PopupManager::Instance()->FindPopup<CharacterTrainingPopup>()->Object().GetInChildren<GrowthSteps>()->ClickMultiplyTab("10");
    CHECK(PointedAt() == "button"); // as many as he can pay
    raise("level_atkRate", 14500);
    CHECK(CharacterUtils::FindToTemper()->dataId == "level_dmgRate");
}

TEST_CASE_FIXTURE(Tutorial, "In training the others follow attack at two thirds of its price, and so open defence and damage")
{
    while (PromotionUtils::FindMetaPromotionInfo(PromotionUtils::GetMaxPromotionId() + 1)) // which ask for some at once
        PromotionUtils::AddPromotion(PromotionUtils::GetMaxPromotionId() + 1);
    const auto next = [] { return CharacterUtils::FindToRaise(CharacterUtils::Training)->dataId; };
    CHECK(next() == "gold_atk");
    CharacterUtils::AddStatLevel(CharacterUtils::FindMetaCharacterStatInfo("gold_atk"), 2000);
    for (const char* stat : { "gold_hp", "gold_healOnHit", "gold_defense", "gold_dmgRate" }) {
        CHECK(next() == stat);
        CharacterUtils::AddStatLevel(CharacterUtils::FindMetaCharacterStatInfo(stat), 2000);
    }
}

TEST_CASE_FIXTURE(Tutorial, "Whoever holds down what the pointer shows doesn't put all his gold into a cheap stat, and all his stones into a dear piece")
{
    MoveTo(GuideQuestType::stageClear);
    const auto* life = CharacterUtils::FindMetaCharacterStatInfo("gold_hp");
    CharacterUtils::AddStatLevel(CharacterUtils::FindMetaCharacterStatInfo("gold_atk"), 200);
    CHECK(CharacterUtils::FindToRaise(CharacterUtils::Training) == life);
    while (CharacterUtils::FindToRaise(CharacterUtils::Training, life) == life)
        CharacterUtils::AddStatLevel(life, 1);
    CHECK(CharacterUtils::GetStatLevel(life) > 50);
    CHECK(CharacterUtils::GetStatLevel(life) < 200); // attack stays ahead

    for (const char* gear : { "armor_1", "armor_9" })
        ItemUtils::AddItemWithEvent(gear, 1);
    MoveTo(GuideQuestType::levelUp_armor);
    const auto piece = [] { return EquipUtils::FindToRaise(EquipType::Armor)->dataId; };
    ItemUtils::AddItemWithEvent("item_enhanceStone", 10);
    CHECK(piece() == "armor_1");
    ItemUtils::AddItemWithEvent("item_enhanceStone", EquipUtils::GetEquipmentLevelUpPrice(*EquipUtils::FindEquipmentInfo("armor_9")) + 100);
    CHECK(piece() == "armor_9"); // the other one gets what that leaves
    ItemUtils::AddItemWithEvent("item_enhanceStone", 1e6);
    CHECK(piece() == "armor_9");
}

TEST_CASE_FIXTURE(Tutorial, "What chests hold counts by what he could do with it")
{
    MoveTo(GuideQuestType::stageClear);
    const auto gainOf = [](double chests) {
        const ItemUtils::Supposed held({ { "item_goldBox", chests } });
        return FindBest("InventoryPopup").gain;
    };
    const double few = gainOf(10), many = gainOf(1000);
    CHECK(few > 1);
    CHECK(many - 1 > 3 * (few - 1));
}

TEST_CASE_FIXTURE(Tutorial, "He is led to another number of steps only where a hold with the present one wouldn't spend all he has")
{
    CharacterTrainingPopup::CreatePopup(CharacterTrainingType::Training).Forget();
    auto& steps = *PopupManager::Instance()->FindPopup<CharacterTrainingPopup>()->Object().GetInChildren<GrowthSteps>();
    constexpr struct {
        const char* chosen;
        int payable;
        bool isBest;
    } cases[] = {
        { "1", 15, true },
        { "1", 40, false },
        { "10", 5, false },
        { "10", 15, true },
        { "10", 150, true },
        { "10", 450, false },
    };
    for (const auto& [chosen, payable, isBest] : cases) {
        CAPTURE(chosen);
        CAPTURE(payable);
        steps.ClickMultiplyTab(chosen);
        CHECK(steps.IsBestChoice(makesStronger, [payable](int many) { return many <= payable; }) == isBest);
    }
}

TEST_CASE_FIXTURE(Tutorial, "A lost fight leads to what helps most, also where the window has no button otherwise")
{
    for (const MetaContentsInfo* dungeon : MetaInfoManager::metaContentsInfos) {
        if (const Name ticket = ContentsRuns::FindTicket(*dungeon))
            ItemUtils::AddItemWithEvent(ticket, 1);
        if (dungeon->category == ContentsCategory::Common)
            Rounds::RememberDefeat(dungeon); // which leaves those of another tab
    }
    Unlock("Contents_Challenge_Dungeon_Conquest");
    ContentsFailPopup::CreatePopup(nullptr, 0).Forget();
    const GameObject& window = PopupManager::Instance()->FindPopup<ContentsFailPopup>()->Object();
    CHECK_FALSE(window.FindChild("moveToHideoutBtn")->IsActive());
    REQUIRE(window.FindChild("moveToDungeonBtn")->IsActive());
    window.FindChild("moveToDungeonBtn")->Get<UIButton>()->onClick();
    Advance(1);
    REQUIRE(PopupManager::Instance()->IsOnPopup<ContentsPopup>());
    // Not on the first tab.
    CHECK(PopupManager::Instance()->FindPopup<ContentsPopup>()->Object().GetInChildren<UITabGroupBase>()->FindTab("Challenge")->IsSelect());
}

TEST_CASE_FIXTURE(Tutorial, "A quest that is served at the fight helps nobody who has lost one, and waits for what does")
{
    SpendAll();
    MoveTo(GuideQuestType::useChat);
    REQUIRE(Next().quest == GuideQuestType::useChat);
    ContentsFailPopup::CreatePopup(nullptr, 0).Forget();
    CHECK_FALSE(PopupManager::Instance()->FindPopup<ContentsFailPopup>()->Object().FindChild("moveToBestBtn")->IsActive());
    PopupManager::Instance()->HidePopup<ContentsFailPopup>();
    Earn();
    LoseToBoss();
    CHECK(Next().popup == "CharacterTrainingPopup");
}

TEST_CASE_FIXTURE(Tutorial, "What helps most has the names of the buttons that lead there")
{
    CHECK(GuideQuestUtils::TellBest({ .popup = "ShopPopup", .tab = "Summon", .title = "ui_summon" })
            .ends_with("\n" + Text("ui_shop") + " › " + Text("ui_summon")));
    CHECK(GuideQuestUtils::TellBest({ .popup = "ContentsPopup", .title = "ui_dungeon" }).ends_with("\n" + Text("ui_dungeon"))); // once
    CHECK(GuideQuestUtils::TellBest({ .popup = "AjitoPopup", .title = "ui_hideout" }).ends_with("\n" + Text("ui_hideout")));
}

TEST_CASE_FIXTURE(Tutorial, "It is said why the pointer leads elsewhere than the quest")
{
    const auto tell = [](std::string_view popup) { return std::string(Ways::FindReason(FindBest(popup).step)); };
    LoseWithTicket();
    CHECK(tell("ContentsPopup") == "advice_loot");
    ItemUtils::AddItemWithEvent("item_ticket_weapon", 20);
    CHECK(tell("ShopPopup") == "advice_strength");
    MoveTo(GuideQuestType::summon_weapon);
    CHECK(tell("ShopPopup").empty());
}

TEST_CASE_FIXTURE(Tutorial, "One dialog at a time halts the game; the next one follows, and none comes back once it was read")
{
    TutorialDialogPopup::CreatePopup("Start").Forget();
    TutorialDialogPopup::CreatePopup("VisitRanking").Forget();
    TutorialDialogPopup::CreatePopup("VisitRanking").Forget();
    for (const char* dialog : { "Start", "VisitRanking" }) {
        CAPTURE(dialog);
        Advance(1);
        CHECK(GameTime::Scale() == 0);
        CHECK_FALSE(TutorialDialogUtils::GetIsClear(dialog));
        for (std::size_t line = 0; line < MetaInfoManager::metaTutorialDialogInfosDic.Find(dialog).Count(); line++)
            Tap(line % 2 ? "shades" : "nextBtn"); // a touch beside it goes on, too
        CHECK(TutorialDialogUtils::GetIsClear(dialog));
    }
    Advance(1);
    CHECK(GameTime::Scale() == 1);
    CHECK_FALSE(PopupManager::Instance()->IsOnPopup<TutorialDialogPopup>());
    TutorialDialogPopup::CreatePopup("Start").Forget();
    CHECK_FALSE(PopupManager::Instance()->IsOnPopup<TutorialDialogPopup>());
}

TEST_CASE_FIXTURE(Tutorial, "Who hears of a new dungeon finds it on the page at once, with the pointer; later the page is as ever")
{
    const std::pair<const char*, const char*> cases[] = { { "OpenSpring", "dungeon_8" }, { "OpenStormTower", "dungeon_tower2" } };
    for (const auto& [dialog, dungeon] : cases) {
        CAPTURE(dungeon);
        const MetaContentsInfo& row = *ContentsUtils::FindMetaInfo(dungeon);
        Unlock(ContentsUtils::GetLockId(row).Text().data());
        for (const Name key : { row.enterItemId, Name("item_dungeon_EnterTicket1") })
            ItemUtils::AddItemWithEvent(key, 1);
        MainUIButtonPopup::CreatePopup().Forget();
        TutorialDialogPopup::CreatePopup(dialog).Forget();
        Advance(2);
        Tap("nextBtn");
        for (const bool isNew : { true, false }) {
            CAPTURE(isNew);
            ContentsPopup::CreatePopup("Common").Forget(); // as from the menu, while the pointer means that tab
            Advance(1);
            const auto* pointer = PopupManager::Instance()->FindPopup<ContentsPopup>()->Object().GetInChildren<TutorialEffect>();
            const auto* card = pointer ? pointer->Place()->GetInParents<ContentsCard>() : nullptr;
            CHECK((card && card->Object().FindChild("_name")->Get<Label>()->Text() == Text(row.localId)) == isNew);
            PopupManager::Instance()->HidePopup<ContentsPopup>();
        }
    }
}

TEST_CASE_FIXTURE(Tutorial, "A tap on what a dialog lights up ends the talk and does it at once")
{
    DeveloperCommand::Run("quest 1");
    MainUIButtonPopup::CreatePopup().Forget();
    TutorialDialogPopup::CreatePopup("OpenTraining").Forget();
    Advance(2);
    Tap("training");
    Advance(1);
    CHECK_FALSE(PopupManager::Instance()->IsOnPopup<TutorialDialogPopup>());
    CHECK(PopupManager::Instance()->IsOnPopup<CharacterTrainingPopup>());

    ItemUtils::AddItemWithEvent(ItemUtils::ITEM_ID_GOLD, 1e6);
    TutorialDialogPopup::CreatePopup("Training").Forget(); // "just hold the button down"
    Advance(2);
    Tap("nextBtn");
    Input::Press({ robot.Read("button").area.Middle().x, robot.Read("lit").area.Middle().y }); // the first one's
    Advance(3);
    Input::Lift();
    CHECK_FALSE(PopupManager::Instance()->IsOnPopup<TutorialDialogPopup>());
    CHECK(CharacterUtils::GetStatLevel(CharacterUtils::FindMetaCharacterStatInfo(CharacterUtils::CharcterStatKey_GoldAtkUpKey))
          >= 5); // as many as the quest asks for

    PopupManager::Instance()->HidePopup<CharacterTrainingPopup>();
    ShopPopup::CreatePopup("Summon", "weapon").Forget(); // its cards can't be touched at first
    TutorialDialogPopup::CreatePopup("VisitSummonEquip").Forget();
    Advance(2);
    CHECK(GameTime::Scale() == 0);
    CHECK_FALSE(PopupManager::Instance()->FindPopup<ShopPopup>()->Object().FindChild("_touchLockGbj")->IsActive());
}

TEST_CASE_FIXTURE(Tutorial, "Where new pieces are worn is told after a summon of such, not of equipment, whatever he owns already")
{
    TutorialDialogManager::Init();
    Unlock("MainUIButton_Tactics");
    ItemUtils::AddItemWithEvent("activeSkill_6", 1);
    for (const AnySummon& summon : { Summons::Of(EquipType::Weapon), Summons::Tactics().front() }) {
        CHECK_FALSE(PopupManager::Instance()->IsOnPopup<TutorialDialogPopup>());
        PopupManager::ShowPopup<SummonResultPopup>(summon, SummonResult()).Forget();
        PopupManager::Instance()->HidePopup<SummonResultPopup>();
    }
    CHECK(PopupManager::Instance()->IsOnPopup<TutorialDialogPopup>());
}

TEST_CASE_FIXTURE(Tutorial, "A page is explained at the first visit, but not to who has used it before")
{
    TutorialDialogManager::Init();
    PerkInfoManager::Instance()->FindOrAdd(1, 1);
    EventUtils::TriggerEventListener(EventName::SelectedPerkTab);
    CHECK_FALSE(PopupManager::Instance()->IsOnPopup<TutorialDialogPopup>());
    EventUtils::TriggerEventListener(EventName::SelectedNeidanTab);
    CHECK(PopupManager::Instance()->IsOnPopup<TutorialDialogPopup>());
}

TEST_CASE_FIXTURE(Tutorial, "Who claims reward after reward misses nothing that they open")
{
    struct Followed {
        std::vector<int> quests;
    };
    const auto before = QuestRewardSteps::At(QuestRewardStep::Attendance);
    QuestRewardSteps::Fill(
        QuestRewardStep::Attendance, +[](int quest) -> Task<bool> {
            State<Followed>().quests.push_back(quest);
            co_return true;
        });
    const auto claim = [&] {
        const MetaGuideQuestInfo* quest = GuideQuestUtils::GetCurrentQuestInfo();
        GuideQuestUtils::AddGuideQuestProgress(quest->questType, quest->clearAmount);
        GuideQuestUtils::ReceiveReward();
        Advance(0.2);
    };
    TutorialDialogManager::Init();
    MainUIPopup::CreatePopup().Forget();
    MainUIButtonPopup::CreatePopup().Forget();
    Advance(0.2);
    claim();
    CHECK(PopupManager::Instance()->IsOnPopup<TutorialDialogPopup>()); // of its menu, before another touch could mean something else
    CHECK(GuideQuestUtils::GetCurrentQuestInfo()->id == 2);
    Advance(1);
    Tap("nextBtn");
    CharacterUtils::AddStatLevel(CharacterUtils::FindMetaCharacterStatInfo(CharacterUtils::CharcterStatKey_GoldAtkUpKey), 5);
    claim();
    CHECK(GuideQuestUtils::GetCurrentQuestInfo()->id == 3);

    GainItemPopup::CreatePopup({ { "item_dia", 1 } }).Forget(); // a mission's takes its place
    CHECK_FALSE(PopupManager::Instance()->IsPageOpen());
    Advance(3);
    CHECK(State<Followed>().quests == std::vector{ 1, 2 });
    QuestRewardSteps::Fill(QuestRewardStep::Attendance, before);
}

TEST_CASE_FIXTURE(Tutorial, "Who has heard where his chests lie is led to them before the next quest, and only while there are any")
{
    MoveTo(GuideQuestType::drainUp_practice);
    Earn();
    ItemUtils::AddItemWithEvent("item_goldBox", 1);
    CHECK(Next().popup == "CharacterTrainingPopup");
    TutorialDialogPopup::CreatePopup("OpenBag").Forget();
    Advance(2);
    Tap("nextBtn");
    RedDotUtils::ChangeValue(RedDotUtils::MISSION_ANY, true);
    CHECK(Next().popup == "InventoryPopup");
    RedDotUtils::ChangeValue(RedDotUtils::MISSION_ANY, false);
    ItemUtils::AddItemWithEvent("item_goldBox", -1);
    CHECK(Next().popup == "CharacterTrainingPopup");
}

TEST_CASE_FIXTURE(Tutorial, "The bell keeper speaks of a menu only where it is on the screen")
{
    const MetaTutorialDialogInfo *ofQuest = MetaInfoManager::metaTutorialDialogInfosDic.Find("Start")[2],
                                 *ofTraining = MetaInfoManager::metaTutorialDialogInfosDic.Find("OpenTraining")[0];
    CHECK_FALSE(TutorialDialogPopup::CanShow(*ofTraining));
    MainUIPopup::CreatePopup().Forget();
    MainUIButtonPopup::CreatePopup().Forget();
    Advance(0.2);
    CHECK(TutorialDialogPopup::CanShow(*ofQuest));
    CHECK(TutorialDialogPopup::CanShow(*ofTraining));
    GuideQuestUtils::AddGuideQuestReceive(1);
    QuestLogPopup::CreatePopup().Forget();
    CHECK_FALSE(TutorialDialogManager::StartGuideQuestTutorialDialog()); // its pointer would lead out again
    PopupManager::Instance()->HidePopup<QuestLogPopup>();
    CharacterTrainingPopup::CreatePopup(CharacterTrainingType::Training).Forget();
    CHECK_FALSE(TutorialDialogUtils::GetIsClear("OpenTraining"));
    CHECK_FALSE(TutorialDialogManager::StartGuideQuestTutorialDialog());
    CHECK(TutorialDialogUtils::GetIsClear("OpenTraining")); // he has found it by himself
}

/*
 * Checks the way from JSON text to the rows of the game's tables and the lookups built over them.
 * Some tests read and write one row through TableJson; others load whole tables through
 * MetaInfoManager and then look into its shared lists and dictionaries. Those are global, so a
 * test loads what it needs before it looks. The last test leaves the tables aside and works out
 * level-scaled values from their column text.
 */
#include "data/ConstantTables.h"
#include "data/ContentsTables.h"
#include "data/EquipmentTables.h"
#include "data/EventTables.h"
#include "data/HeroTables.h"
#include "data/ItemTables.h"
#include "data/MasteryTables.h"
#include "data/MetaInfoManager.h"
#include "data/MissionTables.h"
#include "data/ShopTables.h"
#include "data/SkillTables.h"
#include "data/StageTables.h"
#include "data/TableJson.h"
#include "data/TextTables.h"
#include "engine/Json.h"
#include "framework/InputBlockers.h"
#include "framework/SaveUtils.h"
#include "tests/TestGame.h"

using namespace MetaInfoManager;

namespace {
struct Run : Context {
    // Without echo the lines are still kept: a test below counts them through Log::Lines().
    Run() { Log::SetEcho(false); }
};

// What loading one table with these rows says, empty when it works.
std::string Load(const MetaTableBase& table, const std::string& rows)
{
    try {
        // The rows go between brackets, so callers put commas between them, and an empty text
        // loads an empty list rather than a missing table.
        MetaInfoManager::Load({ &table }, { { table.name, "[" + rows + "]" } });
    } catch (const std::exception& error) {
        return error.what();
    }
    return {};
}
}

TEST_CASE("A cell becomes what its column expects, and nothing where it can't")
{
    // cell is raw JSON and value is the plain text after reading and writing back. The column's
    // type decides: "1e3" is 0 for maxStackCount but 1000 for value, and "1,x,2" empties
    // dropItemMinAmounts while spawnIndexes keeps 1,2. Names in enemyType must match in case,
    // those in missionType needn't.
    struct {
        const MetaTableBase& table;
        const char *column, *cell, *value;
    } cases[] = {
        { META_DEBUFF_INFO, "maxStackCount", "3.0", "3" },
        { META_DEBUFF_INFO, "maxStackCount", "2.5", "0" },
        { META_DEBUFF_INFO, "maxStackCount", "\" +7 \"", "7" },
        { META_DEBUFF_INFO, "maxStackCount", "\"1e3\"", "0" },
        { META_DEBUFF_INFO, "maxStackCount", "99999999999", "0" },
        { META_DEBUFF_INFO, "dataId", "5", "5" },
        { META_DEBUFF_INFO, "dataId", "null", "" },
        { META_GLOBAL_INFO, "value", "\"1e3\"", "1000" },
        { META_GLOBAL_INFO, "value", "\"1,5\"", "1.5" },
        { META_GLOBAL_INFO, "value", "\"nan\"", "0" },
        { META_ENEMY_INFO, "isRoam", "true", "1" },
        { META_ENEMY_INFO, "isRoam", "\"TRUE\"", "1" },
        { META_ENEMY_INFO, "isRoam", "\"yes\"", "0" },
        { META_ENEMY_INFO, "isRoam", "[1]", "0" },
        { META_ENEMY_INFO, "enemyType", "\"Boss\"", "Boss" },
        { META_ENEMY_INFO, "enemyType", "1", "Boss" },
        { META_ENEMY_INFO, "enemyType", "\"boss\"", "Normal" },
        { META_ENEMY_INFO, "dropItemIds", "\"a, b,,c\"", "a,b,c" },
        { META_ENEMY_INFO, "dropItemMinAmounts", "\"1,x,2\"", "" },
        { META_STAGE_THEME_INFO, "spawnIndexes", "\"1,x,2\"", "1,2" },
        { META_CONTENTS_INFO, "enemyIds", "\"fox,null\"", "" },
        { META_CONTENTS_INFO, "spawnLocation", "\"1.5 -2\"", "1.5,-2" },
        { META_CONTENTS_INFO, "spawnLocation", "\"1,2,3\"", "0,0" },
        { META_CONTENTS_INFO, "weaknessTypes", "\"Fire,4\"", "Fire,Water" },
        { META_COSTUME_INFO, "costumeType", "\"armor\"", "NONE" },
        { META_EVENT_COLLECTION_MISSION_INFO, "missionType", "\"REACHstage\"", "ReachStage" },
        { META_GAME_CONSTANT_INFO, "abyssStartStageOffset", "\"x\"", "0" },
        { META_GAME_CONSTANT_INFO, "spiritProbValues", "\"50, 30,20\"", "50,30,20" },
        { META_PRODUCT_INFO, "startDate", "\"2024-02-29 03:04:05.678\"", "2024-02-29 03:04:05" },
        { META_PRODUCT_INFO, "startDate", "\"2023-02-29\"", "" },
        { META_PRODUCT_INFO, "startDate", "1700000000000", "2023-11-14 22:13:20" },
        { META_PLAYER_INFO, "expReinforceData", "\"1 2 0 0 PER\"", "1,2,0,0,PER" },
        { META_PLAYER_INFO, "expReinforceData", "\"1,2,3\"", "0,0,0,0,FIX" },
    };
    for (const auto& [table, column, cell, value] : cases) {
        CAPTURE(column);
        CAPTURE(cell);
        const auto read = TableJson::Read(table, std::string("[{\"") + column + "\":" + cell + "}]");
        // at(0) throws if there is no row, so a cell that can't be read must still leave its row
        // standing.
        CHECK(Json::Parse(TableJson::Write(table, read.rows.rows.at(0)))[column].Plain() == value);
    }
}

TEST_CASE("Every row class reads the columns that it writes")
{
    Run run;
    for (const MetaTableBase* table : MetaTableBase::All()) {
        CAPTURE(table->name);
        // A row with a number in every column that takes one.
        std::string cells;
        // The first column opens the object and later ones add a comma; the closing brace comes
        // with the read below. A colour needs four parts, so a plain 1 wouldn't do. A row type
        // without columns would end as "[}]", which is no JSON.
        for (const MetaColumn& column : table->RowType().columns)
            cells += (cells.empty() ? "{\"" : ",\"") + column.name + "\":\"" + (column.type->name == "colour" ? "1,2,3,4" : "1") + "\"";
        // Problems of this first read aren't checked. It only serves to get a text that the table
        // itself has written.
        const auto first = TableJson::Read(*table, "[" + cells + "}]");
        const std::string shown = TableJson::Write(*table, first.rows.rows.at(0));
        const auto second = TableJson::Read(*table, "[" + shown + "]");
        CHECK(second.problems.empty());
        // The two written texts are compared, not the cells put in, because a value may be written
        // in another form: a 1 in enemyType comes out as Boss.
        CHECK(TableJson::Write(*table, second.rows.rows.at(0)) == shown);
    }
}

TEST_CASE("Columns that belong together come as lists, and rows work out the rest")
{
    Run run;
    // The numbered columns fill one flat list of 40. Tier 3, place 0 lands at index 12 = 3 * 4 +
    // 0, which makes four places to a tier.
    CHECK(Load(META_ARTIFACT_STAT_INFO, R"({"tier3_0_power":7})") == "");
    CHECK(metaArtifactStatInfos[0]->tierPowers.size() == 40);
    CHECK(metaArtifactStatInfos[0]->tierPowers[12] == 7);

    // A mainElement of None is replaced by the first of elementTypes. Param03 becomes
    // levelParams[2], since the columns count from 1. The row gives no id and is therefore found
    // under 0.
    CHECK(Load(META_PASSIVE_SKILL_INFO, R"({"condition":"All","elementTypes":"Fire,Water","mainElement":"None","Param03":"5,0,0,0,FIX"})") == "");
    CHECK(metaPassiveSkillInfos1.Find(0)->mainElement == ElementType::Fire);
    CHECK(metaPassiveSkillInfos1.Find(0)->levelParams[2].GetValue(1) == 5);

    CHECK(
        Load(META_CONTENTS_INFO, R"({"contentsType":0,"category":0,"rewardItemIds":"a,b,c","rewardItemAmounts":"1,2","rewardItemLevelAddAmounts":"3"})") == "");
    const ItemAmounts& rewards = metaContentsInfos[0]->rewardItemInfos;
    // Three ids but two amounts make two rewards: c has no amount and is left out. A missing level
    // addition counts as 0 and doesn't shorten the list.
    CHECK(rewards.size() == 2);
    CHECK(rewards[0].levelAddAmount == 3);
    CHECK(rewards[1].levelAddAmount == 0);

    // In this raw string the JSON holds an escaped backslash and an n, two characters that loading
    // turns into one line break.
    CHECK(Load(META_LOCALIZING_INFO, R"({"localId":"a","en":"one\\ntwo"})") == "");
    CHECK(metaLocalizingInfos.Find("a")->en == "one\ntwo");

    // Mastery has a rarity of its own beside the number that all rows have.
    CHECK(Load(META_EQUIPMENT_MASTERY_INFO, R"({"type":0,"rarityType":"Rare"})") == "");
    CHECK(MetaEquipmentMasteryUtils::Infos[0]->rarityType == RarityType::Rare);
    // The base must be named here, as the row's own rarityType hides the one it inherits.
    CHECK(MetaEquipmentMasteryUtils::Infos[0]->MetaImageInfo::rarityType == 0);
}

TEST_CASE("Titles are worn in brackets and colours, icons and frames are not")
{
    Run run;
    CHECK(
        Load(META_PROFILE_INFO, R"({"id":1,"localId":"Wanderer","profileType":"Title","conditionId":0,"profileColor":"255,128,0,255","profileColor2":"0,0,0,0"},
        {"id":2,"localId":"Crane","profileType":"Frame","conditionId":0,"profileColor":"255,128,0,255","profileColor2":"0,0,0,0"})")
        == "");
    // 255, 128 and 0 become FF, 80 and 00; the fourth part, the alpha, doesn't go into the tag.
    CHECK(metaProfileInfos[0]->GetProfileLocalText_1() == "<color=#FF8000>[Wanderer]</color>");
    CHECK(metaProfileInfos[1]->GetProfileLocalText_1() == "Crane");
}

TEST_CASE("Rows are found by their keys, in order, alone or in groups")
{
    Run run;
    // Two rows may share an id in this table: the list keeps both and the dictionary answers with
    // the first. Other tables refuse the same key twice, as the test of failing loads shows.
    CHECK(Load(META_ENEMY_THEME_INFO, R"({"id":7,"dataId":"fox","attackRangeType":1},{"id":7,"dataId":"toad","attackRangeType":1})") == "");
    CHECK(metaEnemyThemeInfos.Count() == 2);
    CHECK(metaEnemyThemeDictionary.Find(7)->dataId == "fox");
    CHECK(metaEnemyThemeDictionary.Find(8) == nullptr);

    CHECK(Load(META_CONTENTS_TOWER_INFO, R"({"towerType":0,"floor":2,"spawnPattern":0},
        {"towerType":8,"floor":2,"spawnPattern":0},
        {"towerType":0,"floor":1,"spawnPattern":0})")
          == "");
    CHECK(metaContentsTowerInfos.Find(ContentsTowerType::Normal, 1)->floor == 1);
    CHECK(metaContentsTowerInfos.Find(ContentsTowerType::Element1, 1) == nullptr);
    // Under takes just the first part of the key, so it finds floors 2 and 1 of the normal tower
    // and leaves out the row of type 8.
    CHECK(metaContentsTowerInfos.Under(ContentsTowerType::Normal).Count() == 2);

    CHECK(Load(META_STAGE_ENEMY_INFO, R"({"stat_type":"item","itemId":"gold","stage":1},
        {"stat_type":"box"},
        {"stat_type":"item","itemId":"gold","stage":9},
        {"stat_type":"hp"})")
          == "");
    // Rows with the same type and item form a group in the order they were loaded, so the second
    // gold row is the one for stage 9.
    CHECK(metaStageEnemyInfoDictionary.Find(ENEMY_STAT_TYPE::item, "gold")[1]->stage == 9);
    CHECK(metaStageEnemyInfoDictionary.Find(ENEMY_STAT_TYPE::hp, Name()).Count() == 1);
    // Box rows stay out of the dictionary and have a list of their own.
    CHECK(metaStageEnemyInfoDictionary.Find(ENEMY_STAT_TYPE::box, Name()).IsEmpty());
    CHECK(metaStageEnemyBoxInfos.Count() == 1);

    CHECK(Load(META_TUTORIAL_DIALOG_INFO, R"({"dataId":"a","order":3,"guideQuestClearCondition":4},
        {"dataId":"a","order":1,"guideQuestClearCondition":4},
        {"dataId":"a","order":2})")
          == "");
    std::string orders;
    // Both groups go into one text. By dataId the rows come sorted by order, which gives 123; by
    // quest they stay as loaded, which gives 31.
    for (const MetaTutorialDialogInfo* row : metaTutorialDialogInfosDic.Find("a"))
        orders += std::to_string(row->order);
    for (const MetaTutorialDialogInfo* row : metaTutorialDialogInfosDicForGuideQuestId.Find(4))
        orders += std::to_string(row->order);
    CHECK(orders == "12331");
    // The row without a quest condition isn't filed under 0 but left out of this dictionary.
    CHECK(metaTutorialDialogInfosDicForGuideQuestId.Find(0).IsEmpty());

    CHECK(Load(META_SPIRIT_LEVEL_INFO, R"({"id":3,"spiritType":0},{"id":1,"spiritType":0},{"id":2,"spiritType":"DarkAltar"})") == "");
    // The group for one spirit type is sorted by id, while Infos below keeps the order of loading.
    CHECK(MetaSpiritLevelUtils::GetInfos(SpiritType::Mountain)[0]->id == 1);
    CHECK(MetaSpiritLevelUtils::Infos[0]->id == 3);
}

TEST_CASE("A load that fails names table and row, and changes nothing")
{
    Run run;
    // This row must be in place first: the last check of the test looks for it after the failed
    // loads, one of which is for the same table.
    REQUIRE(Load(META_STAT_KEY_INFO, R"({"statId":"old","profileCategory":0,"combatPointGroup":0,"perType":0,"summaryCalculateRule":0})") == "");
    // Rows count from 1 in the messages. Keys are compared as values, so "Fire" and 3 clash. With
    // two bad colours in a row the first is named. The broken text "{]" is loaded as "[{]]", which
    // puts the wrong bracket at character 3.
    struct {
        const MetaTableBase& table;
        const char *rows, *error;
    } cases[] = {
        { META_STAT_KEY_INFO, R"({"statId":"atk","profileCategory":0,"combatPointGroup":0,"perType":0,"summaryCalculateRule":0},
        {"statId":"atk","profileCategory":0,"combatPointGroup":0,"perType":0,"summaryCalculateRule":0})",
            "[MetaInfoManager] StatKeyInfo, row 2: same key atk" },
        { META_CONTENTS_ABYSS_INFO, R"({"elementType":"Fire","stage":4},
        {"elementType":3,"stage":4})",
            "[MetaInfoManager] ContentsAbyssInfo, row 2: same key Fire, 4" },
        { META_ELEMENT_INFO, R"({"id":1,"elementType":"Fire"},
        {"id":2})",
            "[MetaInfoManager] ElementInfo, row 2, elementType: must be there" },
        { META_ITEM_RARITY_INFO, R"({"rarityGroup":0,"rarityTextColor":"1,2,3","raritySlotColor":"1,2,3,256"})",
            "[MetaInfoManager] ItemRarityInfo, row 1, rarityTextColor: cannot read \"1,2,3\"" },
        { META_ITEM_INFO, "5", "[MetaInfoManager] ItemInfo, row 1: is no object" },
        { META_ITEM_INFO, "{]", "[MetaInfoManager] ItemInfo, not JSON at character 3: syntax error" },
    };
    for (const auto& [table, rows, error] : cases)
        CHECK(Load(table, rows) == error);
    CHECK(metaStatKeyDictionary.Find(StatId("old")));
}

TEST_CASE("A table that is missing or no list is empty and costs one line in the log")
{
    Run run;
    MetaInfoManager::Load({ &META_HELP_INFO, &META_MAP_INFO, &META_BOX_INFO, &META_GAME_CONSTANT_INFO }, { { "MapInfo", "42" }, { "BoxInfo", "[]" } });
    // Four tables cost three lines: "[]" for BoxInfo is a proper list and goes without one, while
    // GameConstantInfo has no data at all. The count holds only if nothing was logged earlier in
    // the run.
    REQUIRE(Log::Lines().size() == 3);
    CHECK(Log::Lines()[0].text == "[MetaInfoManager] No data found for 'HelpInfo'");
    CHECK(Log::Lines()[1].text == "[MetaInfoManager] Invalid JSON data for 'MapInfo'");
    // With no row at all the constant has its default of 5; a cell that can't be read would make
    // it 0, as in the first test.
    CHECK(metaGameConstantInfo->abyssStartStageOffset == 5); // constants are never missing
}

TEST_CASE("A start that fails over a table takes the loading indicator away and can be tried again")
{
    TestGame game;
    Assets::Load<Template>("templates/scene/Game")->Model().Copy(nullptr);
    // Forget leaves nobody to catch what Init throws, so the error is put into a text here. The
    // coroutine holds that text by reference, and it must therefore outlive the task.
    const auto start = [](std::string& error) -> Task<> {
        try {
            co_await Init();
        } catch (const std::exception& failed) {
            error = failed.what();
        }
    };
    GameData() = { { "HelpInfo", R"([{"id":"a"}])" }, { "ItemInfo", "[5]" } };
    std::string error;
    start(error).Forget();
    game.RunFrame();
    CHECK(error == "[MetaInfoManager] ItemInfo, row 1: is no object");
    CHECK(IndicatorUtils::GetIndicatorCount() == 0);
    // HelpInfo was fine, but one broken table keeps the whole load from being taken over.
    CHECK(metaHelpInfos.Count() == 0);

    error.clear();
    // The failed start has left GameData filled, so taking out the broken table is enough and
    // HelpInfo is still there for the second try.
    GameData().erase("ItemInfo");
    // ItemInfo is now missing from GameData, so the row with id 5 found below can come only from
    // this saved text, kept under the table's name.
    SaveUtils::Set("ItemInfo", std::string(R"([{"id":5,"itemUseType":0}])")); // tried out on one device
    start(error).Forget();
    game.RunFrame();
    CHECK(error == "");
    CHECK(IndicatorUtils::GetIndicatorCount() == 0);
    CHECK(metaHelpInfos.Count() == 1);
    CHECK(metaItemInfos[0]->id == 5);
    // A start that works empties GameData, unlike one that fails.
    CHECK(GameData().empty());
}

TEST_CASE("Rows that somebody still shows survive another load; constants survive an empty one")
{
    Run run;
    Load(META_ITEM_INFO, R"({"id":1,"dataId":"gold","itemUseType":0})");
    // A table of constants uses its first row, so 12 counts and 3 doesn't.
    Load(META_GUILD_CONSTANT_INFO, R"({"guildNameMaxLength":12},{"guildNameMaxLength":3})");
    // This plain pointer is held across the next load of its table and must still lead to the old
    // row.
    const MetaItemInfo* gold = metaItemInfos[0];
    Load(META_ITEM_INFO, "");
    Load(META_GUILD_CONSTANT_INFO, "");
    CHECK(gold->dataId == "gold");
    CHECK(metaItemInfos.Count() == 0);
    CHECK(metaGuildConstantInfo->guildNameMaxLength == 12);
}

TEST_CASE("A level-scaled value follows its kind, its cap and its rounding")
{
    // The text is start, step, highest level, decimals and kind. FIX gives 10 + 2 * 3 = 16 and
    // stops at the highest level, so level 150 gives 10 + 2 * 100 = 210; a highest level of 0 sets
    // no limit. PER divides by 100. FIX_Q gives 100 * 3^2 = 900, with the level as base, and
    // FIX_Q2 gives 100 * 1.1^2 = 121, with the level as exponent. An unknown kind such as "per"
    // counts as FIX, and a text with too few parts gives 0.
    struct {
        const char* column;
        double level, value;
        const char* shown;
    } cases[] = {
        { "10,2,100,0,FIX", 3, 16, "16" },
        { "10,2,100,0,FIX", 150, 210, "210" },
        { "10,1,0,2,PER", 5, 0.15, "15%" },
        { "100,2,0,0,FIX_Q", 3, 900, "900" },
        { "100,1.1,0,0,FIX_Q2", 2, 121, "121" },
        { "12.5,0,0,1,PER", 1, 0.125, "12.5%" },
        { "0,0.125,0,2,FIX", 1, 0.13, "0.13" }, // halves go away from zero
        { "1.005,0,0,2,FIX", 1, 1, "1" },       // a little less in binary
        { "-2.5,0,0,0,FIX", 1, -3, "-3" },
        { "1e20,1,0,2,FIX", 0, 1e20, "100,000,000,000,000,000,000" },
        { "5,x,0,0,FIX", 9, 5, "5" },
        { "1,2,0,0,per", 1, 3, "3" },
        { "1,2,0,0,1", 1, 0.03, "3%" },
        { "1,2,0,0,FIX_PERADD", 1, 0, "0" },
        { "1,2,3", 1, 0, "0" },
    };
    for (const auto& [column, level, value, shown] : cases) {
        CAPTURE(column);
        const ReinforceData data{ column };
        CHECK(data.GetValue(level) == value);
        CHECK(data.GetDisplayValue(level) == shown);
    }
    // The added value is the step alone, here 1, without start or level.
    CHECK(ReinforceData("10,1,100,2,PER").GetAddDisplayValue() == "1%");
    CHECK(ReinforceData("10,1,100,2,PER").IsMaxLevel(100));
    CHECK_FALSE(ReinforceData("10,1,100,2,PER").IsMaxLevel(99));
    // A highest level of 0 means there is none, so even level 0 isn't the maximum.
    CHECK_FALSE(ReinforceData().IsMaxLevel(0));
}

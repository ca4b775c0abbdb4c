/*
 * Checks the rules for the hideout's buildings and researches: rewards, level-ups, red dots,
 * alarms and what is picked next. Each case starts from a guest and a clock at a fixed noon, feeds
 * building rows through the game's own data reader, then moves the clock or fills the purse and
 * asks AjitoBuildUtils and AjitoResearchUtils. Rows, items and research levels carry over from
 * step to step within a case, so the order of its lines matters.
 */
#include "battle/PlayerStatUtils.h"
#include "device/LocalPushManager.h"
#include "engine/DeveloperCommand.h"
#include "engine/Format.h"
#include "framework/GameUtils.h"
#include "framework/RedDotUtils.h"
#include "mastery/AjitoBuildUtils.h"
#include "mastery/AjitoResearchUtils.h"
#include "network/NetworkAPI.h"
#include "player/ItemUtils.h"
#include "player/PlayerInfo.h"
#include "quests/GuideQuestUtils.h"
#include "tests/Guest.h"
#include "tests/TestGame.h"
#include <cmath>

using namespace AjitoBuildUtils;

namespace {
struct Hideout : TestGame {
    // The JSON rows below name this same moment as text, so both have to change together.
    const DateTime start = DateTime::Of(2026, 1, 1, 12);
    Hideout()
    {
        BeginAsGuest().currentHighLevel = 200;
        GameUtils::SetServerTime(start);
        GuideQuestUtils::RefreshCurrentQuestInfo();
    }
    // Doubled braces come out as single ones. The text in more lands inside the object after the
    // last field, so it has to begin with a comma.
    static std::string Built(BuildType type, int level, const std::string& more = "")
    {
        return Format(R"({{"buildType":{0},"level":{1},"last_reward_time":"2026-01-01 12:00:00"{2}}})", static_cast<int>(type), level, more);
    }
    // Takes rows joined by commas. The red dots are refreshed right after, so a case can check
    // them without running a frame.
    static void Stand(const std::string& rows)
    {
        AllDataReaders::At(AllDataReader::Hideout)(Json::Parse(Format(R"({{"buildInfos":[{0}]}})", rows)));
        RefreshRedDot();
    }
    static void Stands(BuildType type, int level, const std::string& more = "") { Stand(Built(type, level, more)); }
    void At(int seconds) { GameUtils::SetServerTime(start + TimeSpan::Seconds(seconds)); }
    static constexpr const char* rising = R"(,"is_level_up_start":true,"level_up_start_time":"2026-01-01 12:00:00")";
};
}

TEST_CASE_FIXTURE(Hideout, "There is something to collect once a whole piece has been made")
{
    // The limits are tested from both sides. The smithy has nothing at 59 seconds, though 3 stones
    // a minute would make one in 20; 17 minutes are 1020 seconds, and level 10 waits for 600
    // although 7 minutes are 420.
    struct {
        BuildType type;
        int level, seconds;
        bool can;
    } cases[] = {
        { BuildType::BlackSmith, 1, 59, false }, { BuildType::BlackSmith, 1, 60, true },     // 3 stones a minute
        { BuildType::LightHouse, 1, 600, false }, { BuildType::LightHouse, 1, 1020, true },  // a diamond in 17 minutes
        { BuildType::LightHouse, 10, 599, false }, { BuildType::LightHouse, 10, 600, true }, // in 7, but it asks for ten
        { BuildType::Research, 1, 86400, false },                                            // it makes nothing
    };
    for (const auto& [type, level, seconds, can] : cases) {
        CAPTURE(EnumName(type));
        CAPTURE(seconds);
        Stands(type, level);
        At(seconds);
        CHECK(CanReceiveReward(GetAjitoBuildServerInfo(type)) == can);
    }
}

TEST_CASE_FIXTURE(Hideout, "A level-up is a tenth cheaper to finish after each tenth of its time, then waits and lights the menu")
{
    Stands(BuildType::BlackSmith, 4, rising); // 60 * 2.2^4 seconds
    const Building& smithy = *GetAjitoBuildServerInfo(BuildType::BlackSmith);
    const Row& row = *CurrentRow(BuildType::BlackSmith);
    // 60 * 2.2^4 is about 1405 seconds, so a tenth is cut to 140. One tenth of the price is still
    // asked in the last second, and there is no price once the time is over.
    const int tenth = row.levelUpSeconds / 10;
    CHECK(ComputeFastPrice(smithy, start)->amount == row.fastLevelUpPriceAmount);
    CHECK(ComputeFastPrice(smithy, start + TimeSpan::Seconds(tenth))->amount == std::floor(row.fastLevelUpPriceAmount * 0.9));
    CHECK(ComputeFastPrice(smithy, start + TimeSpan::Seconds(row.levelUpSeconds - 1))->amount == std::floor(row.fastLevelUpPriceAmount * 0.1));
    CHECK_FALSE(ComputeFastPrice(smithy, start + TimeSpan::Seconds(row.levelUpSeconds)));
    CHECK(ComputeBuildingState(&smithy) == std::string("Leveling"));
    CHECK_FALSE(RedDotUtils::GetValue(RedDotUtils::AJITO_ANI));
    At(row.levelUpSeconds + 1);
    RunFrame();
    CHECK(ComputeBuildingState(&smithy) == std::string("LevelUp"));
    CHECK(RedDotUtils::GetValue(RedDotUtils::AJITO_ANI));
    // The top level wins over a level-up that the row says has begun. The building is looked up
    // again, since smithy was taken from the earlier rows.
    Stands(BuildType::BlackSmith, 10, rising);
    CHECK(ComputeBuildingState(GetAjitoBuildServerInfo(BuildType::BlackSmith)) == std::string("MaxLevel"));
}

TEST_CASE_FIXTURE(Hideout, "A full store lights the menu, and other changes leave it lit")
{
    Stands(BuildType::BlackSmith, 0);
    At(12 * 3600 + 1);
    RunFrame();
    CHECK(RedDotUtils::GetValue(RedDotUtils::AJITO_RECEIVE_REWARD_RED_DOT));
    RefreshRedDot();
    CHECK(RedDotUtils::GetValue(RedDotUtils::AJITO_RECEIVE_REWARD_RED_DOT));
    // With the smithy gone from the rows its full store no longer counts, and the dot goes out.
    Stands(BuildType::Research, 0);
    CHECK_FALSE(RedDotUtils::GetValue(RedDotUtils::AJITO_RECEIVE_REWARD_RED_DOT));
}

TEST_CASE_FIXTURE(Hideout, "The device rings for each level and for the last full store, never for what is over")
{
    DeveloperCommand::Run("clock 2026-01-01 12:00:00");
    // The comma runs the scheduling first and returns the command's text, so each call shows
    // alarms made from the present rows.
    const auto alarms = [&] { return LocalPushManager::ScheduleAll(), DeveloperCommand::Run("alarms"); };
    Stands(BuildType::BlackSmith, 4, rising);
    // Midnight is twelve hours after the last reward, when the store is full; 12:23:25 is noon
    // plus the 1405 seconds of the level-up.
    CHECK(alarms().find("2026-01-02 00:00:00") != std::string::npos);
    CHECK(alarms().find("12:23:25") != std::string::npos);
    Stands(BuildType::BlackSmith, 5);
    CHECK(alarms().find("12:23:25") == std::string::npos);
}

TEST_CASE_FIXTURE(Hideout, "Researches wait while their hall rises for minutes, not for hours")
{
    ItemUtils::AddItemWithoutEvent("item_research_point", 1000);
    Stands(BuildType::Research, 1);
    CHECK_FALSE(AjitoResearchUtils::FindToStart());
    CHECK(FindToRaise() == BuildType::Research);
    Stands(BuildType::Research, 8);
    CHECK(AjitoResearchUtils::FindToStart());
    CHECK(FindToRaise() != BuildType::Research);
    Stands(BuildType::Research, 1); // it would take what the next research costs
    // Adds a difference, so the purse ends at exactly the price of the next level. Raising the
    // hall would leave nothing for a research.
    ItemUtils::AddItemWithoutEvent("item_research_point", CurrentRow(BuildType::Research)->levelUpPriceAmounts[0] - 1000);
    CHECK(AjitoResearchUtils::FindToStart());
}

TEST_CASE_FIXTURE(Hideout, "He saves up for the hall once it costs hardly more than a research")
{
    const double price = FindMetaAjitoBuildInfo(BuildType::Research, 2)->levelUpPriceAmounts[0];
    // One point short, so the hall can't be raised in either round. At research level 20 something
    // is still started; at 30 nothing is, and the points are kept.
    ItemUtils::AddItemWithoutEvent("item_research_point", price - 1);
    for (const int level : { 20, 30 }) {
        Stand(Built(BuildType::Research, 2) + "," + Built(BuildType::CommandCenter, 2));
        for (const auto* research : AjitoResearchUtils::GetMetaResearchInfos("once"))
            AjitoResearchStatInfoManager::Instance()->FindOrAdd(research->id).research_level = level;
        CHECK(static_cast<bool>(AjitoResearchUtils::FindToStart()) == (level == 20));
        CHECK_FALSE(FindToRaise());
    }
    ItemUtils::AddItemWithoutEvent("item_research_point", 1);
    CHECK(FindToRaise() == BuildType::Research);
}

TEST_CASE_FIXTURE(Hideout, "He saves up for the research that helps most, and meanwhile begins only what costs next to nothing")
{
    using namespace AjitoResearchUtils;
    Stands(BuildType::Research, 1);
    const MetaAjitoResearchInfo &damage = *FindMetaResearchInfo(1), &health = *FindMetaResearchInfo(2), &gold = *FindMetaResearchInfo(3);
    for (const auto* row : { &damage, &health })
        AjitoResearchStatInfoManager::Instance()->FindOrAdd(row->id).research_level = 8;
    // Half its price can't pay for health, so the cheap gold research may begin meanwhile. At gold
    // level 5 that ends, and null means go on saving.
    ItemUtils::AddItemWithoutEvent("item_research_point", GetPriceAmount(health) / 2);
    CHECK(FindToStart() == &gold);
    AjitoResearchStatInfoManager::Instance()->FindOrAdd(gold.id).research_level = 5;
    CHECK_FALSE(FindToStart());
}

TEST_CASE_FIXTURE(Hideout, "A building isn't worth what the next research costs, unless it soon earns its price")
{
    Stand(Built(BuildType::Research, 8) + "," + Built(BuildType::CommandCenter, 3));
    const double price = CurrentRow(BuildType::CommandCenter)->levelUpPriceAmounts[0],
                 kept = AjitoResearchUtils::GetPriceAmount(*AjitoResearchUtils::FindNext());
    // Were the price 100 and the next research 30, then 129 points could pay for the level without
    // making it worthwhile; 130 would.
    ItemUtils::AddItemWithoutEvent("item_research_point", price + kept - 1);
    CHECK(CanStartLevelUp(BuildType::CommandCenter));
    CHECK_FALSE(IsWorthRaising(BuildType::CommandCenter));
    ItemUtils::AddItemWithoutEvent("item_research_point", 1);
    CHECK(IsWorthRaising(BuildType::CommandCenter));
    Stands(BuildType::CommandCenter, 2);
    // The purse held price + kept, so this leaves exactly the price of the next level. Nothing
    // would remain, yet the raise is worth it.
    ItemUtils::AddItemWithoutEvent("item_research_point", CurrentRow(BuildType::CommandCenter)->levelUpPriceAmounts[0] - price - kept);
    CHECK(IsWorthRaising(BuildType::CommandCenter));
}

TEST_CASE_FIXTURE(Hideout, "A research takes a slot and its time, and its stat rises when the player ends it")
{
    using namespace AjitoResearchUtils;
    const auto &attack = *FindMetaResearchInfo(1), &health = *FindMetaResearchInfo(2), &late = *FindMetaResearchInfo(13);
    ItemUtils::AddItemWithoutEvent("item_research_point", 1000);
    CHECK_FALSE(StartResearch(attack)); // no building
    Stands(BuildType::Research, 1, rising);
    CHECK_FALSE(StartResearch(attack)); // it is being raised
    Stands(BuildType::Research, 1);
    CHECK_FALSE(StartResearch(late));
    CHECK(StartResearch(attack));
    // The first level costs 5. As 995 are left, the refused attempts before it took nothing.
    CHECK(ItemUtils::GetItemAmount("item_research_point") == 995);
    CHECK_FALSE(StartResearch(health)); // one slot only
    CHECK_FALSE(CheckCanStartBuildingLevelUp());
    CHECK_FALSE(CompleteResearch(0));
    CHECK_FALSE(ReduceResearchTime(0, ITEM_ID_RESEARCH_TIME_300)); // none held
    ItemUtils::AddItemWithoutEvent(ITEM_ID_RESEARCH_TIME_300, 2);
    CHECK(ReduceResearchTime(0, ITEM_ID_RESEARCH_TIME_300));
    CHECK_FALSE(ReduceResearchTime(0, ITEM_ID_RESEARCH_TIME_300)); // it is done
    CHECK(RedDotUtils::GetValue(RedDotUtils::AJITO_ANI));
    CHECK(CompleteResearch(0));
    Advance(0.1);
    CHECK(PlayerStatUtils::GetStat(attack.statId) == doctest::Approx(attack.statReinforceData.GetValue(1)));
    CHECK(CheckCanStartBuildingLevelUp());

    // Slots count from zero, so 1 is the second; a stat of 0.9 doesn't open it, 1 does. Speed 0.5
    // gives 324 / 1.5 = 216 seconds, while a negative speed leaves 324 as it is.
    struct {
        double slots, speed;
        bool isSecondOpen;
        int seconds;
    } cases[] = { { 0.9, 0.5, false, 216 }, { 1, -1.2, true, 324 } }; // 324 for the second level
    for (const auto& [slots, speed, isSecondOpen, seconds] : cases) {
        DeveloperCommand::Run(Format("stat researchSlot {0}", slots));
        DeveloperCommand::Run(Format("stat researchAccelerate {0}", speed));
        Advance(0.1);
        CHECK(IsSlotUnlocked(1) == isSecondOpen);
        CHECK(GetRequiredSeconds(attack) == seconds);
    }
}

TEST_CASE_FIXTURE(Hideout, "Hourglasses go where they see a research nearly to its end, and none is wasted on its last minutes")
{
    using namespace AjitoResearchUtils;
    ItemUtils::AddItemWithoutEvent("item_research_point", 1000);
    Stands(BuildType::Research, 1);
    REQUIRE(StartResearch(*FindMetaResearchInfo(1)));
    struct {
        double left, small, large; // in seconds, and so many hourglasses of five minutes and of an hour
        Name first;
    } cases[] = { { 250, 5, 1, {} }, { 1000, 2, 1, {} }, { 1000, 3, 1, ITEM_ID_RESEARCH_TIME_300 }, { 4000, 1, 1, ITEM_ID_RESEARCH_TIME_3600 } };
    // 250 seconds are fewer than the 300 of a small one. Of 1000, two small ones would leave 400,
    // so none is used; three leave 100. Of 4000, the hour leaves 400, which the small one can cut
    // to 100.
    for (const auto& [left, small, large, first] : cases) {
        CAPTURE(left);
        AjitoResearchInfoManager::Instance()->Find(BuildType::Research, 0)->endTime = GameUtils::GetKstTime() + TimeSpan::Seconds(left);
        ItemUtils::AddItemWithoutEvent(ITEM_ID_RESEARCH_TIME_300, small - ItemUtils::GetItemAmount(ITEM_ID_RESEARCH_TIME_300));
        ItemUtils::AddItemWithoutEvent(ITEM_ID_RESEARCH_TIME_3600, large - ItemUtils::GetItemAmount(ITEM_ID_RESEARCH_TIME_3600));
        // No choice becomes an empty id, which equals the {} in the table.
        CHECK(FindHourglass().value_or(Hourglass{ 0, {} }).itemId == first);
    }
}

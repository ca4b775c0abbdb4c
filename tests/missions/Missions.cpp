#include "data/ContentsTables.h"
#include "data/GuildTables.h"
#include "data/MetaInfoManager.h"
#include "data/ShopTables.h"
#include "engine/DeveloperCommand.h"
#include "engine/Format.h"
#include "engine/Loop.h"
#include "framework/RedDotUtils.h"
#include "guild/GuildMissionUtils.h"
#include "missions/AttendanceCalendar.h"
#include "missions/MissionUtils.h"
#include "missions/NewbieAttendanceUtils.h"
#include "missions/PostManager.h"
#include "player/ContentsLockUtils.h"
#include "player/Deeds.h"
#include "player/ItemUtils.h"
#include "player/PlayerUtils.h"
#include "quests/GuideQuestUtils.h"
#include "shop/ShopUtils.h"
#include "start/LoadingLayer.h"
#include "tests/Guest.h"
#include "tests/network/TestServer.h"
#include <algorithm>

namespace {
struct Missions : TestServer {
    Missions()
    {
        MetaInfoManager::LoadContent();
        PlayerUtils::PlayWithoutAccount();
        DeveloperCommand::Run("clock 2026-01-01 12:00:00");
    }
    static const MetaMissionInfo& Row(const char* missionId)
    {
        for (const MetaMissionInfo* row : MetaInfoManager::metaMissionInfos)
            if (row->missionId == Name(missionId))
                return *row;
        FAIL("no mission " << missionId);
        throw 0;
    }
    static double Held(Name item) { return ItemUtils::GetItemAmount(item); }
};
}

TEST_CASE_FIXTURE(Missions, "A repeating mission pays for all that was done since the last time, a daily one once a day")
{
    const MetaMissionInfo &again = Row("Repeat_kill"), &today = Row("Daily_kill");
    Deeds::Report(Deed::EnemyKilled, "fox", again.requireAmount * 2.5);
    CHECK_FALSE(RedDotUtils::GetValue(RedDotUtils::MISSION_ANY)); // before their menu opens
    for (int quest = 1; !ContentsLockUtils::CanEnterContents("MainUIButton_QuestLog"); quest++)
        GuideQuestUtils::AddGuideQuestReceive(quest);
    Deeds::Report(Deed::EnemyKilled, "fox", again.requireAmount);
    CHECK(RedDotUtils::GetValue(RedDotUtils::MISSION_ANY));
    const double held = Held(again.rewardItemId);
    MissionUtils::ReceiveMissionReward(again);
    CHECK(Held(again.rewardItemId) == held + 3 * again.rewardItemAmount);
    CHECK(MissionUtils::GetCurrentMissionProgress(again) == again.requireAmount / 2);
    MissionUtils::ReceiveMissionReward(again);
    CHECK(Held(again.rewardItemId) == held + 3 * again.rewardItemAmount);

    MissionUtils::ReceiveMissionReward(today);
    CHECK(MissionUtils::IsMissionCompleted(today));
    Deeds::Report(Deed::EnemyKilled, "fox", today.requireAmount);
    CHECK_FALSE(MissionUtils::CanReceiveReward(today));
    const MetaMissionInfo& week = Row("Weekly_kill");
    Deeds::Report(Deed::EnemyKilled, "fox", week.requireAmount);
    MissionUtils::ReceiveMissionReward(week);
    MissionUtils::InitDailyMission();
    CHECK_FALSE(RedDotUtils::GetValue(RedDotUtils::MISSION_DAILY));
    CHECK(MissionUtils::GetCurrentMissionProgress(today) == 0);
    CHECK(MissionUtils::GetCurrentMissionProgress(week) > 0);
    CHECK(MissionUtils::IsMissionCompleted(week)); // a new day pays nothing of the week again
}

TEST_CASE_FIXTURE(Missions, "All claimed at once: the one for all others goes with them, each pays once")
{
    for (const MetaMissionInfo* row : MetaInfoManager::metaMissionInfos)
        if (row->missionCategory == MissionCategory::Daily)
            MissionUtils::AddMissionProgress(row->missionTypeId, row->requireAmount);
    const double before = Held("item_dia");
    MissionUtils::ReceiveAll(MissionUtils::FindMissionInfos(MissionCategory::Daily));
    double promised = 0;
    for (const MetaMissionInfo* row : MissionUtils::FindMissionInfos(MissionCategory::Daily)) {
        CAPTURE(row->missionId.Text());
        CHECK(MissionUtils::IsMissionCompleted(*row));
        promised += row->rewardItemId == "item_dia" ? row->rewardItemAmount : 0;
    }
    CHECK(Held("item_dia") == before + promised);
    CHECK_FALSE(RedDotUtils::GetValue(RedDotUtils::MISSION_DAILY));
}

TEST_CASE_FIXTURE(Missions, "Each dungeon counts as its row says, a further daily one for the guild as well")
{
    const struct {
        const char* dungeon;
        int mission;
        bool isForGuild;
    } cases[] = { { "dungeon_1", 6, true }, { "dungeon_5", 10, true }, { "dungeon_9", 31, true }, { "dungeon_10", -1, true }, { "dungeon_abyss7", 26, false },
        { "dungeon_tower", -1, false } };
    const auto& guildMission = **std::ranges::find(MetaInfoManager::metaGuildMissionInfos, 5, &MetaGuildMissionInfo::id);
    for (const auto& [dungeon, mission, isForGuild] : cases) {
        CAPTURE(dungeon);
        const auto count = [mission] { return MissionUtils::GetRepeatMissionProgressValue(mission); };
        const double before = count(), forGuild = GuildMissionUtils::GetCurrentProgress(guildMission);
        Deeds::Report(Deed::DungeonCleared, dungeon, 2);
        CHECK(count() == before + (mission < 0 ? 0 : 2));
        CHECK(GuildMissionUtils::GetCurrentProgress(guildMission) == forGuild + (isForGuild ? 2 : 0));
    }
}

TEST_CASE_FIXTURE(Missions, "A newcomer's day that was asked for twice pays once, and one that the server refuses not at all")
{
    const auto asked = [this](bool isGranted) {
        answer = [=] {
            return isGranted
                     ? Reply({ { "isSuccess", true },
                           { "returnValue", Json::Array{ Json::Object{ { "attendance_type", 0 }, { "day", 1 }, { "update_time", "2026-01-01 12:00:00" } } } } })
                     : Reply({ { "isSuccess", false } });
        };
        const AttendanceDay first = NewbieAttendanceUtils::Days().front();
        const double held = Held(first.rewards[0].itemId);
        NewbieAttendanceUtils::ReceiveNextDayReward().Forget();
        NewbieAttendanceUtils::ReceiveNextDayReward().Forget();
        Advance(0.2);
        return (Held(first.rewards[0].itemId) - held) / first.rewards[0].amount;
    };
    CHECK(asked(false) == 0);
    CHECK(asked(true) == 1);
    CHECK(asked(true) == 0);
}

TEST_CASE_FIXTURE(Missions, "A gift a day: the next one after any pause, the first again after the last")
{
    const auto days = AttendanceUtils.Days();
    for (std::size_t claim = 0; claim <= days.size(); claim++) {
        CHECK(AttendanceUtils.CanReceiveReward());
        const ItemAmounts rewards = AttendanceUtils.ReceiveNextDayReward();
        REQUIRE(rewards.size() == 1);
        CHECK(rewards[0].amount == days[claim % days.size()].rewards[0].amount);
        CHECK(AttendanceUtils.ReceiveNextDayReward().empty());
        AttendanceUtils.InitAttendance();
    }
    CHECK(AttendanceUtils.GetDay() == 1);
}

TEST_CASE_FIXTURE(Missions, "A touch on the picture of today's gift takes it, too; on another day's it tells what that is")
{
    int taken = 0;
    auto& card = Show<AttendanceSlot>("templates/parts/DayCard");
    for (const ClaimState state : { ClaimState::Claimable, ClaimState::UnderWay }) {
        card.SetInfo({ 1, { { "item_dia", 200 } } }, state, state == ClaimState::Claimable ? Handler<>([&] { taken++; }) : Handler<>());
        RunFrame();
        Tap("ItemSlot");
        CHECK(taken == 1);
    }
}

TEST_CASE_FIXTURE(Missions, "A purchase opens its gifts, and the last of them ends it")
{
    const std::pair<const AttendanceRules&, const MetaProductInfo*> cases[] = {
        { FirstCashAttendanceUtils, *std::ranges::find(MetaInfoManager::metaProductInfos, PriceType::CASH, &MetaProductInfo::priceType) },
        { RefundAttendanceUtils, ShopUtils::FindMetaProductInfo("RefundAttendance") }
    };
    for (const auto& [rules, product] : cases) {
        CHECK(rules.ReceiveNextDayReward().empty());
        ShopUtils::AddBuyCount(product, 1);
        for (const AttendanceDay& day : rules.Days()) {
            CHECK(rules.ReceiveNextDayReward().front().itemId == day.rewards.front().itemId);
            CHECK(rules.IsAllReceiveReward()); // its button stays for the day
            rules.InitAttendance();
        }
        CHECK(rules.ReceiveNextDayReward().empty());
        CHECK_FALSE(rules.IsAllReceiveReward());
    }
}

TEST_CASE_FIXTURE(Missions, "A letter pays once, and takes no more than there is")
{
    const auto letter = [](int id, const char* amounts, const char* itemIds = "item_dia,item_gold") {
        return PostInfo(Json::Object{ { "id", id }, { "itemIds", itemIds }, { "itemAmounts", amounts }, { "expiration_time", "2999-01-01" } }, true);
    };
    const double held = Held("item_dia");
    CHECK(PostManager::ReceivePost(letter(5, "30,1")).size() == 2);
    CHECK(PostManager::ReceivePost(letter(5, "30,1")).empty());
    CHECK(Held("item_dia") == held + 30);
    PostManager::ReceivePost(letter(6, "-1000000,-1000000", "item_dia,item_dia"));
    CHECK(Held("item_dia") == 0);
    PostInfo expired = letter(7, "5,5");
    expired.expiration_time = DateTime::Of(2020, 1, 1);
    CHECK(PostManager::ReceivePost(expired).empty());
}

TEST_CASE_FIXTURE(FakeServer, "The letter that ends the game ends it, also when it takes something away")
{
    BeginAsGuest();
    const Json letter =
        Json::Object{ { "id", 5 }, { "body", "Bye" }, { "itemIds", "ShutDown,item_dia" }, { "itemAmounts", "1,-50" }, { "expiration_time", "2999-01-01" } };
    answer = [&] { return Reply({ { "isSuccess", true }, { "code", 201 }, { "returnValue", Json::Array(1, letter) } }); };
    WelcomeSteps::At(WelcomeStep::Mail)().Forget();
    PostManager::RefreshPostInfos({}).Forget();
    Advance(1);
    Tap("ConfirmPopup/Button");
    Advance(1);
    CHECK(Loop::IsQuitting());
}

TEST_CASE_FIXTURE(Missions, "Every mission asks for something that is counted")
{
    const auto isCounted = [deeds = DeveloperCommand::Run("deeds")](const char* counter, int goal) { // "Missions 12," or "Missions 12 (weapon),"
        const std::string entry = Format(" {0} {1}", counter, goal);
        return std::ranges::any_of(std::string_view(", \n"), [&](char end) { return deeds.find(entry + end) != std::string::npos; });
    };
    const auto isDungeon = [](int type) {
        return std::ranges::any_of(MetaInfoManager::metaContentsInfos, [type](const auto* row) { return row->missionTypeId == type; });
    };
    for (const MetaMissionInfo* row : MetaInfoManager::metaMissionInfos) {
        CAPTURE(row->dataId.Text());
        const bool countsOthers = row->descId == "mission_dailyAll" || row->descId == "mission_weeklyAll";
        CHECK((countsOthers || isDungeon(row->missionTypeId) || isCounted("Missions", row->missionTypeId)));
    }
    for (const MetaGuildMissionInfo* row : MetaInfoManager::metaGuildMissionInfos) {
        CAPTURE(row->dataId.Text());
        CHECK(isCounted("GuildMissions", row->id));
    }
}

#include "data/GlobalValueUtils.h"
#include "data/ShopTables.h"
#include "displays/GainItemPopup.h"
#include "dungeons/ContentsChallenge.h"
#include "dungeons/ContentsUtils.h"
#include "engine/DeveloperCommand.h"
#include "engine/Format.h"
#include "events/EventBoostingUtils.h"
#include "events/EventCashBackUtils.h"
#include "events/EventCollectionMissionUtils.h"
#include "events/EventCollectionPopup.h"
#include "events/EventCollectionUtils.h"
#include "events/EventContentUtils.h"
#include "events/EventNewbieMissionUtils.h"
#include "events/EventNewbieStageUtils.h"
#include "events/EventSeasonUtils.h"
#include "events/EventSummonAlarmPopup.h"
#include "events/EventsPopup.h"
#include "framework/LocalUtils.h"
#include "framework/RedDotUtils.h"
#include "growth/CollectionUtils.h"
#include "hud/MainUIPopup.h"
#include "player/ContentsLockUtils.h"
#include "player/ContentsTimerUtils.h"
#include "player/Deeds.h"
#include "player/ItemUtils.h"
#include "player/PlayerInfo.h"
#include "player/UserUtils.h"
#include "quests/Gains.h"
#include "quests/GuideQuestUtils.h"
#include "shop/ShopUtils.h"
#include "start/LoadingLayer.h"
#include "summons/SummonInfo.h"
#include "summons/SummonTacticsUtils.h"
#include "tactics/SteleInfo.h"
#include "tests/Guest.h"
#include "tests/TestGame.h"
#include "tests/network/TestServer.h"
#include <set>

namespace {
struct Events : TestGame {
    PlayerInfo& player;
    Events() : player(BeginAsGuest())
    {
        DeveloperCommand::Run("clock 2026-03-02 12:00:00");
        EventContentUtils::SetEventContent(Json::Array{ Entry("EVENT_NEWBIE_STAGE", 0, 10080), Entry("EVENT_BOOSTING_INFO", 0, 3),
            Entry("EVENT_COLLECTION_2", 0, 0, 1), Entry("PICKUP_A", 2, 0, 6), Entry("PICKUP_B", 2, 1, 15), Entry("PICKUP_STELE", 12, 4) });
    }
    static Json Entry(const char* key, int type, double value_1, double value_2 = 0)
    {
        return Json::Object{ { "event_key", key }, { "event_type", type }, { "start_time", "2026-03-02 00:00:00" }, { "end_time", "2026-03-29 23:59:59" },
            { "value_1", value_1 }, { "value_2", value_2 } };
    }
    static double Held(Name item) { return ItemUtils::GetItemAmount(item); }
    static void Load(TableStep step) { TableSteps::At(step)(); }
};
}

TEST_CASE("The line between two steps of a ladder fills in one piece, half of it beside each")
{
    static double reached;
    const RewardLadder ladder({ .steps = +[] { return std::vector<LadderStep>{ { 3, 120 }, { 1, 0 }, { 2, 60 } }; }, .reached = +[] { return reached; } });
    const struct {
        double reached;
        double parts[6];
    } cases[] = {
        // before and after each step
        { 75, { 0, 1, 1, 0.5, 0, 0 } },
        { 105, { 0, 1, 1, 1, 0.5, 0 } },
    };
    for (const auto& each : cases) {
        CAPTURE(each.reached);
        reached = each.reached;
        for (std::size_t place = 0; place < 3; place++) {
            const RewardLadder::Progress progress = ladder.GetHolderProgressValue(place);
            CHECK(progress.before == doctest::Approx(each.parts[2 * place]));
            CHECK(progress.after == doctest::Approx(each.parts[2 * place + 1]));
        }
    }
}

TEST_CASE_FIXTURE(Events, "A boost lasts for seconds of play alone, counts on the road only, and is never given twice; a pass that is over pays what it owes")
{
    const Name gold = "gainBonusStageDrop_gold_boosting";
    Load(TableStep::BoostingEvent);
    CHECK(EventBoostingUtils::GetStageDropBoostValue(gold) == 1);
    CHECK(EventBoostingUtils::StartNormalBuff());
    CHECK_FALSE(EventBoostingUtils::StartNormalBuff());
    CHECK(EventBoostingUtils::GetStageDropBoostValue(gold) == 1.5);
    State<GlobalValues>()._curContentsId = 3;
    CHECK(EventBoostingUtils::GetStageDropBoostValue(gold) == 1);
    State<GlobalValues>()._curContentsId = -1;

    const double whole = EventBoostingUtils::GetBoostTime(false);
    Advance(660);
    GameTime::SetScale(0); // a message stands before the game
    Advance(300);
    GameTime::SetScale(1);
    CHECK(whole - EventBoostingUtils::GetRemainBoostTime(false) == doctest::Approx(660).epsilon(0.01));
    const LadderStep first = BoostingPassRewards.GetSteps()[0];
    const double held = Held(first.rewards[0].itemId);
    BoostingPassRewards.ReceiveAll();
    BoostingPassRewards.ReceiveAll();
    BoostingPassPremiumRewards.ReceiveAll();
    CHECK(Held(first.rewards[0].itemId) == held + first.rewards[0].amount);
    ShopUtils::BuyProduct(ShopUtils::FindMetaProductInfo("Event_Boosting"), {});
    CHECK(BoostingPassPremiumRewards.CanReceiveAny());
    CHECK(EventBoostingUtils::GetStageDropBoostValue(gold) == 3.5);
    Advance(whole);
    CHECK(EventBoostingUtils::GetStageDropBoostValue(gold) == 2);
    CHECK(EventBoostingUtils::GetRemainBoostTime(false) == 0);

    const double diamonds = Held("item_dia");
    for (int read = 0; read < 2; read++)
        EventContentUtils::SetEventContent(Json::Array{ Entry("EVENT_BOOSTING_INFO", 0, 4) });
    CHECK(Held("item_dia") == diamonds + 9 * 50 + 10 * 100);
}

TEST_CASE_FIXTURE(Events, "A favoured summon that is over pays what was reached there and not claimed, once")
{
    auto& record = SummonTacticsInfoManager::Instance()->FindOrAdd(TacticsType::Skill, "PICKUP_A");
    record.summon_exp = 600;               // two steps
    for (const int copies : { 0, 2, 2 }) { // the first of three is the piece itself
        CHECK(Held("activeSkill_6") == copies);
        DeveloperCommand::Run("clock 2026-03-30 00:00:00");
        EventContentUtils::SetEventContent(Json::Array{ Entry("PICKUP_A", 2, 0, 6) });
    }
}

TEST_CASE_FIXTURE(Events, "What several events still owe when they are over shows in one window")
{
    SummonTacticsInfoManager::Instance()->FindOrAdd(TacticsType::Skill, "PICKUP_A").summon_exp = 600;
    EventCollectionUtils::AddExp(50);
    DeveloperCommand::Run("clock 2026-03-30 00:00:00");
    EventContentUtils::SetEventContent(Json::Array{ Entry("PICKUP_A", 2, 0, 6) });
    Advance(1);
    const auto* window = PopupManager::Instance()->FindPopup<GainItemPopup>();
    REQUIRE(window);
    std::set<std::string> shown;
    for (const GainItemSlot* slot : window->Object().GetAllInChildren<GainItemSlot>())
        shown.insert(slot->ItemId().Text());
    CHECK(shown.contains("activeSkill_6"));
    CHECK(shown.contains("item_dia"));
}

TEST_CASE_FIXTURE(Events, "A tab of summons has a red dot exactly while something on it has one")
{
    for (const char* content : { "Summon_Event", "Summon_Tactic_Stele" })
        GuideQuestUtils::AddGuideQuestReceive(ContentsLockUtils::GetCondition(content));
    CHECK(RedDotUtils::GetValue(RedDotUtils::SUMMON_EVENT_ANI)); // a stele can be chosen
    const int stele = SummonTacticsUtils::FindSelectablePickupMetaInfos(TacticsType::Stele).front()->pickupItemId;
    SteleSelectInfoManager::Instance()->SetServerInfo(
        Json::Object{ { "event_key", "PICKUP_STELE" }, { "selectedPickupItemId", stele }, { "reset_time", "2026-03-03 00:00:00" } });
    const struct {
        const char* ticket;
        std::string_view dot;
    } cases[] = {
        { "item_ticket_activeSkillPickUp", RedDotUtils::SUMMON_EVENT_ANI },
        { "item_ticket_activeSkill", RedDotUtils::SUMMON_TACTICS_ANI },
    };
    for (const auto& [ticket, dot] : cases) {
        CAPTURE(ticket);
        ItemUtils::AddItemWithEvent(ticket, 9);
        CHECK_FALSE(RedDotUtils::GetValue(dot));
        CHECK_FALSE(RedDotUtils::GetValue(RedDotUtils::SUMMON_ANI));
        ItemUtils::AddItemWithEvent(ticket, 1);
        CHECK(RedDotUtils::GetValue(dot));
        CHECK(RedDotUtils::GetValue(RedDotUtils::SUMMON_ANI));
        ItemUtils::AddItemWithEvent(ticket, -10);
    }
}

TEST_CASE_FIXTURE(Events, "A newcomer's missions open by dates from that of his account, and each claim counts for the last one")
{
    UserAccountInfo account;
    account.create_date = DateTime::Of(2026, 3, 2, 23, 0);
    UserUtils::SetAccountInfo(account);
    player.currentHighLevel = 160;
    CHECK_FALSE(EventNewbieMissionUtils::CanReceiveReward(*EventNewbieMissionUtils::FindMetaInfo(6))); // reached, but of the second day
    player.currentHighLevel = 1;
    const auto& ofSecondDay = *EventNewbieMissionUtils::FindMetaInfo(5); // asks for two days
    EventNewbieMissionUtils::ReceiveReward(ofSecondDay);
    CHECK_FALSE(EventNewbieMissionUtils::IsReceivedReward(ofSecondDay));
    DeveloperCommand::Run("clock 2026-03-03 00:00:01");
    EventNewbieMissionUtils::RefreshRedDots();
    const Name dot = RedDotUtils::DayTag(RedDotUtils::EVENT_NEWBIE_MISSION_DAY, 2);
    CHECK(RedDotUtils::GetValue(dot));
    EventNewbieMissionUtils::ReceiveReward(ofSecondDay);
    EventNewbieMissionUtils::ReceiveReward(ofSecondDay);
    CHECK_FALSE(RedDotUtils::GetValue(dot));
    CHECK(EventNewbieMissionUtils::GetNewbieMissionProgress(EventNewbieMissionType::NewbieMissionFinal) == 1);
}

TEST_CASE_FIXTURE(Events, "After the last claim of a day the newcomer's missions go on to the next day that has one")
{
    DeveloperCommand::Run("quest 79");
    UserAccountInfo account;
    account.create_date = DateTime::Of(2026, 2, 20, 23, 0);
    UserUtils::SetAccountInfo(account);
    player.currentHighLevel = 400;
    const auto findDay = [](int from) {
        while (from < 20 && !RedDotUtils::GetValue(RedDotUtils::DayTag(RedDotUtils::EVENT_NEWBIE_MISSION_DAY, from)))
            from++;
        return from;
    };
    EventsPopup::CreatePopup(EnumName(EventPage::NewbieMission)).Forget();
    Advance(1);
    const int first = findDay(1), next = findDay(first + 1);
    REQUIRE(next < 20);
    const auto shown = [](int day) { return Format(Text("event_pass_mission_day"), day); };
    CHECK(Read("dayText") == shown(first));
    for (int claims = 0; claims < 9 && findDay(1) == first; claims++) {
        Tap("button");
        Advance(2);
    }
    CHECK(Read("dayText") == shown(next));
}

TEST_CASE_FIXTURE(Events, "Stages pay within the player's own time, each step from its day on, all that are reached at once")
{
    player.currentHighLevel = 230; // the fourth step
    EventNewbieStageRewards.ReceiveAll();
    CHECK_FALSE(EventNewbieStageRewards.CanReceiveAny()); // his time hasn't begun
    DeveloperCommand::Run("quest 41");
    Load(TableStep::NewbieStageEvent);
    DeveloperCommand::Run("clock 2026-03-03 12:00:00");
    const double held = Held("item_dia");
    EventNewbieStageRewards.ReceiveAll();
    CHECK(Held("item_dia") == held + 600);
    DeveloperCommand::Run("clock 2026-03-09 12:00:00");
    CHECK(EventNewbieStageRewards.CanReceiveAny());
    DeveloperCommand::Run("clock 2026-03-09 12:00:02");
    CHECK_FALSE(EventNewbieStageRewards.CanReceiveAny());
}

TEST_CASE_FIXTURE(Events, "Bought jade counts by its mileage, however it is spent")
{
    const MetaProductInfo* jade = ShopUtils::FindMetaProductInfo("Asset_Cash_5");
    ShopUtils::BuyProduct(jade, { .isRealMoney = true });
    CHECK(EventCashBackUtils::GetCurrentConditionAmount() == 500);
    ShopUtils::BuyProduct(ShopUtils::FindMetaProductInfo("Asset_Item_gold"), {});
    CHECK(EventCashBackUtils::GetCurrentConditionAmount() == 500);
    CHECK(EventCashBackRewards.GetState(EventCashBackRewards.GetSteps()[0]) == ClaimState::Claimable);
}

TEST_CASE_FIXTURE(Events, "Notices of favoured pieces wait for their quest and a reward, come once a day, and stay away when they are told to")
{
    const auto isOn = [] { return PopupManager::Instance()->IsOnPopup<EventSummonAlarmPopup>(); };
    const auto takeReward = [this] {
        GainItemPopup::CreatePopup({ { "item_dia", 1 } }).Forget();
        Advance(1);
        PopupManager::Instance()->HidePopup<GainItemPopup>();
        Advance(0.5);
    };
    EventSummonAlarmManager::ShowAlarm().Forget();
    takeReward();
    CHECK_FALSE(isOn());
    DeveloperCommand::Run("quest 79");
    takeReward();
    REQUIRE(isOn());
    const std::string first = Read("nameText");
    Tap("dontShowToggle");
    EventSummonAlarmManager::ShowAlarm().Forget();
    Advance(0.5);
    CHECK_FALSE(isOn()); // something for sale has come up today
    DeveloperCommand::Run("clock 2026-03-03 12:00:00");
    EventSummonAlarmManager::ShowAlarm().Forget();
    Advance(0.5);
    REQUIRE(isOn());
    CHECK(Read("nameText") != first);
}

TEST_CASE_FIXTURE(Events, "Points open the festival's chest; each level that is passed pays once, also those that its dungeon brought")
{
    const Name points = "item_eventCollectionExp_000";
    using enum EventCollectionUtils::Opening;
    CHECK(EventCollectionUtils::GetCurrCollectionId() == 2);
    CHECK(EventCollectionUtils::OpenBox() == LacksPoints);
    ItemUtils::AddItemWithEvent(points, 2);
    EventCollectionUtils::AddExp(8);
    CHECK(EventCollectionUtils::OpenBox() == Opened);
    CHECK(EventCollectionUtils::OpenBox() == LevelPassed); // ten pass the first level
    CHECK(Held(points) == 0);
    const double held = Held("item_dia");
    EventCollectionUtils::GrantPendingLevelRewards();
    EventCollectionUtils::GrantPendingLevelRewards();
    CHECK(Held("item_dia") == held + 100);
    EventCollectionUtils::AddExp(1e9); // to the last one
    EventCollectionUtils::GrantPendingLevelRewards();
    CHECK(EventCollectionUtils::GetCurrLevel() == EventCollectionUtils::GetLevels().back()->event_level);
    CHECK(CollectionUtils::IsAllPiecesCollected(2));
}

TEST_CASE_FIXTURE(Events, "A festival that comes back begins at nothing, after the last run has paid what it owed; pieces that he has aren't promised again")
{
    DeveloperCommand::Run("quest 79");
    const auto pieces = [] {
        return std::ranges::count_if(EventCollectionUtils::GetLevels(), [](const auto* row) {
            return std::ranges::any_of(EventCollectionUtils::GetRewards(*row), [](const ItemAmount& reward) { return reward.itemId == "item_collection_2"; });
        });
    };
    CHECK(pieces() == 6);
    EventCollectionUtils::AddExp(50); // its dungeon has brought them, and nobody came back to the chest
    Deeds::Report(Deed::MinutePlayed, {}, 60);
    EventCollectionMissionUtils::ReceiveAllReward();
    const int level = EventCollectionUtils::GetCurrLevel();
    const double held = Held("item_dia");

    DeveloperCommand::Run("clock 2026-04-27 00:00:00"); // the game was left open
    ContentsTimerUtils::SetContentsInitTime();
    Json entry = Entry("EVENT_COLLECTION_2", 0, 0, 1);
    entry.Set("start_time", "2026-04-27 00:00:00");
    entry.Set("end_time", "2026-05-24 23:59:59");
    EventContentUtils::SetEventContent(Json::Array{ entry });
    CHECK(Held("item_dia") == held + 100 * (level - 1));
    CHECK(EventCollectionUtils::GetExp() == 0);
    CHECK(EventCollectionUtils::GetCurrLevel() == 1);
    for (const auto* row : EventCollectionMissionUtils::GetCurrCollectionMetaInfos(1)) {
        CAPTURE(row->id);
        CHECK(EventCollectionMissionUtils::GetRemainMissionCount(*row) == row->maxClearAmount);
        if (row->count_type == EventCollectionMissionCountType::Instance)
            CHECK(EventCollectionMissionUtils::GetMissionProgress(*row) == (row->missionType == EventCollectionMissionType::ConnectGame));
    }
    EventContentUtils::SetEventContent(Json::Array{ entry }); // read again: the same run
    CHECK(Held("item_dia") == held + 100 * (level - 1));

    CollectionUtils::AcquirePieces(2, 4);
    CHECK(pieces() == 2);
    CollectionUtils::AcquirePieces(2, 6);
    CHECK(pieces() == 0);
}

TEST_CASE_FIXTURE(Events, "A season's thing falls so often a day")
{
    Json entry = Entry("EVENT_SEASON_STAGEDROP", 0, 101, 1000);
    entry.Set("value_3", 2);
    EventContentUtils::SetEventContent(Json::Array{ entry });
    for (int day = 0; day < 2; day++) {
        for (const Name fallen : { "item_enhanceStone", "item_enhanceStone", "" })
            CHECK(EventSeasonUtils::DrawStageDrop() == fallen);
        DailyResets::At(DailyReset::EventSeason)();
    }
}

TEST_CASE_FIXTURE(TestServer,
    "Who is ranked in the festival is still told his place when the server can't be reached; nobody is told that he has none before it has answered")
{
    const auto refresh = [this](HttpAnswer (*told)()) {
        answer = told;
        EventCollectionUtils::RefreshRankInfos().Forget();
        Advance(10);
    };
    DeveloperCommand::Run("clock 2026-03-02 12:00:00");
    EventContentUtils::SetEventContent(Json::Array{ Events::Entry("EVENT_COLLECTION_2", 0, 0, 1) });
    refresh([] { return Status(500); });
    CHECK_FALSE(EventCollectionUtils::IsMyRankKnown());
    refresh([] { return Reply({ { "isSuccess", true }, { "returnValue", Json::Array{ Json::Object{ { "rank", 39 }, { "score", 1850 } } } } }); });
    DeveloperCommand::Run("clock 2026-03-02 13:00:00");
    refresh([] { return Status(500); });
    REQUIRE(EventCollectionUtils::GetMyRank());
    CHECK(EventCollectionUtils::GetMyRank()->rank == 39);
}

TEST_CASE_FIXTURE(Events, "The last stage of the festival's dungeon can be swept once it is won; what is won there after the festival's end stays in the bag")
{
    const MetaContentsInfo& dungeon = *EventCollectionUtils::GetCurrEventCollectionDungeonMetaInfo();
    const auto swept = [&] { return ContentsChallenge::FindSweep(dungeon).value().rewards[0].amount; };
    ContentsUtils::SetContentsStage(dungeon.id, dungeon.maxStage);
    CHECK(swept() == ContentsUtils::GetRewardItemInfos(dungeon, dungeon.maxStage - 1)[0].amount);
    ContentsUtils::SetContentsClearStage(dungeon.id, dungeon.maxStage);
    CHECK(swept() == ContentsUtils::GetRewardItemInfos(dungeon, dungeon.maxStage)[0].amount);
    DeveloperCommand::Run("clock 2026-04-27 00:00:00");
    const ItemAmount points = ContentsUtils::ProcessEventCollectionDungeonClear(dungeon, 1, 1)[0];
    CHECK(Held(points.itemId) == points.amount);
}

TEST_CASE_FIXTURE(Events, "What the player does counts for all weeks of the festival that have begun, and pays as often as it is done")
{
    using namespace EventCollectionMissionUtils;
    DeveloperCommand::Run("quest 79");
    const auto mission = [](int week, EventCollectionMissionType type) -> const Row& {
        for (const Row* row : GetCurrCollectionMetaInfos(week))
            if (row->missionType == type)
                return *row;
        FAIL("no such mission");
        throw 0;
    };
    using enum EventCollectionMissionType;
    const struct {
        Deed deed;
        const char* what;
        EventCollectionMissionType type;
    } cases[] = {
        { Deed::DayBegun, "", ConnectGame },
        { Deed::MinutePlayed, "", ConnectTime },
        { Deed::EnemyKilled, "fox", MonsterHunt },
        { Deed::Summoned, "bell", SummonEquipment },
        { Deed::Summoned, "stele", SummonTactics },
        { Deed::DungeonEntered, "dungeon_3", DungeonEnter },
        { Deed::DiamondsSpent, "", Usedia },
    };
    ContentsTimerUtils::SetContentsInitTime(); // at a start the calendar is there before the day begins
    CHECK(GetMissionProgress(mission(1, ConnectGame)) == 1);
    DeveloperCommand::Run("clock 2026-03-08 23:59:59");
    CHECK(ComputeCurrentWeek() == 1);
    DeveloperCommand::Run("clock 2026-03-09 00:00:00");
    CHECK(ComputeCurrentWeek() == 2);
    for (const auto& [deed, what, type] : cases) {
        CAPTURE(EnumName(type));
        Deeds::Report(deed, what);
        CHECK(GetMissionProgress(mission(1, type)) == 1);
        CHECK(GetMissionProgress(mission(2, type)) == 1);
        CHECK(GetMissionProgress(mission(3, type)) == 0);
    }
    Deeds::Report(Deed::DayBegun); // no new day
    CHECK(GetMissionProgress(mission(1, ConnectGame)) == 1);

    const Row& minutes = mission(1, ConnectTime);
    Deeds::Report(Deed::MinutePlayed, {}, 2.5 * minutes.requireAmount);
    CHECK(GetReceivableMissionCount(minutes) == 2);
    ReceiveReward(minutes);
    CHECK(GetReceivableMissionCount(minutes) == 1);
    const double held = Held(minutes.rewardItemId);
    ReceiveAllReward();
    CHECK(Held(minutes.rewardItemId) > held);
    CHECK(GetReceivableMissionCount(minutes) == 0);
    CHECK_FALSE(RedDotUtils::GetValue(RedDotUtils::EVENT_COLLECTION_WEEK_ANY));
}

TEST_CASE_FIXTURE(Events, "What the hero reaches behind a page of an event can be claimed on it at once")
{
    DeveloperCommand::Run("quest 79");
    Load(TableStep::NewbieStageEvent);
    EventsPopup::CreatePopup(EnumName(EventPage::EventNewbieStage)).Forget();
    Advance(1);
    double held = Held("item_dia");
    DeveloperCommand::Run("stage 100");
    Advance(3);
    Tap("claimable");
    CHECK(Held("item_dia") == held + 300);

    PopupManager::Instance()->HidePopup<EventsPopup>();
    EventCollectionPopup::CreatePopup("event_collection_mission").Forget();
    Advance(1);
    const Name points = "item_eventCollectionExp_000";
    held = Held(points);
    Deeds::Report(Deed::MinutePlayed, {}, 60);
    RunFrame();
    Tap("claimable");
    CHECK(Held(points) > held);
}

TEST_CASE_FIXTURE(Events, "What was reached of the boost's pass can still be claimed once its event is over")
{
    DeveloperCommand::Run("quest 79");
    Load(TableStep::BoostingEvent);
    Advance(660);
    DeveloperCommand::Run("clock 2026-03-30 12:00:00");
    const auto isOpen = [] { return EventsUtils::CanOpenEventTab(EventsUtils::GetMetaEventTabInfo(EventPage::EventBoosting)); };
    REQUIRE(isOpen());
    CHECK(EventBanners::At(EventBanner::EventBoosting)().isOpen);
    const Name reward = BoostingPassRewards.GetSteps()[0].rewards[0].itemId;
    const double held = Held(reward);
    EventsPopup::CreatePopup(EnumName(EventPage::EventBoosting)).Forget();
    Advance(1);
    BoostingPassRewards.ReceiveAll();
    CHECK(Held(reward) > held);
    CHECK_FALSE(isOpen());
}

TEST_CASE_FIXTURE(Events, "The banner that the pointer leads to is the one of the boost that he may start, and doesn't turn away")
{
    DeveloperCommand::Run("quest 79");
    Load(TableStep::BoostingEvent);
    Load(TableStep::NewbieStageEvent);
    GlobalValueUtils::SetStageBreak(true); // no boss waits for him
    Gains::RefuseGuardian();               // who would come first
    MainUIPopup::CreatePopup().Forget();
    Advance(1);
    for (int turn = 0; turn < 3; turn++) {
        Advance(5);
        CHECK(Read("banner/nameText") == Text("event_boosting_title"));
        CHECK(DeveloperCommand::Run("pointer").ends_with(" MainUIPopup banner"));
    }
}

TEST_CASE_FIXTURE(Events, "What the calendar no longer names is gone from the screen with its next answer")
{
    DeveloperCommand::Run("quest 79");
    Load(TableStep::NewbieStageEvent);
    PopupManager& popups = *PopupManager::Instance();
    EventCollectionPopup::CreatePopup().Forget();
    EventsPopup::CreatePopup(EnumName(EventPage::EventBoosting)).Forget();
    Advance(1);
    CHECK(popups.IsOnPopup<EventCollectionPopup>());
    CHECK(EventBanners::At(EventBanner::EventBoosting)().isOpen);
    EventContentUtils::SetEventContent(Json::EmptyArray());
    Advance(1);
    CHECK_FALSE(popups.IsOnPopup<EventCollectionPopup>());
    CHECK(popups.IsOnPopup<EventsPopup>()); // with the newcomer's missions, which need no calendar
    for (const EventBanner ended : { EventBanner::EventBoosting, EventBanner::EventNewbieStage, EventBanner::EventCollection })
        CHECK_FALSE(EventBanners::At(ended)().isOpen);
}

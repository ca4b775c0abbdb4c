#include "conquest/RankUtils.h"
#include "data/MetaInfoManager.h"
#include "framework/GameUtils.h"
#include "framework/InputBlockers.h"
#include "framework/PopupManager.h"
#include "framework/SettingUtils.h"
#include "network/NetworkAPI.h"
#include "network/PlayerTables.h"
#include "network/SocialRequests.h"
#include "player/ContentsTimerInfo.h"
#include "player/ItemInfo.h"
#include "player/ItemUtils.h"
#include "player/PlayerInfo.h"
#include "player/PlayerUtils.h"
#include "player/ServerSaveUtils.h"
#include "shop/PremiumPackageUtils.h"
#include "shop/ShopUtils.h"
#include "shop/SpecialShopUtils.h"
#include "start/LoadingLayer.h"
#include "tests/network/TestServer.h"

namespace {
// Somebody is signed in, with the rows that the server keeps of him.
struct SignedIn : FakeServer {
    SignedIn()
    {
        MetaInfoManager::LoadContent();
        Assets::Load<Template>("templates/scene/Game")->Model().Copy(nullptr);
        State<NetworkSession>().playerId = "p7";
        State<NetworkSession>().getTableData = Json::Parse(R"({
            "User_PlayerInfo":{"returnValue":[{"level":3,"gold":50.5,"dia":"20","currentStageLevel":"4","isPrologue":1,
                "lastSaveTime":"2025-03-01 23:50:00.123","disconnectMaxDay":2}]},
            "User_ItemInfo":{"returnValue":[{"itemId":301,"itemAmount":5}]},
            "User_ContentsTimerInfo":{"returnValue":[{"prevDailyInitTime":"2025-03-01 08:00:00","dailyReceiveTickets":"a, b"}]}})");
        GameUtils::SetServerTime(DateTime::Of(2025, 3, 4, 0, 10));
        PlayerManager::Instance()->RefreshServerInfo();
        ItemManager::Instance()->RefreshServerInfo();
        ContentsTimerManager::Instance()->RefreshServerInfo();
        ServerSaveUtils::SetSaveable(true);
        answer = [] { return Stored(); };
    }
    static HttpAnswer Stored() { return Reply({ { "isSuccess", true }, { "code", 201 }, { "returnValue", Json::Object{} } }); }
    static HttpAnswer Refused() { return Reply({ { "isSuccess", false }, { "code", 500 } }); }

    const Json& Sent() const { return requests.back().data; }
    Json SentRows(std::string_view table) const { return Sent()[table]["serverData"]; }
    void Save(std::string reason = "Test", ServerSaveUtils::Save save = {}) // until all is answered
    {
        ServerSaveUtils::UpdateServerInfos(std::move(reason), std::move(save));
        Advance(1);
    }
};
}

TEST_CASE("Client and server find a record by the same columns")
{
    TestGame game;
    for (const auto& [name, entry] : ServerTableEntry::All()) {
        CAPTURE(name);
        const PlayerTable* table = FindPlayerTable(name);
        REQUIRE(table);
        CHECK(entry.instance()->GetKeyColumns() == table->keys);
    }
}

TEST_CASE_FIXTURE(SignedIn, "Only what has changed since it was loaded or stored is sent, as the server keeps it")
{
    Save();
    CHECK(Sent()["User_PlayerInfo"].IsMissing());
    CHECK(Sent()["User_ItemInfo"].IsMissing());
    CHECK(SentRows("User_ContentsTimerInfo").Text()
          == R"([{"prevDailyInitTime":"2025-03-01 08:00:00","prevWeeklyInitTime":"0001-01-01 00:00:00","prevMonthlyInitTime":"0001-01-01 00:00:00",)"
             R"("dailyReceiveTickets":"a,b","firstReceiveTickets":""}])");

    ItemUtils::AddItemWithEvent("item_goldBox", -5);
    ItemUtils::AddItemWithEvent("item_stoneBox", 3);
    ItemUtils::AddItemWithEvent("item_gold", -0.5);
    Save();
    CHECK(SentRows("User_ItemInfo").Text() == R"([{"itemId":301,"itemAmount":0.0},{"itemId":302,"itemAmount":3.0}])");
    CHECK(
        SentRows("User_PlayerInfo").Text()
        == R"([{"level":3,"exp":0.0,"gold":50.0,"dia":20.0,"currentStageLevel":4,"currentHighLevel":0,"savedStageLevel":0,"currentTacticsPreset":0,"isPrologue":1,)"
           R"("disconnectMaxDay":2,"lastAdShowTime":"0001-01-01 00:00:00","isInfluence":0,"selectEssencePreset":0,"selectPerkPreset":0,"selectContentsOptionPreset":0,)"
           R"("equipTitleId":0,"equipIconId":0,"equipFrameId":0,"currArtifactSummonTime":0.0,"combat_point":0.0,"dealRankHighScore":0.0,"bisamuncheonRankHighScore":0.0}])");

    const std::size_t count = requests.size();
    Save();
    CHECK(requests.size() == count); // nothing new, no request
}

TEST_CASE_FIXTURE(SignedIn, "What a save didn't bring to the server goes with the next one")
{
    Save(); // what is new after loading
    struct {
        const char* what;
        std::function<HttpAnswer()> answer;
        bool isStored;
    } cases[] = {
        { "refused", &Refused, false },
        { "a reply that can't be used", [] { return Reply({ { "isSuccess", true }, { "code", 201 }, { "returnValue", "?" } }); }, true },
        { "stored without saying so", [] { return Reply({ { "isSuccess", true }, { "code", 200 } }); }, true },
        { "no connection", [] { return Status(503); }, false },
    };
    for (const auto& [what, given, isStored] : cases) {
        CAPTURE(what);
        ItemUtils::AddItemWithEvent("item_goldBox", 1);
        answer = given;
        Save();
        CHECK(ServerSaveUtils::IsIdle());
        answer = [] { return Stored(); };
        requests.clear();
        Save();
        CHECK(requests.empty() == isStored);
        if (!isStored)
            CHECK(SentRows("User_ItemInfo")[0]["itemId"].Integer() == 301);
    }
}

TEST_CASE_FIXTURE(SignedIn, "While a save is under way the last one asked for waits, and carries all that has changed by then")
{
    std::string told;
    const auto save = [&](std::string reason) {
        ServerSaveUtils::UpdateServerInfos(reason, { .onSuccess = [&told, reason](const NetworkReturnObject&) {
            told += reason + " ";
            throw std::runtime_error("a screen that is gone"); // holds nobody up
        } });
    };
    save("First");
    ItemUtils::AddItemWithEvent("item_goldBox", 1);
    save("Second");
    save("Third");
    ItemUtils::AddItemWithEvent("item_goldBox", 1);
    Advance(1);
    CHECK(told == "First Third ");
    CHECK(requests.size() == 2);
    CHECK(Sent()["url_name"].String() == "Third");
    CHECK(SentRows("User_ItemInfo")[0]["itemAmount"].Number() == 7);
}

TEST_CASE_FIXTURE(SignedIn, "Who saves again because a save has ended doesn't overtake the one that waits")
{
    const auto save = [](const char* reason, std::function<void(bool)> onEnd = {}) {
        ItemUtils::AddItemWithEvent("item_goldBox", 1);
        ServerSaveUtils::UpdateServerInfos(reason, { .onEnd = std::move(onEnd) });
    };
    save("First", [&](bool) { save("Again"); });
    save("Second");
    Advance(1);
    CHECK(requests.size() == 2);
    CHECK(requests.back().othersOpen == 0);
    CHECK(Sent()["url_name"].String() == "Again");
}

TEST_CASE_FIXTURE(SignedIn, "Whoever asks for a save hears how it ended, and after each ten minutes without one the player is told; of a full disk at once")
{
    State<SettingUtils>().autoSleepOn = false; // he is there and reads it
    std::string ends;
    const auto save = [&](const char* reason) {
        ItemUtils::AddItemWithEvent("item_goldBox", 1);
        ServerSaveUtils::UpdateServerInfos(reason, { .onEnd = [&ends, reason](bool isStored) { ends += reason + std::string(isStored ? "+ " : "- "); } });
    };
    answer = &Refused;
    for (const char* reason : { "A", "B", "C" }) // B is replaced while A is under way
        save(reason);
    Advance(1);
    CHECK(ends == "A- B- C- ");
    const auto diskFull = [] { return Reply({ { "isSuccess", false }, { "errorCode", 507 } }); };
    const struct {
        int pause;
        std::function<HttpAnswer()> answer;
        bool isTold;
    } saves[] = {
        { 0, &Refused, false },
        { 600, &Refused, true },
        { 1, &Refused, false },
        { 600, &Refused, true },
        { 1, diskFull, true },
        { 1, diskFull, false },
        { 600, diskFull, true },
    };
    for (int i = 0; const auto& [pause, given, isTold] : saves) {
        CAPTURE(i++);
        Advance(pause);
        answer = given;
        save("D");
        Advance(1);
        CHECK(robot.Sees("ConfirmPopup") == isTold);
        if (isTold)
            robot.Tap("ConfirmPopup/Button");
    }
    answer = &Stored;
    save("F");
    Advance(1);
    CHECK(ends.ends_with("F+ "));
}

TEST_CASE_FIXTURE(SignedIn, "Without the server the game goes on for three minutes, also for who waits for his save")
{
    Save();
    answer = [] { return Status(503); };
    RankUtils::UpdateRankScore("RankWeeklyStageWaitInfo", 1000); // what the fight asks doesn't end it sooner
    const struct {
        double pause;
        bool isAwaited, isOver;
    } saves[] = { { 300, false, false }, { 100, true, false }, { 81, false, true } };
    for (const auto& [pause, isAwaited, isOver] : saves) {
        CAPTURE(pause);
        Advance(pause);
        ItemUtils::AddItemWithEvent("item_goldBox", 1);
        Save("Test", { .isIndicator = isAwaited });
        CHECK(robot.Sees("ConfirmPopup") == isOver);
        CHECK((GameTime::Scale() == 0) == isOver);
        PopupManager::Instance()->HidePopup("ConfirmPopup");
        GameTime::SetScale(1);
    }
}

TEST_CASE_FIXTURE(SignedIn, "Two short gaps of the connection minutes apart are no long one, and what the first kept back is saved soon after it")
{
    for (const double gold : { 5, 7 }) {
        answer = [] { return Status(503); };
        ItemUtils::AddItemWithEvent("item_goldBox", gold);
        Save();
        answer = [] { return Stored(); };
        Advance(30);
        CHECK(ServerSaveUtils::IsLastAccepted());
        Advance(200);
    }
    CHECK_FALSE(robot.Sees("ConfirmPopup"));
}

TEST_CASE_FIXTURE(SignedIn, "Without the server nothing is booked: the player is told to check his connection, and plays on")
{
    Save();
    answer = [] { return Status(503); };
    ItemUtils::AddItemWithEvent("item_goldBox", 1);
    NetworkAPI::UseCoupon("SPRING", {}).Forget();
    Advance(1);
    CHECK(std::ranges::none_of(requests, [](const Request& request) { return request.url.ends_with("UseCoupon.php"); }));
    CHECK(robot.Sees("ToastPopup"));
    answer = [] { return Stored(); };
    Save();
    CHECK(SentRows("User_ItemInfo")[0]["itemAmount"].Number() == 6);
    CHECK(ServerSaveUtils::IsIdle());
    CHECK_FALSE(robot.Sees("ConfirmPopup"));
}

TEST_CASE_FIXTURE(SignedIn, "A server that hangs keeps nobody behind the busy sign for long, and books nothing")
{
    Completion<HttpAnswer> late;
    int asked = 0;
    State<NetworkTransport>().send = [&](HttpRequest) { return asked++, late; };
    ItemUtils::AddItemWithEvent("item_goldBox", 1);
    SUBCASE("for who asks for something") { NetworkAPI::UseCoupon("SPRING", {}).Forget(); }
    SUBCASE("for who saves")
    {
        ServerSaveUtils::UpdateServerInfos();
        ServerSaveUtils::ShowIndicator().Forget();
    }
    Advance(10);
    CHECK(IndicatorUtils::GetIndicatorCount() == 1);
    Advance(6);
    CHECK(IndicatorUtils::GetIndicatorCount() == 0);
    late.TryComplete(Stored());
    Advance(1);
    CHECK(asked == 1); // the save
    CHECK(ServerSaveUtils::IsIdle());
}

TEST_CASE_FIXTURE(SignedIn, "The hours behind a message that ends the game count as time away")
{
    ServerSaveUtils::SetOfflineSaveUnlock(true);
    Save();
    const Json played = Sent()["lastSaveTime"];
    GameTime::SetScale(0);
    GameUtils::SetServerTime(GameUtils::GetTime() + TimeSpan{ 5 * TimeSpan::hour });
    PlayerUtils::AddGold(5);
    Save();
    CHECK(requests.size() == 2);
    CHECK(Sent()["lastSaveTime"] == played);
    CHECK(SentRows("User_PlayerInfo")[0]["gold"].Number() == 55.5);
}

TEST_CASE_FIXTURE(SignedIn, "A night in the background counts as time away, also when the last save before it gets through only in the morning")
{
    ServerSaveUtils::SetOfflineSaveUnlock(true);
    answer = [] { return Reply({ { "isSuccess", true }, { "code", 201 }, { "returnValue", Json::Object{ { "curr_server_time", "2025-03-04 08:00:00" } } } }); };
    ServerSaveUtils::UpdateServerInfos(); // under way when he leaves
    Loop::SetPaused(true);
    Loop::SetPaused(false);
    Advance(0.1);
    CHECK(GameUtils::GetTime().Hour() == 8);
    CHECK(Sent()["url_name"].String() == "AppPause");
    CHECK(Sent()["lastSaveTime"].String() == "2025-03-04 00:10:00");
}

TEST_CASE_FIXTURE(SignedIn, "Hours that the machine has slept through with the game open are time away, which is paid once")
{
    ServerSaveUtils::SetOfflineSaveUnlock(true);
    PlayerUtils::CurrServerInfo()->currentHighLevel = 4;
    Save();
    Advance(180); // he fights on
    answer = [] {
        constexpr const char* morning = "2025-03-04 08:00:00";
        return Reply({ { "isSuccess", true }, { "code", 201 }, { "returnValue", Json::Object{ { "curr_server_time", morning }, { "currTime", morning } } } });
    };
    SUBCASE("a save hears of them")
    {
        Save();
        Save(); // what follows at once takes nothing from the night
    }
    SUBCASE("he asks for his daily tickets first")
    {
        PremiumPackageUtils::Extend(ShopUtils::ProductKeyDailyTicket30d);
        PremiumPackageUtils::ReceiveDailyTicket().Forget();
        Advance(1);
    }
    CHECK(Read("OfflineRewardPopup/timeText") == "07:46:00");
    Tap("OfflineRewardPopup/cancelButton");
    Save();
    Advance(5);
    CHECK_FALSE(robot.Sees("OfflineRewardPopup"));
}

TEST_CASE_FIXTURE(SignedIn, "Who comes back without a connection plays on, and has the reward for his absence once the server tells the time")
{
    ServerSaveUtils::SetOfflineSaveUnlock(true);
    PlayerUtils::CurrServerInfo()->currentHighLevel = 4;
    Save();
    const auto morning = [] {
        return Reply({ { "isSuccess", true }, { "code", 201 }, { "returnValue", Json::Object{ { "currTime", "2025-03-04 08:00:00" } } } });
    };
    const auto leaveAndReturn = [this] {
        Loop::SetPaused(true);
        Loop::SetPaused(false);
        Advance(30);
        CHECK(GameTime::Scale() == 1);
        CHECK(IndicatorUtils::GetIndicatorCount() == 0);
        CHECK_FALSE(robot.Sees("OfflineRewardPopup"));
        CHECK(SpecialShopUtils::IsPlayerBusy()); // nothing else opens first
    };
    SUBCASE("also after he has left once more")
    {
        answer = [] { return Status(503); };
        leaveAndReturn();
        leaveAndReturn();
        answer = morning;
        Advance(10);
        CHECK(robot.Sees("OfflineRewardPopup"));
        CHECK(WindowsInTurn::IsUnderWay());
    }
    SUBCASE("but not for good from one that never does: what he plays would be paid again")
    {
        leaveAndReturn();
        Advance(600);
        PlayerUtils::AddGold(5);
        Save();
        CHECK(DateTime::Parse(Sent()["lastSaveTime"].String()) > DateTime::Of(2025, 3, 4, 0, 20));
    }
}

TEST_CASE_FIXTURE(SignedIn, "A stamped save tells its time and the days away, also when nothing else has changed")
{
    Save();
    CHECK(Sent()["isOfflineSave"].IsMissing()); // the reward for the last absence is still to come
    ServerSaveUtils::SetOfflineSaveUnlock(true);
    Save();
    CHECK(Sent()["lastSaveTime"].String() == "2025-03-04 00:10:01");
    CHECK(SentRows("User_PlayerInfo")[0]["disconnectMaxDay"].Integer() == 3); // three midnights
    Save("LoadingLayer", { .isOfflineInfoSave = false });
    CHECK(requests.size() == 2);
}

TEST_CASE_FIXTURE(SignedIn, "The program ends once its last save is stored, or after five seconds")
{
    ItemUtils::AddItemWithEvent("item_goldBox", 1);
    const auto secondsToQuit = [&] {
        Loop::Quit();
        double seconds = 0;
        for (; !Loop::IsQuitting() && seconds < 20; seconds += 1.0 / 60)
            RunFrame();
        return seconds;
    };
    SUBCASE("with the server up")
    {
        CHECK(secondsToQuit() < 1);
        CHECK(Sent()["url_name"].String() == "AppQuit");
        CHECK(SentRows("User_ItemInfo")[0]["itemAmount"].Number() == 6);
    }
    SUBCASE("the save before it refused")
    {
        answer = [this] { return requests.size() == 1 ? Refused() : Stored(); };
        ServerSaveUtils::UpdateServerInfos();
        CHECK(secondsToQuit() < 1);
        CHECK(requests.size() == 2);
        CHECK(SentRows("User_ItemInfo")[0]["itemAmount"].Number() == 6);
    }
    SUBCASE("the server out of reach for some seconds")
    {
        answer = [this] { return requests.size() < 20 ? Status(503) : Stored(); };
        CHECK(secondsToQuit() < 4);
        CHECK(requests.size() == 20);
    }
    SUBCASE("with a server that doesn't answer")
    {
        Completion<HttpAnswer> late;
        State<NetworkTransport>().send = [&](HttpRequest) { return late; };
        CHECK(secondsToQuit() == doctest::Approx(5).epsilon(0.05));
        late.TryComplete(Stored());
        RunFrame();
    }
}

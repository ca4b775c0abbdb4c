#include "data/ShopTables.h"
#include "engine/Format.h"
#include "server/Jobs.h"
#include "tests/server/TestPlayer.h"
#include <algorithm>

namespace {
struct Mailbox : TestPlayer {
    Mailbox() { REQUIRE(Load()); }
    Json Letters() { return Ask("GameDB/Inbox/GetPrivateInbox.php").returnValue; }
    void Buy(const char* product, int count)
    {
        CHECK(Save("User_ProductKeyInfo", Format(R"([{{"productType":3,"productId":"{0}","buyCount":{1}}}])", product, count).c_str()).isSuccess);
    }
};
std::vector<std::string> ran;
void Note(const char* job, DateTime due) { ran.push_back(std::string(job) + " " + due.Text()); }
const GameServer::Jobs jobs{
    { "testDaily", { .hour = 3, .minute = 2, .except = Weekday::Tuesday }, [](GameServer::Database&, DateTime due) { Note("daily", due); } },
    { "testWeekly", { .weekday = Weekday::Monday }, [](GameServer::Database&, DateTime due) { Note("weekly", due); } },
};
}

TEST_CASE_FIXTURE(Mailbox, "What was bought for money comes by mail: as often as it was bought, and not again when the save is repeated")
{
    const auto& products = MetaInfoManager::metaProductInfos;
    const auto paid = std::ranges::find_if(products,
        [](const MetaProductInfo* row) { return row->priceType == PriceType::CASH && row->productInitType == ProductInitType::NONE && !row->itemIds.empty(); });
    REQUIRE(paid != products.end());
    const char* product = (*paid)->productKey.Text().c_str();
    Buy("item_dia", 3);
    CHECK(Letters().Count() == 0);
    Buy(product, 1);
    Buy(product, 1);
    REQUIRE(Letters().Count() == 1);
    CHECK(Letters()[0]["itemIds"].String().starts_with((*paid)->itemIds[0].Text()));
    Buy(product, 3);
    REQUIRE(Letters().Count() == 2);
    CHECK(Letters()[0]["itemAmounts"].String().starts_with(PlainNumber((*paid)->itemCounts[0] * 2)));
    for (const int count : { 0, 3, INT32_MIN, 2 }) // down and up again
        Buy(product, count);
    CHECK(Letters().Count() == 2);
    Save("User_PostPrivateInfo", Format(R"([{{"receiveMailId":{0}}}])", Letters()[0]["id"].Integer()).c_str());
    CHECK(Letters().Count() == 1); // the other one was received
    // What lies in a letter is the player's own business.
    State<NetworkSession>().token++;
    CHECK(Ask("GameDB/Inbox/GetPrivateInbox.php").errorCode == 400);
}

TEST_CASE_FIXTURE(Mailbox, "Once a letter that was received has expired, nothing is kept of it, nor that it was received")
{
    const auto received = [&] { return server->Operate("rows last User_PostPrivateInfo"); };
    server->Operate("mail last mail_gift item_dia 1");
    Save("User_PostPrivateInfo", Format(R"([{{"receiveMailId":{0}}}])", Letters()[0]["id"].Integer()).c_str());
    server->Operate("clock 29d");
    CHECK(received() != "[]");
    server->Operate("clock 2d");
    CHECK(received() == "[]");
}

TEST_CASE_FIXTURE(Mailbox, "Each night that has passed is made up for once and in order, whatever moved the clock")
{
    Ask("Utils/GetCurrTime.php"); // Thursday, 9 o'clock
    ran.clear();
    server->Operate("clock 5d");
    CHECK(ran
          == std::vector<std::string>{ "daily 2026-01-02 03:02:00", "daily 2026-01-03 03:02:00", "daily 2026-01-04 03:02:00", "weekly 2026-01-05 00:00:00",
              "daily 2026-01-05 03:02:00" });
    Restart();
    Ask("Utils/GetCurrTime.php");
    CHECK(ran.size() == 5);
}

TEST_CASE_FIXTURE(Mailbox, "A clock that was a year ahead for a moment holds nothing up and takes no letter")
{
    constexpr std::int64_t day = 86'400'000;
    server->Operate("mail last mail_gift item_dia 1");
    server->Operate("mail all mail_gift item_dia 1");
    utc += 365 * day;
    Ask("Utils/GetCurrTime.php");
    Save("User_ContentsTimerInfo", R"([{"prevDailyInitTime":"2027-01-01 09:00:00"}])"); // his game began the day
    Save("User_AjitoResearchInfo", R"([{"buildType":6,"slot_index":0,"startTime":"2027-01-01 09:00:00","endTime":"2027-01-01 12:00:00"}])");
    utc -= 365 * day;
    CHECK(Letters().Count() == 1);
    CHECK(Ask("GameDB/Inbox/GetInbox.php").returnValue.Count() == 1);
    CHECK(Rows("User_ContentsTimerInfo")[0]["prevDailyInitTime"].String() == "2026-01-01 09:00:00");
    CHECK(Rows("User_AjitoResearchInfo")[0]["endTime"].String() == "2026-01-01 09:00:00");
    ran.clear();
    utc += 4 * day;
    Ask("Utils/GetCurrTime.php");
    CHECK(ran.size() == 5);
}

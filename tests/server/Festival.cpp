#include "tests/server/TestPlayer.h"

TEST_CASE_FIXTURE(TestPlayer, "The festival's places go by its points, and its end sends what they are worth, once")
{
    REQUIRE(Load());
    const auto own = [this] { return Ask("GameDB/Event/GetMyEventCollectionRank.php", { { "collection_id", 1 } }).returnValue; };
    const auto letters = [this] {
        int count = 0;
        for (const Json& letter : Ask("GameDB/Inbox/GetPrivateInbox.php").returnValue.Items())
            count += letter["title"].String() == "mail_festivalRank_title";
        return count;
    };
    CHECK(own().Count() == 0);
    REQUIRE(Save("User_EventCollectionInfo", R"([{"collection_id":1,"event_level":30,"event_exp":1000000,"event_reward_level":30}])").isSuccess);
    REQUIRE(own().Count() == 1);
    CHECK(own()[0]["rank"].Integer() == 1);
    CHECK(Ask("GameDB/Event/GetEventCollectionRank.php", { { "collection_id", 1 } }).returnValue[0]["score"].Number() == 1000000);
    server->Operate("clock 10d");
    CHECK(letters() == 0);
    server->Operate("clock 20d"); // four weeks from that Monday on are over
    CHECK(letters() == 1);
    server->Operate("clock 5d");
    CHECK(letters() == 1);
    server->Operate("clock 23d"); // it is back
    CHECK(own().Count() == 0);
}

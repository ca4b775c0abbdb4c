#include "data/JsonUtils.h"
#include "data/MissionTables.h"
#include "data/SummonRules.h"
#include "engine/Asset.h"
#include "engine/Format.h"
#include "engine/Template.h"
#include "player/ItemUtils.h"
#include "player/ServerSaveUtils.h"
#include "start/LoadingLayer.h"
#include "summons/Summon.h"
#include "tests/server/TestPlayer.h"
#include <algorithm>
#include <map>

namespace {
struct Summoner : TestPlayer {
    Summoner() { REQUIRE(Load()); }
    NetworkReturnObject Weapons(int count) { return Ask("GameDB/Server/SummonEquipment.php", { { "equip_type", 0 }, { "amount", count } }); }
    NetworkReturnObject Tactics(int type, int count, int piece = -1, const std::string& key = "")
    {
        return Ask("GameDB/Server/SummonTactics.php", { { "tactics_type", type }, { "event_key", key }, { "pickupItemId", piece }, { "amount", count } });
    }
};
}

TEST_CASE_FIXTURE(Summoner, "Weapons come as often as their level's chances say, and only in the three counts that are offered")
{
    SetPurse("item_dia", 1e9);
    CHECK_FALSE(Weapons(11).isSuccess);
    const MetaSummonEquipmentInfo& top = *SummonRules::GetLevels(EquipType::Weapon)[19];
    CHECK(Save("User_SummonEquipmentInfo", R"([{"equip_type":0,"receive_count":3}])").isSuccess);
    server->Operate("rows last User_SummonEquipmentInfo {\"equip_type\":0,\"summon_exp\":10000000}"); // the highest level: its chances stay
    CHECK(Save("User_SummonEquipmentInfo", R"([{"equip_type":0,"summon_exp":0}])").isSuccess);        // nobody else counts them
    std::map<int, int> drawn;
    constexpr int rounds = 100;
    for (int i = 0; i < rounds; i++) {
        const Json answer = Weapons(100).returnValue;
        REQUIRE(answer["summonInfo"]["receive_count"].Integer() == 3);
        for (const int piece : JsonUtils::GetIntList(answer, "reward_list"))
            drawn[piece]++;
    }
    const double all = 100.0 * rounds;
    for (std::size_t i = 0; i < top.rewardList.size(); i++) {
        const double chance = top.ratioList[i], spread = std::sqrt(chance * (1 - chance) / all);
        CHECK(std::abs(drawn[top.rewardList[i]] / all - chance) < 6 * spread);
    }
    CHECK(drawn.size() == top.rewardList.size());
}

TEST_CASE_FIXTURE(Summoner, "A summon is paid for, its pieces are there and the quest has counted it, even if the game ends before it can save them")
{
    Save("User_PlayerInfo", R"([{"dia":1000}])");
    const MetaGuideQuestInfo* quest = *std::ranges::find(MetaInfoManager::metaGuideQuestInfos, GuideQuestType::summon_weapon, &MetaGuideQuestInfo::questType);
    const auto take = [&](int id) { Save("User_GuideQuestReceiveInfo", ("[{\"questId\":" + std::to_string(id) + "}]").c_str()); };
    for (int id = 1; id < quest->id; id++)
        take(id);
    server->Operate("rows last User_ItemInfo {\"itemId\":201,\"itemAmount\":15}");
    const auto copies = [&] {
        double sum = 0;
        for (const Json& piece : Rows("User_EquipmentItemInfo").Items())
            sum += piece["amount"].Number() + 1; // the first is the piece itself
        return sum;
    };
    CHECK(Weapons(10).isSuccess); // for tickets
    CHECK(copies() == 10);
    CHECK(Rows("User_GuideQuestProgressInfo")[0]["progress"].Number() == 10);
    take(quest->id);              // the next one asks for something else
    CHECK(Weapons(10).isSuccess); // for diamonds
    CHECK(Rows("User_GuideQuestProgressInfo").Items().size() == 1);
    CHECK(copies() == 20);
    CHECK(Rows("User_ItemInfo")[0]["itemAmount"].Number() == 5);
    CHECK(Rows("User_PlayerInfo")[0]["dia"].Number() == 900);
    CHECK_FALSE(Weapons(100).isSuccess); // they cost a thousand
    CHECK(copies() == 20);
}

TEST_CASE_FIXTURE(Summoner, "A full gauge of skills brings an Epic, each hundred summons one")
{
    const auto epics = [](const Json& answer) {
        return std::ranges::count_if(JsonUtils::GetIntList(answer, "reward_list"),
            [](int piece) { return SummonRules::FindPiece(TacticsType::Skill, piece)->rarityType == static_cast<int>(RarityType::Epic); });
    };
    SetPurse("item_dia", 1e9);
    // A game that tells of empty gauges fills none.
    CHECK(Save("User_SummonTacticsInfo", R"([{"tactics_type":0,"event_key":"","receive_count":-100}])").isSuccess);
    for (int i = 1; i <= 20; i++) {
        const Json answer = Tactics(0, 100).returnValue;
        CHECK(epics(answer) >= 1);
        CHECK(epics(answer) < 50);
        CHECK(answer["summonInfo"]["receive_count"].Integer() == i);
    }
}

TEST_CASE_FIXTURE(Summoner, "A stele is chosen for the week, and its summons end with it")
{
    SetPurse("item_dia", 1e9);
    const auto choose = [&](int piece) { return Ask("GameDB/Server/SelectStelePickup.php", { { "event_key", "PICKUP_STELE" }, { "pickupItemId", piece } }); };
    const NetworkReturnObject choice = choose(67); // on a Thursday
    REQUIRE(choice.isSuccess);
    CHECK(choice.returnValue["reset_time"].String() == "2026-01-06 00:00:00");
    CHECK_FALSE(choose(68).isSuccess);
    CHECK(Tactics(4, 10, 67, "PICKUP_STELE_R20260106").returnValue["steleSelectInfo"]["summonCount"].Integer() == 10);
    CHECK_FALSE(Tactics(4, 10, 68, "PICKUP_STELE_R20260106").isSuccess);
    CHECK_FALSE(Tactics(0, 10, 6, "PICKUP_SKILL_99").isSuccess);
    server->Operate("clock 5d");
    CHECK_FALSE(Tactics(4, 10, 67, "PICKUP_STELE_R20260106").isSuccess);
    CHECK(choose(68).isSuccess);

    // A clock that is ahead holds up no later choice, and what was summoned for that stele counts on: the game pays for it when the choice ends.
    server->Operate("clock 1d");
    constexpr std::int64_t month = 30 * 86'400'000LL;
    utc += month;
    const std::string ahead = SummonRules::GetStelePickupKey("PICKUP_STELE", DateTime::Parse(choose(69).returnValue["reset_time"].String()));
    CHECK(Tactics(4, 10, 69, ahead).isSuccess);
    utc -= month;
    const Json over = Rows("User_SteleSelectInfo")[0];
    const std::string key = SummonRules::GetStelePickupKey("PICKUP_STELE", DateTime::Parse(over["reset_time"].String()));
    const Json summons = Rows("User_SummonTacticsInfo");
    CHECK(std::ranges::count_if(summons.Items(), [&](const Json& row) { return row["event_key"].String() == key && row["summon_exp"].Integer() == 10; }) == 1);
    CHECK(choose(70).isSuccess);
}

// --- in the running game ----------------------------------------------------------------------------------------------

namespace {
// His requests take their time, and may overtake each other. After each the server's books must be right: his game may end there.
struct Gambler : Summoner {
    const AnySummon weapons = Summons::Of(EquipType::Weapon);
    double saveTakes, summonTakes;  // seconds to the server
    double least = 150, most = 150; // tickets that he has ever had

    Gambler(double saveTakes, double summonTakes) : saveTakes(saveTakes), summonTakes(summonTakes)
    {
        Assets::Load<Template>("templates/scene/Game")->Model().Copy(nullptr);
        server->Operate(Format("rows last User_ItemInfo {\"itemId\":{0},\"itemAmount\":{1}}", ItemUtils::FindItemInfo(weapons->TicketId())->id, most));
        REQUIRE(Load());
        LoadingLayer::RefreshServerInfo();
        ServerSaveUtils::SetSaveable(true);
        State<NetworkTransport>().send = [this, deliver = State<NetworkTransport>().send](HttpRequest request) {
            const Completion<HttpAnswer> answer;
            Travel(this, answer, std::move(request), deliver).Forget();
            return answer;
        };
    }
    static Task<> Travel(Gambler* self, Completion<HttpAnswer> answer, HttpRequest request, std::function<Completion<HttpAnswer>(HttpRequest)> deliver)
    {
        co_await GameTime::DelayReal(request.url.ends_with("UpdateAllDatas.php") ? self->saveTakes : self->summonTakes);
        const HttpAnswer given = deliver(std::move(request)).await_resume();
        self->CheckBooks();
        answer.TryComplete(given);
    }
    double Sum(const char* table, const char* column, double each = 0)
    {
        double sum = 0;
        for (const Json& row : Json::Parse(server->Operate(std::string("rows last ") + table)).Items())
            sum += row[column].Number() + each;
        return sum;
    }
    double Summoned() { return Sum("User_SummonEquipmentInfo", "summon_exp"); }
    void CheckBooks()
    {
        CHECK(Sum("User_EquipmentItemInfo", "amount", 1) == Summoned());
        const double had = Sum("User_ItemInfo", "itemAmount") + Summoned();
        CHECK(had >= least);
        CHECK(had <= most);
    }
    void GetTickets()
    {
        most += 5;
        ItemUtils::AddItemWithEvent(weapons->TicketId(), 5);
        ServerSaveUtils::UpdateServerInfos("Letter");
    }
};
}

TEST_CASE("Summons and saves never undo each other, whichever is quicker, and also when the answer is lost or the player leaves")
{
    struct {
        const char* what;
        double saveTakes, summonTakes;
        int lostAnswers;
        double leavesAfter, tickets;
    } cases[] = {
        { "a save is slow", 0.3, 0.05, 0, 0, 60 },
        { "the summon is slow", 0.05, 0.3, 0, 0, 60 },
        { "its answer is lost", 0.05, 0.05, 1, 0, 60 },
        { "its answer is lost, and he leaves", 0.05, 0.05, 1, 0.5, 60 },
        { "three are lost, and the message ends the game", 0.05, 0.05, 3, 90, 60 },
        { "all are lost, and the last save with them", 0.05, 0.05, 99, 90, 55 },
    };
    for (const auto& [what, saveTakes, summonTakes, lostAnswers, leavesAfter, tickets] : cases) {
        CAPTURE(what);
        Gambler player(saveTakes, summonTakes);
        if (lostAnswers)
            player.server->Operate(Format("fault LostReply SummonEquipment {0}", lostAnswers));
        player.GetTickets();
        Summon::Start(player.weapons, 100).Forget();
        player.Advance(0.2);
        player.GetTickets();
        player.Advance(leavesAfter ? leavesAfter : 40);
        if (leavesAfter)
            Loop::Quit();
        player.Advance(6);
        CHECK(Loop::IsQuitting() == (leavesAfter > 0));
        CHECK(player.Summoned() == 100);
        CHECK(player.Sum("User_ItemInfo", "itemAmount") == tickets);
    }
}

TEST_CASE("Tickets that come while a summon for diamonds is on its way are paid in their place, on both sides")
{
    Gambler player(0.3, 0.05);
    player.least = 95;
    ItemUtils::AddItemWithEvent(player.weapons->TicketId(), -55);
    ItemUtils::AddItemWithEvent(ItemUtils::ITEM_ID_DIA, 5000);
    ServerSaveUtils::UpdateServerInfos("Before");
    Summon::Start(player.weapons, 100).Forget();
    ItemUtils::AddItemWithEvent(player.weapons->TicketId(), 5);
    player.Advance(10);
    CHECK(player.Summoned() == 100);
    CHECK(ItemUtils::GetItemAmount(player.weapons->TicketId()) == 0);
    CHECK(ItemUtils::GetItemAmount(ItemUtils::ITEM_ID_DIA) == 5000);
    CHECK(player.Sum("User_ItemInfo", "itemAmount") == 0);
    CHECK(player.Sum("User_PlayerInfo", "dia") == 5000);
}

TEST_CASE("A summon that can't even be sent doesn't hold up the saves after it")
{
    Gambler player(0, 0);
    State<NetworkTransport>().send = [travel = State<NetworkTransport>().send](HttpRequest request) {
        return request.url.ends_with("SummonEquipment.php") ? throw std::invalid_argument("no address") : travel(std::move(request));
    };
    Summon::Start(player.weapons, 100).Forget();
    player.Advance(0.2);
    player.GetTickets();
    player.Advance(0.2);
    CHECK(player.Sum("User_ItemInfo", "itemAmount") == 155);
}

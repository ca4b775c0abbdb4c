#include "engine/Format.h"
#include "network/GuildRequests.h"
#include "tests/server/TestPlayer.h"

namespace {
// Several real players, who take turns at one server.
struct Hall : TestPlayer {
    struct Seat {
        Json user;
        std::string id;
        int token;
        std::string session;
    };
    std::vector<Seat> seats;
    BigInteger guild;

    Hall()
    {
        REQUIRE(Load());
        SetPurse("item_dia", 5000);
        seats.push_back({ user, State<NetworkSession>().playerId, State<NetworkSession>().token, State<ServerContext>().ShardSession });
    }
    // The next one who is new, or somebody from before.
    void Play(std::size_t seat)
    {
        if (seat == seats.size()) {
            user = SignUp();
            REQUIRE(SignIn());
            REQUIRE(Load());
            SetPurse("item_dia", 5000);
            seats.push_back({ user, State<NetworkSession>().playerId, State<NetworkSession>().token, State<ServerContext>().ShardSession });
        }
        State<NetworkSession>().playerId = seats[seat].id;
        State<NetworkSession>().token = seats[seat].token;
        State<ServerContext>().ShardSession = seats[seat].session;
    }
    NetworkReturnObject Do(const char* path, Json::Object fields = {})
    {
        fields.emplace_back("guild_uid", guild.Text());
        return Ask(std::string("GameDB/Guild/") + path + ".php", fields);
    }
    NetworkReturnObject Lead(const char* path, Json::Object fields = {}) // as masters and deputies
    {
        fields.emplace_back("master_uid", State<NetworkSession>().playerId);
        return Do(path, fields);
    }
    Json Row() { return Do("GetMyGuildInfo").returnValue[0]; }
    int Found(const char* name, int isOpen = 1)
    {
        const auto reply = Ask("GameDB/Guild/CreateGuild.php", { { "guild_name", name }, { "is_auto_join", isOpen } });
        if (reply.isSuccess && reply.code == 200)
            REQUIRE(ReadNumber(Row()["guild_uid"].Plain(), guild));
        return reply.isSuccess ? reply.code : reply.errorCode;
    }
    double Held(int itemId)
    {
        for (const Json& row : Rows("User_ItemInfo").Items())
            if (row["itemId"].Integer() == itemId)
                return row["itemAmount"].Number();
        return 0;
    }
};
constexpr int guildCoin = 122;
}

TEST_CASE_FIXTURE(Hall, "A guild is founded, applied to and joined, and its roles decide who may do what")
{
    CHECK(Found("Lanterns", 0) == 200);
    CHECK(Found("Second") == 410);
    CHECK(Do("GuildMemberLeave", { { "member_uid", seats[0].id } }).errorCode == 421); // a master stays
    Play(1);
    CHECK(Found("lanterns") == 411);
    CHECK(Found("A name that is far too long") == 412);
    CHECK(Do("JoinGuild").code == 211);
    CHECK(Do("JoinGuild").errorCode == 414);
    CHECK(Do("GuildSubmitCancel").code == 220);
    CHECK(Do("GuildSubmitCancel").errorCode == 427);
    CHECK(Do("JoinGuild").code == 211);
    CHECK(Lead("GetGuildWaitMemberInfos").errorCode == 418);
    Play(2);
    CHECK(Do("JoinGuild").code == 211);

    Play(0);
    CHECK(Lead("GetGuildWaitMemberInfos").returnValue.Count() == 2);
    CHECK(Lead("GuildMemberRejectSubmit", { { "wait_member_uid", seats[2].id } }).isSuccess);
    Play(2);
    const auto letter = [this] { return Ask("GameDB/Inbox/GetPrivateInbox.php").returnValue[0]["title"].String(); };
    CHECK(letter() == "mail_guildRefused_title");
    CHECK(Do("JoinGuild").code == 211);

    Play(0);
    for (const int applicant : { 1, 2 })
        CHECK(Lead("GuildMemberAcceptSubmit", { { "wait_member_uid", seats[static_cast<std::size_t>(applicant)].id } }).isSuccess);
    CHECK(Lead("GuildMemberAcceptSubmit", { { "wait_member_uid", seats[1].id } }).errorCode == 449);
    CHECK(Do("GetGuildMemberInfos").returnValue["guild_member_infos"].Count() == 3);
    CHECK(Lead("GuildMemberChangeMaster", { { "member_uid", seats[1].id } }).errorCode == 448);
    CHECK(Lead("GuildMemberSetSubMaster", { { "member_uid", seats[1].id } }).isSuccess);
    CHECK(Lead("GuildMemberBan", { { "member_uid", seats[1].id } }).errorCode == 419);
    CHECK(Lead("GuildDestroy").errorCode == 445);

    Play(1); // a deputy
    CHECK(letter() == "mail_guildAccepted_title");
    CHECK(Lead("ChangeGuildNotice", { { "guild_notice", "mine" } }).errorCode == 418);
    CHECK(Do("ChangeGuildNotice", { { "guild_notice", "mine" }, { "master_uid", seats[0].id } }).errorCode == 418); // he isn't the master
    CHECK(Do("SetGuildFlagInfo", { { "flag_id", 2 }, { "shape_id", 102 } }).errorCode == 461);
    Play(0);
    CHECK(Lead("GuildMemberChangeMaster", { { "member_uid", seats[1].id } }).isSuccess);
    CHECK(Row()["master_uid"].Plain() == seats[1].id);
    CHECK(Row()["sub_master1_uid"].Plain() == seats[0].id);

    Play(1);
    CHECK(Lead("GuildMemberBan", { { "member_uid", seats[2].id } }).isSuccess);
    // Whatever takes a master away, his guild has another one.
    CHECK(Ask("UserDB/DeleteUserAccount.php", { { "userId", seats[1].user["localId"] } }).isSuccess);
    Play(0);
    CHECK(Row()["master_uid"].Plain() == seats[0].id);
    CHECK(Lead("GuildDestroy").isSuccess);
    CHECK(Do("GetGuildMemberInfos").errorCode == 425); // somebody's list still shows it
    CHECK(Do("GetMyGuildInfo").errorCode == 428);
    CHECK(Found("Lanterns") == 254); // a day after leaving
    server->Operate("clock 1d");
    CHECK(Found("Lanterns") == 200);
}

TEST_CASE_FIXTURE(Hall, "What members do together counts once, and their rewards and prices don't wait for a save")
{
    SetPurse("item_dia", 999);
    CHECK(Found("Lanterns") == 500); // he can't pay for it
    SetPurse("item_dia", 5000);
    CHECK(Found("Lanterns") == 200);
    CHECK(Rows("User_PlayerInfo")[0]["dia"].Number() == 4000);
    for (std::size_t seat = 1; seat < 5; seat++) {
        Play(seat);
        CHECK(Do("JoinGuild").code == 212);
        CHECK(Do("SetGuildAttendanceInfo").isSuccess);
    }
    Play(0);
    CHECK(Do("SetGuildAttendanceInfo").returnValue["reward_items"]["itemIds"].String().starts_with("itemId_guildPoint"));
    CHECK(Do("SetGuildAttendanceInfo").errorCode == 453);
    CHECK(Held(guildCoin) == 55); // without any save of the client's
    CHECK(Do("ReceiveGuildMemberAttendanceReward").errorCode == 457);
    CHECK(Row()["weekly_point"].Integer() == 50);

    for (int i = 0; i < 2; i++) // bought once
        CHECK(Do("BuyGuildFlag", { { "flag_id", 103 } }).returnValue.Count() == 3);
    CHECK(Rows("User_PlayerInfo")[0]["dia"].Number() == 3800);
    CHECK(Do("SetGuildFlagInfo", { { "flag_id", 1 }, { "shape_id", 103 } }).isSuccess);
    CHECK(Do("SetGuildFlagInfo", { { "flag_id", 1 }, { "shape_id", 104 } }).errorCode == 461);
    CHECK(Do("AddGuildBuffMasterLevel", { { "buff_id", 1 } }).returnValue[0]["buff_level"].Integer() == 1);
    CHECK(Do("AddGuildBuffMasterLevel", { { "buff_id", 1 } }).errorCode == 462); // one for each level of the guild
    CHECK(Do("AddGuildPoint", { { "missionId", 4 }, { "missionAmount", 1 } }).isSuccess);
    CHECK(Do("AddGuildPoint", { { "missionId", 4 }, { "missionAmount", 1 } }).errorCode == 441); // once a week
    CHECK(Row()["weekly_point"].Integer() == 100);                                               // the figure of the reward window
    for (const int mission : { 0, 1, 2, 3, 5, 6, 7 })
        CHECK(Do("AddGuildPoint", { { "missionId", mission }, { "missionAmount", mission < 6 ? 1 : 20 } }).isSuccess);
    CHECK(Do("ReceiveGuildMemberMissionRewardInfo").returnValue["guild_history_info"]["guild_mission_reward_id"].Integer() == 2);
    CHECK(Do("ReceiveGuildMemberMissionRewardInfo").errorCode == 459);
    CHECK(Do("SetGuildVisitorInfo", { { "body", "<b>hello</b>" } }).returnValue[0]["body"].String() == "<b>hello</b>");

    server->Operate("clock 1d");
    CHECK(Do("ReceiveGuildMemberAttendanceReward").returnValue["reward_item_amount_sum"].String() == "20");
    CHECK(Do("ReceiveGuildMemberAttendanceReward").errorCode == 460);

    CHECK(Do("CanReceiveGuildRankReward").errorCode == 444);
    server->Operate("clock 4d"); // Tuesday
    CHECK(Row()["weekly_point"].Integer() == 0);
    CHECK(Row()["guild_mark"].String() == "Myth");
    CHECK(Do("CanReceiveGuildRankReward").isSuccess);
    const double before = Held(guildCoin);
    CHECK(Do("ReceivePrevRankReward").returnValue[0]["rewardItemAmount"].Number() == 1000);
    CHECK(Held(guildCoin) == before + 1000);
    CHECK(Do("ReceivePrevRankReward").errorCode == 444);

    // His own missions begin anew each week and, like all that his game counts by the week, with the year.
    const auto fulfil = [&] { return Do("AddGuildPoint", { { "missionId", 4 }, { "missionAmount", 1 } }).isSuccess; };
    for (const char* day : { "2026-12-31 23:00", "2027-01-01 00:00", "2027-01-04 00:00" }) { // a Thursday, the next day and Monday
        CAPTURE(day);
        server->Operate(std::string("clock ") + day);
        CHECK(fulfil());
        CHECK_FALSE(fulfil());
    }
    constexpr std::int64_t month = 30 * 86'400'000LL;
    utc += month;
    CHECK(fulfil());
    utc -= month; // that clock was ahead: his game has begun a new week
    CHECK(fulfil());
}

TEST_CASE_FIXTURE(Hall, "A guild has the same place in its hall as in the ranking, and none before its first points")
{
    const auto place = [this] { return Row()["guild_rank"].Integer(); };
    const auto ranked = [this] { return Ask("GameDB/GuildRank/GetMyGuildRankInfo.php", { { "guild_uid", guild.Text() } }).returnValue; };
    for (const std::size_t seat : { 0, 1 }) { // with equal points
        Play(seat);
        CHECK(Found(seat ? "Reeds" : "Lanterns") == 200);
        CHECK(place() == 0);
        CHECK(ranked().Count() == 0);
        CHECK(Do("SetGuildAttendanceInfo").isSuccess);
        CHECK(place() == static_cast<int>(seat) + 1);
        CHECK(ranked()[0]["ranking"].Integer() == place());
    }
}

TEST_CASE_FIXTURE(Hall, "Who has signed in and is expelled sees in his next guild that he has, until tomorrow")
{
    CHECK(Found("Lanterns") == 200);
    Play(1);
    CHECK(Do("JoinGuild").code == 212);
    CHECK(Do("SetGuildAttendanceInfo").isSuccess);
    Play(0);
    CHECK(Lead("GuildMemberBan", { { "member_uid", seats[1].id } }).isSuccess);
    CHECK(Do("GetTodayGuildAttendanceInfos").returnValue.Count() == 1); // and the guild keeps it
    Play(1);
    CHECK(Found("Reeds") == 200);
    CHECK(Do("SetGuildAttendanceInfo").errorCode == 453);
    CHECK(Do("GetTodayGuildAttendanceInfos").returnValue[0]["playerId"].Plain() == seats[1].id);
    server->Operate("clock 1d");
    CHECK(Do("SetGuildAttendanceInfo").isSuccess);
}

TEST_CASE_FIXTURE(Hall, "A guild's book keeps its latest lines, whatever others write into theirs")
{
    CHECK(Found("Lanterns") == 200);
    const BigInteger quiet = guild;
    CHECK(Do("SetGuildVisitorInfo", { { "body", "hello" } }).isSuccess);
    Play(1);
    CHECK(Found("Second") == 200);
    Json book;
    for (int line = 1; line <= 130; line++)
        book = Do("SetGuildVisitorInfo", { { "body", std::to_string(line) } }).returnValue;
    CHECK(book.Count() == 30);
    CHECK(book[0]["body"].String() == "101");
    CHECK(book[29]["body"].String() == "130");
    Play(0);
    guild = quiet;
    CHECK(Do("GetGuildVisitorInfo").returnValue[0]["body"].String() == "hello");
    server.reset();
    CHECK((*GameServer::Database(file).First("SELECT COUNT(*) FROM guild_book"))[0].Integer() == 101);
}

TEST_CASE_FIXTURE(Hall, "A raid keeps each member's best fight from Friday to Sunday and shares its spoils until Thursday")
{
    CHECK(Found("Lanterns") == 200);
    const auto raid = [&](const char* path, Json::Object fields = {}) { return Do((std::string("GuildRaid/") + path).c_str(), fields); };
    const int first = static_cast<int>(raid("GetGuildRaidInfo").returnValue["season_id"].Integer());
    CHECK(raid("CheckGuildRaidEnter", { { "seasonId", first } }).errorCode == 477); // Thursday
    server->Operate("clock 15h");                                                   // the first minute of Friday
    CHECK(raid("CheckGuildRaidEnter", { { "seasonId", first } }).code == 256);
    CHECK(raid("CheckGuildRaidEnter", { { "seasonId", first + 1 } }).code == 200);
    CHECK(raid("SubmitGuildRaidResult", { { "dealAmount", 5e9 } }).returnValue["player_dealAmount"].Number() == 5e9);
    CHECK(raid("SubmitGuildRaidResult", { { "dealAmount", 3e9 } }).returnValue["dealAmount_list"].String() == "5000000000");
    CHECK(raid("TakeGuildRaidReward", { { "seasonId", first + 1 } }).errorCode == 479);
    Play(1);
    CHECK(Do("JoinGuild").code == 212);
    CHECK(raid("CheckGuildRaidEnter", { { "seasonId", first + 1 } }).errorCode == 480);
    Play(0);
    CHECK(Ask("GameDB/GuildRank/GetGuildRaidRankInfos.php").returnValue[0]["point"].Number() > 0);

    server->Operate("clock 81h"); // Monday
    CHECK(raid("SubmitGuildRaidResult", { { "dealAmount", 9e9 } }).errorCode == 477);
    CHECK(Ask("GameDB/Inbox/GetPrivateInbox.php").returnValue.Count() == 1); // for the guild's place
    CHECK(raid("TakeGuildRaidReward", { { "seasonId", first + 1 } }).returnValue["rewardIds"].String().starts_with("item_guildRadeDiceBox"));
    CHECK(raid("TakeGuildRaidReward", { { "seasonId", first + 1 } }).errorCode == 474);
    CHECK(raid("GetGuildRaidHistoryInfos", { { "seasonId", first + 1 } }).returnValue["guild_raid_history_infos"].Count() == 1);
    server->Operate("clock 4d"); // the next boss
    CHECK(raid("GetGuildRaidInfo").returnValue["player_dealAmount"].Number() == 0);
}

TEST_CASE_FIXTURE(Hall, "Invented players live in their guilds and answer those who want to join")
{
    server->Operate("setting inventedPlayers 150");
    server->Operate("others");
    const Json all = Ask("GameDB/Guild/GetGuildInfos.php").returnValue;
    CHECK(all.Count() == 12);
    std::vector<std::string> closed;
    for (const Json& row : all.Items())
        if (!row["is_auto_join"].Integer())
            closed.push_back(row["guild_uid"].Plain());
    int applied = 0;
    for (const std::string& uid : closed)
        applied += Ask("GameDB/Guild/JoinGuild.php", { { "guild_uid", uid } }).code == 211;
    CHECK(applied > 1);
    server->Operate("clock 1h");
    CHECK(Do("GetMyGuildInfo").isSuccess);
    CHECK(Do("GetSubmitGuildInfos").returnValue.Count() == 0);
    REQUIRE(ReadNumber(Row()["guild_uid"].Plain(), guild));
    CHECK(Do("GetYesterdayGuildAttendanceInfos").returnValue.Count() > 1); // they have lived there before
    CHECK(Row()["guild_exp"].Integer() > 500);
    const Json book = Do("GetGuildVisitorInfo").returnValue;
    CHECK(DateTime::Parse(book[book.Count() - 1]["create_time"].String()).Date() == DateTime::Parse("2026-01-01 00:00:00")); // he is greeted
    server->Operate("clock 3d");                                                                                             // Sunday
    CHECK(Do("GetYesterdayGuildAttendanceInfos").returnValue.Count() > 1);
    CHECK(Do("GuildRaid/GetGuildRaidInfo").returnValue["participant_count"].Integer() > 0);
    server->Operate("clock 8d");
    CHECK(Do("GetGuildVisitorInfo").returnValue.Count() > 0);
    server->Operate("others");
    CHECK(Row()["member_count"].Integer() > 1); // the new ones have joined him
    CHECK(Row()["weekly_point"].Integer() > 0);

    Play(1);
    CHECK(Found("Newcomers", 0) == 200);
    server->Operate("apply last");
    const auto waiting = Lead("GetGuildWaitMemberInfos").returnValue.Count();
    CHECK(waiting >= 1);
    const auto members = [&] { return static_cast<std::size_t>(Row()["member_count"].Integer()); };
    CHECK(members() == 1);
    CHECK(Lead("ChangeGuildJoinCondition", { { "is_auto_join", 1 } }).isSuccess); // an open door keeps nobody waiting
    CHECK(members() == 1 + waiting);
    server->Operate("apply last");
    CHECK(members() == 2 + waiting);
    CHECK(Lead("GetGuildWaitMemberInfos").returnValue.Count() == 0);

    for (int i = 0; i < 20; i++)
        server->Operate("apply last");
    CHECK(Lead("ChangeGuildJoinCondition", { { "is_auto_join", 0 } }).isSuccess);
    Play(2);
    CHECK(Do("JoinGuild").errorCode == 417); // it is full
}

TEST_CASE_FIXTURE(Hall, "Invented members have this week's points from days on which they were there, as all see")
{
    server->Operate("setting inventedPlayers 30");
    server->Operate("others");
    const Json uid = Ask("GameDB/Guild/GetGuildInfos.php").returnValue[0]["guild_uid"];
    const auto ask = [&](const char* path) { return Ask(path, { { "guild_uid", uid.Plain() } }).returnValue; };
    for (const char* time : { "2026-01-05 00:08", "2026-01-07 12:00", "2026-01-12 00:08" }) { // two Mondays, and a Wednesday between them
        CAPTURE(time);
        server->Operate(std::string("clock ") + time);
        const DateTime monday = DateTime::Of(2026, 1, std::string_view(time) < "2026-01-12" ? 5 : 12);
        std::int64_t sum = 0;
        const Json told = ask("GameDB/Guild/GetGuildMemberInfos.php");
        for (const Json& member : told["guild_member_infos"].Items()) {
            CHECK((member["weekly_point"].Integer() > 0) == (DateTime::Parse(member["lastSaveTime"].String()) >= monday));
            sum += member["weekly_point"].Integer();
        }
        CHECK(ask("GameDB/Guild/GetGuildInfo.php")[0]["weekly_point"].Integer() == sum);
    }
}

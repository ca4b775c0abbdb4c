#include "data/EquipmentTables.h"
#include "data/EventTables.h"
#include "data/GrowthTables.h"
#include "data/ItemTables.h"
#include "data/MissionTables.h"
#include "data/ShopTables.h"
#include "data/SkillTables.h"
#include "server/Limits.h"
#include "server/Request.h"
#include "tests/server/TestPlayer.h"
#include <random>

// Whatever comes in, a path answers or refuses: it never breaks down, which would be told as "failed" in the log.
TEST_CASE_FIXTURE(TestPlayer, "No path breaks down over odd fields")
{
    constexpr int rounds = 8;
    const std::string_view names[] = { "CouponName", "amount", "artifactShardAmount", "artifact_part", "artifact_part_list", "artifact_uid",
        "artifact_uid_list", "attendance_type", "blockUserNickname", "body", "buff_id", "buildType", "changed_nickname", "chat", "chatId", "collection_id",
        "contentsId", "country", "day", "dealAmount", "email", "equip_type", "event_key", "flag_id", "guildUid", "guild_description", "guild_name",
        "guild_notice", "guild_uid", "idToken", "idempotencyKey", "isFastLevelUp", "isNotice", "isOfflineSave", "isReceiveToday", "is_auto_join", "itemId",
        "language", "lastSaveTime", "makeLevel", "member_uid", "missionAmount", "missionId", "nickname", "nodeAmountList", "nodeId", "nodeMaxRankList",
        "optionIndex", "optionType", "pickupItemId", "platform", "rankName", "rankWaitName", "reason", "recordDamage", "score", "seasonId", "shape_id",
        "slotIndexes", "sub_score_1", "tactics_type", "targetServerId", "target_nickname", "tryAmount", "userId", "wait_member_uid", "worldBossType" };
    const Json values[] = { {}, nullptr, true, "", "x", "1,2,x", "RankWeeklyStageInfo", "RankWeeklyStageWaitInfo", "\n", "0001-01-01 00:00:00",
        "9999-12-31 00:00:00", 0, 1, 2, 3, 5, 10, 100, -1, INT32_MAX, INT32_MIN, INT64_MAX, 0.5, 1e300, -1e300, Json::Digits("123456789012345678901234567890"),
        Json::EmptyArray(), Json::EmptyObject(), Json::Parse(R"([{"nodeId":1,"amount":-5,"maxRank":1e300},{"nodeId":1e99}])") };
    server->Operate("setting inventedPlayers 30");
    server->Operate("others");
    std::mt19937 chance;
    for (const std::string_view path : GameServer::Paths::Names()) {
        CAPTURE(path);
        REQUIRE(SignIn());
        REQUIRE(Load());
        if (!Ask("GameDB/Guild/GetMyGuildInfo.php").isSuccess) {
            server->Operate("clock 25h"); // he has left one
            SetPurse("item_dia", 1e6);
            REQUIRE(Ask("GameDB/Guild/CreateGuild.php", { { "guild_name", "Odd" }, { "is_auto_join", 0 } }).isSuccess);
        }
        const Json guild = Ask("GameDB/Guild/GetMyGuildInfo.php").returnValue[0]["guild_uid"];
        log.clear();
        for (int round = 0; round < rounds; round++) {
            using namespace NetworkAPI;
            Json fields = Object({ PlayerId, Token, DeviceId, { "guild_uid", guild.Plain() } });
            for (const std::string_view name : names)
                if (name != "guild_uid" || round % 4 == 3)
                    fields.Set(name, values[chance() % std::size(values)]);
            const std::string address = "/game/" + std::string(path);
            server->Ask(address, GameServer::Paths::Find(path)->Has(GameServer::IsPlain) ? fields.Text() : NetworkHelper::EncodeServerData(fields));
        }
        for (const std::string& line : log)
            if (line.find(" failed: ") != line.npos)
                FAIL_CHECK(line);
    }
}

TEST_CASE_FIXTURE(TestPlayer, "What others will read is one line with something in it")
{
    struct {
        const char *path, *field;
        bool isName = false;
    } cases[] = {
        { "UserDB/ChangeUserNicknameUseItem.php", "changed_nickname", true },
        { "GameDB/Guild/CreateGuild.php", "guild_name", true },
        { "GameDB/Guild/SetGuildVisitorInfo.php", "body" },
        { "ServerDB/SendChat.php", "chat" },
    };
    SetPurse("item_dia", 5000);
    SetPurse("item_nickname", 5);
    for (const auto& [path, field, isName] : cases) {
        CAPTURE(path);
        const Json guild = Ask("GameDB/Guild/GetMyGuildInfo.php").returnValue[0]["guild_uid"];
        const auto isTaken = [&](const std::string& text) {
            return Ask(path, { { field, text }, { "is_auto_join", 1 }, { "isNotice", 0 }, { "guild_uid", guild.Plain() } }).isSuccess;
        };
        for (const char* refused : { "", "  ", "two\nlines", "a\tb" })
            CHECK_FALSE(isTaken(refused));
        CHECK_FALSE(isTaken(std::string(1001, 'x')));
        CHECK(isTaken("Heroé ") != isName);
        CHECK(isTaken("Heroé"));
    }
}

TEST_CASE_FIXTURE(TestPlayer, "Whoever owns all that there is may save it at once, and goes on for years")
{
    using namespace GameServer;
    using namespace MetaInfoManager;
    constexpr std::size_t presets = 3, slotsOfRank = 8, years = 5, rowsOfYear = 1500, bytes = 130; // the last one of a row, and more than most have
    std::size_t options = slotsOfRank * metaPromotionInfos.Count(), things = 0;
    const auto add = [&](const auto&... tables) {
        const auto addTable = [&](const auto& table) {
            things += table.Count();
            for (const auto* row : table)
                if constexpr (requires { row->optionCount; })
                    options += static_cast<std::size_t>(row->optionCount);
        };
        (addTable(tables), ...);
    };
    add(metaEquipmentInfos, metaCostumeInfos, metaSkillInfos1, metaPassiveSkillInfos1, metaPetInfos1, metaSteleInfos1, metaItemInfos, metaBookInfos,
        metaProfileInfos, metaProductInfos, metaGuideQuestInfos, metaQuestInfos, metaPromotionMissionInfos, metaEventCollectionMissionInfos);
    constexpr std::size_t small = 700; // of all other tables, some dozen rows each
    const std::size_t rows = presets * options + things + small;
    CHECK(rows <= Limits::rows);
    CHECK(static_cast<std::int64_t>((rows + years * rowsOfYear) * (Limits::eachRow + bytes)) <= Limits::kept);
}

TEST_CASE_FIXTURE(TestPlayer, "What no game sends or keeps is refused before anybody waits for it")
{
    using namespace GameServer;
    REQUIRE(Load());
    const auto save = [&](std::size_t first, std::size_t count, const Json::Object& more = {}) {
        Json::Array rows;
        for (std::size_t i = 0; i < count; i++) {
            Json::Object row{ { "itemId", static_cast<std::int64_t>(first + i) } };
            row.insert(row.end(), more.begin(), more.end());
            rows.push_back(std::move(row));
        }
        return Ask("GameDB/UpdateAllDatas.php", { { "User_ItemInfo", Json::Object{ { "serverData", std::move(rows) } } } }).isSuccess;
    };
    CHECK_FALSE(save(0, Limits::rows + 1));
    CHECK_FALSE(save(0, 1, Json::Object(Limits::members, { "column", 1 })));
    CHECK_FALSE(save(0, 1, { { "text", std::string(Limits::text + 1, 'x') } }));
    CHECK_FALSE(Ask("GameDB/Conquest/GetConquestGuildNodeRanks.php", { { "guildUid", 1 }, { "nodeMaxRankList", Json::Array(Limits::list + 1) } }).isSuccess);
    CHECK(save(0, Limits::rows));
    std::size_t kept = Limits::rows;
    while (save(kept, 100, { { "text", std::string(1000, 'x') } }))
        kept += 100;
    CHECK(Rows("User_ItemInfo").Count() == kept);
    CHECK(kept < 15'000);
    CHECK(save(0, 100)); // what he has may still change
}

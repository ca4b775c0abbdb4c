#include "data/GuildRules.h"
#include "engine/Format.h"
#include "network/SavedText.h"
#include "server/Accounts.h"
#include "server/Guilds.h"
#include "server/Jobs.h"
#include "server/Mail.h"
#include "server/PlayerRows.h"
#include "server/Settings.h"
#include <algorithm>

using namespace GameServer;
using namespace GameServer::Guilds;

// One boss for all members, from Friday to Sunday. Of each the best fight counts; until Thursday the guild's spoils can be taken.

int Guilds::RaidSeason(DateTime time) { return static_cast<int>((time.DayNumber() + 3) / 7); } // turns on Friday
static DateTime BeginOfSeason(int season) { return DateTime{ (std::int64_t{ season } * 7 - 3) * TimeSpan::day }; }
static bool IsRaidDay(DateTime time) { return time.DayOfWeek() >= Weekday::Friday; }

void Guilds::Raid(Database& database, DateTime time, std::int64_t player, std::int64_t guild, int season, double damage)
{
    database.Run("INSERT INTO guild_raids (season, player, guild, damage, time) VALUES (?, ?, ?, ?, ?) "
                 "ON CONFLICT DO UPDATE SET damage = excluded.damage, time = excluded.time WHERE excluded.damage > damage",
        season, player, guild, damage, time);
}

namespace {
std::vector<double> Damages(Database& database, DateTime now, std::int64_t guild, int season)
{
    std::vector<double> damages;
    for (const SqlRow& row : database.All("SELECT damage FROM guild_raids WHERE season = ? AND guild = ? AND time <= ? ORDER BY time", season, guild, now))
        damages.push_back(row[0].Number());
    return damages;
}
Json State(const Request& request, std::int64_t guild)
{
    const int season = RaidSeason(request.now);
    const std::vector<double> damages = Damages(request.database, request.now, guild, season);
    double total = 0;
    for (const double damage : damages)
        total += damage;
    const auto own =
        request.database.First("SELECT damage, is_paid FROM guild_raids WHERE season = ? AND player = ? AND guild = ?", season, request.player.id, guild);
    return Json::Object{ { "season_id", season }, { "dealAmount_list", SavedText::WriteList(damages, ",") }, { "total_dealAmount", total },
        { "player_dealAmount", own ? (*own)[0].Number() : 0.0 }, { "is_taken_reward", own ? (*own)[1].Integer() : 0 },
        { "participant_count", static_cast<std::int64_t>(damages.size()) } };
}
Reply GetGuildRaidInfo(const Request& request) { return State(request, Own(request).guild); }

Reply GetGuildRaidHistoryInfos(const Request& request)
{
    Json list = Json::EmptyArray();
    const auto fights =
        request.database.All("SELECT player, damage, time FROM guild_raids WHERE season = ? AND guild = ? AND time <= ? ORDER BY damage DESC, time",
            request.Integer("seasonId"), Own(request).guild, request.now);
    for (const SqlRow& row : fights) {
        Json entry = Accounts::Face(request.database, row[0].Integer());
        entry.Set("dealAmount", row[1].Number());
        entry.Set("update_time", row[2].Text());
        list.Add(std::move(entry));
    }
    return Json(Json::Object{ { "guild_raid_history_infos", std::move(list) } });
}

Reply CheckGuildRaidEnter(const Request& request)
{
    constexpr int otherSeason = 256, notToday = 477, joinedLately = 480;
    const Membership own = Own(request);
    const int season = RaidSeason(request.now);
    if (request.Integer("seasonId") != season)
        return Reply({}, otherSeason);
    const bool isAlwaysOpen = ServerSetting(request.database, "isRaidAlwaysOpen").Bool();
    if (!isAlwaysOpen && !IsRaidDay(request.now))
        throw Refusal("there is no raid today", notToday);
    if (!isAlwaysOpen && own.joined >= BeginOfSeason(season))
        throw Refusal("he joined after the season had begun", joinedLately);
    return {};
}

// A fight that began before midnight counts, too, and so does one that is over in the first minute of Friday.
bool MayReport(const Request& request)
{
    constexpr double reserve = 60;
    double longest = 0;
    for (const MetaContentsInfo* row : MetaInfoManager::metaContentsInfos)
        if (row->contentsType == ContentsType::GuildRaid)
            longest = std::max<double>(longest, row->limitSecond);
    const DateTime begun = request.now - TimeSpan::Seconds(longest + reserve);
    return IsRaidDay(request.now) || IsRaidDay(begun) || ServerSetting(request.database, "isRaidAlwaysOpen").Bool();
}
Reply SubmitGuildRaidResult(const Request& request)
{
    constexpr int notTaken = 471, notToday = 477;
    const std::int64_t guild = Own(request).guild;
    const double damage = request.Number("dealAmount");
    if (!MayReport(request) || damage < 0)
        throw Refusal("this fight doesn't count", damage < 0 ? notTaken : notToday);
    Raid(request.database, request.now, request.player.id, guild, RaidSeason(request.now), damage);
    return State(request, guild);
}

Reply TakeGuildRaidReward(const Request& request)
{
    constexpr int noRecord = 473, hasTaken = 474, notToday = 479;
    const std::int64_t guild = Own(request).guild;
    const int season = RaidSeason(request.now);
    if (IsRaidDay(request.now) || request.Integer("seasonId") != season)
        throw Refusal("spoils are shared from Monday to Thursday", notToday);
    const auto own = request.database.First(
        "SELECT is_paid FROM guild_raids WHERE season = ? AND player = ? AND guild = ? AND damage > 0", season, request.player.id, guild);
    if (!own || (*own)[0].Integer())
        throw Refusal(own ? "he has had his share" : "he took no part", own ? hasTaken : noRecord);
    const auto* row = GuildRules::FindRaidReward(GuildRules::CountDefeats(Damages(request.database, request.now, guild, season)));
    const ItemAmounts goods = JoinAmounts(row->rewardIds, row->rewardAmounts);
    request.database.Run("UPDATE guild_raids SET is_paid = 1 WHERE season = ? AND player = ?", season, request.player.id);
    PlayerRows(request.database, request.player).AddItems(goods);
    const GoodsText text = Write(goods);
    return Json(Json::Object{ { "rewardIds", text.items }, { "rewardAmounts", text.amounts } });
}

// --- the guilds' ranking ---------------------------------------------------------------------------------------------

struct Place {
    std::int64_t guild;
    int defeats;
};
std::vector<Place> Places(Database& database, DateTime now, int season)
{
    std::vector<Place> places;
    for (const SqlRow& row : database.All("SELECT DISTINCT r.guild FROM guild_raids r JOIN guilds g ON g.id = r.guild WHERE season = ?", season))
        if (const int defeats = GuildRules::CountDefeats(Damages(database, now, row[0].Integer(), season)))
            places.push_back({ row[0].Integer(), defeats });
    std::ranges::stable_sort(places, std::greater(), &Place::defeats);
    return places;
}
Json RaidRanks(const Request& request, std::int64_t only)
{
    constexpr std::size_t most = 100;
    Json list = Json::EmptyArray();
    const std::vector<Place> places = Places(request.database, request.now, RaidSeason(request.now));
    for (std::size_t i = 0; i < places.size(); i++)
        if (only ? places[i].guild == only : i < most)
            list.Add(RankRow(request.database, places[i].guild, static_cast<std::int64_t>(i) + 1, places[i].defeats));
    return list;
}
Reply GetGuildRaidRankInfos(const Request& request) { return RaidRanks(request, 0); }
Reply GetMyGuildRaidRankInfo(const Request& request) { return RaidRanks(request, Own(request).guild); }

// What a place is worth comes by mail to all who fought.
void RewardPlaces(Database& database, DateTime due)
{
    const int season = RaidSeason(due);
    const std::vector<Place> places = Places(database, due, season);
    for (const MetaGuildRankRewardInfo* row : MetaInfoManager::metaGuildRaidBossRankRewardInfos)
        for (int rank = row->startRank; rank <= std::min(row->endRank, static_cast<int>(places.size())); rank++) {
            const auto fighters = database.All(
                "SELECT player FROM guild_raids WHERE season = ? AND guild = ? AND damage > 0", season, places[static_cast<std::size_t>(rank) - 1].guild);
            for (const SqlRow& member : fighters)
                Send(database, due,
                    { .player = member[0].Integer(),
                        .title = "mail_guildRaid_title",
                        .body = "mail_guildRaid_body",
                        .goods = { { row->rewardItemId, row->rewardItemAmount } },
                        .cause = Format("guildRaid {0} {1}", season, member[0].Integer()) });
        }
}
const Jobs jobs{ { "guildRaid", { .weekday = Weekday::Monday, .minute = 10 }, &RewardPlaces } };

const Paths paths{
    { "GameDB/Guild/GuildRaid/GetGuildRaidInfo.php", &GetGuildRaidInfo, MayRepeat },
    { "GameDB/Guild/GuildRaid/GetGuildRaidHistoryInfos.php", &GetGuildRaidHistoryInfos, MayRepeat },
    { "GameDB/Guild/GuildRaid/CheckGuildRaidEnter.php", &CheckGuildRaidEnter, MayRepeat },
    { "GameDB/Guild/GuildRaid/SubmitGuildRaidResult.php", &SubmitGuildRaidResult },
    { "GameDB/Guild/GuildRaid/TakeGuildRaidReward.php", &TakeGuildRaidReward },
    { "GameDB/GuildRank/GetGuildRaidRankInfos.php", &GetGuildRaidRankInfos, MayRepeat },
    { "GameDB/GuildRank/GetMyGuildRaidRankInfo.php", &GetMyGuildRaidRankInfo, MayRepeat },
};
}

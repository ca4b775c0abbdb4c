#include "data/JsonUtils.h"
#include "data/MissionTables.h"
#include "engine/Utf8.h"
#include "network/EventRequests.h"
#include "server/Accounts.h"
#include "server/Operator.h"
#include "server/PlayerRows.h"
#include "server/Ranks.h"
#include "server/Settings.h"
#include "server/Words.h"
#include <map>

using namespace GameServer;

static const SqlTables tables{ "social",
    {
        // Numbers are never used again: clients pass over lines below the last one they saw.
        "CREATE TABLE chat (id INTEGER PRIMARY KEY AUTOINCREMENT, player INTEGER, line TEXT, notice INTEGER)",
        "CREATE TABLE reports (id INTEGER PRIMARY KEY AUTOINCREMENT, time TEXT, reporter INTEGER, nickname TEXT, chat INTEGER, reason TEXT)",
        "CREATE TABLE used_coupons (player INTEGER, name TEXT, PRIMARY KEY (player, name)) WITHOUT ROWID",
        "ALTER TABLE chat ADD COLUMN time TEXT NOT NULL DEFAULT '2000-01-01 00:00:00'",
    } };

namespace {
// --- chat ------------------------------------------------------------------------------------------------------------

// The game's own notices are made of text ids alone: "_myth_weapon_[_weapon_21_name_]".
bool IsNotice(std::string_view line)
{
    bool isInside = false, hasId = false;
    for (std::string_view left = line; !left.empty();) {
        const char32_t letter = Utf8::TakeLetter(left);
        if (letter == U'[' || letter == U']')
            isInside = false;
        else if (!Utf8::IsWordLetter(letter) || (!isInside && letter != U'_'))
            return false;
        else
            isInside = hasId = true;
    }
    return hasId;
}

// Of all that was ever said the latest lines stay, and those that somebody has reported.
void AddLine(Database& database, DateTime now, std::int64_t player, const std::string& line, std::int64_t isNotice = 0)
{
    constexpr int kept = 10'000;
    database.Run("INSERT INTO chat (player, line, notice, time) VALUES (?, ?, ?, ?)", player, line, isNotice, now);
    database.Run("DELETE FROM chat WHERE id <= ? AND id NOT IN (SELECT chat FROM reports)", database.LastId() - kept);
}

Reply SendChat(const Request& request)
{
    constexpr int most = 1000; // letters
    const std::string line = request.Text("chat");
    if (!IsReadable(line, most) || (request.Integer("isNotice") > 0 && !IsNotice(line)))
        throw Refusal("this is no line to chat with");
    AddLine(request.database, request.now, request.player.id, line, request.Integer("isNotice"));
    return {};
}

// An invented player says the next of the written lines. Empty: there is nobody who could speak.
std::string SayNext(Database& database, DateTime now)
{
    const auto& lines = ReadWords("chat.tsv");
    const auto last = database.First("SELECT id FROM chat ORDER BY id DESC LIMIT 1");
    const std::int64_t number = last ? (*last)[0].Integer() : 0;
    const auto speaker = database.First("SELECT player FROM others ORDER BY (place * 37 + ?1) % (SELECT COUNT(*) + 1 FROM others) LIMIT 1", number * 11);
    if (!speaker || lines.empty())
        return {};
    const std::string& line = lines[static_cast<std::size_t>(number) % lines.size()].at(ServerSetting(database, "language").String());
    AddLine(database, now, (*speaker)[0].Integer(), line);
    return Accounts::Nickname(database, (*speaker)[0].Integer()) + ": " + line;
}

// So that whoever is alone sees the chat in use: the first one on a new server finds a talk under way, and a long silence is broken.
void KeepTalking(Database& database, DateTime now)
{
    constexpr TimeSpan silence{ 5 * TimeSpan::minute };
    constexpr int talk = 12; // lines
    const auto last = database.First("SELECT time FROM chat ORDER BY id DESC LIMIT 1");
    for (int left = !last ? talk : now - silence >= (*last)[0].Time() ? 1 : 0; left > 0; left--)
        SayNext(database, now);
}

// With the names and titles that the senders have now.
Reply ReceiveChat(const Request& request)
{
    constexpr int most = 200;
    KeepTalking(request.database, request.now);
    Json lines = Json::EmptyArray();
    std::map<std::int64_t, Json> senders;
    for (const SqlRow& row :
        request.database.All("SELECT id, player, line, notice FROM chat WHERE id > ? ORDER BY id DESC LIMIT ?", request.Integer("chatId"), most)) {
        Json& sender = senders[row[1].Integer()];
        if (sender.IsMissing()) {
            sender = Accounts::Face(request.database, row[1].Integer());
            sender.Set("rank", Ranks::Place(request.database, "RankWeeklyStageInfo", row[1].Integer()));
        }
        Json line = sender;
        line.Set("chatId", row[0].Integer());
        line.Set("chat", row[2].Text());
        line.Set("isNotice", row[3].Integer());
        lines.Add(line);
    }
    return lines;
}

Reply ReportUser(const Request& request)
{
    request.database.Run("INSERT INTO reports (time, reporter, nickname, chat, reason) VALUES (?, ?, ?, ?, ?)", request.now, request.player.id,
        request.Text("nickname"), request.Integer("chatId"), request.Text("reason"));
    return {};
}

Reply RemoveBlockInfo(const Request& request)
{
    const Json key = Json::Object{ { "blockUserNickname", request.Text("blockUserNickname") } };
    PlayerRows(request.database, request.player).Remove("User_BlockInfo", key);
    return {};
}

std::string Say(Database& database, DateTime now, const Arguments&)
{
    const std::string said = SayNext(database, now);
    return said.empty() ? throw std::invalid_argument("there is nobody who could speak") : said;
}
const OperatorCommands commands{ { "say", ": an invented player says the next line in the chat", &Say } };

// --- other players ---------------------------------------------------------------------------------------------------

// What somebody wears in the preset that he fights with.
Json Worn(const PlayerRows& rows, const WornKind& kind, const Json& preset)
{
    const Json places = rows.Find(kind.places, preset);
    Json worn = Json::EmptyArray();
    for (int place = 0; place < kind.count; place++)
        if (Json piece = rows.Find(kind.table, Json::Object{ { std::string(kind.key), places[kind.place + std::to_string(place + 1)].Integer(-1) } })) {
            piece.Set("slotIndex", place);
            worn.Add(std::move(piece));
        }
    return worn;
}

Reply GetUserProfile(const Request& request)
{
    const auto found = request.database.First("SELECT id, game_server FROM accounts WHERE nickname = ?", request.Text("target_nickname"));
    if (!found)
        throw Refusal("notExistUser"); // he has another name by now, or is gone
    const PlayerRows rows(request.database, { .id = (*found)[0].Integer(), .gameServer = static_cast<int>((*found)[1].Integer()) });
    const Json player = rows.Find("User_PlayerInfo", Json::EmptyObject()), face = Accounts::Face(request.database, (*found)[0].Integer());
    const Json preset = Json::Object{ { "preset", player["currentTacticsPreset"].Integer() } };
    Json profile = Json::Object{ { "nickname", face["nickname"] }, { "guild_name", face["guild_name"] },
        { "player_stage", player["currentHighLevel"].Integer() }, { "player_level", player["level"].Integer() }, { "exp", player["exp"].Number() },
        { "combat_score", player["combat_point"].Number() } };
    Json parts = Json::EmptyArray(); // the title first
    for (const char* part : { "equipTitleId", "equipIconId", "equipFrameId" })
        parts.Add(Json::Object{ { "profile_type", static_cast<int>(parts.Count()) }, { "profile_id", player[part].Integer(-1) } });
    profile.Set("profile", parts);
    for (const WornKind& kind : wornKinds)
        profile.Set(kind.name, Worn(rows, kind, preset));

    const Json costume = rows.Find("User_CostumeEquipInfo", preset);
    profile.Set("costume", costume ? Json(Json::Array{ costume }) : Json::EmptyArray());
    const Json guardian =
        rows.Find("User_GuardianInfo", Json::Object{ { "guardianId", rows.Find("User_GuardianEquipInfo", preset)["guardianId"].Integer(-1) } });
    profile.Set("guardian", guardian ? guardian : Json(Json::Object{ { "guardianId", -1 }, { "level", 0 } }));

    Json equipment = Json::EmptyArray();
    for (int type = 0; type < enumCount<EquipType>; type++)
        if (const Json place = rows.Find("User_EquipInfo", Json::Object{ { "equip_type", type } }))
            if (const Json item = rows.Find("User_EquipmentItemInfo", Json::Object{ { "equipType", type }, { "itemId", place["curr_equip_id"].Integer(-1) } }))
                equipment.Add(item);
    profile.Set("equipment", equipment);
    return profile;
}

// --- coupons ---------------------------------------------------------------------------------------------------------

Reply UseCoupon(const Request& request)
{
    enum { Unknown = 1, Used = 2, Expired = 3 };
    const std::string name = request.Text("CouponName");
    for (const Json& coupon : ServerSetting(request.database, "coupons").Items()) {
        if (coupon["name"].String() != name)
            continue;
        if (request.now > DateTime::Parse(coupon["ends"].String()))
            throw Refusal("the coupon has expired", Expired);
        if (!request.database.Run("INSERT OR IGNORE INTO used_coupons VALUES (?, ?)", request.player.id, name))
            throw Refusal("the player has used the coupon", Used);
        std::vector<Name> ids;
        for (const std::string& id : JsonUtils::GetStringList(coupon, "rewardIds"))
            ids.emplace_back(id);
        PlayerRows(request.database, request.player).AddItems(JoinAmounts(ids, JsonUtils::GetDoubleList(coupon, "rewardAmounts")));
        return Json(Json::Object{ { "rewardIds", coupon["rewardIds"] }, { "rewardAmounts", coupon["rewardAmounts"] } });
    }
    throw Refusal("there is no such coupon", Unknown);
}

// --- the first days --------------------------------------------------------------------------------------------------

Json NewbieDays(const Request& request, int type)
{
    Json days = Json::EmptyArray();
    for (const Json& row : PlayerRows(request.database, request.player).Of("User_AttendanceNewbieInfo").Items())
        if (row["attendance_type"].Integer() == type)
            days.Add(row);
    return days;
}

Reply GetNewbieAttendance(const Request& request) { return NewbieDays(request, request.Integer("attendance_type")); }

// Day after day, one on each day of the calendar.
Reply SetNewbieAttendance(const Request& request)
{
    constexpr int type = NetworkAPI::newbieAttendance;
    const int day = request.Integer("day");
    if (request.Integer("attendance_type") != type)
        throw Refusal("there are no such days");
    const Json taken = NewbieDays(request, type);
    const auto last = static_cast<int>(taken.Count());
    const bool hasTakenToday = last > 0 && DateTime::Parse(taken[taken.Count() - 1]["update_time"].String()).Date() == request.now.Date();
    if (day == last && hasTakenToday)
        return taken;
    if (day != last + 1 || hasTakenToday)
        throw Refusal("day " + std::to_string(day) + " can't be taken now");
    PlayerRows(request.database, request.player)
        .Merge("User_AttendanceNewbieInfo",
            Json::Object{
                { "attendance_type", type }, { "day", day }, { "isReceiveToday", request.Integer("isReceiveToday") }, { "update_time", request.now.Text() } });
    for (const MetaAttendanceNewbieInfo* row : MetaInfoManager::metaAttendanceNewbieInfos)
        if (row->day == day)
            PlayerRows(request.database, request.player).AddItems({ { row->rewardItemId, row->rewardItemAmount } });
    return NewbieDays(request, type);
}

const Paths paths{
    { "ServerDB/SendChat.php", &SendChat, ShowsTrouble },
    { "GameDB/Server/GetUserProfile.php", &GetUserProfile, MayRepeat },
    { "ServerDB/ReceiveChat.php", &ReceiveChat, MayRepeat | ForAnybody | IsPlain },
    { "ServerDB/ReportUser.php", &ReportUser },
    { "GameDB/RemoveBlockInfo.php", &RemoveBlockInfo, MayRepeat },
    { "UserDB/Coupon/UseCoupon.php", &UseCoupon, ShowsTrouble },
    { "GameDB/Attendnace/GetNewbieAttendanceInfo.php", &GetNewbieAttendance, MayRepeat },
    { "GameDB/Attendnace/SetNewbieAttendanceInfo.php", &SetNewbieAttendance },
};
}

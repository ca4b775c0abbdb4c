#include "server/Accounts.h"
#include "server/PlayerRows.h"
#include "server/Settings.h"

using namespace GameServer;

static const SqlTables tables{ "social", {
    // Numbers are never used again: clients pass over lines below the last one they saw.
    "CREATE TABLE chat (id INTEGER PRIMARY KEY AUTOINCREMENT, player INTEGER, line TEXT, notice INTEGER)",
    "CREATE TABLE reports (id INTEGER PRIMARY KEY AUTOINCREMENT, time TEXT, reporter INTEGER, nickname TEXT, chat INTEGER, reason TEXT)",
    "CREATE TABLE used_coupons (player INTEGER, name TEXT, PRIMARY KEY (player, name)) WITHOUT ROWID",
} };

namespace {
// --- chat ------------------------------------------------------------------------------------------------------------

Reply SendChat(const Request& request)
{
    constexpr std::size_t most = 2000; // bytes
    const std::string line = request.Text("chat");
    if (line.empty() || line.size() > most)
        throw Refusal("this is no line to chat with");
    request.database.Run("INSERT INTO chat (player, line, notice) VALUES (?, ?, ?)", request.player.id, line, request.Integer("isNotice"));
    return {};
}

// With the names and titles that the senders have now.
Reply ReceiveChat(const Request& request)
{
    constexpr int most = 200;
    Json lines = Json::EmptyArray();
    for (const SqlRow& row : request.database.All("SELECT id, player, line, notice FROM chat WHERE id > ? ORDER BY id DESC LIMIT ?", request.Integer("chatId"), most)) {
        Json line = Accounts::Face(request.database, row[1].Integer());
        line.Set("chatId", row[0].Integer());
        line.Set("chat", row[2].Text());
        line.Set("isNotice", row[3].Integer());
        line.Set("rank", 0);
        lines.Add(line);
    }
    return lines;
}

Reply ReportUser(const Request& request)
{
    request.database.Run("INSERT INTO reports (time, reporter, nickname, chat, reason) VALUES (?, ?, ?, ?, ?)",
                         request.now, request.player.id, request.Text("nickname"), request.Integer("chatId"), request.Text("reason"));
    return {};
}

Reply RemoveBlockInfo(const Request& request)
{
    const Json key = Json::Object{ { "blockUserNickname", request.Text("blockUserNickname") } };
    PlayerRows(request.database, request.player).Remove(*FindPlayerTable("User_BlockInfo"), key);
    return {};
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
    const int type = request.Integer("attendance_type"), day = request.Integer("day");
    const Json taken = NewbieDays(request, type);
    const auto last = static_cast<int>(taken.Count());
    const bool hasTakenToday = last > 0 && DateTime::Parse(taken[taken.Count() - 1]["update_time"].String()).Date() == request.now.Date();
    if (day == last && hasTakenToday)
        return taken;
    if (day != last + 1 || hasTakenToday)
        throw Refusal("day " + std::to_string(day) + " can't be taken now");
    PlayerRows(request.database, request.player).Merge(*FindPlayerTable("User_AttendanceNewbieInfo"),
        Json::Object{ { "attendance_type", type }, { "day", day }, { "isReceiveToday", request.Integer("isReceiveToday") }, { "update_time", request.now.Text() } });
    return NewbieDays(request, type);
}

const Paths paths{
    { "ServerDB/SendChat.php", &SendChat, ShowsTrouble },
    { "ServerDB/ReceiveChat.php", &ReceiveChat, MayRepeat | ForAnybody | IsPlain },
    { "ServerDB/ReportUser.php", &ReportUser },
    { "GameDB/RemoveBlockInfo.php", &RemoveBlockInfo, MayRepeat },
    { "UserDB/Coupon/UseCoupon.php", &UseCoupon, ShowsTrouble },
    { "GameDB/Attendnace/GetNewbieAttendanceInfo.php", &GetNewbieAttendance, MayRepeat },
    { "GameDB/Attendnace/SetNewbieAttendanceInfo.php", &SetNewbieAttendance },
};
}

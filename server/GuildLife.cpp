#include "engine/Format.h"
#include "server/Accounts.h"
#include "server/Guilds.h"
#include "server/Jobs.h"
#include "server/Mail.h"
#include "server/Operator.h"
#include "server/PlayerRows.h"
#include "server/Words.h"
#include <random>

using namespace GameServer;

// What the invented players do in guilds. Each night their day is laid out; it becomes visible as its hours come.
namespace {
constexpr const char* real = "SELECT id FROM accounts WHERE user_id IS NOT NULL";

DateTime SomeTime(std::mt19937& chance, DateTime from, int days = 1) { return from + TimeSpan::Seconds(chance() % static_cast<unsigned>(days * 86400)); }

void SpendDay(Database& database, DateTime day, std::int64_t player, std::int64_t guild)
{
    std::mt19937 chance(static_cast<std::uint32_t>(player * 1000 + day.DayNumber()));
    const auto zeal = static_cast<unsigned>(40 + player * 37 % 55); // percent of the days on which he comes
    if (chance() % 100 < zeal)
        Guilds::CheckIn(database, SomeTime(chance, day), player, guild);
    if (chance() % 100 < zeal)
        Guilds::AddPoints(database, player, guild, 10 * static_cast<int>(1 + chance() % 6), 0);
    if (day.DayOfWeek() == Weekday::Friday && chance() % 100 < zeal) {
        const Json rows = PlayerRows(database, Accounts::Find(database, std::to_string(player))).Of("User_PlayerInfo");
        const double strength = rows.Count() ? rows[0]["combat_point"].Number() : 0;
        Guilds::Raid(database, SomeTime(chance, day, 3), player, guild, Guilds::RaidSeason(day), std::floor(strength * (15 + chance() % 10)));
    }
}

// A line in the guests' book now and then.
void Write(Database& database, DateTime day, std::int64_t guild)
{
    constexpr unsigned pause = 3; // days
    std::mt19937 chance(static_cast<std::uint32_t>(guild * 1000 + day.DayNumber()));
    const auto author = database.First("SELECT m.player, a.country FROM guild_members m JOIN others o ON o.player = m.player JOIN accounts a ON a.id = m.player WHERE m.guild = ? ORDER BY (m.player * ?) % 97 LIMIT 1",
                                       guild, day.DayNumber());
    if (!author || chance() % pause)
        return;
    const auto lines = ReadWords("visitors.tsv");
    database.Run("INSERT INTO guild_book (guild, player, body, time) VALUES (?, ?, ?, ?)", guild, (*author)[0].Integer(), lines[chance() % lines.size()].at((*author)[1].Text()), SomeTime(chance, day));
}

std::int64_t Apply(Database& database, DateTime time, std::int64_t guild)
{
    const auto applicant = database.First("SELECT player FROM others WHERE player NOT IN (SELECT player FROM guild_members) AND player NOT IN (SELECT player FROM guild_applications) ORDER BY place DESC LIMIT 1");
    if (applicant)
        database.Run("INSERT INTO guild_applications VALUES (?, ?, ?)", (*applicant)[0].Integer(), guild, time);
    return applicant ? (*applicant)[0].Integer() : 0;
}

void EachDay(Database& database, DateTime due)
{
    const DateTime day = due.Date();
    for (const SqlRow& row : database.All("SELECT player, guild FROM guild_members WHERE player IN (SELECT player FROM others)"))
        SpendDay(database, day, row[0].Integer(), row[1].Integer());
    for (const SqlRow& guild : database.All("SELECT id FROM guilds"))
        Write(database, day, guild[0].Integer());
    // Somebody finds the way to those who were founded by real players.
    for (const SqlRow& row : database.All(Format("SELECT guild FROM guild_members WHERE role = 3 AND player IN ({0}) AND guild NOT IN (SELECT guild FROM guild_applications)", real))) {
        std::mt19937 chance(static_cast<std::uint32_t>(row[0].Integer() * 1000 + day.DayNumber()));
        if (chance() % 2)
            Apply(database, SomeTime(chance, day), row[0].Integer());
    }
}

// Invented masters answer whoever has asked them, mostly with yes.
void Answer(Database& database, DateTime due)
{
    constexpr std::int64_t refusals = 5; // one of so many
    for (const SqlRow& row : database.All("SELECT player, guild FROM guild_applications WHERE time <= ? AND guild IN (SELECT guild FROM guild_members WHERE role = 3 AND player IN (SELECT player FROM others)) ORDER BY time", due)) {
        const std::int64_t player = row[0].Integer(), guild = row[1].Integer();
        if (Guilds::Of(database, player).guild)
            continue; // another one was quicker
        bool isAccepted = (player + guild * 3 + due.DayNumber()) % refusals != 0;
        try {
            if (isAccepted)
                Guilds::Join(database, due, player, guild);
        } catch (const Refusal&) { // it is full by now
            isAccepted = false;
        }
        database.Run("DELETE FROM guild_applications WHERE player = ? AND guild = ?", player, guild);
        const std::string letter = isAccepted ? "mail_guildAccepted" : "mail_guildRefused";
        Send(database, due, { .player = player, .title = letter + "_title", .body = letter + "_body" });
    }
}
const Jobs jobs{ { "guildLife", { .minute = 2 }, &EachDay, true }, { "guildAnswers", { .minute = 30, .isHourly = true }, &Answer } };

std::string SendApplicant(Database& database, DateTime now, const Arguments& arguments)
{
    const Player master = Accounts::Find(database, arguments.Text(0, "last"));
    const std::int64_t guild = Guilds::Of(database, master.id).guild;
    if (!guild)
        throw std::invalid_argument("he has no guild");
    const std::int64_t applicant = Apply(database, now, guild);
    if (!applicant)
        throw std::runtime_error("nobody is free");
    return Accounts::Nickname(database, applicant) + " applies to the guild of " + Accounts::Nickname(database, master.id);
}
const OperatorCommands commands{ { "apply", "[PLAYER]: somebody wants to join his guild", &SendApplicant } };
}

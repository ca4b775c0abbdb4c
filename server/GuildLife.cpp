#include "data/GuildRules.h"
#include "engine/Format.h"
#include "server/Accounts.h"
#include "server/Guilds.h"
#include "server/Jobs.h"
#include "server/Operator.h"
#include "server/Others.h"
#include "server/PlayerRows.h"
#include "server/Words.h"
#include <algorithm>
#include <random>
#include <span>

using namespace GameServer;

// What the invented players do in guilds. Who has been there counts as soon as that hour is over. Fights and the book's lines are laid out
// before and become visible as their time comes.
namespace {
constexpr const char* real = "SELECT id FROM accounts WHERE user_id IS NOT NULL";

// They look in before work, at noon and most of all in the evening, the last ones an hour before midnight: a week may end then. The raid is an
// evening's affair.
constexpr int usualHours[] = { 7, 8, 8, 12, 17, 18, 19, 20, 20, 21, 21, 22, 22 }, raidHours[] = { 20, 21, 21, 21, 22 };
DateTime SomeTime(std::mt19937& chance, DateTime day, std::span<const int> hours = usualHours)
{
    // In the second half: whoever is seen when the hour is over was there a moment ago.
    return day + TimeSpan::Seconds((hours[chance() % hours.size()] + 0.5) * 3600 + chance() % 1800);
}

// Whoever comes fulfils missions, and on a Friday he means to fight the raid.
void Visit(Database& database, DateTime from, DateTime until, std::int64_t player, std::int64_t guild)
{
    const DateTime day = from.Date();
    std::mt19937 chance(static_cast<std::uint32_t>(player * 1000 + day.DayNumber()));
    const auto zeal = static_cast<unsigned>(40 + player * 37 % 55); // percent of the days on which he comes
    const bool comes = chance() % 100 < zeal;
    const DateTime time = SomeTime(chance, day);
    if (!comes || time < from || time >= until || !Guilds::CheckIn(database, time, player, guild))
        return;
    Guilds::AddPoints(database, player, guild, 10 * static_cast<int>(1 + chance() % 6), 0);
    if (day.DayOfWeek() == Weekday::Friday) {
        const Json rows = PlayerRows(database, Accounts::Find(database, std::to_string(player))).Of("User_PlayerInfo");
        const double damage = rows.Count() ? Others::DamageAt(static_cast<int>(rows[0]["currentHighLevel"].Integer())) : 0;
        Guilds::Raid(database, SomeTime(chance, day.AddDays(chance() % 3), raidHours), player, guild, Guilds::RaidSeason(day),
            std::floor(damage * (0.5 + chance() % 10 * 0.1)));
    }
}

// --- the guests' book ------------------------------------------------------------------------------------------------

// One of the lines for this occasion, in its author's language.
void WriteLine(Database& database, DateTime time, std::int64_t guild, std::string_view occasion, const std::string& author = "true")
{
    const auto found = database.First(
        Format("SELECT m.player, a.country FROM guild_members m JOIN others o ON o.player = m.player "
               "JOIN accounts a ON a.id = m.player WHERE m.guild = ?1 AND {0} "
               "ORDER BY (m.player * ?2) % 97 LIMIT 1",
            author),
        guild, time.DayNumber());
    auto lines = ReadWords("visitors.tsv");
    std::erase_if(lines, [occasion](const auto& line) { return line.at("occasion") != occasion; });
    if (!found || lines.empty())
        return;
    const auto line = static_cast<std::size_t>(guild * 7 + time.DayNumber() + time.Minute()) % lines.size();
    database.Run(
        "INSERT INTO guild_book (guild, player, body, time) VALUES (?, ?, ?, ?)", guild, (*found)[0].Integer(), lines[line].at((*found)[1].Text()), time);
}

// Somebody writes now and then, and when a raid's evening is over.
void WriteOfDay(Database& database, DateTime day, std::int64_t guild)
{
    constexpr unsigned pause = 3; // days
    std::mt19937 chance(static_cast<std::uint32_t>(guild * 1000 + day.DayNumber()));
    const DateTime night = day.AddDays(1) - TimeSpan{ TimeSpan::hour };
    if (day.DayOfWeek() == Weekday::Saturday)
        WriteLine(database, night, guild, "raid",
            Format("m.player IN (SELECT player FROM guild_raids WHERE season = {0} AND time < '{1}')", Guilds::RaidSeason(day), night.Text()));
    else if (chance() % pause == 0)
        WriteLine(database, SomeTime(chance, day), guild, "usual");
}

std::int64_t Apply(Database& database, DateTime time, std::int64_t guild)
{
    const auto applicant = database.First(
        "SELECT player FROM others WHERE player NOT IN (SELECT player FROM guild_members) "
        "AND player NOT IN (SELECT player FROM guild_applications) ORDER BY place DESC LIMIT 1");
    if (applicant)
        database.Run("INSERT INTO guild_applications VALUES (?, ?, ?)", (*applicant)[0].Integer(), guild, time);
    return applicant ? (*applicant)[0].Integer() : 0;
}

constexpr const char* withInventedMaster = "SELECT guild FROM guild_members WHERE role = 3 AND player IN (SELECT player FROM others)";

// An invented master spends the points of each new level on one drum after the other.
void RaiseDrums(Database& database)
{
    const auto& drums = MetaInfoManager::metaGuildBuffInfos;
    const auto count = static_cast<std::int64_t>(drums.Count());
    for (const SqlRow& row : database.All(Format("SELECT id, exp FROM guilds WHERE id IN ({0})", withInventedMaster))) {
        const std::int64_t points = GuildRules::ComputeLevel(static_cast<int>(row[1].Integer()));
        for (std::int64_t turn = row[0].Integer(); const MetaGuildBuffInfo* drum : drums) // each guild begins with another one
            database.Run("REPLACE INTO guild_buffs VALUES (?, ?, ?)", row[0].Integer(), drum->id, (points + turn++ % count) / count);
    }
}
}

void Guilds::LookIn(Database& database, DateTime from, DateTime until)
{
    for (const SqlRow& row : database.All("SELECT player, guild FROM guild_members WHERE player IN (SELECT player FROM others)"))
        Visit(database, from, until, row[0].Integer(), row[1].Integer());
}
void Guilds::WriteBooks(Database& database, DateTime day)
{
    for (const SqlRow& guild : database.All("SELECT id FROM guilds"))
        WriteOfDay(database, day, guild[0].Integer());
}

void Guilds::LetIn(Database& database, DateTime now)
{
    for (const SqlRow& row :
        database.All("SELECT player, guild FROM guild_applications "
                     "WHERE time <= ? AND guild IN (SELECT id FROM guilds WHERE is_auto_join) ORDER BY time",
            now)) {
        const std::int64_t player = row[0].Integer(), guild = row[1].Integer();
        try {
            if (!Of(database, player).guild) // another one was quicker
                Accept(database, now, player, guild);
        } catch (const Refusal&) { // it is full: he waits until there is room
        }
    }
}

namespace {
constexpr JobTime answers{ .minute = 30, .isHourly = true };

void EachHour(Database& database, DateTime due)
{
    const DateTime from = due - TimeSpan{ TimeSpan::hour };
    if (std::ranges::count(usualHours, from.Hour())) // the server may have thousands of hours to make up for
        Guilds::LookIn(database, from, due);
}
void EachDay(Database& database, DateTime due)
{
    constexpr int remembered = 30; // days
    const DateTime day = due.Date();
    database.Run("DELETE FROM guild_check_ins WHERE day < ?", day.AddDays(-remembered));
    Guilds::WriteBooks(database, day);
    RaiseDrums(database);
    // Somebody finds the way to those who were founded by real players.
    for (const SqlRow& row :
        database.All(Format("SELECT guild FROM guild_members WHERE role = 3 AND player IN ({0}) "
                            "AND guild NOT IN (SELECT guild FROM guild_applications)",
            real))) {
        std::mt19937 chance(static_cast<std::uint32_t>(row[0].Integer() * 1000 + day.DayNumber()));
        if (chance() % 2)
            Apply(database, answers.After(SomeTime(chance, day)), row[0].Integer()); // so nobody is seen waiting at an open door
    }
}

// Invented masters answer whoever has asked them, mostly with yes.
void Answer(Database& database, DateTime due)
{
    Guilds::LetIn(database, due);
    constexpr std::int64_t refusals = 5; // one of so many
    for (const SqlRow& row :
        database.All(Format("SELECT player, guild FROM guild_applications WHERE time <= ? AND guild IN ({0}) ORDER BY time", withInventedMaster), due)) {
        const std::int64_t player = row[0].Integer(), guild = row[1].Integer();
        if (Guilds::Of(database, player).guild)
            continue; // another one was quicker
        bool isAccepted = (player + guild * 3 + due.DayNumber()) % refusals != 0;
        try {
            if (isAccepted)
                Guilds::Accept(database, due, player, guild);
        } catch (const Refusal&) { // it is full by now
            isAccepted = false;
        }
        if (!isAccepted)
            Guilds::Reject(database, due, player, guild);
    }
}
const Jobs jobs{ { "guildLife", { .minute = 2 }, &EachDay, true, Job::Always }, { "guildVisits", { .isHourly = true }, &EachHour, true, Job::Always },
    { "guildAnswers", answers, &Answer } };

std::string SendApplicant(Database& database, DateTime now, const Arguments& arguments)
{
    const Player master = Accounts::Find(database, arguments.Text(0, "last"));
    const std::int64_t guild = Guilds::Of(database, master.id).guild;
    if (!guild)
        throw std::invalid_argument("he has no guild");
    const std::int64_t applicant = Apply(database, now, guild);
    if (!applicant)
        throw std::runtime_error("nobody is free");
    Guilds::LetIn(database, now);
    return Format("{0} {1} the guild of {2}", Accounts::Nickname(database, applicant), Guilds::Of(database, applicant).guild ? "joins" : "applies to",
        Accounts::Nickname(database, master.id));
}
std::string Expel(Database& database, DateTime now, const Arguments& arguments)
{
    const Player member = Accounts::Find(database, arguments.Text(0, "last"));
    const Guilds::Membership in = Guilds::Of(database, member.id);
    if (!in.guild || in.role != Guilds::Plain)
        throw std::invalid_argument("he is no plain member of a guild");
    Guilds::Expel(database, now, member.id);
    return Accounts::Nickname(database, member.id) + " has no guild any more";
}
const OperatorCommands commands{ { "apply", "[PLAYER]: somebody wants to join his guild", &SendApplicant },
    { "expel", "[PLAYER]: his guild's leaders send him away", &Expel } };
}

// The last two weeks are lived day by day; what was before shows in the figures.
void Guilds::TellPast(Database& database, DateTime today)
{
    constexpr int lived = 14; // days
    database.Run(
        "UPDATE guild_members SET point = (SELECT CAST(julianday(?) - julianday(created) AS INTEGER) FROM guilds WHERE id = guild) * (8 + player * 37 % 24) "
        "WHERE player IN (SELECT player FROM others)",
        today);
    database.Run(
        Format("UPDATE guilds SET (point, exp) = (SELECT SUM(point), CAST((julianday(?) - julianday(created)) * COUNT(*) * 6.5 AS INTEGER) "
               "FROM guild_members WHERE guild = guilds.id) WHERE id IN ({0})",
            withInventedMaster),
        today);
    for (int ago = lived; ago >= 0; ago--) {
        const DateTime day = today.AddDays(-ago);
        if (day.DayOfWeek() == Weekday::Monday) { // for them alone: real players may have been there before
            database.Run("UPDATE guild_members SET weekly_point = 0 WHERE player IN (SELECT player FROM others)");
            database.Run(Format("UPDATE guilds SET weekly_point = 0, last_place = (SELECT COUNT(*) + 1 FROM guilds o WHERE o.point > guilds.point) "
                                "WHERE id IN ({0})",
                withInventedMaster));
        }
        if (ago) { // today is still to come
            LookIn(database, day, day.AddDays(1));
            WriteBooks(database, day);
        }
    }
    RaiseDrums(database);
}

// A newcomer is greeted, and an invented one greets the others.
void Guilds::Greet(Database& database, DateTime now, std::int64_t newcomer, std::int64_t guild)
{
    const bool isInvented = database.First("SELECT 1 FROM others WHERE player = ?", newcomer).has_value();
    WriteLine(database, now + TimeSpan{ 4 * TimeSpan::minute }, guild, isInvented ? "joined" : "welcome",
        Format("m.player {0} {1}", isInvented ? "=" : "<>", newcomer));
}

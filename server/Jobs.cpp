#include "server/Jobs.h"
#include "data/SummonRules.h"
#include "engine/Format.h"
#include "engine/Json.h"
#include "server/Operator.h"
#include <algorithm>
#include <stdexcept>

using namespace GameServer;

static const SqlTables tables{ "jobs",
    {
        "CREATE TABLE jobs (name TEXT PRIMARY KEY, last TEXT) WITHOUT ROWID",
        "INSERT OR IGNORE INTO jobs SELECT 'guildVisits', last FROM jobs WHERE name = 'guildLife'", // that had been one job
    } };

static std::vector<Job>& All()
{
    static std::vector<Job> jobs;
    return jobs;
}
Jobs::Jobs(std::initializer_list<Job> jobs) { All().insert(All().end(), jobs); }

DateTime JobTime::After(DateTime moment) const
{
    DateTime next = moment.Date() + TimeSpan{ hour * TimeSpan::hour + minute * TimeSpan::minute };
    if (isHourly) {
        next = DateTime{ moment.ticks - moment.ticks % TimeSpan::hour } + TimeSpan{ minute * TimeSpan::minute };
        return next > moment ? next : next + TimeSpan{ TimeSpan::hour };
    }
    const auto fits = [&] { return next > moment && (!weekday || next.DayOfWeek() == *weekday) && next.DayOfWeek() != except; };
    while (!fits())
        next = next.AddDays(1);
    return next;
}

// What was summoned for a chosen stele is paid for once its week is over, and is found by the day on which that ends: it moves with it.
static void KeepSteleSummons(Database& database, DateTime now)
{
    for (const SqlRow& row :
        database.All("SELECT player, game_server, data FROM player_rows WHERE name = 'User_SteleSelectInfo' AND data ->> '$.week_start_time' > ?", now)) {
        const Json choice = Json::Parse(row[2].Text());
        const auto keyAt = [&](DateTime end) { return SummonRules::GetStelePickupKey(choice["event_key"].String(), end); };
        database.Run("UPDATE OR IGNORE player_rows SET row_key = replace(row_key, ?3, ?4), data = replace(data, ?3, ?4) "
                     "WHERE player = ?1 AND game_server = ?2 AND name = 'User_SummonTacticsInfo' AND data ->> '$.event_key' = ?3",
            row[0], row[1], keyAt(DateTime::Parse(choice["reset_time"].String())), keyAt(now));
    }
}

// A clock that was ahead for a while has left its dates behind: what was noted then would hold up boards, medals, buildings and purchases until
// that day comes. It counts as noted now. A clock that is only set right by some minutes doesn't do the same work again.
static void ForgetFuture(Database& database, DateTime now)
{
    if (!database.First("SELECT 1 FROM jobs WHERE last > ?", now + TimeSpan{ TimeSpan::hour }))
        return;
    Database::Transaction transaction(database);
    for (const SqlRow& column : database.All(
             "SELECT m.name, c.name FROM sqlite_master m JOIN pragma_table_info(m.name) c WHERE m.type = 'table' "
             "AND c.name IN ('last', 'time', 'day', 'paid', 'started', 'since', 'joined', 'left', "
             "'rank_reward', 'attendance_reward', 'signed_in', 'sent', 'opens')"))
        database.Run(Format("UPDATE OR IGNORE {0} SET {1} = ?1 WHERE {1} > ?1", column[0].Text(), column[1].Text()), now);
    KeepSteleSummons(database, now);
    // Players' own rows: no new day would come for them, no advert, no other stele of the week, and no research or offer would end.
    constexpr struct {
        const char *table, *column, *ends;
    } noted[] = {
        { "User_ContentsTimerInfo", "prevDailyInitTime" },
        { "User_ContentsTimerInfo", "prevWeeklyInitTime" },
        { "User_ContentsTimerInfo", "prevMonthlyInitTime" },
        { "User_AttendanceNewbieInfo", "update_time" },
        { "User_PlayerInfo", "lastAdShowTime" },
        { "User_AdBuffInfo", "lastAdShowTime" },
        { "User_AjitoResearchInfo", "startTime", "endTime" },
        { "User_SpecialShopInfo", "open_special_shop_time" },
        { "User_SteleSelectInfo", "week_start_time", "reset_time" },
    };
    for (const auto& [table, column, ends] : noted)
        database.Run(Format("UPDATE player_rows SET data = json_set(data, '$.{0}', ?1, '$.{1}', ?1) WHERE name = ?2 AND data ->> '$.{0}' > ?1", column,
                         ends ? ends : column),
            now, table);
    database.Run("DELETE FROM guild_missions"); // the players' games have begun a new week, and show them open
    transaction.Commit();
}

// Its latest time that was done. A new job begins with its next one.
static DateTime LastOf(Database& database, const Job& job, DateTime now)
{
    if (const auto row = database.First("SELECT last FROM jobs WHERE name = ?", job.name))
        return (*row)[0].Time();
    const DateTime start = job.startsAtOnce ? now.AddDays(-1) : now;
    database.Run("INSERT INTO jobs VALUES (?, ?)", job.name, start);
    return start;
}

// After `last`. The first weeks of an absence settle what players had left behind, the last ones are what they find.
static DateTime NextOf(const Job& job, DateTime last, DateTime absence, DateTime now)
{
    constexpr int settled = 14, remembered = 42; // days
    DateTime next = job.time.After(last);
    if (job.noticed == Job::Latest)
        for (DateTime later; (later = job.time.After(next)) <= now;)
            next = later;
    if (job.noticed == Job::Lately && next > absence.AddDays(settled) && next < now.AddDays(-remembered))
        next = job.time.After(now.AddDays(-remembered));
    return next;
}

// The work and the note that it is done are stored together: whoever is killed in between does it again.
static void Do(Database& database, const Job& job, DateTime due)
{
    Database::Transaction transaction(database);
    job.run(database, due);
    database.Run("UPDATE jobs SET last = ? WHERE name = ?", due, job.name);
    transaction.Commit();
}

DateTime Jobs::RunDue(Database& database, DateTime now)
{
    ForgetFuture(database, now);
    std::vector<DateTime> times;
    for (const Job& job : All())
        times.push_back(LastOf(database, job, now));
    const DateTime absence = std::ranges::max(times);
    for (std::size_t i = 0; i < times.size(); i++)
        times[i] = NextOf(All()[i], times[i], absence, now);
    for (;;) {
        const auto first = std::ranges::min_element(times);
        if (*first > now)
            return *first;
        const Job& job = All()[static_cast<std::size_t>(first - times.begin())];
        Do(database, job, *first);
        *first = NextOf(job, *first, absence, now);
    }
}

// By hand it is done once at most until the clock does it again: a week that ends twice in a row has no last places, and a season no forts.
static std::string RunNow(Database& database, DateTime now, const Arguments& arguments)
{
    const std::string name = arguments.Text(0, "");
    std::string known;
    for (const Job& job : All()) {
        const DateTime next = job.time.After(LastOf(database, job, now));
        known += (known.empty() ? "" : "\n") + Format("{0} next at {1}", job.name, next.Text());
        if (job.name != name)
            continue;
        const std::string byHand = name + " by hand";
        const auto before = database.First("SELECT last FROM jobs WHERE name = ?", byHand);
        if (before && job.time.After((*before)[0].Time()) > now)
            throw std::invalid_argument(Format("{0} was done at {1}, next at {2}", name, (*before)[0].Text(), next.Text()));
        job.run(database, now);
        database.Run("REPLACE INTO jobs VALUES (?, ?)", byHand, now);
        return name + " is done";
    }
    if (!name.empty())
        throw std::invalid_argument("there is no job " + name);
    return known;
}
static const OperatorCommands commands{ { "run", "[JOB]: does at once what the clock would do; alone it lists all jobs", &RunNow } };

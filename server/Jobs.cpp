#include "server/Jobs.h"
#include "engine/Format.h"
#include "engine/Suggest.h"
#include "server/Operator.h"
#include <algorithm>
#include <stdexcept>

using namespace GameServer;

static const SqlTables tables{ "jobs", { "CREATE TABLE jobs (name TEXT PRIMARY KEY, last TEXT) WITHOUT ROWID" } };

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

// Its latest time that was done. A new job begins with its next one.
static DateTime LastOf(Database& database, const Job& job, DateTime now)
{
    if (const auto row = database.First("SELECT last FROM jobs WHERE name = ?", job.name))
        return (*row)[0].Time();
    const DateTime start = job.startsAtOnce ? now.AddDays(-1) : now;
    database.Run("INSERT INTO jobs VALUES (?, ?)", job.name, start);
    return start;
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
    for (;;) {
        const Job* first = nullptr;
        DateTime due{ INT64_MAX };
        for (const Job& job : All())
            if (const DateTime next = job.time.After(LastOf(database, job, now)); next < due) {
                due = next;
                first = &job;
            }
        if (!first || due > now)
            return due;
        Do(database, *first, due);
    }
}

static std::string RunNow(Database& database, DateTime now, const Arguments& arguments)
{
    const std::string name = arguments.Text(0, "");
    std::string known;
    for (const Job& job : All()) {
        if (job.name == name) {
            job.run(database, now);
            return name + " is done";
        }
        known += (known.empty() ? "" : "\n") + Format("{0} next at {1}", job.name, job.time.After(LastOf(database, job, now)).Text());
    }
    if (!name.empty())
        throw std::invalid_argument("there is no job " + name);
    return known;
}
static const OperatorCommands commands{ { "run", "[JOB]: does at once what the clock would do; alone it lists all jobs", &RunNow } };

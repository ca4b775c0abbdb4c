#include "server/Calendar.h"
#include "engine/Content.h"
#include "engine/Format.h"
#include <algorithm>

using namespace GameServer;

static const SqlTables tables{ "calendar",
    {
        "CREATE TABLE first_day (day TEXT)",
        "CREATE TABLE runs (entry TEXT, start TEXT, number INTEGER, told TEXT, PRIMARY KEY (entry, start)) WITHOUT ROWID", // as clients have read them
    } };

DateTime GameServer::FirstDay(Database& database, DateTime now)
{
    if (const auto row = database.First("SELECT day FROM first_day"))
        return (*row)[0].Time().Date();
    database.Run("INSERT INTO first_day VALUES (?)", now.Date());
    return now.Date();
}

namespace {
struct Run {
    std::int64_t number = 0; // from 0
    DateTime start, end;
};

// The latest that has begun. Before the first one, that is still to come.
Run RunOf(const Json& entry, DateTime firstDay, DateTime now)
{
    const std::int64_t weeks = entry["everyWeeks"].Integer();
    if (weeks <= 0)
        return { .start = firstDay, .end = DateTime::Of(2099, 12, 31, 23, 59, 59) };
    const DateTime first = MondayOf(firstDay).AddDays(entry["fromDay"].Number());
    const std::int64_t number = std::max<std::int64_t>(0, (now.DayNumber() - first.DayNumber()) / (7 * weeks));
    const DateTime start = first.AddDays(static_cast<double>(7 * weeks * number));
    return { .number = number, .start = start, .end = start.AddDays(entry["days"].Number()) - TimeSpan{ TimeSpan::second } };
}

Json ValueOf(const Json& value, const Run& run)
{
    if (value.IsArray() && value.Count())
        return value[static_cast<std::size_t>(run.number) % value.Count()];
    return value.IsText() ? Json(Format(value.String(), run.number + 1)) : value;
}

Json Tell(const Json& entry, const Run& run)
{
    Json told = Json::Object{ { "event_type", entry["event_type"].Integer() }, { "event_key", ValueOf(entry["event_key"], run) },
        { "start_time", run.start.Text() }, { "end_time", run.end.Text() } };
    for (const char* name : { "value_1", "value_2", "value_3", "value_4", "value_5" })
        told.Set(name, entry[name] ? ValueOf(entry[name], run) : Json(0));
    return told;
}

// No two runs have the same number, for players' records go by it.
Json TellLatest(Database& database, const Json& entry, Run run, DateTime now)
{
    const std::string name = entry["event_key"].String();
    const auto last = database.First("SELECT told, number FROM runs WHERE entry = ? AND start <= ? ORDER BY start DESC LIMIT 1", name, now);
    Json told = last ? Json::Parse((*last)[0].Text()) : Json();
    if (!last || (!IsRunning(told, now) && DateTime::Parse(told["start_time"].String()) < run.start)) {
        run.number = std::max(run.number, last ? (*last)[1].Integer() + 1 : 0);
        told = Tell(entry, run);
        if (IsRunning(told, now))
            database.Run("INSERT INTO runs VALUES (?, ?, ?, ?)", name, run.start, run.number, told.Text());
    }
    return told;
}
}

Json GameServer::WrittenCalendar() { return Content::ReadJson("server/calendar.json")["entries"]; }

Json GameServer::Calendar(Database& database, DateTime now, const Json& entries)
{
    const DateTime firstDay = FirstDay(database, now);
    Json calendar = Json::EmptyArray();
    for (const Json& entry : entries.Items()) {
        const Run run = RunOf(entry, firstDay, now);
        Json told = entry["everyWeeks"] ? TellLatest(database, entry, run, now) : Tell(entry, run);
        told.Set("id", static_cast<int>(calendar.Count()) + 1);
        calendar.Add(std::move(told));
    }
    return calendar;
}

bool GameServer::IsRunning(const Json& entry, DateTime now)
{
    return DateTime::Parse(entry["start_time"].String()) <= now && now <= DateTime::Parse(entry["end_time"].String());
}

static Reply GetEventContent(const Request& request) { return Calendar(request.database, request.now); }
static const Paths paths{ { "GameDB/Event/GetEventContent.php", &GetEventContent, MayRepeat | ForAnybody } };

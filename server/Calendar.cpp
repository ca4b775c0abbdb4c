#include "server/Calendar.h"
#include "engine/Content.h"
#include "engine/Format.h"
#include <algorithm>

using namespace GameServer;

static const SqlTables tables{ "calendar", { "CREATE TABLE first_day (day TEXT)" } };

DateTime GameServer::FirstDay(Database& database, DateTime now)
{
    if (const auto row = database.First("SELECT day FROM first_day"))
        return (*row)[0].Time();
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

}

Json GameServer::Calendar(Database& database, DateTime now)
{
    const DateTime firstDay = FirstDay(database, now);
    const Json written = Content::ReadJson("server/calendar.json");
    Json calendar = Json::EmptyArray();
    for (const Json& entry : written["entries"].Items()) {
        const Run run = RunOf(entry, firstDay, now);
        Json told = Json::Object{ { "id", static_cast<int>(calendar.Count()) + 1 }, { "event_type", entry["event_type"].Integer() }, { "event_key", ValueOf(entry["event_key"], run) },
                                  { "start_time", run.start.Text() }, { "end_time", run.end.Text() } };
        for (const char* name : { "value_1", "value_2", "value_3", "value_4", "value_5" })
            told.Set(name, entry[name] ? ValueOf(entry[name], run) : Json(0));
        calendar.Add(told);
    }
    return calendar;
}

bool GameServer::IsRunning(const Json& entry, DateTime now)
{
    return DateTime::Parse(entry["start_time"].String()) <= now && now <= DateTime::Parse(entry["end_time"].String());
}

static Reply GetEventContent(const Request& request) { return Calendar(request.database, request.now); }
static const Paths paths{ { "GameDB/Event/GetEventContent.php", &GetEventContent, MayRepeat | ForAnybody } };

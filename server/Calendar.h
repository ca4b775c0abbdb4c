#pragma once
#include "server/Request.h"

// content/server/calendar.json: what runs and when, read again at every question. Clients know an entry by its event_key.
// Without dates it has run since the server's first day and never ends. With `everyWeeks` it comes back: it begins on day
// `fromDay` of so many weeks, counted from the Monday before that first day, and lasts for `days`. {0} in its texts is the
// number of the run, and of a list each run takes the next value. A run ends as it began: a change counts from the next one on.
namespace GameServer {
DateTime FirstDay(Database& database, DateTime now); // on which the server ran at all
Json WrittenCalendar();                              // its entries
Json Calendar(Database& database, DateTime now, const Json& entries = WrittenCalendar()); // as clients read it; what is over and what comes next, too
bool IsRunning(const Json& entry, DateTime now);
inline DateTime MondayOf(DateTime time) { return time.Date().AddDays(1 - static_cast<int>(time.DayOfWeek())); } // with which its week began
}

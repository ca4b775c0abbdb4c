#pragma once
#include "server/Request.h"

// content/server/calendar.json: what runs and when, read again at every question. The page beside it tells how an entry is written. Clients know one
// by its event_key.
namespace GameServer {
DateTime FirstDay(Database& database, DateTime now);                                      // on which the server ran at all
Json WrittenCalendar();                                                                   // its entries
Json Calendar(Database& database, DateTime now, const Json& entries = WrittenCalendar()); // as clients read it; what is over and what comes next, too
bool IsRunning(const Json& entry, DateTime now);
inline DateTime MondayOf(DateTime time) { return time.Date().AddDays(1 - static_cast<int>(time.DayOfWeek())); } // with which its week began
}

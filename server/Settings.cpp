/*
 * Keeps what operators change about the server, and the game's clock. A value in the settings
 * table goes before the one in server/settings.json, and without a row the file counts. The same
 * table holds the seconds by which the clock is ahead, and ServerTime adds them to the machine's
 * time, so a moved clock stays moved after a restart.
 */
#include "server/Settings.h"
#include "engine/Content.h"
#include "server/Operator.h"
#include <stdexcept>

using namespace GameServer;

static const SqlTables tables{ "settings", { "CREATE TABLE settings (name TEXT PRIMARY KEY, value TEXT) WITHOUT ROWID" } };
constexpr std::string_view clockName = "clock"; // seconds that it is ahead

static Json Changed(Database& database, std::string_view name)
{
    // No row gives a missing Json, which sends ServerSetting to the file.
    const auto row = database.First("SELECT value FROM settings WHERE name = ?", name);
    return row ? Json::Parse((*row)[0].Text()) : Json();
}

Json GameServer::ServerSetting(Database& database, std::string_view name)
{
    Json changed = Changed(database, name);
    return changed.IsMissing() ? Content::ReadJson("server/settings.json")[name] : changed;
}

void GameServer::ChangeServerSetting(Database& database, std::string_view name, const Json& value)
{
    // The row is deleted and no copy of the usual value stored, so later changes to the file count
    // again.
    if (value.IsMissing())
        database.Run("DELETE FROM settings WHERE name = ?", name);
    else
        database.Run("REPLACE INTO settings VALUES (?, ?)", name, value.Text());
}

DateTime GameServer::ServerTime(Database& database, std::int64_t utcMilliseconds)
{
    constexpr TimeSpan korea{ 9 * TimeSpan::hour };
    // With 3600 seconds ahead, 20:00 UTC becomes 05:00 of the next day in Korea and then 06:00.
    return DateTime::FromUnixMilliseconds(utcMilliseconds) + korea + TimeSpan::Seconds(Changed(database, clockName).Number());
}

// --- operator commands -----------------------------------------------------------------------------------------------

static std::string ShowOrChange(Database& database, DateTime, const Arguments& arguments)
{
    const std::string name = arguments.Text(0);
    // Names are checked against the file and not the table, so a setting can only be changed if
    // the file has a usual value for it.
    if (Content::ReadJson("server/settings.json")[name].IsMissing())
        throw std::invalid_argument("there is no setting " + name);
    if (arguments.Count() > 1)
        ChangeServerSetting(database, name, arguments.Text(1) == "usual" ? Json() : Json::Parse(arguments.Rest(1)));
    return name + " is " + ServerSetting(database, name).Text();
}

// Only forward: a day that comes a second time would bring all that a day brings a second time.
static std::string MoveClock(Database& database, DateTime now, const Arguments& arguments)
{
    const std::string text = arguments.Text(0);
    // A date with its time has a blank inside, so all arguments are read for it, while an amount
    // is the first one alone.
    const DateTime moment = DateTime::Parse(arguments.Rest(0));
    constexpr std::pair<char, int> units[] = { { 'd', 86400 }, { 'h', 3600 }, { 'm', 60 }, { 's', 1 } };
    double seconds = 0;
    // The dash or slash is asked for as well, so that a bare number is taken as an amount whatever
    // Parse makes of it.
    if (text.find_first_of("-/") != text.npos && !moment.IsEmpty())
        seconds = (moment - now).TotalSeconds();
    else {
        int unit = 1;
        for (const auto& [letter, length] : units)
            if (text.ends_with(letter))
                unit = length;
        // For "3h" the unit is 3600 and the letter is cut off, which makes 3 * 3600 = 10800
        // seconds. "90" has no letter and stays 90.
        seconds = Arguments(text.substr(0, text.find_last_not_of("dhms") + 1)).Number(0) * unit;
    }
    if (seconds < 0)
        throw std::invalid_argument("the clock never goes back; it is " + now.Text());
    // Added to the shift so far, which `now` already contains: 3600 seconds ahead and "5m" make
    // 3900.
    ChangeServerSetting(database, clockName, Changed(database, clockName).Number() + seconds);
    return "the clock went from " + now.Text() + " to " + (now + TimeSpan::Seconds(seconds)).Text();
}

static const OperatorCommands commands{
    { "setting", "NAME [JSON | usual]: shows or changes a value of content/server/settings.json", &ShowOrChange },
    { "clock", "90 | 5m | 3h | 2d | YYYY-MM-DD HH:MM: moves the clock forward", &MoveClock },
};

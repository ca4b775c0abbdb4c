#include "server/GameServer.h"
#include <sstream>

std::optional<GameServer::Fault> GameServer::TakeFault(const std::string& path)
{
    const auto rows = database.Run("SELECT number, kind, value FROM faults WHERE path = ? ORDER BY number LIMIT 1", { path });
    if (rows.empty())
        return std::nullopt;
    database.Run("DELETE FROM faults WHERE number = ?", { std::stoll(rows[0][0]) });
    return Fault{ rows[0][1], std::stoi(rows[0][2]) };
}

std::string GameServer::Command(const std::string& line)
{
    std::istringstream words(line);
    std::string command, subject;
    words >> command >> subject;
    if (command == "clock") {
        std::int64_t hours = 0;
        if (!(std::istringstream(subject) >> hours) || hours < 0 || hours > 24 * 3660)
            return "The clock only goes forward, by whole hours";
        Set("clock", std::to_string(std::stoll(Setting("clock", "0")) + hours));
        return "It is " + Now().Text();
    }
    if (command == "maintenance" && (subject == "on" || subject == "off")) {
        Set(command, subject);
        return "Maintenance is " + subject;
    }
    if (command == "version" && !subject.empty()) {
        Set(command, subject);
        return "Clients below " + subject + " may not play";
    }
    std::string value;
    if (command == "contents" && words >> value && (value == "on" || value == "off")) {
        Set(command + " " + subject, value);
        return subject + " is " + value;
    }
    if (command == "world" && words >> value)
        for (int state = 0; const char* name : { "open", "full", "maintenance", "closed" }) {
            if (value == name) {
                Set(command + " " + subject, std::to_string(state));
                return "Game server " + subject + " is " + value;
            }
            state++;
        }
    if (command == "block") {
        int days = 0;
        std::string reason;
        words >> days >> std::ws;
        std::getline(words, reason);
        const std::string end = days > 0 ? Now().AddDays(days).Text() : DateTime().Text();
        const auto changed = database.Run("UPDATE accounts SET blockEnd = ?, blockReason = ? WHERE CAST(id AS TEXT) = ? RETURNING id", { end, reason, subject });
        return changed.empty() ? "There is no player " + subject : "Player " + subject + " is blocked until " + end;
    }
    if (command == "fault") {
        Fault fault;
        words >> fault.kind >> fault.value;
        for (const char* kind : { "refuse", "delay", "empty", "error", "garbage", "drop", "epoch" })
            if (fault.kind == kind) {
                database.Run("INSERT INTO faults (path, kind, value) VALUES (?, ?, ?)", { subject, fault.kind, std::int64_t{ fault.value } });
                return "The next " + subject + ": " + fault.kind;
            }
    }
    if (command == "rows") {
        std::string table, list;
        words >> table;
        for (const Database::Row& row : database.Run("SELECT row FROM rows WHERE CAST(player AS TEXT) = ? AND name = ? ORDER BY number", { subject, table }))
            list += row[0] + "\n";
        return list;
    }
    return "clock HOURS, maintenance on|off, version NUMBER, contents ID on|off, world ID open|full|maintenance|closed, block PLAYER DAYS REASON,\n"
           "fault PATH refuse|delay|empty|error|garbage|drop|epoch [VALUE], rows PLAYER TABLE";
}

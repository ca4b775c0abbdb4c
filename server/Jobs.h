#pragma once
#include "server/Database.h"
#include <initializer_list>

namespace GameServer {

// What the server does by its clock, in Korea:
//     static const Jobs jobs{ { "boards", { .hour = 3, .minute = 2 }, &CountBoards }, { "season", { .weekday = Weekday::Tuesday }, &BeginSeason } };
// Each time that has come is made up for once, in the order of time, also after the server was off or its clock was moved. `due` is that
// time, not now: done twice for the same one, a job must change nothing. Of an absence of months only those times are made up for that
// somebody could still notice.
struct JobTime {
    std::optional<Weekday> weekday{}; // none: every day
    int hour = 0, minute = 0;
    std::optional<Weekday> except{};
    bool isHourly = false;                 // at this minute of every hour
    DateTime After(DateTime moment) const; // the next one
};
struct Job {
    std::string_view name;
    JobTime time;
    void (*run)(Database& database, DateTime due);
    bool startsAtOnce = false; // a new one does its last time, too
    enum Noticed {
        Lately, // for some weeks: in letters, ranks and medals
        Latest, // what it does replaces all that it did before
        Always, // it adds up
    } noticed = Lately;
};
struct Jobs {
    Jobs(std::initializer_list<Job> jobs);
    // All that is due. Answers when the next one is.
    static DateTime RunDue(Database& database, DateTime now);
};

}

#pragma once
#include "engine/FeatureCalls.h"
#include "engine/Handler.h"
#include "engine/Name.h"
#include <string>

class Component;
class ContentsTimerInfo;
class LifeTask;

// What starts anew with each day, week and month of the server's clock, in these orders. A feature fills its place:
//     static const DailyResets::Fill missions{ DailyReset::Missions, &MissionUtils::InitDailyMission };
enum class DailyReset {
    Products,
    Missions,
    Attendance,
    EventAttendance,
    DailyTicketPackage,
    FirstCashAttendance,
    EventPass,
    EventCostumePass,
    EventCollection,
    DailyTimeReward,
    RefundAttendance,
    ProductAlarms,
    EventSeason,
    ConquestMissions,
    NewbieAttendance,
    EventCalendar,
    Guild,
    Count
};
enum class WeeklyReset { Products, Missions, GuildMissions, GuildShop, Abyss, Count };
enum class MonthlyReset { Products, Count };
using DailyResets = FeatureCalls<DailyReset, void()>;
using WeeklyResets = FeatureCalls<WeeklyReset, void()>;
using MonthlyResets = FeatureCalls<MonthlyReset, void()>;

namespace ContentsTimerUtils {
ContentsTimerInfo* ServerInfo(); // when the resets ran last; null before the player's data are loaded
// Runs the resets that are due, each once however long the player was away, hands out the day's tickets for dungeons, and comes
// back at midnight.
void SetContentsInitTime();
bool HasDayBegun(); // today's resets have run
// Called after each midnight's resets while the screen is shown, so that it doesn't go on telling of the day before:
//     void ContentsPopup::OnEnabled() { ContentsTimerUtils::FollowDays(*this, { this, &ContentsPopup::RefreshSlots }).Forget(); }
LifeTask FollowDays(Component& screen, Handler<> refresh);

void InitDailyContents();
void InitWeeklyContents();
void InitMonthlyContents();
void SupplyFirstTickets();                             // once for each player
void SupplyDailyTickets();                             // once a day, up to the ticket's limit
std::string TellSupply(std::string text, Name itemId); // a text about a ticket, with how many come each day as {0} and their limit as {1}
}

#pragma once
#include "player/ServerManager.h"

// When the resets ran last, and which entry tickets have been handed out.
class ContentsTimerInfo : public ServerInfo {
public:
    Saved<DateTime> prevDailyInitTime, prevWeeklyInitTime, prevMonthlyInitTime;
    SavedList<std::string> dailyReceiveTickets; // since the last daily reset
    SavedList<std::string> firstReceiveTickets; // once and for all
    FIELDS(ServerInfo, prevDailyInitTime, prevWeeklyInitTime, prevMonthlyInitTime, dailyReceiveTickets, firstReceiveTickets)
};

class ContentsTimerManager : public ServerManager<ContentsTimerManager, ContentsTimerInfo> {
protected:
    void Refreshed() override { MarkAll(); }
};

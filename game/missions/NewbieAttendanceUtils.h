#pragma once
#include "engine/DateTime.h"
#include "engine/Task.h"
#include "missions/AttendanceUtils.h"

// A day that a newcomer has claimed. Only the server writes them.
class NewbieAttendanceInfo : public ServerInfo {
public:
    int attendance_type = 0, day = 0;
    bool isReceiveToday = false;
    DateTime update_time; // when it was claimed
    FIELDS(ServerInfo, attendance_type, day, isReceiveToday, update_time)
};

// Gifts for a newcomer's first days: each opens at the midnight after the one before was taken, and waits until he comes.
namespace NewbieAttendanceUtils {
std::vector<AttendanceDay> Days();
int GetCurrentDay(); // the highest claimed one; 0: none
bool IsDayReceived(int day);
int GetNextReceivableDay(); // -1: none now
std::optional<DateTime> GetNextUnlockTime();
bool CanReceiveReward();

Task<bool> LoadFromServer();
Task<ItemAmounts> ReceiveNextDayReward(); // empty: it wasn't granted
void RefreshRedDots();
}

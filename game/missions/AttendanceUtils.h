#pragma once
#include "data/MetaImageInfo.h"
#include "player/ServerManager.h"

// The last day that was claimed, and whether that was today.
class AttendanceInfo : public ServerInfo {
public:
    Saved<int> day;
    Saved<bool> isReceiveToday;
    FIELDS(ServerInfo, day, isReceiveToday)
};
class EventAttendanceInfo : public AttendanceInfo {};
class FirstCashAttendanceInfo : public AttendanceInfo {};
class RefundAttendanceInfo : public AttendanceInfo {};

struct AttendanceDay {
    int day = 0;
    ItemAmounts rewards;
    bool isHighlight = false;
};

// A gift for each day on which the player comes and takes it; whoever misses days loses none. After the last one it begins anew, unless he had to buy it.
class AttendanceRules {
public:
    struct Kind {
        std::string_view redDot;
        AttendanceInfo& (*record)();          // made when there is none
        std::vector<AttendanceDay> (*days)(); // in the table's order
        const char* saveReason;
        const char* warning = "attendance_warning"; // a text id: nothing more today
        bool tellsDay = false;                      // the reason also names the day and the amount
        bool (*isBought)() = nullptr;               // the purchase that opens it, each day once; null: none does
    };
    explicit AttendanceRules(Kind kind) : kind(kind) {}

    std::vector<AttendanceDay> Days() const { return kind.days(); }
    int GetDay() const { return kind.record().day; }
    int GetNextDay() const; // after the last the first again, or none
    bool HasDaysLeft() const { return !NeedsPurchase() || GetDay() < static_cast<int>(Days().size()); }
    bool IsReceivedToday() const { return kind.record().isReceiveToday; }
    bool NeedsPurchase() const { return kind.isBought; }
    bool IsBought() const { return !kind.isBought || kind.isBought(); }
    const char* WhyNot() const { return IsBought() ? kind.warning : "first_cash_attendance_cant_cash_buy"; }
    bool CanReceiveReward() const;
    ItemAmounts ReceiveNextDayReward() const; // the goods are in the bag; empty: there was nothing to take
    bool IsAllReceiveReward() const;          // says the opposite of its name: rewards remain, or today's was taken just now
    void InitAttendance() const;              // a new day
    void RefreshRedDots() const;
    Name RedDot() const { return kind.redDot; }

private:
    Kind kind;
};
extern const AttendanceRules AttendanceUtils, EventAttendanceUtils;
// These two open with a purchase: any for jade, and one of their own.
extern const AttendanceRules FirstCashAttendanceUtils, RefundAttendanceUtils;

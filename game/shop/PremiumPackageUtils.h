#pragma once
#include "data/MetaImageInfo.h"
#include "engine/DateTime.h"
#include "engine/Task.h"

// Two products go on giving: tickets for dungeons, one receipt a day, and more points from the conquest up to a moment.
namespace PremiumPackageUtils {
inline constexpr int DAILY_TICKET_30_RECEIVE_PREMIUM_ID = 0, CONQUEST_30_PREMIUM_ID = 1;
inline constexpr int DAILY_RECEIVE_COUNT = 30, MAX_DAILY_RECEIVE_COUNT = 180; // days that a purchase adds, and that one can have

void Extend(Name productKey); // nothing for other products
bool IsFull(Name productKey); // another purchase would go over the most that one can have
std::string GetRemainText(Name productKey);
ItemAmounts GetDailyTickets();

int GetDailyTicket30RewardRemainReceiveCount();
TimeSpan GetRemainTime(); // of the conquest's
bool CanReceiveDailyTicket30Reward();
Task<> ReceiveDailyTicket();
}

#include "shop/PremiumPackageUtils.h"
#include "data/ContentsTables.h"
#include "engine/Format.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/LocalUtils.h"
#include "framework/RedDotUtils.h"
#include "framework/TimerUtils.h"
#include "framework/ToastPopup.h"
#include "hud/MainUI_LeftMenuPopup.h"
#include "network/NetworkAPI.h"
#include "network/NetworkHelper.h"
#include "player/ContentsTimerUtils.h"
#include "player/PlayerInfo.h"
#include "player/RewardUtils.h"
#include "shop/ShopInfo.h"
#include "shop/ShopUtils.h"

using namespace PremiumPackageUtils;

static PremiumPackageInfo* Find(int premiumId) { return PremiumPackageInfoManager::Instance()->Find(premiumId); }

static const DailyResets::Fill newDay{ DailyReset::DailyTicketPackage,
    +[] {
        if (PremiumPackageInfo* tickets = Find(DAILY_TICKET_30_RECEIVE_PREMIUM_ID))
            tickets->isOn = true;
        EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshDailyTicketPackage);
    } };
static const LeftMenu::Fill button{ LeftMenuButton::PremiumDailyTicket,
    +[]() -> LeftMenuInfo {
        const int left = GetDailyTicket30RewardRemainReceiveCount();
        const bool canReceive = CanReceiveDailyTicket30Reward();
        RedDotUtils::ChangeValue(RedDotUtils::DAILY_TICKET, canReceive);
        return { .isOpen = left > 0,
            .isDimmed = !canReceive,
            .picture = "pictures/items/calendar",
            .name = Format(Text("remain_count"), left),
            .redDot = RedDotUtils::DAILY_TICKET,
            .open = [] { ReceiveDailyTicket().Forget(); } };
    } };

void PremiumPackageUtils::Extend(Name productKey)
{
    if (productKey == ShopUtils::ProductKeyDailyTicket30d) {
        PremiumPackageInfo& tickets = PremiumPackageInfoManager::Instance()->FindOrAdd(DAILY_TICKET_30_RECEIVE_PREMIUM_ID);
        tickets.remainCount += DAILY_RECEIVE_COUNT;
        tickets.receiveTime = DateTime();
        ToastPopup::CreatePopup("premiumDesc", { .isDone = true }).Forget();
        EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshDailyTicketPackage);
    } else if (productKey == ShopUtils::ProductKeyConquest30d) {
        PremiumPackageInfo& conquest = PremiumPackageInfoManager::Instance()->FindOrAdd(CONQUEST_30_PREMIUM_ID);
        conquest.endTime = std::max(conquest.endTime.Get(), GameUtils::GetTime()).AddDays(DAILY_RECEIVE_COUNT);
        ToastPopup::CreatePopup("conquest_premiumDesc", { .isDone = true }).Forget();
    }
}

bool PremiumPackageUtils::IsFull(Name productKey)
{
    constexpr int most = MAX_DAILY_RECEIVE_COUNT - DAILY_RECEIVE_COUNT;
    return productKey == ShopUtils::ProductKeyDailyTicket30d ? GetDailyTicket30RewardRemainReceiveCount() > most : GetRemainTime() > TimeSpan::Days(most);
}

std::string PremiumPackageUtils::GetRemainText(Name productKey)
{
    if (productKey == ShopUtils::ProductKeyDailyTicket30d)
        return Format(Text("remaintime_Limited_Normal_daily_ticket_30d"), GetDailyTicket30RewardRemainReceiveCount(), MAX_DAILY_RECEIVE_COUNT);
    if (productKey == ShopUtils::ProductKeyConquest30d && GetRemainTime().ticks > 0)
        return Format(Text("remaintime_Limited_Normal_conquest_30d"), TimerUtils::GetTimeString(GetRemainTime(), TIME_TYPE::COMMON_TIME));
    return "";
}

ItemAmounts PremiumPackageUtils::GetDailyTickets()
{
    ItemAmounts tickets;
    for (const MetaDailyEnterTicketInfo* row : MetaInfoManager::metaDailyEnterTicketInfos)
        if (row->premiumSupplyAmount > 0 && row->premiumId == DAILY_TICKET_30_RECEIVE_PREMIUM_ID)
            tickets.push_back({ row->itemId, row->premiumSupplyAmount });
    return tickets;
}

int PremiumPackageUtils::GetDailyTicket30RewardRemainReceiveCount()
{
    const PremiumPackageInfo* tickets = Find(DAILY_TICKET_30_RECEIVE_PREMIUM_ID);
    return tickets ? tickets->remainCount.Get() : 0;
}
TimeSpan PremiumPackageUtils::GetRemainTime()
{
    const PremiumPackageInfo* conquest = Find(CONQUEST_30_PREMIUM_ID);
    return conquest ? std::max(TimeSpan(), conquest->endTime.Get() - GameUtils::GetTime()) : TimeSpan();
}
bool PremiumPackageUtils::CanReceiveDailyTicket30Reward()
{
    const PremiumPackageInfo* tickets = Find(DAILY_TICKET_30_RECEIVE_PREMIUM_ID);
    return tickets && tickets->isOn && tickets->remainCount > 0;
}

Task<> PremiumPackageUtils::ReceiveDailyTicket()
{
    if (!CanReceiveDailyTicket30Reward()) {
        ToastPopup::CreatePopup("premiumCantReceive").Forget();
        co_return;
    }
    if (!co_await NetworkAPI::CanReachServer()) // asking for the clock would end the game
        co_return connectionMissing();
    const DateTime now = co_await askServerTime(30, ClockAsker::Player);
    PlayerManager::Instance()->TakeTime(now);
    if (now.IsEmpty() || !CanReceiveDailyTicket30Reward()) // another tap may have been faster
        co_return;
    PremiumPackageInfo& tickets = *Find(DAILY_TICKET_30_RECEIVE_PREMIUM_ID);
    tickets.receiveTime = GameUtils::GetTime();
    tickets.remainCount -= 1;
    tickets.isOn = false;
    RewardUtils::Give(GetDailyTickets(), "PremiumDailyTicket");
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshDailyTicketPackage);
}

#include "player/ContentsTimerUtils.h"
#include "data/ContentsTables.h"
#include "data/ResetRules.h"
#include "engine/FirstOf.h"
#include "engine/Format.h"
#include "engine/GameObject.h"
#include "engine/Task.h"
#include "framework/GameUtils.h"
#include "framework/GlobalTimer.h"
#include "framework/RandomUtils.h"
#include "framework/RedDotUtils.h"
#include "player/ContentsTimerInfo.h"
#include "player/Deeds.h"
#include "player/ItemUtils.h"
#include "shop/SpecialShopUtils.h"
#include "start/LoadingLayer.h"

SERVER_TABLE(ContentsTimerManager)
static const LoadSteps::Fill resets{ LoadStep::Resets,
    +[]() -> Task<> {
        ContentsTimerUtils::SetContentsInitTime();
        co_return;
    } };

// Much can be claimed anew then, whichever feature it belongs to.
static void BeginDay()
{
    ContentsTimerUtils::SetContentsInitTime();
    RedDotSources::ForEach([](RedDotSource, auto refresh) { refresh(); });
}

ContentsTimerInfo* ContentsTimerUtils::ServerInfo() { return ContentsTimerManager::Instance()->First(); }

bool ContentsTimerUtils::HasDayBegun() { return ServerInfo() && !ResetRules::IsNewDay(ServerInfo()->prevDailyInitTime, GameUtils::GetKstTime()); }

void ContentsTimerUtils::SetContentsInitTime()
{
    ContentsTimerInfo* timer = ServerInfo();
    if (!timer)
        return;
    const DateTime now = GameUtils::GetKstTime();
    if (ResetRules::IsNewMonth(timer->prevMonthlyInitTime, now)) {
        timer->prevMonthlyInitTime = now;
        InitMonthlyContents();
    }
    if (ResetRules::IsNewWeek(timer->prevWeeklyInitTime, now)) {
        timer->prevWeeklyInitTime = now;
        InitWeeklyContents();
    }
    if (ResetRules::IsNewDay(timer->prevDailyInitTime, now)) {
        timer->prevDailyInitTime = now;
        InitDailyContents();
    }
    SupplyFirstTickets();
    SupplyDailyTickets();
    SpecialShopUtils::CheckAllCondition();
    const std::int64_t pastMidnight = 1000 * (3 + RandomUtils::Index(13)); // ticks
    GlobalTimer::Instance()->AddTimer("DailyTimer", GameUtils::GetKstNextDayTicks() + pastMidnight, &BeginDay);
}

LifeTask ContentsTimerUtils::FollowDays(Component& /*screen*/, Handler<> refresh)
{
    const auto begun = [] { return ServerInfo() ? ServerInfo()->prevDailyInitTime.Get() : DateTime(); };
    for (;;) {
        const DateTime today = begun();
        co_await GameTime::Until([=] { return begun() != today; });
        refresh();
    }
}

template<class Resets>
static void RunAll()
{
    Resets::ForEach([](auto, auto reset) { reset(); });
}

void ContentsTimerUtils::InitMonthlyContents() { RunAll<MonthlyResets>(); }
void ContentsTimerUtils::InitWeeklyContents() { RunAll<WeeklyResets>(); }
void ContentsTimerUtils::InitDailyContents()
{
    ServerInfo()->dailyReceiveTickets.Clear();
    RunAll<DailyResets>();
    Deeds::Report(Deed::DayBegun);
}

void ContentsTimerUtils::SupplyFirstTickets()
{
    auto& received = ServerInfo()->firstReceiveTickets;
    for (const MetaDailyEnterTicketInfo* ticket : MetaInfoManager::metaDailyEnterTicketInfos)
        if (!received.Contains(ticket->itemId.Text())) {
            received.Add(ticket->itemId.Text());
            ItemUtils::AddItemWithEvent(ticket->itemId, ticket->firstSupplyAmount);
        }
}

void ContentsTimerUtils::SupplyDailyTickets()
{
    auto& received = ServerInfo()->dailyReceiveTickets;
    for (const MetaDailyEnterTicketInfo* ticket : MetaInfoManager::metaDailyEnterTicketInfos) {
        if (received.Contains(ticket->itemId.Text()))
            continue;
        received.Add(ticket->itemId.Text());
        const double room = ticket->limitSupplyAmount - ItemUtils::GetItemAmount(ticket->itemId);
        const double amount = ticket->limitSupplyAmount > 0 ? std::min(ticket->dailyAmount, room) : ticket->dailyAmount;
        if (amount > 0)
            ItemUtils::AddItemWithEvent(ticket->itemId, amount);
    }
}

std::string ContentsTimerUtils::TellSupply(std::string text, Name itemId)
{
    const MetaDailyEnterTicketInfo* ticket = FirstOf(MetaInfoManager::metaDailyEnterTicketInfos, itemId, &MetaDailyEnterTicketInfo::itemId);
    return ticket ? Format(text, ticket->dailyAmount, ticket->limitSupplyAmount) : text;
}

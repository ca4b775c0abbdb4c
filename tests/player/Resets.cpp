#include "data/ContentsTables.h"
#include "data/MetaInfoManager.h"
#include "data/ResetRules.h"
#include "framework/GameUtils.h"
#include "framework/GlobalTimer.h"
#include "player/ContentsTimerUtils.h"
#include "player/ItemInfo.h"
#include "player/ItemUtils.h"
#include "player/PlayerUtils.h"
#include "tests/TestGame.h"

namespace {
struct Runs {
    int daily = 0, weekly = 0, monthly = 0;
};

// The game's own resets rest while it lives.
struct Days : TestGame {
    DailyResets::Operation day = DailyResets::At(DailyReset::Products);
    WeeklyResets::Operation week = WeeklyResets::At(WeeklyReset::Products);
    MonthlyResets::Operation month = MonthlyResets::At(MonthlyReset::Products);
    Days()
    {
        Set(+[] { State<Runs>().daily++; }, +[] { State<Runs>().weekly++; }, +[] { State<Runs>().monthly++; });
        PlayerUtils::PlayWithoutAccount();
    }
    ~Days() { Set(day, week, month); }
    static void Set(DailyResets::Operation daily, WeeklyResets::Operation weekly, MonthlyResets::Operation monthly)
    {
        DailyResets::Fill(DailyReset::Products, daily);
        WeeklyResets::Fill(WeeklyReset::Products, weekly);
        MonthlyResets::Fill(MonthlyReset::Products, monthly);
    }
    std::string RunAt(DateTime now)
    {
        State<Runs>() = {};
        GameUtils::SetServerTime(now);
        ContentsTimerUtils::SetContentsInitTime();
        return Told();
    }
    static std::string Told()
    {
        const Runs& runs = State<Runs>();
        return std::string(runs.daily, 'd') + std::string(runs.weekly, 'w') + std::string(runs.monthly, 'm');
    }
};
}

TEST_CASE_FIXTURE(Days, "Each reset runs once in its time, however long the player was away")
{
    struct {
        DateTime now;
        const char* resets;
    } cases[] = {
        { DateTime::Of(2024, 12, 30, 9), "dwm" }, // a Monday, and the first time at all
        { DateTime::Of(2024, 12, 30, 23, 59, 59), "" },
        { DateTime::Of(2024, 12, 31), "d" },
        { DateTime::Of(2025, 1, 1, 0, 0, 1), "dwm" }, // a new year begins a new week
        { DateTime::Of(2025, 1, 5, 23), "d" },
        { DateTime::Of(2025, 1, 6), "dw" },
        { DateTime::Of(2025, 2, 1), "dwm" },
        { DateTime::Of(2025, 2, 2), "d" },
        { DateTime::Of(2025, 6, 1), "dwm" },
    };
    for (const auto& [now, resets] : cases) {
        CAPTURE(now.Text());
        CHECK(RunAt(now) == resets);
    }
    CHECK(ResetRules::NextWeek(DateTime::Of(2024, 12, 30)) == DateTime::Of(2025, 1, 1)); // as countdowns tell it
    CHECK(ResetRules::NextWeek(DateTime::Of(2025, 1, 1)) == DateTime::Of(2025, 1, 6));
}

TEST_CASE_FIXTURE(Days, "A game that runs over midnight starts the new day by itself, once")
{
    RunAt(DateTime::Of(2025, 6, 30, 23, 59, 59));
    State<Runs>() = {};
    std::string seen; // by a screen that stays open
    ContentsTimerUtils::FollowDays(*GlobalTimer::Instance(), [&] { seen += Told() + " "; }).Forget();
    Advance(0.9);
    CHECK(Told() == "");
    Advance(5);
    CHECK(Told() == "dm");
    GameUtils::SetServerTime(DateTime::Of(2025, 7, 1, 23, 59, 59));
    Advance(2);
    CHECK(Told() == "ddm");
    CHECK(seen == "dm ddm ");
}

TEST_CASE_FIXTURE(Days, "A day's tickets come once and fill up to their limit")
{
    MetaInfoManager::LoadContent();
    MetaInfoManager::Load({ &MetaInfoManager::META_DAILY_ENTER_TICKET_INFO }, { { "DailyEnterTicketInfo", R"([
        {"itemId":"item_dungeon_EnterTicket1","dailyAmount":5,"firstSupplyAmount":3,"limitSupplyAmount":10},
        {"itemId":"item_dungeon_EnterTicket2","dailyAmount":2,"firstSupplyAmount":0,"limitSupplyAmount":0}])" } });
    const auto held = [](int kind) { return ItemUtils::GetItemAmount("item_dungeon_EnterTicket" + std::to_string(kind)); };
    RunAt(DateTime::Of(2025, 6, 2, 9));
    CHECK(held(1) == 8);
    CHECK(held(2) == 2);
    RunAt(DateTime::Of(2025, 6, 2, 10));
    CHECK(held(1) == 8);
    RunAt(DateTime::Of(2025, 6, 3));
    CHECK(held(1) == 10);
    ItemUtils::AddItemWithEvent("item_dungeon_EnterTicket1", 7);
    RunAt(DateTime::Of(2025, 6, 4));
    CHECK(held(1) == 17); // more than the limit is kept
    CHECK(held(2) == 6);
}

TEST_CASE_FIXTURE(TestGame, "A named timer runs once, at its latest time and with its latest action")
{
    GameUtils::SetServerTime(DateTime::Of(2025, 6, 2));
    GlobalTimer& timers = *GlobalTimer::Instance();
    const auto after = [](double seconds) { return (GameUtils::GetTime() + TimeSpan::Seconds(seconds)).ticks; };
    std::string ran;
    timers.AddTimer("past", after(-1), [&] { ran += "past "; });
    timers.AddTimer("buff", after(1), [&] { ran += "old "; });
    timers.AddTimer("gone", after(1), [&] { ran += "gone "; });
    timers.AddTimer("building", after(2), [&] {
        ran += "building ";
        timers.RemoveTimer("buff");
        timers.AddTimer("building", after(1), [&] { ran += "next "; });
    });
    timers.AddTimer("buff", after(2), [&] { ran += "buff "; });
    timers.RemoveTimer("gone");
    Advance(1.9);
    CHECK(ran == "");
    Advance(0.3);
    CHECK(ran == "buff building ");
    Advance(10);
    CHECK(ran == "buff building next ");
}

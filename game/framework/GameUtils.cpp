#include "framework/GameUtils.h"
#include "engine/DeveloperCommand.h"
#include "engine/Device.h"
#include "engine/Format.h"
#include "engine/Template.h"
#include "framework/LocalUtils.h"
#include "framework/TimerUtils.h"

COMPONENT(GameUtils)

GameObject* GameUtils::CreateObject(const GameObject* model, GameObject* parent)
{
    if (!model) {
        Log::Error("[GameUtils::CreateObject] There is no object to copy.");
        return nullptr;
    }
    return &model->Copy(parent);
}

GameObject* GameUtils::CreateFrom(Name path, GameObject* parent)
{
    const auto loaded = VResources::Load<Template>(path);
    if (!loaded) {
        Log::Error("[GameUtils::CreateObject] data is null! Cannot instantiate.");
        return nullptr;
    }
    GameObject* made = CreateObject(&loaded->Model(), parent);
    VResources::ReleaseAsset(path); // the instance lives on
    return made;
}

Task<Ref<GameObject>> GameUtils::CreateFromAsync(Name path, Ref<GameObject> parent)
{
    const auto loaded = co_await VResources::LoadAsync<Template>(path);
    const Ref<GameObject> made = Instance()->CreateObject(loaded ? &loaded->Model() : nullptr, parent.Get());
    VResources::ReleaseAsset(path);
    co_return made;
}

// --- the clock -------------------------------------------------------------------------------------------------------

namespace {
struct Clock {
    DateTime kstTime; // as the server told it
    double setAt = 0; // real seconds since the start
};
}

std::string GameUtils::ComputeGameNumber(std::int64_t number)
{
    constexpr struct {
        std::int64_t size;
        char letter;
    } units[] = { { 1'000'000'000'000, 'T' }, { 1'000'000'000, 'B' }, { 1'000'000, 'M' } };
    for (const auto& [size, letter] : units)
        if (number >= size) {
            std::string text = FormatNumber(static_cast<double>(number) / static_cast<double>(size), "0.0");
            if (LocalUtils::IsLocalizationOther())
                text.replace(text.size() - 2, 1, Device::Numbers().point);
            return text + letter;
        }
    return std::to_string(number);
}

DateTime GameUtils::GetTime()
{
    const Clock& clock = State<Clock>();
    return clock.kstTime + TimeSpan::Seconds(GameTime::RealSeconds() - clock.setAt);
}

void GameUtils::SetServerTime(DateTime curr_server_time)
{
    if (!curr_server_time.IsEmpty())
        State<Clock>() = { curr_server_time, GameTime::RealSeconds() };
}

Task<bool> GameUtils::InitServerTime(double retrySecond, ClockAsker asker)
{
    const DateTime told = co_await askServerTime(retrySecond, asker);
    SetServerTime(told);
    co_return !told.IsEmpty();
}

std::int64_t GameUtils::GetKstAddMinuteTicks() { return (GetTime() + TimeSpan{ TimeSpan::minute }).ticks; }

std::int64_t GameUtils::GetKstNext10MinuteTicks()
{
    const DateTime now = GetTime();
    const TimeSpan ahead{ (10 - now.Minute() % 10) * TimeSpan::minute - now.Second() * TimeSpan::second - now.Millisecond() * (TimeSpan::second / 1000) };
    return (now + ahead).ticks;
}

std::int64_t GameUtils::GetKstNextDayTicks() { return GetTime().Date().AddDays(1).ticks; }

std::int64_t GameUtils::GetKstNextMonthTicks()
{
    const DateTime next = GetTime().AddMonths(1);
    return DateTime::Of(next.Year(), next.Month(), 1).ticks;
}

DateTime GameUtils::GetKstNextWeek() { return TimerUtils::WeekNumberToDateTime(TimerUtils::GetWeekNumber(GetTime()) + 1); }

static constexpr const char* clockHelp = "[TIME]: what the game's clock shows; or sets it until the server says otherwise: clock 2025-06-30 23:59:58";
static const DeveloperCommand clockCommand{ "clock", clockHelp,
    [](const Arguments& arguments) {
        if (arguments.Count() > 0) {
            const DateTime time = DateTime::Parse(arguments.Rest(0));
            if (time.IsEmpty())
                throw std::runtime_error("this is no time: " + arguments.Rest(0));
            GameUtils::SetServerTime(time);
        }
        return GameUtils::GetTime().Text();
    } };

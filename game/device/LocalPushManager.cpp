#include "device/LocalPushManager.h"
#include "engine/DeveloperCommand.h"
#include "engine/Format.h"
#include "framework/GameUtils.h"
#include "framework/LocalUtils.h"
#include "framework/SettingUtils.h"
#include "start/LoadingLayer.h"
#include <map>

namespace {
struct Alarm {
    std::string title, message;
    DateTime time;
    bool isRepeated;
};
struct Alarms {
    std::map<std::string, Alarm> byId;
};

const DeveloperCommand alarms{ "alarms", "what the device will ring while the game is closed",
    [](const Arguments&) {
        std::string lines;
        for (const auto& [id, alarm] : State<Alarms>().byId)
            lines += alarm.time.Text() + (alarm.isRepeated ? " and daily  " : "  ") + alarm.title + ": " + alarm.message + "\n";
        return lines;
    } };

const AlarmSources::Fill reminders{ AlarmSource::Reminders,
    +[] {
        constexpr int giftHour = 12, daysAway = 3;
        const DateTime now = GameUtils::GetTime(), gift = now.Date() + TimeSpan{ giftHour * TimeSpan::hour };
        LocalPushManager::AddScheduleNotification(Text("push_daily_title"), Text("push_daily_desc"), now < gift ? gift : gift.AddDays(1), "daily", true);
        LocalPushManager::AddScheduleNotification(Text("push_return_title"), Text("push_return_desc"), now.AddDays(daysAway), "return");
    } };
const LoadSteps::Fill atStart{ LoadStep::Alarms,
    +[]() -> Task<> {
        LocalPushManager::ScheduleAll();
        co_return;
    } };
}

void LocalPushManager::ScheduleAll()
{
    LocalPushRemoveAllScheduled();
    if (State<SettingUtils>().pushAlarmOn)
        AlarmSources::ForEach([](AlarmSource, auto add) { add(); });
}
void LocalPushManager::AddScheduleNotification(std::string title, std::string message, DateTime time, std::string group, bool isRepeated)
{
    if (time < GameUtils::GetTime() + TimeSpan{ TimeSpan::minute })
        return;
    const std::string id = Format("notification_{0}_{1}_{2}_{3}_{4}", group, time.Day(), time.Hour(), time.Minute(), time.Second());
    State<Alarms>().byId[id] = { std::move(title), std::move(message), time, isRepeated };
}
void LocalPushManager::LocalPushRemoveAllScheduled() { State<Alarms>().byId.clear(); }

#pragma once
#include "engine/DateTime.h"
#include "engine/FeatureCalls.h"
#include "framework/SingletonBehaviour.h"
#include "framework/VResources.h"

enum class ClockAsker { Player, Game }; // while the game asks by itself, he plays on, and hears of no failure
inline FeatureCall<Task<DateTime>(double retrySecond, ClockAsker)> askServerTime{ "askServerTime" }; // none when the server doesn't tell

// Instances of templates, and the game's clock: the server's time in Korea, from its last answer on by real seconds. The
// device's own clock is never asked.
class GameUtils : public SingletonBehaviour<GameUtils> {
public:
    // Null, with an error in the log, for no model.
    GameObject* CreateObject(const GameObject* model, GameObject* parent);
    // The component on a new instance of the template at the path; null when the template or the component is missing.
    template<class T> T* CreateObject(Name path, GameObject* parent)
    {
        GameObject* made = CreateFrom(path, parent);
        return made ? made->Get<T>() : nullptr;
    }
    template<class T> static Task<Ref<T>> CreateObjectAsync(Name path, Ref<GameObject> parent)
    {
        const Ref<GameObject> made = co_await CreateFromAsync(path, parent);
        co_return made ? made->Get<T>() : nullptr;
    }

    // Opens the game for a player whose data are loaded, and lets the hero fight. start/GameStart.h tells its steps.
    static Task<> GameStart();

    static std::string ComputeGameNumber(std::int64_t number); // of counts that run up: "1.5M"

    static DateTime GetTime();
    static DateTime GetKstTime() { return GetTime(); }
    static void SetServerTime(DateTime curr_server_time);                                        // an empty one changes nothing
    static Task<bool> InitServerTime(double retrySecond, ClockAsker asker = ClockAsker::Player); // asks the server; false leaves the clock as it was

    // The next moments after now, as ticks: for timers and resets.
    static std::int64_t GetKstAddMinuteTicks();
    static std::int64_t GetKstNext10MinuteTicks(); // a whole ten minutes
    static std::int64_t GetKstNextDayTicks();      // midnight
    static std::int64_t GetKstNextMonthTicks();
    static std::int64_t GetKstNextWeekTicks() { return GetKstNextWeek().ticks; }
    static DateTime GetKstNextWeek(); // Monday

private:
    GameObject* CreateFrom(Name path, GameObject* parent);
    static Task<Ref<GameObject>> CreateFromAsync(Name path, Ref<GameObject> parent);
};

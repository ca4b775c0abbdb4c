#include "player/AutoPlay.h"
#include "engine/Context.h"
#include "engine/DeveloperCommand.h"
#include "engine/Task.h"
#include "player/GainItemPopup.h"
#include <algorithm>
#include <stdexcept>
#include <vector>

namespace {
struct AutoPlayer {
    std::vector<Habit> habits;
    double secondsLeft = 0;
};
}

static Task<> Play()
{
    AutoPlayer& player = State<AutoPlayer>();
    for (; player.secondsLeft > 0; player.secondsLeft--) {
        PopupManager::Instance()->HidePopup<GainItemPopup>(); // he has seen it
        for (const Habit habit : player.habits)
            if (const auto act = Habits::At(habit))
                act();
        co_await GameTime::Delay(1);
    }
}

static const DeveloperCommand autoplay{ "autoplay", "MINUTES [HABIT...]: a plain player spends, equips and claims for so long, or does only this: autoplay 60 Training Boss", [](const Arguments& arguments) {
    const double minutes = arguments.Number(0);
    std::vector<Habit> habits;
    for (std::size_t i = 1; i < arguments.Count(); i++) {
        const auto habit = EnumFromName<Habit>(arguments.Text(i));
        if (!habit)
            throw std::runtime_error("no such habit: " + arguments.Text(i) + ". There are " + NamesOf(Habit()));
        habits.push_back(*habit);
    }
    if (habits.empty())
        for (const auto& [name, habit] : EnumValues<Habit>())
            habits.push_back(habit);
    AutoPlayer& player = State<AutoPlayer>();
    player.habits = std::move(habits);
    const bool isPlaying = player.secondsLeft > 0;
    player.secondsLeft = minutes * 60;
    if (!isPlaying)
        Play().Forget();
} };

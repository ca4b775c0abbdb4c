#include "framework/EventUtils.h"
#include "engine/Context.h"
#include "engine/DeveloperCommand.h"
#include "engine/Reactive.h"
#include "framework/EndOfFrameManager.h"
#include <array>

namespace {
template<class... Args>
struct Listeners {
    std::array<HandlerList<Args...>, enumCount<EventName>> byName;
};

template<class... Args>
HandlerList<Args...>& Of(EventName name)
{
    return State<Listeners<Args...>>().byName[static_cast<int>(name)];
}

template<class... Args>
void ListenWhile(Scope& scope, EventName name, Handler<Args...> handler)
{
    Of<Args...>(name).Add(handler);
    scope.OnEnd([name, handler = std::move(handler)] { Of<Args...>(name).Remove(handler); });
}

template<class... Args>
void Trigger(EventName name, Args... args)
{
    Of<Args...>(name)(args...);
}

template<class... Args>
std::size_t Count()
{
    std::size_t sum = 0;
    for (const auto& handlers : State<Listeners<Args...>>().byName)
        sum += handlers.Count();
    return sum;
}
}

// What events may carry, besides a number alone.
#define EVENT_KINDS(KIND)                                                                                                  \
    KIND() KIND(Name) KIND(Name, double) KIND(int) KIND(Vec3) KIND(EnemyControllerBase&) KIND(EnemyControllerBase&, double, double) \
    KIND(ServerArtifactInfo&) KIND(CommonPopup&)

#define LISTENED(...)                                                                                                      \
    void EventUtils::Listen(Scope& scope, EventName name, Handler<__VA_ARGS__> handler) { ListenWhile(scope, name, std::move(handler)); } \
    void EventUtils::AddEventListener(EventName name, Handler<__VA_ARGS__> handler) { Of<__VA_ARGS__>(name).Add(std::move(handler)); } \
    void EventUtils::RemoveEventListener(EventName name, const Handler<__VA_ARGS__>& handler) { Of<__VA_ARGS__>(name).Remove(handler); }
EVENT_KINDS(LISTENED)
void EventUtils::AddEventListenerWithDouble(EventName name, Handler<double> handler) { Of<double>(name).Add(std::move(handler)); }
void EventUtils::RemoveEventListenerWithDouble(EventName name, const Handler<double>& handler) { Of<double>(name).Remove(handler); }

#define COUNTED(...) + Count<__VA_ARGS__>()
static const DeveloperCommand listeners{ "listeners", "how many handlers wait for events; the number rises when somebody forgets to stop",
    [](const Arguments&) { return std::to_string(Count<double>() EVENT_KINDS(COUNTED)); } };

void EventUtils::TriggerEventListener(EventName name)
{
    if (name == EventName::RefreshStat) // whoever hears of it reads new totals, in whatever order the handlers stand
        applyTotalStats();
    Trigger(name);
}
void EventUtils::TriggerEventListener(EventName name, Name text) { Trigger(name, text); }
void EventUtils::TriggerEventListener(EventName name, Name text, double amount) { Trigger(name, text, amount); }
void EventUtils::TriggerEventListener(EventName name, double amount) { Trigger(name, amount); }
void EventUtils::TriggerEventListener(EventName name, int number) { Trigger(name, number); }
void EventUtils::TriggerEventListener(EventName name, Vec3 place) { Trigger(name, place); }
void EventUtils::TriggerEventListener(EventName name, EnemyControllerBase& enemy) { Trigger<EnemyControllerBase&>(name, enemy); }
void EventUtils::TriggerEventListener(EventName name, EnemyControllerBase& enemy, double life, double lifeBefore)
{
    Trigger<EnemyControllerBase&, double, double>(name, enemy, life, lifeBefore);
}
void EventUtils::TriggerEventListener(EventName name, ServerArtifactInfo& artifact) { Trigger<ServerArtifactInfo&>(name, artifact); }
void EventUtils::TriggerEventListener(EventName name, CommonPopup& popup) { Trigger<CommonPopup&>(name, popup); }

template<class... Args>
static void AtEndOfFrame(EventName name, Args... args)
{
    if (EndOfFrameManager* manager = EndOfFrameManager::Instance())
        manager->AddTriggerEvent(name, args...);
}
void EventUtils::TriggerEventListenerEndOfFrame(EventName name) { AtEndOfFrame(name); }
void EventUtils::TriggerEventListenerEndOfFrame(EventName name, Name text) { AtEndOfFrame(name, text); }
void EventUtils::TriggerEventListenerEndOfFrame(EventName name, int number) { AtEndOfFrame(name, number); }

#include "framework/EndOfFrameManager.h"
#include "engine/Loop.h"
#include "framework/EventUtils.h"
#include "framework/RedDotUtils.h"
#include <algorithm>

COMPONENT(EndOfFrameManager)

void EndOfFrameManager::AddTriggerEvent(EventName name)
{
    if (isLock)
        EventUtils::TriggerEventListener(name);
    else if (std::find(voidEvents.begin(), voidEvents.end(), name) == voidEvents.end())
        voidEvents.push_back(name);
}

template<class T>
void EndOfFrameManager::Queue(OrderedMap<int, std::vector<T>>& events, EventName name, T argument)
{
    if (isLock) {
        Log::Warning("lock add " + EnumName(name));
        EventUtils::TriggerEventListener(name, argument);
        return;
    }
    auto& arguments = events[static_cast<int>(name)];
    if (std::find(arguments.begin(), arguments.end(), argument) == arguments.end())
        arguments.push_back(argument);
}

void EndOfFrameManager::AddTriggerEvent(EventName name, Name text) { Queue(stringEvents, name, text); }
void EndOfFrameManager::AddTriggerEvent(EventName name, int number) { Queue(intEvents, name, number); }

void EndOfFrameManager::RemoveAllDictionary()
{
    voidEvents.clear();
    stringEvents.Clear();
    intEvents.Clear();
}

// One failing handler costs its own event only.
void EndOfFrameManager::Flush()
{
    if (voidEvents.empty() && stringEvents.IsEmpty() && intEvents.IsEmpty())
        return;
    isLock = true;
    for (const EventName name : voidEvents) {
        const std::string label = EnumName(name);
        Loop::Guard(label, [&] { EventUtils::TriggerEventListener(name); });
        if (name == EventName::RefreshStat) {
            Loop::Guard(label, [] { showBattlePointToast(); });
            Loop::Guard(label, [] { resetCachedBattlePoint(); });
        }
    }
    const auto raise = [](const auto& events) {
        for (const auto& [name, arguments] : events)
            for (const auto& argument : arguments)
                Loop::Guard(EnumName(static_cast<EventName>(name)), [&] { EventUtils::TriggerEventListener(static_cast<EventName>(name), argument); });
    };
    raise(stringEvents);
    raise(intEvents);
    RemoveAllDictionary();
    isLock = false;
}

void EndOfFrameManager::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::RefreshSkillRedDots, { this, &EndOfFrameManager::RefreshSkillRedDots });
    EventUtils::Listen(Shown(), EventName::RefreshPassiveSkillRedDots, { this, &EndOfFrameManager::RefreshPassiveSkillRedDots });
    EventUtils::Listen(Shown(), EventName::RefreshPetRedDots, { this, &EndOfFrameManager::RefreshPetRedDots });
}

void EndOfFrameManager::OnStarted()
{
    Loop::Register(Loop::Repeat::EndOfFrame, [manager = Ref<EndOfFrameManager>(this)] {
        if (!manager || manager->isApplicationQuit)
            return false;
        manager->Flush();
        return true;
    });
}

void EndOfFrameManager::OnQuit()
{
    SingletonBehaviour::OnQuit();
    isApplicationQuit = true;
}

static void RefreshDots(RedDotSource pieces)
{
    RedDotUtils::Refresh(pieces);
    RedDotUtils::Refresh(RedDotSource::TacticsBuilds); // an awakening may open a level
}
void EndOfFrameManager::RefreshSkillRedDots() { RefreshDots(RedDotSource::Skills); }
void EndOfFrameManager::RefreshPassiveSkillRedDots() { RefreshDots(RedDotSource::PassiveSkills); }
void EndOfFrameManager::RefreshPetRedDots() { RefreshDots(RedDotSource::Pets); }

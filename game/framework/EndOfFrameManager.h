#pragma once
#include "engine/FeatureCalls.h"
#include "engine/Maps.h"
#include "engine/Name.h"
#include "framework/EventName.h"
#include "framework/SingletonBehaviour.h"
#include <vector>

// Filled by the features whose work is done once a frame, however often it was asked for.
inline FeatureCall<void()> applyTotalStats{ "applyTotalStats" };           // rebuilds the hero's totals, before anybody hears of RefreshStat
inline FeatureCall<void()> showBattlePointToast{ "showBattlePointToast" }; // the change of strength since the baseline
inline FeatureCall<void()> resetCachedBattlePoint{ "resetCachedBattlePoint" };

// Collects the events of a frame and raises each distinct one once after all updates: first those without argument, then
// texts, then numbers, each kind in the order of its first raising. What is raised meanwhile runs at once.
class EndOfFrameManager : public SingletonBehaviour<EndOfFrameManager> {
public:
    void AddTriggerEvent(EventName name);
    void AddTriggerEvent(EventName name, Name text);
    void AddTriggerEvent(EventName name, int number);
    void RemoveAllDictionary();

    void OnEnabled() override;
    void OnStarted() override;
    void OnQuit() override;

private:
    template<class T> void Queue(OrderedMap<int, std::vector<T>>& events, EventName name, T argument);
    void Flush();
    void RefreshSkillRedDots();
    void RefreshPassiveSkillRedDots();
    void RefreshPetRedDots();

    bool isApplicationQuit = false;
    std::vector<EventName> voidEvents;
    OrderedMap<int, std::vector<Name>> stringEvents;
    OrderedMap<int, std::vector<int>> intEvents;
    bool isLock = false; // a flush is running
};

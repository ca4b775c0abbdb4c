#pragma once
#include "data/MetaImageInfo.h"
#include "engine/DateTime.h"
#include "engine/Fields.h"
#include "engine/Json.h"
#include "engine/Maps.h"
#include "engine/Task.h"
#include <map>
#include <string>
#include <vector>

// Kinds of events of which several can run; other numbers have no name.
NAMED_ENUM(EventContentType, GuildRaid = 1, SummonTacticsPickup = 2, ConquestMap = 5, StelePickUp = 12)

// An entry of the calendar. What its values mean depends on its key.
struct EventContentInfo {
    explicit EventContentInfo(const Json& row);
    bool IsOngoing() const; // at its first and at its last moment, too

    int id = 0;
    EventContentType event_type{};
    std::string event_key;
    DateTime start_time, end_time;
    double value_1 = 0, value_2 = 0, value_3 = 0, value_4 = 0, value_5 = 0;
    FIELDS_ROOT(id, event_type, event_key, start_time, end_time, value_1, value_2, value_3, value_4, value_5)
};

// What runs now is the server's decision. It is asked while the game loads, with each new day, and from time to time.
namespace EventContentUtils {
inline constexpr const char* EventPassKey = "EVENT_PASS";
inline constexpr const char* EventCostumePassKey = "EVENT_COSTUME_PASS";
inline constexpr const char* EventSeasonInfoKey = "EVENT_SEASON_INFO";
inline constexpr const char* EventFieldDropItemKey = "EVENT_SEASON_STAGEDROP";
inline constexpr const char* ConquestContentsKey = "CONQUEST_CONTENTS";
inline constexpr const char* EventCollectionKey = "EVENT_COLLECTION_";
inline constexpr const char* EventBoostingInfoKey = "EVENT_BOOSTING_INFO";
inline constexpr const char* ConquestLockBackTimeKey = "CONQUEST_LOCK_BACK_TIME";
inline constexpr const char* EventNewbieStageKey = "EVENT_NEWBIE_STAGE";
inline constexpr const char* WorldBossInfoKey = "WORLD_BOSS_INFO";

Task<bool> RefreshEventContent(bool isShowIndicator = false); // unless the last answer still holds
void SetEventContent(const Json& entries);                    // in place of all
void PayOwed(const ItemAmounts& owed);                        // what he had reached in a run that is over, and didn't claim
bool IsEventOngoing(std::string_view eventKey);
const EventContentInfo* FindEventContentInfo(std::string_view event_key); // running or not
std::vector<const EventContentInfo*> FindEventContentInfos(EventContentType eventType);
std::map<int, const EventContentInfo*> Collections(); // by the number of the collection
}

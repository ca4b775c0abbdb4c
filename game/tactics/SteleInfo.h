#pragma once
#include "tactics/TacticsInfo.h"

class SteleInfo : public TacticsInfo {
public:
    int steleId = 0;
    FIELDS(ServerInfo, steleId, amount, level, awakenLevel)
};
class SteleInfoManager : public ServerManager<SteleInfoManager, SteleInfo, &SteleInfo::steleId> {};

class SteleEquipInfo : public EquipPlaces<12> {
public:
    template<class V> void VisitFields(V&& visit)
    {
        visit("preset, stele_1, stele_2, stele_3, stele_4, stele_5, stele_6, stele_7, stele_8, stele_9, stele_10, stele_11, stele_12", preset, places[0],
            places[1], places[2], places[3], places[4], places[5], places[6], places[7], places[8], places[9], places[10], places[11]);
    }
};
class SteleEquipInfoManager : public ServerManager<SteleEquipInfoManager, SteleEquipInfo, &SteleEquipInfo::preset> {};

// Which stele the player has chosen in an event that favours one. Only the server writes it.
class SteleSelectInfo : public ServerInfo {
public:
    int weekIndex = 0;
    Name event_key;
    int selectedPickupItemId = 0, summonCount = 0;
    std::int64_t summonExp = 0;
    DateTime select_time, week_start_time, reset_time; // the choice counts until the last
    FIELDS(ServerInfo, weekIndex, event_key, selectedPickupItemId, summonCount, summonExp, select_time, week_start_time, reset_time)
};
class SteleSelectInfoManager : public ServerManager<SteleSelectInfoManager, SteleSelectInfo, &SteleSelectInfo::event_key> {
public:
    const SteleSelectInfo& SetServerInfo(const Json& row); // of a reply; of two choices in an event the one that counts longer stays
};

#pragma once
#include "data/SharedEnums.h"
#include "player/ServerManager.h"

// How far the summons of one kind have come. The server counts them, the client the rewards that were claimed for them.
class SummonProgress : public ServerInfo {
public:
    Loaded<int> summon_exp;
    Saved<int> receive_count;
    // What the reply to a summon says. It may not know yet of a claim that is still to be saved: that stays.
    void SetServerInfo(const Json& row);
};

class SummonEquipmentInfo : public SummonProgress {
public:
    EquipType equip_type{};
    FIELDS(ServerInfo, equip_type, summon_exp, receive_count)
};
class SummonEquipmentInfoManager : public ServerManager<SummonEquipmentInfoManager, SummonEquipmentInfo, &SummonEquipmentInfo::equip_type> {};

class SummonTacticsInfo : public SummonProgress {
public:
    TacticsType tactics_type{};
    std::string event_key;           // of the event that favours a piece; empty for the usual summons
    Quiet<int> selectedPickupItemId; // as the server told it
    void SetServerInfo(const Json& row);
    FIELDS(ServerInfo, tactics_type, event_key, selectedPickupItemId, summon_exp, receive_count)
};
class SummonTacticsInfoManager
    : public ServerManager<SummonTacticsInfoManager, SummonTacticsInfo, &SummonTacticsInfo::tactics_type, &SummonTacticsInfo::event_key> {};

#pragma once
#include "data/GuardianTables.h"
#include "player/ServerManager.h"

// A guardian under contract: he is exactly when there is a record.
class GuardianInfo : public ServerInfo {
public:
    int guardianId = 0;
    Saved<int> level;
    FIELDS(ServerInfo, guardianId, level)
};
class GuardianInfoManager : public ServerManager<GuardianInfoManager, GuardianInfo, &GuardianInfo::guardianId> {};

// The guardian of a preset.
class GuardianEquipInfo : public ServerInfo {
public:
    int preset = 0;
    Saved<int> guardianId;
    FIELDS(ServerInfo, preset, guardianId)
    GuardianEquipInfo() { guardianId = -1; } // nobody
};
class GuardianEquipInfoManager : public ServerManager<GuardianEquipInfoManager, GuardianEquipInfo, &GuardianEquipInfo::preset> {};

class GuardianStatInfo : public ServerInfo {
public:
    int statId = 0;
    Saved<double> statLevel;
    FIELDS(ServerInfo, statId, statLevel)
};
class GuardianStatInfoManager : public ServerManager<GuardianStatInfoManager, GuardianStatInfo, &GuardianStatInfo::statId> {};

// The blessing that a slot has drawn last.
class ContentsOptionGuardianInfo : public ServerInfo {
public:
    Name guardianDataId;
    int slotIndex = 0, optionId = 0;
    RarityType optionRarity{};
    bool isLock = false;
    FIELDS(ServerInfo, guardianDataId, slotIndex, optionId, optionRarity, isLock)
};
class ContentsOptionGuardianInfoManager
    : public ServerManager<ContentsOptionGuardianInfoManager, ContentsOptionGuardianInfo, &ContentsOptionGuardianInfo::guardianDataId,
          &ContentsOptionGuardianInfo::slotIndex> {};

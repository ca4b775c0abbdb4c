#pragma once
#include "player/ServerManager.h"

// What a preset brings besides the things that are worn: those of dungeons (10000 and the dungeon's id) and of the road's
// bosses (100) can be switched off.
class PlayerPresetInfo : public ServerInfo {
public:
    int preset = 0;
    Saved<int> option_preset_id = 1, perk_preset_id = 1;
    Saved<int> is_on; // 1 or 0
    FIELDS(ServerInfo, preset, option_preset_id, perk_preset_id, is_on)
};

class PlayerPresetInfoManager : public ServerManager<PlayerPresetInfoManager, PlayerPresetInfo, &PlayerPresetInfo::preset> {
public:
    PlayerPresetInfo& GetOrCreateInfo(int preset) { return FindOrAdd(preset); }
};

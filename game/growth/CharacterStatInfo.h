#pragma once
#include "player/ServerManager.h"

// How far the player has raised one of the hero's stats.
class CharacterStatInfo : public ServerInfo {
public:
    int statId = 0, statType = 0; // of the stat's row
    Saved<double> statLevel;
    FIELDS(ServerInfo, statId, statType, statLevel)
};

class CharacterStatManager : public ServerManager<CharacterStatManager, CharacterStatInfo, &CharacterStatInfo::statId, &CharacterStatInfo::statType> {
protected:
    void Refreshed() override { MarkAll(); }
};

#pragma once
#include "player/ServerInfo.h"

// The player's main record. As long as nobody signs in, everybody plays with a fresh one.
class PlayerInfo : public ServerInfo {
public:
    Saved<int> currentStageLevel = 1; // that the hero fights on
    Saved<int> currentHighLevel = 1;  // the highest that he has reached
    Saved<int> savedStageLevel;       // bookmarked; 0: none
    Quiet<double> gold, exp;
    Saved<double> dia;
    Quiet<DateTime> lastSaveTime;
    FIELDS(ServerInfo, currentStageLevel, currentHighLevel, savedStageLevel, gold, exp, dia, lastSaveTime)
};

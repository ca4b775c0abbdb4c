#pragma once
#include "engine/Task.h"
#include "player/ServerManager.h"

// The player's main record. Level, experience and gold change all the time: they go with the next save that something else
// asks for, or after ten minutes.
class PlayerInfo : public ServerInfo {
public:
    Quiet<int> level;
    Quiet<double> exp, gold;
    Saved<double> dia;
    Saved<int> currentStageLevel; // that the hero fights on
    Saved<int> currentHighLevel;  // the highest that he has reached
    Saved<int> savedStageLevel;   // bookmarked; 0: none
    Saved<int> currentTacticsPreset;
    Saved<bool> isPrologue;      // prologue and intro are behind him
    Saved<int> disconnectMaxDay; // the longest absence, in calendar days
    Saved<DateTime> lastAdShowTime;
    Saved<bool> isInfluence;
    Saved<int> selectEssencePreset, selectPerkPreset, selectContentsOptionPreset;
    Saved<int> equipTitleId, equipIconId, equipFrameId;
    Saved<double> currArtifactSummonTime, combat_point, dealRankHighScore, bisamuncheonRankHighScore;
    Loaded<DateTime> lastSaveTime; // travels beside the rows
    double extend_exp = 0;         // gained at the highest level; of this run only
    FIELDS(ServerInfo, level, exp, gold, dia, currentStageLevel, currentHighLevel, savedStageLevel, currentTacticsPreset, isPrologue, disconnectMaxDay,
        lastAdShowTime, isInfluence, selectEssencePreset, selectPerkPreset, selectContentsOptionPreset, equipTitleId, equipIconId, equipFrameId,
        currArtifactSummonTime, combat_point, dealRankHighScore, bisamuncheonRankHighScore, lastSaveTime)
};

// Also saves when the program is paused or quits, and welcomes the player back.
class PlayerManager : public ServerManager<PlayerManager, PlayerInfo> {
public:
    void UpdateDisconnectMaxDayBeforeLastSave(DateTime currentTime);
    DateTime EndAbsence();        // until now he has fought, or been paid for the time away
    void EndStandstill();         // in which somebody spoke: a long one was time away, too
    void TakeTime(DateTime told); // by the server while he plays, who is paid for the hours that the machine has slept through
    void SetStarting(bool isStarting) { this->isStarting = isStarting; } // nobody fights yet: saves don't end his absence
    bool IsAway() const { return isAway; }                               // also when he is back and his reward for it is still to come

    void OnCreated() override;
    void OnPaused() override;
    void OnResumed() override;

private:
    LifeTask MarkFromTimeToTime();
    DateTime StampSave();
    static Task<> Return(CancelToken newerReturn);

    bool isStarting = false;
    bool isAway = false;    // from a pause until he has been paid for it, or it was too short
    CancelSource returning; // the newest return counts
};

#pragma once
#include "engine/Context.h"
#include "engine/Name.h"

struct GlobalValues {
    int _curContentsId = -1;    // what is played: -1 the road, 100 a boss of the road with the preset for bosses, else the contents
    bool _isStageBreak = false; // after enough kills the boss comes; else the stage goes on. Set it through GlobalValueUtils
    bool _isAutoSummon = false; // summons go on by themselves
};

// The single numbers of the table "GlobalInfo", and what the whole game knows of the present run.
namespace GlobalValueUtils {
void Init(); // once the player is signed in
double GetMetaValue(Name dataId, double defaultValue);
bool IsStageBreak();
void SetStageBreak(bool isOn); // kept on this device
inline int CurContentsId() { return State<GlobalValues>()._curContentsId; }
}

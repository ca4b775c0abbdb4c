#pragma once
#include "battle/Hit.h"
#include "engine/Name.h"
#include <string>

// What worn steles add to the attacks of others.
namespace SteleUtils {
double GetDirectDmgRate(AttackMethod attackMethod, ElementTypes elementTypes); // on a hit; 0 for nothing
double GetSkillDmgRate(Name skillDataId);
int GetSkillExtraCount(Name skillDataId);
float GetJeonroegyeokjeonLightningRadius();
Name GetStelePrefabPath(Name skillDataId, int steleId); // the effect that this stele gives the skill; empty while it isn't worn

// A record of how damage comes about, for those who balance the game.
bool IsDirectDmgDebugLog();
void DirectDmgLog(const std::string& message);
}

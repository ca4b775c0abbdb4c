#pragma once
#include "data/ContentsTables.h"
#include "engine/Task.h"

// The boss that a guild fights together.
namespace GuildRaidUtils {
const MetaContentsInfo* FindCurrentRaid();   // null: the player has no guild, or there is no raid
double GetMyRecord();                        // the most damage that the player has dealt this season
Task<bool> SubmitResult(double dealAmount);  // to the server
}

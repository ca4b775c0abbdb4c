#pragma once
#include "data/ContentsTables.h"
#include "engine/Task.h"
#include "guild/GuildInfo.h"
#include "network/NetworkHelper.h"

// The boss that a guild fights together, from Friday to Sunday. Two of them take turns, by the season's number.
namespace GuildRaidUtils {
const ServerGuildRaidInfo* RaidInfo();     // null: the server hasn't told of one
const MetaContentsInfo* FindCurrentRaid(); // null: the player has no guild, or there is no raid
bool IsRaidDay();                          // Friday to Sunday
double GetMyRecord();                      // the most damage that the player has dealt this season
bool IsToFight();                          // he has yet to: all who have get a reward
int CountDefeats(double dealAmount);       // in one fight: the levels that the boss has climbed

Task<bool> GetGuildRaidInfo(bool forceUpdate, RequestOptions options = NetworkHelper::casual);
Task<bool> CheckGuildRaidEnter();           // false also when another season has begun
Task<> FindOutIfNew();                      // asks the server, and shows nothing
bool IsTooNew();                            // he joined after the season had begun, and is refused until the next one
Task<bool> SubmitResult(double dealAmount); // to the server
Task<> ShowResult(bool isNewRecord);        // of the fight that has just ended
Task<bool> TakeGuildRaidReward();
Task<bool> RefreshHistory();                                                // of this season and the one before
const std::vector<ServerGuildRaidHistoryInfo>& GetHistory(bool isLastWeek); // the best first
void RefreshGuildRaidRedDots();
void Forget();
}

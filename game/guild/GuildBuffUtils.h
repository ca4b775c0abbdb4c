#pragma once
#include "data/GuildTables.h"
#include "engine/Task.h"
#include "network/NetworkHelper.h"
#include "player/ServerManager.h"

// How long one of the guild's drums still plays for this player.
class GuildBuffMemberInfo : public ServerInfo {
public:
    int buff_id = 0;
    Saved<DateTime> buff_active_end_time;
    FIELDS(ServerInfo, buff_id, buff_active_end_time)
};
class GuildBuffMemberInfoManager : public ServerManager<GuildBuffMemberInfoManager, GuildBuffMemberInfo, &GuildBuffMemberInfo::buff_id> {};

// The guild's drums: the master raises them for all, each member has them played for himself. They count while he has a guild.
namespace GuildBuffUtils {
inline constexpr double GUILD_BUFF_MAX_HOUR = 36; // from then on nobody can add to it

int GetBuffLevel(int buffId);
int ComputeGuildBuffLevel(); // of all together
DateTime GetBuffEndDateTime(int buffId);
bool IsGuildBuffActive(int buffId);
int GuildBuffActiveCount();
inline bool IsGuildBuffAnyActive() { return GuildBuffActiveCount() > 0; }
bool IsMaxTimeGuildBuff(int buffId);
bool IsMaxLevel(const MetaGuildBuffInfo& row);
double ComputeStatValue(const MetaGuildBuffInfo& row); // while it plays
std::string ComputeGuildBuffStatDisplayValue(const MetaGuildBuffInfo& row);

void SetGuildBuffInfo(const MetaGuildBuffInfo& row); // plays it once more; pays nothing
bool CanPlay(const MetaGuildBuffInfo& row);          // it is silent, and he has a coin for it
bool BuyGuildBuff(const MetaGuildBuffInfo& row);
Task<bool> GetGuildBuffMasterInfo(RequestOptions options = NetworkHelper::casual);
Task<bool> AddGuildBuffMasterLevel(int buff_id); // only the master
Task<bool> ResetGuildBuffMasterLevel();
void ApplyGuildBuffActiveStatValuesToPlayerStat();
void Forget(); // the levels: they were another guild's
}

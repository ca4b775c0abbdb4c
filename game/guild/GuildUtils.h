#pragma once
#include "data/GuildTables.h"
#include "engine/Handler.h"
#include "guild/GuildInfo.h"
#include "network/KeptRead.h"
#include "network/NetworkHelper.h"
#include "network/ReadFields.h"
#include <optional>

// What the client knows of the player's guild between two answers of the server, which decides everything.
struct GuildState {
    std::vector<ServerGuildInfo> recommendGuildInfos; // of the join screen: recommended, found by name or the best, whatever was read last
    std::vector<ServerGuildInfo> appGuildInfos;       // to which he has applied
    std::vector<ServerGuildMemberInfo> myGuildMemberInfos;
    std::vector<ServerGuildWaitMemberInfo> myGuildWaitMemberInfos;
    std::optional<ServerGuildHistoryInfo> myGuildHistoryInfo;
    std::optional<std::vector<ServerGuildFlagInfo>> guildFlagInfos; // none: the server hasn't told yet
    std::vector<ServerGuildVisitorInfo> guildVisitorInfos;
    std::vector<ServerGuildAttendanceInfo> todayGuildAttendanceInfos, yesterdayGuildAttendanceInfos;

    // A ranking, and the own guild's row in it.
    struct Ranking {
        std::vector<ServerGuildRankInfo> list;
        std::optional<ServerGuildRankInfo> own;
        KeptRead listRead{ .seconds = 300 }, ownRead{ .seconds = 300 };
        void Forget() // the next time it is asked for
        {
            listRead.Forget();
            ownRead.Forget();
        }
    };
    Ranking pointRanking, raidRanking;

    bool isGuildRaidOpend = true; // until the server says no

    std::optional<ServerGuildInfo> myGuildInfo; // pages hold it: a new answer fills it anew in its place
    KeptRead guildRead{ .seconds = 600 }, memberRead{ .seconds = 600 };
    const char* farewell = nullptr; // he has asked to go, and the answer is missing: what he hears once the guild is gone
};

// Which of two emblems, rankings, rewards. The page is the same.
enum class GuildRanking { Points, Raid };

namespace GuildUtils {
inline constexpr int CODE_NO_GUILD = 428, CODE_GUILD_LEAVE_TIME_NOT_ENOUGH = 254, CODE_GUILD_RAID_SEASON_MISSMATCH = 256;

// --- the own guild
const ServerGuildInfo* MyGuildInfo(); // null: the player has none
inline bool IsMyGuildExist() { return MyGuildInfo(); }
bool IsMe(const BigInteger& player);
void LeaveMyGuild();                                            // the server said so: all that was known of it is forgotten
Task<bool> OpenGuildContents(std::string tabKey = "GuildInfo"); // its hall, or the way into one; false, and he knows why
Task<> EnterNewGuild(const char* news);                         // he belongs to one now: from the search into its hall
Task<bool> RefreshMyGuildInfo(RequestOptions options = NetworkHelper::casual);
void ResetRefreshMyGuildTime(); // it and its members have changed: the next time they are asked for, and the rankings, too
Task<bool> RefreshGuildMemberInfos(RequestOptions options = NetworkHelper::casual);
Task<bool> RefreshGuildWaitMemberInfos(RequestOptions options = NetworkHelper::casual); // for those who may let them in
Task<> ReadAgain();                                                                     // after a refusal: he may have been expelled, or leads no more
Task<> LookForApplicants();                                                             // meanwhile, so that his red dots lead him to them
void TakeMyGuildInfo(const NetworkReturnObject& reply);                                 // the first guild of its list
// Asks the server about it: `ask` gets its id before the rest. Without a guild the answer is no.
template<class Ask, class... Rest>
Task<bool> AskMyGuild(Ask ask, Rest... rest)
{
    co_return IsMyGuildExist() && co_await ask(MyGuildInfo()->guild_uid, rest...);
}
// What the server has done is paid, whatever page is open by then, and what it refuses costs nothing.
void Pay(Name itemId, double amount, const char* saveReason);

// --- others
enum class GuildList { Recommended, Named, Best };
Task<bool> RefreshGuildInfos(GuildList list, std::string guildName = {}, RequestOptions options = NetworkHelper::casual); // the options are those of a search
Task<bool> RefreshAppGuildInfos();
Task<> ShowGuild(BigInteger guild_uid); // any guild, with its members

// --- what a refusal says to the player; nothing of a success. Whether there are words for it
bool ProcessErrorGuildAPI(const NetworkReturnObject& reply);
void AnswerRefusal(const NetworkReturnObject& reply); // the same for a tap to which nothing else answers: without words he hears that it failed
template<class Record>
OnReply Into(std::vector<Record>& list) // for what is asked of the own guild and kept as a list
{
    return [&list](const NetworkReturnObject& reply) {
        if (reply.isSuccess)
            list = ReadRecords<Record>(reply.returnValue);
        ProcessErrorGuildAPI(reply);
    };
}
// A success of founding or joining may still say that he left another guild less than a day ago.
bool MustWaitAfterLeaving(const NetworkReturnObject& reply);

// What a leader or a member decides: a question, the request, a word that it is done, and the guild as it is from then on.
struct GuildDecision {
    const char *question = nullptr, *done = nullptr; // without a question it is done at once
    bool isWarning = false;
    bool isFarewell = false; // he has no guild any more
};
void Ask(GuildDecision decision, std::function<Task<bool>(const BigInteger& guild_uid, const OnReply&)> request, Handler<> onDone = {});

// --- levels and roles
int ComputeGuildLevel();
double ComputeGuildBuffEnhanceAmount(); // points that are still free for buffs
struct GuildExp {
    int reached, required;
};
GuildExp ComputeGuildExp(const ServerGuildInfo& guild); // within its level; 0 of 0 at the top
NAMED_ENUM(GuildRole, Member, SubMaster, Master)
GuildRole RoleOf(const BigInteger& player, const ServerGuildInfo& guild);
bool HasAllSubMasters(const ServerGuildInfo& guild); // there are two at most
bool IsGuildMaster();
bool IsGuildSubMaster();
bool IsGuildLeader(); // one of both
const char* RoleText(GuildRole role);
void SortGuildMembers(const ServerGuildInfo& guild, std::vector<ServerGuildMemberInfo>& members);
std::string GetLastSaveTimeString(DateTime lastSaveTime);

// --- emblem, name and guests' book
const MetaGuildFlagInfo* FindGuildFlagInfo(int id, FlagType flagType); // the first of its kind for an unknown id
bool IsOwnGuildFlag(const MetaGuildFlagInfo& row);
bool IsGuildFlagForSale(const MetaGuildFlagInfo& row); // the server has told that it isn't the guild's
Task<bool> RefreshGuildFlagInfos();
Task<bool> BuyFlag(const MetaGuildFlagInfo* row);
Task<bool> SetGuildFlagInfo(int flagId, int shapeId);
Task<bool> SetGuildNameInfo(std::string guildName);
Task<bool> GetGuildVisitorInfo();
Task<bool> SetGuildVisitorInfo(std::string body);

// --- signing in, in GuildAttendance.cpp
Task<bool> GetTodayGuildAttendanceInfos(RequestOptions options = NetworkHelper::casual);
Task<bool> GetYesterdayGuildAttendanceInfos(RequestOptions options = NetworkHelper::casual);
Task<> RefreshSharedRewards(RequestOptions options = NetworkHelper::casual); // what all have earned together for each member: reads what their red dots need
void RefreshRedDots();
bool IsAnyRewardWaiting();
Task<bool> SignIn();
bool HasSignedIn(const std::vector<ServerGuildAttendanceInfo>& day, const BigInteger& player);
bool IsReceivedTodayAttendance();
bool CanReceiveGuildAttendanceReward(const MetaGuildAttendanceRewardInfo& row);
bool IsReceivedGuildAttendanceReward(const MetaGuildAttendanceRewardInfo& row);
Task<bool> ReceiveGuildMemberAttendanceReward();
// Goods that a reply lists: they are his, and saved, before anything else is asked.
void Receive(const Json& data, const char* ids, const char* amounts, const char* reason);
void TakeMemberReward(const NetworkReturnObject& reply, const char* reason); // what the whole guild has earned for each of its members

// --- rankings, in GuildRankings.cpp
GuildState::Ranking& RankingOf(GuildRanking ranking);
Task<> RefreshRanking(GuildRanking ranking);
Task<> RefreshGuildRankRewardRedDots(bool isShowIndicator); // shows him, too, that he was expelled
Task<> ReceiveWeeklyRankReward();

std::pair<ServerGuildInfo, std::vector<ServerGuildMemberInfo>> Sample(); // to show the screens with
}

#include "conquest/ConquestRanks.h"
#include "battle/PlayerStatUtils.h"
#include "battle/StatKeyUtils.h"
#include "conquest/ConquestMissionUtils.h"
#include "conquest/ConquestUtils.h"
#include "data/ConquestRules.h"
#include "engine/Context.h"
#include "engine/Format.h"
#include "events/EventContentUtils.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/GlobalTimer.h"
#include "framework/LocalUtils.h"
#include "framework/RedDotUtils.h"
#include "framework/ToastPopup.h"
#include "guild/GuildUtils.h"
#include "network/KeptRead.h"
#include "network/ReadFields.h"
#include "network/RequestFields.h"
#include "player/ContentsLockUtils.h"
#include "player/Deeds.h"
#include "player/RewardUtils.h"
#include "player/ServerRefusal.h"
#include "player/UserUtils.h"
#include "start/GameStart.h"
#include <algorithm>
#include <map>

static const StartSteps::Fill start{ StartStep::ConquestRank, +[] { return ConquestUtils::StartMyConquestRankTimer(); } };
static const RedDotSources::Fill redDots{ RedDotSource::Conquest, &ConquestUtils::RefreshRedDots };

namespace {
struct Forts {
    std::vector<ConquestMyRankInfo> ranked;
    std::vector<ConquestWaitRankInfo> held;
    std::map<int, ConquestBoard> boards;
    std::map<int, int> chances; // by fort: the rank that he would have at least; 0: the server doesn't say
    std::optional<ConquestBoard> week;
    std::map<int, std::vector<ConquestRankEntry>> guild; // by fort
    BigInteger guildUid;                                 // the player's by then
    KeptRead ownRead{ .seconds = 600 }, weekRead{ .seconds = 600 }, guildRead{ .seconds = 600 };
    double medals = 0;
};

template<class Info>
const Info* Find(const std::vector<Info>& infos, int nodeId)
{
    const auto found = std::ranges::find(infos, nodeId, &Info::nodeId);
    return found == infos.end() ? nullptr : &*found;
}
const MetaContentsConquestInfo* FindNode(int nodeId) { return ConquestUtils::FindMetaInfo(ConquestUtils::GetCurrentSet(), nodeId); }

ConquestBoard BoardOf(const Json& told)
{
    ConquestBoard board;
    for (const Json& row : told["ranks"].Items())
        board.ranks.emplace_back(row);
    if (const Json& own = told["myRank"])
        board.myRank.emplace(own);
    return board;
}

// As they are after the last counting of the ranks, and for the guild that he is in now. What the server told before that is asked for anew.
Forts& CountedForts()
{
    Forts& forts = State<Forts>();
    for (KeptRead* read : { &forts.ownRead, &forts.weekRead, &forts.guildRead })
        if (const auto counting = ConquestRules::GetNextRankAggregationTime(read->asked); counting && *counting <= GameUtils::GetKstTime())
            read->Forget();
    const ServerGuildInfo* own = GuildUtils::MyGuildInfo();
    const BigInteger guildUid = own ? own->guild_uid : BigInteger();
    if (std::exchange(forts.guildUid, guildUid) != guildUid) {
        forts.guildRead.Forget();
        forts.weekRead.Forget();
    }
    return forts;
}

void HoldingsChanged()
{
    ConquestUtils::RefreshRedDots();
    EventUtils::TriggerEventListener(EventName::RefreshConquest);
}
}

// --- what the server told --------------------------------------------------------------------------------------------

static Task<> AskForHoldings(Forts& forts, RequestOptions options)
{
    forts.ownRead.Forget();
    const bool areRanksTold = co_await NetworkAPI::GetMyConquestRanks(
        [&forts](const NetworkReturnObject& reply) {
            if (reply.isSuccess)
                forts.ranked = ReadRecords<ConquestMyRankInfo>(reply.returnValue);
        },
        options);
    const bool areFortsTold = co_await NetworkAPI::GetMyConquestWaitRanks(
        [&forts](const NetworkReturnObject& reply) {
            if (reply.isSuccess)
                forts.held = ReadRecords<ConquestWaitRankInfo>(reply.returnValue);
        },
        options);
    if (areRanksTold && areFortsTold)
        forts.ownRead.Keep();
    forts.boards.clear();
    forts.chances.clear();
    ConquestUtils::RefreshRedDots();
}

// What a run there begins with counts already. How hard he would strike a siege's giant nobody knows.
static double GetSureScore(const MetaContentsConquestInfo& node)
{
    return node.contentsType == ConquestContentsType::DamageBoss ? 0 : ConquestUtils::GetStartStage(&node);
}

Task<> ConquestUtils::RefreshMyConquestRanks(bool forceRefresh, RequestOptions options)
{
    Forts& forts = CountedForts();
    if (forceRefresh || !forts.ownRead.IsFresh())
        co_await AskForHoldings(forts, options);
    for (const MetaContentsConquestInfo* fort; forts.ownRead.IsFresh() && (fort = FindFreeFort()) && !forts.chances.contains(fort->nodeId);)
        forts.chances[fort->nodeId] = co_await GetExpectedRank(fort->nodeId, GetSureScore(*fort), options);
}

Task<> ConquestUtils::RefreshConquestNodeRanks(int nodeId)
{
    constexpr int DefaultRankLimit = 100;
    Forts& forts = CountedForts();
    if (forts.boards.contains(nodeId) && forts.ownRead.IsFresh())
        co_return;
    co_await NetworkAPI::GetConquestNodeRanks(nodeId, DefaultRankLimit, [&forts, nodeId](const NetworkReturnObject& reply) {
        if (reply.isSuccess)
            forts.boards[nodeId] = BoardOf(reply.returnValue);
    });
}

Task<> ConquestUtils::RefreshConquestWeeklyRanks()
{
    Forts& forts = CountedForts();
    co_await forts.weekRead.Refresh(&NetworkAPI::GetConquestWeeklyRanks, [&forts](const NetworkReturnObject& reply) {
        if (reply.isSuccess)
            forts.week = BoardOf(reply.returnValue);
    });
}

Task<bool> ConquestUtils::RefreshGuildNodeRanks()
{
    Forts& forts = CountedForts();
    const ServerGuildInfo* guild = GuildUtils::MyGuildInfo();
    if (!guild) {
        forts.guild.clear();
        forts.guildRead.Forget();
        co_return true;
    }
    std::vector<NetworkAPI::NodeMaxRank> nodes;
    for (const MetaContentsConquestGuildMissionInfo* mission : MetaInfoManager::metaContentsConquestGuildMissionInfos) {
        const MetaContentsConquestInfo* node = FindNode(mission->nodeId);
        nodes.push_back({ mission->nodeId, node ? node->maxDominancePlayer : 0 });
    }
    co_return co_await forts.guildRead.Refresh(
        [guildUid = guild->guild_uid, nodes](const OnReply& take) { return NetworkAPI::GetConquestGuildNodeRanks(guildUid, nodes, take); },
        [&forts](const NetworkReturnObject& reply) {
            tellRefusal(reply);
            if (!reply.isSuccess)
                return;
            forts.guild.clear();
            for (const Json& node : reply.returnValue["nodeRanks"].Items()) {
                auto& members = forts.guild[static_cast<int>(node["nodeId"].Integer())];
                members.clear();
                for (const Json& member : node["members"].Items())
                    if (ConquestRankEntry entry(member); entry.score != 0)
                        members.push_back(std::move(entry));
            }
        });
}

Task<int> ConquestUtils::GetExpectedRank(int nodeId, double score, RequestOptions options)
{
    int rank = 0;
    co_await NetworkAPI::GetConquestExpectedRank(
        nodeId, score, [&rank](const NetworkReturnObject& reply) { rank = static_cast<int>(reply.returnValue["expectedRank"].Integer()); }, options);
    co_return rank;
}

const ConquestMyRankInfo* ConquestUtils::GetMyRankInfo(int nodeId) { return Find(State<Forts>().ranked, nodeId); }
const ConquestWaitRankInfo* ConquestUtils::GetMyWaitRankInfo(int nodeId) { return Find(State<Forts>().held, nodeId); }
const std::vector<ConquestWaitRankInfo>& ConquestUtils::GetAllMyWaitRankInfos() { return State<Forts>().held; }
const ConquestBoard* ConquestUtils::GetNodeRanks(int nodeId)
{
    const auto& boards = State<Forts>().boards;
    const auto found = boards.find(nodeId);
    return found == boards.end() ? nullptr : &found->second;
}
const std::vector<ConquestRankEntry>& ConquestUtils::GetGuildNodeRankList(int nodeId) { return State<Forts>().guild[nodeId]; }
const ConquestBoard* ConquestUtils::GetWeeklyRanks()
{
    const auto& week = State<Forts>().week;
    return week ? &*week : nullptr;
}

// --- how the player stands -------------------------------------------------------------------------------------------

bool ConquestUtils::IsOverMaxDominance(int nodeId)
{
    const ConquestMyRankInfo* own = GetMyRankInfo(nodeId);
    const MetaContentsConquestInfo* node = FindNode(nodeId);
    return own && node && own->rank > node->maxDominancePlayer;
}

bool ConquestUtils::TakesScores(int nodeId)
{
    const MetaContentsConquestInfo* node = FindNode(nodeId);
    return node && ConquestRules::TakesScores(GameUtils::GetTime(), node->opentime);
}
bool ConquestUtils::IsNewRecord(int nodeId, double score)
{
    const ConquestWaitRankInfo* held = GetMyWaitRankInfo(nodeId);
    const ConquestMyRankInfo* ranked = GetMyRankInfo(nodeId);
    return TakesScores(nodeId) && (!held || (score > held->score && (!ranked || score > ranked->score)));
}

bool ConquestUtils::IsShown()
{
    const EventContentInfo* entry = EventContentUtils::FindEventContentInfo(EventContentUtils::ConquestContentsKey);
    return entry && entry->IsOngoing() && entry->value_1 == 1;
}
bool ConquestUtils::HasConquestAction()
{
    const auto& held = GetAllMyWaitRankInfos();
    if (!ConquestRules::GetIsStartSeason(GameUtils::GetTime()))
        return false;
    return held.size() < CHALLENGE_NODE_MAX || std::ranges::any_of(held, &IsOverMaxDominance, &ConquestWaitRankInfo::nodeId);
}

// Until the season ends, if he takes it today.
static double GetMedalsInSight(const MetaContentsConquestInfo& node)
{
    const DateTime now = GameUtils::GetKstTime();
    const auto nights = static_cast<double>((ConquestRules::GetRemainSeasonTime(now) - now.Date()).ticks / TimeSpan::day);
    const ConquestUtils::DailyMedals medals = ConquestUtils::GetDailyMedals(node);
    const double sum = nights * (medals.amount + medals.bonus);
    return sum + ConquestMissionUtils::GetRewardInSight(node.nodeId, sum);
}

const MetaContentsConquestInfo* ConquestUtils::FindFreeFort()
{
    if (!IsShown() || !ContentsLockUtils::CanEnterContents(lockId) || !ConquestRules::GetIsStartSeason(GameUtils::GetTime())
        || GetAllMyWaitRankInfos().size() >= CHALLENGE_NODE_MAX)
        return nullptr;
    const MetaContentsConquestInfo* best = nullptr;
    for (const MetaContentsConquestInfo* node : MetaInfoManager::metaContentsConquestInfos.Under(GetCurrentSet())) {
        const auto chance = State<Forts>().chances.find(node->nodeId);
        const bool hasChance = chance == State<Forts>().chances.end() || chance->second <= node->maxDominancePlayer;
        if (hasChance && !IsOccupying(node->nodeId) && TakesScores(node->nodeId) && (!best || GetMedalsInSight(*node) > GetMedalsInSight(*best)))
            best = node;
    }
    return best;
}
bool ConquestUtils::CanTakeReward() { return GameUtils::GetKstTime().DayOfWeek() != Weekday::Tuesday; }
bool ConquestUtils::IsRewardWaiting() { return AvailableRewardAmount() > 0 && CanTakeReward(); }
double ConquestUtils::GetMyScore(int nodeId)
{
    const ConquestWaitRankInfo* held = GetMyWaitRankInfo(nodeId);
    return held ? held->score : 0;
}

std::vector<const MetaContentsConquestInfo*> ConquestUtils::GetMyNodes()
{
    std::vector<const MetaContentsConquestInfo*> nodes;
    for (const ConquestWaitRankInfo& held : GetAllMyWaitRankInfos())
        nodes.push_back(FindNode(held.nodeId));
    nodes.resize(CHALLENGE_NODE_MAX);
    return nodes;
}

std::string ConquestUtils::GetPlacesText(const MetaContentsConquestInfo& node)
{
    return node.maxDominancePlayer < MAX_DOMINANCE_UNLIMITED ? FormatNumber(node.maxDominancePlayer, "N0") : Text("unlimited");
}

std::string ConquestUtils::GetRankText(int nodeId)
{
    const MetaContentsConquestInfo* node = FindNode(nodeId);
    const ConquestMyRankInfo* own = GetMyRankInfo(nodeId);
    return !node ? "" : own ? GetRankText(*node, own->rank) : Format(Text("ratio"), Text("calculating_rankings"), GetPlacesText(*node));
}
std::string ConquestUtils::GetRankText(const MetaContentsConquestInfo& node, int rank)
{
    constexpr const char* RANK_COLOR_BAD = "FA7C00";
    return Format(Text(rank > node.maxDominancePlayer ? "ratio_color" : "ratio"), FormatNumber(rank, "N0"), GetPlacesText(node), RANK_COLOR_BAD);
}

static const MetaContentsConquestSeasonInfo* SeasonOf(int nodeId) { return ConquestUtils::FindSeasonMetaInfo(ConquestUtils::GetSeasonIndex(), nodeId); }
bool ConquestUtils::IsCurrentBuffArea(int nodeId)
{
    const MetaContentsConquestSeasonInfo* season = SeasonOf(nodeId);
    return season && season->isBuffArea;
}

static int FindLastPaidRank(const MetaContentsConquestInfo& node)
{
    int last = 0;
    for (const MetaContentsConquesNodeRankInfo* band : MetaInfoManager::metaContentsConquesNodeRankInfos.Find(node.nodeId))
        last = std::max(last, std::min(band->endRank, node.maxDominancePlayer));
    return last;
}

ConquestUtils::DailyMedals ConquestUtils::GetDailyMedals(const MetaContentsConquestInfo& node)
{
    const ConquestMyRankInfo* own = GetMyRankInfo(node.nodeId);
    DailyMedals medals{ .amount = IsOverMaxDominance(node.nodeId) ? 0 : ConquestRules::GetMedals(node, own ? own->rank : FindLastPaidRank(node)) };
    if (IsCurrentBuffArea(node.nodeId))
        medals.bonus = medals.amount * ConquestRules::richLand;
    return medals;
}

double ConquestUtils::GetExpectedPointPerDay()
{
    double sum = 0;
    for (const ConquestMyRankInfo& own : State<Forts>().ranked)
        if (const MetaContentsConquestInfo* node = FindNode(own.nodeId); node && own.rank >= 1 && own.rank <= node->maxDominancePlayer) {
            const DailyMedals medals = GetDailyMedals(*node);
            sum += medals.amount + medals.bonus;
        }
    return sum;
}

std::string ConquestUtils::GetBuffText(int nodeId)
{
    const MetaContentsConquestSeasonInfo* season = SeasonOf(nodeId);
    return season && season->dominanceBuffStat
             ? StatKeyUtils::GetDescWithParam(season->dominanceBuffStat, season->dominanceBuffStatValue.GetDisplayValue(1))
             : "-";
}

std::pair<StatId, double> ConquestUtils::GetBuff(int nodeId)
{
    const MetaContentsConquestSeasonInfo* season = SeasonOf(nodeId);
    return season && season->dominanceBuffStat ? std::pair(season->dominanceBuffStat, season->dominanceBuffStatValue.GetValue(1)) : std::pair(StatId(), 0.0);
}

const MetaContentsConquestBlessInfo* ConquestUtils::FindBlessMetaInfo()
{
    const auto& rows = MetaInfoManager::metaContentsConquestBlessInfos;
    return rows.Find(ConquestRules::GetSeasonIndex(GameUtils::GetTime(), static_cast<int>(rows.Count())));
}

void ConquestUtils::ApplyConquestStats()
{
    PlayerStats& stats = State<PlayerStats>();
    stats._conquestStatDic.Clear();
    for (const ConquestWaitRankInfo& held : GetAllMyWaitRankInfos())
        if (const auto [stat, value] = GetBuff(held.nodeId); stat)
            stats._conquestStatDic.Set(stat, stats._conquestStatDic[stat] + value);
    stats._conquestDmgRates = {};
    if (const MetaContentsConquestBlessInfo* bless = FindBlessMetaInfo())
        stats._conquestDmgRates[static_cast<std::size_t>(bless->seasonBufElement)] = 1;
}

void ConquestUtils::RefreshRedDots()
{
    const bool isOpen = ContentsLockUtils::CanEnterContents(lockId);
    RedDotUtils::ChangeValue(RedDotUtils::CONQUEST_COMMON_ANY, isOpen && HasConquestAction());
    RedDotUtils::ChangeValue(RedDotUtils::CONQUEST_MEDALS, isOpen && IsRewardWaiting());
}

// --- what he does ----------------------------------------------------------------------------------------------------

Task<> ConquestUtils::RecordConquestRank(int nodeId, double score)
{
    co_await SendRecord([nodeId, score](const OnReply& take) {
        return NetworkAPI::RecordConquestRank(nodeId, score, UserUtils::GetUserNickname(),
            [nodeId, score, take](const NetworkReturnObject& reply) {
                take(reply);
                if (!reply.isSuccess)
                    return;
                auto& held = State<Forts>().held;
                if (const auto known = std::ranges::find(held, nodeId, &ConquestWaitRankInfo::nodeId); known != held.end())
                    known->score = score;
                else
                    held.push_back({ nodeId, score });
                HoldingsChanged();
            },
            { .onConnectFail = [] {} });
    });
}

const char* ConquestUtils::FindRetreatRefusal(int nodeId)
{
    if (!ConquestRules::GetIsStartSeason(GameUtils::GetTime()))
        return "is_not_season_start";
    const EventContentInfo* lock = EventContentUtils::FindEventContentInfo(EventContentUtils::ConquestLockBackTimeKey);
    const bool isLocked = lock && GameUtils::GetKstTime().Hour() >= static_cast<int>(lock->value_1);
    return isLocked && GetMyRankInfo(nodeId) && !IsOverMaxDominance(nodeId) ? "conquest_back_lock_msg" : nullptr;
}

Task<> ConquestUtils::CancelConquestOccupying(int nodeId)
{
    if (!ConquestRules::GetIsStartSeason(GameUtils::GetTime()))
        co_return ToastPopup::CreatePopup("is_not_season_start").Forget();
    if (!IsOccupying(nodeId))
        co_return;
    if (co_await NetworkAPI::CancelConquestOccupying(nodeId)) {
        Forts& forts = State<Forts>();
        std::erase_if(forts.held, [nodeId](const ConquestWaitRankInfo& each) { return each.nodeId == nodeId; });
        std::erase_if(forts.ranked, [nodeId](const ConquestMyRankInfo& each) { return each.nodeId == nodeId; });
        forts.boards.erase(nodeId);
        forts.guildRead.Forget();
    } else // it may be given up all the same, and only the answer was lost
        co_await RefreshMyConquestRanks(true, NetworkHelper::unseen);
    HoldingsChanged();
}

double ConquestUtils::AvailableRewardAmount() { return State<Forts>().medals; }

Task<std::optional<std::vector<NetworkAPI::NodeAmount>>> ConquestUtils::GetAllConquestAvailableReward(RequestOptions options, OnReply onRefused)
{
    std::optional<std::vector<NetworkAPI::NodeAmount>> waiting;
    co_await NetworkAPI::GetConquestAvailableReward(
        [&waiting, &onRefused](const NetworkReturnObject& reply) {
            if (!reply.isSuccess)
                return onRefused ? onRefused(reply) : void();
            waiting.emplace();
            double sum = 0;
            for (const Json& each : reply.returnValue["rewards"].Items()) {
                const int nodeId = static_cast<int>(each["nodeId"].Integer());
                waiting->push_back({ nodeId, each["availableReward"].Number() });
                sum += waiting->back().amount;
                ConquestMissionUtils::SetDominateTimeMissionProgress(nodeId, each["rewardItemAmount"].Number() + each["rewardItemBonusAmount"].Number());
            }
            State<Forts>().medals = sum;
            RefreshRedDots();
            ConquestMissionUtils::RefreshRedDots();
            EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshConquestMission);
        },
        std::move(options));
    co_return waiting;
}

// The server first: what it doesn't take off can't be given.
Task<bool> ConquestUtils::TakeAllConquestReward()
{
    if (!CanTakeReward())
        co_return ToastPopup::CreatePopup("conquest_reward_unavailable_time").Forget(), false;
    auto waiting = co_await GetAllConquestAvailableReward(NetworkHelper::casual, [](const NetworkReturnObject& reply) { tellRefusal(reply); });
    if (!waiting)
        co_return false;
    std::erase_if(*waiting, [](const NetworkAPI::NodeAmount& each) { return each.amount <= 0; });
    ItemAmounts goods;
    double sum = 0;
    for (const auto& [nodeId, amount] : *waiting)
        if (const MetaContentsConquestInfo* node = FindNode(nodeId); node && node->rewardItemType) {
            AddAmount(goods, { node->rewardItemType, amount });
            sum += amount;
        }
    if (goods.empty())
        co_return ToastPopup::CreatePopup("conquest_no_reward").Forget(), false;
    if (!co_await NetworkAPI::TakeConquestReward(*waiting))
        co_return false;
    State<Forts>().medals = 0;
    RefreshRedDots();
    Deeds::Report(Deed::ConquestRewarded, {}, sum);
    RewardUtils::Give(goods, "ConquestNodeReward");
    EventUtils::TriggerEventListener(EventName::RefreshConquest);
    co_return true;
}

Task<> ConquestUtils::StartMyConquestRankTimer(RequestOptions options)
{
    const bool isCounted = CountedForts().ownRead.asked.IsEmpty(); // since the last time
    co_await RefreshMyConquestRanks(false, options);
    co_await GetAllConquestAvailableReward(options);
    if (isCounted)
        EventUtils::TriggerEventListener(EventName::RefreshConquest);
    const DateTime now = GameUtils::GetTime(), newSeason = ConquestRules::GetRemainStartSeasonTime(now); // when all forts are free
    GlobalTimer::Instance()->AddTimer("ConquestDailyTimer", std::min(now + TimeSpan{ 10 * TimeSpan::minute }, newSeason).ticks,
        [] { StartMyConquestRankTimer(NetworkHelper::unseen).Forget(); });
}

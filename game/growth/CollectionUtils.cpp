#include "growth/CollectionUtils.h"
#include "battle/PlayerStatUtils.h"
#include "engine/Context.h"
#include "engine/FirstOf.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/RandomUtils.h"
#include "network/EventRequests.h"
#include "network/KeptRead.h"
#include "network/NetworkAPI.h"
#include "player/ServerSaveUtils.h"
#include <algorithm>
#include <optional>
#include <set>
#include <unordered_map>

using Piece = MetaCollectionPieceInfo;

SERVER_TABLE(CollectionPieceInfoManager)
static const StatSources::Fill source{ StatStep::Collections, &CollectionUtils::ApplyCollectionStatValuesToPlayerStat };

CollectionUtils::Pieces CollectionUtils::GetPiecesByCollectionId(int collection_id)
{
    Pieces pieces;
    for (const Piece* row : MetaInfoManager::metaCollectionPieceInfos)
        if (row->collection_id == collection_id && row->pieceType == PIECE_TYPE_PIECE)
            pieces.push_back(row);
    std::ranges::sort(pieces, {}, &Piece::piece_number);
    return pieces;
}
CollectionUtils::Pieces CollectionUtils::GetUnownedPieces(int collection_id)
{
    Pieces pieces = GetPiecesByCollectionId(collection_id);
    std::erase_if(pieces, &IsOwnedPiece);
    return pieces;
}

static const Piece* First(int collection_id, int pieceType = -1) // of any type
{
    return FirstOf(MetaInfoManager::metaCollectionPieceInfos,
        [=](const Piece* row) { return row->collection_id == collection_id && (pieceType < 0 || row->pieceType == pieceType); });
}
const Piece* CollectionUtils::GetCompleteImageInfo(int collection_id) { return First(collection_id, PIECE_TYPE_COMPLETE_IMAGE); }
std::string CollectionUtils::GetCollectionName(int collection_id) { return First(collection_id) ? Text(First(collection_id)->collection_name) : ""; }
std::string CollectionUtils::GetCollectionDesc(int collection_id) { return First(collection_id) ? Text(First(collection_id)->collection_desc) : ""; }

bool CollectionUtils::IsOwnedPiece(const Piece* piece)
{
    return piece && CollectionPieceInfoManager::Instance()->Find(piece->collection_id, piece->piece_number);
}
int CollectionUtils::GetTotalCollectedCount(int collection_id)
{
    const auto& pieces = CollectionPieceInfoManager::Instance()->CurrServerInfos();
    return static_cast<int>(std::ranges::count_if(pieces, [=](const auto& owned) { return owned.second->collection_id == collection_id; }));
}
bool CollectionUtils::IsAllPiecesCollected(int collection_id)
{
    std::set<int> numbers;
    for (const Piece* piece : GetPiecesByCollectionId(collection_id))
        numbers.insert(piece->piece_number);
    return !numbers.empty() && GetTotalCollectedCount(collection_id) >= static_cast<int>(numbers.size());
}

namespace {
struct CollectionRanks {
    struct Board {
        std::optional<std::vector<LeaderboardEntry>> entries;
        KeptRead read{ .seconds = 600 };
    };
    std::unordered_map<int, Board> boards;
};
}

void CollectionUtils::AcquirePieces(int collection_id, int count)
{
    const Pieces missing = collection_id ? GetUnownedPieces(collection_id) : Pieces();
    const int drawn = std::min(count, static_cast<int>(missing.size()));
    if (drawn <= 0)
        return;
    for (const Piece* piece : RandomUtils::PeekRandoms(missing, drawn))
        CollectionPieceInfoManager::Instance()->FindOrAdd(collection_id, piece->piece_number);
    ServerSaveUtils::UpdateServerInfos();
    State<CollectionRanks>().boards[collection_id].read.Forget();
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshEventCollection);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
}

// --- sets -------------------------------------------------------------------------------------------------------------

std::vector<const MetaCollectionSetInfo*> CollectionUtils::GetSetsByCollectionId(int collection_id)
{
    std::vector<const MetaCollectionSetInfo*> sets;
    for (const MetaCollectionSetInfo* row : MetaInfoManager::metaCollectionSetInfos)
        if (row->collection_id == collection_id)
            sets.push_back(row);
    std::ranges::sort(sets, {}, &MetaCollectionSetInfo::collectedCount);
    return sets;
}
bool CollectionUtils::IsCollectionSetComplete(const MetaCollectionSetInfo* set)
{
    return set && GetTotalCollectedCount(set->collection_id) >= set->collectedCount;
}

void CollectionUtils::ApplyCollectionStatValuesToPlayerStat()
{
    for (const MetaCollectionSetInfo* set : MetaInfoManager::metaCollectionSetInfos)
        if (IsCollectionSetComplete(set))
            PlayerStatUtils::AddStat(set->statId, set->statValue);
}

// --- the ranking ------------------------------------------------------------------------------------------------------

Task<> CollectionUtils::RefreshRankInfos(int collection_id)
{
    CollectionRanks::Board& board = State<CollectionRanks>().boards[collection_id];
    const auto ask = [collection_id](const OnReply& take) { return NetworkAPI::GetCollectionRank(collection_id, take); };
    co_await board.read.Refresh(ask, [&board](const NetworkReturnObject& reply) {
        if (reply.isSuccess)
            board.entries = LeaderboardEntry::ReadAll(reply);
    });
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshRank);
}
const std::vector<LeaderboardEntry>* CollectionUtils::GetRankList(int collection_id)
{
    const auto& entries = State<CollectionRanks>().boards[collection_id].entries;
    return entries ? &*entries : nullptr;
}
const LeaderboardEntry* CollectionUtils::GetMyRank(int collection_id)
{
    const std::vector<LeaderboardEntry>* entries = GetRankList(collection_id);
    if (!entries)
        return nullptr;
    const auto mine = std::ranges::find(*entries, State<NetworkSession>().playerId, &LeaderboardEntry::playerId);
    return mine == entries->end() ? nullptr : &*mine;
}

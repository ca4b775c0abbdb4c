#pragma once
#include "data/GrowthTables.h"
#include "engine/Task.h"
#include "network/RankRequests.h"
#include "player/ServerManager.h"

class CollectionPieceInfo : public ServerInfo {
public:
    int collection_id = 0, piece_number = 0;
    FIELDS(ServerInfo, collection_id, piece_number)
};
class CollectionPieceInfoManager
    : public ServerManager<CollectionPieceInfoManager, CollectionPieceInfo, &CollectionPieceInfo::collection_id, &CollectionPieceInfo::piece_number> {};

// Pictures that are put together out of pieces. So many pieces complete a set, whose stat the hero keeps for good.
namespace CollectionUtils {
using Pieces = std::vector<const MetaCollectionPieceInfo*>;
inline constexpr int PIECE_TYPE_COMPLETE_IMAGE = 0, PIECE_TYPE_PIECE = 1, PIECES_IN_A_ROW = 3;

Pieces GetPiecesByCollectionId(int collection_id); // by number
Pieces GetUnownedPieces(int collection_id);
const MetaCollectionPieceInfo* GetCompleteImageInfo(int collection_id);
std::string GetCollectionName(int collection_id);
std::string GetCollectionDesc(int collection_id);
bool IsOwnedPiece(const MetaCollectionPieceInfo* piece);
int GetTotalCollectedCount(int collection_id);
bool IsAllPiecesCollected(int collection_id);
void AcquirePieces(int collection_id, int count); // random ones that the player lacks, as long as there are any

std::vector<const MetaCollectionSetInfo*> GetSetsByCollectionId(int collection_id); // from the smallest on
bool IsCollectionSetComplete(const MetaCollectionSetInfo* set);
void ApplyCollectionStatValuesToPlayerStat();

// The players with the most pieces. The server is asked again after ten minutes.
Task<> RefreshRankInfos(int collection_id);
const std::vector<LeaderboardEntry>* GetRankList(int collection_id); // null: the server hasn't told
const LeaderboardEntry* GetMyRank(int collection_id);
}

#include "data/ArtifactRules.h"
#include "data/EquipmentTables.h"
#include "data/ItemTables.h"
#include "engine/FirstOf.h"
#include "engine/Format.h"
#include "engine/Rounding.h"
#include "server/Accounts.h"
#include "server/Chance.h"
#include "server/Operator.h"
#include "server/PlayerRows.h"
#include "server/Saves.h"

using namespace GameServer;

// Artifacts are the server's: it makes them, and keeps who has and wears which. Their levels and the queue are the player's own rows.
static const SqlTables tables{ "artifacts",
    {
        "CREATE TABLE artifacts (uid INTEGER PRIMARY KEY AUTOINCREMENT, player INTEGER, game_server INTEGER, artifact INTEGER, rarity INTEGER, "
        "sub_0 INTEGER, sub_1 INTEGER, sub_2 INTEGER, is_taken INTEGER)",
        "CREATE INDEX artifacts_of ON artifacts (player, game_server)",
        "CREATE TABLE worn_artifacts (player INTEGER, game_server INTEGER, part INTEGER, uid INTEGER, PRIMARY KEY (player, game_server, part)) WITHOUT ROWID",
    } };

namespace {
Json Artifacts(Database& database, const Player& player, std::int64_t from = 0) // from this uid on
{
    Json all = Json::EmptyArray();
    for (const SqlRow& row :
        database.All("SELECT uid, artifact, rarity, sub_0, sub_1, sub_2, is_taken FROM artifacts "
                     "WHERE player = ? AND game_server = ? AND uid >= ? ORDER BY uid",
            player.id, player.gameServer, from))
        all.Add(Json::Object{ { "uid", row[0].Integer() }, { "artifactId", row[1].Integer() }, { "rarity", row[2].Integer() },
            { "sub_stat_id_0", row[3].Integer() }, { "sub_stat_id_1", row[4].Integer() }, { "sub_stat_id_2", row[5].Integer() },
            { "isTaken", row[6].Integer() } });
    return all;
}
Json WornArtifacts(Database& database, const Player& player)
{
    Json all = Json::EmptyArray();
    for (const SqlRow& row : database.All("SELECT part, uid FROM worn_artifacts WHERE player = ? AND game_server = ?", player.id, player.gameServer))
        all.Add(Json::Object{ { "part", row[0].Integer() }, { "artifact_uid", row[1].Integer() } });
    return all;
}
const LoadedList lists[] = { { "artifactInfos", [](Database& database, const Player& player) { return Artifacts(database, player); } },
    { "artifactEquipInfo", &WornArtifacts } };

// --- making ----------------------------------------------------------------------------------------------------------

// One of the stats that may stand there; -1: none.
int DrawSubStat(int part, int slot)
{
    std::vector<int> ids;
    std::vector<double> shares;
    for (const MetaArtifactStatInfo* row : MetaInfoManager::metaArtifactStatInfos)
        if (row->part == part && row->slot == slot) {
            ids.push_back(row->id);
            shares.push_back(row->ratio > 0 ? row->ratio : 1);
        }
    return ids.empty() ? -1 : ids[Draw(shares)];
}

void Make(Database& database, const Player& player, const MetaArtifactLevelInfo& level, bool isTaken)
{
    const auto& kinds = MetaInfoManager::metaArtifactInfos;
    const MetaArtifactInfo* kind = kinds[Chance()() % kinds.Count()];
    database.Run("INSERT INTO artifacts (player, game_server, artifact, rarity, sub_0, sub_1, sub_2, is_taken) VALUES (?, ?, ?, ?, ?, ?, ?, ?)", player.id,
        player.gameServer, kind->id, static_cast<int>(Draw(level.tierRatioMap)), DrawSubStat(kind->part, 1), DrawSubStat(kind->part, 2),
        DrawSubStat(kind->part, 3), isTaken ? 1 : 0);
}

// Whoever has the artifact has paid its ticket, even if his game ends before it can save that.
Reply MakeArtifact(const Request& request)
{
    constexpr int most = 2007;
    PlayerRows rows(request.database, request.player);
    const int own = ArtifactRules::ComputeMakeLevel(ToInteger(rows.Find("User_ArtifactLevelInfo", Json::EmptyObject())["makeLevelExp"].Number()));
    const MetaArtifactLevelInfo* level = FirstOf(MetaInfoManager::metaArtifactLevelInfos, request.Integer("makeLevel"), &MetaArtifactLevelInfo::level);
    const auto held =
        request.database.First("SELECT COUNT(*) FROM artifacts WHERE player = ? AND game_server = ?", request.player.id, request.player.gameServer);
    if (!level || level->level > own || (*held)[0].Integer() >= most)
        throw Refusal((*held)[0].Integer() >= most ? "the bag is full" : "the player makes none of that level");
    Make(request.database, request.player, *level, false);
    const Json made = Artifacts(request.database, request.player, request.database.LastId());
    rows.Pay({ { "item_ticket_artifact", 1 } });
    rows.Add("User_ArtifactMakeInfo", Json::EmptyObject(), "reservedMakeCount", -1);
    rows.Add("User_ArtifactLevelInfo", Json::EmptyObject(), "makeLevelExp", 1);
    return Json(Json::Object{ { "artifactInfo", made[0] } });
}

// --- what becomes of them --------------------------------------------------------------------------------------------

Reply TakeArtifacts(const Request& request)
{
    for (const std::int64_t uid : request.Ids("artifact_uid_list"))
        if (!request.database.Run("UPDATE artifacts SET is_taken = 1 WHERE uid = ? AND player = ?", uid, request.player.id))
            throw Refusal("this artifact isn't the player's");
    return {};
}

void Wear(const Request& request, int part, std::int64_t uid)
{
    const auto artifact = request.database.First("SELECT artifact FROM artifacts WHERE uid = ? AND player = ? AND is_taken = 1", uid, request.player.id);
    const MetaArtifactInfo* kind = artifact ? FirstOf(MetaInfoManager::metaArtifactInfos, (*artifact)[0].Integer(), &MetaArtifactInfo::id) : nullptr;
    if (!kind || kind->part != part)
        throw Refusal("this can't be worn there");
    request.database.Run("INSERT OR REPLACE INTO worn_artifacts VALUES (?, ?, ?, ?)", request.player.id, request.player.gameServer, part, uid);
}

Reply EquipArtifact(const Request& request)
{
    const int part = request.Integer("artifact_part");
    const std::int64_t uid = request.Id("artifact_uid");
    Wear(request, part, uid);
    return Json(Json::Object{ { "part", part }, { "artifact_uid", uid } });
}
Reply EquipArtifacts(const Request& request)
{
    const std::vector<std::int64_t> parts = request.Ids("artifact_part_list"), uids = request.Ids("artifact_uid_list");
    if (parts.size() != uids.size())
        throw Refusal("each artifact needs its part");
    for (std::size_t i = 0; i < uids.size(); i++)
        Wear(request, static_cast<int>(parts[i]), uids[i]);
    return {};
}

// The shards are stored with it, so that neither is lost or doubled. The game's own sum isn't asked.
void TakeApart(const Request& request, const std::vector<std::int64_t>& uids)
{
    double shards = 0;
    for (const std::int64_t uid : uids) {
        const auto gone = request.database.First(
            "DELETE FROM artifacts WHERE uid = ?1 AND player = ?2 AND uid NOT IN (SELECT uid FROM worn_artifacts WHERE player = ?2) "
            "RETURNING artifact, rarity",
            uid, request.player.id);
        if (!gone)
            throw Refusal("this artifact can't be taken apart");
        shards += ArtifactRules::ComputeShards(static_cast<int>((*gone)[0].Integer()), static_cast<int>((*gone)[1].Integer()));
    }
    PlayerRows(request.database, request.player).AddItems({ { "Item_artifactShard", shards } });
}
Reply DisassembleArtifact(const Request& request)
{
    const std::int64_t uid = request.Id("artifact_uid");
    TakeApart(request, { uid });
    return Json(Json::Object{ { "artifact_uid", uid } });
}
Reply DisassembleArtifacts(const Request& request)
{
    TakeApart(request, request.Ids("artifact_uid_list"));
    return {};
}

const Paths paths{
    { "GameDB/Artifact/MakeArtifact.php", &MakeArtifact },
    { "GameDB/Artifact/TakeArtifacts.php", &TakeArtifacts },
    { "GameDB/Artifact/EquipArtifact.php", &EquipArtifact },
    { "GameDB/Artifact/EquipArtifacts.php", &EquipArtifacts },
    { "GameDB/Artifact/DisassembleArtifact.php", &DisassembleArtifact },
    { "GameDB/Artifact/DisassembleArtifacts.php", &DisassembleArtifacts },
};

std::string Give(Database& database, DateTime, const Arguments& arguments)
{
    const Player player = Accounts::Find(database, arguments.Text(0));
    const auto count = static_cast<int>(arguments.Number(1));
    const MetaArtifactLevelInfo* level =
        FirstOf(MetaInfoManager::metaArtifactLevelInfos, static_cast<int>(arguments.Number(2, 1)), &MetaArtifactLevelInfo::level);
    if (!level)
        throw std::invalid_argument("there is no such level");
    for (int i = 0; i < count; i++)
        Make(database, player, *level, true);
    return Format("{0} finds {1} artifacts in his bag when he signs in the next time", Accounts::Nickname(database, player.id), count);
}
const OperatorCommands commands{ { "artifacts", "PLAYER COUNT [LEVEL]: puts so many into his bag, as that level of crafting makes them", &Give } };
}

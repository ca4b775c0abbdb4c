#include "data/EventTables.h"
#include "data/GrowthTables.h"
#include "data/ItemTables.h"
#include "data/SummonRules.h"
#include "engine/Format.h"
#include "server/Calendar.h"
#include "server/Festival.h"
#include "server/Mail.h"
#include "server/Others.h"
#include "server/PlayerRows.h"
#include <algorithm>
#include <cmath>

using namespace GameServer;

// The content as it was stands here in figures, which never change. How it is now is read from it.

namespace {
constexpr std::string_view festivals = "User_EventCollectionInfo";

// Up to then the old content held. None on a new server, which has nothing to change.
DateTime LastHour(Database& database) { return (*database.First("SELECT MAX(last) FROM jobs"))[0].Time(); }

// Each player with his rows, the invented ones not among them.
void ForEachPlayer(Database& database, auto&& visit)
{
    for (const SqlRow& row :
        database.All("SELECT DISTINCT r.player, r.game_server FROM player_rows r JOIN accounts a ON a.id = r.player WHERE a.user_id IS NOT NULL"))
        visit(PlayerRows(database, { .id = row[0].Integer(), .gameServer = static_cast<int>(row[1].Integer()) }));
}

// --- the road's enemies live longer, the festival's points are worth ten times as much -------------------------------

// There was a quest to take another name, and the one before it paid the ticket, which its successor pays now: who stood there goes on.
void EndQuestOfNames(PlayerRows rows)
{
    constexpr const char* received = "User_GuideQuestReceiveInfo";
    const Json ticket = Json::Object{ { "questId", 64 } }, name = Json::Object{ { "questId", 65 } };
    if (!rows.Find(received, ticket) || rows.Find(received, name))
        return;
    rows.Merge(received, name);
    rows.AddItems({ { "item_dia", 200 } });
}

// Levels of the summons for equipment take more draws now. Nobody falls back: at worst he begins his level anew.
void KeepSummonLevels(PlayerRows rows)
{
    constexpr const char* summons = "User_SummonEquipmentInfo";
    const Json records = rows.Of(summons);
    for (Json record : records.Items()) {
        int left = static_cast<int>(record["summon_exp"].Integer()), due = 0;
        for (const MetaSummonEquipmentInfo* row : SummonRules::GetLevels(static_cast<EquipType>(record["equip_type"].Integer()))) {
            left -= 10 * static_cast<int>(std::lround(4 * std::pow(1.4, row->level - 1))); // as it was
            if (left < 0)
                break;
            due += row->requireLevelUpExp;
        }
        if (due > record["summon_exp"].Integer()) {
            record.Set("summon_exp", due);
            rows.Merge(summons, record);
        }
    }
}

// Pieces were favoured for two weeks, and the world bosses fell and paid at half the levels.
void KeepWhatRuns(Database& database)
{
    ForEachPlayer(database, &EndQuestOfNames);
    ForEachPlayer(database, &KeepSummonLevels);
    const DateTime last = LastHour(database);
    if (last.IsEmpty())
        return;
    Calendar(database, last, Json::Parse(R"([
        { "event_key": "WORLD_BOSS_INFO", "everyWeeks": 1, "days": 7, "value_1": 2600, "value_2": 2600, "value_3": 2600, "value_4": 3000 },
        { "event_key": "PICKUP_SKILL_{0}", "event_type": 2, "everyWeeks": 2, "days": 14, "value_1": 0, "value_2": [6, 12, 24, 26, 28, 30, 32] },
        { "event_key": "PICKUP_PASSIVE_{0}", "event_type": 2, "everyWeeks": 2, "days": 14, "value_1": 1, "value_2": [15, 16, 17, 18, 19, 20, 21] },
        { "event_key": "PICKUP_PET_{0}", "event_type": 2, "everyWeeks": 2, "fromDay": 7, "days": 14, "value_1": 2, "value_2": [16, 17, 18, 19, 20, 21] }])"));
}

// The festival's levels pay their pieces at other places now: nobody has fewer than those that he has passed are worth.
void GivePieces(PlayerRows& rows, int collection, std::int64_t level)
{
    const auto& items = MetaInfoManager::metaItemInfos;
    double due = 0;
    for (const MetaEventCollectionInfo* row : MetaInfoManager::metaEventCollectionInfos)
        if (row->collection_id == collection && row->event_level <= level)
            for (const ItemAmount& reward : JoinAmounts(row->rewardIds, row->rewardValues))
                if (const auto item = std::ranges::find(items, reward.itemId, &MetaItemInfo::dataId);
                    item != items.end() && (*item)->collection_id == collection)
                    due += reward.amount;
    std::vector<Json> missing;
    for (const MetaCollectionPieceInfo* piece : MetaInfoManager::metaCollectionPieceInfos)
        if (piece->collection_id == collection && piece->piece_number > 0) {
            const Json key = Json::Object{ { "collection_id", collection }, { "piece_number", piece->piece_number } };
            if (rows.Find("User_CollectionPieceInfo", key))
                due--;
            else
                missing.push_back(key);
        }
    for (std::size_t i = 0; i < missing.size() && static_cast<double>(i) < due; i++)
        rows.Merge("User_CollectionPieceInfo", missing[i]);
}

// Ten points are one now.
void DivideFestivalPoints(Database& database)
{
    constexpr int before = 10;
    constexpr const char* points = "item_eventCollectionExp_000";
    database.Run("UPDATE scores SET score = CAST(score / ? AS INTEGER) WHERE board GLOB 'Festival_*'", before);
    ForEachPlayer(database, [&](PlayerRows rows) {
        if (const double held = rows.AmountOf(points); held > 0)
            rows.SetItem(points, std::ceil(held / before));
        const Json records = rows.Of(festivals);
        for (Json record : records.Items()) {
            record.Set("event_exp", std::floor(record["event_exp"].Number() / before));
            rows.Merge(festivals, record);
            GivePieces(rows, static_cast<int>(record["collection_id"].Integer()), record["event_reward_level"].Integer());
        }
    });
}

// Everybody fights on against enemies who last as long as before: their life has grown, and so has what heroes own, by three to a hundred
// times. The best stage that he has reached stays, and a letter tells him of it.
void StepBackOnTheRoad(Database& database)
{
    const Others::Growth before{ { 1, 1.15 }, { 21, 1.115 }, { 61, 1.09 }, { 101, 1.08 }, { 201, 1.0755 }, { 401, 1.0543 }, { 601, 1.054 }, { 701, 1.041 } };
    ForEachPlayer(database, [&](PlayerRows rows) {
        const int stood = static_cast<int>(rows.Find("User_PlayerInfo", Json::EmptyObject())["currentStageLevel"].Integer());
        const double life = Others::DamageAt(stood, before);
        int stage = stood;
        while (stage > 1 && Others::DamageAt(stage) > life)
            stage--;
        if (stage == stood)
            return;
        Send(database, LastHour(database),
            { .player = rows.Owner().id, .title = "mail_road_title", .body = "mail_road_body", .cause = Format("road {0}", rows.Owner().id) });
        rows.Merge("User_PlayerInfo", Json::Object{ { "currentStageLevel", stage } });
    });
}

// Invented players go on from where they stand, and are only by and by as strong as real ones there.
void KeepOthersPlaces(Database& database)
{
    for (const SqlRow& row : database.All(
             "SELECT o.player, json_extract(r.data, '$.currentHighLevel') FROM others o "
             "JOIN player_rows r ON r.player = o.player AND r.name = 'User_PlayerInfo'")) {
        const int stage = static_cast<int>(row[1].Integer());
        const double damage = 20 * std::pow(10, 4 + 0.021 * stage); // as it was
        database.Run("UPDATE others SET stage = ?, form = ?, since = (SELECT last FROM jobs WHERE name = 'others') WHERE player = ?", stage,
            std::min(1.0, damage / Others::DamageAt(stage)), row[0].Integer());
    }
}

// --- festivals begin at nothing when they come back ------------------------------------------------------------------

// Players' records name the festival's run that they belong to: that which is on.
void NameFestivalRuns(Database& database)
{
    const DateTime last = LastHour(database);
    if (last.IsEmpty())
        return;
    Festival::ForEach(database, last, [&](int number, const Json& festival) {
        ForEachPlayer(database, [&](PlayerRows rows) {
            Json record = rows.Find(festivals, Json::Object{ { "collection_id", number } });
            if (!record) // he may have missions
                record = Json::Object{ { "collection_id", number }, { "event_level", 1 }, { "event_reward_level", 1 } };
            record.Set("start_time", festival["start_time"]);
            rows.Merge(festivals, record);
        });
    });
}

// --- missions that repeat ask for more at a time and pay as much more, new quests stand between the old ones ---------

// What was claimed is a part of what it would be now.
void CountLargerMissions(Database& database)
{
    constexpr std::string_view claims = "User_MissionReceiveInfo";
    constexpr struct {
        int mission;
        double times;
    } larger[] = { { 1, 5 }, { 2, 6 }, { 3, 3 }, { 8, 5 } };
    ForEachPlayer(database, [&](PlayerRows rows) {
        for (const auto& [mission, times] : larger)
            if (Json record = rows.Find(claims, Json::Object{ { "missionId", mission } })) {
                record.Set("receiveCount", record["receiveCount"].Number() / times);
                rows.Merge(claims, record);
            }
    });
}

// Nobody goes back: whoever had a later quest before him has those in between behind him.
void PassNewQuests(Database& database)
{
    constexpr std::string_view received = "User_GuideQuestReceiveInfo", counted = "User_GuideQuestProgressInfo";
    constexpr struct {
        int after, count;
    } added[] = { { 80, 1 }, { 81, 1 }, { 84, 2 }, { 85, 2 }, { 86, 2 }, { 87, 4 }, { 88, 5 }, { 89, 6 }, { 90, 8 }, { 91, 4 }, { 92, 4 } };
    ForEachPlayer(database, [&](PlayerRows rows) {
        const int before = static_cast<int>(rows.Of(received).Items().size());
        int now = before;
        for (const auto& [after, count] : added)
            now += before > after ? count : 0;
        if (now == before)
            return;
        for (int quest = before + 1; quest <= now; quest++)
            rows.Merge(received, Json::Object{ { "questId", quest } });
        if (const Json current = rows.Find(counted, Json::Object{ { "questId", before + 1 } }))
            rows.Merge(counted, Json::Object{ { "questId", now + 1 }, { "progress", current["progress"] } });
    });
}

// --- towers are higher -----------------------------------------------------------------------------------------------

// Only on its top does a floor that he has cleared stay the next one.
void ClimbOn(Database& database)
{
    constexpr std::string_view towers = "User_ContentsTowerInfo";
    ForEachPlayer(database, [&](PlayerRows rows) {
        const Json records = rows.Of(towers);
        for (Json record : records.Items())
            if (const auto cleared = record["clear_floor"].Integer(); cleared > 0 && cleared == record["floor"].Integer()) {
                record.Set("floor", cleared + 1);
                rows.Merge(towers, record);
            }
    });
}

const ContentChanges changes{ { &KeepWhatRuns, &DivideFestivalPoints, &StepBackOnTheRoad, &KeepOthersPlaces, &NameFestivalRuns, &CountLargerMissions,
    &PassNewQuests, &ClimbOn } };
}

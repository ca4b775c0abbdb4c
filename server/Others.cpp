#include "server/Others.h"
#include "data/EquipmentTables.h"
#include "data/GrowthTables.h"
#include "data/GuardianTables.h"
#include "data/MissionTables.h"
#include "data/SkillTables.h"
#include "data/StageTables.h"
#include "engine/Format.h"
#include "server/Accounts.h"
#include "server/Calendar.h"
#include "server/Conquest.h"
#include "server/Festival.h"
#include "server/Guilds.h"
#include "server/Jobs.h"
#include "server/Operator.h"
#include "server/PlayerRows.h"
#include "server/Ranks.h"
#include "server/Settings.h"
#include "server/Words.h"
#include <algorithm>
#include <cmath>
#include <random>

using namespace GameServer;

// Players who don't exist, so that a lonely one has somebody to pass. They have accounts and rows as all others and come further from day to
// day, some faster than others. Nobody can sign in as one of them. `place` counts from the weakest.
static const SqlTables tables{ "others",
    {
        "CREATE TABLE others (player INTEGER PRIMARY KEY, place INTEGER)",
        "ALTER TABLE others ADD COLUMN stage REAL", // where he stood that day; none: at his start, when the server began
        "ALTER TABLE others ADD COLUMN since TEXT",
        "ALTER TABLE others ADD COLUMN form REAL DEFAULT 1", // the share of what somebody does there that he does; it comes back by and by
    } };

// --- how far they are ------------------------------------------------------------------------------------------------

static MetaRows<MetaStageEnemyInfo> LifeCurve() { return MetaInfoManager::metaStageEnemyInfoDictionary.Find(ENEMY_STAT_TYPE::hp, Name()); }
Others::Growth Others::GrowthOfLife()
{
    Growth growth;
    for (const MetaStageEnemyInfo* piece : LifeCurve())
        growth.emplace_back(piece->stage, piece->bottom);
    return growth;
}

// About the life of the stage's boss, for there he stands.
double Others::DamageAt(int stage, const Growth& growth)
{
    constexpr double bossHp = 200; // times that of the others there
    double life = growth.empty() ? 0 : bossHp * LifeCurve()[0]->base_value;
    for (std::size_t i = 0; i < growth.size(); i++) {
        const int end = i + 1 < growth.size() ? std::min(growth[i + 1].first, stage + 1) : stage + 1;
        life *= std::pow(growth[i].second, std::max(0, end - growth[i].first));
    }
    return life;
}

namespace {
// As somebody gets who plays every day; the first evening brings him far, and the road ends.
double StageAfter(double days) { return std::min({ 60 + 500 * days, 210 + 76 * std::pow(days, 0.65), 2000.0 }); }
double DaysTo(double stage) { return std::max((stage - 60) / 500, std::pow(std::max(stage - 210, 0.0) / 76, 1 / 0.65)); }

struct Progress {
    double stage, form;
    int Stage() const { return static_cast<int>(stage); }
    int Level() const { return static_cast<int>(620 * std::pow(stage / 206, 0.556)); }
    double Damage() const { return form * Others::DamageAt(Stage()); }
    double Strength() const { return std::pow(Damage(), 2) / 3e9; } // attack and life, which grow alike
};
// From where he stood, so that nobody leaps when the curve is another one.
Progress ProgressOf(int place, int count, std::optional<double> stood, double form, std::int64_t daysSince)
{
    constexpr double longest = 30; // days that the first of them is ahead of a new server
    const double rank = (place + 1.0) / count, ahead = stood ? DaysTo(*stood) : longest * std::pow(rank, 3);
    // The last ones hardly move: whoever comes later has somebody to pass, too.
    const double pace = std::pow(rank, 1.5) * (0.25 + 0.4 * (place * 37 % 101) / 101);
    const double stage = stood && !daysSince ? *stood : StageAfter(ahead + pace * static_cast<double>(daysSince));
    constexpr double lackKept = 0.85; // from one day to the next
    return { stage, std::pow(form, std::pow(lackKept, daysSince)) };
}

// --- what they own and wear ------------------------------------------------------------------------------------------

template<class Row, class Rows>
std::vector<const Row*> ByRarity(const Rows& rows)
{
    std::vector<const Row*> sorted(rows.begin(), rows.end());
    std::ranges::sort(sorted, {}, [](const Row* row) { return std::pair(row->rarityType, row->id); });
    return sorted;
}
// Things of a kind that lie about there, each another one.
template<class Thing>
std::vector<Thing> Pick(const std::vector<Thing>& things, double share, int count, std::mt19937& chance)
{
    std::vector<Thing> picked;
    int place = static_cast<int>(share * static_cast<double>(things.size() - 1));
    for (; place >= 0 && static_cast<int>(picked.size()) < count; place -= 1 + static_cast<int>(chance() % 2))
        picked.push_back(things[static_cast<std::size_t>(place)]);
    return picked;
}

class Wardrobe {
public:
    Wardrobe(Database& database, const Player& player, const Progress& progress, int place)
        : rows(database, player), progress(progress), chance(static_cast<std::uint32_t>(place))
    {
    }

    void Fill()
    {
        using namespace MetaInfoManager;
        using Piece = MetaTacticsInfo;
        const std::vector<const Piece*> pieces[] = { ByRarity<Piece>(metaSkillInfos1), ByRarity<Piece>(metaPassiveSkillInfos1), ByRarity<Piece>(metaPetInfos1),
            ByRarity<Piece>(metaSteleInfos1) };
        for (std::size_t i = 0; i < std::size(wornKinds); i++)
            Equip(wornKinds[i], pieces[i]);
        WearEquipment();
        const MetaGuardianInfo& guardian = *Pick(ByRarity<MetaGuardianInfo>(metaGuardianInfos1), road, 1, chance)[0];
        Save("User_GuardianInfo", { { "guardianId", guardian.id }, { "level", Reached(guardian.id, 100, guardian.maxLevel) + 1 } });
        Save("User_GuardianEquipInfo", { { "preset", 0 }, { "guardianId", guardian.id } });
        Save("User_CostumeEquipInfo", { { "preset", 0 }, { "weapon", Costume(CostumeType::WEAPON) }, { "armor", Costume(CostumeType::ARMOR) } });
        Save("User_PlayerInfo",
            { { "currentTacticsPreset", 0 }, { "equipTitleId", Face(ProfileType::Title) }, { "equipIconId", Face(ProfileType::Icon) },
                { "equipFrameId", Face(ProfileType::Frame) } });
    }

private:
    void Save(const char* table, const Json::Object& row) { rows.Merge(table, row); }
    // One more after so many stages. He cares more for some of his things than for others, and none goes further than it can.
    int Reached(int id, double stages, double most) const { return static_cast<int>(std::min(progress.stage / stages * (0.8 + id % 5 * 0.1), most)); }

    void Equip(const WornKind& kind, const std::vector<const MetaTacticsInfo*>& pieces)
    {
        const double rarest = std::min(progress.stage / 400, 0.75 + road * 0.1); // Epic ones come early, those above take months
        const double lastPlace = kind.type == TacticsType::Stele ? 1000 : 300;   // the stage where it opens
        const auto worn = Pick(pieces, rarest, static_cast<int>(std::ceil(kind.count * std::min(1.0, progress.stage / lastPlace))), chance);
        Json::Object places{ { "preset", 0 } };
        for (int place = 0; place < kind.count; place++)
            places.emplace_back(kind.place + std::to_string(place + 1), place < static_cast<int>(worn.size()) ? worn[static_cast<std::size_t>(place)]->id : -1);
        for (const MetaTacticsInfo* piece : worn) {
            const int awakening = Reached(piece->id, 500, piece->maxAwakenLevel);
            const int level = std::max(1, Reached(piece->id, 30, piece->maxLevelReinforceData.GetValue(awakening)));
            Save(kind.table, { { kind.key, piece->id }, { "amount", 0 }, { "level", level }, { "awakenLevel", awakening } });
        }
        Save(kind.places, places);
    }
    void WearEquipment()
    {
        std::vector<const MetaEquipmentInfo*> byType[enumCount<EquipType>];
        for (const MetaEquipmentInfo* row : MetaInfoManager::metaEquipmentInfos)
            byType[static_cast<int>(row->type)].push_back(row);
        for (int type = 0; type < enumCount<EquipType>; type++)
            if (!byType[type].empty()) {
                const MetaEquipmentInfo& item = *Pick(byType[type], std::min(progress.stage / 900, 0.24 + progress.stage / 4000), 1, chance)[0];
                const int level = std::max(1, Reached(item.id, 5, item.maxLevel * 0.7));
                Save("User_EquipmentItemInfo", { { "itemId", item.id }, { "equipType", type }, { "amount", 0 }, { "level", level }, { "awakeLevel", 0 } });
                Save("User_EquipInfo", { { "equip_type", type }, { "curr_equip_id", item.id } });
            }
    }
    int Costume(CostumeType type)
    {
        std::vector<int> ids;
        for (const MetaCostumeInfo* row : MetaInfoManager::metaCostumeInfos)
            if (row->costumeType == type)
                ids.push_back(row->id);
        return Pick(ids, road, 1, chance)[0];
    }
    int Face(ProfileType type)
    {
        std::vector<int> ids;
        for (const MetaProfileInfo* row : MetaInfoManager::metaProfileInfos)
            if (row->profileType == type && HasEarned(*row))
                ids.push_back(row->id);
        return ids.empty() ? -1 : ids[chance() % ids.size()];
    }
    bool HasEarned(const MetaProfileInfo& face) const
    {
        switch (face.conditionId) {
        case ProfileCondition::StageClear: return progress.stage >= face.conditionAmount;
        case ProfileCondition::Promotion: return road * static_cast<double>(MetaInfoManager::metaPromotionInfos.Count()) > face.conditionAmount;
        case ProfileCondition::BossRank:
        case ProfileCondition::StageRank:
        case ProfileCondition::TowerRank: return false; // whoever leads may be another one tomorrow
        default: return true;
        }
    }

    PlayerRows rows;
    const Progress& progress;
    const double road = std::min(1.0, progress.stage / 1400); // his share of the one that ranks, costumes and guardians are spread over
    std::mt19937 chance;                                      // the same each day
};

struct Other {
    Player player;
    int place;
    Progress progress;
};
std::vector<Other> All(Database& database, DateTime now)
{
    std::vector<Other> others;
    const auto rows =
        database.All("SELECT o.player, o.place, a.game_server, o.stage, o.since, o.form FROM others o JOIN accounts a ON a.id = o.player ORDER BY o.place");
    for (const SqlRow& row : rows) {
        const int place = static_cast<int>(row[1].Integer());
        const auto stood = row[3].IsNull() ? std::nullopt : std::optional(row[3].Number());
        const DateTime since = stood ? row[4].Time() : FirstDay(database, now);
        const std::int64_t days = std::max<std::int64_t>(0, now.DayNumber() - since.DayNumber());
        const Progress progress = ProgressOf(place, static_cast<int>(rows.size()), stood, row[5].Number(), days);
        others.push_back({ { .id = row[0].Integer(), .gameServer = static_cast<int>(row[2].Integer()) }, place, progress });
    }
    return others;
}

void TakePart(Database& database, DateTime now, const std::vector<Others::Standing>& others)
{
    for (const auto& [player, place, stage, damage] : others) {
        const std::pair<const char*, double> scores[] = {
            { "RankWeeklyStageWaitInfo", stage },
            { "RankWeeklyNormalTowerWaitInfo", stage * (0.4 + place % 5 * 0.02) },
            { "RankDailyDealWaitInfo", damage * (0.5 + place % 7 * 0.15) },
        };
        for (const auto& [board, score] : scores)
            Ranks::Wait(database, now, board, player, std::floor(score));
        for (const int collection : { 1, 2 })
            Ranks::Set(database, Format("Collection_{0}", collection), player, std::floor(6 * std::min(1.0, stage / 700) / collection), now);
    }
    Festival::TakePart(database, now, others);
    Conquest::TakePart(database, now, others);
}

void GoOn(Database& database, DateTime now)
{
    std::vector<Others::Standing> standings;
    for (const auto& [player, place, progress] : All(database, now)) {
        database.Run("UPDATE others SET stage = ?, since = ?, form = ? WHERE player = ?", progress.stage, now.Date(), progress.form, player.id);
        PlayerRows(database, player)
            .Merge("User_PlayerInfo",
                Json::Object{ { "level", progress.Level() }, { "currentStageLevel", progress.Stage() }, { "currentHighLevel", progress.Stage() },
                    { "combat_point", std::floor(progress.Strength()) } });
        const bool isNobody = place < 2; // two have no score at all: a place without a name is to be seen, too
        standings.push_back({ player.id, place, isNobody ? 0 : progress.stage, isNobody ? 0 : progress.Damage() });
    }
    TakePart(database, now, standings);
}

// What they own is only what they wear today.
void Dress(Database& database, DateTime now)
{
    for (const auto& [player, place, progress] : All(database, now)) {
        database.Run("DELETE FROM player_rows WHERE player = ? AND name <> 'User_PlayerInfo'", player.id);
        Wardrobe(database, player, progress, place).Fill();
    }
}

// --- who they are ----------------------------------------------------------------------------------------------------

// In the language of its master. `number` counts from 1.
std::int64_t FoundGuild(Database& database, std::size_t number, DateTime founded, const std::string& language)
{
    const Words& words = ReadWords("guilds.tsv");
    const auto text = [&](const char* kind) {
        const auto found = std::ranges::find_if(words, [id = Format("guild_{0:D2}_{1}", number, kind)](const auto& word) { return word.at("localId") == id; });
        return found == words.end() ? std::string() : found->at(language);
    };
    const std::size_t place = number - 1;
    if (!database.Run("INSERT OR IGNORE INTO guilds (name, created, is_auto_join, description, notice, flag, shape) VALUES (?, ?, ?, ?, ?, ?, ?)", text("name"),
            founded, place % 2 == 0, text("desc"), text("notice"), static_cast<int>(1 + place % 8), static_cast<int>(101 + place * 5 % 8)))
        return (*database.First("SELECT id FROM guilds WHERE name = ?", text("name")))[0].Integer(); // somebody real is still in it
    return database.LastId();
}

// They join in turn, the strongest first: he is the master, the next two are his deputies.
void FoundGuilds(Database& database, DateTime now)
{
    struct Guild {
        int size, age; // in members and days
        std::int64_t id = 0;
        int members = 0;
        bool HasRoom() const { return members < size; }
    };
    Guild guilds[] = { { 9, 210 }, { 7, 364 }, { 20, 84 }, { 12, 35 }, { 5, 140 }, { 8, 63 }, { 6, 21 }, { 10, 98 }, { 5, 182 }, { 7, 14 }, { 6, 280 },
        { 8, 49 } };
    constexpr int roles[] = { 3, 1, 2 };
    std::size_t turn = 0;
    for (const SqlRow& row : database.All("SELECT o.player, a.country FROM others o JOIN accounts a ON a.id = o.player ORDER BY o.place DESC")) {
        if (std::ranges::none_of(guilds, &Guild::HasRoom))
            return;
        while (!guilds[turn % std::size(guilds)].HasRoom())
            turn++;
        const std::size_t place = turn++ % std::size(guilds);
        Guild& guild = guilds[place];
        const DateTime founded = now.AddDays(-guild.age);
        if (!guild.id) {
            guild.id = FoundGuild(database, place + 1, founded, row[1].Text());
            guild.members = static_cast<int>((*database.First("SELECT COUNT(*) FROM guild_members WHERE guild = ?", guild.id))[0].Integer());
        }
        const int member = guild.members++;
        database.Run(
            "INSERT INTO guild_members (player, guild, role, joined) VALUES (?, ?, ?, ?)", row[0].Integer(), guild.id, member < 3 ? roles[member] : 0, founded);
    }
}

int MakeAnew(Database& database, DateTime now)
{
    for (const SqlRow& row : database.All("SELECT player FROM others"))
        Accounts::Remove(database, row[0].Integer());

    auto words = ReadWords("players.tsv");
    std::mt19937 chance;
    for (std::size_t i = words.size(); i > 1; i--) // std::shuffle differs from library to library
        std::swap(words[i - 1], words[chance() % i]);
    const int count = static_cast<int>(ServerSetting(database, "inventedPlayers").Integer());
    const std::int64_t gameServer = ServerSetting(database, "servers")[0]["serverId"].Integer();
    int made = 0;
    for (const auto& word : words) {
        if (made == count)
            break;
        if (!database.Run("INSERT OR IGNORE INTO accounts (nickname, country, created, first_server, game_server) VALUES (?, ?, ?, ?, ?)", word.at("name"),
                word.at("language"), now, gameServer, gameServer))
            continue; // somebody real has the name
        database.Run("INSERT INTO others (player, place) VALUES (?, ?)", database.LastId(), made++);
    }
    FoundGuilds(database, now);
    GoOn(database, now);
    Dress(database, now);
    Guilds::TellPast(database, now.Date());
    Ranks::CountAll(database, now);
    Conquest::CountRanks(database, now);
    return made;
}

void EachDay(Database& database, DateTime due)
{
    if (database.First("SELECT 1 FROM others"))
        GoOn(database, due);
    else
        MakeAnew(database, due);
}
const Jobs jobs{ { "others", { .minute = 1 }, &EachDay, true }, { "dresses", { .minute = 1 }, &Dress, false, Job::Latest } };

std::string MakeOthers(Database& database, DateTime now, const Arguments&)
{
    const int count = MakeAnew(database, now);
    Guilds::LookIn(database, now.Date(), now);
    Guilds::WriteBooks(database, now.Date()); // the night's job is over
    const auto guilds = database.First(
        "SELECT COUNT(*) FROM guilds WHERE id IN "
        "(SELECT guild FROM guild_members WHERE player IN (SELECT player FROM others))");
    return Format("{0} invented players are new, in {1} guilds", count, (*guilds)[0].Integer());
}
const OperatorCommands commands{ { "others", ": makes the invented players and their guilds anew, as many as the setting inventedPlayers says", &MakeOthers } };
}

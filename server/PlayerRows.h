#pragma once
#include "data/MetaImageInfo.h"
#include "data/SharedEnums.h"
#include "network/PlayerTables.h"
#include "server/Request.h"

namespace GameServer {

// The saved rows of one player on the game server where he plays, by the tables and keys of network/PlayerTables.h. They come
// in the order in which they were first stored.
class PlayerRows {
public:
    PlayerRows(Database& database, const Player& player) : database(database), player(player) {}
    const Player& Owner() const { return player; }

    Json Of(std::string_view table) const; // an array
    // Every table, as clients read them: {"User_ItemInfo":{"returnValue":[...]}}. Reading the texts takes longer than fetching them and needs no database.
    using Texts = std::vector<SqlRow>; // of each row its table and what it holds
    Texts AllTexts() const;
    static Json Read(const Texts& texts);
    static std::int64_t Weigh(const Texts& texts); // as Limits::kept counts
    std::int64_t Growth() const { return growth; } // by what was merged into them, likewise

    // Into the row with the same key, whose other columns stay; a new row if there is none. A row that lacks a column of
    // its key is refused.
    void Merge(const PlayerTable& table, const Json& row);
    void Merge(std::string_view table, const Json& row) { Merge(*FindPlayerTable(table), row); }
    Json Find(std::string_view table, const Json& key) const; // missing when there is none
    void Remove(std::string_view table, const Json& key);
    // To a number of his own rows. His game saves the same sum later; until then it is his even if his game ends.
    void Add(std::string_view table, const Json& key, std::string_view column, double amount);
    double AmountOf(Name dataId) const;
    void AddItems(const ItemAmounts& goods);
    void SetItem(Name dataId, double amount);
    void Pay(const ItemAmounts& prices); // refuses the request when he has less: his game saves before it asks for something that costs
    void AddPieces(std::string_view table, const Json& key, double count); // the first one is the piece itself, the others are its copies
    void AddStartRows();

private:
    Database& database;
    Player player;
    std::int64_t growth = 0;
};

// The pieces that fill numbered places of a preset: where a player's own stand, and which he wears.
struct WornKind {
    TacticsType type;
    const char* name;                         // in a profile
    const char *table, *key, *places, *place; // his pieces and their id; his presets and the columns "skill_1" to "skill_6"
    int count;                                // of places
};
inline constexpr WornKind wornKinds[] = {
    { TacticsType::Skill, "skill", "User_SkillInfo", "skillId", "User_SkillEquipInfo", "skill_", 6 },
    { TacticsType::PassiveSkill, "passiveSkill", "User_PassiveSkillInfo", "passiveSkillId", "User_PassiveSkillEquipInfo", "skill_", 6 },
    { TacticsType::Pet, "pet", "User_PetInfo", "petId", "User_PetEquipInfo", "pet_", 4 },
    { TacticsType::Stele, "stele", "User_SteleInfo", "steleId", "User_SteleEquipInfo", "stele_", 12 },
};

}

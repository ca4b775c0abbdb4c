#pragma once
#include "data/SkillTables.h"
#include "player/ServerManager.h"

// How far the player masters one kind of pieces.
class TacticsMasteryInfo : public ServerInfo {
public:
    TacticsType tactics_type{};
    Saved<int> reinforce_lv, awake_lv;
    FIELDS(ServerInfo, tactics_type, reinforce_lv, awake_lv)
};
class TacticsMasteryInfoManager : public ServerManager<TacticsMasteryInfoManager, TacticsMasteryInfo, &TacticsMasteryInfo::tactics_type> {};

// The mastery of all skills, of all passives and of all pets. A level, bought with books, strengthens each element; how much, may grow with
// the levels of the pieces that have it.
namespace TacticsMasteryUtils {
using Row = MetaTacticsMasteryInfo;

const Row* GetFirstMetaInfo(TacticsType type); // carries the price and the cap of its kind; null: there is no mastery of it
int GetReinforceLv(TacticsType type);
bool IsMaxLevel(TacticsType type);
double GetReinforcePriceAmount(TacticsType type);     // of the next level
bool CanReinforce(TacticsType type);                  // it is open, and the next level can be paid
void AddReinforceLevel(TacticsType type, int levels); // pays nothing
bool BuyReinforceLevel(TacticsType type);

int GetReinforceLvSumByElement(ElementType element, TacticsType type); // the levels of its pieces, as far as they count
std::string GetStatText(TacticsType type, ElementType element);        // what an element gains, in two lines; empty: nothing

void ApplyStatValuesToPlayerStat();
}

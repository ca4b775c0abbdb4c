#include "battle/PlayerStatUtils.h"
#include "data/HeroTables.h"
#include "engine/Context.h"
#include "player/PlayerInfo.h"
#include "player/PlayerUtils.h"
#include <cmath>

namespace {
const StatId criRates[] = { StatId("criRate"), StatId("criRate2"), StatId("criRate3"), StatId("criRate4") };
const StatId criDmgRates[] = { StatId("criDmgRate"), StatId("criDmgRate2"), StatId("criDmgRate3"), StatId("criDmgRate4") };

struct CombatPointValues {
    StatValues seen; // the stats of the latest strength
};

double Base(const StatValues& values)
{
    double sum = 0, product = 1;
    for (const CombatPointGroup group : { CombatPointGroup::attackFix, CombatPointGroup::hpFix, CombatPointGroup::healFix })
        for (const MetaStatKeyInfo* row : MetaInfoManager::metaStatKeyCombatGroupDictionary.Find(group))
            sum += values[row->statId] * row->combatPointRatio;
    for (const CombatPointGroup group :
        { CombatPointGroup::attackPer, CombatPointGroup::attackSpd, CombatPointGroup::dmgPer, CombatPointGroup::hpPer, CombatPointGroup::healPer })
        for (const MetaStatKeyInfo* row : MetaInfoManager::metaStatKeyCombatGroupDictionary.Find(group))
            product *= 1 + values[row->statId] * row->combatPointRatio;
    return sum * product;
}

// What hits of each critical tier are worth, by how often they come. `damage` is the factor of each tier.
double WithCriticals(double base, const StatValues& values, const double (&damage)[5])
{
    double chance = 1, sum = 0;
    for (int tier = 0; tier < 5; tier++) {
        const double next = tier < 4 ? values[criRates[tier]] : 0;
        sum += base * chance * (1 - next) * damage[tier];
        chance *= next;
    }
    return sum;
}

double ComputeCombatPoint()
{
    StatValues& seen = State<CombatPointValues>().seen;
    for (const MetaStatKeyInfo* row : MetaInfoManager::metaStatKeyDictionary)
        seen.Set(row->statId, PlayerStatUtils::GetStat(row->statId));
    double damage[5] = { 1 };
    for (int tier = 0; tier < 4; tier++)
        damage[tier + 1] = damage[tier] * seen[criDmgRates[tier]];
    const double strength = WithCriticals(Base(seen), seen, damage);
    if (PlayerInfo* player = PlayerUtils::CurrServerInfo())
        player->combat_point = strength; // ranks and guilds show it
    return strength;
}
}

const StatCalculator PlayerStatUtils::CombatPoint{ "CombatPoint", &ComputeCombatPoint };

double PlayerStatUtils::CompareCombatPoint(const StatChanges* addStatInfos, const StatChanges* minusStatInfos)
{
    CombatPoint.ComputeValue(); // sees the present stats
    StatValues values = State<CombatPointValues>().seen;
    const auto change = [&](const StatChanges* changes, double sign) {
        if (changes)
            for (const auto& [stat, value] : *changes)
                values.Set(stat, values[stat] + sign * value);
    };
    change(minusStatInfos, -1);
    change(addStatInfos, 1);
    const double d1 = values[criDmgRates[0]], d2 = values[criDmgRates[1]], d3 = values[criDmgRates[2]], d4 = values[criDmgRates[3]];
    return WithCriticals(Base(values), values, { 1, d1, d2, d3, d3 * d4 });
}

double PlayerStatUtils::PreferBegun(double level)
{
    constexpr double atOnce = 5, clearly = 1.5;
    return std::fmod(level, atOnce) > 0 ? clearly : 1;
}

#include "battle/EnemyControllerBase.h"
#include "battle/PlayerStatUtils.h"
#include "conquest/WorldBossUtils.h"
#include "data/ConstantTables.h"
#include "data/GlobalValueUtils.h"
#include "data/StageTables.h"
#include "dungeons/ContentsUtils.h"
#include "framework/RandomUtils.h"
#include "player/PlayerUtils.h"
#include "tactics/SteleUtils.h"
#include <algorithm>

using namespace PlayerStatUtils;

namespace {
constexpr int conquest = 3000; // contents

// What changes the damage of one element.
struct Element {
    const StatCalculator* rate;
    double PlayerStats::* live[4]; // unused places are null
    StatId conquestBuff;
};
using Live = PlayerStats;
const Element elements[enumCount<ElementType>] = {
    {},
    { &DmgRatePhysical,
        { &Live::dmgRatePhysical_byGangsin, &Live::dmgRatePhysical_byGangCheBu, &Live::dmgRatePhysical_byYeokGeunBu,
            &Live::dmgRatePhysical_byCheongangPacheonbu },
        StatId("dmgRatePhysical_conquestBuff") },
    { &DmgRateMagical,
        { &Live::dmgRateMagical_byChukgi, &Live::dmgRateMagical_byGiMunBu, &Live::dmgRateMagical_byJusalbu, &Live::dmgRateMagical_byBaekgwiMyeolsalbu },
        StatId("dmgRateMagical_conquestBuff") },
    { &DmgRateFire, { &Live::dmgRateFire_byHwayeomjingi, &Live::dmgRateFire_byHwaYeomBu, &Live::dmgRateFire_byHwaryongEophwabu },
        StatId("dmgRateFire_conquestBuff") },
    { &DmgRateWater, { &Live::dmgRateWater_bySubingjingi, &Live::dmgRateWater_byHanBingBu, &Live::dmgRateWater_byGeukhanBingryeongbu },
        StatId("dmgRateWater_conquestBuff") },
    { &DmgRateWind,
        { &Live::dmgRateWind_byTaecheongjingi, &Live::dmgRateWind_byTaeCheongBu, &Live::dmgRateWind_bySeonpungbu, &Live::dmgRateWind_byCheonpungYeolgongbu },
        StatId("dmgRateWind_conquestBuff") },
    { &DmgRateThunder,
        { &Live::dmgRateThunder_byNoejeonsingi, &Live::dmgRateThunder_byNoeJeonBu, &Live::dmgRateThunder_byNoesinbu,
            &Live::dmgRateThunder_byRoesinCheonbeolbu },
        StatId("dmgRateThunder_conquestBuff") },
    { &DmgRateEarth, { &Live::dmgRateEarth_byGonwonjingi, &Live::dmgRateEarth_byToDunBu, &Live::dmgRateEarth_byBungsanPwaebu },
        StatId("dmgRateEarth_conquestBuff") },
};
const StatCalculator* const methodRates[enumCount<AttackMethod>] = { &DmgRateBasic, &DmgRateActive, &DmgRatePassive, &DmgRatePet, &DmgRateGuardian };
const struct {
    const StatCalculator *rate, *damage;
} criticalTiers[] = {
    { &CriRate1, &CriDmgRate1 },
    { &CriRate2, &CriDmgRate2 },
    { &CriRate3, &CriDmgRate3 },
    { &CriRate4, &CriDmgRate4 },
};

double ConquestFactor(const PlayerStats& stats, int contents, StatId buff) { return contents == conquest ? 1 + stats._conquestStatDic[buff] : 1; }

double LiveRate(const PlayerStats& stats, int element)
{
    double sum = stats.dmgRates_byPet[element] + stats.dmgRates_byMythSkill[element];
    for (const auto modifier : elements[element].live)
        if (modifier)
            sum += stats.*modifier;
    return sum;
}

// Several elements add what each does on top.
double ElementFactor(const PlayerStats& stats, int contents, const MetaEnemyInfo* enemy, ElementTypes elementTypes)
{
    double factor = 1;
    for (const ElementType type : elementTypes) {
        const int element = static_cast<int>(type);
        double own = elements[element].rate ? elements[element].rate->ComputeValue() * (1 + LiveRate(stats, element)) : 1;
        if (enemy && std::ranges::find(enemy->weaknessTypes, type) != enemy->weaknessTypes.end())
            own *= enemy->weaknessMulti;
        if (contents == conquest)
            own *= (1 + stats._conquestStatDic[elements[element].conquestBuff]) * (1 + stats._conquestDmgRates[element]);
        factor += own - 1;
    }
    return factor;
}

// The nearer to death, the stronger.
double LastStandFactor(const PlayerStats& stats)
{
    const PlayerValues& player = State<PlayerValues>();
    if (stats.dmgRatePerLostHp_byPerkLastStand <= 0 || player.MaxHp <= 0)
        return 1;
    return 1 + std::clamp(1 - player.Hp / player.MaxHp, 0.0, 1.0) * 100 * stats.dmgRatePerLostHp_byPerkLastStand;
}

bool CanExecute(const EnemyControllerBase& enemy, int contents)
{
    const MetaContentsInfo* row = ContentsUtils::FindMetaInfo(contents);
    return !row
        || (row->contentsType != ContentsType::DragonPlace && row->contentsType != ContentsType::GuildRaid
            && (row->contentsType != ContentsType::dominance || enemy.HasOnDeath()));
}

struct Factors {
    double atk, critical = 1, all, enemyType, dungeon, skillType, skin, element, stele, lastStand;
    double Product() const { return (1 + stele) * (atk * critical * all * enemyType * dungeon * skillType * skin) * element * lastStand; }
};
}

AttackResult PlayerStatUtils::ComputeDamage(EnemyControllerBase* enemy, AttackMethod atkMethod, ElementTypes elementTypes)
{
    if (!enemy)
        return {};
    static const StatId atkBuff{ "atkRate_conquestBuff" }, worldBossBuff{ "atkRate_worldbossBuff" }, allBuff{ "dmgRateAll_conquestBuff" },
        bossBuff{ "dmgRateBoss_conquestBuff" }, normalBuff{ "dmgRateNormal_conquestBuff" };
    const PlayerStats& stats = State<PlayerStats>();
    const int contents = GlobalValueUtils::CurContentsId();

    Factors factors;
    factors.atk = Atk.ComputeValue() * ConquestFactor(stats, contents, atkBuff);
    if (const double buff = stats._worldBossStatDic[worldBossBuff]; buff != 0 && WorldBossUtils::IsInBattle(WorldBossType::WorldBoss10))
        factors.atk *= 1 + buff;

    // Each tier is drawn only when the one below has come.
    int tier = 0;
    while (tier < 4 && RandomUtils::IsRandomCorrect(criticalTiers[tier].rate->ComputeValue()))
        factors.critical *= criticalTiers[tier++].damage->ComputeValue();

    factors.all = DmgRate.ComputeValue() * ConquestFactor(stats, contents, allBuff);
    factors.enemyType = (enemy->isBoss ? DmgRateBoss : DmgRateNormal).ComputeValue() * ConquestFactor(stats, contents, enemy->isBoss ? bossBuff : normalBuff);
    factors.dungeon = PlayerUtils::IsOnRoad() ? 1 : DmgRateDungeon.ComputeValue();
    factors.skillType = methodRates[static_cast<int>(atkMethod)]->ComputeValue();
    factors.skin = DmgRateSkin.ComputeValue();
    factors.stele = SteleUtils.GetDirectDmgRate(atkMethod, elementTypes);
    factors.element = ElementFactor(stats, contents, enemy->metaEnemyInfo.get(), elementTypes);
    factors.lastStand = LastStandFactor(stats);

    AttackResult result{ factors.Product(), static_cast<CriticalType>(tier), elementTypes };

    enemy->isExecuteHit = false;
    const double threshold = stats.executeHpThreshold_byPerkExecute;
    if (threshold > 0 && enemy->maxHp > 0 && threshold >= enemy->hp / enemy->maxHp * 100 && CanExecute(*enemy, contents)) {
        enemy->isExecuteHit = true;
        result.damage += enemy->hp;
    }
    return result;
}

double PlayerStatUtils::GetWorthOfStrikes(double strikes, AttackMethod atkMethod, ElementTypes elementTypes)
{
    constexpr int road = 0;
    constexpr double ownBlows = 4;
    const PlayerStats& present = State<PlayerStats>();
    PlayerStats lasting; // without what works for some seconds
    lasting.dmgRates_byPet = present.dmgRates_byPet;
    lasting.dmgRates_byMythSkill = present.dmgRates_byMythSkill;
    const double ofElement = ElementFactor(lasting, road, nullptr, elementTypes), ofSteles = 1 + SteleUtils.GetDirectDmgRate(atkMethod, elementTypes);
    return ownBlows * strikes * methodRates[static_cast<int>(atkMethod)]->ComputeValue() * ofElement * ofSteles / DmgRateBasic.ComputeValue();
}

double PlayerStatUtils::CalculatedMaxHp()
{
    static const StatId buff{ "hpRate_conquestBuff" };
    return MaxHp.ComputeValue() * ConquestFactor(State<PlayerStats>(), GlobalValueUtils::CurContentsId(), buff);
}

double PlayerStatUtils::CalculatedHealRate()
{
    static const StatId buff{ "healRate_conquestBuff" };
    const PlayerStats& stats = State<PlayerStats>();
    return HealRate.ComputeValue() * stats.healRate_byHosin * ConquestFactor(stats, GlobalValueUtils::CurContentsId(), buff);
}

int PlayerStatUtils::GetAttacksPerHeal()
{
    return MetaInfoManager::metaGameConstantInfo->healBasicAttackCount - State<PlayerStats>().healBasicAttackCount_byPerkExecute;
}

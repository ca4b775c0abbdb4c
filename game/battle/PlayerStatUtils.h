#pragma once
#include "battle/Hit.h"
#include "data/StatId.h"
#include "engine/FeatureCalls.h"
#include "engine/Name.h"
#include <array>
#include <span>
#include <unordered_map>
#include <vector>

class EnemyControllerBase;
enum class BuildType : int;

// The hero's stats. Features add to them, calculators make of them what the battle uses.

// Where stats come from, in the order in which they are added. A feature fills its place in its .cpp:
//     static const StatSources::Fill source{ StatStep::Altar, &AltarUtils::ApplyAltarValuesToPlayerStat };
// and then calls AddStat for everything that counts now. After a change it raises EventName::RefreshStat.
enum class StatStep {
    Profile,
    Training,
    ContentsOptions,
    Skills,
    PassiveSkills,
    Pets,
    Steles,
    Costumes,
    TacticsBuilds,
    Promotions,
    GuildBuffs,
    AdBuffs,
    BoostingBuffs,
    Equipment,
    EquipmentMastery,
    TacticsMastery,
    Artifacts,
    Book,
    Altar,
    GuardianStats,
    GuardianOptions,
    Neidan,
    Offering,
    Perks,
    Alchemy,
    Origins,
    Spirit,
    Collections,
    Research,
    EquippedSteles,
    Count
};
using StatSources = FeatureCalls<StatStep, void()>;

// A value worked out of the stats, kept until they change.
class StatCalculator {
public:
    double ComputeValue() const;

    // (base + all sums) * (1 + rate) * (1 + rate) ...; the stats of either list as one text. `*` stands for `kind`.
    struct Terms {
        double base = 1;
        const char* sums = "";
        const char* rates = "";
        const char* kind = "";
    };
    StatCalculator(const char* name, Terms terms);
    StatCalculator(const char* name, double (*compute)());
    const char* const name;
    static const std::vector<const StatCalculator*>& All();

private:
    std::size_t place;
    double base = 0;
    std::vector<StatId> sums, rates;
    double (*compute)() = nullptr;
};

// Values of single stats; 0 for those that were never set.
class StatValues {
public:
    double operator[](StatId stat) const { return stat.Index() < values.size() ? values[stat.Index()] : 0; }
    void Set(StatId stat, double value)
    {
        if (stat.Index() >= values.size())
            values.resize(StatId::Count());
        values[stat.Index()] = value;
    }
    void Clear() { values.clear(); }

private:
    std::vector<double> values;
};

// What works on the hero for the moment, written by the skills, passives, pets and perks that are named behind `by`, and read
// at each hit. All shares: 0.1 is 10 %.
struct PlayerStats {
    double dmgReduce_byHosin = 0, healRate_byHosin = 1;
    double dmgReduce_byPungsingyeolgye = 0;      // of ranged attacks
    double dmgReduce_byPerkRangeEvasion = 0;     // of ranged attacks
    double dmgRatePerLostHp_byPerkLastStand = 0; // for each percent of life lost
    double dmgReduceRate_byGeonambu = 0;

    double dmgRatePhysical_byGangsin = 0, dmgRatePhysical_byGangCheBu = 0, dmgRatePhysical_byYeokGeunBu = 0, dmgRatePhysical_byCheongangPacheonbu = 0;
    double dmgRateMagical_byChukgi = 0, dmgRateMagical_byGiMunBu = 0, dmgRateMagical_byJusalbu = 0, dmgRateMagical_byBaekgwiMyeolsalbu = 0;
    double dmgRateFire_byHwayeomjingi = 0, dmgRateFire_byHwaYeomBu = 0, dmgRateFire_byHwaryongEophwabu = 0;
    double dmgRateWater_bySubingjingi = 0, dmgRateWater_byHanBingBu = 0, dmgRateWater_byGeukhanBingryeongbu = 0;
    double dmgRateWind_byTaecheongjingi = 0, dmgRateWind_byTaeCheongBu = 0, dmgRateWind_bySeonpungbu = 0, dmgRateWind_byCheonpungYeolgongbu = 0;
    double dmgRateThunder_byNoejeonsingi = 0, dmgRateThunder_byNoeJeonBu = 0, dmgRateThunder_byNoesinbu = 0, dmgRateThunder_byRoesinCheonbeolbu = 0;
    double dmgRateEarth_byGonwonjingi = 0, dmgRateEarth_byToDunBu = 0, dmgRateEarth_byBungsanPwaebu = 0;
    std::array<double, enumCount<ElementType>> dmgRates_byMythSkill{}, dmgRates_byPet{}; // by element

    float atkSpeedRate_bySeonpungbu = 0, atkSpeedRate_byPerkBuffAttackSpd = 0; // added to the attack speed
    double coolTimeRate_byPerkBuffPetSpd = 0;
    double dmgReduce_byPerkDmgReduce = 0, dmgReduce_byPerkDmgReduceDungeon = 0;
    int dmgBlockCount_byPerkDmgBlock = 0;    // hits that are still blocked
    float dmgImmuneTime_byPerkDmgImmune = 0; // seconds after a deadly hit that he survives
    bool dmgImmuneAvailable_byPerkDmgImmune = false;
    double executeHpThreshold_byPerkExecute = 0; // percent of an enemy's life
    int healBasicAttackCount_byPerkExecute = 0;  // fewer attacks between two healings
    double healCapRate_byPerkHealCap = 0;

    // In a conquest and against world bosses only.
    StatValues _conquestStatDic, _worldBossStatDic;
    std::array<double, enumCount<ElementType>> _conquestDmgRates{}; // by element: 1 for the one that the season blesses
};

namespace PlayerStatUtils {
extern const StatCalculator MoveSpeed, MaxHp, Atk, AtkSpeed, CoolTimeRate;
extern const StatCalculator DmgRate, DmgRateNormal, DmgRateBoss, DmgRateDungeon, DmgRateBasic, DmgRateActive, DmgRatePassive, DmgRatePet, DmgRateGuardian,
    DmgRateSkin;
extern const StatCalculator DmgRatePhysical, DmgRateMagical, DmgRateFire, DmgRateWater, DmgRateWind, DmgRateThunder, DmgRateEarth;
extern const StatCalculator CriRate1, CriRate2, CriRate3, CriRate4, CriDmgRate1, CriDmgRate2, CriDmgRate3, CriDmgRate4;
extern const StatCalculator HealRate, HealOnHit;
extern const StatCalculator GainBonusRateGold, GainBonusRateExp, GainBonusRateOfferingEnhance, GainBonusRateWeapon, GainBonusRateArmor, GainBonusRateRing,
    GainBonusRateWallet, GainBonusRateBell, GainBonusRateSword, GainBonusRateResearchPoint;
extern const StatCalculator ReduceDmgRateFromDefense, CombatPoint;

// --- the stats themselves
double GetStat(StatId stat);
void AddStat(StatId stat, double value);                                      // for sources; a stat that the table of stats lacks is dropped
void AddStats(std::span<const StatId> stats, std::span<const double> values); // in pairs
void ApplyTotalStats();                                                       // adds everything up anew, now
void EnsureTotalStatsApplied();                                               // if something has changed
void SetTotalStatsDirty();

// --- what a hit does. No enemy: no damage.
AttackResult ComputeDamage(EnemyControllerBase* enemy, AttackMethod atkMethod, ElementTypes elementTypes = {});
double GetWorthOfStrikes(double strikes, AttackMethod atkMethod, ElementTypes elementTypes = {}); // so many a second; the hero's own blows are worth 4
double CalculatedMaxHp();
double CalculatedHealRate();          // on everything that heals the hero
int GetAttacksPerHeal();              // basic ones, from one healing to the next
double GetReduceDmgRateFromDefense(); // of one kind of defense alone
double GetReduceDmgRateFromDefenseEquip();
double GetReduceDmgRateFromDefensePractice();

// --- factors on what he finds and gets
double ComputeDropBonusRate(Name itemId);
double ComputeDropAmountBonusRate(Name itemId);
double ComputeOfflineRewardBonusRate();
double ComputeBuildingRewardBonusRate(BuildType buildType);
double GetResearchAccelerate();
double GetResearchSlotCount();

// Hypothetical changes, to set one against another. It has a formula of its own: don't compare with CombatPoint.
using StatChanges = std::unordered_map<StatId, double>;
double CompareCombatPoint(const StatChanges* addStatInfos, const StatChanges* minusStatInfos);
double PreferBegun(double level); // a factor for what a level brings: he raises one thing by five levels, unless another is clearly better
}

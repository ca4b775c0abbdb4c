#include "battle/PlayerStatUtils.h"
#include "data/ConstantTables.h"
#include "data/EquipmentTables.h"
#include "data/HeroTables.h"
#include "data/MasteryTables.h"
#include "engine/DeveloperCommand.h"
#include "engine/Json.h"
#include "framework/EndOfFrameManager.h"
#include "framework/EventUtils.h"
#include "player/ItemIds.h"

// --- what the battle uses, made of which stats ------------------------------------------------------------------------

#define CALCULATOR(name, ...) const StatCalculator PlayerStatUtils::name{ #name, __VA_ARGS__ }

constexpr double maxAtkSpeed = 5, maxMoveSpeed = 10;
constexpr double minCoolTimeRate = 0.699999988079071; // the single-precision number next to 0.7

static const StatId atkSpd{ "atkSpd" }, moveSpd{ "moveSpd" };

CALCULATOR(MoveSpeed, [] { return std::min(PlayerStatUtils::GetStat(moveSpd) + MetaInfoManager::metaPlayerInfos->moveSpeed, maxMoveSpeed); });
CALCULATOR(MaxHp,
    { .base = 0,
        .sums = "hp, hp_blood, hp_skin, hp_equip, hp_neidan, hp_equipOption, hp_tacticsOption, hp_guardianOption, hp_alchemy",
        .rates = "hpRate, hprate2, hpRate_skin, hpRateAds, hpRateEquip, hpRateEquip_own, hpRate_altar, hpRate_blood, hpRate_artifact, "
                 "hpRate_build, hpRate_bookMonster, hpRate_bookEquip, hpRate_title, hpRate_guardian, hpRate_neidan, hpRate_neidanOpt, "
                 "hpRate_offering, hpRate_equipOption, hpRate_perk, hpRate_alchemy, hpRate3_alchemy, hpAndHealRate_altar, hpRate_origin, "
                 "hpAndHealRate_origin, hpAndHealRateEquip_own, hpRate_spirit, hpRate_collection, hpAndHealRate_research, "
                 "hpRate_tacticsOption, hpAndHealRate_tacticsOption, hpRate_guardianOption, hpAndHealRate_guardianOption, "
                 "hpAndHealRate_build, hpAndHealRate_equip, hpAndHealRate_bookEquip, hpAndHealRateEquip_equipMastery, "
                 "hpAndHealRateEquip_spirit, hpAndHealRate_Training, hpAndHealRate_Practice, hpAndHealRate_skill" });
CALCULATOR(Atk,
    { .base = 0,
        .sums = "atk, atk_skin, atk_blood, atk_equip, atk_neidan, atk_equipOption, atk_tacticsOption, atk_guardianOption, atk_alchemy",
        .rates = "atkRate, atkRate_skin, atkRateEquip, atkRateEquip_own, atkRate_artifact, atkRateAds, atkRate_altar, atkRate_blood, "
                 "atkRate_title, atkRate_neidan, atkRate_neidanOpt, atkRate_offering, atkRate_equipOption, atkRate_perk, atkRate_alchemy, "
                 "atkRate_origin, atkRate_spirit, atkRate_collection, atkRate_tacticsOption, atkRate_guardianOption" });
CALCULATOR(AtkSpeed, [] { return std::min(MetaInfoManager::metaPlayerInfos->atkSpeed * (1 + PlayerStatUtils::GetStat(atkSpd)), maxAtkSpeed); });
CALCULATOR(
    CoolTimeRate, [] { return std::max(1 - PlayerStatUtils::GetStat(atkSpd) * MetaInfoManager::metaGameConstantInfo->atkSpdCoolTimeReduce, minCoolTimeRate); });

CALCULATOR(DmgRate,
    { .rates = "dmgRateAll, dmgRateAll2, dmgRateAll_skin, dmgRateAll_altar, dmgRateAll_blood, dmgRateAll_equipOption, "
               "dmgRateAll_research, dmgRateAll_tacticsOption, dmgRateAll_guardianOption, dmgRateAll_Training, dmgRateAll_Practice, dmgRateAll_skill" });
constexpr const char* againstKind =
    "dmgRate*, dmgRate*_skin, dmgRate*_altar, dmgRate*_blood, dmgRate*_equipOption, dmgRate*_alchemy, "
    "dmgRate*_origin, dmgRate*_equip, dmgRate*_tacticsOption, dmgRate*_guardianOption, dmgRate*_spirit";
CALCULATOR(DmgRateNormal, { .rates = againstKind, .kind = "Normal" });
CALCULATOR(DmgRateBoss, { .rates = againstKind, .kind = "Boss" });
CALCULATOR(DmgRateDungeon, { .rates = "dmgRateDungeon, dmgRateDungeon_skin, dmgRateDungeon_blood, dmgRateDungeon_altar" });
CALCULATOR(
    DmgRateBasic, { .rates = "dmgRateBasic, dmgRateBasicEquip_own, dmgRateBasic_neidanOpt, dmgRateBasic_offering, dmgRateBasic_perk, dmgRateBasic_altar" });
constexpr const char* ofTactics = "dmgRate*, dmgRate*_skill, dmgRate*_perk";
CALCULATOR(DmgRateActive, { .rates = ofTactics, .kind = "SkillActive" });
CALCULATOR(DmgRatePassive, { .rates = ofTactics, .kind = "SkillPassive" });
CALCULATOR(DmgRatePet, { .rates = ofTactics, .kind = "Companion" });
CALCULATOR(DmgRateGuardian, { .rates = "dmgRateGuardian_perk" });
CALCULATOR(DmgRateSkin, { .rates = "dmgRateSkin" });

constexpr const char* ofElement = "dmgRate*, dmgRate*2, dmgRate*_altar, dmgRate*_guardian, dmgRate*_neidanOpt";
CALCULATOR(DmgRatePhysical, { .rates = ofElement, .kind = "Physical" });
CALCULATOR(DmgRateMagical, { .rates = ofElement, .kind = "Magical" });
CALCULATOR(DmgRateFire, { .rates = ofElement, .kind = "Fire" });
CALCULATOR(DmgRateWater, { .rates = ofElement, .kind = "Water" });
CALCULATOR(DmgRateWind, { .rates = ofElement, .kind = "Wind" });
CALCULATOR(DmgRateThunder, { .rates = ofElement, .kind = "Thunder" });
CALCULATOR(DmgRateEarth, { .rates = ofElement, .kind = "Earth" });

CALCULATOR(CriRate1, { .base = 0, .sums = "criRate" });
CALCULATOR(CriRate2, { .base = 0, .sums = "criRate2" });
CALCULATOR(CriRate3, { .base = 0, .sums = "criRate3" });
CALCULATOR(CriRate4, { .base = 0, .sums = "criRate4" });
CALCULATOR(CriDmgRate1, { .sums = "criDmgRate" });
CALCULATOR(CriDmgRate2, { .sums = "criDmgRate2" });
CALCULATOR(CriDmgRate3, { .sums = "criDmgRate3" });
CALCULATOR(CriDmgRate4, { .sums = "criDmgRate4" });

CALCULATOR(HealRate,
    { .rates = "healRate, healRate_skin, healRateEquip, healRateEquip_own, hpAndHealRateEquip_own, healRate_altar, "
               "healRate_blood, healRate_build, healRate_artifact, healRate_bookEquip, healRate_bookMonster, healRate_title, healRate_promotion, "
               "healRate_guardian, healRate_neidan, healRate_neidanOpt, healRateAds, healRate_offering, healRate_equipOption, healRate_perk, "
               "healRate_alchemy, healRate3_alchemy, hpAndHealRate_altar, healRate_origin, hpAndHealRate_origin, healRate_spirit, "
               "healRate_collection, hpAndHealRate_research, healRate_tacticsOption, hpAndHealRate_tacticsOption, healRate_guardianOption, "
               "hpAndHealRate_guardianOption, hpAndHealRate_build, hpAndHealRate_equip, hpAndHealRate_bookEquip, hpAndHealRateEquip_equipMastery, "
               "hpAndHealRateEquip_spirit, hpAndHealRate_Training, hpAndHealRate_Practice, hpAndHealRate_skill" });
CALCULATOR(HealOnHit,
    { .base = 0,
        .sums = "healOnHit, healOnHit_skin, healOnHit_blood, healOnHit_equip, healOnHit_neidan, "
                "healOnHit_equipOption, healOnHit_tacticsOption, healOnHit_guardianOption, healOnHit_alchemy" });

constexpr const char* ofGain =
    "gainBonusRate_*, gainBonusRate_*_altar, gainBonusRateAds_*, gainBonusRate_*_equip, gainBonusRate_*_guardian, "
    "gainBonusRate_*_neidanOpt, gainBonusRate_*_alchemy, gainBonusRate_*_origin, gainBonusRate_*_equipMastery, gainBonusRate_*_spirit, "
    "gainBonusRate_*_collection, gainBonusRate_*_research";
CALCULATOR(GainBonusRateGold, { .sums = ofGain, .kind = "gold" });
CALCULATOR(GainBonusRateExp, { .sums = ofGain, .kind = "exp" });
CALCULATOR(GainBonusRateOfferingEnhance, { .sums = "gainBonusRate_offeringEnhance_equipOwn" });
constexpr const char* ofFind = "gainBonusRate_*, gainBonusRate_*_altar, gainBonusRate_*_research";
constexpr const char* ofLateFind = "gainBonusRate_*, gainBonusRate_*_research"; // the altar doesn't know these
CALCULATOR(GainBonusRateWeapon, { .sums = ofFind, .kind = "weapon" });
CALCULATOR(GainBonusRateArmor, { .sums = ofFind, .kind = "armor" });
CALCULATOR(GainBonusRateRing, { .sums = ofFind, .kind = "ring" });
CALCULATOR(GainBonusRateWallet, { .sums = ofFind, .kind = "wallet" });
CALCULATOR(GainBonusRateBell, { .sums = ofLateFind, .kind = "bell" });
CALCULATOR(GainBonusRateSword, { .sums = ofLateFind, .kind = "sword" });
CALCULATOR(GainBonusRateResearchPoint, { .sums = "gainBonusRate_reserchPoint_research" });

static double LeftByDefense(const char* stat) { return 1 / (1 + PlayerStatUtils::GetStat(StatId(stat)) / 100); }
CALCULATOR(ReduceDmgRateFromDefense, [] { return 1 - LeftByDefense("defense_equip") * LeftByDefense("defense") * LeftByDefense("defense_Practice"); });

double PlayerStatUtils::GetReduceDmgRateFromDefense() { return 1 - LeftByDefense("defense"); }
double PlayerStatUtils::GetReduceDmgRateFromDefenseEquip() { return 1 - LeftByDefense("defense_equip"); }
double PlayerStatUtils::GetReduceDmgRateFromDefensePractice() { return 1 - LeftByDefense("defense_Practice"); }

// --- calculators ------------------------------------------------------------------------------------------------------

static std::vector<const StatCalculator*>& Calculators()
{
    static std::vector<const StatCalculator*> all;
    return all;
}
const std::vector<const StatCalculator*>& StatCalculator::All() { return Calculators(); }

static std::vector<StatId> ReadStats(std::string_view list, std::string_view kind)
{
    std::vector<StatId> stats;
    while (!list.empty()) {
        std::string stat(TakeName(list));
        if (const std::size_t star = stat.find('*'); star != std::string::npos)
            stat.replace(star, 1, kind);
        stats.emplace_back(stat);
    }
    return stats;
}

StatCalculator::StatCalculator(const char* name, Terms terms)
    : name(name), place(Calculators().size()), base(terms.base), sums(ReadStats(terms.sums, terms.kind)), rates(ReadStats(terms.rates, terms.kind))
{
    Calculators().push_back(this);
}

StatCalculator::StatCalculator(const char* name, double (*compute)()) : name(name), place(Calculators().size()), compute(compute)
{
    Calculators().push_back(this);
}

namespace {
struct StatTotals {
    std::vector<double> totals; // by stat
    std::vector<bool> isKnown;  // the table of stats has a row for it
    bool isDirty = true, isApplying = false;
    std::vector<std::pair<StatId, double>> extras; // for developers

    struct Kept {
        double value = 0;
        std::uint32_t version = 0;
    };
    std::vector<Kept> kept = std::vector<Kept>(Calculators().size());
    std::uint32_t version = 1; // rises whenever what is kept no longer holds

    void SetDirty() { isDirty = true, version++; }
};
}

double StatCalculator::ComputeValue() const
{
    StatTotals& state = State<StatTotals>();
    StatTotals::Kept& kept = state.kept[place];
    if (kept.version == state.version)
        return kept.value;
    PlayerStatUtils::EnsureTotalStatsApplied();
    double value = base;
    if (compute)
        value = compute();
    else {
        for (const StatId stat : sums)
            value += PlayerStatUtils::GetStat(stat);
        for (const StatId stat : rates)
            value *= 1 + PlayerStatUtils::GetStat(stat);
    }
    kept = { value, state.version };
    return value;
}

// --- totals -----------------------------------------------------------------------------------------------------------

void PlayerStatUtils::SetTotalStatsDirty() { State<StatTotals>().SetDirty(); }

double PlayerStatUtils::GetStat(StatId stat)
{
    EnsureTotalStatsApplied();
    const auto& totals = State<StatTotals>().totals;
    return stat.Index() < totals.size() ? totals[stat.Index()] : 0;
}

void PlayerStatUtils::AddStat(StatId stat, double value)
{
    StatTotals& state = State<StatTotals>();
    if (stat.Index() < state.isKnown.size() && state.isKnown[stat.Index()])
        state.totals[stat.Index()] += value;
}

void PlayerStatUtils::AddStats(std::span<const StatId> stats, std::span<const double> values)
{
    for (std::size_t i = 0; i < std::min(stats.size(), values.size()); i++)
        AddStat(stats[i], values[i]);
}

void PlayerStatUtils::EnsureTotalStatsApplied()
{
    if (const StatTotals& state = State<StatTotals>(); state.isDirty && !state.isApplying)
        ApplyTotalStats();
}

void PlayerStatUtils::ApplyTotalStats()
{
    StatTotals& state = State<StatTotals>();
    if (state.isApplying)
        return;
    struct Applying { // also ends when a source fails: the totals then stay dirty
        StatTotals& state;
        explicit Applying(StatTotals& state) : state(state) { state.isApplying = true; }
        ~Applying() { state.isApplying = false; }
    } applying(state);

    state.totals.assign(StatId::Count(), 0);
    state.isKnown.assign(StatId::Count(), false);
    for (const MetaStatKeyInfo* row : MetaInfoManager::metaStatKeyDictionary)
        state.isKnown[row->statId.Index()] = true;
    StatSources::ForEach([](StatStep, auto addStats) { addStats(); });
    for (const auto& [stat, value] : state.extras)
        AddStat(stat, value);
    state.isDirty = false;
    state.version++; // a source may have asked for a value half-way
}

static const Fill rebuild{ applyTotalStats, &PlayerStatUtils::SetTotalStatsDirty }; // at the next read

// --- factors on what he finds and gets ---------------------------------------------------------------------------------

double PlayerStatUtils::ComputeDropBonusRate(Name itemId)
{
    const MetaEquipmentInfo* row = MetaInfoManager::metaEquipmentInfoDic.Find(itemId);
    if (!row)
        return 1;
    switch (row->type) {
    case EquipType::Weapon: return GainBonusRateWeapon.ComputeValue();
    case EquipType::Armor: return GainBonusRateArmor.ComputeValue();
    case EquipType::Accessory: return GainBonusRateRing.ComputeValue();
    case EquipType::Wallet: return GainBonusRateWallet.ComputeValue();
    case EquipType::Bell: return GainBonusRateBell.ComputeValue();
    case EquipType::Sword: return GainBonusRateSword.ComputeValue();
    default: return 1;
    }
}

double PlayerStatUtils::ComputeDropAmountBonusRate(Name itemId)
{
    if (itemId == ItemUtils::ITEM_ID_RESEARCH_POINT)
        return GainBonusRateResearchPoint.ComputeValue();
    return itemId == ItemUtils::ITEM_ID_OFFERING_ENHANCE ? GainBonusRateOfferingEnhance.ComputeValue() : 1;
}

double PlayerStatUtils::ComputeOfflineRewardBonusRate() { return 1 + GetStat(StatId("gainBonusRateFrom_OfflineReward")); }

double PlayerStatUtils::ComputeBuildingRewardBonusRate(BuildType buildType)
{
    switch (buildType) {
    case BuildType::CommandCenter:
    case BuildType::BlackSmith:
    case BuildType::SoulGather:
    case BuildType::OfferingStone:
    case BuildType::LightHouse: return 1 + GetStat(StatId("gainBonusRateFrom_" + EnumName(buildType)));
    default: return 1;
    }
}

double PlayerStatUtils::GetResearchAccelerate() { return GetStat(StatId("researchAccelerate")); }
double PlayerStatUtils::GetResearchSlotCount() { return GetStat(StatId("researchSlot")); }

// --- for developers ---------------------------------------------------------------------------------------------------

static const DeveloperCommand statCommand{ "stat", "[ID VALUE]: all totals, or an extra value on top of one",
    [](const Arguments& arguments) -> std::string {
        StatTotals& state = State<StatTotals>();
        if (arguments.Count()) {
            const StatId stat{ arguments.Text(0) };
            const double value = arguments.Number(1);
            PlayerStatUtils::EnsureTotalStatsApplied();
            if (stat.Index() >= state.isKnown.size() || !state.isKnown[stat.Index()])
                throw std::runtime_error("there is no stat " + arguments.Text(0));
            std::erase_if(state.extras, [&](const auto& extra) { return extra.first == stat; });
            state.extras.emplace_back(stat, value);
            EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
            return "";
        }
        Json values = Json::EmptyObject();
        for (const StatCalculator* calculator : StatCalculator::All())
            values.Set(calculator->name, calculator->ComputeValue());
        for (const MetaStatKeyInfo* row : MetaInfoManager::metaStatKeyDictionary)
            if (const double value = PlayerStatUtils::GetStat(row->statId); value != 0)
                values.Set(row->statId.Key().Text(), value);
        return values.Text();
    } };

#include "engine/Context.h"
#include "framework/RandomUtils.h"
#include "tactics/SteleUtils.h"
#include <algorithm>
#include <cmath>

// What worn steles do. Which piece one serves stands in its row; in what way hangs on its number.

namespace {
enum Effect : unsigned {
    Attacks = 1,         // all blows of a kind and element
    Damage = 2,          // of the skill it serves
    Amplified = 4,       // its first parameter grows with awakening
    ExtraCount = 8,      // more strikes
    AwakeCount = 16,     // awakening brings some of them
    OnlyAwakeCount = 32, // all of them
    Scale = 64,
    BuffDuration = 128,
    ElementBuff = 256,
    MultiHit = 512, // of a passive
    CoEquip = 1024, // an element, while its passive is worn
    PetSpeed = 2048,
    CoolTime = 4096,
};
constexpr unsigned moreStrikes = Damage | ExtraCount | AwakeCount;
constexpr struct {
    int first, last;
    unsigned effects;
} steles[] = {
    { 1, 10, Attacks | Amplified },
    { 29, 38, Attacks | Amplified },
    { 67, 76, Attacks | Amplified },
    { 11, 11, Damage | Amplified | ExtraCount },
    { 12, 12, Damage | Scale },
    { 13, 13, CoolTime | Amplified },
    { 14, 14, BuffDuration | Amplified },
    { 15, 28, ElementBuff | Amplified },
    { 39, 39, moreStrikes },
    { 40, 40, Damage | Amplified },
    { 41, 45, moreStrikes },
    { 46, 52, BuffDuration | Amplified },
    { 53, 54, CoEquip },
    { 55, 58, ElementBuff },
    { 59, 59, CoEquip },
    { 60, 66, PetSpeed },
    { 77, 77, Damage | Scale },
    { 78, 78, moreStrikes | OnlyAwakeCount },
    { 79, 79, moreStrikes },
    { 80, 80, Damage | Amplified },
    { 81, 82, moreStrikes },
    { 83, 83, Damage | Scale },
    { 84, 84, moreStrikes },
    { 85, 85, Damage },
    { 86, 87, moreStrikes },
    { 88, 88, Damage },
    { 89, 90, moreStrikes },
    { 91, 97, MultiHit },
    { 98, 104, PetSpeed },
};
unsigned EffectsOf(int stele)
{
    for (const auto& [first, last, effects] : steles)
        if (stele >= first && stele <= last)
            return effects;
    return 0;
}

// By method and element; what counts for all elements stands under None.
struct DirectDamage {
    std::array<std::array<double, enumCount<ElementType>>, enumCount<AttackMethod>> rates{};
};
}

// --- for all attacks --------------------------------------------------------------------------------------------------

double SteleRules::GetAmplifiedParam01Value(const Row& row) const
{
    const ReinforceData& awakening = row.awakeParams[0];
    double value = GetLevelParam(row, 0);
    if (awakening.initValue != 0 || awakening.addValue != 0)
        value *= GetAwakeParam(row, 0);
    return std::round(value * 1e5) / 1e5;
}

void SteleRules::ApplyDirectDmgRate(const MetaSteleInfo& row) const
{
    const double rate = GetAmplifiedParam01Value(row);
    const auto element = static_cast<std::size_t>(row.targetElement);
    constexpr AttackMethod methods[] = { AttackMethod::ActiveSkill, AttackMethod::PassiveSkill, AttackMethod::PetAttack }; // of skills, passives, pets
    for (const TacticsType type : row.targetTacticsTypes)
        if (static_cast<std::size_t>(type) < std::size(methods) && element < enumCount<ElementType> && rate > 0)
            State<DirectDamage>().rates[static_cast<std::size_t>(methods[static_cast<int>(type)])][element] += rate;
}

void SteleRules::ApplyCoEquipElementDmgRate(const MetaSteleInfo& row, int preset) const
{
    static const StatId rates[] = { StatId(), StatId("dmgRatePhysical"), StatId("dmgRateMagical"), StatId("dmgRateFire"), StatId("dmgRateWater"),
        StatId("dmgRateWind"), StatId("dmgRateThunder"), StatId("dmgRateEarth") };
    const auto passives = TacticsKinds::At(TacticsType::PassiveSkill);
    const Name passive = row.requiredEquipTacticsDataId ? row.requiredEquipTacticsDataId : row.autoEquipTacticDataId;
    if (passives && passives()->IsEquipped(passives()->FindMetaInfo(passive), preset))
        PlayerStatUtils::AddStat(rates[static_cast<int>(row.targetElement)], GetLevelParam(row, 0) + GetAwakeParam(row, 0));
}

void SteleRules::ApplyEquipValuesToPlayerStat() const
{
    State<DirectDamage>() = {};
    const int preset = PlayerUtils::GetCurrentPresetId();
    for (int place = 0; place < EQUIP_SLOT_COUNT; place++)
        if (const MetaSteleInfo* row = GetEquipMetaInfo(place, preset); row && GetEquippedIndex(row, preset) == place) { // one that stands twice counts once
            const unsigned effects = EffectsOf(row->id);
            if (effects & Attacks)
                ApplyDirectDmgRate(*row);
            if (effects & CoEquip)
                ApplyCoEquipElementDmgRate(*row, preset);
        }
}

double SteleRules::GetDirectDmgRate(AttackMethod attackMethod, ElementTypes elementTypes) const
{
    const auto& rates = State<DirectDamage>().rates[static_cast<std::size_t>(attackMethod)];
    double rate = rates[static_cast<std::size_t>(ElementType::None)];
    for (const ElementType element : elementTypes)
        rate += element == ElementType::None ? 0 : rates[static_cast<std::size_t>(element)];
    return rate;
}

// --- for one piece ----------------------------------------------------------------------------------------------------

const MetaSteleInfo* SteleRules::FindEquippedSteleByTarget(Name dataId, unsigned effects) const
{
    const int preset = PlayerUtils::GetCurrentPresetId();
    for (int place = 0; place < EQUIP_SLOT_COUNT; place++)
        if (const MetaSteleInfo* row = GetEquipMetaInfo(place, preset); row && row->autoEquipTacticDataId == dataId)
            return (EffectsOf(row->id) & effects) == effects ? row : nullptr;
    return nullptr;
}

double SteleRules::GetRate(const Row& row) const { return EffectsOf(row.id) & Amplified ? GetAmplifiedParam01Value(row) : GetLevelParam(row, 0); }

// One of 0 or less says nothing where there is another value for that case.
double SteleRules::LevelParam(Name dataId, unsigned effects, std::size_t parameter, double otherwise) const
{
    const MetaSteleInfo* row = FindEquippedSteleByTarget(dataId, effects);
    if (!row)
        return otherwise;
    const double value = parameter == 0 ? GetRate(*row) : GetLevelParam(*row, parameter);
    return value > 0 ? value : otherwise;
}
double SteleRules::AwakeParam(Name dataId, unsigned effects, std::size_t parameter) const
{
    const MetaSteleInfo* row = FindEquippedSteleByTarget(dataId, effects);
    return row ? GetAwakeParam(*row, parameter) : 0;
}

static int RoundedCount(double count) { return std::max(static_cast<int>(std::round(count)), 0); }

double SteleRules::GetSkillDmgRate(Name skillDataId) const { return LevelParam(skillDataId, Damage, 0); }
int SteleRules::GetSkillExtraCount(Name skillDataId) const
{
    const MetaSteleInfo* row = FindEquippedSteleByTarget(skillDataId, ExtraCount);
    if (!row)
        return 0;
    const unsigned effects = EffectsOf(row->id);
    return RoundedCount((effects & OnlyAwakeCount ? 0 : GetLevelParam(*row, 1)) + (effects & AwakeCount ? GetAwakeParam(*row, 0) : 0));
}
double SteleRules::GetSkillExtraHitDmgRate(Name skillDataId) const { return LevelParam(skillDataId, ExtraCount, 2, 1); }
double SteleRules::GetSkillExtraHitScaleRate(Name skillDataId) const { return LevelParam(skillDataId, ExtraCount, 3, 1); }
double SteleRules::GetSkillScaleRate(Name skillDataId) const { return AwakeParam(skillDataId, Scale, 0); }
double SteleRules::GetBuffDurationRate(Name skillDataId) const { return LevelParam(skillDataId, BuffDuration, 0); }
double SteleRules::GetSkillCoolTimeReduceRate(Name skillDataId) const { return LevelParam(skillDataId, CoolTime, 0); }

static const Name windBarrier = "activeSkill_18", lightningDash = "activeSkill_19", quakingPalm = "activeSkill_22", judgingThunder = "activeSkill_30";
double SteleRules::GetPungsingyeolgyeTakenDmgRate() const { return AwakeParam(windBarrier, Damage, 0); }
double SteleRules::GetGujeonyeonroeAtkSpeedRate() const { return AwakeParam(judgingThunder, Damage, 0); }
double SteleRules::GetDaejimyeoljinAftershockAtkSpeedReduceRate() const { return AwakeParam(quakingPalm, Damage, 1); }
float SteleRules::GetDaejimyeoljinAftershockSlowDuration() const { return static_cast<float>(LevelParam(quakingPalm, Damage, 4, 3)); }
float SteleRules::GetJeonroegyeokjeonLightningRadius() const { return static_cast<float>(LevelParam(lightningDash, Damage, 4, 1.5)); }
Name SteleRules::GetStelePrefabPath(Name skillDataId) const
{
    const MetaSteleInfo* row = FindEquippedSteleByTarget(skillDataId, Damage);
    return row ? row->prefabPath : Name();
}

double SteleRules::GetPassiveSkillDmgRate(Name passiveDataId) const { return LevelParam(passiveDataId, MultiHit, 0); }
double SteleRules::RollPassiveSkillDmgMultiplier(Name passiveDataId) const
{
    const double chance = AwakeParam(passiveDataId, MultiHit, 0), factor = AwakeParam(passiveDataId, MultiHit, 1);
    const double base = 1 + GetPassiveSkillDmgRate(passiveDataId);
    return chance > 0 && factor > 0 && RandomUtils::IsRandomCorrect(chance) ? base * factor : base;
}
double SteleRules::GetElementBuffAmplifyRate(Name tacticsDataId) const { return LevelParam(tacticsDataId, ElementBuff, 0); }

static const Name openingCharge = "passiveSkill_8", slowIncense = "passiveSkill_9", risingGale = "passiveSkill_12", fadingThunder = "passiveSkill_13";
double SteleRules::GetYeokGeunBuDurationAddSeconds() const { return AwakeParam(openingCharge, ElementBuff, 0); }
double SteleRules::GetJuSalBuDelayReduceSeconds() const { return AwakeParam(slowIncense, ElementBuff, 0); }
int SteleRules::GetSeonpungbuStartStackCount() const { return RoundedCount(LevelParam(risingGale, ElementBuff, 1) + AwakeParam(risingGale, ElementBuff, 0)); }
double SteleRules::GetNoesinbuMaxEffectHoldSeconds() const { return AwakeParam(fadingThunder, ElementBuff, 0); }

double SteleRules::GetPetDmgRate(Name petDataId) const { return LevelParam(petDataId, PetSpeed, 0); }
double SteleRules::GetPetCoolTimeReduceRate(Name petDataId) const { return AwakeParam(petDataId, PetSpeed, 0); }

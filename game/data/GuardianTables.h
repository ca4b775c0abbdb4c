/*
 * Declares guardians, the stats they can raise and the options their slots can draw. Stat and
 * option rows point to their guardian by guardianDataId, and the views at the end give guardians
 * and stats by number or by name, and stats also by guardian.
 */
#pragma once
#include "data/MetaImageInfo.h"

struct MetaGuardianInfo : MetaImageInfo {
    std::vector<ElementType> elementTypes;
    Name skillLocalId, skillDescId;
    float range = 0;
    float coolTime = 0; // seconds between its waves
    double strikes = 0; // as those of skills
    Name contractPriceId;
    double contractPriceAmount = 0;
    Name levelUpPriceId;
    ReinforceData levelUpPriceReinforceData;
    int maxLevel = 0;
    Name imgPathLarge;
    Name prefabPath, prefabPath2, hitEffectPath;
    Name soundPath, hitSoundPath, optionalSoundPath;
    float soundVolume = 0, hitSoundVolume = 0, optionalSoundVolume = 0;
    bool dmgMeter = false;                             // its damage is counted there
    // Stands for param01 to param05. The perk table writes the same pattern with a capital P, so
    // the two are not interchangeable.
    Columns<ReinforceData, "param0[1-5]"> levelParams; // small p here
    FIELDS(MetaImageInfo, elementTypes, skillLocalId, skillDescId, range, coolTime, strikes, contractPriceId, contractPriceAmount, levelUpPriceId,
        levelUpPriceReinforceData, maxLevel, imgPathLarge, prefabPath, prefabPath2, hitEffectPath, soundPath, hitSoundPath, optionalSoundPath, soundVolume,
        hitSoundVolume, optionalSoundVolume, dmgMeter, levelParams)
};

struct MetaGuardianStatInfo : MetaImageInfo {
    Name guardianDataId;
    int priority = 0;
    Name priceId;
    ReinforceData priceReinforceData;
    StatId statId;
    ReinforceData statReinforceData;
    // The cap is in two parts, a base and a bonus for each level of the guardian, so it moves with
    // the guardian.
    double maxLevel = 0, maxLevelBonusPerGuardianLevel = 0;
    FIELDS(MetaImageInfo, guardianDataId, priority, priceId, priceReinforceData, statId, statReinforceData, maxLevel, maxLevelBonusPerGuardianLevel)
};

// One option that a guardian's slot can draw.
struct MetaGuardianOptionInfo : MetaImageInfo {
    int slot = 0;
    Name guardianDataId;
    int guardianLevel = 0; // opens the slot
    // Drawn in two steps: options weighing 30 and 70 come 3 and 7 times in ten, and then the
    // chosen row's own chances decide the rarity.
    int chance = 0;        // weight of this option, then of its rarities
    Name priceId;
    int priceAmount = 0;
    StatId statId;
    // One column for each rarity, in the same pattern as chances below, so the rarity drawn there
    // also picks the value here.
    Columns<ReinforceData, "statValue_[rarity]"> statValues;
    Columns<int, "chance_[rarity]"> chances;
    FIELDS(MetaImageInfo, slot, guardianDataId, guardianLevel, chance, priceId, priceAmount, statId, statValues, chances)
};

namespace MetaInfoManager {
inline const MetaTable<MetaGuardianInfo> META_GUARDIAN_INFO{ "GuardianInfo" };
inline const MetaMap metaGuardianInfos1{ META_GUARDIAN_INFO, &MetaGuardianInfo::id };
inline const MetaMap metaGuardianInfos2{ META_GUARDIAN_INFO, &MetaGuardianInfo::dataId };

inline const MetaTable<MetaGuardianStatInfo> META_GUARDIAN_STAT_INFO{ "GuardianStatInfo" };
inline const MetaMap metaGuardianStatInfos1{ META_GUARDIAN_STAT_INFO, &MetaGuardianStatInfo::id };
inline const MetaMap metaGuardianStatInfos2{ META_GUARDIAN_STAT_INFO, &MetaGuardianStatInfo::dataId };
// Gives all stat rows of one guardian, which the two maps above cannot, as they lead to single
// rows.
inline const MetaGroups metaGuardianStatInfosList{ META_GUARDIAN_STAT_INFO, &MetaGuardianStatInfo::guardianDataId };

inline const MetaTable<MetaGuardianOptionInfo> META_GUARDIAN_OPTION_INFO{ "GuardianOptionInfo" };
}
namespace MetaGuardianOptionInfoUtils {
inline const MetaList Infos{ MetaInfoManager::META_GUARDIAN_OPTION_INFO };
}

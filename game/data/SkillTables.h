#pragma once
#include "data/MetaImageInfo.h"

// Skills, passive skills, pets and steles, the builds they form and their mastery. All four are collected alike: levels are
// bought, awakening takes spare copies, owning one gives stats, spare ones can be disassembled.

NAMED_ENUM(PassiveSkillConditionType, All, OnHitBasicAttack)
NAMED_ENUM(TacticsRole, Strikes, RaisesElement, Helps) // RaisesElement: its elements' damage, and nothing else

struct MetaTacticsInfo : MetaImageInfo {
    int showOrder = 0;
    MayLack<ElementType> mainElement; // skills and passives
    std::vector<ElementType> elementTypes;
    int priority = 0;                      // when the game chooses
    MayLack<TacticsRole> role;             // while it is worn
    double strikes = 0;                    // what it does at its first level, in normal attacks a second
    float coolTime = 0;                    // seconds; neither for steles
    Name awakeDescId, awakeMaxLevelDescId; // the second one at the highest awakening
    Name levelUpPriceId;
    ReinforceData levelUpPriceReinforceData;
    ReinforceData requireAwakeAmount; // copies for the next awakening, by awakening
    int maxAwakenLevel = 0;
    ReinforceData maxLevelReinforceData; // by awakening
    StatId ownStatId01, ownStatId02;
    ReinforceData ownParam01, ownParam02;
    Name disassembleRewardItemId;
    double disassembleRewardItemAmount = 0; // for each copy
    Name prefabPath;
    int optionOpenLevel = 0, optionCount = 0, optionIndex = 0; // random options
    Columns<ReinforceData, "Param0[1-5]"> levelParams;         // of its effect, by level
    Columns<ReinforceData, "awakeParam0[1-3]"> awakeParams;    // and by awakening
    FIELDS(MetaImageInfo, showOrder, mainElement, elementTypes, priority, role, strikes, coolTime, awakeDescId, awakeMaxLevelDescId, levelUpPriceId,
        levelUpPriceReinforceData, requireAwakeAmount, maxAwakenLevel, maxLevelReinforceData, ownStatId01, ownStatId02, ownParam01, ownParam02,
        disassembleRewardItemId, disassembleRewardItemAmount, prefabPath, optionOpenLevel, optionCount, optionIndex, levelParams, awakeParams)
};

struct MetaSkillInfo : MetaTacticsInfo {
    float range = 0;
    int maxTarget = 0;
    Name prefabPath2;
    bool isShowElementCircleWhenSpawn = false;
    Name elementCirclePath, hitEffectPath;
    Name soundPath, hitSoundPath, optionalSoundPath;
    float soundVolume = 0, hitSoundVolume = 0, optionalSoundVolume = 0;
    bool isPlaySkillAnim = false;
    float knockBackForce = 0;
    bool dmgMeter = false; // its damage is counted there
    FIELDS(MetaTacticsInfo, range, maxTarget, prefabPath2, isShowElementCircleWhenSpawn, elementCirclePath, hitEffectPath, soundPath, hitSoundPath,
        optionalSoundPath, soundVolume, hitSoundVolume, optionalSoundVolume, isPlaySkillAnim, knockBackForce, dmgMeter)
};

struct MetaPassiveSkillInfo : MetaTacticsInfo {
    PassiveSkillConditionType condition{};
    int maxTarget = 0;
    Name prefabPath2, prefabPath3, prefabPath4;
    Name hitEffectPath;
    Name soundPath_1, soundPath_2, soundPath_3;
    float soundVolume_1 = 0, soundVolume_2 = 0, soundVolume_3 = 0;
    FIELDS(MetaTacticsInfo, condition, maxTarget, prefabPath2, prefabPath3, prefabPath4, hitEffectPath, soundPath_1, soundPath_2, soundPath_3, soundVolume_1,
        soundVolume_2, soundVolume_3)
    void Finish() // the first of its elements when the table names no main one
    {
        if (mainElement == ElementType::None && !elementTypes.empty())
            mainElement.value = elementTypes.front();
    }
};

struct MetaPetInfo : MetaTacticsInfo {
    float range = 0;
    int projectileCount = 0; // in an attack
    Name prefabPath2;        // its projectile
    Name hitEffectPath;
    Name fireSoundPath, hitSoundPath, optionalSoundPath;
    float fireSoundVolume = 0, hitSoundVolume = 0, optionalSoundVolume = 0;
    FIELDS(MetaTacticsInfo, range, projectileCount, prefabPath2, hitEffectPath, fireSoundPath, hitSoundPath, optionalSoundPath, fireSoundVolume, hitSoundVolume,
        optionalSoundVolume)
};

struct MetaSteleInfo : MetaTacticsInfo {
    Name autoEquipTacticDataId; // comes along when this piece is equipped
    int autoEquipPriority = 0;
    std::vector<TacticsType> targetTacticsTypes; // whose damage it raises
    ElementType targetElement{};
    Name requiredEquipTacticsDataId; // for its bonus of being equipped together
    Name steleTypeImgPath;
    FIELDS(MetaTacticsInfo, autoEquipTacticDataId, autoEquipPriority, targetTacticsTypes, targetElement, requiredEquipTacticsDataId, steleTypeImgPath)
};

struct MetaTacticsBuildInfo : MetaImageInfo {
    StatId statId;
    ReinforceData statReinforceData, priceReinforceData;
    std::vector<Name> skill, passiveskill, pet; // its pieces
    FIELDS(MetaImageInfo, statId, statReinforceData, priceReinforceData, skill, passiveskill, pet)
};

struct MetaTacticsMasteryInfo : MetaImageInfo {
    TacticsType type{};
    Name name;
    std::vector<ElementType> elementTypes;
    int maxLevel = 0;
    StatId statId;
    ReinforceData statReinforceData;
    double growthMultiplier = 0;
    Name priceItemId;
    ReinforceData priceReinforceData;
    FIELDS(MetaImageInfo, type, name, elementTypes, maxLevel, statId, statReinforceData, growthMultiplier, priceItemId, priceReinforceData)
};

namespace MetaInfoManager {
inline const MetaTable<MetaSkillInfo> META_SKILL_INFO{ "SkillInfo" };
inline const MetaMap metaSkillInfos1{ META_SKILL_INFO, &MetaSkillInfo::id };
inline const MetaMap metaSkillInfos2{ META_SKILL_INFO, &MetaSkillInfo::dataId };

inline const MetaTable<MetaPassiveSkillInfo> META_PASSIVE_SKILL_INFO{ "PassiveSkillInfo" };
inline const MetaMap metaPassiveSkillInfos1{ META_PASSIVE_SKILL_INFO, &MetaPassiveSkillInfo::id };
inline const MetaMap metaPassiveSkillInfos2{ META_PASSIVE_SKILL_INFO, &MetaPassiveSkillInfo::dataId };

inline const MetaTable<MetaPetInfo> META_PET_INFO{ "PetInfo" };
inline const MetaMap metaPetInfos1{ META_PET_INFO, &MetaPetInfo::id };
inline const MetaMap metaPetInfos2{ META_PET_INFO, &MetaPetInfo::dataId };

inline const MetaTable<MetaSteleInfo> META_STELE_INFO{ "SteleInfo" };
inline const MetaMap metaSteleInfos1{ META_STELE_INFO, &MetaSteleInfo::id, Repeats::KeepFirst };
inline const MetaMap metaSteleInfos2{ META_STELE_INFO, &MetaSteleInfo::dataId, Repeats::KeepFirst };
inline const MetaList metaSteleInfos{ META_STELE_INFO, { .sortBy = &MetaSteleInfo::showOrder, .thenBy = &MetaSteleInfo::id } };

inline const MetaTable<MetaTacticsBuildInfo> META_TACTICS_BUILD_INFO{ "TacticsBuildInfo" };
inline const MetaMap metaTacticsBuildInfos{ META_TACTICS_BUILD_INFO, &MetaTacticsBuildInfo::id };

inline const MetaTable<MetaTacticsMasteryInfo> META_TACTICS_MASTERY_INFO{ "TacticsMasteryInfo" };
}
namespace MetaTacticsMasteryUtils {
inline const MetaList Infos{ MetaInfoManager::META_TACTICS_MASTERY_INFO };
}

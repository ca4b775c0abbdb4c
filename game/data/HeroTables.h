#pragma once
#include "data/MetaImageInfo.h"

// The hero's base values and training, all stats, elements and debuffs.

// The system that a contribution is listed under in the stat detail screen.
NAMED_ENUM(StatProfileCategory, None, category_Practice, category_Training, category_Altar, category_Blood, category_Promotion, category_Perk, category_Neidan,
    category_NeidanOpt, category_Alchemy, category_Spirit, category_Origin, category_Offerring, category_Skill, category_Build, category_Guardian,
    category_GuardianOption, category_Skin, category_Equip, category_EquipOwn, category_EquipOption, category_Artifact, category_BookEquip,
    category_BookMonster, category_Collection, category_Title, category_PlayerBuff, category_Book, category_Special, category_Research, category_TacticsOption)
NAMED_ENUM(CombatPointGroup, None, attackFix, attackPer, cri1, cri2, cri3, cri4, attackSpd, dmgPer, hpFix, hpPer, healFix, healPer)
NAMED_ENUM(StatSummaryCalculateRule, Sum, Multiply)

struct MetaPlayerInfo {
    double atk = 0, atkSpeed = 0, hp = 0, mp = 0;
    float moveSpeed = 0;
    double criticalRatio = 0, criticalDamage = 0;
    ReinforceData expReinforceData; // to the next level
    FIELDS_ROOT(atk, atkSpeed, hp, mp, moveSpeed, criticalRatio, criticalDamage, expReinforceData)
};

// A stat that the hero trains.
struct MetaCharacterStatInfo : MetaImageInfo {
    StatId statId;
    Name priceId;
    ReinforceData priceReinforceData; // of the next level
    ReinforceData statReinforceData;
    int statType = 0;              // the group it is trained in
    std::vector<int> needLevelIds; // the rows whose levels unlock this one:
    double needLevelSum = 0;       // their sum, 0 for no such condition
    double needLevelMin = 0;       // each of them, 0 for no such condition
    Name needLevelLocalId;         // takes the larger of the two
    bool isHideCondition = false;  // shown even while it is locked
    Name tooltip;
    FIELDS(MetaImageInfo, statId, priceId, priceReinforceData, statReinforceData, statType, needLevelIds, needLevelSum, needLevelMin, needLevelLocalId,
        isHideCondition, tooltip)
};

// A stat that is missing here drops every bonus to it.
struct MetaStatKeyInfo : MetaImageInfo {
    StatId statId;
    Name statKeyCategory; // groups of the stat detail screen: of its summary, and of its details
    StatProfileCategory profileCategory{};
    CombatPointGroup combatPointGroup{};
    double combatPointRatio = 0;
    AbilityValueType perType{};
    int summaryOrder = 0;
    StatSummaryCalculateRule summaryCalculateRule{};
    Name helpLocalId;
    bool isShowUI = false;
    FIELDS(MetaImageInfo, statId, statKeyCategory, profileCategory, combatPointGroup, combatPointRatio, perType, summaryOrder, summaryCalculateRule,
        helpLocalId, isShowUI)
};

struct MetaElementInfo : MetaImageInfo {
    ElementType elementType{};
    FIELDS(MetaImageInfo, elementType)
};

// Battle code also makes some of its own.
struct MetaDebuffInfo {
    int id = 0;
    Name dataId;
    int maxStackCount = 0;
    float duration = 0; // seconds
    Name prefabPath;
    float tick = 0; // seconds between two effects
    FIELDS_ROOT(id, dataId, maxStackCount, duration, prefabPath, tick)
};

namespace MetaInfoManager {
inline const MetaTable<MetaPlayerInfo> META_PLAYER_INFO{ "PlayerInfo" };
inline const MetaSingle metaPlayerInfos{ META_PLAYER_INFO };

inline const MetaTable<MetaCharacterStatInfo> META_CHARACTER_STAT_INFO{ "CharacterStatInfo" };
inline const MetaList metaCharacterStatInfos{ META_CHARACTER_STAT_INFO };

inline const MetaTable<MetaStatKeyInfo> META_STAT_KEY_INFO{ "StatKeyInfo" };
inline const MetaMap metaStatKeyDictionary{ META_STAT_KEY_INFO, &MetaStatKeyInfo::statId };
inline const MetaGroups metaStatKeyCombatGroupDictionary{ META_STAT_KEY_INFO, &MetaStatKeyInfo::combatPointGroup };

inline const MetaTable<MetaElementInfo> META_ELEMENT_INFO{ "ElementInfo" };
inline const MetaList metaElementInfos{ META_ELEMENT_INFO };

inline const MetaTable<MetaDebuffInfo> META_DEBUFF_INFO{ "DebuffInfo" };
inline const MetaList metaDebuffInfos{ META_DEBUFF_INFO };
}

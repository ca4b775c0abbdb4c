#pragma once
#include "data/MetaImageInfo.h"

// Missions, the guide quest, the quests of passes, attendance, and the parts of a profile.

// What a guide quest asks for.
NAMED_ENUM(GuideQuestType, atkUp_practice, hpUp_practice, drainUp_practice, atkUp_training, levelUp_altar, change_blood, autoEquip_activeSkill,
    levelUP_activeSkill, autoEquip_passiveSkill, levelUP_passiveSkill, autoEquip_pet, levelUP_pet, levelUp_weapon, levelUp_armor, levelUp_ring,
    autoEquip_weapon, autoEquip_armor, autoEquip_ring, summon_artifact, levelUp_artifact, disassemble_artifact, clear_dungeon1, clear_dungeon2, clear_dungeon3,
    clear_dungeon4, clear_dungeon5, clear_tower, bookActivate, summon_weapon, summon_armor, summon_ring, summon_activeSkill, summon_passiveSkill, summon_pet,
    summon_altar, levelUp_bulidng, getItem_building, levelUp, stageClear, monsterKill, useChat, changeNickname, clickOvercome, adBuff, clear_boss, visitRanking,
    levelUp_wallet, autoEquip_wallet, summon_wallet, levelUp_bell, autoEquip_bell, summon_bell, summon_sword, summon_stele)
// The screen that it leads to.
NAMED_ENUM(GuideQuestLink, None, Practice, Training, Altar, Blood, ActiveSkill, PassiveSkill, Pet, Weapon, Armor, Ring, Artifact, Artifact_Inventory,
    Dungeon_Normal, Dungeon_Challenge, Book, Summon_Common, Summon_Tactics, Ajito, Settings, AdBuff)

NAMED_ENUM(ProfileType, Title, Icon, Frame)
// What earns a part of a profile.
NAMED_ENUM(ProfileCondition, Time, DiaUse, EnemyKill, WatchAD, StageClear, Promotion, GetItem, BossRank, StageRank, TowerRank, TacticAwakePhysical,
    TacticAwakeMagical, TacticAwakeFire, TacticAwakeWater, TacticAwakeWind, TacticAwakeThunder, TacticAwakeEarth, PetAwake, SteleAwakeSum)

struct MetaMissionInfo : MetaImageInfo {
    Name missionId;
    int order = 0;
    int missionTypeId = 0; // what is counted
    MissionCategory missionCategory{};
    double requireAmount = 0, addRequireAmount = 0;
    Name rewardItemId;
    double rewardItemAmount = 0;
    int maxLevel = 0;
    Name missionType;
    FIELDS(
        MetaImageInfo, missionId, order, missionTypeId, missionCategory, requireAmount, addRequireAmount, rewardItemId, rewardItemAmount, maxLevel, missionType)
};

struct MetaGuideQuestInfo : MetaImageInfo {
    GuideQuestType questType{};
    double clearAmount = 0;
    Name rewardItemId;
    double rewardItemAmount = 0;
    bool isFocus = false; // the tutorial points at what to touch
    bool isDungeon = false;
    GuideQuestLink questLink{};
    FIELDS(MetaImageInfo, questType, clearAmount, rewardItemId, rewardItemAmount, isFocus, isDungeon, questLink)
};

// One step of the battle pass or the dungeon pass.
struct MetaQuestInfo : MetaImageInfo {
    Name questId;
    Called<Name, "category_passtype"> passtype; // "BattlePass" or "DungeonPass"
    Name category;                              // the tab
    int level = 0;
    Name freeRewardItemId, cashRewardItemId;
    double freeRewardItemAmount = 0, cashRewardItemAmount = 0;
    Name conditionId; // what is counted
    double conditionAmount = 0;
    Name productKey;     // opens the bought rewards
    Name needBuyQuestId; // the quest whose rewards must be bought first
    Name bannerImg;
    FIELDS(MetaImageInfo, questId, passtype, category, level, freeRewardItemId, cashRewardItemId, freeRewardItemAmount, cashRewardItemAmount, conditionId,
        conditionAmount, productKey, needBuyQuestId, bannerImg)
};

struct MetaAttendanceInfo {
    int eventId = 0;
    int day = 0;
    Name rewardItemId;
    double rewardItemAmount = 0;
    Name localId; // shown when the reward is touched
    bool isHighlight = false;
    FIELDS_ROOT(eventId, day, rewardItemId, rewardItemAmount, localId, isHighlight)
};
struct MetaAttendanceNewbieInfo : MetaAttendanceInfo {};
struct MetaEventAttendanceInfo : MetaAttendanceInfo {};
struct MetaFirstCashAttendanceInfo {
    int day = 0;
    Name rewardItemId;
    double rewardItemAmount = 0;
    FIELDS_ROOT(day, rewardItemId, rewardItemAmount)
};
struct MetaRefundAttendanceInfo {
    int eventId = 0;
    int day = 0;
    std::vector<Name> rewardItemId;
    std::vector<double> rewardItemAmount;
    Name productKey; // opens the attendance
    FIELDS_ROOT(eventId, day, rewardItemId, rewardItemAmount, productKey)

    ItemAmounts rewardItemInfos;
    void Finish() { rewardItemInfos = JoinAmounts(rewardItemId, rewardItemAmount); }
};
struct MetaDailyTimeRewardInfo {
    int id = 0;
    std::vector<Name> rewardItemIds;
    std::vector<double> rewardItemAmounts;
    FIELDS_ROOT(id, rewardItemIds, rewardItemAmounts)
};

struct MetaProfileInfo : MetaImageInfo {
    ProfileType profileType{};
    Name prefabPath;
    StatId ownStat; // while owned
    double ownValue = 0;
    ProfileCondition conditionId{};
    Name conditionParam;
    double conditionAmount = 0;
    Name conditionLocalId;
    Name bgPath;
    Color32 profileColor, profileColor2; // of a title
    FIELDS(MetaImageInfo, profileType, prefabPath, ownStat, ownValue, conditionId, conditionParam, conditionAmount, conditionLocalId, bgPath, profileColor,
        profileColor2)

    // As a player wears it: a title stands in brackets, in one of its colours.
    std::string GetProfileLocalText_1() const { return LocalText(profileColor); }
    std::string GetProfileLocalText_2() const { return LocalText(profileColor2); }

private:
    std::string LocalText(Color32 titleColor) const;
};

namespace MetaInfoManager {
inline const MetaTable<MetaMissionInfo> META_MISSION_INFO{ "MissionInfo" };
inline const MetaList metaMissionInfos{ META_MISSION_INFO };

inline const MetaTable<MetaGuideQuestInfo> META_GUIDE_QUEST_INFO{ "GuideQuestInfo" };
inline const MetaList metaGuideQuestInfos{ META_GUIDE_QUEST_INFO };

inline const MetaTable<MetaQuestInfo> META_QUEST_INFO{ "QuestInfo" };
inline const MetaList metaQuestInfos{ META_QUEST_INFO };

inline const MetaTable<MetaAttendanceInfo> META_ATTENDANCE_INFO{ "AttendanceInfo" };
inline const MetaList metaAttendanceInfos{ META_ATTENDANCE_INFO };
inline const MetaTable<MetaEventAttendanceInfo> META_EVENT_ATTENDANCE_INFO{ "EventAttendanceInfo" };
inline const MetaList metaEventAttendanceInfos{ META_EVENT_ATTENDANCE_INFO };
inline const MetaTable<MetaAttendanceNewbieInfo> META_ATTENDANCE_NEWBIE_INFO{ "AttendanceNewbieInfo" };
inline const MetaList metaAttendanceNewbieInfos{ META_ATTENDANCE_NEWBIE_INFO };
inline const MetaTable<MetaFirstCashAttendanceInfo> META_FIRST_CASH_ATTENDANCE_INFO{ "FirstCashAttendanceInfo" };
inline const MetaList metaFirstCashAttendanceInfos{ META_FIRST_CASH_ATTENDANCE_INFO };
inline const MetaTable<MetaRefundAttendanceInfo> META_REFUND_ATTENDANCE_INFO{ "RefundAttendanceInfo" };
inline const MetaList metaRefundAttendanceInfos{ META_REFUND_ATTENDANCE_INFO };
inline const MetaTable<MetaDailyTimeRewardInfo> META_DAILY_TIME_REWARD_INFO{ "DailyTimeRewardInfo" };
inline const MetaList metaDailyTimeRewardInfos{ META_DAILY_TIME_REWARD_INFO };

// A row gives its own stat; one row for each stat says which of them there are.
inline const MetaTable<MetaProfileInfo> META_PROFILE_INFO{ "ProfileInfo" };
inline const MetaList metaProfileInfos{ META_PROFILE_INFO };
inline const MetaMap profileStatIds{ META_PROFILE_INFO, &MetaProfileInfo::ownStat, Repeats::KeepFirst };
inline const MetaMap profileStatIdDictionary{ META_PROFILE_INFO, &MetaProfileInfo::id, Repeats::KeepFirst };
}

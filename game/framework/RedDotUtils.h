#pragma once
#include "engine/FeatureCalls.h"
#include "engine/Name.h"
#include "engine/Reactive.h"
#include <string_view>
#include <vector>

// Every red dot of the game: a badge that says "here is something to do". A feature works out its own and writes them, markers
// on the screen follow them:
//     RedDotUtils::ChangeValue(RedDotUtils::MAIL_ANI, hasMail); // and the menu above shows a dot while one below it does
#define RED_DOTS(DOT)                                                                                                               \
    DOT(DEFAULT, "Default") /* a marker with this one never shows */                                                                \
    /* Training */                                                                                                                  \
    DOT(TRAINING_ANI, "TrainingAni") DOT(TRAINING_TEMPERING, "TrainingTempering") DOT(TRAINING_ALTER, "TrainingAlter")              \
    DOT(TRAINING_BLOOD, "TrainingBlood") DOT(TRAINING_PROMOTION, "TrainingPromotion") DOT(TRAINING_PERK, "TrainingPerk")            \
    DOT(NEIDAN_ANY, "NeidanAny")                                                                                                    \
    DOT(OFFERING_ANY, "OfferingAny") DOT(ALCHEMY_ANY, "AlchemyAny")                                                                 \
    /* Tactics */                                                                                                                   \
    DOT(TACTICS_ANI, "tacticsAni") DOT(SKILL_ANY, "SkillAny") DOT(SKILL_ANY_AWAKE, "SkillAnyAwake")                                 \
    DOT(SKILL_ANY_EQUIP, "SkillAnyEquip") DOT(SKILL_DISASSEMBLE, "SkillDisassemble")                                                \
    DOT(PASSIVE_SKILL_ANY, "PassiveSkillAny") DOT(PASSIVE_SKILL_ANY_AWAKE, "PassiveSkillAnyAwake")                                  \
    DOT(PASSIVE_SKILL_ANY_EQUIP, "PassiveSkillAnyEquip") DOT(PASSIVE_SKILL_DISASSEMBLE, "PassiveSkillDisassemble")                  \
    DOT(PET_ANY, "PetAny") DOT(PET_ANY_AWAKE, "PetAnyAwake") DOT(PET_ANY_EQUIP, "PetAnyEquip")                                      \
    DOT(PET_DISASSEMBLE, "PetDisassemble") DOT(STELE_ANY, "SteleAny") DOT(STELE_ANY_AWAKE, "SteleAnyAwake")                         \
    DOT(TACTICAL_BUILD_LEVEL_UP_ANY, "TacticalBuildLevelUpAny")                                                                     \
    DOT(GUARDIAN_ANY, "GuardianAny") DOT(GUARDIAN0_ANY, "Guardian0Any") DOT(GUARDIAN1_ANY, "Guardian1Any")                          \
    DOT(GUARDIAN2_ANY, "Guardian2Any") DOT(GUARDIAN3_ANY, "Guardian3Any") DOT(GUARDIAN4_ANY, "Guardian4Any")                        \
    DOT(GUARDIAN5_ANY, "Guardian5Any") DOT(GUARDIAN6_ANY, "Guardian6Any")                                                           \
    /* Equipment */                                                                                                                 \
    DOT(EQUIPMENT_ANI, "equipmentAni") DOT(WEAPON_ANI, "WeaponAni") DOT(ARMOR_ANI, "ArmorAni") DOT(ACCESSORY_ANI, "AccessoryAni")   \
    DOT(WALLET_ANI, "WalletAni") DOT(BELL_ANI, "BellAni") DOT(SWORD_ANI, "SwordAni") DOT(WEAPON_MYTH_MAKE, "WeaponMythMake")        \
    DOT(ARMOR_MYTH_MAKE, "ArmorMythMake") DOT(ACCESSORY_MYTH_MAKE, "AccessoryMythMake") DOT(WALLET_MYTH_MAKE, "WalletMythMake")     \
    DOT(BELL_MYTH_MAKE, "BellMythMake") DOT(SWORD_MYTH_MAKE, "SwordMythMake") DOT(ARTIFACT_ANI, "ArtifactAni")                      \
    DOT(ARTIFACT_MAKEABLE, "ArtifactMakeable") DOT(ARTIFACT_MAKE_COMPLETE, "ArtifactMakeComplete")                                  \
    DOT(ARTIFACT_EQUIP, "ArtifactEquip") DOT(ARTIFACT_LEVEL_UP, "ArtifactLevelUp")                                                  \
    /* Dungeons */                                                                                                                  \
    DOT(CONTENTS_ANI, "contentsAni") DOT(CONQUEST_ANY, "ConquestAny") DOT(CONQUEST_COMMON_ANY, "ConquestCommonAny")                 \
    DOT(CONQUEST_CLAIM_ANY, "ConquestClaimAny") DOT(CONQUEST_MEDALS, "ConquestMedals")                                              \
    DOT(CONQUEST_MISSION_ANY, "ConquestMissionAny") DOT(CONTENTS_COMMON_ANY, "ContentsCommonAny")                                   \
    DOT(CONTENTS_CHALLENGE_ANY, "ContentsChallengeAny")                                                                             \
    /* Quest log */                                                                                                                 \
    DOT(QUEST_LOG_ANI, "questLogAni") DOT(MISSION_ANY, "MissionAny") DOT(MISSION_REPEAT, "MissionRepeat")                           \
    DOT(MISSION_DAILY, "MissionDaily") DOT(MISSION_WEEKLY, "MissionWeekly") DOT(PASS_ANY, "PassAny")                                \
    DOT(PASS_BATTLE_ANY, "PassBattleAny") DOT(PASS_DUNGEON_ANY, "PassDungeonAny") DOT(PASS_STAGE_CLEAR, "stageClear")               \
    DOT(PASS_LEVEL_UP, "LevelUp") DOT(PASS_TIME, "Time") DOT(PASS_HUNTING, "Hunting") DOT(PASS_SUMMON_WEAPON, "summonWeapon")       \
    DOT(PASS_SUMMON_ARMOR, "summonArmor") DOT(PASS_SUMMON_ACCESSORY, "summonAccessory") DOT(PASS_SUMMON_SKILL, "summonSkill")       \
    DOT(PASS_SUMMON_PASSIVE_SKILL, "summonPassiveSkill") DOT(PASS_SUMMON_PET, "summonPet") DOT(PASS_SUMMON_WALLET, "summonWallet")  \
    DOT(PASS_SUMMON_BELL, "summonBell") DOT(PASS_SUMMON_SWORD, "summonSword") DOT(PASS_SUMMON_STELE, "summonStele")                 \
    DOT(PASS_DUNGEON1, "dungeon1") DOT(PASS_DUNGEON2, "dungeon2") DOT(PASS_DUNGEON3, "dungeon3") DOT(PASS_DUNGEON4, "dungeon4")     \
    DOT(PASS_DUNGEON5, "dungeon5") DOT(PASS_DUNGEON6, "dungeon6") DOT(PASS_DUNGEON7, "dungeon7") DOT(PASS_DUNGEON8, "dungeon8")     \
    DOT(PASS_DUNGEON9, "dungeon9") DOT(BOOK_ANY, "BookAni") DOT(BOOK_EQUIPMENT, "BookEquipment")                                    \
    DOT(BOOK_EQUIPMENT2, "BookEquipment2") DOT(BOOK_MONSTER_KILL, "BookMonsterKill")                                                \
    /* Shop */                                                                                                                      \
    DOT(SHOP_ANI, "shopAni") DOT(SUMMON_ANI, "SummonAni") DOT(SUMMON_COMMON_ANI, "SummonCommonAni")                                 \
    DOT(SUMMON_TACTICS_ANI, "SummonTacticsAni") DOT(SUMMON_EVENT_ANI, "SummonEventAni") DOT(EXCHANGE_ANI, "ExchangeAni")            \
    DOT(SHOP_EVENT_ANI, "ShopEventAni") DOT(SHOP_ITEM_ANI, "ShopItemAni") DOT(DAILY_TICKET, "DailyTicket")                          \
    /* The menu on the right */                                                                                                     \
    DOT(RIGHT_MENU_ANI, "rightMenuAni") DOT(MAIL_ANI, "MailAni") DOT(INVENTORY_ANI, "InventoryAni") DOT(NOTICE_ANI, "NoticeAni")    \
    DOT(ATTENDANCE_ANI, "AttendanceAni") DOT(ATTENDANCE_COMMON, "AttendanceCommon") DOT(ATTENDANCE_EVENT, "AttendanceEvent")        \
    DOT(ATTENDANCE_NEWBIE, "AttendanceNewbie") DOT(REFUND_ATTENDANCE, "RefundAttendance")                                           \
    /* Events */                                                                                                                    \
    DOT(EVENT_PASS_ANI, "eventPassAni") DOT(EVENT_PASS_REWARD_RED_DOT, "EventPassRewardRedDot")                                     \
    DOT(EVENT_PASS_MISSION_RED_DOT, "EventPassMissionRedDot") DOT(EVENT_COSTUME_PASS_ANI, "eventCostumePassAni")                    \
    DOT(EVENT_COSTUME_PASS_REWARD_RED_DOT, "EventCostumePassRewardRedDot")                                                          \
    DOT(EVENT_COSTUME_PASS_MISSION_RED_DOT, "EventCostumePassMissionRedDot")                                                        \
    DOT(FIRST_CASH_ATTENDANCE_EVENT_ANI, "firstCashAttendanceEventAni") DOT(TOTAL_CHARGE_EVENT_ANI, "totalChargeEventAni")          \
    DOT(SPECIAL_GOODS_ANI, "specialGoodsAni") DOT(EVENT_GAME_ANI, "eventGameAni") DOT(EVENT_GAME_HAVE_TICKET, "EventGameHaveTicket") \
    DOT(EVENT_GAME_CAN_RECEIVE_TICKET, "EventGameCanReceiveTicket") DOT(EVENT_CASH_BACK, "EventCashBack")                           \
    DOT(DAILY_TIME_ANI, "DailyTimeAni") DOT(EVENT_NEWBIE_MISSION_ANY, "EventNewbieMissionAny") DOT(EVENT_SEASON_ANY, "EventSeasonAny") \
    DOT(EVENT_SEASON_ATTENDNACE, "EventSeasonAttendnace") DOT(EVENT_SEASON_EXCHANGE, "EventSeasonExchange")                         \
    DOT(EVENT_COLLECTION_MISSION_RED_DOT, "EventCollection_MissionRedDot") DOT(EVENT_COLLECTION_WEEK_ANY, "EventCollectionWeekAny") \
    DOT(EVENT_COLLECTION_WEEK1_ANY, "EventCollectionWeek1Any") DOT(EVENT_COLLECTION_WEEK2_ANY, "EventCollectionWeek2Any")           \
    DOT(EVENT_COLLECTION_WEEK3_ANY, "EventCollectionWeek3Any") DOT(EVENT_COLLECTION_WEEK4_ANY, "EventCollectionWeek4Any")           \
    /* Guild, hideout, profile */                                                                                                   \
    DOT(GUILD_ANI, "GuildAni") DOT(GUILD_RANK_REWARD_RED_DOT, "GuildRankRewardRedDot")                                              \
    DOT(GUILD_MISSION_REWARD_RED_DOT, "GuildMissionRewardRedDot") DOT(GUILD_ATTENDANCE_REWARD, "GuildAttendanceReward")             \
    DOT(GUILD_RAID_REWARD, "GuildRaidReward") DOT(GUILD_APPLICANTS, "GuildApplicants")                                              \
    DOT(AJITO_ANI, "AjitoAni") DOT(AJITO_RECEIVE_REWARD_RED_DOT, "AjitoReceiveRewardRedDot")                                        \
    DOT(COMPLETE_AJITO_BUILD_0, "CompleteAjitoBuild_0") DOT(COMPLETE_AJITO_BUILD_1, "CompleteAjitoBuild_1")                         \
    DOT(COMPLETE_AJITO_BUILD_2, "CompleteAjitoBuild_2") DOT(COMPLETE_AJITO_BUILD_3, "CompleteAjitoBuild_3")                         \
    DOT(COMPLETE_AJITO_BUILD_4, "CompleteAjitoBuild_4") DOT(COMPLETE_AJITO_BUILD_5, "CompleteAjitoBuild_5")                         \
    DOT(COMPLETE_AJITO_BUILD_6, "CompleteAjitoBuild_6") DOT(AJITO_RESEARCH_COMPLETE_RED_DOT, "ajito_research_reddot")               \
    DOT(PROFILE_ANI, "profileAni") DOT(PROFILE_TITLE, "profileTitle") DOT(PROFILE_ICON, "profileIcon") DOT(PROFILE_FRAME, "profileFrame")

// The features in the order in which they work out their dots when the game starts.
enum class RedDotSource {
    Profile,
    LevelStats,
    Skills,
    PassiveSkills,
    Pets,
    Steles,
    TacticsBuilds,
    Artifacts,
    Equipment,
    Summons,
    Shop,
    HideoutBuildings,
    EventPass,
    EventPassMissions,
    Altar,
    PromotionMissions,
    Perks,
    Missions,
    Quests,
    Book,
    Boxes,
    Attendance,
    EventAttendance,
    NewbieAttendance,
    EventCashBack,
    FirstCashAttendance,
    Notices,
    EventGames,
    DailyTimeReward,
    RefundAttendance,
    EventSeason,
    Guardians,
    EventCostumePass,
    EventCostumePassMissions,
    Neidan,
    Offering,
    Conquest,
    ConquestMissions,
    Alchemy,
    Mail,
    GuildMissions,
    Count
};
using RedDotSources = FeatureCalls<RedDotSource, void()>;

namespace RedDotUtils {
#define RED_DOT_NAME(name, tag) inline constexpr std::string_view name = tag;
RED_DOTS(RED_DOT_NAME)
#undef RED_DOT_NAME

bool GetValue(Name tag);                // no for a dot that there isn't
void ChangeValue(Name tag, bool value); // markers follow inside the call; nothing for a dot that there isn't
Reactive<bool>* Find(Name tag);         // for markers; it stays for the whole run
void Register(Name tag);                // one more dot, off: for what a table lists, like the sets of the collection
std::vector<Name> NoticeList();         // all, by name

// Those of events that have one for each of their days.
inline constexpr std::string_view EVENT_PASS_MISSION_DAY = "EventPassMissionDayRedDot_", EVENT_COSTUME_PASS_MISSION_DAY = "EventCostumePassMissionDayRedDot_",
                                  EVENT_NEWBIE_MISSION_DAY = "EventNewbieMissionDayRedDot_", EVENT_COLLECTION_MISSION_DAY = "EventCollectionMissionDayRedDot_";
Name DayTag(std::string_view event, int day); // days count from 1

void InitRedDots();                // when the game starts: asks every feature
void Refresh(RedDotSource source); // one feature's dots, for another that knows it has to look again
}

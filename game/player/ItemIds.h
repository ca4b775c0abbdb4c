#pragma once
#include "engine/Name.h"

// Items that rules know by name. All others are only rows of tables.
namespace ItemUtils {
inline const Name
    // money and what the player's record counts
    ITEM_ID_GOLD = "item_gold",
    ITEM_ID_DIA = "item_dia", ITEM_ID_CASH = "item_cash", ITEM_ID_EXP = "item_exp", ITEM_ID_EXTEND_EXP = "item_extendExp", ITEM_ID_LEVEL = "item_level",
    ITEM_ID_MILEAGE = "item_mileage", ITEM_ID_FREE_MILEAGE = "item_free_mileage", ITEM_ID_CASH_MILEAGE = "item_cash_mileage",
    // materials
    ITEM_ID_ENHANCE_STONE = "item_enhanceStone", ITEM_ID_ARTIFACT_SHARD = "Item_artifactShard", ITEM_ID_OFFERING_ENHANCE = "item_offeringEnhance",
    ITEM_ID_ALTER_LEVEL_CHANGE_TICKET = "item_altarLevelChangeTicket", ITEM_ID_NICKNAME_TICKET = "item_nickname",
    ITEM_ID_RESEARCH_POINT = "item_research_point", ITEM_ID_CONQUEST_POINT = "item_dominancePoint", ITEM_ID_WORLD_BOSS_POINT = "item_worldbossPoint",
    // summon tickets
    ITEM_ID_TICKET_WEAPON = "item_ticket_weapon", ITEM_ID_TICKET_ARMOR = "item_ticket_armor", ITEM_ID_TICKET_RING = "item_ticket_ring",
    ITEM_ID_TICKET_WALLET = "item_ticket_wallet", ITEM_ID_TICKET_BELL = "item_ticket_bell", ITEM_ID_TICKET_ALTER = "item_ticket_alter",
    ITEM_ID_ARTIFACT_SUMMON_TICKET = "item_ticket_artifact", ITEM_ID_TICKET_ACTIVE_SKILL = "item_ticket_activeSkill",
    ITEM_ID_TICKET_PASSIVE_SKILL = "item_ticket_passiveSkill", ITEM_ID_TICKET_COMPANION = "item_ticket_companion", ITEM_ID_TICKET_STELE = "item_ticket_stele",
    ITEM_ID_TICKET_ACTIVE_SKILL_PICKUP = "item_ticket_activeSkillPickUp", ITEM_ID_TICKET_PASSIVE_SKILL_PICKUP = "item_ticket_passiveSkillPickUp",
    ITEM_ID_TICKET_COMPANION_PICKUP = "item_ticket_companionPickUp", ITEM_ID_TICKET_STELE_PICKUP = "item_ticket_stelePickUp",
    // the guild's
    ITEM_ID_GUILD_BUFF_ENHANCE = "itemId_guildBuffEnhance", ITEM_ID_GUILD_COIN = "itemId_guildCoin", ITEM_ID_GUILD_EXP = "itemId_guildExp",
    ITEM_ID_GUILD_FAME = "itemId_guildPoint", ITEM_ID_GUILD_BUFF_COIN = "itemId_guildBuffCoin", ITEM_ID_GUILD_RAID_DICE_BOX = "item_guildRadeDiceBox",
    // experience of the buffs that advertisements give
    ITEM_ID_EXP_ATK_AD = "item_exp_atk_ad", ITEM_ID_EXP_HP_AD = "item_exp_hp_ad", ITEM_ID_EXP_GOLD_AD = "item_exp_gold_ad",
    ITEM_ID_EXP_EXP_AD = "item_exp_exp_ad", ITEM_ID_EXP_HEAL_AD = "item_exp_heal_ad",
    // boxes and choices
    ITEM_ID_SKILL_TICKET_EPIC = "item_skillTicketEpic", ITEM_ID_PASSIVE_SKILL_TICKET_EPIC = "item_passiveSkillTicketEpic",
    ITEM_ID_SKILL_SELECT_TICKET = "item_skillSelectTicket", ITEM_ID_PASSIVE_SKILL_SELECT_TICKET = "item_passiveSkillSelectTicket",
    ITEM_ID_PET_SELECT_TICKET = "item_petSelectTicket",
    // dungeons
    ITEM_ID_ALL_ENTER_TICKET = "item_dungeon_AllEnterTicket", ITEM_ID_EVENT_ENTER_TICKET = "item_dungeon_EventEnterTicket",
    ITEM_ID_DUNGEON_TOWER2_ENTER_TICKET = "item_dungeon_Tower2EnterTicket", ITEM_ID_DUNGEON_ABYSS_SWEEP = "item_dungeon_AbyssSweep",
    ITEM_ID_DUNGEON_ELEMENT_SWEEP = "item_dungeon_ElementTowerSweep";
}

#pragma once
#include "engine/Fields.h"

// What makes a special offer appear.
NAMED_ENUM(SpecialShopCondition, None, ReachCharLevel, ReachPromotionLevel, OnFirstActiveSkillAcquired, OnFirstPassiveSkillAcquired, OnFirstPetAcquired,
    OnFirstEquipmentAcquired, ReachArtifactSummonLevel, ReachDungeon1Level, ReachDungeon2Level, ReachDungeon3Level, ReachDungeon4Level, ReachDungeon5Level,
    BuyProduct, GuideQusetOpen_Tutorial, OnPopupCloseChance_Costume, OnPopupCloseChance_ActiveSkill, OnPopupCloseChance_Equipment,
    OnPopupCloseChance_PassiveSkill, OnPopupCloseChance_Blood, OnPopupCloseChance_Pet, ReachDungeon6Level, OnPopupCloseChance_Neidan, GuideQusetOpen,
    ReachDungeonTowerLevel, OnPopupCloseChance_Alchemy, OnPopupCloseChance_Origin, GuideQusetOpen_JumpProduct, ReachDungeon7Level,
    OnPopupCloseChance_Spirit, ReachDungeon8Level, ReachDungeon9Level, OnPopupCloseChance_Stele, OnFirstSteleAcquired)

namespace SpecialShopUtils {
void CheckConditionInfo(SpecialShopCondition condition); // offers that now appear; what they open doesn't hold anybody up
void CheckConditionPopupCloseChance();                   // a menu that closes may bring an offer
void CheckAllCondition();                                // also drops those whose time is over
}

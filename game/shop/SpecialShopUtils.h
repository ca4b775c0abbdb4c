#pragma once
#include "engine/DateTime.h"
#include "engine/Fields.h"
#include "engine/Name.h"
#include <vector>

struct MetaProductInfo;
struct MetaSpecialShopInfo;

// What makes a special offer appear.
NAMED_ENUM(SpecialShopCondition, None, ReachCharLevel, ReachPromotionLevel, OnFirstActiveSkillAcquired, OnFirstPassiveSkillAcquired, OnFirstPetAcquired,
    OnFirstEquipmentAcquired, ReachArtifactSummonLevel, ReachDungeon1Level, ReachDungeon2Level, ReachDungeon3Level, ReachDungeon4Level, ReachDungeon5Level,
    BuyProduct, GuideQusetOpen_Tutorial, OnPopupCloseChance_Costume, OnPopupCloseChance_ActiveSkill, OnPopupCloseChance_Equipment,
    OnPopupCloseChance_PassiveSkill, OnPopupCloseChance_Blood, OnPopupCloseChance_Pet, ReachDungeon6Level, OnPopupCloseChance_Neidan, GuideQusetOpen,
    ReachDungeonTowerLevel, OnPopupCloseChance_Alchemy, OnPopupCloseChance_Origin, GuideQusetOpen_JumpProduct, ReachDungeon7Level, OnPopupCloseChance_Spirit,
    ReachDungeon8Level, ReachDungeon9Level, OnPopupCloseChance_Stele, OnFirstSteleAcquired)

// Offers for a time, which come once the player has reached something, and may come again. A new one opens by itself at the next quiet
// moment on the main screen, if it is the day's first; the others wait behind their button.
namespace SpecialShopUtils {
void CheckConditionInfo(SpecialShopCondition condition); // offers that now appear; what they open doesn't hold anybody up
void CheckConditionPopupCloseChance();                   // a menu that closes may bring an offer
void CheckConditionContentsInfo(Name contentsId);        // a dungeon was cleared or swept
void CheckConditionBuyProduct(Name productKey);
void CheckAllCondition(); // also brings back those that are due again

struct Offer {
    const MetaSpecialShopInfo* row = nullptr;
    const MetaProductInfo *product = nullptr, *cashProduct = nullptr; // for goods, and the same for real money where there is that
    DateTime endTime;
};
inline constexpr int SHOP_TYPE_OFFER = 0, SHOP_TYPE_START = 1; // three days, and the first twelve hours
std::vector<Offer> GetActivateSpecialShopInfos(int shopType);  // open now, and not bought
bool IsShowOpenInfo(const Offer& offer);
bool IsPlayerBusy();              // with a dungeon, a window, a talk, his sleep or his return: nothing opens by itself then
void CheckFirstAcquisitionShop(); // opens a new one, unless the player is busy
bool CanComeUnasked();            // whether something for sale may still open by itself today: once in all, and new offers go first
void NoteUnasked();               // it does
void NoteSeen(int shopType);      // the new ones of it: they no longer open by themselves
}

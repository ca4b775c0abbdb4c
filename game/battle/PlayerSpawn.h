#pragma once
#include "engine/Geometry.h"
#include "engine/Name.h"

class Figure;
class PlayerController;
struct MetaEquipmentInfo;

// The hero on the field, and what he looks like there and on every screen that shows him. Armours and weapons are skins of his
// figure: an armour's is the costume's `skinId`, a weapon's has "weapon/" before it.
namespace PlayerUtils {
inline constexpr const char* DefaultSwordSkinId = "skin_001";
inline constexpr const char* SkinSwordLink = "weapon/";
inline constexpr const char* defaultBody = "figures/hero";

PlayerController* SpawnPlayer();      // made once; each further call puts him back with full life
void PlayerPosReset(Vec3 place = {}); // zero stands for the middle of the field
void SetPlayerInvincible();           // for a moment

// Of a costume, or of what the preset wears. -1: none.
Name GetBodySkeletonData();
Name GetBodySkeletonData(int armorCostumeId);
Name GetSwordSkinId();
Name GetSwordSkinId(int weaponCostumeId);
Name GetSwordSkinId(int weaponCostumeId, const MetaEquipmentInfo* weapon); // of another player, who holds that weapon or none

void DressHero(Figure& figure); // as the preset says; what the figure plays goes on
// The same for a figure on a screen, which then stands there.
void SetupSkeletonForCostume(Figure* figure);
void SetupSkeletonForEquipment(Figure* figure); // his own weapon, also where a costume's hides it in the fight
void SetupSkeletonForCostume(Figure* figure, int armorCostumeId, Name weaponSkin);
void SetupSkeletonForPromotion(Figure* figure, int promotionId);
}

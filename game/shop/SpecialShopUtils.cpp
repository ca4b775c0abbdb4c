#include "shop/SpecialShopUtils.h"
#include "engine/DeveloperCommand.h"

void SpecialShopUtils::CheckConditionInfo(SpecialShopCondition) { NotBuilt("SpecialShopUtils::CheckConditionInfo"); }
void SpecialShopUtils::CheckAllCondition() { NotBuilt("SpecialShopUtils::CheckAllCondition"); }
void SpecialShopUtils::CheckConditionPopupCloseChance() { NotBuilt("SpecialShopUtils::CheckConditionPopupCloseChance"); }

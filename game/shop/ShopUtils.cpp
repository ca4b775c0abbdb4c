#include "shop/ShopUtils.h"
#include "engine/DeveloperCommand.h"

bool ShopUtils::IsAdRemove() { return NotBuilt("ShopUtils::IsAdRemove"), false; }

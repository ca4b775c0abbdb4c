#pragma once

namespace ShopUtils {
bool IsAdRemove(); // the player has bought himself free of adverts
}

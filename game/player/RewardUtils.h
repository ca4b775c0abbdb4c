#pragma once
#include "displays/GainItemPopup.h"

// What a claim gives. Whoever claims marks his record first; in the same step the goods are in the bag, and one save carries both. The
// popup only shows them, and nobody waits for it.
namespace RewardUtils {
ItemAmounts Add(const ItemAmounts& goods, std::string saveReason); // without the popup; answers what came, with the hero's bonus
void Give(const ItemAmounts& goods, std::string saveReason, GainItemPopup::Options options = {});
}

#include "displays/GoodsChest.h"
#include "framework/SpriteChanger.h"
#include "player/ItemUtils.h"

COMPONENT(GoodsChest)

void GoodsChest::Show(const ItemAmounts& shown)
{
    static constexpr std::size_t fromMiddle[] = { 2, 0, 1, 3, 4 };
    for (std::size_t i = 0; i < std::size(fromMiddle); i++) {
        SpriteChanger& good = *goods[fromMiddle[i]];
        good.Object().SetActive(!shown.empty());
        if (!shown.empty())
            good.ChangeSprite(ItemUtils::FindImageInfo(shown[i % shown.size()].itemId));
    }
}

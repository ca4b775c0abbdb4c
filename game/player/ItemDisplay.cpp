#include "player/ItemDisplay.h"
#include "framework/NumberUtils.h"
#include "player/ItemUtils.h"
COMPONENT(ItemDisplay)
void ItemDisplay::SetInfo(Name id, double) { itemId = id; if (itemSpriteChanger) itemSpriteChanger->ChangeSprite(ItemUtils::FindImageInfo(id)); }
void ItemDisplay::OnFrame()
{
    if (const double amount = ItemUtils::GetItemAmount(itemId); itemId && amount != shown)
        itemAmountText->SetText(NumberUtils::ComputeNumberString(shown = amount, 1));
}

#include "player/ItemDisplay.h"
#include "framework/NumberUtils.h"
#include "player/ItemUtils.h"
COMPONENT(ItemDisplay)
void ItemDisplay::SetInfo(Name id, double) { itemId = id; if (itemSprite) itemSprite->SetPicture(ItemUtils::FindDropItemInfo(id).second); }
void ItemDisplay::OnFrame()
{
    if (const double amount = ItemUtils::GetItemAmount(itemId); itemId && amount != shown)
        amountText->SetText(NumberUtils::ComputeNumberString(shown = amount, 2));
}

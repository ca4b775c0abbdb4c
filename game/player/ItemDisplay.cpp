#include "player/ItemDisplay.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "framework/EventUtils.h"
#include "framework/NumberUtils.h"
#include "framework/SpriteChanger.h"
#include "player/ItemUtils.h"

COMPONENT(ItemDisplay)

void ItemDisplay::OnEnabled()
{
    EventUtils::AddEventListener(EventName::RefreshItemAmount, { this, &ItemDisplay::Refresh });
    SetInfo(itemId, nextAmount);
}
void ItemDisplay::OnDisabled() { EventUtils::RemoveEventListener(EventName::RefreshItemAmount, { this, &ItemDisplay::Refresh }); }

void ItemDisplay::SetInfo(Name id, double next)
{
    if (!id)
        return;
    itemId = id;
    nextAmount = next;
    if (itemSpriteChanger)
        itemSpriteChanger->ChangeSprite(ItemUtils::FindImageInfo(id));
    Refresh(id);
}

void ItemDisplay::Refresh(Name id)
{
    if (id != itemId || !itemAmountText)
        return;
    std::string text = NumberUtils::ComputeNumberString(ItemUtils::GetItemAmount(id), displayGroupCount);
    itemAmountText->SetText(nextAmount > 0 ? text + "/" + PlainNumber(nextAmount) : text);
}

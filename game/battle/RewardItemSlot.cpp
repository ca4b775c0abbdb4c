#include "battle/RewardItemSlot.h"
#include "engine/Format.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "framework/NumberUtils.h"
#include "player/ItemUtils.h"

COMPONENT(RewardItemSlot)

void RewardItemSlot::SetInfo(Name itemId, double itemAmount, float ratio)
{
    if (icon) {
        const MetaImageInfo* row = ItemUtils::FindImageInfo(itemId);
        icon->Object().SetActive(row); // what nobody knows has no picture
        if (row)
            icon->SetPicture(row->imgPath);
    }
    if (amount)
        amount->SetText(NumberUtils::ComputeNumberString(itemAmount, 1));
    if (!ratioText)
        return;
    ratioText->Object().SetActive(ratio != 0 && ratio != 1);
    ratioText->SetText(FormatNumber(ratio * 100, "0.#####") + "%");
}

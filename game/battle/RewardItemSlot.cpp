#include "battle/RewardItemSlot.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "framework/SlotGenerator.h"
#include "framework/SpriteChanger.h"
#include "framework/UIButton.h"

COMPONENT(RewardItemSlot)

void RewardItemSlot::SetInfo(Name id, double amount, float ratio)
{
    SetInfo(id, amount);
    if (!ratioText)
        return;
    ratioText->Object().SetActive(ratio != 0 && ratio != 1);
    ratioText->SetText(FormatNumber(ratio * 100, "0.#####") + "%");
}

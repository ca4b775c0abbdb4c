#include "conquest/ConquestBuffPopup.h"
#include "conquest/ConquestRanks.h"
#include "engine/Label.h"
#include "framework/LocalUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/SpriteChanger.h"
#include "framework/SwitchComponent.h"
#include "player/ItemUtils.h"

POPUP(ConquestBuffPopup)
COMPONENT(ConquestBuffSlot)

void ConquestBuffPopup::SetInfo()
{
    buffSlotGenerator->Show<ConquestBuffSlot>(
        ConquestUtils::GetMyNodes(), [](ConquestBuffSlot& slot, const MetaContentsConquestInfo* node) { slot.SetInfo(node); });
}

void ConquestBuffSlot::SetInfo(const MetaContentsConquestInfo* node)
{
    buffSwitch->SetCase(node ? "OCCUPIED" : "EMPTY");
    if (!node)
        return;
    if (const MetaItemRarityInfo* rarity = ItemRarityUtils::FindMetaItemRarity(RarityGroup::Basic, static_cast<RarityType>(node->rarityType)))
        raritySprite->ChangeSprite(rarity->rarityiconLargeImgPath);
    nodeNameText->SetText(Text(node->localId));
    buffDescText->SetText(ConquestUtils::GetBuffText(node->nodeId));
}

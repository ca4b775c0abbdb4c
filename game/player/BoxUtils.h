#pragma once
#include "data/ItemTables.h"
#include "player/ItemIds.h"

// Boxes, and everything else that is an item and holds others.
namespace BoxUtils {
inline const Name BOX_ID_SKILL = ItemUtils::ITEM_ID_SKILL_TICKET_EPIC, BOX_ID_PASSIVE = ItemUtils::ITEM_ID_PASSIVE_SKILL_TICKET_EPIC,
                  BOX_ID_PET = "item_petTicketEpic", BOX_ID_STELE = "item_steleTicketEpic";

const MetaBoxInfo* FindBoxInfo(Name dataId); // of the box as an item
// What comes out of so many, each id once. It is only drawn: the caller takes the boxes away and adds the things.
ItemAmounts OpenBox(const MetaBoxInfo* box, double amount);
ItemAmount GetRandomItem(const MetaBoxInfo& box); // one draw
// A stage box is worth what the enemies of the highest stage leave.
ItemAmounts GetStageBoxResult(const MetaBoxInfo& box, double amount);
ItemAmounts Unpack(const ItemAmounts& goods); // with what is in those boxes instead of them
bool IsToOpen(const MetaBoxInfo& box);        // all that he has are worth a visit to the bag, or he is there already
void CheckOffers(Name boxId);                 // that the first skill, passive, pet or stele brings, once such a box was opened
void RefreshRedDot();                         // there is one to open
}

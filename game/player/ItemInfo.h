#pragma once
#include "player/ServerManager.h"

// How much the player holds of a plain item: a ticket, a box, a material. It stays when it is used up.
class ItemInfo : public ServerInfo {
public:
    int itemId = 0; // the number of the item's row, not its name
    Saved<double> itemAmount;
    FIELDS(ServerInfo, itemId, itemAmount)
};

class ItemManager : public ServerManager<ItemManager, ItemInfo, &ItemInfo::itemId> {};

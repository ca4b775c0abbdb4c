#pragma once
#include "data/MetaTable.h"

// What most rows have in common: ids, a name, a picture.
struct MetaImageInfo {
    int id = 0;
    Name descId_title;
    Name dataId; // the id that other tables and the player's records use
    Name imgPath;
    Name localId; // text ids: of the name and of the description
    Name descId;
    int rarityType = 0; // a number of RarityType
    FIELDS_ROOT(id, descId_title, dataId, imgPath, localId, descId, rarityType)
};

// An item and how much of it.
struct ItemAmount {
    Name itemId;
    double amount = 0;
    double levelAddAmount = 0; // more for each level, where a table has it
};
using ItemAmounts = std::vector<ItemAmount>;
// Pairs by position; what one list has more is dropped.
ItemAmounts JoinAmounts(const std::vector<Name>& ids, const std::vector<double>& amounts, const std::vector<double>& levelAddAmounts = {});
// Into the entry of the same item, or as a new one at the end.
void AddAmount(ItemAmounts& items, const ItemAmount& more);

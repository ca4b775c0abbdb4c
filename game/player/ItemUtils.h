#pragma once
#include "data/ItemTables.h"
#include "engine/Slots.h"
#include <span>
#include <string>
#include <utility>
#include <vector>

// Who owns which ids. The order in which they are asked; a feature that owns some fills its place:
//     static const ItemOwners::Fill pets{ ItemOwner::Pet, +[] { return ItemOwnerInfo{ &FindRow, &GetAmount, &AddAmount }; } };
struct ItemOwnerInfo {
    const MetaImageInfo* (*findRow)(Name dataId) = nullptr; // null: not one of its ids
    double (*getAmount)(Name dataId) = nullptr;
    void (*addAmount)(Name dataId, double amount) = nullptr;
};
enum class ItemOwner { ActiveSkill, PassiveSkill, Stele, Pet, Costume, Altar, Equipment, Profile, Item, Count };
using ItemOwners = SlotList<ItemOwner, ItemOwnerInfo()>;

// Told once an amount has changed: red dots and counters of features.
enum class ItemWatcher { Missions, Summons, Offering, Boxes, Artifacts, Collections, Count };
using ItemWatchers = SlotList<ItemWatcher, void(Name dataId, double amount)>;

// Everything that a player can own, by its id.
namespace ItemUtils {
inline const Name ITEM_ID_CASH = "item_cash", ITEM_ID_GOLD = "item_gold", ITEM_ID_DIA = "item_dia", ITEM_ID_EXP = "item_exp",
                  ITEM_ID_LEVEL = "item_level", ITEM_ID_EXTEND_EXP = "item_extendExp", ITEM_ID_ENHANCE_STONE = "item_enhanceStone";

double GetItemAmount(Name dataId);
inline bool HasItem(Name dataId, double amount = 1) { return amount <= GetItemAmount(dataId); }
// A negative amount is spent. Nothing is compared with what is there: callers ask HasItem first. Both answer what was really
// added: gains of gold and experience grow by the hero's bonus rates.
double AddItemWithoutEvent(Name dataId, double amount);
double AddItemWithEvent(Name dataId, double amount);
void AddItems(std::span<const std::pair<Name, double>> items);
void AddItems(const std::vector<Name>& dataIds, const std::vector<double>& amounts);

const MetaItemInfo* FindItemInfo(Name dataId);
const MetaItemInfo* FindItemInfo(int id);
inline bool ContainsKey(Name dataId) { return FindItemInfo(dataId); }
const MetaImageInfo* FindImageInfo(Name dataId); // the name and picture of any id
std::string GetItemName(Name dataId); // in the player's language
RarityType GetItemRarityType(Name dataId);
std::pair<RarityType, Name> FindDropItemInfo(Name dataId); // how it lies on the field
bool IsShowItem(const MetaItemInfo* row);                  // in the bag
bool AnyItemCanUse();
}

namespace ItemRarityUtils {
const MetaItemRarityInfo* FindMetaItemRarity(RarityGroup group, RarityType rarity);
const MetaItemGradeInfo* FindMetaGradeInfo(int grade);
}

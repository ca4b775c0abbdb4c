#pragma once
#include "data/ItemTables.h"
#include "engine/FeatureCalls.h"
#include "framework/UIUtils.h"
#include "player/ItemIds.h"
#include <functional>
#include <string>
#include <utility>
#include <vector>

struct MetaTacticsInfo;

// Who keeps what the player owns. A feature fills its place, and from then on its things can be rewards, prices and contents of
// boxes like any other:
//     static const ItemOwners::Fill pets{ ItemOwner::Pet, +[] { return ItemOwnerInfo{ &PetUtils::GetAmount, &PetUtils::AddAmount }; } };
struct ItemOwnerInfo {
    double (*getAmount)(Name dataId) = nullptr;
    void (*addAmount)(Name dataId, double amount) = nullptr;         // negative: it is spent
    void (*showInfo)(Name dataId, std::string_view depth) = nullptr; // opens its own screen; without one a tap on it shows a tooltip
};
enum class ItemOwner { ActiveSkill, PassiveSkill, Stele, Pet, Costume, Altar, Equipment, Profile, Item, Count };
using ItemOwners = FeatureCalls<ItemOwner, ItemOwnerInfo()>;

// Told after each change of an amount: red dots.
enum class ItemWatcher { Summons, Altar, Offering, Alchemy, Boxes, Artifacts, Guardians, Neidan, AdBuffs, Count };
using ItemWatchers = FeatureCalls<ItemWatcher, void(Name dataId, double amount)>;

// Everything that a player can own, by its id.
namespace ItemUtils {
double GetItemAmount(Name dataId);
class Supposed { // these count as his, too, as long as it lives: what could he do then?
public:
    explicit Supposed(ItemAmounts goods);
    ~Supposed();
    Supposed(const Supposed&) = delete;

private:
    ItemAmounts before; // what another one supposes around it
};
std::vector<Name> FindAskedBy(const std::function<void()>& question); // whose amounts it looks up: its answer depends on them
bool IsKept(Name dataId);                                             // somebody counts it; whatever else is given would be lost
inline bool HasItem(Name dataId, double amount = 1) { return amount <= GetItemAmount(dataId); }
// A negative amount is spent. Nothing is compared with what is there: callers ask HasItem first. Both answer what was really
// added: gains of gold and experience grow by the hero's bonus rates.
double AddItemWithoutEvent(Name dataId, double amount);
double AddItemWithEvent(Name dataId, double amount);
double WithGainRate(Name dataId, double amount); // what they would add
ItemAmounts AddItems(const ItemAmounts& items);  // what was really added of each
void AddItems(const std::vector<Name>& dataIds, const std::vector<double>& amounts);

const MetaImageInfo* FindImageInfo(Name dataId); // the name and picture of any id
const MetaItemInfo* FindItemInfo(Name dataId);   // plain items only
const MetaItemInfo* FindItemInfo(int id);
const MetaTacticsInfo* FindTacticsInfo(Name dataId); // skills of both kinds, pets and steles only
inline bool ContainsKey(Name dataId) { return FindItemInfo(dataId); }
// Tell the player what a thing is that he has tapped. The first opens the thing's own screen where it has one.
void ShowInfo(Name dataId, const GameObject& tapped, std::string_view depth = UIUtils::DEPTH_50);
void ShowToolTip(Name dataId, const GameObject& tapped, std::string_view depth = UIUtils::DEPTH_50);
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

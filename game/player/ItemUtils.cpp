#include "player/ItemUtils.h"
#include "battle/PlayerStatUtils.h"
#include "data/MetaTableMake.h"
#include "engine/DeveloperCommand.h"
#include "engine/Format.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "player/ItemInfo.h"
#include "player/PlayerInfo.h"
#include "player/PlayerUtils.h"
#include <stdexcept>

// --- money and experience: what the player's own record holds ---------------------------------------------------------

namespace {
struct Currency {
    Name id;
    double (*get)();
    void (*add)(double amount);
    const StatCalculator* bonus; // raises what is gained
};

const Currency* FindCurrency(Name dataId)
{
    static const Currency currencies[] = {
        { ItemUtils::ITEM_ID_GOLD, &PlayerUtils::GetGoldAmount, &PlayerUtils::AddGold, &PlayerStatUtils::GainBonusRateGold },
        { ItemUtils::ITEM_ID_DIA, &PlayerUtils::GetDiaAmount, &PlayerUtils::AddDia, nullptr },
        { ItemUtils::ITEM_ID_EXP, &PlayerUtils::ComputeCurrentExp, &PlayerUtils::AddExp, &PlayerStatUtils::GainBonusRateExp },
        { ItemUtils::ITEM_ID_EXTEND_EXP, &PlayerUtils::GetExtendExp, &PlayerUtils::AddExp, &PlayerStatUtils::GainBonusRateExp },
        { ItemUtils::ITEM_ID_LEVEL, &PlayerUtils::ComputeRemainLevelPoint, +[](double) {}, nullptr },
    };
    for (const Currency& currency : currencies)
        if (currency.id == dataId)
            return &currency;
    return nullptr;
}

// The feature that owns an id, with the id's row.
std::pair<ItemOwnerInfo, const MetaImageInfo*> FindOwner(Name dataId)
{
    std::pair<ItemOwnerInfo, const MetaImageInfo*> found;
    ItemOwners::ForEach([&](ItemOwner, auto owner) {
        if (found.second)
            return;
        const ItemOwnerInfo info = owner();
        if (const MetaImageInfo* row = info.findRow(dataId))
            found = { info, row };
    });
    return found;
}

// Plain items are the last to be asked.
const ItemOwners::Fill items{ ItemOwner::Item, +[] {
    return ItemOwnerInfo{
        +[](Name dataId) -> const MetaImageInfo* { return ItemUtils::FindItemInfo(dataId); },
        +[](Name dataId) {
            const ItemInfo* held = ItemManager::Instance()->Find(ItemUtils::FindItemInfo(dataId)->id);
            return held ? held->itemAmount.Get() : 0;
        },
        +[](Name dataId, double amount) {
            const int id = ItemUtils::FindItemInfo(dataId)->id;
            ItemManager::Instance()->FindOrAdd(id, [id](ItemInfo& fresh) { fresh.itemId = id; }).itemAmount += amount;
        },
    };
} };
}

double ItemUtils::GetItemAmount(Name dataId)
{
    if (const Currency* currency = FindCurrency(dataId))
        return currency->get();
    const ItemOwnerInfo owner = FindOwner(dataId).first;
    return owner.getAmount ? owner.getAmount(dataId) : 0;
}

double ItemUtils::AddItemWithoutEvent(Name dataId, double amount)
{
    if (const Currency* currency = FindCurrency(dataId)) {
        if (amount > 0 && currency->bonus)
            amount *= currency->bonus->ComputeValue();
        currency->add(amount);
    } else if (const ItemOwnerInfo owner = FindOwner(dataId).first; owner.addAmount)
        owner.addAmount(dataId, amount);
    ItemWatchers::ForEach([&](ItemWatcher, auto tell) { tell(dataId, amount); });
    return amount;
}

double ItemUtils::AddItemWithEvent(Name dataId, double amount)
{
    amount = AddItemWithoutEvent(dataId, amount);
    EventUtils::TriggerEventListener(EventName::ItemGain, dataId, amount);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshItemAmount, dataId);
    return amount;
}

void ItemUtils::AddItems(std::span<const std::pair<Name, double>> items)
{
    for (const auto& [dataId, amount] : items)
        AddItemWithEvent(dataId, amount);
}

void ItemUtils::AddItems(const std::vector<Name>& dataIds, const std::vector<double>& amounts)
{
    for (std::size_t i = 0; i < std::min(dataIds.size(), amounts.size()); i++)
        AddItemWithEvent(dataIds[i], amounts[i]);
}

// --- rows ------------------------------------------------------------------------------------------------------------

namespace MetaInfoManager {
static const MetaMap itemRowsByDataId{ META_ITEM_INFO, &MetaItemInfo::dataId, Repeats::KeepFirst };
static const MetaMap itemRowsById{ META_ITEM_INFO, &MetaItemInfo::id, Repeats::KeepFirst };
}
const MetaItemInfo* ItemUtils::FindItemInfo(Name dataId) { return MetaInfoManager::itemRowsByDataId.Find(dataId); }
const MetaItemInfo* ItemUtils::FindItemInfo(int id) { return MetaInfoManager::itemRowsById.Find(id); }
const MetaImageInfo* ItemUtils::FindImageInfo(Name dataId) { return FindOwner(dataId).second; }

std::string ItemUtils::GetItemName(Name dataId)
{
    const MetaImageInfo* row = FindImageInfo(dataId);
    return LocalUtils::GetLocalText(row ? row->localId.Text() : dataId.Text());
}

RarityType ItemUtils::GetItemRarityType(Name dataId)
{
    const MetaImageInfo* row = dataId.IsEmpty() ? nullptr : FindImageInfo(dataId);
    return row ? static_cast<RarityType>(row->rarityType) : RarityType::Common;
}

std::pair<RarityType, Name> ItemUtils::FindDropItemInfo(Name dataId)
{
    const MetaItemInfo* row = FindItemInfo(dataId);
    return row ? std::pair{ static_cast<RarityType>(row->rarityType), row->dropItemPath } : std::pair<RarityType, Name>{};
}

bool ItemUtils::IsShowItem(const MetaItemInfo* row) { return row && row->isShow && GetItemAmount(row->dataId) > 0; }

bool ItemUtils::AnyItemCanUse()
{
    return std::ranges::any_of(ItemManager::Instance()->CurrServerInfos(), [](const auto& held) {
        const MetaItemInfo* row = FindItemInfo(held.first);
        return row && row->canUse && held.second->itemAmount > 0;
    });
}

const MetaItemRarityInfo* ItemRarityUtils::FindMetaItemRarity(RarityGroup group, RarityType rarity)
{
    for (const MetaItemRarityInfo* row : MetaInfoManager::metaItemRarityInfos)
        if (row->rarityGroup == group && static_cast<RarityType>(row->rarityType) == rarity)
            return row;
    return nullptr;
}

const MetaItemGradeInfo* ItemRarityUtils::FindMetaGradeInfo(int grade)
{
    const auto& rows = MetaInfoManager::metaItemGradeInfos;
    return grade >= 0 && grade < static_cast<int>(rows.Count()) ? rows[grade] : nullptr;
}

static const DeveloperCommand give{ "give", "ITEM [AMOUNT]: puts it into the bag, a negative amount takes it out; says how much is there then", [](const Arguments& arguments) {
    const Name item = arguments.Text(0);
    if (!FindCurrency(item) && !ItemUtils::FindImageInfo(item))
        throw std::runtime_error("There is no item " + item.Text());
    ItemUtils::AddItemWithEvent(item, arguments.Number(1, 0));
    return PlainNumber(ItemUtils::GetItemAmount(item));
} };

#include "player/ItemUtils.h"
#include "battle/PlayerStatUtils.h"
#include "battle/StatKeyUtils.h"
#include "data/EquipmentTables.h"
#include "data/GrowthTables.h"
#include "data/GuardianTables.h"
#include "data/MetaTableMake.h"
#include "data/MissionTables.h"
#include "data/SkillTables.h"
#include "engine/DeveloperCommand.h"
#include "engine/FirstOf.h"
#include "engine/Format.h"
#include "engine/RectTransform.h"
#include "equipment/CostumeUtils.h"
#include "equipment/EquipUtils.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/ResourceToolTipPopup.h"
#include "growth/CollectionUtils.h"
#include "guild/GuildUtils.h"
#include "player/ContentsTimerUtils.h"
#include "player/Deeds.h"
#include "player/ItemInfo.h"
#include "player/PlayerUtils.h"
#include <span>
#include <stdexcept>

// --- what is counted elsewhere ----------------------------------------------------------------------------------------

namespace {
struct Currency {
    Name id;
    double (*get)();
    void (*add)(double amount);
    const StatCalculator* bonus; // raises what is gained
};

const Currency* FindCurrency(Name dataId)
{
    constexpr auto followsByItself = +[](double) {};
    static const Currency currencies[] = {
        { ItemUtils::ITEM_ID_GOLD, &PlayerUtils::GetGoldAmount, &PlayerUtils::AddGold, &PlayerStatUtils::GainBonusRateGold },
        { ItemUtils::ITEM_ID_DIA, &PlayerUtils::GetDiaAmount, &PlayerUtils::AddDia, nullptr },
        { ItemUtils::ITEM_ID_EXP, &PlayerUtils::ComputeCurrentExp, &PlayerUtils::AddExp, &PlayerStatUtils::GainBonusRateExp },
        { ItemUtils::ITEM_ID_EXTEND_EXP, &PlayerUtils::GetExtendExp, &PlayerUtils::AddExp, &PlayerStatUtils::GainBonusRateExp },
        { ItemUtils::ITEM_ID_LEVEL, &PlayerUtils::ComputeRemainLevelPoint, followsByItself, nullptr },
        { ItemUtils::ITEM_ID_GUILD_BUFF_ENHANCE, &GuildUtils::ComputeGuildBuffEnhanceAmount, followsByItself, nullptr },
    };
    for (const Currency& currency : currencies)
        if (currency.id == dataId)
            return &currency;
    return nullptr;
}
}

// --- rows, and who keeps the amounts ----------------------------------------------------------------------------------

namespace MetaInfoManager {
static const MetaMap itemRows{ META_ITEM_INFO, &MetaItemInfo::dataId, Repeats::KeepFirst };
static const MetaMap itemRowsById{ META_ITEM_INFO, &MetaItemInfo::id, Repeats::KeepFirst };
static const MetaMap costumeRows{ META_COSTUME_INFO, &MetaCostumeInfo::dataId, Repeats::KeepFirst };
static const MetaMap altarRows{ META_ALTAR_INFO, &MetaAltarInfo::dataId, Repeats::KeepFirst };
static const MetaMap profileRows{ META_PROFILE_INFO, &MetaProfileInfo::dataId, Repeats::KeepFirst };
}

namespace {
template<const auto& rows>
const MetaImageInfo* RowIn(Name dataId)
{
    return rows.Find(dataId);
}

struct Kind {
    ItemOwner owner;
    const MetaImageInfo* (*find)(Name dataId);
};
constexpr Kind kinds[] = {
    { ItemOwner::ActiveSkill, &RowIn<MetaInfoManager::metaSkillInfos2> },
    { ItemOwner::PassiveSkill, &RowIn<MetaInfoManager::metaPassiveSkillInfos2> },
    { ItemOwner::Stele, &RowIn<MetaInfoManager::metaSteleInfos2> },
    { ItemOwner::Pet, &RowIn<MetaInfoManager::metaPetInfos2> },
    { ItemOwner::Costume, &RowIn<MetaInfoManager::costumeRows> },
    { ItemOwner::Altar, &RowIn<MetaInfoManager::altarRows> },
    { ItemOwner::Equipment, &RowIn<MetaInfoManager::metaEquipmentInfoDic> },
    { ItemOwner::Profile, &RowIn<MetaInfoManager::profileRows> },
    { ItemOwner::Item, &RowIn<MetaInfoManager::itemRows> },
};

ItemOwnerInfo FindOwner(Name dataId)
{
    for (const Kind& kind : kinds)
        if (kind.find(dataId)) {
            const auto owner = ItemOwners::At(kind.owner);
            return owner ? owner() : ItemOwnerInfo{};
        }
    return {};
}

const ItemOwners::Fill items{ ItemOwner::Item,
    +[] {
        return ItemOwnerInfo{
            +[](Name dataId) {
                const ItemInfo* held = ItemManager::Instance()->Find(ItemUtils::FindItemInfo(dataId)->id);
                return held ? held->itemAmount.Get() : 0;
            },
            +[](Name dataId, double amount) {
                const int id = ItemUtils::FindItemInfo(dataId)->id;
                ItemManager::Instance()->FindOrAdd(id).itemAmount += amount;
            },
        };
    } };
}

const MetaItemInfo* ItemUtils::FindItemInfo(Name dataId) { return MetaInfoManager::itemRows.Find(dataId); }
const MetaItemInfo* ItemUtils::FindItemInfo(int id) { return MetaInfoManager::itemRowsById.Find(id); }

const MetaImageInfo* ItemUtils::FindImageInfo(Name dataId)
{
    for (const Kind& kind : kinds)
        if (const MetaImageInfo* row = kind.find(dataId))
            return row;
    return MetaInfoManager::metaGuardianInfos2.Find(dataId); // contracted, not counted
}

namespace {
struct Supposition {
    ItemAmounts goods;
};
struct Questions {
    std::vector<Name>* asked = nullptr; // none: nobody wants to know
};
double CountHeld(Name dataId)
{
    if (const Currency* currency = FindCurrency(dataId))
        return currency->get();
    const ItemOwnerInfo owner = FindOwner(dataId);
    return owner.getAmount ? owner.getAmount(dataId) : 0;
}
}
ItemUtils::Supposed::Supposed(ItemAmounts goods) : before(State<Supposition>().goods)
{
    goods.insert(goods.end(), before.begin(), before.end());
    State<Supposition>().goods = std::move(goods);
}
ItemUtils::Supposed::~Supposed() { State<Supposition>().goods = std::move(before); }

std::vector<Name> ItemUtils::FindAskedBy(const std::function<void()>& question)
{
    std::vector<Name> asked, *outer = std::exchange(State<Questions>().asked, &asked);
    question();
    State<Questions>().asked = outer;
    if (outer)
        outer->insert(outer->end(), asked.begin(), asked.end());
    return asked;
}

double ItemUtils::GetItemAmount(Name dataId)
{
    if (std::vector<Name>* asked = State<Questions>().asked; asked && std::ranges::find(*asked, dataId) == asked->end())
        asked->push_back(dataId);
    double amount = CountHeld(dataId);
    for (const ItemAmount& more : State<Supposition>().goods)
        amount += more.itemId == dataId ? more.amount : 0;
    return amount;
}

bool ItemUtils::IsKept(Name dataId) { return FindCurrency(dataId) || FindOwner(dataId).addAmount; }

double ItemUtils::WithGainRate(Name dataId, double amount)
{
    const Currency* currency = FindCurrency(dataId);
    return amount > 0 && currency && currency->bonus ? amount * currency->bonus->ComputeValue() : amount;
}

double ItemUtils::AddItemWithoutEvent(Name dataId, double amount)
{
    if (!dataId)
        return amount;
    amount = WithGainRate(dataId, amount);
    if (const Currency* currency = FindCurrency(dataId))
        currency->add(amount);
    else if (const ItemOwnerInfo owner = FindOwner(dataId); owner.addAmount)
        owner.addAmount(dataId, amount);
    else
        Log::InfoOnce("[ItemUtils] Nobody keeps " + dataId.Text() + " yet");
    if (dataId == ItemUtils::ITEM_ID_DIA && amount < 0)
        Deeds::Report(Deed::DiamondsSpent, {}, -amount);
    ItemWatchers::ForEach([&](ItemWatcher, auto tell) { tell(dataId, amount); });
    return amount;
}

double ItemUtils::AddItemWithEvent(Name dataId, double amount)
{
    amount = AddItemWithoutEvent(dataId, amount);
    EventUtils::TriggerEventListener(EventName::ItemGain, dataId, amount);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshItemAmount, dataId);
    if (const MetaItemInfo* row = FindItemInfo(dataId); row && row->collection_id && amount > 0)
        CollectionUtils::AcquirePieces(row->collection_id, static_cast<int>(std::min(amount, 1e9)));
    return amount;
}

ItemAmounts ItemUtils::AddItems(const ItemAmounts& items)
{
    ItemAmounts added;
    for (const ItemAmount& item : items)
        added.push_back({ item.itemId, AddItemWithEvent(item.itemId, item.amount) });
    return added;
}

void ItemUtils::AddItems(const std::vector<Name>& dataIds, const std::vector<double>& amounts) { AddItems(JoinAmounts(dataIds, amounts)); }

// --- how things look --------------------------------------------------------------------------------------------------

const MetaTacticsInfo* ItemUtils::FindTacticsInfo(Name dataId)
{
    for (const Kind& kind : std::span(kinds).first(4))
        if (const MetaImageInfo* row = kind.find(dataId))
            return static_cast<const MetaTacticsInfo*>(row);
    return nullptr;
}

void ItemUtils::ShowToolTip(Name dataId, const GameObject& tapped, std::string_view depth)
{
    const MetaImageInfo* row = FindImageInfo(dataId);
    if (!row || !tapped.Rect())
        return;
    const MetaEquipmentInfo* equipment = EquipUtils::FindEquipmentInfo(dataId);
    const std::string rarity = equipment ? EquipUtils::GetRarityName(*equipment) + "\n" : "";
    const MetaCostumeInfo* costume = CostumeUtils::FindMetaCostumeInfo(dataId);
    const std::string desc =
        costume ? Text("ui_whileOwned") + ": " + StatKeyUtils::GetDescWithParam(costume->ownStatId, costume->ownStatValue)
                : ContentsTimerUtils::TellSupply(Text(row->descId), dataId);
    ResourceToolTipPopup::CreatePopupBeside(row->localId.Text(), rarity + desc, tapped, depth).Forget();
}

void ItemUtils::ShowInfo(Name dataId, const GameObject& tapped, std::string_view depth)
{
    if (const ItemOwnerInfo owner = FindOwner(dataId); owner.showInfo)
        owner.showInfo(dataId, depth);
    else
        ShowToolTip(dataId, tapped, depth);
}

std::string ItemUtils::GetItemName(Name dataId)
{
    const MetaImageInfo* row = FindImageInfo(dataId);
    return Text(row ? row->localId.Text() : dataId);
}

RarityType ItemUtils::GetItemRarityType(Name dataId)
{
    const MetaImageInfo* row = dataId.IsEmpty() ? nullptr : FindImageInfo(dataId);
    return row ? static_cast<RarityType>(row->rarityType) : RarityType::Common;
}

std::pair<RarityType, Name> ItemUtils::FindDropItemInfo(Name dataId)
{
    const auto of = [](const auto* row) { return std::pair{ static_cast<RarityType>(row->rarityType), row->dropItemPath }; };
    if (const MetaEquipmentInfo* row = MetaInfoManager::metaEquipmentInfoDic.Find(dataId))
        return of(row);
    const MetaItemInfo* row = FindItemInfo(dataId);
    return row ? of(row) : std::pair<RarityType, Name>{};
}

bool ItemUtils::IsShowItem(const MetaItemInfo* row) { return row && row->isShow && HasItem(row->dataId); }

bool ItemUtils::AnyItemCanUse()
{
    return std::ranges::any_of(ItemManager::Instance()->CurrServerInfos(), [](const auto& held) {
        const MetaItemInfo* row = FindItemInfo(held.second->itemId);
        return row && row->canUse && held.second->itemAmount > 0;
    });
}

const MetaItemRarityInfo* ItemRarityUtils::FindMetaItemRarity(RarityGroup group, RarityType rarity)
{
    return FirstOf(MetaInfoManager::metaItemRarityInfos,
        [=](const MetaItemRarityInfo* row) { return row->rarityGroup == group && static_cast<RarityType>(row->rarityType) == rarity; });
}

const MetaItemGradeInfo* ItemRarityUtils::FindMetaGradeInfo(int grade)
{
    const auto& rows = MetaInfoManager::metaItemGradeInfos;
    return grade >= 0 && grade < static_cast<int>(rows.Count()) ? rows[grade] : nullptr;
}

static const DeveloperCommand give{ "give", "ITEM [AMOUNT]: puts it into the bag, a negative amount takes it out; says how much is there then",
    [](const Arguments& arguments) {
        const Name item = arguments.Text(0);
        if (!FindCurrency(item) && !ItemUtils::FindImageInfo(item))
            throw std::runtime_error("There is no item " + item.Text());
        ItemUtils::AddItemWithEvent(item, arguments.Number(1, 0));
        return PlainNumber(ItemUtils::GetItemAmount(item));
    } };

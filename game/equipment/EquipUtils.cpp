#include "equipment/EquipUtils.h"
#include "battle/PlayerStatUtils.h"
#include "data/HeroTables.h"
#include "data/MetaTableMake.h"
#include "engine/Format.h"
#include "equipment/ContentsOptionUtils.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/RedDotUtils.h"
#include "framework/ToastPopup.h"
#include "growth/BookUtils.h"
#include "growth/PromotionMissionUtils.h"
#include "player/ContentsLockUtils.h"
#include "player/Deeds.h"
#include "player/ItemUtils.h"
#include "player/QuestGoals.h"
#include "player/RewardUtils.h"
#include "quests/GuideQuestUtils.h"
#include "quests/TutorialEffect.h"
#include "quests/Ways.h"
#include "social/ChatUtils.h"
#include "start/GameStart.h"
#include <algorithm>
#include <array>
#include <cmath>

using Row = EquipUtils::Row;
using enum GuideQuestType;
using enum PromotionMissionType;

SERVER_TABLE(EquipmentItemInfoManager)
SERVER_TABLE(EquipInfoManager)

namespace MetaInfoManager {
static const MetaMap equipmentByKind{ META_EQUIP_INFO, &MetaEquipmentInfo::type, &MetaEquipmentInfo::id, Repeats::KeepFirst };
}

static constexpr EquipKind kinds[] = {
    { "weapon", "", RedDotUtils::WEAPON_ANI, RedDotUtils::WEAPON_MYTH_MAKE, levelUp_weapon, autoEquip_weapon },
    { "armor", "Equipment_Armor", RedDotUtils::ARMOR_ANI, RedDotUtils::ARMOR_MYTH_MAKE, levelUp_armor, autoEquip_armor },
    { "accessory", "Equipment_Ring", RedDotUtils::ACCESSORY_ANI, RedDotUtils::ACCESSORY_MYTH_MAKE, levelUp_ring, autoEquip_ring },
    { "wallet", "Equipment_Wallet", RedDotUtils::WALLET_ANI, RedDotUtils::WALLET_MYTH_MAKE, levelUp_wallet, autoEquip_wallet },
    { "bell", "Equipment_Bell", RedDotUtils::BELL_ANI, RedDotUtils::BELL_MYTH_MAKE, levelUp_bell, autoEquip_bell },
    { "sword", "Equipment_Sword", RedDotUtils::SWORD_ANI, RedDotUtils::SWORD_MYTH_MAKE, {}, {} },
};
static_assert(std::size(kinds) == enumCount<EquipType> - 1); // None has no row
static constexpr EquipType types[] = { EquipType::Weapon, EquipType::Armor, EquipType::Accessory, EquipType::Wallet, EquipType::Bell, EquipType::Sword };

// --- who else asks ----------------------------------------------------------------------------------------------------

static const StatSources::Fill source{ StatStep::Equipment, &EquipUtils::ApplyEquipValuesToPlayerStat };
static const RedDotSources::Fill redDots{ RedDotSource::Equipment, +[] { std::ranges::for_each(types, &EquipUtils::TriggerRefreshRedDots); } };
static const ItemOwners::Fill owner{ ItemOwner::Equipment,
    +[] {
        return ItemOwnerInfo{ +[](Name dataId) { return EquipUtils::GetEquipmentAmount(*EquipUtils::FindEquipmentInfo(dataId)); },
            +[](Name dataId, double amount) { EquipUtils::AddEquipment(*EquipUtils::FindEquipmentInfo(dataId), amount); } };
    } };
static void MakeOptionSlots(const Row& row)
{
    for (int preset = 1; preset <= ContentsOptionUtils::presetCount; preset++)
        ContentsOptionUtils::GetSlots(OptionOwner(row), preset);
}
static const StartSteps::Fill optionSlots{ StartStep::Equipment,
    +[]() -> Task<> {
        for (const Row* row : MetaInfoManager::metaEquipmentInfos)
            if (EquipUtils::IsOwnEquipment(*row))
                MakeOptionSlots(*row);
        co_return;
    } };
static const std::vector<QuestGoals::Fill> goals = [] {
    std::vector<QuestGoals::Fill> filled;
    for (const EquipKind& kind : kinds)
        for (const auto quest : { kind.levelQuest, kind.equipQuest })
            if (quest)
                filled.emplace_back(*quest, &CountedSinceQuest);
    return filled;
}();

template<RarityType rarity> static double WeaponCount() { return EquipUtils::GetEquipRarityTypeCount(EquipType::Weapon, rarity); }
template<EquipType type> static double LevelSum() { return EquipUtils::ComputeEquipLevelSum(type); }
static const PromotionMeasures::Fill measures[] = {
    { collect_weapon_elite, &WeaponCount<RarityType::Elite> },
    { collect_weapon_hero, &WeaponCount<RarityType::Hero> },
    { collect_weapon_epic, &WeaponCount<RarityType::Epic> },
    { collect_weapon_legend, &WeaponCount<RarityType::Legend> },
    { weapon_level_sum, &LevelSum<EquipType::Weapon> },
    { armor_level_sum, &LevelSum<EquipType::Armor> },
    { accessory_level_sum, &LevelSum<EquipType::Accessory> },
    { wallet_level_sum, &LevelSum<EquipType::Wallet> },
    { bell_level_sum, &LevelSum<EquipType::Bell> },
    { sword_level_sum, &LevelSum<EquipType::Sword> },
};

// --- rows -------------------------------------------------------------------------------------------------------------

const EquipKind& EquipUtils::Kind(EquipType type) { return kinds[static_cast<std::size_t>(type)]; }
bool EquipUtils::IsOpen(EquipType type) { return !*Kind(type).lockId || ContentsLockUtils::CanEnterContents(Kind(type).lockId); }

const Row* EquipUtils::FindEquipmentInfo(Name dataId) { return MetaInfoManager::metaEquipmentInfoDic.Find(dataId); }
const Row* EquipUtils::FindEquipmentInfo(EquipType type, int id) { return MetaInfoManager::equipmentByKind.Find(type, id); }
MetaRows<Row> EquipUtils::FindEquipmentInfos(EquipType type) { return MetaInfoManager::equipmentByKind.Under(type); }

std::string EquipUtils::GetRarityName(const Row& row)
{
    const MetaItemRarityInfo* rarity = ItemRarityUtils::FindMetaItemRarity(RarityGroup::Basic, static_cast<RarityType>(row.rarityType));
    const MetaItemGradeInfo* grade = ItemRarityUtils::FindMetaGradeInfo(row.grade);
    return (rarity ? Text(rarity->rarityNameId) : "") + (grade ? " " + Text(grade->localId) : "");
}

EquipUtils::Rows EquipUtils::FindShowEquipmentInfos(EquipType type)
{
    Rows shown;
    for (const Row* row : FindEquipmentInfos(type)) {
        const Row* before = row->appearDataId ? FindEquipmentInfo(row->appearDataId) : nullptr;
        if (!row->appearDataId || (before && IsOwnEquipment(*before)))
            shown.push_back(row);
    }
    return shown;
}

const Row* EquipUtils::FindNextEquipmentInfo(const Row& row)
{
    const auto rows = FindEquipmentInfos(row.type);
    auto found = std::ranges::find(rows, &row);
    return found == rows.end() || ++found == rows.end() ? nullptr : *found;
}

// --- how a piece stands -----------------------------------------------------------------------------------------------

static EquipmentItemInfo* RecordOf(const Row& row) { return EquipmentItemInfoManager::Instance()->Find(row.type, row.id); }
template<Saved<double> EquipmentItemInfo::* field>
static double Read(const Row& row)
{
    const EquipmentItemInfo* record = RecordOf(row);
    return record ? (record->*field).Get() : 0;
}

bool EquipUtils::IsOwnEquipment(const Row& row) { return RecordOf(row); }
double EquipUtils::GetEquipmentAmount(const Row& row) { return Read<&EquipmentItemInfo::amount>(row); }
double EquipUtils::GetEquipmentLevel(const Row& row) { return Read<&EquipmentItemInfo::level>(row); }
double EquipUtils::GetEquipmentAwakeLevel(const Row& row) { return Read<&EquipmentItemInfo::awakeLevel>(row); }
double EquipUtils::GetEquipmentMaxLevel(const Row& row) { return row.maxLevel + GetEquipmentAwakeLevel(row) * row.maxLevelPerAwake; }
bool EquipUtils::IsMaxLevelEquip(const Row& row) { return GetEquipmentLevel(row) >= GetEquipmentMaxLevel(row); }

int EquipUtils::GetEquipRarityTypeCount(EquipType type, RarityType rarity)
{
    return static_cast<int>(std::ranges::count_if(
        FindEquipmentInfos(type), [rarity](const Row* row) { return row->rarityType == static_cast<int>(rarity) && IsOwnEquipment(*row); }));
}
double EquipUtils::ComputeEquipLevelSum(EquipType type)
{
    double sum = 0;
    for (const Row* row : FindEquipmentInfos(type))
        sum += GetEquipmentLevel(*row);
    return sum;
}

static void TellChange(const Row& row)
{
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshEquipment, row.id);
    EquipUtils::TriggerRefreshRedDots(row.type);
}

// --- copies, levels, awakening ----------------------------------------------------------------------------------------

void EquipUtils::AddEquipment(const Row& row, double amount)
{
    EquipmentItemInfo* record = RecordOf(row);
    if (!record) {
        if (amount <= 0)
            return; // nobody spends what he hasn't got
        record = &EquipmentItemInfoManager::Instance()->FindOrAdd(row.type, row.id);
        record->amount = -1;
        record->level = 1;
        MakeOptionSlots(row);
        EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshEquipment); // others may wait for it to be listed
    }
    record->amount += amount;
    TellChange(row);
}

double EquipUtils::GetEquipmentLevelUpPrice(const Row& row) { return row.upgradePriceReinforceData.GetValue(GetEquipmentLevel(row)); }

void EquipUtils::AddEquipmentLevel(const Row& row)
{
    if (!IsOwnEquipment(row) || IsMaxLevelEquip(row))
        return;
    ++RecordOf(row)->level;
    Deeds::Report(Deed::LevelRaised, Kind(row.type).deed);
    TellChange(row);
}
bool EquipUtils::BuyEquipmentLevel(const Row& row)
{
    const double price = GetEquipmentLevelUpPrice(row);
    if (!IsOwnEquipment(row) || IsMaxLevelEquip(row) || !ItemUtils::HasItem(row.upgradePriceId, price))
        return false;
    ItemUtils::AddItemWithEvent(row.upgradePriceId, -price);
    AddEquipmentLevel(row);
    return true;
}

bool EquipUtils::IsMaxAwakeLevel(const Row& row) { return GetEquipmentAwakeLevel(row) >= row.awakeMaxLevel; }
bool EquipUtils::CanAwakeLevelUp(const Row& row) { return IsOwnEquipment(row) && !IsMaxAwakeLevel(row) && GetEquipmentAmount(row) >= row.requireAwakeAmount; }
static bool CanAwaken(const Row* row) { return EquipUtils::CanAwakeLevelUp(*row); }
bool EquipUtils::CanAnyEquipAwake(EquipType type) { return std::ranges::any_of(FindEquipmentInfos(type), &CanAwaken); }

const Row* EquipUtils::FindToAwaken(EquipType type)
{
    const Row* worn = GetCurrentEquipInfo(type);
    return worn && IsMaxLevelEquip(*worn) && CanAwakeLevelUp(*worn) && !FindMerged(type) ? worn : nullptr;
}

const Row* EquipUtils::FindToRoll(EquipType type)
{
    const Row* worn = GetCurrentEquipInfo(type);
    return worn && ContentsOptionUtils::PlanRolls(OptionOwner(*worn)).gain >= Ways::any ? worn : nullptr;
}

static double CountAwakenings(const Row& row) // as far as its copies go
{
    if (!EquipUtils::CanAwakeLevelUp(row))
        return 0;
    const double left = row.awakeMaxLevel - EquipUtils::GetEquipmentAwakeLevel(row);
    return row.requireAwakeAmount > 0 ? std::min(left, std::floor(EquipUtils::GetEquipmentAmount(row) / row.requireAwakeAmount)) : left;
}
static void Awaken(const Row& row, double levels)
{
    RecordOf(row)->awakeLevel += levels;
    ItemUtils::AddItemWithEvent(row.dataId, -levels * row.requireAwakeAmount);
}

bool EquipUtils::AddEquipmentAwakeLevel(const Row& row)
{
    if (!CanAwakeLevelUp(row))
        return false;
    Awaken(row, 1);
    ToastPopup::CreatePopup("equip_awake_success", { .place = ToastPlace::underTitle, .isDone = true }).Forget();
    BookUtils::RefreshRedDot();
    return true;
}

void EquipUtils::AddEquipmentAllAwakeLevel(EquipType type)
{
    if (!CanAnyEquipAwake(type))
        return;
    for (const Row* row : FindEquipmentInfos(type))
        if (const double levels = CountAwakenings(*row); levels > 0)
            Awaken(*row, levels);
    ToastPopup::CreatePopup("equip_awakeAll_success", { .place = ToastPlace::underTitle, .isDone = true }).Forget();
    BookUtils::RefreshRedDot();
}

// --- merging ----------------------------------------------------------------------------------------------------------

bool EquipUtils::LeadsToMerge(const Row& row)
{
    constexpr int lastThatMerges = 26;
    return row.id <= lastThatMerges && row.requirePromotionAmount > 0 && FindNextEquipmentInfo(row);
}
bool EquipUtils::CanEquipMerge(const Row& row, double times)
{
    return LeadsToMerge(row) && IsOwnEquipment(row) && GetEquipmentAmount(row) >= row.requirePromotionAmount * times;
}
static bool CanMerge(const Row* row) { return EquipUtils::CanEquipMerge(*row); }
bool EquipUtils::CanAllMerge(EquipType type) { return std::ranges::any_of(FindEquipmentInfos(type), &CanMerge); }
bool EquipUtils::CanAnyEquipMerge() { return std::ranges::any_of(MetaInfoManager::metaEquipmentInfos, &CanMerge); }

namespace {
enum class First { Merges, Awakens }; // all that he can
struct Merged {
    const Row* finest = nullptr;  // finer than the worn one
    std::vector<double> copies{}; // of the worn one and of each finer one
};
}
static Merged ExpectMerged(EquipType type, First first)
{
    Merged merged;
    double made = 0; // of the piece that is next
    for (const Row* row : EquipUtils::FindEquipmentInfos(type)) {
        const bool isFiner = row->id > EquipUtils::GetCurrEquipId(type);
        const double awakened = first == First::Awakens ? CountAwakenings(*row) * row->requireAwakeAmount : 0;
        const double copies = ItemUtils::GetItemAmount(row->dataId) - awakened + made;
        const bool isNew = copies >= 1 && !EquipUtils::IsOwnEquipment(*row); // the first copy is the piece itself
        if (isNew && isFiner)
            merged.finest = row;
        made = EquipUtils::LeadsToMerge(*row) ? std::floor((copies - isNew) / row->requirePromotionAmount) : 0;
        if (isFiner || EquipUtils::IsEquipped(*row))
            merged.copies.push_back(copies - made * row->requirePromotionAmount);
    }
    return merged;
}
const Row* EquipUtils::FindMerged(EquipType type) { return ExpectMerged(type, First::Merges).finest; }

// Whole sets of awakened pieces raise the codex. Who is busy with quests doesn't awaken a part of one.
static bool HelpsCodex(EquipType type)
{
    const auto isHelped = [type](const MetaBookInfo* entry) {
        const MetaBookInfo& next = *BookUtils::FindBookCurrentLevelInfo(entry->id);
        const auto countMissing = [&](First first) {
            return std::ranges::count_if(next.setIds, [&](Name piece) {
                const Row* row = EquipUtils::FindEquipmentInfo(piece);
                const double awakened = row && first == First::Awakens ? CountAwakenings(*row) : 0;
                return !row || row->type != type || EquipUtils::GetEquipmentAwakeLevel(*row) + awakened < next.requireAmount;
            });
        };
        const auto missing = countMissing(First::Awakens);
        return missing < countMissing(First::Merges) && (missing == 0 || !GuideQuestUtils::AreQuestsClose());
    };
    return std::ranges::any_of(BookUtils::GetEntries(BookType::Equip), isHelped) || std::ranges::any_of(BookUtils::GetEntries(BookType::Equip2), isHelped);
}
bool EquipUtils::IsAwakeningFirst(EquipType type)
{
    return HelpsCodex(type) && ExpectMerged(type, First::Awakens).copies == ExpectMerged(type, First::Merges).copies;
}

void EquipUtils::MergeEquip(const Row& row, double times, ItemAmounts& gained)
{
    if (!CanEquipMerge(row, times))
        return;
    const Name next = FindNextEquipmentInfo(row)->dataId;
    ItemUtils::AddItemWithEvent(row.dataId, -row.requirePromotionAmount * times);
    ItemUtils::AddItemWithEvent(next, times);
    gained.push_back({ next, times });
}

ItemAmounts EquipUtils::MergeAll(EquipType type)
{
    ItemAmounts gained;
    for (const Row* row : FindEquipmentInfos(type))
        if (CanEquipMerge(*row)) {
            const double times = std::floor(GetEquipmentAmount(*row) / row->requirePromotionAmount);
            if (!gained.empty() && gained.back().itemId == row->dataId) // what goes on isn't his to keep
                gained.back().amount -= row->requirePromotionAmount * times;
            MergeEquip(*row, times, gained);
        }
    std::erase_if(gained, [](const ItemAmount& piece) { return piece.amount <= 0; });
    return gained;
}

MythCheck EquipUtils::CanMakeRarityMyth(const Row& row)
{
    const Row* before = FindEquipmentInfo(row.type, row.id - 1);
    if (row.rarityType != static_cast<int>(RarityType::Myth) || !before || GetEquipmentAwakeLevel(*before) < row.promotionRequireAwakeLevel)
        return MythCheck::AwakenFirst;
    return ItemUtils::HasItem(row.makeItemDataId, row.makeItemAmount) ? MythCheck::Allowed : MythCheck::Lacking;
}

void EquipUtils::MakeRarityMythEquip(const Row& row)
{
    if (CanMakeRarityMyth(row) != MythCheck::Allowed)
        return;
    ItemUtils::AddItemWithEvent(row.makeItemDataId, -row.makeItemAmount);
    ItemUtils::AddItemWithEvent(row.dataId, 1);
    constexpr int mythNotice = 170; // and the grade
    ChatUtils::SendChat(Format("_myth_{0}_[_{1}_]", Kind(row.type).deed, row.localId.Text()), mythNotice + row.grade).Forget();
}

bool EquipUtils::CanDisassemble(const Row& row) { return row.disassembleItemId && row.disassembleItemAmount > 0; }

void EquipUtils::Disassemble(const Row& row, double amount)
{
    amount = std::min(amount, GetEquipmentAmount(row));
    if (!CanDisassemble(row) || amount <= 0)
        return;
    AddEquipment(row, -amount);
    RewardUtils::Give({ { row.disassembleItemId, row.disassembleItemAmount * amount } }, "DisassembleEquipment");
}

// --- what is worn -----------------------------------------------------------------------------------------------------

int EquipUtils::GetCurrEquipId(EquipType type)
{
    const EquipInfo* worn = EquipInfoManager::Instance()->Find(type);
    return worn ? worn->curr_equip_id.Get() : 0;
}
const Row* EquipUtils::GetCurrentEquipInfo(EquipType type) { return FindEquipmentInfo(type, GetCurrEquipId(type)); }
bool EquipUtils::IsEquipped(const Row& row) { return GetCurrEquipId(row.type) == row.id; }

void EquipUtils::SetEquipInfo(const Row& row)
{
    const int old = GetCurrEquipId(row.type);
    if (old == row.id)
        return;
    EquipInfoManager::Instance()->FindOrAdd(row.type).curr_equip_id = row.id;
    EventUtils::TriggerEventListener(EventName::RefreshEquipment, old);
    EventUtils::TriggerEventListener(EventName::RefreshEquipment, row.id);
    EventUtils::TriggerEventListener(EventName::RefreshEquipment);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshSkin);
    TriggerRefreshRedDots(row.type);
}

const Row* EquipUtils::ComputeAutoEquip(EquipType type)
{
    const Row* best = nullptr;
    double bestValue = 0;
    for (const Row* row : FindEquipmentInfos(type)) {
        const double value = IsOwnEquipment(*row) ? row->secondValueReinforceData.GetValue(GetEquipmentLevel(*row)) : 0;
        if (value > bestValue) {
            best = row;
            bestValue = value;
        }
    }
    return best;
}
bool EquipUtils::IsBetterWaiting(EquipType type)
{
    const Row* best = ComputeAutoEquip(type);
    return best && !IsEquipped(*best);
}

static double GetValue(const Row& row, double level) { return row.secondValueReinforceData.GetValue(level); } // worn
static double GetWornValue(EquipType type)
{
    const Row* worn = EquipUtils::GetCurrentEquipInfo(type);
    return worn ? GetValue(*worn, EquipUtils::GetEquipmentLevel(*worn)) : 0;
}

// --- where the stones go ----------------------------------------------------------------------------------------------

static double GetPrice(const Row& row, double level, double steps) { return steps * row.upgradePriceReinforceData.GetValue(level + (steps - 1) / 2); }
static double CountSteps(const Row& row, double level, double stones) // each costs as much more than the one before
{
    const double first = row.upgradePriceReinforceData.GetValue(level), more = row.upgradePriceReinforceData.addValue, half = first - more / 2;
    const double paid = first <= stones ? (std::sqrt(half * half + 2 * more * stones) - half) / more : 0;
    return std::clamp(std::floor(paid), 0.0, std::max(EquipUtils::GetEquipmentMaxLevel(row) - level, 0.0));
}
static bool CanOutgrowWorn(const Row& row) // a finer one, with all stones
{
    const double level = EquipUtils::GetEquipmentLevel(row), steps = CountSteps(row, level, ItemUtils::GetItemAmount(row.upgradePriceId));
    return row.id > EquipUtils::GetCurrEquipId(row.type) && GetValue(row, level + steps) > GetWornValue(row.type);
}

namespace {
struct Plan {
    const Row* first = nullptr;         // null: he can't pay a level of any
    double byWearing = 1, byStones = 1; // so many times as much attack, life, gold...: with the best piece worn, and by all levels
};
}

// Pieces also help by being owned, and levels of plain ones cost little. His stones go in equal parts to those that gain most by them, or all to
// one that outgrows the worn piece only then. Once he has turned to a piece, he goes on until another gains as much by a part of what he spends there.
static Plan PlanLevels(EquipType type, const Row* present, const Row* merged = nullptr)
{
    constexpr int parts = 3;
    struct Piece {
        const Row* row;
        double level;
        double Worn(double steps) const { return GetValue(*row, level + steps); }
        double Owned(double steps) const { return row->ownValueReinforceData.GetValue(level + steps) - row->ownValueReinforceData.GetValue(level); }
    };
    std::vector<Piece> pieces;
    double worn = 0, owned = 0; // `owned`: more than now
    for (const Row* row : EquipUtils::FindEquipmentInfos(type))
        if (row == merged || EquipUtils::IsOwnEquipment(*row)) {
            const Piece& piece = pieces.emplace_back(row, row == merged ? 1 : EquipUtils::GetEquipmentLevel(*row));
            worn = std::max(worn, piece.Worn(0));
        }
    if (pieces.empty())
        return {};
    if (merged)
        owned = merged->ownValueReinforceData.GetValue(1);
    const Row& any = *pieces.front().row;
    PlayerStatUtils::EnsureTotalStatsApplied();
    const auto getWeight = [](StatId stat) { // of a bit more of it
        const double ratio = MetaInfoManager::metaStatKeyDictionary.Find(stat)->combatPointRatio;
        return ratio / (1 + ratio * PlayerStatUtils::GetStat(stat));
    };
    const double ofWorn = getWeight(any.secondStatId), ofOwned = getWeight(any.ownStatId), before = GetWornValue(type);
    const auto getGain = [=](double worn, double owned) { return (1 + ofWorn * (worn - before)) * (1 + ofOwned * owned); };

    const auto quest = EquipUtils::Kind(type).levelQuest;
    const bool isAsked = quest && GuideQuestUtils::IsAskedFor(quest), isBusy = GuideQuestUtils::AreQuestsClose();
    const double leastWorn = isAsked ? 0 : Ways::any - 1, least = isBusy && !isAsked ? 0.05 : leastWorn; // for less nobody raises what he doesn't wear
    Plan plan{ .byWearing = getGain(worn, owned) };
    double stones = ItemUtils::GetItemAmount(any.upgradePriceId);
    for (int left = parts; left > 0 && stones > 0; left--) {
        Piece* best = nullptr;
        double steps = 0, most = 0, ofPresent = 0;
        for (Piece& piece : pieces)
            for (const double spent : { stones / left, stones }) {
                const double paid = CountSteps(*piece.row, piece.level, spent);
                const double whole = getGain(std::max(worn, piece.Worn(paid)), owned + piece.Owned(paid)) - getGain(worn, owned);
                const double gain = whole >= (EquipUtils::IsEquipped(*piece.row) ? leastWorn : least) || piece.row == present ? whole / spent : 0;
                if (piece.row == present)
                    ofPresent = std::max(ofPresent, gain);
                if (gain > most) {
                    best = &piece;
                    steps = paid;
                    most = gain;
                }
            }
        if (!best)
            break;
        stones -= GetPrice(*best->row, best->level, steps);
        worn = std::max(worn, best->Worn(steps));
        owned += best->Owned(steps);
        best->level += steps;
        if (!plan.first)
            plan.first = ofPresent * parts > most && !EquipUtils::IsEquipped(*present) ? present : best->row;
    }
    plan.byStones = getGain(worn, owned) / plan.byWearing;
    return plan;
}
double EquipUtils::GetGainInReach(EquipType type)
{
    const Plan plan = PlanLevels(type, nullptr, FindMerged(type));
    return plan.byWearing * plan.byStones;
}

// All kinds share the stones, and one that he could merge may be worth more of them.
static bool IsMoreGainedElsewhere(const Plan& plan)
{
    return std::ranges::any_of(std::array{ EquipType::Weapon, EquipType::Armor, EquipType::Accessory, EquipType::Sword }, [&](EquipType other) {
        return EquipUtils::IsOpen(other) && PlanLevels(other, nullptr, EquipUtils::FindMerged(other)).byStones - 1 > 1.4 * (plan.byStones - 1);
    });
}

// The stones may not pay as many levels as a quest asks for, even if the cheapest piece gets the last ones: then it gets all.
static const Row* FindToRaiseForQuest(const Row& best)
{
    const Row* cheapest = &best;
    for (const Row* row : EquipUtils::FindEquipmentInfos(best.type))
        if (EquipUtils::IsOwnEquipment(*row) && !EquipUtils::IsMaxLevelEquip(*row)
            && EquipUtils::GetEquipmentLevelUpPrice(*row) < EquipUtils::GetEquipmentLevelUpPrice(*cheapest))
            cheapest = row;
    const MetaGuideQuestInfo* quest = GuideQuestUtils::GetCurrentQuestInfo();
    double missing = quest->clearAmount - GuideQuestUtils::GetGuideQuestProgress(quest), stones = ItemUtils::GetItemAmount(best.upgradePriceId);
    for (const Row* row : { &best, cheapest })
        for (double level = EquipUtils::GetEquipmentLevel(*row), price; missing > 0 && (price = row->upgradePriceReinforceData.GetValue(level)) <= stones;
            level++) {
            stones -= price;
            missing--;
        }
    return missing <= 0 && ItemUtils::HasItem(best.upgradePriceId, EquipUtils::GetEquipmentLevelUpPrice(best)) ? &best : cheapest;
}

const Row* EquipUtils::FindToRaise(EquipType type, const Row* present)
{
    const Plan plan = PlanLevels(type, present);
    if (const auto quest = Kind(type).levelQuest; plan.first && quest && GuideQuestUtils::IsAskedFor(quest))
        return FindToRaiseForQuest(*plan.first);
    return plan.first && (CanOutgrowWorn(*plan.first) || !IsMoreGainedElsewhere(plan)) ? plan.first : nullptr;
}
bool EquipUtils::CanRaise(EquipType type) { return FindToRaise(type); }

bool EquipUtils::IsNewcomerNext(EquipType type)
{
    const Row* next = FindToRaise(type);
    return next && CanOutgrowWorn(*next);
}

std::optional<GuideQuestType> EquipUtils::StepToEquip(EquipType type)
{
    if (FindMerged(type)) // he merges first, which may bring a better one
        return {};
    return Kind(type).equipQuest.value_or(makesStronger);
}
std::optional<GuideQuestType> EquipUtils::StepToRaise(const Row& row)
{
    if (&row != FindToRaise(row.type, &row))
        return {};
    const auto quest = Kind(row.type).levelQuest;
    return quest || FindMerged(row.type) || IsBetterWaiting(row.type) ? quest : makesStronger;
}

void EquipUtils::AutoEquip(EquipType type)
{
    const Row* best = ComputeAutoEquip(type);
    const char* news = !best ? "equipAutoFail" : best == GetCurrentEquipInfo(type) ? "equipAutoSame" : "equipAutoSuccess";
    if (best)
        SetEquipInfo(*best);
    const Row* next = IsNewcomerNext(type) ? FindToRaise(type) : nullptr;
    const std::string toRaise = next ? "\n" + Format(Text("tactics_raiseNewcomer"), Text(next->localId), GetEquipmentLevel(*next)) : "";
    ToastPopup::CreatePopup(Text(news) + toRaise, { .place = ToastPlace::underTitle, .isDone = best != nullptr }).Forget();
    Deeds::Report(Deed::Equipped, Kind(type).deed);
}

void EquipUtils::ApplyEquipValuesToPlayerStat()
{
    for (const Row* row : MetaInfoManager::metaEquipmentInfos) {
        const EquipmentItemInfo* record = RecordOf(*row);
        if (!record)
            continue;
        PlayerStatUtils::AddStat(row->ownStatId, row->ownValueReinforceData.GetValue(record->level));
        PlayerStatUtils::AddStat(row->ownStatId2, row->ownValueReinforceData2.GetValue(record->level));
        ContentsOptionUtils::ApplyToPlayerStat(OptionOwner(*row));
        if (!IsEquipped(*row))
            continue;
        PlayerStatUtils::AddStat(row->firstStatId, row->firstValueReinforceData.GetValue(record->level));
        PlayerStatUtils::AddStat(row->secondStatId, row->secondValueReinforceData.GetValue(record->level));
    }
}

// --- red dots ---------------------------------------------------------------------------------------------------------

namespace {
struct DueDots {
    bool isDue[std::size(kinds)] = {};
    bool isWaiting = false;
};

void RefreshRedDots(EquipType type)
{
    const EquipKind& kind = EquipUtils::Kind(type);
    if (!EquipUtils::IsOpen(type))
        return RedDotUtils::ChangeValue(kind.dot, false);
    const bool canMakeMyth =
        std::ranges::any_of(EquipUtils::FindEquipmentInfos(type), [](const Row* row) { return EquipUtils::CanMakeRarityMyth(*row) == MythCheck::Allowed; });
    RedDotUtils::ChangeValue(kind.mythDot, canMakeMyth);
    RedDotUtils::ChangeValue(kind.dot, canMakeMyth || EquipUtils::CanAllMerge(type) || EquipUtils::IsBetterWaiting(type));
}

Task<> RefreshDueDots()
{
    co_await GameTime::EndOfFrame();
    DueDots& due = State<DueDots>();
    due.isWaiting = false;
    for (const EquipType type : types)
        if (std::exchange(due.isDue[static_cast<std::size_t>(type)], false))
            RefreshRedDots(type);
}
}

void EquipUtils::TriggerRefreshRedDots(EquipType type)
{
    DueDots& due = State<DueDots>();
    due.isDue[static_cast<std::size_t>(type)] = true;
    if (!std::exchange(due.isWaiting, true))
        RefreshDueDots().Forget();
}

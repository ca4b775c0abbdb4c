#include "companions/GuardianUtils.h"
#include "battle/PlayerStatUtils.h"
#include "data/TextUtils.h"
#include "engine/Context.h"
#include "engine/FirstOf.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/RandomUtils.h"
#include "framework/RedDotUtils.h"
#include "growth/PromotionMissionUtils.h"
#include "player/ServerSaveUtils.h"
#include <algorithm>
#include <limits>

SERVER_TABLE(GuardianInfoManager)
SERVER_TABLE(GuardianEquipInfoManager)
SERVER_TABLE(GuardianStatInfoManager)
SERVER_TABLE(ContentsOptionGuardianInfoManager)

static const RedDotSources::Fill dots{ RedDotSource::Guardians, &GuardianUtils::RefreshRedDots };
static const PromotionMeasures::Fill levels{ PromotionMissionType::guardian_level_sum, +[]() -> double { return GuardianUtils::GetLevelSum(); } };
static const StatSources::Fill stats{ StatStep::GuardianStats, &GuardianStatUtils::ApplyStatValuesToPlayerStat };
static const StatSources::Fill options{ StatStep::GuardianOptions, &GuardianOptionUtils::ApplyOptionValuesToPlayerStat };

static const auto& Guardians() { return MetaInfoManager::metaGuardianInfos1; }

// What a change of one of them changes, at the end of the frame: a held button raises many levels a second.
static void Tell(std::initializer_list<EventName> events)
{
    for (const EventName event : events)
        EventUtils::TriggerEventListenerEndOfFrame(event);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
}

// A payment tells, too, but at the level before.
static const ItemWatchers::Fill prices{ ItemWatcher::Guardians,
    +[](Name itemId, double) {
        if (std::ranges::any_of(Guardians(), [itemId](const MetaGuardianInfo* row) { return row->levelUpPriceId == itemId; }))
            GuardianUtils::RefreshRedDots();
    } };

// --- contracts and levels ---------------------------------------------------------------------------------------------

const MetaGuardianInfo* GuardianUtils::Neighbour(const Row& row, int step)
{
    const std::vector<const Row*> all(Guardians().begin(), Guardians().end());
    const auto count = static_cast<int>(all.size()), place = static_cast<int>(std::ranges::find(all, &row) - all.begin());
    return all[static_cast<std::size_t>((place + step + count) % count)];
}

GuardianUtils::Check GuardianUtils::CanContract(const Row* row)
{
    if (!row)
        return Check::NoRow;
    if (IsContracted(row->id))
        return Check::Contracted;
    return ItemUtils::HasItem(row->contractPriceId, row->contractPriceAmount) ? Check::Allowed : Check::Lacking;
}

void GuardianUtils::Contract(const Row* row)
{
    if (CanContract(row) != Check::Allowed)
        return;
    ItemUtils::AddItemWithEvent(row->contractPriceId, -row->contractPriceAmount);
    GuardianInfoManager::Instance()->FindOrAdd(row->id);
    Tell({ EventName::RefreshGuardianInfo });
    ServerSaveUtils::UpdateServerInfos("GuardianContract");
    RefreshRedDots();
}

int GuardianUtils::GetLevel(int id)
{
    const GuardianInfo* record = GuardianInfoManager::Instance()->Find(id);
    return record ? record->level.Get() : 0;
}
int GuardianUtils::GetLevelSum()
{
    int sum = 0;
    for (const Row* row : Guardians())
        sum += GetLevel(row->id);
    return sum;
}
double GuardianUtils::GetLevelUpPriceAmount(const Row* row)
{
    return row ? row->levelUpPriceReinforceData.GetValue(GetLevel(row->id)) : std::numeric_limits<double>::max();
}

GuardianUtils::Check GuardianUtils::CanLevelUp(const Row* row)
{
    if (!row)
        return Check::NoRow;
    if (!IsContracted(row->id))
        return Check::NotContracted;
    if (!ItemUtils::HasItem(row->levelUpPriceId, GetLevelUpPriceAmount(row)))
        return Check::Lacking;
    return IsMaxLevel(row) ? Check::Full : Check::Allowed;
}

bool GuardianUtils::AddLevel(const Row* row)
{
    if (CanLevelUp(row) != Check::Allowed)
        return false;
    ItemUtils::AddItemWithEvent(row->levelUpPriceId, -GetLevelUpPriceAmount(row));
    ++GuardianInfoManager::Instance()->Find(row->id)->level;
    RefreshRedDots();
    Tell({ EventName::RefreshGuardianInfo });
    return true;
}

// --- who fights -------------------------------------------------------------------------------------------------------

int GuardianUtils::GetEquipGuardianId(int preset)
{
    const GuardianEquipInfo* record = GuardianEquipInfoManager::Instance()->Find(preset);
    return record ? record->guardianId.Get() : -1;
}
const MetaGuardianInfo* GuardianUtils::FindToCall(int preset)
{
    const Row* cheapest = *Guardians().begin(); // blessings help more than a dearer one's blows
    const Row* best = BestOf(Guardians(), [](const Row* row) { return IsContracted(row->id) ? GetWorth(*row) : 0; }).value_or(nullptr);
    return best ? (IsEquipped(best, preset) ? nullptr : best) : CanContract(cheapest) == Check::Allowed ? cheapest : nullptr;
}
void GuardianUtils::Equip(const Row* row, int preset)
{
    if (!row || !IsContracted(row->id))
        return;
    GuardianEquipInfoManager::Instance()->FindOrAdd(preset).guardianId = row->id;
    Tell({ EventName::RefreshGuardianEquip, EventName::RefreshGuardianInfo });
}
void GuardianUtils::Unequip(int preset)
{
    GuardianEquipInfo* record = GuardianEquipInfoManager::Instance()->Find(preset);
    if (!record)
        return;
    record->guardianId = -1;
    Tell({ EventName::RefreshGuardianEquip, EventName::RefreshGuardianInfo });
}

double GuardianUtils::GetWorth(const Row& row)
{
    const ReinforceData& damage = row.levelParams[0];
    return PlayerStatUtils::GetWorthOfStrikes(
        row.strikes * damage.GetValue(GetLevel(row.id)) / damage.GetValue(0), AttackMethod::GuardianSkill, row.elementTypes);
}
double GuardianUtils::GetParam(const Row& row, int parameter) { return row.levelParams[static_cast<std::size_t>(parameter) - 1].GetValue(GetLevel(row.id)); }
std::string GuardianUtils::GetSkillDescText(const Row* row)
{
    return row ? TextUtils::GetParamDesc(Text(row->skillDescId), row->levelParams, GetLevel(row->id), TextUtils::ON_PAPER) : "";
}

void GuardianUtils::RefreshRedDots()
{
    static const Name tags[] = { RedDotUtils::GUARDIAN0_ANY, RedDotUtils::GUARDIAN1_ANY, RedDotUtils::GUARDIAN2_ANY, RedDotUtils::GUARDIAN3_ANY,
        RedDotUtils::GUARDIAN4_ANY, RedDotUtils::GUARDIAN5_ANY, RedDotUtils::GUARDIAN6_ANY };
    for (int id = 0; id < static_cast<int>(std::size(tags)); id++)
        RedDotUtils::ChangeValue(tags[id], CanLevelUp(FindMetaInfo(id)) == Check::Allowed);
}

// --- stats ------------------------------------------------------------------------------------------------------------

std::vector<const MetaGuardianStatInfo*> GuardianStatUtils::FindMetaInfos(Name guardianDataId)
{
    const auto rows = MetaInfoManager::metaGuardianStatInfosList.Find(guardianDataId);
    return { rows.begin(), rows.end() };
}
double GuardianStatUtils::GetStatLevel(const Row& row)
{
    const GuardianStatInfo* record = GuardianStatInfoManager::Instance()->Find(row.id);
    return record ? record->statLevel.Get() : 0;
}
double GuardianStatUtils::GetMaxLevel(const Row& row)
{
    return row.guardianDataId ? row.maxLevel + row.maxLevelBonusPerGuardianLevel * GuardianUtils::GetLevel(GuardianUtils::FindMetaInfo(row.guardianDataId)) : 0;
}
double GuardianStatUtils::GetLevelUpPriceAmount(const Row& row) { return row.priceReinforceData.GetValue(GetStatLevel(row)); }

static bool CanBuyLevel(const MetaGuardianStatInfo& row)
{
    using namespace GuardianStatUtils;
    return GetStatLevel(row) < GetMaxLevel(row) && ItemUtils::HasItem(row.priceId, GetLevelUpPriceAmount(row));
}

const MetaGuardianStatInfo* GuardianStatUtils::FindToBless()
{
    const double present = PlayerStatUtils::CompareCombatPoint(nullptr, nullptr);
    const auto gain = [=](const Row* row) {
        const MetaGuardianInfo& guardian = *GuardianUtils::FindMetaInfo(row->guardianDataId);
        const bool isBound = GuardianUtils::IsContracted(guardian.id);
        constexpr double worthBinding = 10; // levels, which are cheap at first
        const double level = GetStatLevel(*row), levels = isBound ? 1 : worthBinding;
        const double price = levels * row->priceReinforceData.GetValue(level + (levels - 1) / 2) + (isBound ? 0 : guardian.contractPriceAmount);
        if (level >= GetMaxLevel(*row) || !ItemUtils::HasItem(row->priceId, price))
            return 0.0;
        const PlayerStatUtils::StatChanges next{ { row->statId, row->statReinforceData.GetValue(level + levels) - row->statReinforceData.GetValue(level) } };
        return (PlayerStatUtils::CompareCombatPoint(&next, nullptr) - present) / price * PlayerStatUtils::PreferBegun(level);
    };
    return BestOf(MetaInfoManager::metaGuardianStatInfos1, gain).value_or(nullptr);
}

bool GuardianStatUtils::BuyStatLevel(const Row& row)
{
    if (!CanBuyLevel(row))
        return false;
    ItemUtils::AddItemWithEvent(row.priceId, -GetLevelUpPriceAmount(row));
    GuardianStatInfo& record = GuardianStatInfoManager::Instance()->FindOrAdd(row.id);
    record.statLevel = std::min(record.statLevel + 1, GetMaxLevel(row)); // which need not be a whole number
    Tell({ EventName::RefreshGuardianStatInfo });
    return true;
}

void GuardianStatUtils::ApplyStatValuesToPlayerStat()
{
    for (const Row* row : MetaInfoManager::metaGuardianStatInfos1)
        if (const double level = GetStatLevel(*row); level > 0)
            PlayerStatUtils::AddStat(row->statId, row->statReinforceData.GetValue(level));
}

// --- blessings --------------------------------------------------------------------------------------------------------

namespace {
struct Blessings {
    bool hasPendingOptionChanges = false;
};

// By their weights; the first when all are 0.
template<class List, class Weight>
std::size_t Draw(const List& list, Weight&& weight)
{
    int all = 0;
    for (const auto& one : list)
        all += weight(one);
    int left = all > 0 ? RandomUtils::Index(all) : -1;
    for (std::size_t place = 0; place < list.size(); place++)
        if ((left -= weight(list[place])) < 0)
            return place;
    return 0;
}
}

std::vector<const MetaGuardianOptionInfo*> GuardianOptionUtils::FindMetaInfos(Name guardianDataId, int slot)
{
    std::vector<const Row*> rows;
    for (const Row* row : MetaGuardianOptionInfoUtils::Infos)
        if (row->guardianDataId == guardianDataId && row->slot == slot)
            rows.push_back(row);
    std::ranges::sort(rows, {}, &Row::id);
    return rows;
}
std::vector<int> GuardianOptionUtils::GetSlots(Name guardianDataId)
{
    std::vector<int> slots;
    for (const Row* row : MetaGuardianOptionInfoUtils::Infos)
        if (row->guardianDataId == guardianDataId && std::ranges::find(slots, row->slot) == slots.end())
            slots.push_back(row->slot);
    std::ranges::sort(slots);
    return slots;
}

int GuardianOptionUtils::GetSlotUnlockLevel(Name guardianDataId, int slot)
{
    int level = std::numeric_limits<int>::max();
    for (const Row* row : FindMetaInfos(guardianDataId, slot))
        level = std::min(level, row->guardianLevel);
    return level;
}
bool GuardianOptionUtils::IsSlotUnlocked(Name guardianDataId, int slot)
{
    const MetaGuardianInfo* guardian = GuardianUtils::FindMetaInfo(guardianDataId);
    return guardian && GuardianUtils::IsContracted(guardian->id) && GuardianUtils::GetLevel(guardian) >= GetSlotUnlockLevel(guardianDataId, slot);
}

ContentsOptionGuardianInfo* GuardianOptionUtils::FindSlotOption(Name guardianDataId, int slot)
{
    return ContentsOptionGuardianInfoManager::Instance()->Find(guardianDataId, slot);
}
const MetaGuardianOptionInfo* GuardianOptionUtils::FindMetaInfo(const Record* option)
{
    if (!option || static_cast<std::size_t>(option->optionRarity) >= enumCount<RarityType>) // a saved row may hold any number
        return nullptr;
    const auto rows = FindMetaInfos(option->guardianDataId, option->slotIndex);
    return FirstOf(rows, option->optionId, &Row::id);
}

const MetaGuardianOptionInfo* GuardianOptionUtils::GetSlotPriceMetaInfo(Name guardianDataId, int slot)
{
    const auto rows = FindMetaInfos(guardianDataId, slot);
    return rows.empty() ? nullptr : rows.front();
}

ContentsOptionGuardianInfo* GuardianOptionUtils::RollSlot(Name guardianDataId, int slot)
{
    const auto rows = FindMetaInfos(guardianDataId, slot);
    if (rows.empty() || !ItemUtils::HasItem(rows.front()->priceId, rows.front()->priceAmount))
        return nullptr;
    ItemUtils::AddItemWithEvent(rows.front()->priceId, -rows.front()->priceAmount);
    const Row& drawn = *rows[Draw(rows, [](const Row* row) { return row->chance; })];
    Record& option = ContentsOptionGuardianInfoManager::Instance()->FindOrAdd(guardianDataId, slot);
    option.optionId = drawn.id;
    option.optionRarity = static_cast<RarityType>(Draw(drawn.chances, [](int chance) { return chance; }));
    option.isChangedValue = State<Blessings>().hasPendingOptionChanges = true;
    return &option;
}

void GuardianOptionUtils::ApplyAndSaveChangedOptions()
{
    if (!std::exchange(State<Blessings>().hasPendingOptionChanges, false))
        return;
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
    ServerSaveUtils::UpdateServerInfos("GuardianOptionChange");
}

void GuardianOptionUtils::ToggleSlotLock(Record& option)
{
    option.isLock = !option.isLock;
    option.isChangedValue = true;
    ServerSaveUtils::UpdateServerInfos("GuardianOptionLock");
}

// Each of the slot's stats has weights of its own.
double GuardianOptionUtils::GetRarityRatio(Name guardianDataId, int slot, RarityType rarity)
{
    const auto rows = FindMetaInfos(guardianDataId, slot);
    double all = 0, ratio = 0;
    for (const Row* row : rows)
        all += row->chance;
    for (const Row* row : rows) {
        double weights = 0;
        for (const int chance : row->chances)
            weights += chance;
        const double share = all > 0 ? row->chance / all : row == rows.front();
        ratio += share * (weights > 0 ? row->chances[static_cast<std::size_t>(rarity)] / weights : rarity == RarityType::Common);
    }
    return ratio;
}

void GuardianOptionUtils::ApplyOptionValuesToPlayerStat()
{
    for (const auto& [key, option] : ContentsOptionGuardianInfoManager::Instance()->CurrServerInfos())
        if (const Row* row = FindMetaInfo(option.get()); row && row->statId && IsSlotUnlocked(row->guardianDataId, row->slot))
            PlayerStatUtils::AddStat(row->statId, row->statValues[static_cast<std::size_t>(option->optionRarity)].GetValue(1));
}

#include "mastery/SpiritUtils.h"
#include "data/GameConstantUtils.h"
#include "data/ValueUtils.h"
#include "engine/FirstOf.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/RandomUtils.h"
#include "player/ContentsLockUtils.h"
#include "player/ItemUtils.h"
#include <algorithm>
#include <array>
#include <cmath>

using namespace SpiritUtils;

SERVER_TABLE(SpiritLevelInfoManager)
SERVER_TABLE(SpiritStatInfoManager)
static const StatSources::Fill source{ StatStep::Spirit, &ApplyValuesToPlayerStat };

// --- the grade --------------------------------------------------------------------------------------------------------

const char* SpiritUtils::GetLockId(SpiritType spiritType)
{
    return spiritType == SpiritType::DarkAltar ? "CharacterTraining_Spirits2" : "CharacterTraining_Spirits";
}
SpiritLevelInfo& SpiritUtils::GetOrCreateLevelInfo(SpiritType spiritType)
{
    if (SpiritLevelInfo* record = SpiritLevelInfoManager::Instance()->Find(spiritType))
        return *record;
    SpiritLevelInfo& record = SpiritLevelInfoManager::Instance()->FindOrAdd(spiritType);
    record.spiritLevel = 1;
    return record;
}
int SpiritUtils::GetSpiritLevel(SpiritType spiritType)
{
    const SpiritLevelInfo* record = SpiritLevelInfoManager::Instance()->Find(spiritType);
    return record ? record->spiritLevel.Get() : 1;
}
int SpiritUtils::GetSpiritFailCount(SpiritType spiritType)
{
    const SpiritLevelInfo* record = SpiritLevelInfoManager::Instance()->Find(spiritType);
    return record ? record->spiritFailCount.Get() : 0;
}

const LevelRow* SpiritUtils::FindMetaLevelInfo(SpiritType spiritType, int grade)
{
    const auto rows = MetaSpiritLevelUtils::GetInfos(spiritType);
    return FirstOf(rows, grade, [](const LevelRow* row) { return row->grade; });
}
const LevelRow* SpiritUtils::FindFirstMetaLevelInfo(SpiritType spiritType)
{
    const auto rows = MetaSpiritLevelUtils::GetInfos(spiritType);
    return rows.IsEmpty() ? nullptr : rows[0];
}
bool SpiritUtils::IsLastStatGrade(SpiritType spiritType, int grade) { return GetStatRows(spiritType, grade + 1).empty(); }

static double ChanceOf(const LevelRow* row, int failures) { return row ? row->gradeUp_rate + row->gradeUp_bonus * failures : 0; }
double SpiritUtils::GetGradeUpChance(SpiritType spiritType)
{
    return ChanceOf(FindMetaLevelInfo(spiritType, GetSpiritLevel(spiritType)), GetSpiritFailCount(spiritType));
}

// --- what is drawn ----------------------------------------------------------------------------------------------------

static const std::vector<double>& Weights() { return GameConstantUtils::ConstantInfo().spiritProbValues; }

double SpiritUtils::GetRandomSpiritProbMaxValue()
{
    double sum = 0;
    for (const double weight : Weights())
        sum += weight;
    return std::trunc(sum);
}
double SpiritUtils::GetRandomSpiritProbValue()
{
    const int most = static_cast<int>(GetRandomSpiritProbMaxValue());
    return most > 0 ? 1 + RandomUtils::Index(most) : 0;
}
int SpiritUtils::GetSpiritGradeByProbValue(double value)
{
    int grade = 0;
    double end = 0;
    for (const double weight : Weights()) {
        grade++;
        end += weight;
        if (value < end)
            break;
    }
    return grade;
}
double SpiritUtils::GetSpiritGradeWeight(int grade)
{
    const std::vector<double>& factors = GameConstantUtils::ConstantInfo().spiritGradeValues;
    return grade >= 1 && static_cast<std::size_t>(grade) <= factors.size() ? factors[static_cast<std::size_t>(grade) - 1] : 1;
}
std::string SpiritUtils::GetSpiritGradeRarityText(int grade)
{
    constexpr const char* RarityLocalKeys[] = { "rarity_common", "rarity_uncommon", "rarity_rare", "rarity_elite", "rarity_hero", "rarity_epic",
        "rarity_legend", "rarity_myth" };
    return grade >= 1 && static_cast<std::size_t>(grade) <= std::size(RarityLocalKeys) ? Text(RarityLocalKeys[grade - 1]) : "";
}

double SpiritUtils::GetSlotStatNumericValue(const StatRow* row, double value)
{
    return row ? (row->statStartValue + row->statReinforceValue.GetValue(value)) * GetSpiritGradeWeight(GetSpiritGradeByProbValue(value)) : 0;
}
std::string SpiritUtils::FormatSlotStatValue(const StatRow& row, double value)
{
    return ValueUtils::GetDisplayValue(value, row.statReinforceValue.IsPerType());
}

// --- the slots --------------------------------------------------------------------------------------------------------

std::vector<const StatRow*> SpiritUtils::GetStatRows(SpiritType spiritType, int grade)
{
    std::vector<const StatRow*> rows;
    for (const StatRow* row : MetaSpiritStatLevelUtils::GetInfos(spiritType))
        if (row->grade == grade)
            rows.push_back(row);
    std::ranges::stable_sort(rows, {}, &StatRow::slot);
    return rows;
}
SpiritStatInfo& SpiritUtils::GetOrCreateSlotInfo(int slotIndex, SpiritType spiritType)
{
    return SpiritStatInfoManager::Instance()->FindOrAdd(spiritType, slotIndex);
}
int SpiritUtils::GetSlotStatLevel(SpiritType spiritType, int slotIndex)
{
    const SpiritStatInfo* record = SpiritStatInfoManager::Instance()->Find(spiritType, slotIndex);
    return record ? record->spiritStatLevel.Get() : 0;
}
bool SpiritUtils::IsLocked(SpiritType spiritType, int slotIndex)
{
    const SpiritStatInfo* record = SpiritStatInfoManager::Instance()->Find(spiritType, slotIndex);
    return record && record->is_lock;
}

bool SpiritUtils::CreateMissingSlots(SpiritType spiritType)
{
    bool isAnyMissing = false;
    const int grade = GetSpiritLevel(spiritType);
    for (const StatRow* row : GetStatRows(spiritType, grade))
        if (!SpiritStatInfoManager::Instance()->Find(spiritType, row->slot)) {
            GetOrCreateSlotInfo(row->slot, spiritType).spiritLevel = grade;
            isAnyMissing = true;
        }
    return isAnyMissing;
}

static bool IsMax(const StatRow* row)
{
    const double most = GetRandomSpiritProbMaxValue();
    return most > 0 && SpiritStatInfoManager::Instance()->Find(row->spiritType, row->slot)
        && GetSlotStatNumericValue(row, GetSlotStatLevel(row->spiritType, row->slot)) >= GetSlotStatNumericValue(row, most);
}
bool SpiritUtils::IsAllSlotsStatMax(SpiritType spiritType, int grade)
{
    const auto rows = GetStatRows(spiritType, grade);
    return !rows.empty() && std::ranges::all_of(rows, &IsMax);
}
static bool IsAllSlotsLocked(SpiritType spiritType, int grade)
{
    const auto rows = SpiritUtils::GetStatRows(spiritType, grade);
    return !rows.empty() && std::ranges::all_of(rows, [](const auto* row) { return SpiritUtils::IsLocked(row->spiritType, row->slot); });
}
bool SpiritUtils::HasOpenLegend(SpiritType spiritType)
{
    constexpr int legend = 7;
    return std::ranges::any_of(SpiritStatInfoManager::Instance()->CurrServerInfos(), [spiritType](const auto& entry) {
        const SpiritStatInfo& slot = *entry.second;
        return slot.spiritType == spiritType && !slot.is_lock && GetSpiritGradeByProbValue(slot.spiritStatLevel) >= legend;
    });
}

// --- one try ----------------------------------------------------------------------------------------------------------

TryCheck SpiritUtils::CanTry(SpiritType spiritType)
{
    const int grade = GetSpiritLevel(spiritType);
    const LevelRow* row = FindMetaLevelInfo(spiritType, grade);
    if (!row)
        return TryCheck::NoRow;
    if (IsLastStatGrade(spiritType, grade)) {
        if (IsAllSlotsStatMax(spiritType, grade))
            return TryCheck::Full;
        if (IsAllSlotsLocked(spiritType, grade)) // the price would change nothing
            return TryCheck::AllLocked;
    }
    return ItemUtils::HasItem(row->priceItemId, row->priceValue) ? TryCheck::Allowed : TryCheck::TooDear;
}

static void DrawOpenSlots(SpiritType spiritType, int grade)
{
    for (const StatRow* row : GetStatRows(spiritType, grade)) {
        SpiritStatInfo& slot = GetOrCreateSlotInfo(row->slot, spiritType);
        if (slot.is_lock)
            continue;
        slot.spiritLevel = grade;
        slot.spiritStatLevel = static_cast<int>(GetRandomSpiritProbValue());
        if (IsMax(row)) {
            slot.spiritStatLevel = static_cast<int>(GetRandomSpiritProbMaxValue());
            slot.is_lock = true;
        }
    }
}

static void BeginGrade(SpiritType spiritType, int grade)
{
    for (const StatRow* row : GetStatRows(spiritType, grade)) {
        SpiritStatInfo& slot = GetOrCreateSlotInfo(row->slot, spiritType);
        slot.spiritLevel = grade;
        slot.spiritStatLevel = 0;
        slot.is_lock = false;
    }
}

TryResult SpiritUtils::Try(SpiritType spiritType)
{
    SpiritLevelInfo& spirit = GetOrCreateLevelInfo(spiritType);
    const int grade = spirit.spiritLevel;
    const LevelRow* row = FindMetaLevelInfo(spiritType, grade);
    ItemUtils::AddItemWithEvent(row->priceItemId, -row->priceValue);

    TryResult result{ .failures = spirit.spiritFailCount };
    const bool isSuccess = ChanceOf(row, result.failures) > RandomUtils::Range(0, 100);
    result.isGradeUp = isSuccess && !IsLastStatGrade(spiritType, grade);
    spirit.spiritFailCount = isSuccess ? 0 : result.failures + 1;
    if (result.isGradeUp) {
        spirit.spiritLevel = grade + 1;
        BeginGrade(spiritType, grade + 1);
    } else
        DrawOpenSlots(spiritType, grade);
    spirit.spiritProb = GetGradeUpChance(spiritType);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshSpirit);
    return result;
}

// --- what his dew is good for -----------------------------------------------------------------------------------------

bool SpiritUtils::IsWorthLocking(SpiritType spiritType, int slotIndex)
{
    constexpr int elite = 4;
    return !IsLocked(spiritType, slotIndex) && GetSpiritGradeByProbValue(GetSlotStatLevel(spiritType, slotIndex)) >= elite;
}

static int FindGradeInReach(SpiritType spiritType)
{
    constexpr double tries = 3; // that a grade takes, with those for better stats
    int grade = GetSpiritLevel(spiritType);
    const LevelRow* row = FindMetaLevelInfo(spiritType, grade);
    double purse = row ? ItemUtils::GetItemAmount(row->priceItemId) : 0;
    while (row && !IsLastStatGrade(spiritType, grade) && (purse -= tries * row->priceValue) >= 0)
        row = FindMetaLevelInfo(spiritType, ++grade);
    return grade;
}

PlayerStatUtils::StatChanges SpiritUtils::ExpectChanges(SpiritType spiritType)
{
    if (!ContentsLockUtils::CanEnterContents(GetLockId(spiritType)) || CanTry(spiritType) != TryCheck::Allowed)
        return {};
    const int grade = GetSpiritLevel(spiritType), reached = FindGradeInReach(spiritType);
    const auto present = GetStatRows(spiritType, grade);
    const auto drawn = [](const StatRow* row) { return GetSlotStatLevel(row->spiritType, row->slot); };
    const bool staysThere = reached == grade, isLast = IsLastStatGrade(spiritType, reached);
    const auto price = [&](int at) { return FindMetaLevelInfo(spiritType, at)->priceValue; };
    if (staysThere && !isLast && std::ranges::any_of(present, drawn)
        && !ItemUtils::HasItem(FindMetaLevelInfo(spiritType, grade)->priceItemId, price(grade) + price(grade + 1)))
        return {};                                                                                  // a success would take it, and he couldn't draw again
    const double usual = (isLast ? 0.75 : staysThere ? 0.5 : 0.65) * GetRandomSpiritProbMaxValue(); // of what he keeps; the more he can draw, the better
    const auto isKept = [&](const StatRow* row) {
        return staysThere && (isLast ? drawn(row) > usual : IsLocked(spiritType, row->slot) || IsWorthLocking(spiritType, row->slot));
    };
    PlayerStatUtils::StatChanges changes;
    for (const StatRow* row : present)
        changes[row->statId] -= GetSlotStatNumericValue(row, drawn(row));
    for (const StatRow* row : GetStatRows(spiritType, reached))
        changes[row->statId] += GetSlotStatNumericValue(row, isKept(row) ? drawn(row) : usual);
    return changes;
}

std::optional<SpiritType> SpiritUtils::FindToRaise(SpiritType present)
{
    return BestOf(std::array{ SpiritType::Mountain, SpiritType::DarkAltar }, [present](SpiritType type) {
        const PlayerStatUtils::StatChanges changes = ExpectChanges(type);
        return PlayerStatUtils::CompareCombatPoint(&changes, nullptr) * (type == present ? 2 : 1);
    });
}

void SpiritUtils::ApplyValuesToPlayerStat()
{
    for (const auto& [key, slot] : SpiritStatInfoManager::Instance()->CurrServerInfos())
        for (const StatRow* row : MetaSpiritStatLevelUtils::GetInfos(slot->spiritType))
            if (row->grade == slot->spiritLevel && row->slot == slot->slotIndex) {
                PlayerStatUtils::AddStat(row->statId, GetSlotStatNumericValue(row, slot->spiritStatLevel));
                break;
            }
}

#include "mastery/SpiritUtils.h"
#include "data/GameConstantUtils.h"
#include "data/ValueUtils.h"
#include "engine/FirstOf.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/RandomUtils.h"
#include "player/ContentsLockUtils.h"
#include "player/ItemUtils.h"
#include "quests/Ways.h"
#include <algorithm>
#include <array>
#include <cmath>
#include <map>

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

static double GetDew(SpiritType spiritType) { return ItemUtils::GetItemAmount(FindFirstMetaLevelInfo(spiritType)->priceItemId); }
static int CountTries(const LevelRow& row, double dew)
{
    constexpr double many = 30; // one of them succeeds
    return static_cast<int>(std::min(dew / row.priceValue, many));
}

// What a slot is likely to hold after so many failures, if he locks what is better than the rest of them would bring.
static double ExpectDraw(int failures)
{
    const double most = GetRandomSpiritProbMaxValue();
    double drawn = 0;
    for (; failures > 0; failures--)
        drawn = (most + drawn * drawn / most) / 2;
    return drawn;
}

bool SpiritUtils::IsToKeep(SpiritType spiritType, int slotIndex)
{
    const LevelRow* row = FindMetaLevelInfo(spiritType, GetSpiritLevel(spiritType));
    return row && GetSlotStatLevel(spiritType, slotIndex) > ExpectDraw(CountTries(*row, GetDew(spiritType)));
}

namespace {
// How strong his dew is likely to make him if he spends it on a spirit as long as that helps.
class Outlook {
public:
    explicit Outlook(SpiritType spiritType) : spiritType(spiritType), present(GetSpiritLevel(spiritType)) {}

    double Expect(int grade, double dew)
    {
        const auto [known, isNew] = expected.try_emplace({ grade, dew });
        if (!isNew)
            return known->second;
        const LevelRow* row = FindMetaLevelInfo(spiritType, grade);
        int failures = row ? CountTries(*row, dew) : 0;
        double best = GetStrength(grade, failures);
        if (!IsLastStatGrade(spiritType, grade))
            while (failures-- > 0) { // from the last try back to the first
                const double chance = std::min(ChanceOf(row, failures + (grade == present ? GetSpiritFailCount(spiritType) : 0)) / 100, 1.0);
                const double ofTry = chance * Expect(grade + 1, dew - (failures + 1) * row->priceValue) + (1 - chance) * best;
                best = std::max(ofTry, GetStrength(grade, failures));
            }
        return known->second = best;
    }

private:
    double GetStrength(int grade, int failures)
    {
        const auto [known, isNew] = strengths.try_emplace({ grade, failures });
        if (!isNew)
            return known->second;
        const auto drawn = [this](const StatRow* row) { return GetSlotStatLevel(spiritType, row->slot); };
        PlayerStatUtils::StatChanges changes;
        for (const StatRow* row : GetStatRows(spiritType, present))
            changes[row->statId] -= GetSlotStatNumericValue(row, drawn(row));
        for (const StatRow* row : GetStatRows(spiritType, grade))
            changes[row->statId] += GetSlotStatNumericValue(row, std::max<double>(grade == present ? drawn(row) : 0, ExpectDraw(failures)));
        return known->second = PlayerStatUtils::CompareCombatPoint(&changes, nullptr);
    }

    SpiritType spiritType;
    int present;                                       // its grade
    std::map<std::pair<int, double>, double> expected; // by grade and dew
    std::map<std::pair<int, int>, double> strengths;   // by grade and failures there
};
}

double SpiritUtils::ExpectGain(SpiritType spiritType)
{
    if (!ContentsLockUtils::CanEnterContents(GetLockId(spiritType)))
        return 1;
    return Outlook(spiritType).Expect(GetSpiritLevel(spiritType), GetDew(spiritType)) / PlayerStatUtils::CompareCombatPoint(nullptr, nullptr);
}

std::optional<SpiritType> SpiritUtils::FindToRaise()
{
    return BestOf(std::array{ SpiritType::Mountain, SpiritType::DarkAltar }, [](SpiritType type) {
        const double gain = ExpectGain(type);
        return gain >= Ways::any ? gain : 0;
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

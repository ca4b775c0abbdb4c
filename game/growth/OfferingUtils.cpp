#include "growth/OfferingUtils.h"
#include "battle/PlayerStatUtils.h"
#include "battle/StatKeyUtils.h"
#include "framework/EventUtils.h"
#include "framework/RedDotUtils.h"
#include "player/ContentsLockUtils.h"
#include "player/ItemUtils.h"
#include <algorithm>

SERVER_TABLE(OfferingInfoManager)
static const StatSources::Fill source{ StatStep::Offering, &OfferingUtils::ApplyOfferingValuesToPlayerStat };
static const RedDotSources::Fill redDot{ RedDotSource::Offering, &OfferingUtils::RefreshRedDots };
static const ItemWatchers::Fill watcher{ ItemWatcher::Offering,
    +[](Name dataId, double) {
        if (dataId == ItemUtils::ITEM_ID_OFFERING_ENHANCE)
            OfferingUtils::RefreshRedDots();
    } };

static const auto& AllTracks() { return EnumValues<OfferingType>(); }

const MetaOfferingInfo* OfferingUtils::FindMetaInfo(OfferingType offeringType, int grade)
{
    const auto rows = MetaInfoManager::metaOfferingInfoLists.Find(offeringType);
    return grade >= 0 && grade < static_cast<int>(rows.Count()) ? rows[grade] : nullptr;
}
const MetaOfferingInfo* OfferingUtils::FindCurrentInfo(OfferingType offeringType) { return FindMetaInfo(offeringType, GetOfferingGrade(offeringType)); }

int OfferingUtils::GetOfferingGrade(OfferingType offeringType) { return GetOfferingGradeAndLevel(offeringType).first; }
std::pair<int, int> OfferingUtils::GetOfferingGradeAndLevel(OfferingType offeringType)
{
    const OfferingInfo* record = OfferingInfoManager::Instance()->Find(offeringType);
    return record ? std::pair(record->grade.Get(), record->level.Get()) : std::pair(0, 0);
}

int OfferingUtils::GetGradeSum()
{
    int sum = 0;
    for (const auto& [type, record] : OfferingInfoManager::Instance()->CurrServerInfos())
        sum += record->grade;
    return sum;
}

bool OfferingUtils::IsMaxGradeAndMaxLevel(OfferingType offeringType)
{
    const auto rows = MetaInfoManager::metaOfferingInfoLists.Find(offeringType);
    return rows.Count() > 0 && GetOfferingGrade(offeringType) >= rows[rows.Count() - 1]->grade;
}

std::pair<Name, double> OfferingUtils::GetRequireLevelUpPriceItemInfo(OfferingType offeringType)
{
    const auto [grade, level] = GetOfferingGradeAndLevel(offeringType);
    const MetaOfferingInfo* row = FindMetaInfo(offeringType, grade);
    return row ? std::pair(row->levelUpPriceItemId, row->levelUpPriceReinforceData.GetValue(level)) : std::pair(Name(), 0.0);
}

OfferingUtils::LevelUpCheck OfferingUtils::CanLevelUp(OfferingType offeringType)
{
    if (IsMaxGradeAndMaxLevel(offeringType))
        return LastGrade;
    if (!FindCurrentInfo(offeringType))
        return NoRow;
    const auto [item, amount] = GetRequireLevelUpPriceItemInfo(offeringType);
    return ItemUtils::HasItem(item, amount) ? Allowed : TooDear;
}

bool OfferingUtils::LevelUp(OfferingType offeringType)
{
    if (CanLevelUp(offeringType) != Allowed)
        return false;
    const auto [item, amount] = GetRequireLevelUpPriceItemInfo(offeringType);
    ItemUtils::AddItemWithEvent(item, -amount);

    const MetaOfferingInfo* row = FindCurrentInfo(offeringType);
    OfferingInfo& record = OfferingInfoManager::Instance()->FindOrAdd(offeringType);
    ++record.level;
    if (row->levelUpStatReinforceData.IsMaxLevel(record.level.Get())) {
        record.level = 0;
        ++record.grade;
    }
    RefreshRedDots();
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshOffering);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
    return true;
}

void OfferingUtils::RefreshRedDots()
{
    RedDotUtils::ChangeValue(RedDotUtils::OFFERING_ANY,
        ContentsLockUtils::CanEnterContents("CharacterTraining_Offering")
            && std::ranges::any_of(AllTracks(), [](const auto& track) { return CanLevelUp(track.second) == Allowed; }));
}

static constexpr const char* gainColor = "#86EBBD";

std::string OfferingUtils::GetCurGradeStatText(OfferingType offeringType)
{
    const MetaOfferingInfo* row = FindCurrentInfo(offeringType);
    return row ? StatKeyUtils::GetDescList(row->gradeStatIds, row->gradeStatValues, gainColor) : "";
}

std::pair<std::string, std::string> OfferingUtils::GetCurLevelStatText(OfferingType offeringType)
{
    const auto [grade, level] = GetOfferingGradeAndLevel(offeringType);
    const MetaOfferingInfo* row = FindMetaInfo(offeringType, grade);
    if (!row)
        return {};
    const ReinforceData& value = row->levelUpStatReinforceData;
    return { StatKeyUtils::GetDescWithParam(row->levelUpStatId, value.GetValue(level), gainColor),
        IsMaxGradeAndMaxLevel(offeringType) ? "" : StatKeyUtils::GetDescValueWithParam(row->levelUpStatId, value.GetValue(level + 1), gainColor) };
}

void OfferingUtils::ApplyOfferingValuesToPlayerStat()
{
    for (const auto& [name, track] : AllTracks()) {
        const auto [grade, level] = GetOfferingGradeAndLevel(track);
        if (const MetaOfferingInfo* row = FindMetaInfo(track, grade)) {
            PlayerStatUtils::AddStats(row->gradeStatIds, row->gradeStatValues);
            PlayerStatUtils::AddStat(row->levelUpStatId, row->levelUpStatReinforceData.GetValue(level));
        }
    }
}

#include "growth/AlchemyUtils.h"
#include "battle/PlayerStatUtils.h"
#include "framework/EventUtils.h"
#include "framework/RandomUtils.h"
#include "framework/RedDotUtils.h"
#include "player/ContentsLockUtils.h"
#include "player/ItemUtils.h"
#include <algorithm>
#include <limits>

SERVER_TABLE(AlchemyInfoManager)
static const StatSources::Fill source{ StatStep::Alchemy, &AlchemyUtils::ApplyValuesToPlayerStat };
static const RedDotSources::Fill redDot{ RedDotSource::Alchemy, &AlchemyUtils::RefreshRedDot };
static const ItemWatchers::Fill watcher{ ItemWatcher::Alchemy,
    +[](Name dataId, double) {
        if (dataId == AlchemyUtils::GetLevelUpPriceId())
            AlchemyUtils::RefreshRedDot();
    } };

namespace {
using Grade = MetaAlchemyGradeInfo;
constexpr double cantBeBought = std::numeric_limits<double>::max();

// The last grade that the level reaches. Grades stand in the order of their levels.
std::size_t GradesReached(int level)
{
    std::size_t count = 0;
    for (const Grade* grade : MetaInfoManager::metaAlchemyGradeInfos) {
        if (grade->levelsum > level)
            break;
        count++;
    }
    return count;
}
const Grade* GradeAt(std::size_t place)
{
    return place < MetaInfoManager::metaAlchemyGradeInfos.Count() ? MetaInfoManager::metaAlchemyGradeInfos[place] : nullptr;
}
int Capacity() { return AlchemyUtils::GetTotalMaxLevel() - AlchemyUtils::GetTotalLevel(); }
}

int AlchemyUtils::GetLevel(int id)
{
    const AlchemyInfo* record = AlchemyInfoManager::Instance()->Find(id);
    return record ? record->level.Get() : 0;
}
int AlchemyUtils::GetTotalLevel()
{
    int sum = 0;
    for (const auto& [id, record] : AlchemyInfoManager::Instance()->CurrServerInfos())
        sum += record->level;
    return sum;
}
int AlchemyUtils::GetTotalMaxLevel()
{
    int sum = 0;
    for (const MetaAlchemyInfo* row : MetaInfoManager::metaAlchemyInfos)
        sum += static_cast<int>(row->statReinforceData.maxLv);
    return sum;
}
bool AlchemyUtils::IsMaxLevel(const MetaAlchemyInfo* row) { return row && row->statReinforceData.maxLv <= GetLevel(row->id); }
double AlchemyUtils::GetMaxLevel(const MetaAlchemyInfo* row) { return row ? row->statReinforceData.maxLv : 0; }
double AlchemyUtils::GetStatValue(const MetaAlchemyInfo* row) { return row ? row->statReinforceData.GetValue(GetLevel(row->id)) : 0; }

const Grade* AlchemyUtils::GetCurrentGradeInfo() { return GradeAt(GradesReached(GetTotalLevel()) - 1); }
const Grade* AlchemyUtils::GetNextGradeInfo() { return GradeAt(GradesReached(GetTotalLevel())); }
Name AlchemyUtils::GetLevelUpPriceId() { return GetCurrentGradeInfo() ? GetCurrentGradeInfo()->priceId : Name(); }

double AlchemyUtils::CalcTotalLevelUpCost(int count)
{
    int level = GetTotalLevel();
    std::size_t next = GradesReached(level);
    if (next == 0)
        return cantBeBought;
    double cost = 0;
    while (count > 0) {
        const int inGrade = GradeAt(next) ? std::min(count, GradeAt(next)->levelsum - level) : count;
        cost += inGrade * GradeAt(next - 1)->priceValue;
        level += inGrade;
        count -= inGrade;
        next++;
    }
    return cost;
}

AlchemyUtils::LevelUpCheck AlchemyUtils::CanLevelUp(int count)
{
    if (Capacity() < count)
        return Full;
    return ItemUtils::HasItem(GetLevelUpPriceId(), CalcTotalLevelUpCost(count)) ? Allowed : TooDear;
}

int AlchemyUtils::GetMaxAffordableLevelUpCount(int bound)
{
    const Name priceId = GetLevelUpPriceId();
    int low = 0, high = priceId ? std::min(bound, Capacity()) : 0;
    while (low < high) {
        const int middle = (low + high + 1) / 2;
        if (CalcTotalLevelUpCost(middle) <= ItemUtils::GetItemAmount(priceId))
            low = middle;
        else
            high = middle - 1;
    }
    return std::max(low, 0);
}

std::vector<const MetaAlchemyInfo*> AlchemyUtils::LevelUp(int count)
{
    std::vector<const MetaAlchemyInfo*> raised;
    if (CanLevelUp(count) != Allowed)
        return raised;
    ItemUtils::AddItemWithEvent(GetLevelUpPriceId(), -CalcTotalLevelUpCost(count));
    while (static_cast<int>(raised.size()) < count) {
        std::vector<const MetaAlchemyInfo*> open;
        for (const MetaAlchemyInfo* row : MetaInfoManager::metaAlchemyInfos)
            if (!IsMaxLevel(row))
                open.push_back(row);
        const MetaAlchemyInfo* row = RandomUtils::PeekRandom(open);
        ++AlchemyInfoManager::Instance()->FindOrAdd(row->id).level;
        raised.push_back(row);
    }
    RefreshRedDot();
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshAlchemyInfo);
    return raised;
}

void AlchemyUtils::RefreshRedDot()
{
    RedDotUtils::ChangeValue(RedDotUtils::ALCHEMY_ANY, ContentsLockUtils::CanEnterContents("CharacterTraining_PurifyBlood") && CanLevelUp(1) == Allowed);
}

void AlchemyUtils::ApplyValuesToPlayerStat()
{
    for (const MetaAlchemyInfo* row : MetaInfoManager::metaAlchemyInfos)
        if (GetLevel(row->id) > 0)
            PlayerStatUtils::AddStat(row->statId, GetStatValue(row));
    if (const Grade* grade = GetCurrentGradeInfo())
        PlayerStatUtils::AddStats(grade->gradeStatIds, grade->gradeStatValues);
}

#include "growth/BookUtils.h"
#include "battle/EnemyUtils.h"
#include "battle/PlayerStatUtils.h"
#include "battle/StageManager.h"
#include "battle/StageUtils.h"
#include "data/StageTables.h"
#include "engine/Context.h"
#include "equipment/EquipUtils.h"
#include "framework/EventUtils.h"
#include "framework/RedDotUtils.h"
#include "player/Deeds.h"
#include "player/QuestGoals.h"
#include <algorithm>
#include <unordered_map>

using Row = BookUtils::Row;

SERVER_TABLE(BookInfoManager)
SERVER_TABLE(BookMissionInfoManager)
static const StatSources::Fill source{ StatStep::Book, &BookUtils::ApplyBookValuesToPlayerStat };
static const RedDotSources::Fill redDot{ RedDotSource::Book, &BookUtils::RefreshRedDot };
static const QuestGoals::Fill goal{ GuideQuestType::bookActivate, +[](const MetaGuideQuestInfo&) { return BookUtils::GetTotalLevel() > 0 ? 1.0 : 0.0; } };

// --- entries ----------------------------------------------------------------------------------------------------------

std::vector<const Row*> BookUtils::GetEntries(BookType type)
{
    std::vector<const Row*> entries;
    for (std::size_t i = 0; i < MetaInfoManager::CachedMetaBookInfos.Count(); i++)
        if (const Row* first = MetaInfoManager::CachedMetaBookInfos[i][0]; first->bookType == type)
            entries.push_back(first);
    return entries;
}

int BookUtils::GetBookLevel(int bookId)
{
    const BookInfo* record = BookInfoManager::Instance()->Find(bookId);
    return record ? record->level.Get() : 0;
}
int BookUtils::GetTotalLevel()
{
    int sum = 0;
    for (const auto& [id, record] : BookInfoManager::Instance()->CurrServerInfos())
        sum += record->level;
    return sum;
}
static int HighestLevel(int bookId) { return static_cast<int>(MetaInfoManager::CachedMetaBookInfos.Find(bookId).Count()); }
bool BookUtils::IsMaxLevel(int bookId) { return GetBookLevel(bookId) >= HighestLevel(bookId); }

const Row* BookUtils::FindBookCurrentLevelInfo(int bookId)
{
    const auto rows = MetaInfoManager::CachedMetaBookInfos.Find(bookId);
    return rows.Count() > 0 ? rows[std::min<std::size_t>(GetBookLevel(bookId), rows.Count() - 1)] : nullptr;
}

static double ValueAt(const Row& row, std::size_t place)
{
    const bool isShare = place < row.perTypes.size() && ReinforceData::IsPerType(row.perTypes[place]);
    return place < row.statValues.size() ? row.statValues[place] * (isShare ? 0.01 : 1) : 0;
}

double BookUtils::GetStatValue(int bookId, StatId statId, int level)
{
    const auto rows = MetaInfoManager::CachedMetaBookInfos.Find(bookId);
    if (level <= 0 || rows.Count() == 0)
        return 0;
    const Row& row = *rows[std::min<std::size_t>(level, rows.Count()) - 1];
    const auto found = std::ranges::find(row.statIds, statId);
    return found == row.statIds.end() ? 0 : ValueAt(row, found - row.statIds.begin());
}

// --- levels -----------------------------------------------------------------------------------------------------------

int BookUtils::GetAwakeLevel(Name equipmentId)
{
    const MetaEquipmentInfo* row = EquipUtils::FindEquipmentInfo(equipmentId);
    return row && EquipUtils::IsOwnEquipment(*row) ? static_cast<int>(EquipUtils::GetEquipmentAwakeLevel(*row)) : -1;
}

bool BookUtils::CanLevelUp(const Row& row)
{
    if (IsMaxLevel(row.id))
        return false;
    if (row.bookType == BookType::MonsterKill)
        return std::ranges::all_of(row.setIds, [&](Name themeId) {
            const MetaEnemyThemeInfo* theme = EnemyUtils::FindEnemyThemeInfo(themeId);
            return theme && GetBookMissionProgress(theme->id) >= row.requireAmount;
        });
    const bool isAhead = row.requireBookId != -1 && GetBookLevel(row.id) >= GetBookLevel(row.requireBookId);
    return !isAhead && std::ranges::all_of(row.setIds, [&](Name equipment) { return GetAwakeLevel(equipment) >= std::max(row.requireAmount, 0); });
}
bool BookUtils::CanOwn(const Row& row) { return BookInfoManager::Instance()->Find(row.id) || CanLevelUp(row); }

bool BookUtils::AddBookLevel(const Row* row)
{
    if (!row || !CanLevelUp(*row))
        return false;
    ++BookInfoManager::Instance()->FindOrAdd(row->id).level;
    EventUtils::TriggerEventListener(EventName::RefreshGuideQuest);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
    RefreshRedDot();
    return true;
}

// --- kills ------------------------------------------------------------------------------------------------------------

namespace {
struct KillBook {
    std::unordered_map<Name, const Row*> entryOf; // the first that a look belongs to
    std::size_t chaptersReached = 0;              // an entry counts while its level is below this

    KillBook()
    {
        for (const Row* entry : BookUtils::GetEntries(BookType::MonsterKill))
            for (const Name theme : entry->setIds)
                entryOf.try_emplace(theme, entry);
    }
};

// The road opens the book's levels chapter by chapter.
void ResetCachedChapterLimit()
{
    std::vector<int> limits;
    for (const Row* row : MetaInfoManager::metaBookInfos)
        if (row->bookType == BookType::MonsterKill && row->chapterLimit <= StageUtils::GetCurrentStageLevel())
            limits.push_back(row->chapterLimit);
    std::ranges::sort(limits);
    const auto repeated = std::ranges::unique(limits);
    State<KillBook>().chaptersReached = repeated.begin() - limits.begin();
}
const FightStarts::Fill newStage{ FightStart::Book, &ResetCachedChapterLimit };

void CountKill(int, Name themeId, double)
{
    const KillBook& book = State<KillBook>();
    const auto found = book.entryOf.find(themeId);
    const MetaEnemyThemeInfo* theme = EnemyUtils::FindEnemyThemeInfo(themeId);
    if (!theme || found == book.entryOf.end() || BookUtils::GetBookLevel(found->second->id) >= static_cast<int>(book.chaptersReached))
        return;
    ++BookMissionInfoManager::Instance()->FindOrAdd(theme->id).progress;
    if (!RedDotUtils::GetValue(RedDotUtils::BOOK_MONSTER_KILL) && BookUtils::CanLevelUp(*BookUtils::FindBookCurrentLevelInfo(found->second->id)))
        RedDotUtils::ChangeValue(RedDotUtils::BOOK_MONSTER_KILL, true);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshBookMonsterKill);
}
const DeedTable counted{ DeedCounter::Book, &CountKill, { { Deed::EnemyKilled, "" } } };
}

double BookUtils::GetBookMissionProgress(int enemyThemeId)
{
    const BookMissionInfo* record = BookMissionInfoManager::Instance()->Find(enemyThemeId);
    return record ? record->progress.Get() : 0;
}

// --- for others -------------------------------------------------------------------------------------------------------

void BookUtils::RefreshRedDot()
{
    constexpr std::pair<BookType, std::string_view> dots[] = { { BookType::Equip, RedDotUtils::BOOK_EQUIPMENT },
        { BookType::Equip2, RedDotUtils::BOOK_EQUIPMENT2 }, { BookType::MonsterKill, RedDotUtils::BOOK_MONSTER_KILL } };
    for (const auto& [type, dot] : dots)
        RedDotUtils::ChangeValue(dot, std::ranges::any_of(GetEntries(type), [](const Row* entry) { return CanLevelUp(*FindBookCurrentLevelInfo(entry->id)); }));
}

void BookUtils::ApplyBookValuesToPlayerStat()
{
    for (const auto& [key, record] : BookInfoManager::Instance()->CurrServerInfos()) {
        const auto rows = MetaInfoManager::CachedMetaBookInfos.Find(record->book_id);
        if (record->level <= 0 || rows.Count() == 0)
            continue;
        const Row& row = *rows[std::min<std::size_t>(record->level.Get(), rows.Count()) - 1];
        for (std::size_t i = 0; i < std::min(row.statIds.size(), row.statValues.size()); i++)
            PlayerStatUtils::AddStat(row.statIds[i], ValueAt(row, i));
    }
}

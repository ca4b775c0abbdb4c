#pragma once
#include "data/GrowthTables.h"
#include "player/ServerManager.h"

class BookInfo : public ServerInfo {
public:
    int book_id = 0;
    Saved<int> level;
    FIELDS(ServerInfo, book_id, level)
};
class BookInfoManager : public ServerManager<BookInfoManager, BookInfo, &BookInfo::book_id> {};
// How many enemies of a look have fallen.
class BookMissionInfo : public ServerInfo {
public:
    int enemyId = 0; // of the look's row
    Saved<double> progress;
    FIELDS(ServerInfo, enemyId, progress)
};
class BookMissionInfoManager : public ServerManager<BookMissionInfoManager, BookMissionInfo, &BookMissionInfo::enemyId> {};

// The collection book. Each entry rises level by level when all of its set have got so far: equipment by its awakening, enemies by how
// many have fallen. An entry's row is that of its next level.
namespace BookUtils {
using Row = MetaBookInfo;
std::vector<const Row*> GetEntries(BookType type); // the first row of each, in the table's order
int GetBookLevel(int bookId);
int GetTotalLevel();
bool IsMaxLevel(int bookId);
const Row* FindBookCurrentLevelInfo(int bookId);
double GetStatValue(int bookId, StatId statId, int level); // a share for kinds in percent

bool CanLevelUp(const Row& row);   // of the entry, whatever its kind
bool CanOwn(const Row& row);       // it is taken already, or could be
bool AddBookLevel(const Row* row); // false when it can't rise
double GetBookMissionProgress(int enemyThemeId);
int GetAwakeLevel(Name equipmentId); // -1: not owned

void RefreshRedDot();
void ApplyBookValuesToPlayerStat();
}

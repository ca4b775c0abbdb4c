#pragma once
#include "data/ShopTables.h"
#include "player/ServerManager.h"

class AdBuffInfo : public ServerInfo {
public:
    int adBuffId = 0;
    Saved<int> level;
    Saved<DateTime> lastAdShowTime;
    FIELDS(ServerInfo, adBuffId, level, lastAdShowTime)
};
class AdBuffInfoManager : public ServerManager<AdBuffInfoManager, AdBuffInfo, &AdBuffInfo::adBuffId> {};

// An advert keeps a blessing up for an hour, and so many of them raise its level. Without adverts all are up for good, and an hour
// after the last one another counts.
namespace AdBuffUtils {
using Row = MetaAdBuffInfo;

int GetLevel(const Row* row);
double GetBuffValue(const Row* row);
bool IsBuffActive(const Row* row);
bool IsBuffAnyOn();
bool IsMissed(const Row* row); // it has run out, or would help him clearly; who never had any misses none
DateTime GetEndTime(const Row* row);
void WatchAd(const Row* row); // nothing happens while it is up

double GetLevelUpPrice(const Row* row); // in the views that the item stands for
bool IsMaxLevel(const Row* row);
bool CanLevelUp(const Row* row);
void LevelUp(const Row* row);

void StartAdBuff();                  // when the game begins: those that are up will end
void LoopAdBuffItem(const Row* row); // once for each, however often it is called
void ApplyBuffValuesToPlayerStat();
}

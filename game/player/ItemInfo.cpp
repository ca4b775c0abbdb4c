#include "player/ItemInfo.h"

SERVER_TABLE(ItemManager)
SERVER_TABLE(ContentsTimerManager)

void ContentsTimerManager::Refreshed()
{
    if (ContentsTimerInfo* timer = First())
        timer->isChangedValue = true;
}

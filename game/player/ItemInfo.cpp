#include "player/ItemInfo.h"
#include "network/NetworkAPI.h"

SERVER_TABLE(ItemManager)
SERVER_TABLE(ContentsTimerManager)

std::string ContentsTimerManager::KeyOf(const ContentsTimerInfo&) { return State<NetworkSession>().playerId; }

void ContentsTimerManager::Refreshed()
{
    if (ContentsTimerInfo* timer = First())
        timer->isChangedValue = true;
}

#include "player/ItemInfo.h"

SERVER_TABLE(ItemManager)
SERVER_TABLE(ContentsTimerManager)

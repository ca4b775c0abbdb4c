#include "player/ItemInfo.h"

SERVER_TABLE(ItemManager)

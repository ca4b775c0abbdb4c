#include "dungeons/PlayerPresetInfo.h"

SERVER_TABLE(PlayerPresetInfoManager)

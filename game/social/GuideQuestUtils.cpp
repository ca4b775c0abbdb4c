#include "social/GuideQuestUtils.h"
#include "engine/DeveloperCommand.h"

bool GuideQuestUtils::IsReceivedGuideQuest(int) { return NotBuilt("GuideQuestUtils::IsReceivedGuideQuest"), true; }

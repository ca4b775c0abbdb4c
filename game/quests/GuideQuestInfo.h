#pragma once
#include "player/ServerManager.h"

// What was counted for a guide quest while it was the present one.
class GuideQuestProgressInfo : public ServerInfo {
public:
    int questId = 0;
    Saved<double> progress;
    FIELDS(ServerInfo, questId, progress)
};
class GuideQuestProgressInfoManager : public ServerManager<GuideQuestProgressInfoManager, GuideQuestProgressInfo, &GuideQuestProgressInfo::questId> {};

// There is one for each guide quest whose reward was taken.
class GuideQuestReceiveInfo : public ServerInfo {
public:
    int questId = 0;
    FIELDS(ServerInfo, questId)
};
class GuideQuestReceiveInfoManager : public ServerManager<GuideQuestReceiveInfoManager, GuideQuestReceiveInfo, &GuideQuestReceiveInfo::questId> {};

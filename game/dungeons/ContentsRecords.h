#pragma once
#include "data/ContentsTables.h"
#include "player/ServerManager.h"

// How far the player is: in a dungeon with stages,
class ContentsStageInfo : public ServerInfo {
public:
    int contentsId = 0;
    Saved<int> stage;       // that he plays next
    Saved<int> clear_stage; // the highest one he has cleared
    FIELDS(ServerInfo, contentsId, stage, clear_stage)
};
class ContentsStageInfoManager : public ServerManager<ContentsStageInfoManager, ContentsStageInfo, &ContentsStageInfo::contentsId> {};

// in a tower,
class ContentsTowerInfo : public ServerInfo {
public:
    ContentsTowerType towerType{};
    Saved<int> floor = 1;   // that he plays next
    Saved<int> clear_floor; // the highest one he has cleared
    FIELDS(ServerInfo, towerType, floor, clear_floor)
};
class ContentsTowerInfoManager : public ServerManager<ContentsTowerInfoManager, ContentsTowerInfo, &ContentsTowerInfo::towerType> {};

// and in the abyss of an element. Its stages count from 0.
class ContentsAbyssInfo : public ServerInfo {
public:
    ElementType elementType{};
    Saved<int> stage = -1;     // the highest one of this week; -1: none yet
    Saved<int> maxClearRecord; // the highest one ever
    FIELDS(ServerInfo, elementType, stage, maxClearRecord)
};
class ContentsAbyssInfoManager : public ServerManager<ContentsAbyssInfoManager, ContentsAbyssInfo, &ContentsAbyssInfo::elementType> {};

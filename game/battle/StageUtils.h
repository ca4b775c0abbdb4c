#pragma once
#include "data/StageTables.h"
#include <span>
#include <string>

// The road: all its stages in a row, by their level from 1. Whatever is asked beyond its ends gets the first or the last one.
namespace StageUtils {
void Init(); // lays the road out anew; happens by itself whenever the tables have been loaded

const MetaStageInfo* GetMetaStageInfo(int level); // null only while there are no tables
std::span<const MetaStageInfo> GetMetaStageInfos(int chapter);

int GetCurrentStageLevel();     // that the hero fights on
int GetCurrentStageHighLevel(); // the highest that he has reached
bool CanEnterStage(const MetaStageInfo* stage);

std::string GetStageSimpleString(int level); // "12-5"
std::string GetStageMoveString(int level);   // "Chapter 12 Stage 5"
std::string GetChapterString(int chapter);   // "Chapter 12"
std::string GetStageString(int stage);       // "Stage 5"
}

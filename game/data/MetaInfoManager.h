#pragma once
#include "engine/FeatureCalls.h"
#include "engine/Task.h"
#include <string>
#include <unordered_map>
#include <vector>

class MetaTableBase;

// Loads the static tables. The containers that find their rows stand beside the row classes, such as
// MetaInfoManager::metaItemInfos in ItemTables.h.
namespace MetaInfoManager {
using TableTexts = std::unordered_map<std::string, std::string>; // by table name

// What the start-up has downloaded or kept, until Init has read it.
TableTexts& GameData();

// Both read while the frames go on.
Task<> LocalizingInit(); // the texts alone, so that the game can speak
Task<> Init();           // all other tables, behind the loading indicator; fails with the first mistake

// All or nothing: throws at the first text that is no JSON, row that cannot be used or key that repeats. A table without
// a text, or with one that is no list, is empty and costs a line in the log.
void Load(const std::vector<const MetaTableBase*>& tables, const TableTexts& texts);

// For the server, tools and tests: the tables that the build has made. They are read once; all runs share the rows.
void LoadContent();
TableTexts ReadContent();

// For what a feature works out of the tables and keeps: run after each load.
enum class TableUser { Stages, Count };
using TablesLoaded = FeatureCalls<TableUser, void()>;
}

#pragma once
#include <string>
#include <unordered_map>
#include <vector>

class MetaTableBase;

// Loads the static tables. The containers that find their rows stand beside the row classes, such as
// MetaInfoManager::metaItemInfos in ItemTables.h.
namespace MetaInfoManager {
using TableTexts = std::unordered_map<std::string, std::string>; // by table name

// All or nothing: throws at the first text that is no JSON, row that cannot be used or key that repeats. A table without
// a text, or with one that is no list, is empty and costs a line in the log.
void Load(const std::vector<const MetaTableBase*>& tables, const TableTexts& texts);
}

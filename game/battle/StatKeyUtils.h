#pragma once
#include "data/StatId.h"
#include <string>

struct MetaStatKeyInfo;

// Stats in the player's words: "Attack +12.5%". A stat without a row gives the empty text. A colour ("#FFD700") is that of the
// value.
namespace StatKeyUtils {
const MetaStatKeyInfo* FindMetaInfo(StatId statId);
std::string GetDescName(StatId statId);
std::string GetDescValueWithParam(StatId statId, double value, const std::string& valueColor = {}); // the value alone
std::string GetDescWithParam(StatId statId, double value, const std::string& valueColor = {});
std::string GetDescWithParam(StatId statId, const std::string& displayValue, const std::string& valueColor = {});
}

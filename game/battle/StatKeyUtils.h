#pragma once
#include "data/StatId.h"
#include <span>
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
std::string GetDamageReduction(double defence); // the share of damage that it keeps away, in percent: "50"
std::string GetDescList(std::span<const StatId> statIds, std::span<const double> values, const std::string& valueColor = {}); // "Attack +5, Health +2%"
}

#include "battle/StatKeyUtils.h"
#include "data/HeroTables.h"
#include "data/TextUtils.h"
#include "data/ValueUtils.h"
#include "engine/Format.h"
#include "framework/LocalUtils.h"
#include "framework/StringUtils.h"

const MetaStatKeyInfo* StatKeyUtils::FindMetaInfo(StatId statId) { return statId ? MetaInfoManager::metaStatKeyDictionary.Find(statId) : nullptr; }

std::string StatKeyUtils::GetDescName(StatId statId)
{
    const MetaStatKeyInfo* row = FindMetaInfo(statId);
    return row ? Text(row->descId) : "";
}

static std::string ValueText(const MetaStatKeyInfo& row, double value) { return ValueUtils::GetDisplayValue(value, ReinforceData::IsPerType(row.perType)); }

// Alone, only a coloured share has its sign.
std::string StatKeyUtils::GetDescValueWithParam(StatId statId, double value, const std::string& valueColor)
{
    const MetaStatKeyInfo* row = FindMetaInfo(statId);
    if (!row)
        return "";
    const bool hasSign = !StringUtils::IsNullOrEmpty(valueColor) && ReinforceData::IsPerType(row->perType);
    return TextUtils::Colored((hasSign ? "+" : "") + ValueText(*row, value), valueColor);
}

std::string StatKeyUtils::GetDescWithParam(StatId statId, double value, const std::string& valueColor)
{
    const MetaStatKeyInfo* row = FindMetaInfo(statId);
    return row ? GetDescWithParam(statId, ValueText(*row, value), valueColor) : "";
}

std::string StatKeyUtils::GetDescWithParam(StatId statId, const std::string& displayValue, const std::string& valueColor)
{
    return FindMetaInfo(statId) ? GetDescName(statId) + " " + TextUtils::Colored("+" + displayValue, valueColor) : "";
}

std::string StatKeyUtils::GetDamageReduction(double defence) { return FormatNumber((1 - 1 / (defence / 100 + 1)) * 100, "0.##"); }

std::string StatKeyUtils::GetDescList(std::span<const StatId> statIds, std::span<const double> values, const std::string& valueColor)
{
    std::string text;
    for (std::size_t i = 0; i < std::min(statIds.size(), values.size()); i++)
        if (const std::string desc = GetDescWithParam(statIds[i], values[i], valueColor); !desc.empty())
            text.append(text.empty() ? "" : ", ").append(desc);
    return text;
}

#include "battle/DpsUtils.h"
#include "engine/Context.h"
#include "engine/DeveloperCommand.h"
#include "engine/Json.h"

namespace {
struct DamageMeter {
    std::vector<DpsUtils::Source> sources; // a few dozen at most: walking them is quicker than a dictionary
};

bool IsNone(Name dataId)
{
    static const Name null = "null", Null = "Null";
    return dataId.IsEmpty() || dataId == null || dataId == Null;
}

CountValuePair* Find(AttackMethod attackMethod, Name dataId)
{
    for (auto& source : State<DamageMeter>().sources)
        if (source.dataId == dataId && source.attackMethod == attackMethod)
            return &source.pair;
    return nullptr;
}

CountValuePair& FindOrAdd(AttackMethod attackMethod, Name dataId)
{
    if (CountValuePair* known = Find(attackMethod, dataId))
        return *known;
    return State<DamageMeter>().sources.emplace_back(DpsUtils::Source{ attackMethod, dataId, {} }).pair;
}
}

void DpsUtils::AddDps(AttackMethod attackMethod, Name dataId, double value)
{
    if (!IsNone(dataId))
        FindOrAdd(attackMethod, dataId).value += value;
}

void DpsUtils::AddCount(AttackMethod attackMethod, Name dataId, int count)
{
    if (!IsNone(dataId))
        FindOrAdd(attackMethod, dataId).count += count;
}

CountValuePair DpsUtils::GetCountValuePair(AttackMethod attackMethod, Name dataId)
{
    const CountValuePair* known = Find(attackMethod, dataId);
    return known ? *known : CountValuePair{};
}

const std::vector<DpsUtils::Source>& DpsUtils::Sources() { return State<DamageMeter>().sources; }
void DpsUtils::ResetDps() { State<DamageMeter>().sources.clear(); }

static const DeveloperCommand meterCommand{ "meter", "the rows of the damage meter",
    [](const Arguments&) {
        Json rows = Json::EmptyArray();
        for (const auto& [attackMethod, dataId, pair] : DpsUtils::Sources())
            rows.Add(Json::Object{ { "attackMethod", EnumName(attackMethod) }, { "dataId", dataId.Text() }, { "uses", pair.count }, { "damage", pair.value } });
        return rows.Text();
    } };

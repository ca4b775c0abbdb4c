#include "server/Limits.h"
#include <algorithm>

using namespace GameServer;

static bool IsUsual(const Json& value)
{
    const auto isUsual = [](const auto& member) { return member.first.size() <= Limits::names && IsUsual(member.second); };
    return value.IsObject() ? value.Count() <= Limits::members && std::ranges::all_of(value.Members(), isUsual)
         : value.IsArray()  ? value.Count() <= Limits::rows && std::ranges::all_of(value.Items(), &IsUsual)
                            : value.Plain().size() <= Limits::text;
}

bool Limits::AreKept(const Json& fields)
{
    std::size_t changed = 0;
    for (const auto& [name, value] : fields.Members()) {
        if (value.Items().size() > list)
            return false;
        changed += value["serverData"].Count();
    }
    return changed <= rows && IsUsual(fields);
}

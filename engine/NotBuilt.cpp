#include "engine/NotBuilt.h"
#include "engine/DeveloperCommand.h"
#include "engine/Log.h"
#include <set>

static std::set<std::string_view>& Names()
{
    static std::set<std::string_view> names;
    return names;
}
void detail::RegisterNotBuilt(const char* name) { Names().insert(name); }
void detail::LogNotBuilt(const char* name) { Log::InfoOnce("[NotBuilt] " + std::string(name)); }

static const DeveloperCommand notBuilt{ "notbuilt", "lists the operations that are called but not built yet", [](const Arguments&) {
    std::string list;
    for (const std::string_view name : Names())
        list += (list.empty() ? "" : "\n") + std::string(name);
    return list;
} };

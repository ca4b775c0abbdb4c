#include "engine/Settings.h"
#include <cstdlib>

std::string Setting(const char* variable, std::string otherwise)
{
    const char* value = std::getenv(variable);
    return value && *value ? value : otherwise;
}

#pragma once
#include <string>

// What a deployment decides, an address or a key: an environment variable, and what serves on one machine without it.
std::string Setting(const char* variable, std::string otherwise);

#pragma once
#include <string>
#include <vector>

// Colours, font sizes and frames that a feature's template names itself, a line each with file and line. Taken from styles.xml
// and the shared blocks instead, they keep all screens alike.
std::vector<std::string> FindOwnLooks();

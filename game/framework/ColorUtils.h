#pragma once
#include "engine/Geometry.h"
#include <string>
#include <string_view>

// Colours as tables and texts write them: "#RRGGBB" or "#RRGGBBAA", also with "0x" or nothing in front.
namespace ColorUtils {
Color HexToColor(std::string_view hex); // throws for what has no six hexadecimal digits
std::string ColorToHex(Color color);    // always with eight digits
std::string Color32ToHex(Color32 color);
Color GetCharacterLevelColor(int level); // brighter every five levels, up to 20
}

#pragma once
#include "data/ReinforceData.h"
#include <span>
#include <string>
#include <string_view>

namespace TextUtils {
// Fills the tags of a description: "(#p01)" with what parameter 1 is worth at the level, "(#np01)" at the next one. A text with a
// tag that nobody can read stays as it is.
std::string GetParamDesc(const std::string& desc, std::span<const ReinforceData> parameters, double level, std::string_view valueColor = {});
std::string Colored(const std::string& text, std::string_view color); // "#0DB179"; none: as it is
inline constexpr std::string_view ON_PAPER = "#7E4E0E";               // for a value in a text
}

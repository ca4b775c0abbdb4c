#pragma once
#include <string>
#include <string_view>
#include <vector>

// For messages about a wrong name: "; did you mean priceText?" with the closest of the known ones, or an empty text when
// none is close.
std::string DidYouMean(std::string_view wrong, const std::vector<std::string_view>& known);

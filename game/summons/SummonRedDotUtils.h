#pragma once

namespace SummonRedDotUtils {
void RefreshRedDot(); // what can be summoned or claimed on each page, and the shop's dot above them
}

#include "conquest/RankUtils.h"
#include "engine/DeveloperCommand.h"

void RankUtils::UpdateRankScore(const std::string&, double) { NotBuilt("RankUtils::UpdateRankScore"); }

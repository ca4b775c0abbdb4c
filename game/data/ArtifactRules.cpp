#include "data/ArtifactRules.h"
#include "data/EquipmentTables.h"
#include "engine/FirstOf.h"
#include <algorithm>

int ArtifactRules::ComputeMakeLevel(int makeLevelExp)
{
    int reached = 0, highest = 0; // the lowest level that this experience doesn't end, and the last there is
    for (const MetaArtifactLevelInfo* row : MetaInfoManager::metaArtifactLevelInfos) {
        highest = std::max(highest, row->level);
        if (row->require_exp > makeLevelExp && (reached == 0 || row->level < reached))
            reached = row->level;
    }
    return reached > 0 ? reached : std::max(highest, 1);
}

double ArtifactRules::ComputeShards(int artifactId, int rarity)
{
    constexpr int grades = 4; // of each tier
    const MetaArtifactInfo* row = FirstOf(MetaInfoManager::metaArtifactInfos, artifactId, &MetaArtifactInfo::id);
    const auto tier = static_cast<std::size_t>(rarity / grades);
    return row && tier < row->disassembleTierValues.size() ? row->disassembleTierValues[tier] : 0;
}

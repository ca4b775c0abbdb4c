#include "growth/CharacterUtils.h"
#include "battle/PlayerStatUtils.h"
#include "data/HeroTables.h"
#include "engine/DeveloperCommand.h"

static const StatSources::Fill source{ StatStep::Training, &CharacterUtils::ApplyStatValuesToPlayerStat };

double CharacterUtils::GetStatLevel(const MetaCharacterStatInfo*) { return NotBuilt("CharacterUtils::GetStatLevel"), 0; }

void CharacterUtils::ApplyStatValuesToPlayerStat()
{
    for (const MetaCharacterStatInfo* row : MetaInfoManager::metaCharacterStatInfos)
        PlayerStatUtils::AddStat(row->statId, row->statReinforceData.GetValue(GetStatLevel(row)));
}

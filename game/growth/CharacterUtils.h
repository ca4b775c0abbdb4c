#pragma once

struct MetaCharacterStatInfo;

// The stats that the hero trains, level by level.
namespace CharacterUtils {
double GetStatLevel(const MetaCharacterStatInfo* row); // 0: never trained
void ApplyStatValuesToPlayerStat();                    // also what a stat is worth before any training
}

#pragma once

// What client and server must reckon alike, from the same rows.
namespace ArtifactRules {
int ComputeMakeLevel(int makeLevelExp);           // that decides how good the next one can become
double ComputeShards(int artifactId, int rarity); // that one gives when it is taken apart
}

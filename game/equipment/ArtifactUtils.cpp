#include "equipment/ArtifactUtils.h"
#include "engine/DeveloperCommand.h"

int ArtifactUtils::GetReservedMakeCount() { return NotBuilt("ArtifactUtils::GetReservedMakeCount"), 0; }
int ArtifactUtils::GetCompletedMakeCount() { return NotBuilt("ArtifactUtils::GetCompletedMakeCount"), 0; }
float ArtifactUtils::GetElapsedMakeTime() { return NotBuilt("ArtifactUtils::GetElapsedMakeTime"), 0.0f; }

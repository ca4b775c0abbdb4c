#include "equipment/ArtifactUtils.h"
#include "engine/DeveloperCommand.h"

int ArtifactUtils::GetReservedMakeCount() { return NotBuilt("ArtifactUtils::GetReservedMakeCount"), 0; }

#include "growth/CollectionUtils.h"
#include "engine/DeveloperCommand.h"

void CollectionUtils::AcquirePieces(int, int) { NotBuilt("CollectionUtils::AcquirePieces"); }

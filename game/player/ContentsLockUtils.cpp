#include "player/ContentsLockUtils.h"
#include "engine/DeveloperCommand.h"

bool ContentsLockUtils::CanEnterContents(Name) { return NotBuilt("ContentsLockUtils::CanEnterContents"), false; }

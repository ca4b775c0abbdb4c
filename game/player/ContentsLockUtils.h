#pragma once
#include "engine/Name.h"

// Which parts of the game the player has opened.
namespace ContentsLockUtils {
bool CanEnterContents(Name dataId);
}

#pragma once
#include "engine/Task.h"

// Reviews in the store.
namespace ReviewUtils {
Task<> RequestReview(); // the player has said yes: the server sends him a present, and the store opens
}

#pragma once
#include "engine/Task.h"
struct StageMovePopup { static Task<> CreatePopup(int) { co_return; } };

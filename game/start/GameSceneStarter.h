#pragma once
#include "engine/Task.h"

// From the program's start to the title screen: the server's tables, the player's language, then the sign-in.
namespace GameSceneStarter {
Task<> Start();
Task<> ChangeLoginLayer(); // once the tables' texts are there
}

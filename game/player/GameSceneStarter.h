#pragma once

// From the program's start to the title screen: the server's tables, the language, then the sign-in.
namespace GameSceneStarter {
void Start();
}

#include "battle/PlayerSpawn.h"
#include "battle/StageManager.h"
#include "player/LoadingLayer.h"

// The fight's part of a game that begins.
static const StartSteps::Fill hero{ StartStep::Hero, +[]() -> Task<> { PlayerUtils::SpawnPlayer(); co_return; } };
static const StartSteps::Fill stage{ StartStep::Stage, +[]() -> Task<> { co_await StageManager::Instance()->ChangeCurrentStageWithGameStart(); } };

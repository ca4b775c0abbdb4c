#include "battle/EnemyUtils.h"
#include "battle/MapUtils.h"
#include "battle/PlayerSpawn.h"
#include "battle/StageClearPopup.h"
#include "battle/StageManager.h"
#include "battle/StageUtils.h"
#include "player/PlayerUtils.h"
#include "start/GameStart.h"
#include "start/LoadingLayer.h"

// The fight's part of a game that is loaded and begins.
static const LoadSteps::Fill enemies{ LoadStep::Enemies,
    +[]() -> Task<> {
        EnemyUtils::CachingAllEnemyInfo();
        // While the rest is loaded.
        MapUtils::KeepLooks(EnemyUtils::ComputeEnemyMapId(StageUtils::GetCurrentStageLevel())).Forget();
        co_await PopupManager::PreloadAsync(StageClearPopup::kind.path); // its first showing is in the middle of the fight
    } };
static const StartSteps::Fill hero{ StartStep::Hero,
    +[]() -> Task<> {
        MapUtils::ChangeMapFromStage(StageUtils::GetCurrentStageLevel()); // his fight begins a frame later: both at once would stop the picture
        PlayerUtils::SpawnPlayer();
        co_return;
    } };
static const StartSteps::Fill stage{ StartStep::Stage, +[]() -> Task<> { co_await StageManager::Instance()->ChangeCurrentStageWithGameStart(); } };

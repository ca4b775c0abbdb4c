#include "app/DirectStart.h"
#include "battle/PlayerSpawn.h"
#include "battle/PlayerStatUtils.h"
#include "battle/StageManager.h"
#include "data/GlobalValueUtils.h"
#include "data/MetaInfoManager.h"
#include "engine/DeveloperCommand.h"
#include "framework/GameUtils.h"
#include "framework/LocalUtils.h"
#include "framework/ObjectPoolManager.h"
#include "framework/SettingUtils.h"
#include "player/ContentsTimerUtils.h"
#include "player/PlayerUtils.h"
#include "start/GameStart.h"
#include "start/IntroLayer.h"
#include "start/LoadingLayer.h"
#include "start/PrologueLayer.h"

void StartDirectly()
{
    MetaInfoManager::LoadContent();
    GameUtils::SetServerTime(DateTime::Of(2025, 6, 2, 12));
    LocalUtils::InitLanguageType();
    GlobalValueUtils::Init();
    SettingUtils::Init();
    PlayerUtils::PlayWithoutAccount();
    PlayerUtils::Init();
    ContentsTimerUtils::SetContentsInitTime();
    LayerManager::Instance()->ChangeLayer(MainLayer::FILE_PATH).Forget();
    RunSteps<LoadSteps>(LoadStep::GuideQuest, LoadStep::GuideQuest).Forget();
    RunSteps<StartSteps>(StartStep::MainScreen, StartStep::Buttons).Forget();
    PlayerStatUtils::ApplyTotalStats();
    PlayerUtils::SpawnPlayer();
    StageManager::Instance()->ChangeCurrentStageWithGameStart().Forget();
}

// What a new player sees before his first stage.
static void ShowAlone(void (*open)())
{
    if (!LayerManager::Instance()->IsOn<MainLayer, PrologueLayer, IntroLayer>()) // loading would go on below
        throw std::runtime_error("Only once the game runs");
    PopupManager::Instance()->PopupAllDestroy();
    StageManager::Instance()->Object().Destroy();
    ObjectPoolManager::Instance()->ClearAllObjectPool();
    open();
}
static const DeveloperCommand prologue{ "prologue", "the comic that a new player sees, and all that follows",
    [](const Arguments&) { ShowAlone([] { PrologueLayer::ChangeLayer().Forget(); }); } };
static const DeveloperCommand intro{ "intro", "the staged fight before the first stage, and all that follows",
    [](const Arguments&) { ShowAlone([] { IntroLayer::ChangeLayer().Forget(); }); } };

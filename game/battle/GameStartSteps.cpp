#include "battle/EnemyUtils.h"
#include "battle/OfflineRewardPopup.h"
#include "battle/PlayerSpawn.h"
#include "battle/StageClearPopup.h"
#include "battle/StageManager.h"
#include "battle/StageUtils.h"
#include "dungeons/ContentsFailPopup.h"
#include "hud/MainUI_ContentsInfoPopup.h"
#include "player/GainItemPopup.h"
#include "player/LoadingLayer.h"
#include "player/PlayerUtils.h"

// The fight's part of a game that is loaded and begins.
static const LoadSteps::Fill enemies{ LoadStep::Enemies, +[]() -> Task<> { EnemyUtils::CachingAllEnemyInfo(); co_return; } };
static const LoadSteps::Fill screens{ LoadStep::Screens, +[]() -> Task<> {
    for (const PopupKind* kind : { &MainUI_ContentsInfoPopup::kind, &BossAppearPopup::kind, &StageClearPopup::kind, &ContentsFailPopup::kind, &GainItemPopup::kind })
        co_await PopupManager::PreloadAsync(kind->path);
} };
static const StartSteps::Fill hero{ StartStep::Hero, +[]() -> Task<> { PlayerUtils::SpawnPlayer(); co_return; } };
static const StartSteps::Fill stage{ StartStep::Stage, +[]() -> Task<> { co_await StageManager::Instance()->ChangeCurrentStageWithGameStart(); } };

static const Fill canFindEnemy{ canFindOfflineEnemy, +[] { return StageUtils::GetMetaStageInfo(StageUtils::GetCurrentStageHighLevel()) != nullptr; } };
// The game begins once the player has seen it.
static const Fill offerReward{ offerOfflineReward, +[]() -> Task<> {
    const Ref<OfflineRewardPopup> popup = co_await OfflineRewardPopup::CreatePopup();
    co_await GameTime::Until([popup] { return !popup || !popup->Object().IsActive(); });
} };

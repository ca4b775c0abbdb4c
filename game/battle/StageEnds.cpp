#include "battle/EnemyGenerator.h"
#include "battle/PlayerController.h"
#include "battle/StageClearPopup.h"
#include "battle/StageManager.h"
#include "battle/StageUtils.h"
#include "data/GlobalValueUtils.h"
#include "framework/EventUtils.h"
#include "framework/ToastPopup.h"
#include "player/PlayerInfo.h"
#include "player/PlayerUtils.h"
#include "player/ServerSaveUtils.h"

static void StopPlayer()
{
    if (PlayerController* hero = State<PlayerValues>().playerController.Get())
        hero->SetIsStop(true);
}

void StageManager::Freeze()
{
    isEnding = true;
    StopPlayer();
    if (!curEnemyGenerator)
        return;
    curEnemyGenerator->StopSpawn();
    curEnemyGenerator->StopEnemies();
}

// --- the road ---------------------------------------------------------------------------------------------------------

void StageManager::ClearStage()
{
    PlayerInfo* player = PlayerUtils::CurrServerInfo();
    if (!player)
        return;
    isEnding = true;
    StopPlayer();
    StageClearPopup::CreatePopup(player->currentHighLevel).Forget();
    // The road's last stage can be fought again and again.
    player->currentHighLevel = StageUtils::GetMetaStageInfo(player->currentHighLevel + 1)->_level;
    player->currentStageLevel = player->currentHighLevel.Get();

    for (const EventName event : { EventName::RefreshGuideQuest, EventName::RefreshQuest })
        EventUtils::TriggerEventListener(event);
    StageClearedSteps::ForEach([](StageCleared, auto tell) { tell(); });
    BeginOnRoad({ .level = player->currentHighLevel, .delay = 2, .curtain = { .fadeDepth = UIUtils::DEPTH_10, .onFadeOut = [] {
        ServerSaveUtils::UpdateServerInfos("StageClear");
    } } });
}

void StageManager::FailStage(Fail fail)
{
    isEnding = true;
    StopPlayer();
    if (fail.isStageDown || fail.isPlayerDead)
        ToastPopup::CreatePopup(fail.isStageDown ? "stageClear_fail" : "characterDie_retreat").Forget();
    BeginOnRoad({ .level = std::max(StageUtils::GetCurrentStageLevel() - (fail.isStageDown ? 1 : 0), 1), .delay = fail.delay,
        .curtain = { .fadeDepth = UIUtils::DEPTH_10, .onFadeOut = [isShown = fail.isShowFailPopup] {
            GlobalValueUtils::SetStageBreak(false);
        } } });
}
LifeTask StageManager::FailContents(bool) { co_return; }

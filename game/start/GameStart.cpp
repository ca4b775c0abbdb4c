#include "start/GameStart.h"
#include "battle/BattlePointToastPopup.h"
#include "battle/PlayerStatUtils.h"
#include "battle/StageUtils.h"
#include "conquest/RankUtils.h"
#include "data/ContentsTables.h"
#include "dungeons/ContentsUtils.h"
#include "engine/Loop.h"
#include "events/EventContentUtils.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/PopupManager.h"
#include "framework/RandomUtils.h"
#include "guild/GuildUtils.h"
#include "missions/PostManager.h"
#include "player/PlayerUtils.h"
#include "player/ServerSaveUtils.h"
#include "start/LoadingLayer.h"
#include <malloc.h>

namespace {
// What the server may have decided meanwhile.
void OnAutoSaveSuccess(const NetworkReturnObject&)
{
    EventContentUtils::RefreshEventContent().Forget();
    PostManager::RefreshPostInfos(NetworkHelper::unseen).Forget();
    GuildUtils::LookForApplicants().Forget();
}

// For the whole run. While the game stands still, so does the wait.
Task<> AutoSaveLoop()
{
    while (!Loop::IsQuitting()) {
        co_await GameTime::Delay(RandomUtils::NextDouble(300, 600));
        Loop::Guard("GameUtils.AutoSaveLoop", [] { // an error costs one save, never those to come
            ServerSaveUtils::UpdateServerInfos("AutoSave", { .onSuccess = &OnAutoSaveSuccess });
            RankUtils::UpdateRankScore("RankWeeklyStageWaitInfo", StageUtils::GetCurrentStageHighLevel());
            RankUtils::UpdateRankScore("RankWeeklyNormalTowerWaitInfo", ContentsTowerUtils::GetCurFloor(ContentsTowerType::Normal));
        });
    }
}

const StartSteps::Fill mainLayer{ StartStep::MainLayer, +[]() -> Task<> { co_await MainLayer::ChangeLayer(); } };
const StartSteps::Fill autoSkill{ StartStep::AutoSkill,
    +[]() -> Task<> {
        PlayerUtils::SetAutoSkill(true);
        co_return;
    } };
const StartSteps::Fill player{ StartStep::Player,
    +[]() -> Task<> {
        PlayerUtils::Init();
        co_return;
    } };
const StartSteps::Fill stats{ StartStep::Stats,
    +[]() -> Task<> {
        PlayerStatUtils::ApplyTotalStats();
        co_return;
    } };
const StartSteps::Fill autoSave{ StartStep::AutoSave,
    +[]() -> Task<> {
        AutoSaveLoop().Forget();
        co_return;
    } };
const StartSteps::Fill strength{ StartStep::Strength,
    +[]() -> Task<> {
        BattlePointToastPopup::ResetCachedBattlePoint();
        PopupManager::Instance()->HidePopup<BattlePointToastPopup>();
        co_return;
    } };

// Loading takes much of it, and so does the first look at the fight.
Task<> GiveBackMemory()
{
    co_await GameTime::DelayReal(20);
    malloc_trim(0);
    mallopt(M_TRIM_THRESHOLD, 2 << 20); // from now on little lies free at the heap's end
}
}

Task<> GameUtils::GameStart()
{
    co_await RunSteps<StartSteps>(StartStep::MainLayer, StartStep::MainScreen);
    co_await GameTime::NextFrame(); // all at once would stop the picture
    co_await RunSteps<StartSteps>(StartStep::LeftMenu, StartStep::Buttons);
    co_await GameTime::NextFrame();
    co_await RunSteps<StartSteps>(StartStep::Costumes, StartStep::Pets);
    co_await GameTime::NextFrame();
    co_await RunSteps<StartSteps>(StartStep::Stage, StartStep::Tutorial);
    GiveBackMemory().Forget();
    EventUtils::TriggerEventListener(EventName::GameStarted);
}

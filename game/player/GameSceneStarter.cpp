#include "player/GameSceneStarter.h"
#include "data/MetaInfoManager.h"
#include "engine/Loop.h"
#include "framework/ConfirmPopup.h"
#include "framework/DynamicFallbackManager.h"
#include "framework/IndicatorPopup.h"
#include "framework/InputBlockers.h"
#include "framework/LocalUtils.h"
#include "framework/UIRoot.h"
#include "network/NetworkAPI.h"
#include "player/ContentsBlockUtils.h"
#include "player/GameDataCache.h"
#include "player/LoginLayer.h"

static Task<> LoadTables();

// Tables that can't be built are downloaded anew.
static Task<> ChangeLoginLayer()
{
    bool isBuilt = false;
    try {
        MetaInfoManager::LocalizingInit();
        co_await MetaInfoManager::Init();
        isBuilt = true;
    } catch (...) {
        Loop::LogCaught("GameSceneStarter");
    }
    if (!isBuilt) {
        GameDataCache::Forget();
        co_await ConfirmPopup::CreatePopup("game data download failed", [] { LoadTables().Forget(); }, {}, UIUtils::DEPTH_70);
        co_return;
    }
    LocalUtils::InitLanguageType();
    co_await LoginLayer::ChangeLayer();
}

static Task<> LoadTables()
{
    NetworkReturnObject description;
    co_await NetworkAPI::GetChartFiles([&](const NetworkReturnObject& reply) { description = reply; });
    if (co_await GameDataCache::OnSuccessGameDataInfo(description, [] { LoadTables().Forget(); }))
        co_await ChangeLoginLayer();
}

static Task<> Begin()
{
    GameTime::SetScale(1);
    for (int frame = 0; frame < 3; frame++) {
        if (UIRoot* root = State<Scene>().Find<UIRoot>())
            root->RefreshMatchWidthOrHeight();
        co_await GameTime::NextFrame();
    }
    ScreenBlockPopup::Preload();
    IndicatorPopup::Preload();
    DynamicFallbackManager::Instance();
    co_await DontShowIndicatorUtils::Create(); // the title screen releases it
    co_await GameTime::Delay(0.3);
    co_await ContentsBlockUtils::GetContentsBlockInfos();
    co_await LoadTables();
}

void GameSceneStarter::Start() { Begin().Forget(); }

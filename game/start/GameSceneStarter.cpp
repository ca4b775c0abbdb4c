#include "start/GameSceneStarter.h"
#include "data/MetaInfoManager.h"
#include "device/FirebaseInitializer.h"
#include "device/UserTrackingUtils.h"
#include "engine/Content.h"
#include "engine/FigureData.h"
#include "engine/Loop.h"
#include "framework/ConfirmPopup.h"
#include "framework/DynamicFallbackManager.h"
#include "framework/IndicatorPopup.h"
#include "framework/InputBlockers.h"
#include "framework/LocalUtils.h"
#include "framework/UIRoot.h"
#include "network/ConnectionScreens.h"
#include "network/NetworkAPI.h"
#include "player/ContentsBlockUtils.h"
#include "start/GameDataCache.h"
#include "start/LoginLayer.h"

static Task<> LoadTables()
{
    if (co_await ServerSaveUtils::RefreshGameData([] { LoadTables().Forget(); }))
        co_await GameSceneStarter::ChangeLoginLayer();
}

// Messages may be needed before the server's texts are there. The program brings its own along.
static Task<> SpeakAlready()
{
    if (auto texts = Content::ReadText("tables/LocalizingInfo.json")) {
        MetaInfoManager::GameData()["LocalizingInfo"] = std::move(*texts);
        co_await MetaInfoManager::LocalizingInit();
        MetaInfoManager::GameData().clear();
    }
    LocalUtils::InitLanguageType();
}

Task<> GameSceneStarter::Start()
{
    GameTime::SetScale(1);
    const auto hero = Assets::Load<FigureData>("figures/hero"); // before the first frame: the title shows him, and reading him takes its time
    FirebaseInitializer::InitializeFirebaseAsync().Forget();
    if (const Ref<UIRoot> root = State<Scene>().Find<UIRoot>())
        for (int frame = 0; frame < 3; frame++) { // until the window has its size
            root->RefreshMatchWidthOrHeight();
            co_await GameTime::NextFrame();
        }
    co_await TitleLayer::ChangeLayer();
    ScreenBlockPopup::Preload();
    IndicatorPopup::Preload();
    DynamicFallbackManager::Instance();
    co_await DontShowIndicatorUtils::Create(); // the title screen releases it
    co_await FirebaseInitializer::WaitUntilInitialized(10000);
    co_await GameTime::NextFrame();
    UserTrackingUtils::InitTrackSDK();
    co_await GameTime::NextFrame();
    co_await SpeakAlready();
    co_await GameTime::Delay(0.3);
    co_await ContentsBlockUtils::GetContentsBlockInfos();
    if (!IsEndTold()) // else the connection is lost
        co_await LoadTables();
}

// Tables that can't be used are downloaded anew.
Task<> GameSceneStarter::ChangeLoginLayer()
{
    bool isBuilt = false;
    try {
        co_await MetaInfoManager::LocalizingInit();
        co_await MetaInfoManager::Init();
        isBuilt = true;
    } catch (...) {
        Loop::LogCaught("GameSceneStarter");
    }
    if (!isBuilt) {
        ServerSaveUtils::ForgetGameData();
        co_await ConfirmPopup::CreatePopup("game data download failed", [] { LoadTables().Forget(); }, {}, UIUtils::DEPTH_70);
        co_return;
    }
    LocalUtils::InitLanguageType();
    co_await LoginLayer::ChangeLayer();
}

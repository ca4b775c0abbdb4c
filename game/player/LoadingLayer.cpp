#include "player/LoadingLayer.h"
#include "data/GlobalValueUtils.h"
#include "data/JsonUtils.h"
#include "data/MetaInfoManager.h"
#include "engine/Loop.h"
#include "engine/Template.h"
#include "framework/ConfirmPopup.h"
#include "framework/EndOfFrameManager.h"
#include "framework/EventUtils.h"
#include "framework/FadePopup.h"
#include "framework/GameUtils.h"
#include "framework/InputBlockers.h"
#include "framework/LocalUtils.h"
#include "framework/RandomUtils.h"
#include "framework/SettingUtils.h"
#include "network/NetworkAPI.h"
#include "network/PlayerTables.h"
#include "network/UpdateManager.h"
#include "player/ContentsBlockUtils.h"
#include "player/PlayerUtils.h"
#include "player/ServerManager.h"
#include "player/ServerSaveUtils.h"
#include "player/TosPopup.h"
#include "player/UserUtils.h"

COMPONENT(LoadingLayer)
COMPONENT(MainLayer)
static const NeededTemplates screens{ [] {
    return std::vector{ NeededTemplate::With<LoadingLayer>(LoadingLayer::FILE_PATH), NeededTemplate::With<MainLayer>(MainLayer::FILE_PATH) };
} };

namespace {
// The player reads why, and the program ends.
struct Refusal {
    std::string text;
    const char* tag;
};

// In front of all else: what keeps the indicator away lies there, too, and would take the tap.
void Refuse(const Refusal& refusal)
{
    NetworkHelper::LogConnectionIssue(std::string("LoadingLayer.EnterLayer.") + refusal.tag, "");
    ConfirmPopup::CreatePopup(refusal.text, [tag = refusal.tag] { NetworkHelper::QuitWithConnectionLog(std::string("LoadingLayer.") + tag); }, {}, UIUtils::DEPTH_70).Forget();
}

template<class Steps, class Step>
Task<> Run(Step first, Step last)
{
    for (int step = static_cast<int>(first); step <= static_cast<int>(last); step++)
        if (const auto operation = Steps::At(static_cast<Step>(step)))
            co_await operation();
}

// True when the server is open.
Task<bool> PassMaintenance()
{
    bool isOpen = false;
    const bool isAnswered = co_await NetworkAPI::GetMaintenanceInfo([&](const NetworkReturnObject& reply) {
        constexpr int open = 200;
        isOpen = reply.isSuccess && reply.code == open;
        if (!reply.isSuccess)
            Refuse({ "commonConnectFailDesc", "MaintenanceResponseFailed" });
        else if (!isOpen)
            for (const Json& row : reply.returnValue.Items()) {
                const char* column = LocalUtils::CurrLanguage() == SystemLanguage::Korean ? "maintenance_message"
                    : LocalUtils::IsGreaterChina() ? "maintenance_message_zhcht" : "maintenance_message_en";
                Refuse({ JsonUtils::GetString(row, column), "MaintenanceBlocked" });
            }
    });
    co_return isAnswered && isOpen;
}

// Whether the player may play, with his data at hand.
Task<bool> Enter()
{
    if (!co_await ContentsBlockUtils::GetContentsBlockInfos())
        co_return Refuse({ "commonConnectFailDesc", "ContentsBlockFailed" }), false;
    if (!co_await PassMaintenance())
        co_return false;
    PlayerUtils::InitLevelRequiredExpSum();
    co_await Run<LoadSteps>(LoadStep::LevelTables, LoadStep::Ads);
    if (!co_await GameUtils::InitServerTime(30))
        co_return Refuse({ "commonConnectFailDesc", "ServerTimeFailed" }), false;
    if (!UserUtils::GetTosConfirm())
        co_await TosPopup::CreatePopup();
    co_await GameTime::Until(&UserUtils::GetTosConfirm);
    co_await DontShowIndicatorUtils::Create();
    if (UserUtils::IsBlockUser()) {
        const UserAccountInfo& account = *UserUtils::AccountInfo();
        const std::int64_t days = std::max<std::int64_t>(account.block_end_date.DayNumber() - GameUtils::GetTime().DayNumber(), 1);
        co_return Refuse({ Format(LocalUtils::GetLocalText("blockUserDesc"), account.block_reason, days), "BlockUser" }), false;
    }
    if (!co_await NetworkAPI::GetAllDatas())
        co_return Refuse({ "error_get_all_datas", "GetAllDatasFailed" }), false;
    co_return true;
}

Task<> LoadRecords()
{
    for (const PlayerTable& table : PlayerTables())
        if (const ServerTableEntry* entry = ServerTableEntry::Find(table.name))
            entry->instance()->RefreshServerInfo();
    co_await Run<LoadSteps>(LoadStep::GuideQuest, LoadStep::SpecialShop);
    ServerSaveUtils::SetSaveable(true);
    ServerSaveUtils::UpdateServerInfos("LoadingLayer", { .isOfflineInfoSave = false });
    co_await Run<LoadSteps>(LoadStep::Guild, LoadStep::CollectionLogin);
    co_await DontShowIndicatorUtils::Hide();
    MetaInfoManager::GameData().clear();
    SettingUtils::Init();
    co_await Run<LoadSteps>(LoadStep::Settings, LoadStep::Settings);
}

// It outlives the layer, which the game's own layers replace on the way.
Task<> Load()
{
    try {
        if (!co_await Enter())
            co_return;
        const Ref<FadePopup> cover = co_await FadePopup::CreatePopup(UIUtils::DEPTH_50);
        co_await cover->FadeOut({ .duration = 0 });
        co_await LoadRecords();
        co_await GameTime::EndOfFrame();
        resetCachedBattlePoint();
        if (PlayerUtils::CanReceiveOfflineReward())
            co_await offerOfflineReward();
        ServerSaveUtils::SetOfflineSaveUnlock(true);
        GlobalValueUtils::Init();
        UpdateManager::Instance()->Init();
        co_await Run<LoadSteps>(LoadStep::Profile, LoadStep::AdBuffs);
        if (!PlayerUtils::IsPrologueClear() && playPrologue) {
            co_await playPrologue();
            cover->FadeIn().Forget();
            co_return;
        }
        co_await GameStart::Run();
        co_await cover->FadeIn();
        co_await Run<WelcomeSteps>(WelcomeStep::Attendance, WelcomeStep::Tutorial);
    } catch (...) {
        Loop::LogCaught("LoadingLayer");
        if (DontShowIndicatorUtils::GetIndicatorCount() > 0)
            DontShowIndicatorUtils::Hide().Forget();
        Refuse({ "commonConnectFailDesc", "Exception" });
    }
}

// Every five to ten minutes, for the whole run. An error costs one round.
Task<> AutoSaveLoop()
{
    for (;;) {
        co_await GameTime::Delay(RandomUtils::NextDouble(300, 600));
        Loop::Guard("AutoSave", [] { ServerSaveUtils::UpdateServerInfos("AutoSave"); });
    }
}

const StartSteps::Fill mainLayer{ StartStep::MainLayer, +[]() -> Task<> { co_await LayerManager::Instance()->ChangeLayer(MainLayer::FILE_PATH); } };
const StartSteps::Fill autoSkill{ StartStep::AutoSkill, +[]() -> Task<> { PlayerUtils::SetAutoSkill(true); co_return; } };
const StartSteps::Fill player{ StartStep::Player, +[]() -> Task<> { PlayerUtils::Init(); co_return; } };
const StartSteps::Fill stats{ StartStep::Stats, +[]() -> Task<> { applyTotalStats(); co_return; } };
const StartSteps::Fill autoSave{ StartStep::AutoSave, +[]() -> Task<> { AutoSaveLoop().Forget(); co_return; } };
const StartSteps::Fill strength{ StartStep::Strength, +[]() -> Task<> { resetCachedBattlePoint(); co_return; } };
}

void LoadingLayer::EnterLayer() { Load().Forget(); }

Task<> GameStart::Run()
{
    co_await ::Run<StartSteps>(StartStep::MainLayer, StartStep::Tutorial);
    EventUtils::TriggerEventListener(EventName::GameStarted);
}

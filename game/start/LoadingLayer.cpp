/*
 * Takes the player from the loading screen into the running game or, if he is new, into the
 * prologue. Enter asks the server whether he may play and fetches his data, Begin turns that data
 * into the game's state and starts the game, and Load holds both together and catches what they
 * throw. A check that fails shows its message through Refuse and returns false, which stops the
 * steps after it. The input is held back from the fetch in Enter until ServerInfoLoading is
 * through, so both have to keep the indicator's count in balance.
 */
#include "start/LoadingLayer.h"
#include "battle/BattlePointToastPopup.h"
#include "battle/OfflineRewardPopup.h"
#include "data/GameConstantUtils.h"
#include "data/GlobalValueUtils.h"
#include "data/JsonUtils.h"
#include "data/MetaInfoManager.h"
#include "engine/Loop.h"
#include "engine/Template.h"
#include "framework/ConfirmPopup.h"
#include "framework/FadePopup.h"
#include "framework/GameUtils.h"
#include "framework/InputBlockers.h"
#include "framework/LocalUtils.h"
#include "framework/SettingUtils.h"
#include "framework/SoundManager.h"
#include "network/ConnectionScreens.h"
#include "network/NetworkAPI.h"
#include "network/PlayerTables.h"
#include "network/SocialRequests.h"
#include "network/UpdateManager.h"
#include "player/ContentsBlockUtils.h"
#include "player/PlayerInfo.h"
#include "player/PlayerUtils.h"
#include "player/ServerManager.h"
#include "player/ServerSaveUtils.h"
#include "player/UserUtils.h"
#include "quests/GuideQuestUtils.h"
#include "shop/SpecialShopUtils.h"
#include "start/GameStart.h"
#include "start/PrologueLayer.h"
#include "start/ServerCheckInfo.h"
#include "start/TosPopup.h"

COMPONENT(LoadingLayer)
COMPONENT(MainLayer)
static const NeededTemplates screens{ [] {
    return std::vector{ NeededTemplate::With<LoadingLayer>(LoadingLayer::FILE_PATH), NeededTemplate::With<MainLayer>(MainLayer::FILE_PATH) };
} };

// --- may he play? ----------------------------------------------------------------------------------------------------

namespace {
constexpr const char* connectionLostText = "commonConnectFailDesc";

// The player reads why, and the program ends. Behind the message of a lost connection the game stands still already.
void Refuse(std::string text, const char* tag, const std::string& detail, std::string_view depth = UIUtils::DEPTH_70)
{
    // Logged in any case; the message is left out if the end has been told already. Refuse doesn't
    // wait for the player, so the caller has to stop by itself.
    NetworkHelper::LogConnectionIssue(std::string("LoadingLayer.EnterLayer.") + tag, detail);
    if (IsEndTold())
        return;
    ConfirmPopup::CreatePopup(std::move(text), [tag] { NetworkHelper::QuitWithConnectionLog(std::string("LoadingLayer.") + tag); }, {}, depth).Forget();
}

Task<bool> PassMaintenance()
{
    bool checkServerMaintenance = false, isAnswered = false;
    co_await NetworkAPI::GetMaintenanceInfo([&](const NetworkReturnObject& reply) {
        isAnswered = true;
        constexpr int open = 200;
        // Both have to be right: an answer that succeeded with a code other than 200 still keeps
        // him out.
        checkServerMaintenance = reply.isSuccess && reply.code == open;
        if (checkServerMaintenance)
            return;
        const std::string detail = "NRO : " + reply.ToString();
        // Without a row there is no maintenance text to show, so it counts as a lost connection.
        if (!reply.isSuccess || reply.returnValue.Count() == 0)
            return Refuse(connectionLostText, "MaintenanceResponseFailed", detail, UIUtils::DEPTH_40);
        for (const Json& row : reply.returnValue.Items())
            Refuse(ServerCheckInfo(row).maintenance_message, "MaintenanceBlocked", detail);
    });
    // The callback may not have run at all, and then nothing has told the player why it stops
    // here.
    if (!isAnswered)
        Refuse(connectionLostText, "MaintenanceResponseFailed", "no answer", UIUtils::DEPTH_40);
    co_return checkServerMaintenance;
}

Task<> AskForTerms()
{
    if (!UserUtils::GetTosConfirm())
        co_await TosPopup::CreatePopup();
    // Closing the window isn't consent: the loading stands here until the terms are confirmed. If
    // they were before, it goes on at once.
    co_await GameTime::Until(&UserUtils::GetTosConfirm);
}

Task<> AskForCoupons()
{
    co_await NetworkAPI::IsCouponOn([](const NetworkReturnObject& reply) {
        // A failed answer leaves the constants as they are and doesn't stop the loading.
        if (!reply.isSuccess || !reply.returnValue.IsObject())
            return;
        GameConstantUtils::FromServer() = { .Version = JsonUtils::GetString(reply.returnValue, "android_version"),
            .isiOSCouponOn = JsonUtils::GetBool(reply.returnValue, "isiOSCouponOn"),
            .isWebShop = JsonUtils::GetBool(reply.returnValue, "is_web_shop") };
    });
}

bool RefuseBlocked()
{
    if (!UserUtils::IsBlockUser())
        return false;
    const UserAccountInfo& account = *UserUtils::AccountInfo();
    const std::int64_t days = UserUtils::DaysOfBlock(account.block_end_date);
    // The two formats count differently: in the player's text {0} is the reason and {1} the days,
    // in the log it is the other way round.
    Refuse(Format(Text("blockUserDesc"), account.block_reason, days), "BlockUser", Format("remainDays : {0}, reason : {1}", days, account.block_reason));
    return true;
}

// True with his data at hand, and with the input held back.
Task<bool> Enter()
{
    // Refuse returns nothing, so the comma lets one line show the message and give back false.
    if (!co_await ContentsBlockUtils::GetContentsBlockInfos())
        co_return Refuse(connectionLostText, "ContentsBlockFailed", "GetContentsBlockInfos returned false", UIUtils::DEPTH_40), false;
    if (!co_await PassMaintenance())
        co_return false;
    PlayerUtils::InitLevelRequiredExpSum();
    if (!co_await GameUtils::InitServerTime(30))
        co_return Refuse(connectionLostText, "ServerTimeFailed", ""), false;
    co_await AskForTerms();
    co_await AskForCoupons();
    if (RefuseBlocked())
        co_return false;
    // On success it stays up; ServerInfoLoading takes it down when the data is in place.
    co_await DontShowIndicatorUtils::Create();
    if (co_await NetworkAPI::GetAllDatas())
        co_return true;
    co_await DontShowIndicatorUtils::Hide(); // or nobody could confirm
    Refuse("error_get_all_datas", "GetAllDatasFailed", "NetworkAPI.GetAllDatas returned false", UIUtils::DEPTH_40);
    co_return false;
}
}

// --- his data --------------------------------------------------------------------------------------------------------

void LoadingLayer::RefreshServerInfo()
{
    const auto run = [](TableStep step) {
        // A place that no feature has filled is passed over.
        if (const auto operation = TableSteps::At(step))
            operation();
    };
    for (const PlayerTable& table : PlayerTables()) {
        if (const ServerTableEntry* entry = ServerTableEntry::Find(table.name))
            entry->instance()->RefreshServerInfo();
        // These two run in the middle of the loop, right after their table and before the later
        // ones are read. Moving a table in PlayerTables moves them too.
        if (table.name == "User_EventBosstingInfo")
            run(TableStep::BoostingEvent);
        if (table.name == "User_EventCostumePassMissionReceiveInfo")
            run(TableStep::ArtifactStats);
    }
    run(TableStep::NewbieStageEvent);
}

Task<> LoadingLayer::PopupPreload()
{
    // 23 windows in five groups, one group a frame. Each name has to be registered, because what
    // Find returns is used unchecked.
    static const std::vector<std::string_view> groups[] = {
        { "CharacterTrainingPopup", "TacticsPopup", "EquipmentPopup" },
        { "ArtifactEquipInfoPopup", "PromotionResultPopup", "GainItemPopup", "SleepPopup" },
        { "ContentsPopup", "QuestLogPopup", "ShopPopup", "PostPopup" },
        { "BossAppearPopup", "ContentsClearPopup", "GuildRaidClearPopup", "ContentsFailPopup", "ConquestClearPopup", "SpecialShopPopup" },
        { "MainUI_StageInfoPopup", "MainUI_ContentsInfoPopup", "MainUI_TopInfoPopup", "MainUI_RightMenuPopup", "MainUI_ContentsDragonPlaceInfoPopup",
            "MainUI_ContentsAbyssInfoPopup" },
    };
    for (const auto& group : groups) {
        co_await GameTime::NextFrame(); // all at once, and on top of his records, would stop the picture
        // The windows open just to be built, so they should not be heard. If one throws, Load
        // turns the sound on again.
        SoundManager::Instance()->SetUISoundOn(false);
        std::vector<Task<Ref<CommonPopup>>> opening;
        for (const std::string_view name : group)
            opening.push_back(PopupRegistration::Find(name)->create());
        // The whole group is created before the first one is awaited; each is hidden as soon as it
        // is there.
        for (const auto& one : opening)
            PopupManager::Instance()->HidePopup((co_await one).Get(), { .isForceNotSave = true });
        SoundManager::Instance()->SetUISoundOn(true);
    }
}

namespace {
const LoadSteps::Fill preload{ LoadStep::Screens, &LoadingLayer::PopupPreload };
const LoadSteps::Fill globalValues{ LoadStep::GlobalValues,
    +[]() -> Task<> {
        GlobalValueUtils::Init();
        GuideQuestUtils::CheckGuideQuestException();
        co_return;
    } };
const LoadSteps::Fill connection{ LoadStep::Connection,
    +[]() -> Task<> {
        UpdateManager::Instance()->Init();
        co_return;
    } };

Task<> ServerInfoLoading()
{
    LoadingLayer::RefreshServerInfo();
    co_await RunSteps<LoadSteps>(LoadStep::GuideQuest, LoadStep::SpecialShop);
    // Not before the tables and the steps up to the special shop are through, or a save could send
    // half-filled records.
    ServerSaveUtils::SetSaveable(true);
    // Without the offline data: Begin has yet to offer the reward for his absence, and unlocks
    // that part afterwards.
    ServerSaveUtils::UpdateServerInfos("LoadingLayer", { .isOfflineInfoSave = false });
    co_await RunSteps<LoadSteps>(LoadStep::Guild, LoadStep::CollectionLogin);
    co_await DontShowIndicatorUtils::Hide();
    // Empty from here on; a step that reads it has to run before this.
    MetaInfoManager::GameData().clear();
    SettingUtils::Init();
}

// From the records to the running game, or to the prologue. True in the game.
Task<bool> Begin(Ref<FadePopup> cover)
{
    co_await ServerInfoLoading();
    co_await GameTime::EndOfFrame();
    BattlePointToastPopup::ResetCachedBattlePoint();
    PopupManager::Instance()->HidePopup<BattlePointToastPopup>();
    PlayerManager::Instance()->SetStarting(true);
    while (PlayerUtils::CanReceiveOfflineReward()) // once more where he has left the window open for long
        co_await OfflineRewardPopup::Offer();
    PlayerManager::Instance()->SetStarting(false);
    ServerSaveUtils::SetOfflineSaveUnlock(true);
    co_await RunSteps<LoadSteps>(LoadStep::Profile, LoadStep::AdBuffs);
    if (!PlayerUtils::IsPrologueClear()) {
        co_await PrologueLayer::ChangeLayer();
        cover->FadeIn().Forget();
        // False keeps the welcome windows and the shop away from a newcomer. IntroLayer starts the
        // game for him later and runs the welcome steps meant for him.
        co_return false;
    }
    co_await GameTime::NextFrame();
    co_await GameUtils::GameStart();
    if (cover)
        co_await cover->FadeIn();
    co_return true;
}

// The game runs: what fails here costs only itself.
Task<> ShowExtraPopups()
{
    for (int step = 0; step < static_cast<int>(WelcomeStep::Count); step++)
        try {
            // One call for each step: a single call over the whole list would end at the first
            // error.
            co_await RunSteps<WelcomeSteps>(static_cast<WelcomeStep>(step), static_cast<WelcomeStep>(step));
        } catch (...) {
            Loop::LogCaught("LoadingLayer");
        }
}

// It outlives the layer, which the game's own layers replace on the way. True in the game, when all that greets the player is closed.
Task<bool> Load()
{
    const WindowsInTurn inTurn; // from the reward for his absence on
    // Remembered so that after an error just those added since are taken down: with 1 before and 2
    // at the error, one Hide. The loop below never waits, so it relies on Hide lowering the count
    // at once.
    const int blockers = DontShowIndicatorUtils::GetIndicatorCount();
    bool isInGame = false;
    try {
        if (co_await Enter()) {
            const Ref<FadePopup> cover = co_await FadePopup::CreatePopup(UIUtils::DEPTH_50);
            // Dark at once, so the change of layers behind it isn't seen.
            co_await cover->FadeOut({ .duration = 0 });
            isInGame = co_await Begin(cover);
        }
    } catch (...) {
        Loop::LogCaught("LoadingLayer");
        while (DontShowIndicatorUtils::GetIndicatorCount() > blockers)
            DontShowIndicatorUtils::Hide().Forget();
        SoundManager::Instance()->SetUISoundOn(true);
        // After the indicators are down, or the message could not be confirmed.
        Refuse(connectionLostText, "Exception", "");
    }
    if (isInGame)
        co_await ShowExtraPopups();
    co_return isInGame;
}

Task<> LoadAndOffer()
{
    // When the welcome windows are closed, and not at all on the way to the prologue.
    if (co_await Load())
        SpecialShopUtils::CheckFirstAcquisitionShop();
}
}

void LoadingLayer::EnterLayer() { LoadAndOffer().Forget(); }

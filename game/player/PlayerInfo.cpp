#include "player/PlayerInfo.h"
#include "battle/OfflineRewardPopup.h"
#include "engine/Loop.h"
#include "framework/GameUtils.h"
#include "framework/PopupManager.h"
#include "framework/RedDotUtils.h"
#include "framework/UIRoot.h"
#include "network/NetworkAPI.h"
#include "player/PlayerUtils.h"
#include "player/ServerSaveUtils.h"

SERVER_TABLE(PlayerManager)

void PlayerManager::OnCreated()
{
    ServerManager::OnCreated();
    ServerSaveUtils::SetCallbackOfflineInfoSave([this] { return StampSave(); });
    MarkFromTimeToTime();
    // The last save leaves before the program does.
    Loop::BeforeQuit([isAsked = false]() mutable {
        if (State<NetworkSession>().playerId.empty())
            return true;
        if (!std::exchange(isAsked, true))
            ServerSaveUtils::UpdateServerInfos("AppQuit");
        return ServerSaveUtils::IsIdle() && NetworkHelper::IsQueueIdle();
    });
}

LifeTask PlayerManager::MarkFromTimeToTime()
{
    constexpr double seconds = 600;
    for (;;) {
        co_await GameTime::DelayReal(seconds);
        if (PlayerInfo* player = First())
            player->isChangedValue = true;
    }
}

// Behind a message the game stands still, perhaps all night: those hours count as time away. So do those in the background, also when
// a save from before them gets through only now.
DateTime PlayerManager::StampSave()
{
    PlayerInfo* player = First();
    if (!player || player->lastSaveTime.Get().IsEmpty() || (!isAway && GameTime::Scale() > 0))
        return EndAbsence();
    player->isChangedValue = true; // what he had earned before goes along
    return player->lastSaveTime;
}

DateTime PlayerManager::EndAbsence()
{
    isAway = Loop::IsPaused();
    const DateTime now = GameUtils::GetTime();
    if (PlayerInfo* player = First()) {
        UpdateDisconnectMaxDayBeforeLastSave(now);
        player->lastSaveTime = now;
        player->isChangedValue = true;
    }
    return now;
}

void PlayerManager::UpdateDisconnectMaxDayBeforeLastSave(DateTime currentTime)
{
    constexpr int firstYear = 2024; // earlier times mean that there was no such save yet
    PlayerInfo* player = First();
    if (!player || player->lastSaveTime.Get().Year() < firstYear || currentTime <= player->lastSaveTime.Get())
        return;
    const int days = static_cast<int>(currentTime.DayNumber() - player->lastSaveTime.Get().DayNumber());
    player->disconnectMaxDay = std::max(player->disconnectMaxDay.Get(), days);
}

void PlayerManager::OnPaused()
{
    if (State<NetworkSession>().playerId.empty())
        return;
    if (ServerSaveUtils::IsOfflineSaveUnlock())
        StampSave();
    isAway = true;
    ServerSaveUtils::UpdateServerInfos("AppPause");
}

void PlayerManager::OnResumed()
{
    if (!State<NetworkSession>().playerId.empty())
        Return().Forget();
}

Task<> PlayerManager::Return()
{
    co_await GameTime::Delay(0.12);
    if (!co_await GameUtils::InitServerTime(4))
        co_return; // he is paid for this absence after the next one, or at the next start
    // While the game still loads, that offers the reward.
    if (!ServerSaveUtils::IsOfflineSaveUnlock() || !PlayerUtils::CanReceiveOfflineReward()) {
        Instance()->isAway = Loop::IsPaused(); // again
        co_return;
    }
    const bool wasAsleep = UIRoot::IsSleepModeOn();
    co_await OfflineRewardPopup::Offer(); // behind the sleep screen nothing is shown, and nothing waited for
    if (!wasAsleep)
        co_return;
    PopupManager::Instance()->HidePopup("SleepPopup");
    RedDotUtils::Refresh(RedDotSource::Quests);
}

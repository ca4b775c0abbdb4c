#include "player/PlayerInfo.h"
#include "battle/OfflineRewardPopup.h"
#include "data/GameConstantUtils.h"
#include "engine/Loop.h"
#include "framework/GameUtils.h"
#include "framework/RedDotUtils.h"
#include "network/NetworkAPI.h"
#include "player/PlayerUtils.h"
#include "player/ServerSaveUtils.h"
#include "shop/SpecialShopUtils.h"
#include "start/LoadingLayer.h"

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
    if (!player || player->lastSaveTime.Get().IsEmpty() || (!isAway && !isStarting && GameTime::Scale() > 0))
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
    returning.Renew();
    if (!State<NetworkSession>().playerId.empty())
        Return(returning.Token()).Forget();
}

void PlayerManager::EndStandstill()
{
    isAway = PlayerUtils::CanReceiveOfflineReward();
    if (isAway)
        OnResumed();
}

// The server's clock runs on while the machine stands still. Also where the program hasn't noticed, those hours are time away.
void PlayerManager::TakeTime(DateTime told)
{
    const TimeSpan least{ GameConstantUtils::ConstantInfo().offlineMinMinute * TimeSpan::minute };
    const bool hasSlept = ServerSaveUtils::IsOfflineSaveUnlock() && told - GameUtils::GetTime() >= least;
    if (hasSlept)
        StampSave(); // until then he has fought
    GameUtils::SetServerTime(told);
    if (hasSlept)
        EndStandstill();
}

// He may come back without a connection, and plays on until the server tells the time. A server that answers but never tells it
// doesn't leave him away for good: what he plays would be paid again.
Task<> PlayerManager::Return(CancelToken newerReturn)
{
    constexpr double pause = 4, patience = 600; // seconds; without any answer the game has ended before
    co_await GameTime::Delay(0.12);
    const double since = GameTime::RealSeconds();
    while (!co_await GameUtils::InitServerTime(pause, ClockAsker::Game) && !newerReturn.IsCancelled() && GameTime::RealSeconds() - since < patience)
        co_await GameTime::Delay(pause);
    co_await GameTime::Until([] { return GameTime::Scale() > 0; }); // nothing opens over the message that ends the game
    if (newerReturn.IsCancelled())
        co_return;
    // While the game still loads, that offers the reward.
    if (!ServerSaveUtils::IsOfflineSaveUnlock() || !PlayerUtils::CanReceiveOfflineReward()) {
        Instance()->isAway = Loop::IsPaused(); // again
        co_return;
    }
    {
        const WindowsInTurn inTurn;
        co_await OfflineRewardPopup::Offer(); // which ends his sleep
    }
    SpecialShopUtils::CheckFirstAcquisitionShop();
    RedDotUtils::Refresh(RedDotSource::Quests);
}

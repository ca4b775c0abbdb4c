#include "network/UpdateManager.h"
#include "engine/Format.h"
#include "network/NetworkAPI.h"

COMPONENT(UpdateManager)

void UpdateManager::Init() { networkReachability = Device::GetReachability(); }

void UpdateManager::OnFrame()
{
    const Reachability before = std::exchange(networkReachability, Device::GetReachability());
    if (before == networkReachability)
        return;
    const auto name = [](Reachability reachability) {
        return reachability == Reachability::None ? "none" : reachability == Reachability::Carrier ? "carrier" : "local network";
    };
    NetworkHelper::LogConnectionIssue("UpdateManager.Update.ReachabilityChanged", Format("before : {0}, after : {1}", name(before), name(networkReachability)));
    if (networkReachability == Reachability::None)
        ProbeServer().Forget();
}

Task<> UpdateManager::ProbeServer()
{
    if (co_await NetworkAPI::IsConnectNetwork())
        co_return;
    NetworkHelper::LogConnectionIssue("UpdateManager.Update.ConnectFailPopup", "neither internet nor server");
    connectionLost("UpdateManager.ConnectFailPopup");
}

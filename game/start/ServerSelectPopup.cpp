#include "start/ServerSelectPopup.h"
#include "engine/Guid.h"
#include "engine/Label.h"
#include "framework/ConfirmPopup.h"
#include "framework/LocalUtils.h"
#include "framework/OneAtATime.h"
#include "framework/SaveUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/ToastPopup.h"
#include "framework/UIButton.h"
#include "network/ConnectionScreens.h"
#include "network/GlobalSettingUtils.h"
#include "network/NetworkAPI.h"
#include "network/RequestFields.h"
#include "player/ServerSaveUtils.h"
#include <algorithm>

POPUP(ServerSelectPopup)
COMPONENT(ServerSelectSlot)
static constexpr std::string_view ServerDataMoveKeyPref = "serverDataMoveIdempotencyKey", moveTargetPref = "serverDataMoveTarget";

static constexpr std::string_view stateTexts[] = { "", "serverStateCreateClosed", "serverStateMaintenance", "serverStateClosed" }; // by GameServerInfo::State

void ServerSelectSlot::Show(const std::string& name, bool isCurrent, bool canChoose, std::string_view badge)
{
    nameText->SetText(name);
    focusObject->SetActive(isCurrent);
    slotButton->SetEnable(canChoose);
    stateBadgeObject->SetActive(!badge.empty());
    if (!badge.empty())
        stateBadgeText->SetText(LocalUtils::GetLocalText(badge));
}

void ServerSelectSlot::SetInfo(const GameServerInfo& info, bool isCurrent, Handler<> onClick)
{
    this->onClick = std::move(onClick);
    const bool isOpen = info.state <= GameServerInfo::StateOpen || info.state > GameServerInfo::StateClosed;
    Show(info.serverName, isCurrent, info.canMove, !isOpen ? stateTexts[info.state] : info.isRecommend && !isCurrent ? "serverStateRecommend" : "");
}

void ServerSelectSlot::SetInfo(const std::string& serverUrlKey, std::string_view localId, Handler<> onClick)
{
    this->onClick = std::move(onClick);
    const bool isCurrent = NetworkHelper::GetServerUrlKey() == serverUrlKey;
    Show(LocalUtils::GetLocalText(localId), isCurrent, !isCurrent, "");
}

void ServerSelectPopup::Show()
{
    CommonPopup::Show();
    Refresh();
}

void ServerSelectPopup::Refresh()
{
    const ServerContext& context = State<ServerContext>();
    const auto keys = NetworkHelper::GetServerUrlKeys();
    const auto slots = serverSlotGenerator->CreateSlots<ServerSelectSlot>(context.HasBootstrap ? context.Servers.size() : keys.size());
    constexpr float around = 118, row = 140, mostRows = 8.5f; // a long list ends within a row, so that one sees it go on
    window->SetSize({ window->Size().x, around + row * std::min(static_cast<float>(slots.size()), mostRows) });
    for (std::size_t i = 0; i < slots.size(); i++)
        if (context.HasBootstrap) {
            const int id = context.Servers[i].serverId;
            slots[i]->SetInfo(context.Servers[i], id == context.CurrentServerId, [this, id] { ClickServer(id); });
        } else
            slots[i]->SetInfo(keys[i], GlobalSettingUtils::GetServerNameKey(keys[i]), [this, key = keys[i]] { ClickSlot(key); });
}

void ServerSelectPopup::ClickSlot(const std::string& serverUrlKey)
{
    if (!serverUrlKey.empty())
        YNPopup::CreatePopup("ServerChangeConfirm", [self = Ref(this), serverUrlKey] {
            NetworkHelper::SetServerUrl(serverUrlKey);
            if (self)
                PopupManager::Instance()->HidePopup(self.Get());
        }).Forget();
}

void ServerSelectPopup::ClickServer(int serverId)
{
    const GameServerInfo* server = State<ServerContext>().FindServer(serverId);
    if (server && server->canMove)
        YNPopup::CreatePopup("ServerChangeConfirm", [serverId] { MoveToServer(serverId).Forget(); }).Forget();
}

// A move whose answer got lost is asked for again as the same one, also after a restart.
static std::string MoveKey(int targetServerId)
{
    if (SaveUtils::Get(ServerDataMoveKeyPref, std::string()).empty() || SaveUtils::Get(moveTargetPref, 0) != targetServerId) {
        SaveUtils::Set(ServerDataMoveKeyPref, NewGuid());
        SaveUtils::Set(moveTargetPref, targetServerId);
        SaveUtils::Save();
    }
    return SaveUtils::Get(ServerDataMoveKeyPref, std::string());
}

// It has closed since he signed in.
static void TakeRefusal(int serverId, const NetworkReturnObject& reply)
{
    tellRefusal(reply);
    const auto* state = std::find(stateTexts + 1, std::end(stateTexts), reply.message);
    if (reply.isSuccess || state == std::end(stateTexts))
        return;
    for (GameServerInfo& server : State<ServerContext>().Servers)
        if (server.serverId == serverId) {
            server.state = static_cast<int>(state - stateTexts);
            server.canMove = false;
        }
    if (auto* popup = PopupManager::Instance()->FindPopup<ServerSelectPopup>())
        popup->Refresh();
}

// Nothing may be left behind: what has changed is saved over here first.
Task<> ServerSelectPopup::MoveToServer(int targetServerId)
{
    const OneAtATime<struct Moving> turn;
    if (!turn)
        co_return;
    if (!co_await NetworkAPI::CanReachServer()) {
        ToastPopup::CreatePopup(LocalString::connectingCheck).Forget();
        co_return;
    }
    ServerSaveUtils::UpdateServerInfos(std::string(ServerSaveUtils::url_common), { .isIndicator = true });
    co_await GameTime::Until(&ServerSaveUtils::IsIdle);
    if (!ServerSaveUtils::IsLastAccepted()) {
        if (!IsEndTold())
            ToastPopup::CreatePopup("request_refused").Forget();
        co_return;
    }
    if (!co_await NetworkAPI::ExecuteServerDataMove(
            targetServerId, MoveKey(targetServerId), [targetServerId](const NetworkReturnObject& reply) { TakeRefusal(targetServerId, reply); }))
        co_return;
    SaveUtils::DeleteKey(ServerDataMoveKeyPref);
    TellAndQuit("serverMoveRestart", "ServerSelectPopup.MoveToServer");
}

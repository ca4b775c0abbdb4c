#include "player/ServerRefusal.h"
#include "framework/LocalUtils.h"
#include "framework/ToastPopup.h"
#include "player/ServerSaveUtils.h"

void TellRefusal(const NetworkReturnObject& reply)
{
    if (ServerSaveUtils::IsMaintenance(reply) || ServerSaveUtils::IsBlockUser(reply) || ServerSaveUtils::IsTokenAuthFailed(reply) || reply.isSuccess)
        return;
    const bool hasWords = !reply.message.empty() && LocalUtils::GetLocalText(reply.message) != reply.message;
    ToastPopup::CreatePopup(hasWords ? reply.message : "commonConnectFailDesc").Forget();
}

#include "player/ServerRefusal.h"
#include "framework/ConfirmPopup.h"
#include "framework/LocalUtils.h"
#include "framework/ToastPopup.h"
#include "network/RequestFields.h"
#include "player/ServerSaveUtils.h"

bool EndsGame(const NetworkReturnObject& reply)
{
    return ServerSaveUtils::IsMaintenance(reply) || ServerSaveUtils::IsBlockUser(reply) || ServerSaveUtils::IsTokenAuthFailed(reply);
}

// Some refusals come with the id of a text.
static bool HasWords(const NetworkReturnObject& reply) { return !reply.message.empty() && LocalUtils::GetLocalText(reply.message) != reply.message; }

static const Fill telling{ tellRefusal,
    +[](const NetworkReturnObject& reply) {
        if (!EndsGame(reply) && !reply.isSuccess)
            ToastPopup::CreatePopup(HasWords(reply) ? reply.message : "request_refused").Forget();
    } };

bool ExplainRefusal(const NetworkReturnObject& reply)
{
    if (!HasWords(reply))
        return false;
    ConfirmPopup::CreatePopup(reply.message).Forget();
    return true;
}

Task<bool> SendRecord(std::function<Task<bool>(const OnReply& take)> send, std::function<bool(const NetworkReturnObject& reply)> explain)
{
    bool isSettled = false; // it would be refused again
    const bool isTaken = co_await send([&](const NetworkReturnObject& reply) { isSettled = reply.isSuccess || EndsGame(reply) || explain(reply); });
    if (!isTaken && !isSettled)
        YNPopup::CreatePopup("record_refused", [send, explain] { SendRecord(send, explain).Forget(); }, {}, { .needsAnswer = true }).Forget();
    co_return isTaken;
}

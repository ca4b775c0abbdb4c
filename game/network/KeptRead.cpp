#include "network/KeptRead.h"
#include "framework/GameUtils.h"

bool KeptRead::IsFresh() const { return !asked.IsEmpty() && GameUtils::GetTime() - asked < TimeSpan::Seconds(seconds); }

Task<bool> KeptRead::Refresh(std::function<Task<bool>(const OnReply&)> ask, OnReply take, bool isForced)
{
    if (!isForced && IsFresh())
        co_return true;
    co_return co_await ask([this, take = std::move(take)](const NetworkReturnObject& reply) {
        if (reply.isSuccess || keepsRefusals)
            asked = GameUtils::GetTime();
        take(reply);
    });
}

#include "network/KeptRead.h"
#include "engine/Context.h"
#include "framework/GameUtils.h"

namespace {
struct Names {
    int changes = 0;
};
}

// With each day much begins anew.
bool KeptRead::IsFresh() const
{
    const DateTime now = GameUtils::GetTime();
    return !asked.IsEmpty() && names == State<Names>().changes && now - asked < TimeSpan::Seconds(seconds) && now.Date() == asked.Date();
}
void KeptRead::Keep()
{
    asked = GameUtils::GetTime();
    names = State<Names>().changes;
}
void KeptRead::ForgetNames() { State<Names>().changes++; }

Task<bool> KeptRead::Refresh(std::function<Task<bool>(const OnReply&)> ask, OnReply take, bool isForced)
{
    if (!isForced && IsFresh())
        co_return true;
    co_return co_await ask([this, take = std::move(take)](const NetworkReturnObject& reply) {
        if (reply.isSuccess || keepsRefusals)
            Keep();
        take(reply);
    });
}

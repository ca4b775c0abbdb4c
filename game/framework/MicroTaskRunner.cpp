#include "framework/MicroTaskRunner.h"
#include "engine/Loop.h"
#include "engine/Task.h"

bool MicroTaskRunner::Run(void (MicroTaskRunner::*update)())
{
    if (isApplicationQuit)
        return false;
    if (!updateOnlyEnable || Object().IsActive())
        (this->*update)();
    return true;
}

void MicroTaskRunner::OnStarted()
{
    const Ref<MicroTaskRunner> self = this;
    if (isMicroUpdate)
        Loop::Register(Loop::Repeat::Frame, [self] { return self && self->Run(&MicroTaskRunner::OnUpdate); });
    if (isMicroFixedUpdate)
        Loop::Register(Loop::Repeat::Step, [self] { return self && self->Run(&MicroTaskRunner::OnFixedUpdate); });
}

static Task<> CountDown(int left, std::function<void(int)> onNext, std::function<void()> onCompleted, CancelToken token)
{
    while (--left >= 0) {
        onNext(left);
        if (co_await GameTime::Delay(1, token) == Wait::Cancelled)
            co_return;
    }
    if (onCompleted)
        onCompleted();
}

Subscription ReactiveUtils::CreateCountDownObservable(int countTime, std::function<void(int)> onNext, std::function<void()> onCompleted)
{
    CancelSource source;
    CountDown(countTime, std::move(onNext), std::move(onCompleted), source.Token()).Forget();
    return Subscription([source]() mutable { source.Cancel(); });
}

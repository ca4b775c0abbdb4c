#pragma once
#include "engine/GameObject.h"
#include <functional>

// A component whose updates are driven by one light task for each phase instead of hooks of its own. With
// `updateOnlyEnable` they rest while the object is hidden; a switched-off component on a shown object runs on.
class MicroTaskRunner : public Component {
public:
    bool isMicroUpdate = true;
    bool isMicroFixedUpdate = true;
    bool updateOnlyEnable = true;

    void OnStarted() override;
    void OnQuit() override { isApplicationQuit = true; }
    FIELDS(Component, isMicroUpdate, isMicroFixedUpdate, updateOnlyEnable)

protected:
    virtual void OnUpdate() {}
    virtual void OnFixedUpdate() {}

private:
    bool Run(void (MicroTaskRunner::*update)());
    bool isApplicationQuit = false;
};

namespace ReactiveUtils {
// Gives countTime - 1 at once, one less each second down to 0, and completes a second after that. Each subscription
// counts for itself; a countTime below 1 completes at once.
Subscription CreateCountDownObservable(int countTime, std::function<void(int)> onNext, std::function<void()> onCompleted = nullptr);
}

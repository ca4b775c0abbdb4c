#pragma once
#include "engine/Device.h"
#include "engine/Task.h"
#include "framework/SingletonBehaviour.h"

// Watches the device's connection from the loading on. When it is lost and the server can't be reached either, the player is
// told, and the program ends.
class UpdateManager : public SingletonBehaviour<UpdateManager> {
public:
    void Init(); // what there is now is no change
    void OnFrame() override;

private:
    static Task<> ProbeServer();
    Reachability networkReachability = Reachability::None; // as last seen
};

#pragma once
#include "network/NetworkAPI.h"

// What a player may do with his account. Each tells him how it ended.
namespace AccountUtils {
Task<> Link(PlatformType platform); // a guest's progress belongs to his Google or Apple account from now on
Task<> LogOut();                    // everything is saved, then the program ends; without that nothing happens
Task<> Delete();                    // at the sign-in service and with the game; then the program ends
bool IsRemovalPending();            // the game's half of this player's still has to be done: Delete goes on with it
Task<bool> FinishRemoval();         // the game's half of whoever's was begun here. False: the next start tries again
}

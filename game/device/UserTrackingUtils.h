#pragma once

// What the publisher's services learn of a player.
namespace UserTrackingUtils {
void InitTrackSDK();
void EventStartLogin();
}

#pragma once
#include "engine/DateTime.h"
#include <string>

// What only few screens ask of the device; the rest stands in Device.h.
namespace Device {
void CopyText(const std::string& text); // for the player to put in elsewhere
std::string System();                   // "Linux 6.1.0"

struct Battery {
    float level = 1;
    bool isCharging = false; // full where the device has none
};
Battery GetBattery();

DateTime ToLocalTime(DateTime utc); // of the place where the device is
}

#include "engine/DeviceInfo.h"
#include "engine/Display.h"
#include <SDL_clipboard.h>
#include <SDL_power.h>
#include <ctime>
#include <sys/utsname.h>

void Device::CopyText(const std::string& text)
{
    if (Display::IsOpen())
        SDL_SetClipboardText(text.c_str());
}

std::string Device::System()
{
    utsname names{};
    uname(&names);
    return std::string(names.sysname) + " " + names.release;
}

Device::Battery Device::GetBattery()
{
    int percent = -1;
    const SDL_PowerState state = SDL_GetPowerInfo(nullptr, &percent);
    return { .level = percent < 0 ? 1 : static_cast<float>(percent) / 100, .isCharging = state == SDL_POWERSTATE_CHARGING };
}

DateTime Device::ToLocalTime(DateTime utc)
{
    const std::time_t seconds = utc.UnixMilliseconds() / 1000;
    std::tm local{};
    tzset();
    localtime_r(&seconds, &local);
    return utc + TimeSpan::Seconds(static_cast<double>(local.tm_gmtoff)); // summer time belongs to the moment
}

#include "framework/PlayersTime.h"
#include "engine/DeviceInfo.h"
#include "framework/LocalUtils.h"
#include <algorithm>

DateTime PlayersTime::Of(DateTime kstTime)
{
    constexpr TimeSpan ahead{ 9 * TimeSpan::hour };
    return Device::ToLocalTime(kstTime - ahead);
}

std::string PlayersTime::Text(DateTime kstTime)
{
    static constexpr std::pair<std::string_view, const char*> patterns[] = { { "en-US", "MM/dd/yyyy HH:mm:ss" }, { "ko-KR", "yyyy-MM-dd HH:mm:ss" },
        { "id-ID", "dd/MM/yyyy HH.mm.ss" }, { "th-TH", "dd/MM/yyyy HH:mm:ss" }, { "vi-VN", "dd/MM/yyyy HH:mm:ss" } };
    const auto pattern =
        std::ranges::find(patterns, LocalUtils::GetCultureString(LocalUtils::CurrLanguage()), &std::pair<std::string_view, const char*>::first);
    return Of(kstTime).Text(pattern == std::end(patterns) ? "yyyy/MM/dd HH:mm:ss" : pattern->second);
}

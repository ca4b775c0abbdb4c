#include "engine/Device.h"
#include "engine/Context.h"
#include "engine/DeveloperCommand.h"
#include "engine/Display.h"
#include "engine/Guid.h"
#include "engine/Log.h"
#include "engine/Preferences.h"
#include "engine/Settings.h"
#include "engine/StartOptions.h"
#include <SDL_misc.h>
#include <algorithm>
#include <chrono>
#include <ifaddrs.h>
#include <langinfo.h>
#include <locale.h>
#include <net/if.h>
#include <optional>

namespace {
struct DeviceState {
    std::string id = MakeId();
    std::optional<Reachability> simulated;
    Reachability known = Reachability::None;
    std::chrono::steady_clock::time_point checkedAt{}; // whether the known one holds

    static std::string MakeId()
    {
        if (const std::string& wanted = State<StartOptions>().deviceId; !wanted.empty())
            return wanted;
        auto id = Preferences::Device().Get<std::string>("deviceId");
        if (id.empty()) {
            id = NewGuid();
            Preferences::Device().Set("deviceId", id);
        }
        return id;
    }
};

// Some network besides the one inside the machine.
Reachability LookForNetwork()
{
    ifaddrs* all = nullptr;
    if (getifaddrs(&all) != 0)
        return Reachability::LocalNetwork; // nothing speaks against it
    bool isThere = false;
    for (const ifaddrs* one = all; one; one = one->ifa_next)
        isThere |= one->ifa_addr && (one->ifa_addr->sa_family == AF_INET || one->ifa_addr->sa_family == AF_INET6)
                && (one->ifa_flags & (IFF_UP | IFF_RUNNING)) == (IFF_UP | IFF_RUNNING) && !(one->ifa_flags & IFF_LOOPBACK);
    freeifaddrs(all);
    return isThere ? Reachability::LocalNetwork : Reachability::None;
}

const DeveloperCommand network{ "network", "none|carrier|local|real: what the device says about the internet",
    [](const Arguments& a) {
        const std::string name = a.Text(0);
        auto& simulated = State<DeviceState>().simulated;
        if (name == "real")
            simulated.reset();
        else if (name == "none" || name == "carrier" || name == "local")
            simulated = name == "none" ? Reachability::None : name == "carrier" ? Reachability::Carrier : Reachability::LocalNetwork;
        else
            throw std::invalid_argument("there is no network \"" + name + '"');
    } };
}

const std::string& Device::Id() { return State<DeviceState>().id; }
std::string Device::Version() { return QUORVANE_VERSION; }
std::string Device::PackageId() { return Setting("QUORVANE_PACKAGE", "com.ferrowisp.quorvane"); }

SystemLanguage Device::Language()
{
    if (const std::string& wanted = State<StartOptions>().language; !wanted.empty())
        return LanguageOf(wanted);
    return LanguageOf(Setting("LC_ALL", Setting("LC_MESSAGES", Setting("LANG", "en"))));
}

SystemLanguage Device::LanguageOf(std::string_view locale)
{
    using enum SystemLanguage;
    constexpr std::pair<std::string_view, SystemLanguage> known[] = { { "zht", ChineseTraditional }, { "zh_TW", ChineseTraditional },
        { "zh_HK", ChineseTraditional }, { "zh_MO", ChineseTraditional }, { "zhs", ChineseSimplified }, { "zh_CN", ChineseSimplified },
        { "zh_SG", ChineseSimplified }, { "zh", Chinese }, { "en", English }, { "C", English }, { "POSIX", English }, { "fr", French }, { "id", Indonesian },
        { "ja", Japanese }, { "ko", Korean }, { "th", Thai }, { "vi", Vietnamese } };
    for (const auto& [name, language] : known)
        if (locale.starts_with(name) && (locale.size() == name.size() || std::string_view("_.@").find(locale[name.size()]) != std::string_view::npos))
            return language;
    return Unknown;
}

NumberFormat Device::Numbers()
{
    const locale_t locale = newlocale(LC_NUMERIC_MASK, "", nullptr);
    if (!locale)
        return {};
    const NumberFormat format{ nl_langinfo_l(RADIXCHAR, locale), nl_langinfo_l(THOUSEP, locale) };
    freelocale(locale);
    return format;
}

Reachability Device::GetReachability()
{
    DeviceState& device = State<DeviceState>();
    const auto now = std::chrono::steady_clock::now();
    if (device.checkedAt == decltype(now){} || now - device.checkedAt > std::chrono::seconds(1)) {
        device.known = LookForNetwork();
        device.checkedAt = now;
    }
    return device.simulated.value_or(device.known);
}

bool Device::OpenAddress(const std::string& address)
{
    std::string kind = address.substr(0, address.find(':'));
    std::transform(
        kind.begin(), kind.end(), kind.begin(), [](char letter) { return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter + 32) : letter; });
    const bool isClean = std::all_of(address.begin(), address.end(), [](unsigned char letter) { return letter > ' ' && letter != 127; });
    const bool isPage = (kind == "http" || kind == "https") && address.substr(kind.size()).starts_with("://");
    if (!isClean || (!isPage && (kind != "mailto" || address.size() <= 7))) {
        Log::Warning("[Device] An address is neither a web page nor a mail and stays closed");
        return false;
    }
    // What follows the question mark may be a secret.
    Log::Info("[Device] Opens " + address.substr(0, address.find('?')));
    return !Display::IsOpen() || SDL_OpenURL(address.c_str()) == 0;
}

#include "app/Options.h"
#include "engine/Files.h"
#include "engine/Kind.h"
#include "engine/Suggest.h"
#include "framework/LocalUtils.h"
#include <algorithm>
#include <cstdio>
#include <cstring>
#include <functional>

namespace {
struct Option {
    const char* name;
    const char* value; // what it takes; null: nothing
    const char* help;
    std::function<bool(StartOptions&, std::string_view)> set; // false: makes no sense
};

template<class T>
auto Into(T StartOptions::* field)
{
    return [field](StartOptions& options, std::string_view text) {
        T value{};
        if (!FromText(text, value))
            return false;
        options.*field = value;
        return true;
    };
}

bool ReadSize(StartOptions& options, std::string_view text)
{
    const std::size_t cross = text.find('x');
    return cross != std::string_view::npos && FromText(text.substr(0, cross), options.size.x) && FromText(text.substr(cross + 1), options.size.y)
        && std::min(options.size.x, options.size.y) >= 100 && std::max(options.size.x, options.size.y) <= 8000;
}

bool ReadSeed(StartOptions& options, std::string_view text)
{
    long long seed = 0;
    const bool isNumber = FromText(text, seed);
    options.seed = static_cast<unsigned>(seed);
    return isNumber;
}

bool ReadLanguage(StartOptions& options, std::string_view text)
{
    options.language = text;
    return LocalUtils::GetShortCode(Device::LanguageOf(text)) == text; // one that the game speaks
}

bool ReadPort(StartOptions& options, std::string_view text) { return FromText(text, options.port) && options.port > 0 && options.port <= 65535; }

const Option known[] = {
    { "--data", "DIR", "where preferences and downloaded data are kept; with --drive alone they go with the run", Into(&StartOptions::dataFolder) },
    { "--server", "URL", "the game server; without it the local one", Into(&StartOptions::server) },
    { "--offline", nullptr, "the first stage at once, without account and server; nothing is saved",
        [](StartOptions& o, std::string_view) { return o.isOffline = true; } },
    { "--lang", "CODE", "en, ko, ja, zhs, zht, th, vi or id", ReadLanguage },
    { "--size", "WxH", "of the window in pixels", ReadSize },
    { "--seed", "N", "the same random numbers each time", ReadSeed },
    { "--device", "ID", "plays as another device", Into(&StartOptions::deviceId) },
#if QUORVANE_DRIVER
    { "--drive", nullptr, "without window and sound, in virtual time; takes commands from the standard input (try: help)",
        [](StartOptions& o, std::string_view) { return o.isDriven = true; } },
    { "--script", "FILE", "takes the commands from a file", Into(&StartOptions::script) },
    { "--socket", "PORT", "1 to 65535; takes commands there from programs on this machine", ReadPort },
    { "--check-templates", nullptr, "lists what is wrong with the templates", [](StartOptions& o, std::string_view) { return o.checksTemplates = true; } },
#endif
};

void PrintHelp(std::FILE* to)
{
    for (const Option& option : known)
        std::fprintf(to, "  %-18s %-5s %s\n", option.name, option.value ? option.value : "", option.help);
}
}

std::optional<StartOptions> ReadOptions(int count, char** arguments)
{
    StartOptions options;
    for (int i = 1; i < count; i++) {
        const std::string_view name = arguments[i];
        const auto* option = std::find_if(std::begin(known), std::end(known), [&](const Option& one) { return one.name == name; });
        if (name == "--help") {
            PrintHelp(stdout);
            std::exit(0);
        }
        if (option == std::end(known)) {
            std::vector<std::string_view> names;
            for (const Option& one : known)
                names.push_back(one.name);
            std::fprintf(stderr, "There is no option %s%s\n", arguments[i], DidYouMean(name, names).c_str());
            PrintHelp(stderr);
            return std::nullopt;
        }
        const bool hasValue = !option->value || i + 1 < count;
        const char* value = option->value && hasValue ? arguments[++i] : "";
        if (!hasValue || !option->set(options, value)) {
            std::fprintf(stderr, "%s takes %s: %s\n", option->name, option->value, option->help);
            return std::nullopt;
        }
    }
    if (options.dataFolder.empty() && !options.isDriven) // a script starts anew, and leaves the player's own data alone
        options.dataFolder = Files::UsualFolder();
    return options;
}

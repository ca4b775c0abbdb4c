#include "engine/Log.h"
#include "engine/Context.h"
#include <cstdio>
#include <unordered_set>

namespace {
constexpr std::size_t mostLines = 20000; // a long run keeps the newest half

struct LogState {
    std::vector<Log::Line> lines;
    int counts[3] = {};
    bool isEchoed = true;
    std::unordered_set<std::string> saidOnce;
};

void Write(Log::Level level, std::string_view text)
{
    static constexpr const char* marks[] = { "", "warning: ", "error: " };
    if (!Context::current) { // before the first context or after the last one
        std::fprintf(stderr, "%s%.*s\n", marks[static_cast<int>(level)], static_cast<int>(text.size()), text.data());
        return;
    }
    LogState& log = State<LogState>();
    log.counts[static_cast<int>(level)]++;
    if (log.lines.size() >= mostLines)
        log.lines.erase(log.lines.begin(), log.lines.begin() + mostLines / 2);
    log.lines.push_back({ level, std::string(text) });
    if (log.isEchoed && level != Log::Level::Information)
        std::fprintf(stderr, "%s%.*s\n", marks[static_cast<int>(level)], static_cast<int>(text.size()), text.data());
}
}

void Log::Info(std::string_view text) { Write(Level::Information, text); }
void Log::Warning(std::string_view text) { Write(Level::Warning, text); }
void Log::Error(std::string_view text) { Write(Level::Error, text); }

void Log::InfoOnce(std::string_view text)
{
    if (State<LogState>().saidOnce.emplace(text).second)
        Info(text);
}

void Log::ErrorOnce(std::string_view text)
{
    if (State<LogState>().saidOnce.emplace(text).second)
        Error(text);
}

const std::vector<Log::Line>& Log::Lines() { return State<LogState>().lines; }
int Log::Count(Level level) { return State<LogState>().counts[static_cast<int>(level)]; }
void Log::Clear() { State<LogState>().lines.clear(); }
void Log::SetEcho(bool isEchoed) { State<LogState>().isEchoed = isEchoed; }

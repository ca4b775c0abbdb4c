#include "engine/Driver.h"
#include "engine/Audio.h"
#include "engine/Context.h"
#include "engine/DeveloperCommand.h"
#include "engine/Display.h"
#include "engine/Http.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/Loop.h"
#include "engine/Scene.h"
#include "engine/Suggest.h"
#include "engine/Task.h"
#include "engine/Tween.h"
#include <algorithm>
#include <arpa/inet.h>
#include <cstring>
#include <fstream>
#include <istream>
#include <netinet/in.h>
#include <numeric>
#include <ostream>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

struct Driver::Costs {
    static constexpr std::size_t most = 3600;
    std::vector<float> milliseconds; // the latest ones, as a ring
    std::size_t next = 0;

    void Add(double seconds)
    {
        if (milliseconds.size() < most)
            milliseconds.push_back(0);
        milliseconds[next++ % most] = static_cast<float>(seconds * 1000);
    }
    Json Summary() const
    {
        if (milliseconds.empty())
            return nullptr;
        auto sorted = milliseconds;
        const auto high = sorted.begin() + static_cast<std::ptrdiff_t>(sorted.size() * 99 / 100);
        std::nth_element(sorted.begin(), high, sorted.end());
        const double sum = std::accumulate(sorted.begin(), sorted.end(), 0.0);
        const auto rounded = [](double value) { return std::round(value * 1000) / 1000; };
        return Json::Object{ { "mean", rounded(sum / static_cast<double>(sorted.size())) }, { "p99", rounded(*high) } };
    }
};

static Json::Object AsJson(const Widget& widget)
{
    const Color32 color = widget.color;
    char hex[10];
    std::snprintf(hex, sizeof hex, "#%02X%02X%02X%02X", color.r, color.g, color.b, color.a);
    const auto rounded = [](float value) { return static_cast<int>(std::lround(value)); };
    Json::Object written{ { "path", widget.path }, { "kind", widget.kind }, { "text", widget.text }, { "color", hex }, { "enabled", widget.isEnabled },
        { "x", rounded(widget.area.x) }, { "y", rounded(widget.area.y) }, { "width", rounded(widget.area.width) }, { "height", rounded(widget.area.height) } };
    if (widget.markup != widget.text)
        written.emplace_back("markup", widget.markup);
    return written;
}

static std::int64_t Megabytes(double bytes) { return std::llround(bytes / (1 << 20)); }

static std::int64_t MemoryInUse() // megabytes
{
    std::ifstream numbers("/proc/self/statm");
    long whole = 0, resident = 0;
    numbers >> whole >> resident;
    return Megabytes(static_cast<double>(resident * sysconf(_SC_PAGESIZE)));
}

// --- the commands ----------------------------------------------------------------------------------------------------

struct DriverCommand {
    std::string_view name, help;
    void (*run)(Driver& driver, const Arguments& arguments, Json& answer);

    static void Advance(Driver& driver, const Arguments& a, Json&)
    {
        const double amount = a.Number(0);
        a.Text(1, "") == "frames" ? driver.robot.Frames(static_cast<int>(amount)) : driver.robot.Advance(amount);
    }
    static void Wait(Driver& driver, const Arguments& a, Json&) { driver.robot.WaitFor(a.Text(0), a.Number(1, 10)); }
    static void Tap(Driver& driver, const Arguments& a, Json& answer)
    {
        float x = 0;
        const bool isPlace = a.Count() >= 2 && FromText(a.Text(0), x);
        answer.Set("took", isPlace ? driver.robot.TapAt({ x, static_cast<float>(a.Number(1)) }, a.Number(2, 0)) : driver.robot.Tap(a.Rest(0)));
    }
    static void Hold(Driver& driver, const Arguments& a, Json& answer) { answer.Set("took", driver.robot.Hold(a.Text(0), a.Number(1))); }
    static void Drag(Driver& driver, const Arguments& a, Json& answer)
    {
        const Vec2 by{ static_cast<float>(a.Number(1)), static_cast<float>(a.Number(2)) };
        answer.Set("took", driver.robot.Drag(a.Text(0), by, a.Number(3, 0)));
    }
    static void Type(Driver& driver, const Arguments& a, Json&) { driver.robot.Type(a.Text(0), a.Count() == 2 ? a.Text(1) : a.Rest(1)); }
    static void PressKey(Driver& driver, const Arguments& a, Json&)
    {
        std::string name = a.Text(0);
        name[0] = static_cast<char>(std::toupper(name[0]));
        const auto key = EnumFromName<Key>(name);
        if (!key)
            throw std::invalid_argument("there is no key \"" + a.Text(0) + '"');
        driver.robot.Press(*key, a.Number(1, 0));
    }
    static void Read(Driver& driver, const Arguments& a, Json& answer)
    {
        for (auto& [name, value] : AsJson(driver.robot.Read(a.Rest(0))))
            answer.Set(name, std::move(value));
    }
    static void List(Driver& driver, const Arguments& a, Json& answer)
    {
        Json::Array widgets;
        for (const Widget& widget : driver.robot.List(a.Rest(0)))
            widgets.push_back(AsJson(widget));
        answer.Set("widgets", std::move(widgets));
    }
    static void Popups(Driver&, const Arguments&, Json& answer)
    {
        Json::Array popups;
        for (const OpenPopup& popup : openPopups())
            popups.push_back(Json::Object{ { "class", popup.name }, { "depth", popup.depth } });
        answer.Set("popups", std::move(popups));
    }
    static void Picture(Driver&, const Arguments& a, Json&)
    {
        if (!Display::Save(a.Rest(0)))
            throw std::runtime_error("the picture can't be written to " + a.Rest(0));
    }
    static void Resize(Driver& driver, const Arguments& a, Json&)
    {
        const auto side = [&](int place) { return static_cast<float>(std::clamp(a.Number(place), 100.0, 8000.0)); };
        Display::Resize({ side(0), side(1) });
        driver.robot.Frames(2); // everything has its new place
    }
    static void ReadLog(Driver&, const Arguments&, Json& answer)
    {
        Json::Array lines;
        for (const Log::Line& line : Log::Lines())
            lines.push_back(Json((line.level == Log::Level::Error ? "error: " : line.level == Log::Level::Warning ? "warning: " : "") + line.text));
        answer.Set("lines", std::move(lines));
        Log::Clear();
    }
    static void Sounds(Driver&, const Arguments&, Json& answer)
    {
        Json::Array sounds;
        for (const Audio::Played& played : Audio::TakePlayed())
            sounds.push_back(Json::Object{
                { "sound", played.sound.Text() }, { "source", played.source.Text() }, { "volume", double{ played.volume } }, { "at", played.at } });
        answer.Set("sounds", std::move(sounds));
    }
    static void Stats(Driver& driver, const Arguments&, Json& answer)
    {
        answer.Set("frames", static_cast<std::int64_t>(GameTime::FrameCount()));
        answer.Set("update", driver.updates->Summary());
        answer.Set("drawing", driver.drawings->Summary());
        answer.Set("worst", std::round(std::exchange(driver.worstFrame, 0) * 10'000) / 10);
        answer.Set("objects", State<Scene>().ObjectCount());
        Json::Object pooled;
        for (const PooledCount& pool : pooledCounts())
            pooled.emplace_back(pool.key, Json::Object{ { "total", pool.total }, { "active", pool.active } });
        answer.Set("pooled", std::move(pooled));
        answer.Set("waits", GameTime::WaitCount());
        answer.Set("tweens", Tween::Count());
        answer.Set("requests", Http::Count());
        answer.Set("memory", MemoryInUse());
        answer.Set("textures", Megabytes(static_cast<double>(Display::TextureBytes())));
    }
    static void Watch(Driver& driver, const Arguments&, Json&)
    {
        driver.isWatched = true;
        Display::TakeTextureMemory();
    }
    static void Do(Driver&, const Arguments& a, Json& answer)
    {
        if (a.Count()) {
            answer.Set("answer", DeveloperCommand::Run(a.Rest(0)));
            return;
        }
        Json::Object commands;
        for (const auto& command : DeveloperCommand::All())
            commands.emplace_back(command.name, command.help);
        answer.Set("commands", std::move(commands));
    }
    static void Quit(Driver& driver, const Arguments&, Json&)
    {
        Loop::Quit();
        while (!Loop::IsQuitting())
            driver.robot.Frames(1);
    }
    static void Help(Driver&, const Arguments&, Json& answer);
};

static constexpr DriverCommand commands[] = {
    { "advance",
        "SECONDS, or COUNT frames: lets so much time pass. It stands still while a request waits for its answer, "
        "unless the line ends with nowait, as any command's may",
        &DriverCommand::Advance },
    { "do", "COMMAND ARGUMENTS: a developer command; alone it lists them", &DriverCommand::Do },
    { "drag", "NAME DX DY [SECONDS]: moves a finger from the widget's middle, y downwards, and holds it there", &DriverCommand::Drag },
    { "help", "lists these commands", &DriverCommand::Help },
    { "hold", "NAME SECONDS: a long press", &DriverCommand::Hold },
    { "key", "back|enter|erase|delete|left|right|up|down|home|end [SECONDS]", &DriverCommand::PressKey },
    { "list", "[PATTERN]: what can be seen, from back to front; PATTERN is a piece of a path or text", &DriverCommand::List },
    { "log", "the lines since the last log", &DriverCommand::ReadLog },
    { "picture", "FILE: writes what the window shows as a PNG", &DriverCommand::Picture },
    { "popups", "the open ones from back to front", &DriverCommand::Popups },
    { "quit", "ends the program as a player would, after the last save", &DriverCommand::Quit },
    { "read", "NAME: text, colour, whether it is enabled, rectangle", &DriverCommand::Read },
    { "size", "WIDTH HEIGHT: of the window, in pixels", &DriverCommand::Resize },
    { "sounds", "what was played since the last time, on which source and how loud", &DriverCommand::Sounds },
    { "stats", "processor milliseconds a frame, and of the worst since the last stats; counts of objects and waits, megabytes of memory",
        &DriverCommand::Stats },
    { "tap", "NAME, or X Y [SECONDS]: touches the widget's middle, or that place, so long", &DriverCommand::Tap },
    { "type", "NAME TEXT: touches a field and types", &DriverCommand::Type },
    { "watch", "draws each frame from now on, as a window would; stats tells what that costs", &DriverCommand::Watch },
    { "wait", "NAME [SECONDS]: lets time pass until it can be seen, at most 10 s", &DriverCommand::Wait },
};

void DriverCommand::Help(Driver&, const Arguments&, Json& answer)
{
    Json::Object list;
    for (const DriverCommand& command : commands)
        list.emplace_back(command.name, command.help);
    answer.Set("commands", std::move(list));
}

// --- sources of commands ---------------------------------------------------------------------------------------------

Driver::Driver(std::function<void()> runFrame)
    : robot([this, runFrame] {
          while (isPatient && awaitAnswers && awaitAnswers(0.1)) {}
          runFrame();
      }),
      updates(std::make_unique<Costs>()), drawings(std::make_unique<Costs>())
{
}

Driver::~Driver()
{
    for (const Connection& connection : connections)
        close(connection.socket);
    if (listening >= 0)
        close(listening);
}

std::string Driver::Answer(const std::string& typed)
{
    std::string line = typed.substr(std::min(typed.find_first_not_of(" \t"), typed.size()));
    line.erase(line.find_last_not_of(" \t\r\n") + 1);
    if (line.starts_with('#'))
        return "";
    constexpr std::string_view impatience = " nowait";
    isPatient = !line.ends_with(impatience);
    if (!isPatient)
        line.resize(line.size() - impatience.size());
    askedAt = GameTime::FrameCount();
    Json answer = Json::Object{ { "ok", true } };
    if (line.empty())
        return answer.Text(); // whoever sent it waits for one
    try {
        const Arguments whole(line);
        const std::string name = whole.Text(0);
        const auto* command = std::find_if(std::begin(commands), std::end(commands), [&](const DriverCommand& one) { return one.name == name; });
        if (command == std::end(commands)) {
            std::vector<std::string_view> known;
            for (const DriverCommand& one : commands)
                known.push_back(one.name);
            throw std::runtime_error("there is no command \"" + name + "\"; \"help\" lists them" + DidYouMean(name, known));
        }
        try {
            command->run(*this, Arguments(whole.Rest(1)), answer);
        } catch (const std::invalid_argument& error) {
            throw std::runtime_error(std::string(error.what()) + "; " + name + " " + std::string(command->help));
        }
    } catch (const std::exception& error) {
        failures++;
        answer = Json::Object{ { "ok", false }, { "error", error.what() } };
    }
    return answer.Text();
}

void Driver::Serve(std::istream& lines, std::ostream& answers)
{
    for (std::string line; !Loop::IsQuitting() && std::getline(lines, line);)
        if (const std::string answer = Answer(line); !answer.empty())
            answers << answer << std::endl;
}

bool Driver::Listen(int port)
{
    listening = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    const int on = 1;
    setsockopt(listening, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(static_cast<std::uint16_t>(port));
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    if (bind(listening, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0 && listen(listening, 4) == 0)
        return true;
    Log::Error("[Driver] Can't listen on port " + std::to_string(port) + ": " + std::strerror(errno));
    close(std::exchange(listening, -1));
    return false;
}

void Driver::ServeConnections(double patience)
{
    if (listening < 0)
        return;
    std::vector<pollfd> sockets{ { listening, POLLIN, 0 } };
    for (const Connection& connection : connections)
        sockets.push_back({ connection.socket, POLLIN, 0 });
    if (poll(sockets.data(), sockets.size(), static_cast<int>(patience * 1000)) <= 0)
        return;
    for (std::size_t i = 1; i < sockets.size(); i++) {
        Connection& connection = connections[i - 1];
        char piece[4096];
        const ssize_t count = sockets[i].revents ? recv(connection.socket, piece, sizeof piece, MSG_DONTWAIT) : -1;
        if (count > 0)
            connection.received.append(piece, static_cast<std::size_t>(count));
        else if (count == 0)
            close(std::exchange(connection.socket, -1));
        for (std::size_t end; connection.socket >= 0 && (end = connection.received.find('\n')) != std::string::npos;) {
            std::string answer = Answer(connection.received.substr(0, end));
            connection.received.erase(0, end + 1);
            if (!answer.empty())
                send(connection.socket, (answer += '\n').data(), answer.size(), MSG_NOSIGNAL);
        }
    }
    std::erase_if(connections, [](const Connection& connection) { return connection.socket < 0; });
    if (sockets[0].revents)
        if (const int client = accept4(listening, nullptr, nullptr, SOCK_CLOEXEC); client >= 0)
            connections.push_back({ client, {} });
}

bool Driver::IsLongWait() const { return GameTime::FrameCount() - askedAt >= 600; }
bool Driver::IsUpdateSampleDue() const { return isWatched || GameTime::FrameCount() % (IsLongWait() ? 10 : 1) == 0; }
bool Driver::IsDrawingSampleDue() const { return isWatched || GameTime::FrameCount() % (IsLongWait() ? 3600 : 60) == 0; }
void Driver::CountUpdate(double seconds) { updates->Add(lastUpdate = seconds); }
void Driver::CountDrawing(double seconds)
{
    drawings->Add(seconds);
    worstFrame = std::max(worstFrame, lastUpdate + seconds);
}

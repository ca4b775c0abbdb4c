#include "app/DirectStart.h"
#include "app/Options.h"
#include "engine/Audio.h"
#include "engine/Canvas.h"
#include "engine/Context.h"
#include "engine/Display.h"
#include "engine/Log.h"
#include "engine/Loop.h"
#include "engine/OwnLooks.h"
#include "engine/Task.h"
#include "engine/Template.h"
#include "engine/WindowInput.h"
#include "framework/UIRoot.h"
#include "network/OsCrypto.h"
#include "start/GameSceneStarter.h"
#include <cstdint>
#include <cstdlib>
#include <ctime>
#include <fstream>
#include <iostream>
#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>
#if QUORVANE_DRIVER
#include "engine/Driver.h"
#endif

namespace {
double Seconds(clockid_t clock)
{
    timespec time{};
    clock_gettime(clock, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

double SecondsSince(double& last)
{
    const double now = Seconds(CLOCK_BOOTTIME); // also counts while the machine sleeps
    return now - std::exchange(last, now);
}

// Lives in the window until the player quits. `between` runs before each frame.
void Play(const std::function<void()>& between, const std::function<void(double)>& runFrame)
{
    constexpr double longestHitch = 60; // seconds; whoever stood still for longer has slept
    double last = Seconds(CLOCK_BOOTTIME);
    while (!Loop::IsQuitting()) {
        PollWindow(Loop::IsPaused() ? 0.1 : 0);
        double seconds = SecondsSince(last);
        if (seconds > longestHitch && !Loop::IsPaused()) { // as if the window had been hidden meanwhile
            Loop::SetPaused(true);
            Loop::SetPaused(false);
            seconds = 0;
        }
        between();
        SecondsSince(last); // what happened there has run frames of its own
        runFrame(seconds);
    }
}

#if QUORVANE_DRIVER
double ProcessorSeconds() { return Seconds(CLOCK_THREAD_CPUTIME_ID); }

int CheckTemplates()
{
    const auto wrong = NeededTemplates::Check();
    for (const std::string& line : wrong.empty() ? FindOwnLooks() : wrong) // without mistakes: what the next screen may well do without
        std::cout << line << '\n';
    std::cout << (wrong.empty() ? "All templates are as they should be\n" : "");
    return wrong.empty() ? 0 : 1;
}

int Drive(const StartOptions& options)
{
    Driver* running = nullptr;
    const auto runFrame = [&](double seconds) {
        const bool isMeasured = running->IsUpdateSampleDue();
        const double before = isMeasured ? ProcessorSeconds() : 0;
        Loop::RunFrame(seconds);
        if (isMeasured)
            running->CountUpdate(ProcessorSeconds() - before);
        if (!Display::IsOpen() && !running->IsDrawingSampleDue())
            return;
        const double updated = ProcessorSeconds();
        Display::IsOpen() ? Display::Present() : Display::Rehearse(running->IsWatched() ? Display::NewPictures::Rastered : Display::NewPictures::Left);
        running->CountDrawing(ProcessorSeconds() - updated);
    };
    Driver driver([&] {
        if (Display::IsOpen())
            PollWindow();
        runFrame(1.0 / 60);
    });
    running = &driver;
    runFrame(1.0 / 60); // sizes and places are settled before anybody looks

    if (options.port && !driver.Listen(options.port))
        return 1;
    if (!options.script.empty()) {
        std::ifstream script(options.script);
        if (!script) {
            std::cerr << "There is no script " << options.script << '\n';
            return 2;
        }
        driver.Serve(script, std::cout);
    } else if (options.isDriven && !options.port)
        driver.Serve(std::cin, std::cout);

    if (!options.isDriven)
        Play([&] { driver.ServeConnections(); }, runFrame);
    else if (options.port)
        while (!Loop::IsQuitting())
            driver.ServeConnections(1);
    else if (!Loop::IsQuitting())
        driver.Answer("quit");
    return driver.FailureCount() ? 1 : 0;
}
#endif

constexpr const char* scenePath = "templates/scene/Game";
const NeededTemplates templates{ [] { return std::vector{ NeededTemplate::With<UIRoot>(scenePath) }; } };

bool StartGame()
{
    const auto scene = Assets::Load<Template>(scenePath);
    if (!scene) {
        for (const std::string& line : NeededTemplates::Check())
            std::cerr << line << '\n';
        return false;
    }
    scene->Model().Copy(nullptr);
    try {
        Ostrelle::OsCrypto::CheckKey();
        State<StartOptions>().isOffline ? StartDirectly() : GameSceneStarter::Start().Forget();
    } catch (const std::exception& error) { // a mistake in the tables or settings
        std::cerr << error.what() << '\n';
        return false;
    }
    return true;
}

// The system takes its time for each page of memory at its first use. So the part of the heap that is always in use has pages of 2 MB.
void BeginHeap()
{
    constexpr int page = 2 << 20, always = 7 * page; // of the twenty megabytes that the fight takes
    mallopt(M_ARENA_MAX, 1);                         // one heap for all threads: each keeps what it once needed
    mallopt(M_TRIM_THRESHOLD, 1 << 30);              // what is given back by the way would be asked for again at once
    mallopt(M_MMAP_THRESHOLD, 2 * page);
    mallopt(M_TOP_PAD, always + page);
    const auto end = reinterpret_cast<std::uintptr_t>(sbrk(0));
    void* volatile grown = std::malloc(page / 8); // more than is left, so that the heap grows
    std::free(grown);
    mallopt(M_TOP_PAD, page / 16);
    if (reinterpret_cast<std::uintptr_t>(sbrk(0)) >= end + always + page) // not where another heap serves
        madvise(reinterpret_cast<void*>((end + page - 1) / page * page), always, MADV_HUGEPAGE);
}
}

int main(int count, char** arguments)
{
    BeginHeap();
    const auto options = ReadOptions(count, arguments);
    if (!options)
        return 2;
    Context context;
    State<StartOptions>() = *options;

    if (options->isDriven || options->checksTemplates) {
        Log::SetEcho(false);
        Screen::SetSize(options->size != Vec2{} ? options->size : Vec2{ 1080, 1920 });
    } else {
        if (!Display::Open("Quorvane", options->size))
            return 1;
        Audio::Open();
    }

#if QUORVANE_DRIVER
    if (options->checksTemplates)
        return CheckTemplates();
    return StartGame() ? Drive(*options) : 1;
#else
    if (!StartGame())
        return 1;
    Play([] {},
        [](double seconds) {
            Loop::RunFrame(seconds);
            Display::Present();
        });
    return 0;
#endif
}

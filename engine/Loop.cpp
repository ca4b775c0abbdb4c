#include "engine/Loop.h"
#include "engine/Context.h"
#include "engine/GameObject.h"
#include "engine/Log.h"
#include "engine/Scene.h"
#include "engine/Task.h"
#include <algorithm>
#include <exception>
#include <string>
#include <vector>

namespace {
constexpr double longestFrame = 1.0 / 3; // scaled seconds: a hitch starts no flood of steps
constexpr double longestQuit = 5;        // seconds

struct LoopState {
    double delta = 0, realDelta = 0, realSeconds = 0;
    double unstepped = 0; // scaled seconds that no physics step has covered yet
    std::uint64_t frames = 0;
    float scale = 1;
    bool isStepping = false;

    std::vector<std::function<bool()>> repeats[3];
    bool isPaused = false;
    Listeners<bool> focusListeners;

    std::vector<std::function<bool()>> quitting; // not finished yet
    double quitSeconds = -1;                     // since the wish to quit, negative without one
    bool isQuitting = false;
};

std::vector<void (*)()>& Parts(Loop::Place place)
{
    static std::vector<void (*)()> parts[static_cast<int>(Loop::Place::Count)];
    return parts[static_cast<int>(place)];
}

void Run(Loop::Place place)
{
    for (const auto run : Parts(place))
        Loop::Guard("Loop", run);
}

void Run(Loop::Repeat when)
{
    auto& tasks = State<LoopState>().repeats[static_cast<int>(when)];
    const std::size_t count = tasks.size(); // those that a task registers begin next time
    for (std::size_t i = 0; i < count; i++) {
        bool goesOn = false;
        auto task = std::move(tasks[i]); // the list may move while it runs
        Loop::Guard("Loop", [&] { goesOn = task(); });
        tasks[i] = goesOn ? std::move(task) : nullptr;
    }
    std::erase_if(tasks, [](const auto& task) { return !task; });
}

void RunSteps()
{
    LoopState& loop = State<LoopState>();
    loop.unstepped += loop.delta;
    // A frame that comes a little early still gets its step, so that movement is even at 60 frames a second.
    while (loop.unstepped >= GameTime::stepLength * 0.75) {
        loop.unstepped -= GameTime::stepLength;
        loop.isStepping = true;
        Run(Loop::Repeat::Step);
        State<Scene>().RunSteps();
        loop.isStepping = false;
        if (loop.scale == 0) {
            loop.unstepped = 0;
            break;
        }
    }
}

void RunQuit(double seconds)
{
    LoopState& loop = State<LoopState>();
    if (loop.quitSeconds < 0 || loop.isQuitting)
        return;
    loop.quitSeconds += seconds;
    std::erase_if(loop.quitting, [](const auto& isFinished) {
        bool finished = true;
        Loop::Guard("Quit", [&] { finished = isFinished(); });
        return finished;
    });
    if (!loop.quitting.empty() && loop.quitSeconds < longestQuit)
        return;
    if (!loop.quitting.empty())
        Log::Warning("[Loop] Quitting although not everything is finished");
    loop.isQuitting = true;
    State<Scene>().Tell([](Component& component) { component.OnQuit(); });
    Run(Loop::Place::Quit);
}
}

namespace detail {
void RunWaits(WaitPhase phase);
}

Loop::Part::Part(Place place, void (*run)()) { Parts(place).push_back(run); }

void Loop::RunFrame(double seconds)
{
    LoopState& loop = State<LoopState>();
    Run(Place::Results);
    if (loop.isPaused && loop.quitSeconds < 0) // a hidden window can be closed
        return;
    loop.frames++;
    loop.realDelta = seconds;
    loop.realSeconds += seconds;
    loop.delta = std::min(seconds * loop.scale, longestFrame);
    Scene& scene = State<Scene>();

    RunSteps();
    Run(Place::Input);
    detail::RunWaits(WaitPhase::Update);
    Run(Repeat::Frame);
    scene.RunFrames();
    Run(Place::Tweens);
    Run(Place::Figures);
    Run(Place::Camera);
    scene.RunLateFrames();
    detail::RunWaits(WaitPhase::Last);
    Run(Repeat::EndOfFrame);
    detail::RunWaits(WaitPhase::EndOfFrame);
    Run(Place::Layout);
    RunQuit(seconds);
    scene.FreeDestroyed();
}

void Loop::Register(Repeat when, std::function<bool()> task) { State<LoopState>().repeats[static_cast<int>(when)].push_back(std::move(task)); }

void Loop::SetPaused(bool isPaused)
{
    if (State<LoopState>().isPaused == isPaused)
        return;
    State<LoopState>().isPaused = isPaused;
    State<Scene>().Tell(isPaused ? [](Component& component) { component.OnPaused(); } : [](Component& component) { component.OnResumed(); });
}

bool Loop::IsPaused() { return State<LoopState>().isPaused; }

void Loop::SetFocus(bool hasFocus)
{
    State<Scene>().Tell(hasFocus ? [](Component& component) { component.OnFocus(true); } : [](Component& component) { component.OnFocus(false); });
    State<LoopState>().focusListeners(hasFocus);
}
Subscription Loop::OnFocus(std::function<void(bool)> listener) { return State<LoopState>().focusListeners.Add(std::move(listener)); }

void Loop::BeforeQuit(std::function<bool()> isFinished) { State<LoopState>().quitting.push_back(std::move(isFinished)); }

void Loop::Quit()
{
    if (State<LoopState>().quitSeconds < 0)
        State<LoopState>().quitSeconds = 0;
}

bool Loop::IsEnding() { return State<LoopState>().quitSeconds >= 0; }
bool Loop::IsQuitting() { return State<LoopState>().isQuitting; }

void Loop::LogCaught(std::string_view where)
{
    try {
        throw;
    } catch (const std::exception& error) {
        Log::Error("[" + std::string(where) + "] " + error.what());
    } catch (...) {
        Log::Error("[" + std::string(where) + "] An error without a text");
    }
}

double GameTime::Delta()
{
    const LoopState& loop = State<LoopState>();
    return loop.isStepping ? stepLength : loop.delta;
}

double GameTime::RealDelta()
{
    const LoopState& loop = State<LoopState>();
    return loop.isStepping && loop.scale > 0 ? stepLength / loop.scale : loop.realDelta;
}

double GameTime::RealSeconds() { return State<LoopState>().realSeconds; }
std::uint64_t GameTime::FrameCount() { return State<LoopState>().frames; }
float GameTime::Scale() { return State<LoopState>().scale; }
void GameTime::SetScale(float scale) { State<LoopState>().scale = std::max(scale, 0.0f); }

#include "engine/Task.h"
#include "engine/Context.h"
#include "engine/Loop.h"

namespace {
struct Entry {
    detail::Waiter waiter;
    detail::TimedWait* wait; // lies in the waiting coroutine
    std::uint64_t frame;     // in which it began
};

struct Waits {
    std::vector<Entry> lists[3];
    std::vector<detail::Waiter> soon;
    bool isClosing = false;

    ~Waits() // coroutines are destroyed with what they hold; none goes on
    {
        isClosing = true;
        for (auto& list : lists)
            while (!list.empty()) {
                const Entry last = std::move(list.back());
                list.pop_back();
            }
        soon.clear();
    }
};

// Whether the wait is over in this pass.
bool IsOver(Entry& entry, WaitPhase phase, double delta, double realDelta)
{
    detail::TimedWait& wait = *entry.wait;
    if (wait.token.IsCancelled()) {
        wait.result = Wait::Cancelled;
        return true;
    }
    if (phase != WaitPhase::EndOfFrame && entry.frame == GameTime::FrameCount())
        return false;
    if (wait.condition) {
        bool holds = false;
        if (!Loop::Guard("Wait", [&] { holds = wait.condition(); })) {
            wait.result = Wait::Cancelled;
            return true;
        }
        return holds;
    }
    if (wait.clock == detail::TimedWait::Clock::Frames)
        return true;
    wait.seconds -= wait.clock == detail::TimedWait::Clock::Real ? realDelta : delta;
    return wait.seconds <= 1e-6;
}
}

namespace detail {
void RunWaits(WaitPhase phase)
{
    Waits& waits = State<Waits>();
    if (phase == WaitPhase::Update)
        for (auto ready = std::exchange(waits.soon, {}); auto& waiter : ready)
            waiter.Resume();

    auto& list = waits.lists[static_cast<int>(phase)];
    const std::size_t count = list.size(); // those that begin meanwhile are looked at in the next pass
    const double delta = GameTime::Delta(), realDelta = GameTime::RealDelta();
    for (std::size_t i = 0; i < count; i++) {
        if (list[i].waiter.IsOver()) {
            const Waiter dropped = std::move(list[i].waiter);
        } else if (IsOver(list[i], phase, delta, realDelta)) {
            Waiter ready = std::move(list[i].waiter);
            ready.Resume();
        }
    }
    std::erase_if(list, [](const Entry& entry) { return !entry.waiter; });
}
}

void detail::ResumeSoon(Waiter waiter)
{
    if (Waits& waits = State<Waits>(); !waits.isClosing)
        waits.soon.push_back(std::move(waiter));
}

void detail::LogForgotten(const std::exception_ptr& error)
{
    try {
        std::rethrow_exception(error);
    } catch (...) {
        Loop::LogCaught("Task");
    }
}

void detail::TimedWait::Begin(Waiter waiter) { State<Waits>().lists[static_cast<int>(phase)].push_back({ std::move(waiter), this, GameTime::FrameCount() }); }

int GameTime::WaitCount()
{
    const Waits& waits = State<Waits>();
    return static_cast<int>(waits.lists[0].size() + waits.lists[1].size() + waits.lists[2].size() + waits.soon.size());
}

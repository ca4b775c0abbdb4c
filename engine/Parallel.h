#pragma once
#include "engine/Display.h"
#include "engine/Task.h"
#include <atomic>
#include <functional>
#include <thread>

// Runs action(0) to action(count - 1) on all cores and returns when the last has ended. An action may touch nothing
// that another one changes.
void Parallel(int count, const std::function<void(int)>& action);

// Runs `work` on one of the threads that also serve `Parallel`, as soon as one is free. Whoever it needs waits for its end.
void RunSoon(std::function<void()> work);

// Runs `work` while the frames go on; without a window, where nobody sees them, they wait for it. It may touch nothing of the game's, not
// even the log, but what the caller keeps for it until then: what goes wrong is thrown, and the task fails with it.
inline Task<> InBackground(std::function<void()> work)
{
    std::exception_ptr error;
    std::atomic<bool> isDone = false;
    std::jthread thread([&] {
        try {
            work();
        } catch (...) {
            error = std::current_exception();
        }
        isDone = true;
    });
    if (!Display::IsOpen())
        thread.join();
    co_await GameTime::Until([&] { return isDone.load(); });
    if (error)
        std::rethrow_exception(error);
}

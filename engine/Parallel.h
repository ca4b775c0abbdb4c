#pragma once
#include "engine/Display.h"
#include "engine/Task.h"
#include <atomic>
#include <functional>
#include <thread>

// Runs action(0) to action(count - 1) on all cores and returns when the last has ended. An action may touch nothing
// that another one changes.
void Parallel(int count, const std::function<void(int)>& action);

// Runs `work` while the frames go on; without a window, where nobody sees them, at once. It may touch nothing of the game's, not even
// the log: what goes wrong is thrown, and the task fails with it.
template<class Work>
Task<std::invoke_result_t<Work>> InBackground(Work work)
{
    if (!Display::IsOpen())
        co_return work();
    std::optional<std::invoke_result_t<Work>> result;
    std::exception_ptr error;
    std::atomic<bool> isDone = false;
    const std::jthread thread([&] {
        try {
            result.emplace(work());
        } catch (...) {
            error = std::current_exception();
        }
        isDone = true;
    });
    co_await GameTime::Until([&] { return isDone.load(); });
    if (error)
        std::rethrow_exception(error);
    co_return std::move(*result);
}

#include "engine/Parallel.h"
#include <algorithm>
#include <condition_variable>
#include <deque>
#include <memory>
#include <mutex>
#include <vector>

namespace {
// For the whole process; begun with the first work.
class Helpers {
public:
    Helpers()
    {
        for (int i = 1; i < Cores(); i++)
            threads.emplace_back([this](std::stop_token stop) { Work(stop); });
    }
    static int Cores()
    {
        static const auto count = static_cast<int>(std::clamp(std::thread::hardware_concurrency(), 2u, 16u)); // reads a file each time
        return count;
    }

    void Add(std::function<void()> work)
    {
        const std::lock_guard lock(mutex);
        waiting.push_back(std::move(work));
        isNew.notify_one();
    }

private:
    void Work(std::stop_token stop)
    {
        std::unique_lock lock(mutex);
        while (isNew.wait(lock, stop, [this] { return !waiting.empty(); })) {
            auto work = std::move(waiting.front());
            waiting.pop_front();
            lock.unlock();
            work();
            work = nullptr;
            lock.lock();
        }
    }

    std::mutex mutex; // of what waits
    std::condition_variable_any isNew;
    std::deque<std::function<void()>> waiting;
    std::vector<std::jthread> threads;
};

Helpers& AllHelpers()
{
    static Helpers helpers;
    return helpers;
}
}

void RunSoon(std::function<void()> work) { AllHelpers().Add(std::move(work)); }

void Parallel(int count, const std::function<void(int)>& action)
{
    struct Round {
        const std::function<void(int)>& action; // there as long as something is left to do
        int count;
        std::atomic<int> next = 0, left = count;

        void Work()
        {
            for (int i = next++; i < count; i = next++) {
                action(i);
                if (--left == 0)
                    left.notify_all();
            }
        }
        // Each helper wakes the next one: waking a resting core costs more than many an action, and the caller has other things to do.
        static void Invite(const std::shared_ptr<Round>& round, int helpers)
        {
            if (helpers > 0 && round->next < round->count)
                RunSoon([round, helpers] {
                    Invite(round, helpers - 1);
                    round->Work();
                });
        }
    };
    const auto round = std::make_shared<Round>(action, count);
    Round::Invite(round, std::min(count, Helpers::Cores()) - 1);
    round->Work();
    for (int left = round->left; left > 0; left = round->left)
        round->left.wait(left);
}

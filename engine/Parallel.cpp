#include "engine/Parallel.h"
#include <algorithm>
#include <atomic>
#include <thread>
#include <vector>

void Parallel(int count, const std::function<void(int)>& action)
{
    std::atomic<int> next = 0;
    const auto work = [&] {
        for (int i = next++; i < count; i = next++)
            action(i);
    };
    std::vector<std::jthread> helpers;
    const int cores = static_cast<int>(std::max(1u, std::thread::hardware_concurrency()));
    for (int i = 1; i < std::min(count, cores); i++)
        helpers.emplace_back(work);
    work();
}

#pragma once
#include <functional>

// Runs action(0) to action(count - 1) on all cores and returns when the last has ended. An action may touch nothing
// that another one changes.
void Parallel(int count, const std::function<void(int)>& action);

#pragma once
#include "engine/Task.h"

// Three covers over the screen while the game waits for something. Each counts who holds it and shows from the first
// Create to the last Hide; every Create needs its Hide on all paths.

namespace IndicatorUtils { // the spinner: requests, purchases, downloads
Task<> Create();
Task<> HideIndicator();
int GetIndicatorCount();
}
namespace ScreenBlockUtils { // while a template loads
Task<> Create();
Task<> Hide();
int GetScreenBlockCount();
}
namespace DontShowIndicatorUtils { // draws nothing: start-up and loading
Task<> Create();
Task<> Hide();
int GetIndicatorCount();
}

// Does the work behind one of them, which is gone before the caller learns how it ended:
//     co_await Behind(&IndicatorUtils::Create, &IndicatorUtils::HideIndicator, &LoadTables);
template<class Work>
std::invoke_result_t<Work> Behind(Task<> (*create)(), Task<> (*hide)(), Work work)
{
    co_await create();
    const auto result = work();
    try {
        co_await result;
    } catch (...) { // the caller's, see below
    }
    co_await hide();
    co_return co_await result;
}

#pragma once
#include "engine/Reactive.h"
#include <functional>
#include <string_view>

// One frame, in this order: results of other threads; physics steps; input; waits of the update
// phase; frame hooks; tweens; figures; camera; late hooks; waits of the last phase; end-of-frame tasks, then waits for the
// end of the frame; layout; and, when somebody looks, drawing. Destroyed objects are freed last.
namespace Loop {

// The places that other parts of the engine fill. Each says so beside its code:
//     static const Loop::Part figures{ Loop::Place::Figures, &MoveFigures };
// Results also run while the program is paused. Quit runs once, behind the quit hooks.
enum class Place { Results, Input, Tweens, Figures, Camera, Layout, Quit, Count };
struct Part {
    Part(Place place, void (*run)());
};

void RunFrame(double seconds); // real seconds since the last one

// Tasks that run every time until they answer false.
enum class Repeat { Frame, Step, EndOfFrame };
void Register(Repeat when, std::function<bool()> task);

// A paused program runs no frames and counts no time. The components are told.
void SetPaused(bool isPaused);
bool IsPaused();
void SetFocus(bool hasFocus);
[[nodiscard]] Subscription OnFocus(std::function<void(bool hasFocus)> listener); // for who is no component

// Quitting: whoever registered is asked each frame until it answers that it is finished, for at most 5 s; then the quit
// hooks run and the program ends.
void BeforeQuit(std::function<bool()> isFinished);
void Quit();
bool IsEnding();   // somebody wants to quit: no new messages
bool IsQuitting(); // the quit hooks have begun; the program ends after this frame

// Runs one of the runtime's borders: an error is logged with the place and ends nothing else. False when it failed.
template<class F>
bool Guard(std::string_view where, F&& action);
void LogCaught(std::string_view where); // inside a catch block
}

template<class F>
bool Loop::Guard(std::string_view where, F&& action)
{
    try {
        action();
        return true;
    } catch (...) {
        LogCaught(where);
        return false;
    }
}

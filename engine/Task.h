#pragma once
#include "engine/Ref.h"
#include <concepts>
#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

class Component;

// How a game waits.
//
//     Task<int> CountDown(Ref<Label> label, int from)      // arguments by value: the caller's own may be gone
//     {
//         for (; from > 0 && label; from--) {
//             label->SetText(std::to_string(from));
//             co_await GameTime::Delay(1);
//         }
//         co_return from;
//     }
//
// A Task starts at the call and runs to its first real wait; waiting for something finished does not yield. It goes on
// when objects are hidden or destroyed. Nobody has to wait for it: an error is then logged. A LifeTask is an operation
// of a component; it may use `this`, because it is dropped at its next wait once the component is hidden or destroyed.
// No lambda with captures may be a coroutine.

enum class Wait { Done, Cancelled };

namespace detail {
// A coroutine that stands still. Destroying it destroys the coroutine with all it holds.
class Waiter {
public:
    Waiter() = default;
    template<class Promise>
    explicit Waiter(std::coroutine_handle<Promise> frame) : frame(frame)
    {
        if constexpr (requires { frame.promise().owner; }) {
            owner = frame.promise().owner;
            life = frame.promise().life;
        }
    }
    Waiter(Waiter&& other) noexcept : frame(std::exchange(other.frame, nullptr)), owner(other.owner), life(other.life) {}
    Waiter& operator=(Waiter&& other) noexcept
    {
        Waiter old(std::move(*this));
        frame = std::exchange(other.frame, nullptr);
        owner = other.owner;
        life = other.life;
        return *this;
    }
    ~Waiter()
    {
        if (frame)
            std::exchange(frame, nullptr).destroy();
    }

    explicit operator bool() const { return static_cast<bool>(frame); }
    bool IsOver() const { return owner && owner->life != life; } // its component was hidden meanwhile
    void Resume()
    {
        const auto resumed = std::exchange(frame, nullptr);
        IsOver() ? resumed.destroy() : resumed.resume();
    }

private:
    std::coroutine_handle<> frame;
    const RefSlot* owner = nullptr;
    std::uint32_t life = 0;
};

void ResumeSoon(Waiter waiter); // in the next pass of the update phase
void LogForgotten(const std::exception_ptr& error);

struct TaskStateBase {
    std::vector<Waiter> waiting;
    std::exception_ptr error;
    bool isDone = false;
    bool isErrorSeen = false;

    ~TaskStateBase()
    {
        if (error && !isErrorSeen)
            LogForgotten(error);
    }
    void Finish()
    {
        isDone = true;
        for (auto ready = std::exchange(waiting, {}); auto& waiter : ready)
            waiter.Resume();
    }
};
template<class T> struct TaskState : TaskStateBase {
    std::optional<T> value;
};
template<> struct TaskState<void> : TaskStateBase {};

// The coroutine's own things are gone before anybody learns that it has ended.
struct FinalStep {
    bool await_ready() noexcept { return false; }
    template<class Promise>
    void await_suspend(std::coroutine_handle<Promise> frame) noexcept
    {
        const auto state = std::exchange(frame.promise().state, nullptr);
        frame.destroy();
        state->Finish();
    }
    void await_resume() noexcept {}
};
}

template<class T = void>
class [[nodiscard]] Task;

template<class T>
struct TaskPromiseBase {
    std::shared_ptr<detail::TaskState<T>> state = std::make_shared<detail::TaskState<T>>();
    ~TaskPromiseBase()
    {
        if (state) // dropped on its way: so is whoever waits for its end
            state->waiting.clear();
    }
    std::suspend_never initial_suspend() noexcept { return {}; }
    detail::FinalStep final_suspend() noexcept { return {}; }
    void unhandled_exception() { state->error = std::current_exception(); }
    Task<T> get_return_object() { return Task<T>(state); }
};
template<class T>
struct TaskPromise : TaskPromiseBase<T> {
    template<std::convertible_to<T> U>
    void return_value(U&& value)
    {
        this->state->value.emplace(std::forward<U>(value));
    }
};
template<>
struct TaskPromise<void> : TaskPromiseBase<void> {
    void return_void() {}
};

template<class T>
class [[nodiscard]] Task {
public:
    using promise_type = TaskPromise<T>;
    Task() : state(std::make_shared<detail::TaskState<T>>()) // finished, with the default value
    {
        if constexpr (!std::is_void_v<T>)
            state->value.emplace();
        state->isDone = true;
    }
    explicit Task(std::shared_ptr<detail::TaskState<T>> state) : state(std::move(state)) {}

    bool IsDone() const { return state->isDone; }
    void Forget() const {} // "nobody waits for this one"

    bool await_ready() const { return state->isDone; }
    template<class Promise>
    void await_suspend(std::coroutine_handle<Promise> frame) const
    {
        state->waiting.emplace_back(frame);
    }
    T await_resume() const
    {
        if (state->error) {
            state->isErrorSeen = true;
            std::rethrow_exception(state->error);
        }
        if constexpr (!std::is_void_v<T>)
            return *state->value;
    }

private:
    std::shared_ptr<detail::TaskState<T>> state;
};

// The task of one showing of a component. Waiting for one tells whether it came to its end or was dropped.
class LifeTask {
public:
    struct promise_type {
        const RefSlot* owner;
        std::uint32_t life;
        std::shared_ptr<detail::TaskState<void>> state = std::make_shared<detail::TaskState<void>>();

        template<class C, class... Args>
        promise_type(C& self, Args&&...) : owner(self.Slot()), life(owner->life)
        {
            static_assert(std::is_base_of_v<Component, C>, "a LifeTask is an operation of a component");
        }
        ~promise_type()
        {
            if (state && !isAtEnd)
                for (auto& waiter : std::exchange(state->waiting, {}))
                    detail::ResumeSoon(std::move(waiter));
        }
        LifeTask get_return_object() { return LifeTask(state); }
        std::suspend_never initial_suspend() noexcept { return {}; }
        detail::FinalStep final_suspend() noexcept
        {
            isAtEnd = true;
            return {};
        }
        void return_void() {}
        void unhandled_exception() { state->error = std::current_exception(); }
        bool isAtEnd = false;
    };

    void Forget() const {}
    bool await_ready() const { return state->isDone; }
    template<class Promise>
    void await_suspend(std::coroutine_handle<Promise> frame) const
    {
        state->waiting.emplace_back(frame);
    }
    Wait await_resume() const
    {
        if (state->error) {
            state->isErrorSeen = true;
            std::rethrow_exception(state->error);
        }
        return state->isDone ? Wait::Done : Wait::Cancelled;
    }

private:
    explicit LifeTask(std::shared_ptr<detail::TaskState<void>> state) : state(std::move(state)) {}
    std::shared_ptr<detail::TaskState<void>> state;
};

// Cancelling only marks: the waiting task goes on in the next pass of its phase and is told so.
class CancelToken {
public:
    CancelToken() = default; // never cancelled
    bool IsCancelled() const { return mark && *mark; }

private:
    friend class CancelSource;
    explicit CancelToken(std::shared_ptr<bool> mark) : mark(std::move(mark)) {}
    std::shared_ptr<bool> mark;
};
class CancelSource {
public:
    CancelToken Token() const { return CancelToken(mark); }
    void Cancel() { *mark = true; }
    void Renew() { *std::exchange(mark, std::make_shared<bool>(false)) = true; } // cancels and starts afresh
    bool IsCancelled() const { return *mark; }

private:
    std::shared_ptr<bool> mark = std::make_shared<bool>(false);
};

// Completed once, from anywhere on the main thread; later completions are ignored. Who waits goes on from the main loop.
template<class T>
class Completion {
public:
    bool TryComplete(T value)
    {
        if (state->value)
            return false;
        state->value.emplace(std::move(value));
        for (auto& waiter : std::exchange(state->waiting, {}))
            detail::ResumeSoon(std::move(waiter));
        return true;
    }
    bool IsComplete() const { return state->value.has_value(); }

    bool await_ready() const { return IsComplete(); }
    template<class Promise>
    void await_suspend(std::coroutine_handle<Promise> frame) const
    {
        state->waiting.emplace_back(frame);
    }
    T await_resume() const { return *state->value; }

private:
    struct State {
        std::optional<T> value;
        std::vector<detail::Waiter> waiting;
    };
    std::shared_ptr<State> state = std::make_shared<State>(); // copies complete together
};

enum class WaitPhase { Update, Last, EndOfFrame };

namespace detail {
struct TimedWait {
    enum class Clock { Frames, Scaled, Real } clock;
    WaitPhase phase;
    double seconds;
    CancelToken token;
    std::function<bool()> condition = nullptr;
    Wait result = Wait::Done;

    bool await_ready() const { return condition && !token.IsCancelled() && condition(); }
    template<class Promise>
    void await_suspend(std::coroutine_handle<Promise> frame)
    {
        Begin(Waiter(frame));
    }
    Wait await_resume() const { return result; }
    void Begin(Waiter waiter);
};
}

// Waits and clocks. A delay is tested once a frame, from the frame after the one in which it began; 0 is one frame.
namespace GameTime {
using detail::TimedWait;
inline TimedWait Delay(double seconds, CancelToken token = {}) { return { TimedWait::Clock::Scaled, WaitPhase::Update, seconds, std::move(token) }; }
inline TimedWait DelayReal(double seconds, CancelToken token = {}) { return { TimedWait::Clock::Real, WaitPhase::Update, seconds, std::move(token) }; }
inline TimedWait NextFrame(CancelToken token = {}) { return { TimedWait::Clock::Frames, WaitPhase::Update, 0, std::move(token) }; }
// After all updates of the next frame.
inline TimedWait LastPhase(CancelToken token = {}) { return { TimedWait::Clock::Frames, WaitPhase::Last, 0, std::move(token) }; }
// The end of this frame, after the merged events have run.
inline TimedWait EndOfFrame(CancelToken token = {}) { return { TimedWait::Clock::Frames, WaitPhase::EndOfFrame, 0, std::move(token) }; }
// Tested at once, then once a frame.
inline TimedWait Until(std::function<bool()> condition, CancelToken token = {})
{
    return { TimedWait::Clock::Frames, WaitPhase::Update, 0, std::move(token), std::move(condition) };
}

double Delta();       // seconds of this frame, or of the physics step that runs now, times the scale
double RealDelta();   // the same without the scale
double RealSeconds(); // since the start; stands still while the program is paused
std::uint64_t FrameCount();
int WaitCount(); // coroutines that stand still now
float Scale();
void SetScale(float scale);                    // 0 stops movement, scaled waits and physics; requests, input and real waits go on
inline constexpr double stepLength = 1.0 / 60; // of one physics step, in scaled seconds
}

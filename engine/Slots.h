#pragma once
#include "engine/Log.h"
#include <array>
#include <cstddef>
#include <string>
#include <type_traits>

// How a lower layer calls what a higher one knows. Slots are filled when the program starts, by the file that has the
// answer; nobody has to touch the code that asks.

// One operation. The asking side declares it:   inline Slot<void()> applyTotalStats{ "applyTotalStats" };
// the answering .cpp fills it:                  static const Fill rebuild{ applyTotalStats, &PlayerStatUtils::ApplyTotalStats };
// An empty slot does nothing, answers with the default value and says so once in the log.
template<class Signature>
class Slot;
template<class R, class... Args>
class Slot<R(Args...)> {
public:
    using Operation = R (*)(Args...);
    constexpr explicit Slot(const char* name) : name(name) {}

    R operator()(Args... args) const
    {
        if (operation)
            return operation(std::forward<Args>(args)...);
        Log::InfoOnce("[Slot] Nothing fills " + std::string(name) + " yet");
        if constexpr (!std::is_void_v<R>)
            return R();
    }
    explicit operator bool() const { return operation; }

private:
    template<class> friend struct Fill;
    const char* name;
    Operation operation = nullptr;
};
template<class Signature>
struct Fill {
    Fill(Slot<Signature>& slot, typename Slot<Signature>::Operation operation) { slot.operation = operation; }
};

// Many operations in a fixed order. The asking side's enumeration states the order and ends with Count; each feature
// fills its own place; empty places are skipped.
//     using StatSources = SlotList<StatStep, void()>;
//     static const StatSources::Fill source{ StatStep::Profile, &AddProfileStats };    // in the feature
//     StatSources::ForEach([](StatStep step, auto apply) { apply(); });                // where they are asked
template<class Order, class Signature>
class SlotList {
public:
    using Operation = Signature*;
    struct Fill {
        Fill(Order place, Operation operation) { Places()[static_cast<std::size_t>(place)] = operation; }
    };
    template<class Visit>
    static void ForEach(Visit&& visit)
    {
        for (std::size_t i = 0; i < count; i++)
            if (Places()[i])
                visit(static_cast<Order>(i), Places()[i]);
    }
    static Operation At(Order place) { return Places()[static_cast<std::size_t>(place)]; }

private:
    static constexpr std::size_t count = static_cast<std::size_t>(Order::Count);
    static std::array<Operation, count>& Places()
    {
        static std::array<Operation, count> places{};
        return places;
    }
};

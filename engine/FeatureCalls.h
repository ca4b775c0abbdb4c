#pragma once
#include "engine/Fields.h"
#include "engine/Log.h"
#include <algorithm>
#include <array>
#include <cstddef>
#include <string>
#include <type_traits>

// How a lower layer calls what a higher one knows. The calls are answered when the program starts, by the file that has the
// answer; nobody has to touch the code that asks.

// One operation. The asking side declares it:   inline FeatureCall<void()> applyTotalStats{ "applyTotalStats" };
// the answering .cpp fills it:                  static const Fill rebuild{ applyTotalStats, &PlayerStatUtils::ApplyTotalStats };
// An unanswered one does nothing, answers with the default value and says so once in the log.
template<class Signature>
class FeatureCall;
template<class R, class... Args>
class FeatureCall<R(Args...)> {
public:
    using Operation = R (*)(Args...);
    constexpr explicit FeatureCall(const char* name) : name(name) {}

    R operator()(Args... args) const
    {
        if (operation)
            return operation(std::forward<Args>(args)...);
        Log::InfoOnce("[FeatureCall] Nothing answers " + std::string(name) + " yet");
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
    Fill(FeatureCall<Signature>& call, typename FeatureCall<Signature>::Operation operation) { call.operation = operation; }
};

// Many operations in a fixed order. The asking side's enumeration states the order and ends with Count, unless it is a NAMED_ENUM; each feature
// fills its own place; empty places are skipped.
//     using StatSources = FeatureCalls<StatStep, void()>;
//     static const StatSources::Fill source{ StatStep::Profile, &AddProfileStats };    // in the feature
//     StatSources::ForEach([](StatStep step, auto apply) { apply(); });                // where they are asked
template<class Order, class Signature>
class FeatureCalls {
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
    static bool IsEmpty()
    {
        return std::ranges::all_of(Places(), [](Operation operation) { return !operation; });
    }
    static Operation At(Order place) { return Places()[static_cast<std::size_t>(place)]; }

private:
    static constexpr std::size_t count = [] {
        if constexpr (NamedEnum<Order>)
            return enumCount<Order>;
        else
            return static_cast<int>(Order::Count);
    }();
    static std::array<Operation, count>& Places()
    {
        static std::array<Operation, count> places{};
        return places;
    }
};

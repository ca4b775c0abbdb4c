#pragma once
#include "engine/Context.h"
#include <algorithm>
#include <cstddef>
#include <utility>

namespace detail {
template<std::size_t size>
struct FixedText {
    char text[size];
    constexpr FixedText(const char (&from)[size]) { std::copy_n(from, size, text); }
};
void RegisterNotBuilt(const char* name);
void LogNotBuilt(const char* name);
template<FixedText name>
struct NotBuiltOperation {
    static inline const bool isRegistered = (RegisterNotBuilt(name.text), true);
    static void Call() // some are called at each hit
    {
        static Context* told = nullptr;
        if (std::exchange(told, Context::current) != Context::current)
            (void)isRegistered, LogNotBuilt(name.text);
    }
};
}

// The body of an operation that others call before it is built: `return NotBuilt("ItemUtils::FindItem"), nullptr;`
// `do notbuilt` lists all of them, called in this run or not.
#define NotBuilt(name) detail::NotBuiltOperation<name>::Call()

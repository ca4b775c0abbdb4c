#include "engine/Context.h"

Context* Context::current = nullptr;

Context::Context() : outer(current) { current = this; }

Context::~Context()
{
    // What a destructor asks for anew is destroyed as well.
    while (!kept.empty()) {
        Kept last = kept.back();
        kept.pop_back();
        last.destroy(last.state);
        slots[last.index] = nullptr;
    }
    current = outer;
}

std::size_t Context::NextIndex()
{
    static std::size_t next = 0;
    return next++;
}

void Context::Keep(std::size_t index, void* state, void (*destroy)(void*))
{
    if (index >= slots.size())
        slots.resize(index + 1);
    slots[index] = state;
    kept.push_back({ index, state, destroy });
}

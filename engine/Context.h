#pragma once
#include <cstddef>
#include <vector>

// All state that lives for one whole run. Each kind is made at its first use and destroyed in reverse order.
// A test makes a fresh context in one line; the newest living context is the current one.
class Context {
public:
    Context();
    ~Context();
    Context(const Context&) = delete;
    Context& operator=(const Context&) = delete;

    static Context* current;

    template<class T>
    T& Get()
    {
        static const std::size_t index = NextIndex();
        if (index >= slots.size() || !slots[index]) [[unlikely]]
            Keep(index, new T, [](void* state) { delete static_cast<T*>(state); });
        return *static_cast<T*>(slots[index]);
    }

private:
    static std::size_t NextIndex();
    void Keep(std::size_t index, void* state, void (*destroy)(void*));

    struct Kept {
        std::size_t index;
        void* state;
        void (*destroy)(void*);
    };
    std::vector<void*> slots;
    std::vector<Kept> kept; // in order of creation
    Context* outer;
};

// The one T of this run: State<PlayerStats>().MaxHp
template<class T>
T& State()
{
    return Context::current->Get<T>();
}

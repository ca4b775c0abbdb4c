#pragma once
#include <cstdint>
#include <type_traits>

// What a reference knows of an object; it stays readable after the object is gone.
struct RefSlot {
    std::uint32_t generation = 0; // rises when the object is destroyed
    std::uint32_t life = 0;       // rises each time it is hidden
    RefSlot* nextFree = nullptr;
};

// Base of everything that a Ref can hold: scene objects, components, player records.
class Referable {
public:
    Referable() = default;
    Referable(const Referable&) {} // a copy is an object of its own
    Referable& operator=(const Referable&) { return *this; }
    ~Referable() { EndReferences(); }

    const RefSlot* Slot() const { return slot ? slot : MakeSlot(); }

protected:
    void EndReferences(); // all references test false from now on
    void EndLife()
    {
        if (slot)
            slot->life++;
    }

private:
    const RefSlot* MakeSlot() const;
    mutable RefSlot* slot = nullptr; // made for the first reference
};

// A weak handle: tests false when empty and once its object is destroyed. It can be kept over any wait,
// and works with a type that is only declared.
template<class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object)
    {
        if (object) {
            pointer = object;
            slot = object->Slot();
            generation = slot->generation;
        }
    }
    Ref(T& object) : Ref(&object) {}
    template<class U>
        requires(!std::is_same_v<U, T> && std::is_convertible_v<U*, T*>)
    Ref(const Ref<U>& other) : Ref(other.Get())
    {
    }

    explicit operator bool() const { return slot && slot->generation == generation; }
    bool IsDestroyed() const { return slot && slot->generation != generation; } // false when it never held anything
    T* Get() const { return *this ? pointer : nullptr; }
    T* operator->() const { return pointer; }
    T& operator*() const { return *pointer; }
    friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }

protected:
    T* pointer = nullptr;
    const RefSlot* slot = nullptr;
    std::uint32_t generation = 0;
};

// An element that a component can't do without. The check of the templates names those that lack it, so nobody asks before
// each use.
template<class T>
class Needed : public Ref<T> {
public:
    using Ref<T>::Ref;
    Needed(const Ref<T>& other) : Ref<T>(other) {}
};

// A Ref that turns empty when its object is hidden as well: a pooled object's next life is not meant.
template<class T>
class LifeRef : private Ref<T> {
public:
    LifeRef() = default;
    LifeRef(T* object) : Ref<T>(object), life(this->slot ? this->slot->life : 0) {}
    LifeRef(T& object) : LifeRef(&object) {}

    explicit operator bool() const { return Ref<T>::operator bool() && this->slot->life == life; }
    T* Get() const { return *this ? this->pointer : nullptr; }
    using Ref<T>::operator->;
    using Ref<T>::operator*;

private:
    std::uint32_t life = 0;
};

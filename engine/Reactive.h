#pragma once
#include <algorithm>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

// Ends what it stands for when it is destroyed or given another value.
class Subscription {
public:
    Subscription() = default;
    explicit Subscription(std::function<void()> end) : end(std::move(end)) {}
    Subscription(Subscription&& other) noexcept : end(std::exchange(other.end, nullptr)) {}
    Subscription& operator=(Subscription&& other) noexcept
    {
        End();
        end = std::exchange(other.end, nullptr);
        return *this;
    }
    ~Subscription() { End(); }
    void End()
    {
        if (auto ending = std::exchange(end, nullptr))
            ending();
    }
    explicit operator bool() const { return static_cast<bool>(end); }

private:
    std::function<void()> end;
};

// Holds subscriptions until something ends: a showing, an object, a record.
class Scope {
public:
    void Keep(Subscription subscription) { kept.push_back(std::move(subscription)); }
    void OnEnd(std::function<void()> action) { Keep(Subscription(std::move(action))); }
    void End()
    {
        for (auto ending = std::exchange(kept, {}); auto& subscription : ending)
            subscription.End();
    }
    ~Scope() { End(); }

private:
    friend class Tween;
    std::vector<Subscription> kept;
    bool endsTweens = false; // one of those kept does so, for all tweens of this scope
};

// Listeners of one value. Adding and ending during a notification count from the next one.
template<class... Args>
class Listeners {
public:
    [[nodiscard]] Subscription Add(std::function<void(Args...)> listener)
    {
        if (entries.size() >= tidyAt) { // a value that never changes tells nobody, but screens come and go
            TidyUp();
            tidyAt = std::max<std::size_t>(16, entries.size() * 2);
        }
        auto entry = std::make_shared<Entry>(std::move(listener));
        entries.push_back(entry);
        return Subscription([entry = std::weak_ptr(entry)] {
            if (const auto live = entry.lock())
                live->isOn = false;
        });
    }
    void operator()(Args... args)
    {
        TidyUp();
        for (const auto present = entries; const auto& entry : present)
            if (entry->isOn)
                entry->listener(args...);
    }
    bool IsEmpty() const { return entries.empty(); }

private:
    struct Entry {
        std::function<void(Args...)> listener;
        bool isOn = true;
    };
    void TidyUp()
    {
        std::erase_if(entries, [](const auto& entry) { return !entry->isOn; });
    }
    std::vector<std::shared_ptr<Entry>> entries;
    std::size_t tidyAt = 16; // entries
};

// A value that tells when it really changes. Listeners run inside the assignment.
template<class T>
class Reactive {
public:
    Reactive(T value = {}) : value(std::move(value)) {}
    Reactive(const Reactive& other) : value(other.value) {}
    Reactive& operator=(const Reactive& other) { return *this = other.value; }

    const T& Get() const { return value; }
    operator const T&() const { return value; }
    Reactive& operator=(T next)
    {
        if (next == value)
            return *this;
        value = std::move(next);
        if (listeners && !listeners->IsEmpty()) {
            const T told = value; // a listener may assign again
            (*listeners)(told);
        }
        return *this;
    }
    // A new listener hears the present value at once.
    [[nodiscard]] Subscription Subscribe(std::function<void(const T&)> listener)
    {
        listener(value);
        return SubscribeSkippingFirst(std::move(listener));
    }
    [[nodiscard]] Subscription SubscribeSkippingFirst(std::function<void(const T&)> listener)
    {
        if (!listeners)
            listeners = std::make_unique<Listeners<const T&>>();
        return listeners->Add(std::move(listener));
    }

private:
    T value;
    std::unique_ptr<Listeners<const T&>> listeners; // most values have none
};

// A list that tells when its count changes: nothing at subscription, nothing when an element is replaced.
template<class T>
class ObservableList {
public:
    const std::vector<T>& Items() const { return items; }
    std::size_t Count() const { return items.size(); }
    const T& operator[](std::size_t place) const { return items[place]; }
    void Set(std::size_t place, T item) { items[place] = std::move(item); }
    void Add(T item)
    {
        items.push_back(std::move(item));
        countChanged(items.size());
    }
    void Clear()
    {
        if (items.empty())
            return;
        items.clear();
        countChanged(0);
    }
    [[nodiscard]] Subscription SubscribeCount(std::function<void(std::size_t)> listener) { return countChanged.Add(std::move(listener)); }

private:
    std::vector<T> items;
    Listeners<std::size_t> countChanged;
};

#pragma once
#include <algorithm>
#include <concepts>
#include <cstddef>
#include <cstring>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

// An object and one of its operations. Two are equal when both parts are, so a listener is removed by naming it again:
//     onClick.Add({ this, &ShopPopup::OnBuy });  onClick.Remove({ this, &ShopPopup::OnBuy });
// A lambda works too and equals only copies of the handler made from it.
template<class... Args>
class Handler {
public:
    Handler() = default;
    template<class T, class B>
    Handler(T* object, void (B::*operation)(Args...)) : object(static_cast<B*>(object))
    {
        static_assert(sizeof operation <= sizeof bytes);
        std::memcpy(bytes, &operation, sizeof operation);
        call = [](const Handler& handler, Args... args) {
            void (B::*member)(Args...);
            std::memcpy(&member, handler.bytes, sizeof member);
            (static_cast<B*>(handler.object)->*member)(args...);
        };
    }
    template<class F>
        requires(!std::same_as<std::remove_cvref_t<F>, Handler> && std::invocable<F&, Args...>)
    Handler(F&& callable) : function(std::make_shared<std::function<void(Args...)>>(std::forward<F>(callable)))
    {
        object = function.get();
        call = [](const Handler& handler, Args... args) { (*handler.function)(args...); };
    }

    void operator()(Args... args) const // an empty one does nothing
    {
        if (call)
            call(*this, args...);
    }
    explicit operator bool() const { return call; }
    friend bool operator==(const Handler& a, const Handler& b)
    {
        return a.object == b.object && a.call == b.call && !std::memcmp(a.bytes, b.bytes, sizeof a.bytes);
    }

private:
    void* object = nullptr;
    void (*call)(const Handler&, Args...) = nullptr;
    alignas(std::max_align_t) char bytes[16] = {};
    std::shared_ptr<std::function<void(Args...)>> function;
};

// Handlers in the order of adding. One added twice runs twice; removing takes the last equal one. A call walks the
// list as it was when the call began, so handlers may add and remove as they like, even destroy the list's owner.
template<class... Args>
class HandlerList {
public:
    void Add(Handler<Args...> handler)
    {
        if (handler)
            Own().push_back(std::move(handler));
    }
    void Remove(const Handler<Args...>& handler)
    {
        if (!list || std::find(list->begin(), list->end(), handler) == list->end())
            return;
        auto& own = Own();
        own.erase(std::find(own.rbegin(), own.rend(), handler).base() - 1);
    }
    void Clear() { list.reset(); }
    bool IsEmpty() const { return !list || list->empty(); }
    std::size_t Count() const { return list ? list->size() : 0; }
    void operator()(Args... args) const
    {
        if (const auto present = list)
            for (const auto& handler : *present)
                handler(args...);
    }
    // Takes the handlers out, for a caller that runs each of them once.
    std::vector<Handler<Args...>> Take()
    {
        std::vector<Handler<Args...>> taken;
        if (list)
            taken = *list;
        list.reset();
        return taken;
    }

private:
    std::vector<Handler<Args...>>& Own() // a list that is being walked is left alone
    {
        if (!list)
            list = std::make_shared<std::vector<Handler<Args...>>>();
        else if (list.use_count() > 1)
            list = std::make_shared<std::vector<Handler<Args...>>>(*list);
        return *list;
    }
    std::shared_ptr<std::vector<Handler<Args...>>> list;
};

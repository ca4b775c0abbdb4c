#pragma once
#include "engine/Fields.h"
#include "engine/Geometry.h"
#include "engine/Handler.h"
#include "engine/Name.h"
#include "engine/Ref.h"
#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <vector>

class Component;
class GameObject;

// What the runtime knows of a component class: its fields and operations by name. A class states them once,
//
//     class BuyPopup : public CommonPopup {
//     public:
//         void OnBuy();
//         FIELDS(CommonPopup, priceText, slots)
//         OPERATIONS(BuyPopup, CommonPopup, OnBuy)
//     private:
//         Ref<Label> priceText;
//         std::vector<Ref<ItemSlot>> slots;
//     };
//     COMPONENT(BuyPopup) // in the .cpp, which includes the classes that the fields refer to
//
// and a template can fill the fields and bind the operations, and a copy takes the fields over.

// Texts of templates become values through these. Add an overload beside a type of your own that may be a field.
bool FromText(std::string_view text, bool& value);
bool FromText(std::string_view text, int& value);
bool FromText(std::string_view text, long long& value);
bool FromText(std::string_view text, float& value);
bool FromText(std::string_view text, double& value);
bool FromText(std::string_view text, std::string& value);
bool FromText(std::string_view text, Name& value);
bool FromText(std::string_view text, Vec2& value); // "3 4", or "3" for both
bool FromText(std::string_view text, Vec3& value);
bool FromText(std::string_view text, Color& value); // "#RRGGBB" or "#RRGGBBAA"
bool FromText(std::string_view text, Color32& value);
template<NamedEnum E>
bool FromText(std::string_view text, E& value)
{
    const auto found = EnumFromName<E>(text);
    if (found)
        value = *found;
    return found.has_value();
}
template<class T>
    requires requires(std::string_view text, T& value) { FromText(text, value); }
bool FromText(std::string_view text, std::vector<T>& list) // "a, b, c"
{
    list.clear();
    while (!text.empty()) {
        const std::size_t comma = text.find(',');
        std::string_view piece = text.substr(0, comma);
        text = comma == std::string_view::npos ? std::string_view{} : text.substr(comma + 1);
        while (!piece.empty() && piece.front() == ' ')
            piece.remove_prefix(1);
        if (!FromText(piece, list.emplace_back()))
            return false;
    }
    return true;
}

struct OperationInfo {
    std::string_view name;
    void (*call)(Component& component, const std::string& argument);
    bool (*accepts)(std::string_view argument); // an empty one for operations without
};

// A handler list that a template can fill. Handlers bound there are copied with the template and stay when
// those added by code are cleared.
class EventBase {
public:
    struct BoundCall {
        Ref<Component> target;
        const OperationInfo* operation;
        std::string argument;
    };
    std::vector<BoundCall> boundCalls;

protected:
    void CallBound() const;
};
template<class... Args>
class Event : public EventBase {
public:
    Event() = default;
    Event(const Event& other) : EventBase(other) {} // never the handlers added by code
    Event& operator=(const Event& other)
    {
        boundCalls = other.boundCalls;
        return *this;
    }
    void Add(Handler<Args...> handler) { handlers.Add(std::move(handler)); }
    void Remove(const Handler<Args...>& handler) { handlers.Remove(handler); }
    void Clear() { handlers.Clear(); }
    bool IsEmpty() const { return boundCalls.empty() && handlers.IsEmpty(); }
    void operator()(Args... args) const
    {
        const HandlerList<Args...> present = handlers; // a bound call may destroy this list's owner
        CallBound();
        present(args...);
    }

private:
    HandlerList<Args...> handlers;
};

// How the runtime treats one type of field. An entry that is null doesn't apply.
struct FieldType {
    bool (*read)(std::string_view text, void* field) = nullptr; // an attribute's text; false: not readable
    void (*copy)(const void* from, void* to) = nullptr;         // references inside a copied tree follow it
    bool (*bind)(GameObject& element, void* field) = nullptr;   // a reference takes the element or its component
    bool (*isBound)(const void* field) = nullptr;               // a single reference that is set already
    EventBase* (*event)(void* field) = nullptr;
    const char* values = nullptr; // the names of an enumeration
    bool isNeeded = false;        // a template without it is wrong
};
struct FieldInfo {
    std::string_view name;
    std::ptrdiff_t offset; // from the Component
    const FieldType* type;
    void* In(Component& component) const { return reinterpret_cast<char*>(&component) + offset; }
    const void* In(const Component& component) const { return reinterpret_cast<const char*>(&component) + offset; }
};

// What the drawing of the scene takes a component for. A class of another role than its base's says so:
//     static constexpr DrawRole drawRole = DrawRole::Mask;
enum class DrawRole : std::uint8_t { None, Graphic, Group, Mask, Canvas };

struct ComponentKind {
    enum Hook : std::uint16_t { Started = 1, Step = 2, Frame = 4, LateFrame = 8 };

    std::string_view name;
    Component* (*create)();
    std::uint16_t hooks; // which of the frequent ones the class has
    DrawRole drawRole;
    std::vector<FieldInfo> (*makeFields)();
    std::vector<OperationInfo> operations;

    const std::vector<FieldInfo>& Fields() const; // the base's first
    const FieldInfo* FindField(std::string_view name) const;
    const OperationInfo* FindOperation(std::string_view name) const;

    static const ComponentKind* Find(std::string_view name);
    static std::vector<const ComponentKind*> All(); // those registered with COMPONENT, by name
    static void Register(const ComponentKind& kind);

private:
    mutable std::vector<FieldInfo> fields;
    mutable bool hasFields = false;
};

template<class T>
const ComponentKind& KindOf();

// --- the machinery behind FIELDS, OPERATIONS and COMPONENT -----------------------------------------------------------

#define QV_PARENS ()
#define QV_EXPAND(...) QV_EXPAND2(QV_EXPAND2(QV_EXPAND2(__VA_ARGS__)))
#define QV_EXPAND2(...) QV_EXPAND1(QV_EXPAND1(QV_EXPAND1(__VA_ARGS__)))
#define QV_EXPAND1(...) QV_EXPAND0(QV_EXPAND0(QV_EXPAND0(__VA_ARGS__)))
#define QV_EXPAND0(...) __VA_ARGS__
#define QV_OPERATIONS(Class, First, ...) \
    visit.template operator()<&Class::First>(#First); __VA_OPT__(QV_OPERATIONS_AGAIN QV_PARENS (Class, __VA_ARGS__))
#define QV_OPERATIONS_AGAIN() QV_OPERATIONS

#define OPERATIONS(Class, Base, ...)                                            \
    template<class V> static void VisitOperations(V&& visit)                    \
    {                                                                           \
        Base::VisitOperations(visit);                                           \
        __VA_OPT__(QV_EXPAND(QV_OPERATIONS(Class, __VA_ARGS__)))                \
    }
#define COMPONENT(Class) static const bool isRegistered##Class = (ComponentKind::Register(KindOf<Class>()), true);

namespace detail {
GameObject* CopyOf(GameObject* original); // inside a copied tree the copy, else the original
Component* CopyOf(Component* original);
Component* AsComponent(GameObject& element, bool (*fits)(Component&));

// The class's name as written, without its namespaces.
template<class T>
constexpr std::string_view TypeName()
{
    std::string_view name = __PRETTY_FUNCTION__;
    name = name.substr(name.find("T = ") + 4);
    name = name.substr(0, name.find(']'));
    const std::size_t colons = name.substr(0, name.find('<')).rfind("::");
    return colons == std::string_view::npos ? name : name.substr(colons + 2);
}

template<class T> inline constexpr bool isRef = false;
template<class T> inline constexpr bool isRef<Ref<T>> = true;
template<class T> inline constexpr bool isRef<Needed<T>> = true;
template<class T> inline constexpr bool isPart = false;
template<class T> inline constexpr bool isPart<Needed<T>> = true;
template<class T> inline constexpr bool isRefList = false;
template<class T> inline constexpr bool isRefList<std::vector<Ref<T>>> = true;

template<class T>
Ref<T> CopiedRef(const Ref<T>& from)
{
    if constexpr (std::is_same_v<T, GameObject>)
        return CopyOf(from.Get());
    else
        return static_cast<T*>(CopyOf(static_cast<Component*>(from.Get())));
}
template<class T>
Ref<T> RefInto(GameObject& element, const Ref<T>&)
{
    if constexpr (std::is_same_v<T, GameObject>)
        return &element;
    else
        return static_cast<T*>(AsComponent(element, [](Component& c) { return dynamic_cast<T*>(&c) != nullptr; }));
}

template<class F>
const FieldType& FieldTypeOf()
{
    static const FieldType type = [] {
        FieldType made;
        if constexpr (isRef<F>) {
            made.copy = [](const void* from, void* to) { *static_cast<F*>(to) = CopiedRef(*static_cast<const F*>(from)); };
            made.bind = [](GameObject& element, void* field) {
                const F found = RefInto(element, *static_cast<F*>(field));
                if (found)
                    *static_cast<F*>(field) = found;
                return static_cast<bool>(found);
            };
            made.isBound = [](const void* field) { return static_cast<bool>(*static_cast<const F*>(field)); };
            made.isNeeded = isPart<F>;
        } else if constexpr (isRefList<F>) {
            made.copy = [](const void* from, void* to) {
                static_cast<F*>(to)->clear();
                for (const auto& reference : *static_cast<const F*>(from))
                    static_cast<F*>(to)->push_back(CopiedRef(reference));
            };
            made.bind = [](GameObject& element, void* field) {
                const typename F::value_type found = RefInto(element, typename F::value_type{});
                if (found)
                    static_cast<F*>(field)->push_back(found);
                return static_cast<bool>(found);
            };
        } else {
            made.copy = [](const void* from, void* to) { *static_cast<F*>(to) = *static_cast<const F*>(from); };
            if constexpr (std::is_base_of_v<EventBase, F>)
                made.event = [](void* field) -> EventBase* { return static_cast<F*>(field); };
            else if constexpr (requires(std::string_view text, F& field) { FromText(text, field); })
                made.read = [](std::string_view text, void* field) { return FromText(text, *static_cast<F*>(field)); };
            if constexpr (NamedEnum<F>)
                made.values = NamesOf(F{});
        }
        return made;
    }();
    return type;
}

template<auto operation>
struct OperationOf;
template<class C, class R, class... Args, R (C::*operation)(Args...)>
struct OperationOf<operation> {
    static void Call(Component& component, const std::string& argument)
    {
        static_assert(sizeof...(Args) <= 1, "a template passes one argument at most");
        C& self = static_cast<C&>(component);
        if constexpr (sizeof...(Args) == 0)
            (void)(self.*operation)();
        else {
            std::tuple<std::remove_cvref_t<Args>...> value{};
            FromText(argument, std::get<0>(value));
            (void)(self.*operation)(std::get<0>(value));
        }
    }
    static bool Accepts(std::string_view argument)
    {
        if constexpr (sizeof...(Args) == 0)
            return argument.empty();
        else {
            std::tuple<std::remove_cvref_t<Args>...> value{};
            return FromText(argument, std::get<0>(value));
        }
    }
};

template<class T, class> struct Later {
    using Type = T; // which need not be complete before the template is used
};

// Whether T has its own version of a hook.
#define QV_HAS_HOOK(T, hook) (!std::is_same_v<decltype(&T::hook), decltype(&Base::hook)>)
}

template<class T>
const ComponentKind& KindOf()
{
    static const ComponentKind kind = [] {
        using Base = typename detail::Later<Component, T>::Type;
        ComponentKind made{};
        made.name = detail::TypeName<T>();
        made.create = []() -> Component* { return new T; };
        made.hooks = (QV_HAS_HOOK(T, OnStarted) ? ComponentKind::Started : 0) | (QV_HAS_HOOK(T, OnStep) ? ComponentKind::Step : 0)
                   | (QV_HAS_HOOK(T, OnFrame) ? ComponentKind::Frame : 0) | (QV_HAS_HOOK(T, OnLateFrame) ? ComponentKind::LateFrame : 0);
        made.drawRole = T::drawRole;
        made.makeFields = [] {
            const std::unique_ptr<T> sample(new T);
            std::vector<FieldInfo> fields;
            ForEachField(*sample, [&]<class F>(std::string_view name, F& field) {
                fields.push_back(
                    { name, reinterpret_cast<char*>(&field) - reinterpret_cast<char*>(static_cast<Base*>(sample.get())), &detail::FieldTypeOf<F>() });
            });
            return fields;
        };
        T::VisitOperations([&]<auto operation>(std::string_view name) {
            made.operations.push_back({ name, &detail::OperationOf<operation>::Call, &detail::OperationOf<operation>::Accepts });
        });
        return made;
    }();
    return kind;
}

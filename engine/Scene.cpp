#include "engine/Scene.h"
#include "engine/Loop.h"
#include <algorithm>

Scene::Scene() = default;

// The run is over: memory is freed, no hook runs any more.
Scene::~Scene()
{
    for (auto* list : { &roots, &models, &destroyed })
        for (GameObject* object : *list)
            delete object;
}

// The first one shown, in tree order.
template<class Fits>
static GameObject* Search(const std::vector<GameObject*>& objects, const Fits& fits)
{
    for (GameObject* object : objects) {
        if (!object->IsActive())
            continue;
        if (fits(*object))
            return object;
        if (GameObject* found = Search(object->Children(), fits))
            return found;
    }
    return nullptr;
}
GameObject* Scene::Find(std::string_view name) const
{
    return Search(roots, [name](const GameObject& object) { return object.name == name; });
}
GameObject* Scene::FindByTag(Name tag) const
{
    return Search(roots, [tag](const GameObject& object) { return object.tag == tag; });
}

void Scene::Enlist(Component& component)
{
    const std::uint16_t hooks = component.kind->hooks & ~component.listed;
    component.listed |= hooks;
    if (hooks & ComponentKind::Started && !component.isStarted)
        starting.push_back(&component);
    if (hooks & ComponentKind::Step)
        stepping.fresh.push_back(&component);
    if (hooks & ComponentKind::Frame)
        framing.fresh.push_back(&component);
    if (hooks & ComponentKind::LateFrame)
        lateFraming.fresh.push_back(&component);
}

void Scene::RunStarted()
{
    for (std::size_t i = 0; i < starting.size(); i++) {
        Component& component = *starting[i];
        if (!component.isEnabled || component.isStarted)
            continue;
        component.isStarted = true;
        Loop::Guard(component.kind->name, [&] { component.OnStarted(); });
    }
    for (Component* component : starting)
        component->listed &= ~ComponentKind::Started;
    starting.clear();
}

void Scene::Run(HookList& list, ComponentKind::Hook hook)
{
    const auto isOlder = [](const Component* a, const Component* b) { return a->age < b->age; };
    const auto call = [hook](Component& component) {
        try {
            switch (hook) {
            case ComponentKind::Step: return component.OnStep();
            case ComponentKind::Frame: return component.OnFrame();
            default: return component.OnLateFrame();
            }
        } catch (...) {
            Loop::LogCaught(component.kind->name);
        }
    };
    const auto join = [&](std::vector<Component*>& fresh) {
        merged.resize(list.running.size() + fresh.size());
        std::merge(list.running.begin(), list.running.end(), fresh.begin(), fresh.end(), merged.begin(), isOlder);
        std::swap(list.running, merged);
    };

    if (!starting.empty())
        RunStarted();
    if (!list.fresh.empty()) {
        std::sort(list.fresh.begin(), list.fresh.end(), isOlder);
        join(list.fresh);
        list.fresh.clear();
    }
    // The hidden ones leave the list on the way.
    std::size_t kept = 0;
    for (std::size_t i = 0; i < list.running.size(); i++) {
        Component* component = list.running[i];
        if (!component->isEnabled) {
            component->listed &= ~hook;
            continue;
        }
        list.running[kept++] = component;
        call(*component);
    }
    list.running.resize(kept);
    // What a hook has just shown gets its first call in this pass.
    while (!list.fresh.empty()) {
        RunStarted();
        justShown.clear();
        std::swap(justShown, list.fresh);
        std::sort(justShown.begin(), justShown.end(), isOlder);
        for (Component* component : justShown)
            if (component->isEnabled)
                call(*component);
        join(justShown);
    }
}

void Scene::Tell(void (*say)(Component&))
{
    const auto tell = [&](GameObject& object, const auto& self) -> void {
        for (std::size_t i = 0; i < object.components.size(); i++)
            if (object.components[i]->isCreated)
                Loop::Guard(object.components[i]->kind->name, [&] { say(*object.components[i]); });
        for (std::size_t i = 0; i < object.children.size(); i++)
            self(*object.children[i], self);
    };
    for (std::size_t i = 0; i < roots.size(); i++)
        tell(*roots[i], tell);
}

void Scene::FreeDestroyed()
{
    if (destroyed.empty())
        return;
    const auto leave = [](std::vector<Component*>& list, std::uint16_t hook) {
        std::erase_if(list, [&](Component* component) {
            if (!component->isEnabled)
                component->listed &= ~hook;
            return !component->isEnabled;
        });
    };
    for (auto [list, hook] : { std::pair(&stepping, ComponentKind::Step), { &framing, ComponentKind::Frame }, { &lateFraming, ComponentKind::LateFrame } }) {
        leave(list->running, hook);
        leave(list->fresh, hook);
    }
    leave(starting, ComponentKind::Started);
    for (GameObject* object : std::exchange(destroyed, {}))
        delete object;
}

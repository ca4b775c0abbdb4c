#pragma once
#include "engine/Context.h"
#include "engine/Log.h"
#include "engine/Scene.h"

// Base of every manager: a component that exists once and is reached from anywhere.
//     class SoundManager : public SingletonBehaviour<SoundManager> { ... };
//     COMPONENT(SoundManager) // in the .cpp: the first Instance() creates it through that
// A manager that replaces OnCreated, OnQuit or OnDestroyed calls the base's version first.
template<class T>
class SingletonBehaviour : public Component {
public:
    // Found in the scene or created. Null only once the program is quitting and the manager is gone.
    static T* Instance()
    {
        Registration& registration = State<Registration>();
        if (registration.instance)
            return registration.instance.Get();
        if (registration.isApplicationQuitting)
            return nullptr;
        const auto found = State<Scene>().FindAll<T>();
        if (found.size() > 1)
            LogDuplicate();
        if (!found.empty())
            registration.instance = found.front();
        else {
            const std::string name(detail::TypeName<T>());
            GameObject* object = State<Scene>().Find(name);
            Component& made = (object ? *object : GameObject::Create(name)).Add(*ComponentKind::Find(name));
            registration.instance = static_cast<T*>(&made);
        }
        return registration.instance.Get();
    }
    // Never creates one: for code that tidies up.
    static T* ExistingInstance()
    {
        Registration& registration = State<Registration>();
        if (!registration.instance)
            registration.instance = State<Scene>().Find<T>();
        return registration.instance.Get();
    }

    void OnCreated() override
    {
        Registration& registration = State<Registration>();
        registration.isApplicationQuitting = false;
        if (!registration.instance)
            registration.instance = static_cast<T*>(this);
        else if (registration.instance.Get() != this)
            LogDuplicate();
    }
    void OnQuit() override { State<Registration>().isApplicationQuitting = true; }
    void OnDestroyed() override
    {
        if (State<Registration>().instance.Get() == this)
            State<Registration>().instance = nullptr;
    }

private:
    struct Registration {
        Ref<T> instance;
        bool isApplicationQuitting = false;
    };
    static void LogDuplicate() { Log::Error("There is more than one " + std::string(detail::TypeName<T>()) + " in the scene."); }
};

#pragma once
#include "framework/SingletonBehaviour.h"
#include "framework/VResources.h"

// Instances of templates, wherever they come from.
class GameUtils : public SingletonBehaviour<GameUtils> {
public:
    // Null, with an error in the log, for no model.
    GameObject* CreateObject(const GameObject* model, GameObject* parent);
    // The component on a new instance of the template at the path; null when the template or the component is missing.
    template<class T> T* CreateObject(Name path, GameObject* parent)
    {
        GameObject* made = CreateFrom(path, parent);
        return made ? made->Get<T>() : nullptr;
    }
    template<class T> static Task<Ref<T>> CreateObjectAsync(Name path, Ref<GameObject> parent)
    {
        const Ref<GameObject> made = co_await CreateFromAsync(path, parent);
        co_return made ? made->Get<T>() : nullptr;
    }

private:
    GameObject* CreateFrom(Name path, GameObject* parent);
    static Task<Ref<GameObject>> CreateFromAsync(Name path, Ref<GameObject> parent);
};

#pragma once
#include "engine/Maps.h"
#include "engine/Task.h"
#include "framework/SingletonBehaviour.h"
#include <unordered_map>
#include <vector>

class ObjectPoolManager;

// Sits on every pooled object and files it in the free list when the object itself is deactivated.
class PooledObjectTracker : public Component {
public:
    void Init(ObjectPoolManager* owner, Name key, Component* component);
    void Detach(); // the object is no longer pooled
    Name PoolKey() const { return poolKey; }
    Component* Self() const { return self.Get(); }

    void OnEnabled() override { queued = false; }
    void OnDisabled() override;

private:
    friend class ObjectPoolManager;
    Ref<ObjectPoolManager> owner;
    Name poolKey;
    Ref<Component> self; // what the pool hands out
    bool queued = false; // its entry in the free list is valid
};

// Keeps the objects of the battle after use and hands them out again, the one freed last first. An object goes back by
// being deactivated. The key is the template's path as a rule.
class ObjectPoolManager : public SingletonBehaviour<ObjectPoolManager> {
public:
    // Null, with an error in the log, when there is no template or it lacks the component asked for.
    template<class T> T* CreateObject(Name key, Name path, GameObject* parent) { return dynamic_cast<T*>(Create(key, path, parent, Fits<T>)); }
    template<class T> T* CreateObject(Name key, const GameObject* model, GameObject* parent) { return dynamic_cast<T*>(Create(key, model, parent, Fits<T>)); }
    template<class T> static Task<Ref<T>> CreateObjectAsync(Name key, Name path, Ref<GameObject> parent)
    {
        const Ref<Component> made = co_await CreateAsync(key, path, parent, Fits<T>);
        co_return dynamic_cast<T*>(made.Get());
    }
    template<class T> void PrewarmObjectPool(Name key, Name path, int count, GameObject* parent = nullptr) { Prewarm(key, path, count, parent, Fits<T>); }
    static void DisableObject(GameObject* object)
    {
        if (object)
            object->SetActive(false);
    }

    // All of a key in order of creation; empty for a key without a pool. Destroyed ones test false.
    const std::vector<Ref<Component>>& GetObjects(Name key) const;
    Component* FindObjectPool(Name key);             // an idle one
    Component* FindActiveObjectPool(Name key) const; // the first in use
    bool IsActiveObjectPool(Name key) const;         // any is shown

    void RemoveObjectPool(Name key, Component* component);    // forgets one
    void ClearObjectPool(Name key, bool isGCCollect = false); // destroys those of a key
    void ClearAllObjectPool();                                // destroys all
    void ClearObjectPool();                                   // forgets all, destroys none

    OrderedMap<Name, int> GetActiveCountAll() const;
    void LogPoolStatus() const;
    void LogPoolStatus(Name key) const;

    void NotifyTrackerDisabled(PooledObjectTracker* tracker);
    void OnQuit() override;

private:
    using FitsKind = Component* (*)(GameObject&);
    template<class T> static Component* Fits(GameObject& object) { return object.Get<T>(); }

    Component* Create(Name key, Name path, GameObject* parent, FitsKind fits);
    Component* Create(Name key, const GameObject* model, GameObject* parent, FitsKind fits);
    static Task<Ref<Component>> CreateAsync(Name key, Name path, Ref<GameObject> parent, FitsKind fits);
    void Prewarm(Name key, Name path, int count, GameObject* parent, FitsKind fits);
    PooledObjectTracker& Register(Name key, Component& component);
    Component* Make(Name key, const GameObject& model, GameObject* parent, FitsKind fits, const std::string& lack); // `lack`: of the component
    struct Counts {
        int total = 0, active = 0, inactive = 0, destroyed = 0;
    };
    static Counts Count(const std::vector<Ref<Component>>& pool);

    OrderedMap<Name, std::vector<Ref<Component>>> objectPools;
    std::unordered_map<Name, std::vector<Ref<PooledObjectTracker>>> freeLists; // entries may be stale; told when taken
    Ref<GameObject> prewarmRoot;
    bool isApplicationQuit = false;
};

#pragma once
#include "engine/GameObject.h"
#include <string_view>
#include <vector>

// The one scene: what is in it, and the lists of components whose hooks run. Reached as State<Scene>().
class Scene {
public:
    Scene();
    ~Scene();

    const std::vector<GameObject*>& Roots() const { return roots; }
    GameObject* Find(std::string_view name) const; // active ones only
    GameObject* FindByTag(Name tag) const;         // active ones only
    template<class T> T* Find(GameObject::Hidden hidden = GameObject::Hidden::Skip) const
    {
        for (GameObject* root : roots)
            if (T* found = root->GetInChildren<T>(hidden))
                return found;
        return nullptr;
    }
    template<class T> std::vector<T*> FindAll(GameObject::Hidden hidden = GameObject::Hidden::Skip) const
    {
        std::vector<T*> all;
        for (GameObject* root : roots)
            for (T* found : root->GetAllInChildren<T>(hidden))
                all.push_back(found);
        return all;
    }
    int ObjectCount() const { return objectCount; } // models and those to be freed not counted

    // For the loop.
    void RunSteps() { Run(stepping, ComponentKind::Step); }
    void RunFrames() { Run(framing, ComponentKind::Frame); }
    void RunLateFrames() { Run(lateFraming, ComponentKind::LateFrame); }
    void Tell(void (*say)(Component&)); // every component that has been created
    void FreeDestroyed();

private:
    friend class GameObject;
    friend class Component;
    // Components with one hook, in order of creation. Those shown since the last pass wait in `fresh`.
    struct HookList {
        std::vector<Component*> running, fresh;
    };
    void Enlist(Component& component);
    void Run(HookList& list, ComponentKind::Hook hook);
    void RunStarted();

    std::vector<GameObject*> roots;
    std::vector<GameObject*> models;
    std::vector<GameObject*> destroyed; // freed at the end of the frame
    HookList stepping, framing, lateFraming;
    std::vector<Component*> starting;
    std::vector<Component*> merged, justShown; // working memory of Run
    std::uint32_t nextAge = 0;
    int objectCount = 0;
};

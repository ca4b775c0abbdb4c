#pragma once
#include "engine/GameObject.h"

// Components of related objects, where GameObject's own searches don't fit.
namespace ComponentUtils {
inline Vec3 Dir(Vec3 from, Vec3 to) { return to - from; }

// On those above the object, the nearest first, never on the object itself.
template<class T>
T* GetComponentInParent(const GameObject& object, GameObject::Hidden hidden = GameObject::Hidden::Skip)
{
    return object.Parent() ? object.Parent()->GetInParents<T>(hidden) : nullptr;
}
// On its children, but not on theirs.
template<class T>
std::vector<T*> GetComponentsInChildrenFirstDepth(const GameObject& object, GameObject::Hidden hidden = GameObject::Hidden::Skip)
{
    std::vector<T*> found;
    for (const GameObject* child : object.Children())
        if (hidden == GameObject::Hidden::Include || child->IsActive())
            if (T* component = child->Get<T>())
                found.push_back(component);
    return found;
}
template<class T>
T* GetOrAddComponent(Component* component)
{
    return component ? &component->Object().GetOrAdd<T>() : nullptr;
}
}

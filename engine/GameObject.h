#pragma once
#include "engine/Geometry.h"
#include "engine/Kind.h"
#include "engine/Name.h"
#include "engine/Reactive.h"
#include "engine/Ref.h"
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class GameObject;
class RectTransform;

// The behaviour of an object. Derive from it and replace the hooks you need; they are public so that the runtime can
// see which ones a class has, and a class without a frame hook costs nothing per frame.
class Component : public Referable {
public:
    virtual ~Component();

    // The object is about to be used for the first time: fields are filled, other components exist.
    virtual void OnCreated() {}
    // Inside the call that shows or hides the object, or switches the component.
    virtual void OnEnabled() {}
    virtual void OnDisabled() {}
    virtual void OnStarted() {}   // once, before the first step or frame
    virtual void OnStep() {}      // each physics step
    virtual void OnFrame() {}     // each frame
    virtual void OnLateFrame() {} // after all frame hooks, tweens and the camera
    virtual void OnParentChanged() {}
    virtual void OnDestroyed() {}
    virtual void OnPaused() {}
    virtual void OnResumed() {}
    virtual void OnFocus(bool /*hasFocus*/) {}
    virtual void OnQuit() {}
    // Once after its template was loaded, or when added at run time: fill empty fields from the object and its children.
    virtual void OnSetUp() {}

    GameObject& Object() const { return *object; }
    std::string_view KindName() const { return kind->name; } // of its class
    const ComponentKind& Kind() const { return *kind; }
    std::uint32_t Age() const { return age; } // rises with each component made
    bool IsOn() const { return isOn; }        // its own switch
    void SetOn(bool isOn);
    bool IsActive() const { return isEnabled; } // switched on, and the object is shown

    // What is kept here ends when the component is hidden, or destroyed.
    Scope& Shown();
    Scope& Alive();

    // Components of the same object.
    template<class T> T* Get() const;

    static constexpr DrawRole drawRole = DrawRole::None;
    FIELDS_ROOT()
    template<class V> static void VisitOperations(V&&) {}

private:
    friend class GameObject;
    friend class Scene;
    friend Component* detail::CopyOf(Component*);
    struct Scopes {
        Scope shown, alive;
    };
    void Disable();

    GameObject* object = nullptr;
    const ComponentKind* kind = nullptr;
    std::unique_ptr<Scopes> scopes;
    Component* copy = nullptr; // while its tree is being copied
    std::uint32_t age = 0;
    std::uint16_t listed = 0; // hooks for which the scene's lists hold it
    bool isOn = true, isCreated = false, isEnabled = false, isStarted = false, isSettingUp = false;
};

// A thing of the scene: a place in the tree, in space, and components that make it do something.
//
// Showing and hiding runs the hooks inside the call. Destroy() too; afterwards references test false and searches don't
// find it, while its memory lives until the end of the frame, so a handler may destroy its own object.
// On screens an object has a rectangle (Rect()), which then decides where it is.
class GameObject : public Referable {
public:
    std::string name;
    Name tag;
    Name layer; // for contacts and queries

    static GameObject& Create(std::string name, GameObject* parent = nullptr, bool hasRect = false);
    // A tree that is never shown itself but copied: what a template file becomes.
    static GameObject& CreateModel(std::string name, bool hasRect = false);
    // A copy with the template fields' present values; references inside the tree point into the copy. Handlers,
    // subscriptions and waits are not copied. Its hooks have run when the call returns, if it is active.
    GameObject& Copy(GameObject* parent) const;
    // For the root of a model: this field of a component in it takes the object of that name which the scene holds when a
    // copy is made.
    void BindToScene(Component& component, const FieldInfo& field, std::string name);
    void Destroy();

    // --- shown or not
    bool IsActiveSelf() const { return isActiveSelf; }
    bool IsActive() const { return isActive; } // its own flag and those of all above it
    void SetActive(bool isActive);
    std::uint32_t Life() const { return Slot()->life; } // rises at every hiding

    // --- the tree
    GameObject* Parent() const { return parent; }
    const std::vector<GameObject*>& Children() const { return children; }
    enum class Keep { Local, World };
    void SetParent(GameObject* parent, Keep keep = Keep::Local);
    int Place() const; // among its siblings
    void MoveTo(int place);
    void MoveToFirst() { MoveTo(0); }
    void MoveToLast();
    GameObject* FindChild(std::string_view name) const; // at any depth, hidden ones too
    bool IsBelow(const GameObject& other) const;        // or the same

    // --- components; a search for a base kind finds derived kinds
    const std::vector<Component*>& Components() const { return components; }
    template<class T> T& Add() { return static_cast<T&>(Add(KindOf<T>())); }
    Component& Add(const ComponentKind& kind);
    template<class T> T* Get() const
    {
        for (Component* component : components)
            if (T* found = dynamic_cast<T*>(component))
                return found;
        return nullptr;
    }
    template<class T> T& GetOrAdd()
    {
        T* found = Get<T>();
        return found ? *found : Add<T>();
    }
    enum class Hidden { Skip, Include };                                  // in a model, hidden is what would be in a copy
    template<class T> T* GetInParents(Hidden hidden = Hidden::Skip) const // the object itself first
    {
        for (const GameObject* at = this; at; at = at->parent)
            if (hidden == Hidden::Include || at->isActive)
                if (T* found = at->Get<T>())
                    return found;
        return nullptr;
    }
    template<class T> T* GetInChildren(Hidden hidden = Hidden::Skip) const // the object itself first, then in tree order
    {
        std::vector<T*> found;
        Collect(found, hidden, true);
        return found.empty() ? nullptr : found.front();
    }
    template<class T> std::vector<T*> GetAllInChildren(Hidden hidden = Hidden::Skip) const
    {
        std::vector<T*> found;
        Collect(found, hidden, false);
        return found;
    }

    // --- in space. Turning by 180 degrees about the y axis mirrors, like a negative x scale.
    Vec3 LocalPosition() const;
    void SetLocalPosition(Vec3 position);
    Vec3 Position() const;
    void SetPosition(Vec3 position);
    Vec3 LocalRotation() const { return rotation; } // degrees about x, y and z
    void SetLocalRotation(Vec3 degrees);
    Vec3 Rotation() const;
    void SetRotation(Vec3 degrees);
    Vec3 LocalScale() const { return scale; }
    void SetLocalScale(Vec3 scale);
    Vec3 Scale() const;
    const Affine& World() const; // from the object's own space to the world's
    Vec2 ToWorld(Vec2 local) const { return World().Point(local); }
    Vec2 ToLocal(Vec2 world) const { return World().Inverse().Point(world); }
    RectTransform* Rect() const { return rect; }
    void MarkMoved() const; // its place has to be found anew

private:
    friend class Component;
    friend class Scene;
    friend class RectTransform;
    friend GameObject* detail::CopyOf(GameObject*);

    GameObject() = default;
    ~GameObject();
    std::vector<GameObject*>& Siblings() const;
    void Show();
    void MarkActive();
    void RunCreated();
    void RunEnabled();
    void Hide();
    void RunDestroyed();
    void EndAllReferences();
    void MarkModel();
    void Attach(Component& component, const ComponentKind& kind);
    GameObject* CopyTree() const;
    void CopyFields() const;
    void FindInScene() const;
    template<class T> void Collect(std::vector<T*>& found, Hidden hidden, bool isFirstEnough) const
    {
        if (hidden == Hidden::Skip && !(isModel ? isActiveSelf : isActive))
            return;
        for (Component* component : components)
            if (T* match = dynamic_cast<T*>(component)) {
                found.push_back(match);
                if (isFirstEnough)
                    return;
            }
        for (GameObject* child : children) {
            child->Collect(found, hidden, isFirstEnough);
            if (isFirstEnough && !found.empty())
                return;
        }
    }

    GameObject* parent = nullptr;
    RectTransform* rect = nullptr;
    std::vector<GameObject*> children;
    std::vector<Component*> components; // in order of creation
    Vec3 position, rotation, scale{ 1, 1, 1 };
    mutable Affine world;
    mutable bool isPlaced = false; // `world` holds; then it does for all above too
    bool isActiveSelf = true, isActive = false, isModel = false, isDestroyed = false;
    mutable GameObject* copy = nullptr; // while its tree is being copied
    struct SceneField {
        Component* component;
        const FieldInfo* field;
        std::string name;
    };
    std::unique_ptr<std::vector<SceneField>> sceneFields; // of a model's root; most have none
};

template<class T>
T* Component::Get() const
{
    return object->Get<T>();
}

/*
 * Keeps the tree of game objects, runs the hooks of their components and works out where the
 * objects stand. isActiveSelf is an object's own switch; isActive also takes its parents into
 * account, and Show and Hide carry a change of it down the tree. Models are objects to copy from:
 * Create, Add and Copy run no hooks for them, and Siblings keeps those without a parent apart from
 * the scene's roots. World works out a place when asked and remembers it until MarkMoved. The
 * lists of roots and models, the object count and the destroyed objects are in the scene's State.
 */
#include "engine/GameObject.h"
#include "engine/Context.h"
#include "engine/Layout.h"
#include "engine/Log.h"
#include "engine/Loop.h"
#include "engine/RectTransform.h"
#include "engine/Scene.h"
#include <cassert>
#include <numbers>

// --- components ------------------------------------------------------------------------------------------------------

Component::~Component() = default;

// Made at the first call, so components that use neither scope carry none. This one ends with each
// Disable, the one of Alive when the object is destroyed.
Scope& Component::Shown()
{
    if (!scopes)
        scopes = std::make_unique<Scopes>();
    return scopes->shown;
}

Scope& Component::Alive()
{
    // Called for its side effect: it makes both scopes.
    Shown();
    return scopes->alive;
}

void Component::SetOn(bool on)
{
    if (isOn == on)
        return;
    isOn = on;
    // The flag is enough here: RunEnabled reads it once the object is active and the component
    // created.
    if (!object->isActive || !isCreated)
        return;
    // RunEnabled goes over the whole object and its children, but skips what is enabled already.
    on ? object->RunEnabled() : Disable();
}

void Component::Disable()
{
    // Cleared before the hook, so that a Hide called from in there doesn't disable this component
    // again.
    isEnabled = false;
    Loop::Guard(kind->name, [&] { OnDisabled(); });
    // After the hook, which can still use what the scope holds.
    if (scopes)
        scopes->shown.End();
    EndLife();
}

// Children of a parent have come, gone or changed places.
static void TellLayout(const GameObject* parent)
{
    if (parent && parent->Rect() && parent->IsActive())
        Layout::Changed(*parent);
}

// --- making and copying ----------------------------------------------------------------------------------------------

GameObject& GameObject::Create(std::string name, GameObject* parent, bool hasRect)
{
    GameObject& made = *new GameObject;
    made.name = std::move(name);
    made.parent = parent;
    // Set before Siblings is asked, since that picks the list by it when there is no parent.
    made.isModel = parent && parent->isModel;
    if (hasRect)
        made.Attach(*new RectTransform, KindOf<RectTransform>());
    made.Siblings().push_back(&made);
    State<Scene>().objectCount += !made.isModel;
    // An object under an inactive parent waits until the parent is shown.
    if (!made.isModel && (!parent || parent->isActive))
        made.Show();
    TellLayout(parent);
    return made;
}

GameObject& GameObject::CreateModel(std::string name, bool hasRect)
{
    GameObject& made = *new GameObject;
    made.name = std::move(name);
    made.isModel = true;
    if (hasRect)
        made.Attach(*new RectTransform, KindOf<RectTransform>());
    made.Siblings().push_back(&made);
    return made;
}

GameObject::~GameObject()
{
    // Doesn't take the object out of its parent's list; Destroy has done that by then. Components
    // go in the reverse order of their coming, after the children.
    for (GameObject* child : children)
        delete child;
    for (auto component = components.rbegin(); component != components.rend(); ++component)
        delete *component;
}

void GameObject::Attach(Component& component, const ComponentKind& kind)
{
    // Runs no hooks: those are left to Add and Show.
    component.object = this;
    component.kind = &kind;
    component.age = State<Scene>().nextAge++;
    components.push_back(&component);
    if (auto* rectangle = dynamic_cast<RectTransform*>(&component)) {
        rect = rectangle;
        // From now on the place comes from the rectangle, so a remembered one no longer holds.
        MarkMoved();
    }
}

Component& GameObject::Add(const ComponentKind& kind)
{
    Component& added = *kind.create();
    Attach(added, kind);
    if (isModel)
        return added;
    // OnSetUp may call Add on this object, and that Add runs RunCreated over the components, this
    // one included. The flag makes it pass over this one until its set-up is over.
    added.isSettingUp = true; // what it adds in there must not wake it yet
    Loop::Guard(kind.name, [&] { added.OnSetUp(); });
    added.isSettingUp = false;
    // On an inactive object both wait for Show.
    if (isActive) {
        RunCreated();
        RunEnabled();
    }
    return added;
}

GameObject* GameObject::CopyTree() const
{
    // The first of two passes. Each original remembers its double in `copy` until Copy is done,
    // which is how CopyFields and FindInScene get from one to the other.
    GameObject* made = copy = new GameObject;
    made->name = name;
    made->tag = tag;
    made->layer = layer;
    made->position = position;
    made->rotation = rotation;
    made->scale = scale;
    made->isActiveSelf = isActiveSelf;
    made->components.reserve(components.size());
    for (Component* component : components) {
        component->copy = component->kind->create();
        component->copy->isOn = component->isOn;
        made->Attach(*component->copy, *component->kind);
    }
    made->children.reserve(children.size());
    for (const GameObject* child : children) {
        GameObject* childCopy = child->CopyTree();
        childCopy->parent = made;
        made->children.push_back(childCopy);
    }
    // Counted even if the copy is to become part of a model; MarkModel takes it back then.
    State<Scene>().objectCount++;
    return made;
}

// Runs once CopyTree has made the whole tree, because a bound call may aim at an object further
// along, whose double has to exist by then.
void GameObject::CopyFields() const
{
    for (Component* component : components)
        for (const FieldInfo& field : component->kind->Fields()) {
            field.type->copy(field.In(*static_cast<const Component*>(component)), field.In(*component->copy));
            if (field.type->event)
                for (auto& bound : field.type->event(field.In(*component->copy))->boundCalls)
                    bound.target = detail::CopyOf(bound.target.Get());
        }
    for (const GameObject* child : children)
        child->CopyFields();
}

void GameObject::BindToScene(Component& component, const FieldInfo& field, std::string wanted)
{
    // Copy looks at the list of the object it is called on, not at those of its children. The
    // component has to be in that object's tree, as the value goes into the component's copy. The
    // component and the field are kept as pointers and must outlive the list.
    if (!sceneFields)
        sceneFields = std::make_unique<std::vector<SceneField>>();
    sceneFields->push_back({ &component, &field, std::move(wanted) });
}

void GameObject::FindInScene() const
{
    for (const auto& [component, field, wanted] : *sceneFields) {
        GameObject* found = State<Scene>().Find(wanted);
        // A field that finds nothing is logged, and the others are still filled.
        if (!found || !field->type->bind(*found, field->In(*component->copy)))
            Log::Error("[" + name + "] The scene has no " + wanted + " for " + std::string(component->kind->name) + "." + std::string(field->name));
    }
}

GameObject& GameObject::Copy(GameObject* under) const
{
    GameObject* made = CopyTree();
    CopyFields();
    if (sceneFields)
        FindInScene();
    const auto forgetCopies = [](const GameObject& of, const auto& self) -> void {
        of.copy = nullptr;
        for (Component* component : of.components)
            component->copy = nullptr;
        for (const GameObject* child : of.children)
            self(*child, self);
    };
    // The links are good for one copy. They go after FindInScene, which needs them, and before
    // Show, whose hooks may copy again.
    forgetCopies(*this, forgetCopies);

    // Parent and model mark come before Siblings, which chooses the list by them. Show comes last,
    // so that hooks find the fields filled and the object in its place.
    made->parent = under;
    if (under && under->isModel)
        made->MarkModel();
    made->Siblings().push_back(made);
    if (!made->isModel && made->isActiveSelf && (!under || under->isActive))
        made->Show();
    TellLayout(under);
    return *made;
}

void GameObject::MarkModel()
{
    isModel = true;
    // Undoes the count of CopyTree: three objects copied under a model add 3 and take away 3.
    State<Scene>().objectCount--;
    for (GameObject* child : children)
        child->MarkModel();
}

// --- shown or not ----------------------------------------------------------------------------------------------------

void GameObject::SetActive(bool active)
{
    if (isActiveSelf == active || isDestroyed)
        return;
    isActiveSelf = active;
    // Under an inactive parent just the switch changes; MarkActive reads it when the parent is
    // shown.
    if (active && !isModel && (!parent || parent->isActive))
        Show();
    else if (!active && isActive)
        Hide();
    TellLayout(parent);
}

void GameObject::Show()
{
    // Three walks instead of one: the hooks find the objects below marked as active already, and
    // the walk for OnCreated is over before the one for OnEnabled starts.
    MarkActive();
    RunCreated();
    RunEnabled();
}

void GameObject::MarkActive()
{
    isActive = true;
    // A child that is switched off keeps its whole branch out.
    for (GameObject* child : children)
        if (child->isActiveSelf)
            child->MarkActive();
}

// Hooks may change the tree and the components while these run, hence the counted loops.
void GameObject::RunCreated()
{
    for (std::size_t i = 0; i < components.size(); i++)
        if (Component& component = *components[i]; !component.isCreated && !component.isSettingUp) {
            // Set before the hook, which may add a component and so start this walk again.
            component.isCreated = true;
            Loop::Guard(component.kind->name, [&] { component.OnCreated(); });
        }
    for (std::size_t i = 0; i < children.size(); i++)
        if (children[i]->isActive)
            children[i]->RunCreated();
}

void GameObject::RunEnabled()
{
    // A hook may hide the object, and then the rest of its components and children must not be
    // enabled.
    for (std::size_t i = 0; i < components.size() && isActive; i++)
        if (Component& component = *components[i]; component.isOn && component.isCreated && !component.isEnabled) {
            component.isEnabled = true;
            State<Scene>().Enlist(component);
            Loop::Guard(component.kind->name, [&] { component.OnEnabled(); });
        }
    for (std::size_t i = 0; i < children.size() && isActive; i++)
        if (children[i]->isActive)
            children[i]->RunEnabled();
}

void GameObject::Hide()
{
    // Comes first, so that a RunEnabled still at work on this object stops. The children keep
    // isActiveSelf and so return with the next Show.
    isActive = false;
    for (std::size_t i = 0; i < components.size(); i++)
        if (components[i]->isEnabled)
            components[i]->Disable();
    for (std::size_t i = 0; i < children.size(); i++)
        if (children[i]->isActive)
            children[i]->Hide();
    EndLife();
}

void GameObject::Destroy()
{
    if (isDestroyed)
        return;
    // Set before the hooks run, so that Destroy, SetActive and SetParent do nothing when called
    // from them.
    isDestroyed = true;
    // OnDisabled thus comes before OnDestroyed.
    if (isActive)
        Hide();
    RunDestroyed();
    // Has to come before the parent is cleared, or Siblings would name another list.
    std::erase(Siblings(), this);
    TellLayout(std::exchange(parent, nullptr));
    EndAllReferences();
    // Put aside and not deleted here, as a hook of this very object may have called Destroy and
    // still be running.
    State<Scene>().destroyed.push_back(this);
}

void GameObject::RunDestroyed()
{
    isDestroyed = true;
    for (std::size_t i = 0; i < components.size(); i++) {
        Component& component = *components[i];
        // A component that was never created gets no OnDestroyed, but its scope ends all the same,
        // since Alive can be used before that.
        if (component.isCreated)
            Loop::Guard(component.kind->name, [&] { component.OnDestroyed(); });
        if (component.scopes)
            component.scopes->alive.End();
    }
    for (std::size_t i = 0; i < children.size(); i++)
        children[i]->RunDestroyed();
}

void GameObject::EndAllReferences()
{
    EndReferences();
    // Models were not counted, so they take nothing away.
    State<Scene>().objectCount -= !isModel;
    for (Component* component : components)
        component->EndReferences();
    for (GameObject* child : children)
        child->EndAllReferences();
}

// --- the tree --------------------------------------------------------------------------------------------------------

std::vector<GameObject*>& GameObject::Siblings() const { return parent ? parent->children : isModel ? State<Scene>().models : State<Scene>().roots; }

void GameObject::SetParent(GameObject* next, Keep keep)
{
    if (next == parent || isDestroyed)
        return;
    // IsBelow is true for the object itself too, so this rules out both a loop and an object as
    // its own parent.
    assert(!next || !next->IsBelow(*this));
    // Read before the move, as all three depend on the old parent.
    const Vec3 place = Position(), turn = Rotation(), size = Scale();
    std::erase(Siblings(), this);
    // Siblings names the old list before this line and the new one after it.
    TellLayout(std::exchange(parent, next));
    Siblings().push_back(this);
    MarkMoved();
    if (keep == Keep::World) {
        SetPosition(place);
        SetRotation(turn);
        const Vec3 outer = parent ? parent->Scale() : Vec3{ 1, 1, 1 };
        // A size of 2 under a parent of 4 needs 0.5. A parent flattened to 0 can't be divided by,
        // and the size is taken as it is.
        SetLocalScale({ outer.x ? size.x / outer.x : size.x, outer.y ? size.y / outer.y : size.y, outer.z ? size.z / outer.z : size.z });
    }

    const bool isShown = isActiveSelf && !isModel && (!parent || parent->isActive);
    // Moving between two active parents runs neither OnDisabled nor OnEnabled.
    if (isShown != isActive)
        isShown ? Show() : Hide();
    TellLayout(parent);
    // Goes through the whole moved tree, with counted loops because the hooks may change it.
    const auto tell = [](GameObject& moved, const auto& self) -> void {
        for (std::size_t i = 0; i < moved.components.size(); i++)
            if (moved.components[i]->isCreated)
                Loop::Guard(moved.components[i]->kind->name, [&] { moved.components[i]->OnParentChanged(); });
        for (std::size_t i = 0; i < moved.children.size(); i++)
            self(*moved.children[i], self);
    };
    tell(*this, tell);
}

int GameObject::Place() const
{
    const auto& siblings = Siblings();
    return static_cast<int>(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void GameObject::MoveTo(int place)
{
    auto& siblings = Siblings();
    const auto now = std::find(siblings.begin(), siblings.end(), this);
    // Places outside the list end at its first or last one. The object must be in the list.
    const auto next = siblings.begin() + std::clamp<std::ptrdiff_t>(place, 0, siblings.size() - 1);
    // The others keep their order: in A B C D, A moved to 2 gives B C A D, and D moved to 1 gives
    // A D B C.
    next < now ? std::rotate(next, now, now + 1) : std::rotate(now, now + 1, next + 1);
    TellLayout(parent);
}

void GameObject::MoveToLast() { MoveTo(static_cast<int>(Siblings().size()) - 1); }

GameObject* GameObject::FindChild(std::string_view wanted) const
{
    // Goes down into a child before it looks at the next one, so a match deep under the first
    // child wins over a later direct child. Inactive objects are found too.
    for (GameObject* child : children) {
        if (child->name == wanted)
            return child;
        if (GameObject* found = child->FindChild(wanted))
            return found;
    }
    return nullptr;
}

bool GameObject::IsBelow(const GameObject& other) const
{
    for (const GameObject* at = this; at; at = at->parent)
        if (at == &other)
            return true;
    return false;
}

// --- in space --------------------------------------------------------------------------------------------------------

void GameObject::MarkMoved() const
{
    // World places the parents first, so below an object without a place none has one, and the
    // walk can stop. Whatever changes a place must come through here.
    if (!isPlaced)
        return;
    isPlaced = false;
    for (const GameObject* child : children)
        child->MarkMoved();
}

const Affine& GameObject::World() const
{
    if (isPlaced)
        return world;
    const Vec2 place = rect ? rect->PlaceInParent() : position.XY();
    // Enough without a rotation, and saves the sines and cosines.
    Affine own{ scale.x, 0, 0, scale.y, place.x, place.y };
    if (rotation != Vec3{}) {
        constexpr float perDegree = std::numbers::pi_v<float> / 180;
        const float cosine = std::cos(rotation.z * perDegree), sine = std::sin(rotation.z * perDegree);
        // The picture stays flat, so turns around x and y show as narrowing: 60 degrees around y
        // halve the width, and 180 mirror it.
        const float acrossX = std::cos(rotation.y * perDegree), acrossY = std::cos(rotation.x * perDegree);
        own = { cosine * acrossX * scale.x, sine * acrossY * scale.x, -sine * acrossX * scale.y, cosine * acrossY * scale.y, place.x, place.y };
    }
    world = parent ? parent->World() * own : own;
    isPlaced = true;
    return world;
}

void GameObject::SetLocalPosition(Vec3 next)
{
    // Shifts the anchored position by what is missing: from a place of 10 to 25 it grows by 15,
    // whatever the anchors are.
    if (rect)
        rect->anchoredPosition += next.XY() - rect->PlaceInParent();
    else if (position == next)
        return;
    // A rectangle needs this for its depth, which LocalPosition reads from here.
    position = next;
    MarkMoved();
}

Vec3 GameObject::LocalPosition() const { return rect ? Vec3(rect->PlaceInParent(), position.z) : position; }

Vec3 GameObject::Position() const
{
    // World has no depth, so z is a plain sum up the tree, untouched by rotation and scale.
    float depth = 0;
    for (const GameObject* at = this; at; at = at->parent)
        depth += at->position.z;
    return { World().x, World().y, depth };
}

void GameObject::SetPosition(Vec3 next)
{
    if (!parent)
        return SetLocalPosition(next);
    // The reverse of Position: a depth of 8 under a parent at 5 is kept as 3.
    SetLocalPosition({ parent->ToLocal(next.XY()), next.z - parent->Position().z });
}

void GameObject::SetLocalRotation(Vec3 degrees)
{
    if (rotation == degrees)
        return;
    rotation = degrees;
    MarkMoved();
}

// Degrees are added axis by axis, 90 and 30 making 120, and SetRotation subtracts in the same way.
Vec3 GameObject::Rotation() const { return parent ? parent->Rotation() + rotation : rotation; }
void GameObject::SetRotation(Vec3 degrees) { SetLocalRotation(parent ? degrees - parent->Rotation() : degrees); }

void GameObject::SetLocalScale(Vec3 next)
{
    if (scale == next)
        return;
    scale = next;
    MarkMoved();
}

Vec3 GameObject::Scale() const
{
    if (!parent)
        return scale;
    const Vec3 outer = parent->Scale();
    // Multiplied axis by axis without regard to rotation, which is what SetParent's division
    // undoes.
    return { outer.x * scale.x, outer.y * scale.y, outer.z * scale.z };
}

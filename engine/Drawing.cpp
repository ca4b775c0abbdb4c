#include "engine/Drawing.h"
#include "engine/Canvas.h"
#include "engine/Context.h"
#include "engine/Log.h"
#include "engine/Loop.h"
#include "engine/Painter.h"
#include <algorithm>
#include <compare>
#include <span>

COMPONENT(GroupAlpha)
COMPONENT(Mask)

namespace {
const Name mainTag = "MainCamera";

std::vector<Name>& Layers()
{
    static std::vector<Name> layers;
    return layers;
}

// What names no layer lies behind them all.
std::ptrdiff_t LayerRank(Name layer)
{
    if (layer.IsEmpty())
        return -1;
    const auto found = std::ranges::find(Layers(), layer);
    if (found == Layers().end())
        Log::ErrorOnce("[Drawing] The world has no layer " + layer.Text());
    return found - Layers().begin();
}

struct WorldOrder {
    std::ptrdiff_t layer = 0;
    int order = 0;
    float depth = 0; // what is further away lies behind
    std::uint32_t age = 0;
    auto operator<=>(const WorldOrder&) const = default;
};
struct InWorld {
    Graphic* graphic;
    WorldOrder order;
};

struct DrawingState {
    std::vector<InWorld> world; // as drawn the last time; what came since stands at the end
    std::vector<Canvas*> canvases;
    std::vector<Camera*> cameras;
    std::vector<Drawing::Item> items;
};

template<class T>
void SetThere(std::vector<T*>& list, T& one, bool isThere)
{
    if (isThere)
        list.push_back(&one);
    else
        std::erase(list, &one);
}

// Moves each element forward to its place. Few have to, because most keep their order from frame to frame.
template<class T, class Before>
void SortAgain(std::vector<T>& list, Before before)
{
    for (std::size_t i = 1; i < list.size(); i++)
        if (before(list[i], list[i - 1])) {
            const auto to = std::upper_bound(list.begin(), list.begin() + i, list[i], before);
            std::rotate(to, list.begin() + i, list.begin() + i + 1);
        }
}

bool StandsBefore(const GameObject& a, const GameObject& b) // in the tree
{
    const auto depth = [](const GameObject* at) {
        int steps = 0;
        for (; at->Parent(); at = at->Parent())
            steps++;
        return steps;
    };
    const GameObject *upperA = &a, *upperB = &b;
    int depthA = depth(&a), depthB = depth(&b);
    const bool isAboveOrBeside = depthA <= depthB;
    for (; depthA > depthB; depthA--)
        upperA = upperA->Parent();
    for (; depthB > depthA; depthB--)
        upperB = upperB->Parent();
    if (upperA == upperB) // one is within the other
        return isAboveOrBeside && &a != &b;
    for (; upperA->Parent() != upperB->Parent(); upperA = upperA->Parent())
        upperB = upperB->Parent();
    return upperA->Place() < upperB->Place();
}

class Walk {
public:
    Walk(std::vector<Drawing::Item>& items, const Canvas& canvas) : items(items), canvas(canvas), toPixels(canvas.ToPixels()) {}

    struct Inherited {
        Box clip;
        float alpha = 1;
        bool canBeTouched = true;
    };
    void Take(const GameObject& object, Inherited above)
    {
        bool hasGraphic = false;
        for (const Component* component : object.Components())
            if (component->IsActive())
                switch (component->Kind().drawRole) {
                case DrawRole::None: break;
                case DrawRole::Graphic: hasGraphic = true; break;
                case DrawRole::Canvas:
                    if (component != &canvas && static_cast<const Canvas*>(component)->order != canvas.order)
                        return; // it has its own turn
                    break;
                default: Apply(*component, above);
                }
        if (hasGraphic) {
            const Affine place = toPixels * object.World();
            for (Component* component : object.Components())
                if (component->IsActive() && component->Kind().drawRole == DrawRole::Graphic)
                    items.push_back({ static_cast<Graphic*>(component), &canvas, place, above.clip, above.alpha, above.canBeTouched, toPixels.xx });
        }
        for (const GameObject* child : object.Children())
            if (child->IsActive())
                Take(*child, above);
    }
    void TakeAll()
    {
        Inherited above{ { 0, 0, Screen::Size().x, Screen::Size().y } };
        for (const GameObject* at = canvas.Object().Parent(); at; at = at->Parent())
            for (const Component* component : at->Components())
                if (component->IsActive())
                    Apply(*component, above);
        Take(canvas.Object(), above);
    }

private:
    void Apply(const Component& component, Inherited& to) const
    {
        if (component.Kind().drawRole == DrawRole::Group) {
            const auto& group = static_cast<const GroupAlpha&>(component);
            to.alpha *= group.alpha;
            to.canBeTouched &= group.catchesTouches;
        } else if (const RectTransform* rect = component.Object().Rect(); rect && component.Kind().drawRole == DrawRole::Mask) {
            const Box world = rect->World();
            const Vec2 upperLeft = toPixels.Point({ world.x, world.y + world.height });
            to.clip = to.clip.Common({ upperLeft.x, upperLeft.y, world.width * toPixels.xx, world.height * toPixels.xx });
        }
    }

    std::vector<Drawing::Item>& items;
    const Canvas& canvas;
    const Affine toPixels;
};

// A canvas inside another one that is switched off isn't seen either.
bool IsSeen(const Canvas& canvas)
{
    for (const GameObject* at = canvas.Object().Parent(); at; at = at->Parent())
        for (const Component* component : at->Components())
            if (component->Kind().drawRole == DrawRole::Canvas && !component->IsActive())
                return false;
    return true;
}

// Whether it is drawn in its place in the tree of the canvas above it.
bool IsDrawnWithin(const Canvas& canvas)
{
    for (const GameObject* at = canvas.Object().Parent(); at; at = at->Parent())
        for (const Component* component : at->Components())
            if (component->Kind().drawRole == DrawRole::Canvas)
                return static_cast<const Canvas*>(component)->order == canvas.order;
    return false;
}

const Camera* MainCamera(const std::vector<Camera*>& cameras)
{
    for (const Camera* camera : cameras)
        if (camera->Object().tag == mainTag)
            return camera;
    return nullptr;
}
}

WorldLayers::WorldLayers(std::initializer_list<Name> names) { Layers() = names; }

const std::vector<Drawing::Item>& Drawing::Items()
{
    DrawingState& state = State<DrawingState>();
    state.items.clear();
    if (const Camera* camera = MainCamera(state.cameras)) {
        Name layer;
        std::ptrdiff_t rank = LayerRank(layer);
        for (InWorld& one : state.world) {
            if (one.graphic->sortingLayer != layer) // few have another than the one before
                rank = LayerRank(layer = one.graphic->sortingLayer);
            one.order = { rank, one.graphic->sortingOrder, -one.graphic->Object().Position().z, one.graphic->Age() };
        }
        SortAgain(state.world, [](const InWorld& a, const InWorld& b) { return a.order < b.order; });
        const Affine toPixels = camera->ToPixels();
        const Box all{ 0, 0, Screen::Size().x, Screen::Size().y };
        for (const InWorld& one : state.world)
            state.items.push_back({ one.graphic, nullptr, toPixels * one.graphic->Object().World(), all, 1, false, toPixels.xx });
    }
    SortAgain(
        state.canvases, [](const Canvas* a, const Canvas* b) { return a->order != b->order ? a->order < b->order : StandsBefore(a->Object(), b->Object()); });
    for (const Canvas* canvas : state.canvases)
        if (!IsDrawnWithin(*canvas) && IsSeen(*canvas))
            Walk(state.items, *canvas).TakeAll();
    return state.items;
}

static bool Meets(const Drawing::Item& item, Vec2 pixels, float reach)
{
    const RectTransform* rect = item.graphic->Object().Rect();
    return rect && item.canBeTouched && item.graphic->catchesTouches && item.clip.Contains(pixels)
        && rect->Local().Overlaps(item.place.Inverse().Point(pixels), reach);
}

Graphic* Drawing::Touched(Vec2 pixels)
{
    const auto& items = Items();
    for (auto item = items.rbegin(); item != items.rend(); ++item)
        if (Meets(*item, pixels, 0))
            return item->graphic;
    return nullptr;
}

Graphic* Drawing::Beside(Vec2 pixels, const Graphic* touched)
{
    const auto& items = Items();
    for (auto item = items.rbegin(); item != items.rend() && item->graphic != touched; ++item)
        if (item->graphic->reach > 0 && Meets(*item, pixels, item->graphic->reach))
            return item->graphic;
    return nullptr;
}

static bool FillsScreen(const Drawing::Item& item, const Box& screen)
{
    const RectTransform* rect = item.graphic->Object().Rect();
    if (!item.graphic->hidesAllBehind || !rect || item.clip != screen || item.graphic->color.a * item.alpha < 1)
        return false;
    const Affine toRect = item.place.Inverse();
    const Box area = rect->Local();
    return area.Contains(toRect.Point(screen.Min())) && area.Contains(toRect.Point(screen.Max()));
}

void Drawing::Draw(Painter& painter)
{
    const Box* clip = nullptr; // the pushed one
    const Box all{ 0, 0, Screen::Size().x, Screen::Size().y };
    const auto& items = Items();
    const auto front = std::find_if(items.rbegin(), items.rend(), [&](const Item& item) { return FillsScreen(item, all); });
    for (const Item& item : std::span(front == items.rend() ? items.begin() : front.base() - 1, items.end())) {
        const Color tint = item.graphic->color.WithAlpha(item.graphic->color.a * item.alpha);
        if (tint.a <= 0)
            continue;
        if (item.clip != (clip ? *clip : all)) {
            if (clip)
                painter.PopClip();
            clip = item.clip == all ? nullptr : &item.clip;
            if (clip)
                painter.PushClip(item.clip);
        }
        painter.SetUnit(item.unit, item.canvas);
        Loop::Guard(item.graphic->Kind().name, [&] {
            item.graphic->Draw(painter, item.place, tint);
            if (item.graphic->flash > 0) {
                painter.SetBright(true);
                item.graphic->Draw(painter, item.place, tint.WithAlpha(tint.a * item.graphic->flash));
            }
        });
        painter.SetBright(false);
    }
    if (clip)
        painter.PopClip();
}

void Drawing::AddToWorld(Graphic& graphic, bool isThere)
{
    auto& world = State<DrawingState>().world;
    const auto found = std::find_if(world.begin(), world.end(), [&](const InWorld& one) { return one.graphic == &graphic; });
    if (isThere && found == world.end())
        world.push_back({ &graphic, {} });
    else if (!isThere && found != world.end())
        world.erase(found);
}
void Drawing::AddCanvas(Canvas& canvas, bool isThere) { SetThere(State<DrawingState>().canvases, canvas, isThere); }
void Drawing::AddCamera(Camera& camera, bool isThere) { SetThere(State<DrawingState>().cameras, camera, isThere); }

void Graphic::OnEnabled() { Drawing::AddToWorld(*this, !Object().GetInParents<Canvas>(GameObject::Hidden::Include)); }
void Graphic::OnDisabled() { Drawing::AddToWorld(*this, false); }
void Graphic::OnParentChanged()
{
    if (IsActive())
        Graphic::OnEnabled();
}
void Canvas::OnEnabled() { Drawing::AddCanvas(*this, true); }
void Canvas::OnDisabled() { Drawing::AddCanvas(*this, false); }
void Camera::OnEnabled() { Drawing::AddCamera(*this, true); }
void Camera::OnDisabled() { Drawing::AddCamera(*this, false); }

#include "engine/Collider.h"
#include "engine/Context.h"
#include "engine/Loop.h"
#include <algorithm>
#include <bit>
#include <cstring>
#include <limits>

COMPONENT(BoxCollider)
COMPONENT(CircleCollider)
COMPONENT(ContactOwner)

// --- shapes ----------------------------------------------------------------------------------------------------------

void Collider::Outline::FindBounds()
{
    Vec2 low = points[0], high = points[0];
    for (int i = 1; i < count; i++) {
        low = { std::min(low.x, points[i].x), std::min(low.y, points[i].y) };
        high = { std::max(high.x, points[i].x), std::max(high.y, points[i].y) };
    }
    bounds = { low.x - radius, low.y - radius, high.x - low.x + 2 * radius, high.y - low.y + 2 * radius };
}

static float Cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }

float Collider::Outline::SqrDistance(Vec2 from, Vec2* closest) const
{
    float nearest = std::numeric_limits<float>::max();
    int leftOf = 0, rightOf = 0;
    for (int i = 0; i < count; i++) {
        const Vec2 start = points[i], way = points[i + 1 < count ? i + 1 : 0] - start, to = from - start;
        const float length = way.SqrLength();
        const float share = length > 0 ? std::clamp((to.x * way.x + to.y * way.y) / length, 0.0f, 1.0f) : 0;
        const float side = Cross(way, to);
        leftOf += side >= 0;
        rightOf += side <= 0;
        const float distance = (to - way * share).SqrLength();
        if (distance < nearest) {
            nearest = distance;
            if (closest)
                *closest = start + way * share;
        }
    }
    if (count < 3 || (leftOf < count && rightOf < count))
        return nearest;
    if (closest)
        *closest = from;
    return 0;
}

bool Collider::Outline::Touches(const Outline& other) const
{
    if (!bounds.Overlaps(other.bounds))
        return false;
    // Nearly everything is an upright box or a circle.
    if (isUpright && other.isUpright)
        return true;
    if (isUpright && other.count == 1)
        return bounds.Overlaps(other.points[0], other.radius);
    if (count == 1 && other.isUpright)
        return other.bounds.Overlaps(points[0], radius);
    const float reach = (radius + other.radius) * (radius + other.radius);
    for (int i = 0; i < count; i++)
        if (other.SqrDistance(points[i]) <= reach)
            return true;
    for (int i = 0; i < other.count; i++)
        if (SqrDistance(other.points[i]) <= reach)
            return true;
    // No corner of one lies in the other, but they may still cross like two swords.
    for (int i = 0; i < count && count > 1; i++)
        for (int j = 0; j < other.count && other.count > 1; j++) {
            const Vec2 a = points[i], b = points[(i + 1) % count], c = other.points[j], d = other.points[(j + 1) % other.count];
            if (Cross(b - a, c - a) * Cross(b - a, d - a) < 0 && Cross(d - c, a - c) * Cross(d - c, b - c) < 0)
                return true;
        }
    return false;
}

Collider::Outline Collider::Outline::Of(Vec2 middle, float radius)
{
    Outline circle;
    circle.points[0] = middle;
    circle.count = 1;
    circle.radius = radius;
    circle.bounds = { middle.x - radius, middle.y - radius, 2 * radius, 2 * radius };
    return circle;
}

Collider::Outline Collider::Outline::Of(const Box& box)
{
    return { { box.Min(), { box.Max().x, box.y }, box.Max(), { box.x, box.Max().y } }, 4, 0, box, true };
}

// What it covers on a straight way.
Collider::Outline Collider::Outline::Along(Vec2 way) const
{
    Vec2 all[8];
    for (int i = 0; i < count; i++)
        all[i] = points[i], all[count + i] = points[i] + way;
    std::sort(all, all + 2 * count, [](Vec2 a, Vec2 b) { return a.x < b.x || (a.x == b.x && a.y < b.y); });
    Vec2 around[17]; // the lower side from left to right, then the upper one back to the start
    int size = 0;
    const auto add = [&](Vec2 point, int fixed) { // corners that would make it hollow go
        while (size > fixed && Cross(around[size - 1] - around[size - 2], point - around[size - 1]) <= 0)
            size--;
        around[size++] = point;
    };
    for (int i = 0; i < 2 * count; i++)
        add(all[i], 1);
    for (int i = 2 * count - 2, lower = size; i >= 0; i--)
        add(all[i], lower);
    Outline hull;
    hull.count = size - 1;
    hull.radius = radius;
    std::copy(around, around + hull.count, hull.points);
    hull.FindBounds();
    return hull;
}

Collider::Outline BoxCollider::FindOutline(const Affine& place) const
{
    const Vec2 half = size / 2;
    Outline found;
    found.count = 4;
    found.points[0] = place.Point(offset - half);
    found.points[1] = place.Point(offset + Vec2{ half.x, -half.y });
    found.points[2] = place.Point(offset + half);
    found.points[3] = place.Point(offset + Vec2{ -half.x, half.y });
    found.isUpright = place.xy == 0 && place.yx == 0;
    found.FindBounds();
    return found;
}

Collider::Outline CircleCollider::FindOutline(const Affine& place) const
{
    Outline found;
    found.count = 1;
    found.points[0] = place.Point(offset);
    found.radius = radius * std::sqrt(std::max(Vec2{ place.xx, place.xy }.SqrLength(), Vec2{ place.yx, place.yy }.SqrLength()));
    found.FindBounds();
    return found;
}

// --- who overlaps whom -----------------------------------------------------------------------------------------------

class Contacts {
public:
    void Add(Collider& collider);
    void Remove(Collider& collider);
    void Forget(Collider& collider); // it is about to be destroyed
    void Refresh();
    void RunPass();

    // Calls with each body of the layer that touches the shape, by age, until the answer is false.
    template<class F>
    void ForEachBody(const Collider::Outline& shape, F&& take)
    {
        Refresh();
        const float left = shape.bounds.x, low = shape.bounds.y, right = shape.bounds.Max().x, high = shape.bounds.Max().y;
        const std::size_t count = bodies.size();
        // Without a branch and without doubt about who writes where, so that the compiler takes several at once.
        std::uint8_t* __restrict near = isNear.data();
        const float *lefts = edges[0].data(), *lows = edges[1].data(), *rights = edges[2].data(), *highs = edges[3].data();
        for (std::size_t i = 0; i < count; i++)
            near[i] = (lefts[i] <= right) & (lows[i] <= high) & (rights[i] >= left) & (highs[i] >= low);
        for (std::size_t first = 0; first < count; first += 8) {
            std::uint64_t eight;
            std::memcpy(&eight, &isNear[first], 8);
            for (; eight; eight &= eight - 1) {
                Collider& body = *bodies[first + std::countr_zero(eight) / 8];
                if (shape.Touches(body.outline) && !take(body))
                    return;
            }
        }
    }
    std::span<Collider*> Find(const Collider::Outline& shape, Name layer, std::span<Collider*> buffer);

    std::vector<Collider*> moved;

private:
    struct Pair {
        Collider *area, *body;
        std::uint32_t areaAge, bodyAge, areaStart, bodyStart;
        bool isTold = false; // its start was reported, so its end will be
        std::uint64_t Order() const { return std::uint64_t(areaAge) << 32 | bodyAge; }
        bool IsSame(const Pair& other) const { return areaStart == other.areaStart && bodyStart == other.bodyStart; }
    };
    struct Report { ComponentKind::Hook hook; Pair pair; std::size_t place; }; // the place in `pairs` of those that began
    void FindPairs();

    std::vector<Collider*> bodies, areas; // those that are on, by age
    std::vector<float> edges[4];          // of the bodies' bounds, left, low, right and high: all that a search reads at first
    std::vector<std::uint8_t> isNear;     // one for each body, 0 up to the next multiple of 8
    std::vector<Pair> pairs, lastPairs;   // what overlaps in this pass and in the one before, in order of reporting
    std::vector<Report> reports;
    std::vector<Name> layers; // that colliders have been on
    std::uint32_t nextStart = 0;
};

static bool IsOlder(const Component* a, const Component* b) { return a->Age() < b->Age(); }

void Contacts::Add(Collider& collider)
{
    collider.start = ++nextStart;
    collider.hasWay = false;
    if (const Name layer = collider.Object().layer; std::find(layers.begin(), layers.end(), layer) == layers.end())
        layers.push_back(layer);

    auto& list = collider.meets.empty() ? bodies : areas;
    const auto place = list.insert(std::upper_bound(list.begin(), list.end(), &collider, IsOlder), &collider);
    if (&list == &bodies) {
        for (auto& edge : edges)
            edge.insert(edge.begin() + (place - list.begin()), 0);
        isNear.resize((bodies.size() + 7) / 8 * 8);
        for (std::size_t i = place - list.begin(); i < bodies.size(); i++)
            bodies[i]->place = static_cast<int>(i);
    }
    collider.isMoved = true;
    moved.push_back(&collider);
}

void Contacts::Remove(Collider& collider)
{
    if (const auto body = std::find(bodies.begin(), bodies.end(), &collider); body != bodies.end()) {
        for (auto& edge : edges)
            edge.erase(edge.begin() + (body - bodies.begin()));
        isNear[bodies.size() - 1] = 0;
        for (auto later = bodies.erase(body); later != bodies.end(); ++later)
            (*later)->place--;
    } else
        std::erase(areas, &collider);
    if (collider.isMoved)
        std::erase(moved, &collider);
}

void Contacts::Refresh()
{
    for (Collider* collider : moved) {
        collider->isMoved = false;
        const Box& box = (collider->outline = collider->FindOutline(collider->Object().World())).bounds;
        if (!collider->meets.empty())
            continue;
        const float found[] = { box.x, box.y, box.Max().x, box.Max().y };
        for (int i = 0; i < 4; i++)
            edges[i][collider->place] = found[i];
    }
    moved.clear();
}

void Contacts::FindPairs()
{
    std::swap(pairs, lastPairs);
    pairs.clear();
    Refresh();
    for (Collider* area : areas) {
        const auto add = [&](Collider& body) {
            if (std::find(area->meets.begin(), area->meets.end(), body.Object().layer) != area->meets.end())
                pairs.push_back({ area, &body, area->Age(), body.Age(), area->start, body.start });
            return true;
        };
        const Vec2 now = { area->Object().World().x, area->Object().World().y };
        if (area->isSwept && area->hasWay && now != area->lastPlace)
            ForEachBody(area->outline.Along(area->lastPlace - now), add);
        else
            ForEachBody(area->outline, add);
        area->lastPlace = now;
        area->hasWay = true;
    }
}

// Both lists have the same order, so that one walk finds what began, what goes on and what ended.
void Contacts::RunPass()
{
    FindPairs();
    reports.clear();
    auto last = lastPairs.begin();
    const auto end = [&] {
        if (last->isTold)
            reports.push_back({ ComponentKind::ContactEnd, *last, 0 });
        ++last;
    };
    for (std::size_t i = 0; i < pairs.size(); i++) {
        Pair& pair = pairs[i];
        while (last != lastPairs.end() && last->Order() < pair.Order())
            end();
        if (last != lastPairs.end() && last->IsSame(pair)) {
            pair.isTold = last++->isTold;
            reports.push_back({ ComponentKind::ContactStay, pair, i });
            continue;
        }
        if (last != lastPairs.end() && last->Order() == pair.Order())
            end();
        reports.push_back({ ComponentKind::Contact, pair, i });
    }
    while (last != lastPairs.end())
        end();

    for (const Report& report : reports) {
        const auto& [hook, pair, place] = report;
        if (hook == ComponentKind::Contact || hook == ComponentKind::ContactStay) {
            if (!pair.area->IsIn(pair.areaStart) || !pair.body->IsIn(pair.bodyStart))
                continue; // an earlier hook of this pass has switched one off
            pairs[place].isTold = true;
        }
        pair.area->Tell(hook, *pair.body);
        pair.body->Tell(hook, *pair.area);
    }
}

// A destroyed collider can't be shown to anybody in the next pass, so its contacts end now.
void Contacts::Forget(Collider& collider)
{
    for (std::size_t i = 0; i < pairs.size(); i++)
        if (const Pair pair = pairs[i]; pair.isTold && (pair.area == &collider || pair.body == &collider)) {
            pairs[i].isTold = false;
            pair.area->Tell(ComponentKind::ContactEnd, *pair.body);
            pair.body->Tell(ComponentKind::ContactEnd, *pair.area);
        }
}

static const Loop::Part contactPass{ Loop::Place::Contacts, [] { State<Contacts>().RunPass(); } };

std::span<Collider*> Contacts::Find(const Collider::Outline& shape, Name layer, std::span<Collider*> buffer)
{
    static const Name last = "31";
    const bool isKnown = std::find(layers.begin(), layers.end(), layer) != layers.end();
    std::size_t count = 0;
    if (!buffer.empty())
        ForEachBody(shape, [&](Collider& body) {
            if (const Name own = body.Object().layer; own == layer || (!isKnown && own == last))
                buffer[count++] = &body;
            return count < buffer.size();
        });
    return buffer.first(count);
}

std::span<Collider*> Overlap::Circle(Vec2 middle, float radius, Name layer, std::span<Collider*> buffer)
{
    return State<Contacts>().Find(Collider::Outline::Of(middle, radius), layer, buffer);
}

std::span<Collider*> Overlap::Box(Vec2 middle, Vec2 size, Name layer, std::span<Collider*> buffer)
{
    return State<Contacts>().Find(Collider::Outline::Of(::Box::Around(middle, size)), layer, buffer);
}

std::span<Collider*> Overlap::Area(Vec2 a, Vec2 b, Name layer, std::span<Collider*> buffer)
{
    return Box((a + b) / 2, { std::abs(a.x - b.x), std::abs(a.y - b.y) }, layer, buffer);
}

// --- one collider ----------------------------------------------------------------------------------------------------

void Collider::OnEnabled()
{
    contacts = &State<Contacts>();
    contacts->Add(*this);
    next = std::exchange(Object().colliders, this);
    isAudienceKnown = false;
}

void Collider::OnDisabled()
{
    Collider** link = &Object().colliders;
    while (*link != this)
        link = &(*link)->next;
    *link = next;
    std::exchange(contacts, nullptr)->Remove(*this);
}

void Collider::OnDestroyed() { State<Contacts>().Forget(*this); }

void Collider::MarkMoved()
{
    for (Collider* collider = this; collider; collider = collider->next)
        if (!collider->isMoved) {
            collider->isMoved = true;
            collider->contacts->moved.push_back(collider);
        }
}

void Collider::Reshaped()
{
    if (contacts && !isMoved) {
        isMoved = true;
        contacts->moved.push_back(this);
    }
}

void Collider::SetOffset(Vec2 next) { offset = next, Reshaped(); }
void BoxCollider::SetSize(Vec2 next) { size = next, Reshaped(); }
void CircleCollider::SetRadius(float next) { radius = next, Reshaped(); }

void Collider::SetMeets(std::vector<Name> layers)
{
    if (contacts)
        contacts->Remove(*this);
    meets = std::move(layers);
    if (contacts)
        contacts->Add(*this);
}

const Collider::Outline& Collider::Current()
{
    if (!contacts)
        outline = FindOutline(Object().World());
    else if (isMoved)
        contacts->Refresh();
    return outline;
}

Box Collider::Bounds() { return Current().bounds; }

Vec2 Collider::ClosestPoint(Vec2 to)
{
    const Outline& shape = Current();
    Vec2 closest = to;
    const float distance = std::sqrt(shape.SqrDistance(to, &closest));
    return distance <= shape.radius ? to : closest + (to - closest) * (shape.radius / distance);
}

void Collider::FindAudience()
{
    isAudienceKnown = true;
    forwarder = Get<ContactForwarder>();
    const GameObject* above = Object().Parent();
    const ContactOwner* marked = above ? above->GetInParents<ContactOwner>(GameObject::Hidden::Include) : nullptr;
    owner = marked ? &marked->Object() : nullptr;
}

void Collider::Tell(ComponentKind::Hook hook, Collider& other)
{
    if (!isAudienceKnown)
        FindAudience();
    const std::uint32_t present = start;
    const auto tell = [&](Component& listener) {
        if (!listener.IsActive() || (hook != ComponentKind::ContactEnd && !IsIn(present)))
            return; // the one before has switched this collider off
        Loop::Guard(listener.Kind().name, [&] {
            hook == ComponentKind::Contact ? listener.OnContact(*this, other)
                : hook == ComponentKind::ContactStay ? listener.OnContactStay(*this, other)
                                                     : listener.OnContactEnd(*this, other);
        });
    };
    if (forwarder)
        return tell(*forwarder);
    for (const GameObject* object : { &Object(), owner })
        if (object && object->Hears(hook))
            for (std::size_t i = 0; i < object->Components().size(); i++)
                tell(*object->Components()[i]);
}

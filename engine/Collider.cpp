#include "engine/Collider.h"
#include "engine/Context.h"
#include <algorithm>

COMPONENT(Collider)

namespace {
struct Field {
    std::vector<Collider*> colliders; // that are on, by age
    std::vector<Name> layers;         // that any has been on
};

template<class Touches>
std::span<Collider*> Find(Name layer, std::span<Collider*> buffer, Touches&& touches)
{
    static const Name last = "31";
    const Field& field = State<Field>();
    const Name asked = std::ranges::find(field.layers, layer) != field.layers.end() ? layer : last;
    std::size_t count = 0;
    for (Collider* collider : field.colliders)
        if (count < buffer.size() && collider->Object().layer == asked && touches(collider->Bounds()))
            buffer[count++] = collider;
    return buffer.first(count);
}
}

void Collider::OnEnabled()
{
    Field& field = State<Field>();
    field.colliders.insert(std::ranges::upper_bound(field.colliders, Age(), {}, &Component::Age), this);
    if (const Name layer = Object().layer; std::ranges::find(field.layers, layer) == field.layers.end())
        field.layers.push_back(layer);
}
void Collider::OnDisabled() { std::erase(State<Field>().colliders, this); }

Box Collider::Bounds() const
{
    const Affine& place = Object().World();
    return Box::Around(
        place.Point(offset), { std::abs(place.xx) * size.x + std::abs(place.yx) * size.y, std::abs(place.xy) * size.x + std::abs(place.yy) * size.y });
}

std::span<Collider*> Overlap::Circle(Vec2 middle, float radius, Name layer, std::span<Collider*> buffer)
{
    return Find(layer, buffer, [&](const ::Box& body) { return body.Overlaps(middle, radius); });
}

std::span<Collider*> Overlap::Box(Vec2 middle, Vec2 size, Name layer, std::span<Collider*> buffer)
{
    return Find(layer, buffer, [area = ::Box::Around(middle, size)](const ::Box& body) { return body.Overlaps(area); });
}

std::span<Collider*> Overlap::Area(Vec2 a, Vec2 b, Name layer, std::span<Collider*> buffer)
{
    return Box((a + b) / 2, { std::abs(a.x - b.x), std::abs(a.y - b.y) }, layer, buffer);
}

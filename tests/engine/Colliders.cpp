#include "engine/Collider.h"
#include "engine/Context.h"
#include <doctest/doctest.h>

namespace {
struct Field {
    Context context;
    Collider* buffer[2];

    static Collider& Make(std::string name, Vec2 place, Vec2 size = { 1, 1 }, Name layer = "Enemy")
    {
        GameObject& object = GameObject::Create(std::move(name));
        object.layer = layer;
        object.SetPosition(place);
        Collider& body = object.Add<Collider>();
        body.size = size;
        return body;
    }
    static std::string Names(std::span<Collider*> found)
    {
        std::string all;
        for (const Collider* body : found)
            all += body->Object().name;
        return all;
    }
};
}

TEST_CASE_FIXTURE(Field, "A query sees bodies of one layer where they are now, by age, as far as the buffer goes")
{
    Collider& x = Make("x", {}, { 2, 1 });
    Make("y", { 3, 0 }), Make("z", { 6, 0 }), Make("p", {}, { 1, 1 }, "Player"), Make("odd", {}, { 1, 1 }, "31");
    CHECK(Names(Overlap::Circle({ 3, 0 }, 2, "Enemy", buffer)) == "xy"); // x is just touched
    CHECK(Names(Overlap::Circle({ 3, 0 }, 10, "Enemy", buffer)) == "xy");
    CHECK(Names(Overlap::Box({ 5, 0 }, { 3, 9 }, "Enemy", buffer)) == "yz");
    CHECK(Names(Overlap::Area({ 6, 1 }, { 5, -1 }, "Enemy", buffer)) == "z");
    CHECK(Names(Overlap::Circle({}, 9, "nowhere", buffer)) == "odd");
    x.Object().SetPosition({ 6, 0 });
    CHECK(Names(Overlap::Circle({ 6, 0 }, 0.1f, "Enemy", buffer)) == "xz");
    x.SetOn(false);
    CHECK(Names(Overlap::Circle({ 6, 0 }, 0.1f, "Enemy", buffer)) == "z");
}

TEST_CASE_FIXTURE(Field, "Colliders follow mirroring and scale, those of their parents too")
{
    GameObject& parent = GameObject::Create("parent");
    Collider& arm = Make("arm", {}, { 4, 0.2f });
    arm.Object().SetParent(&parent);
    arm.offset = { 2, 0 }; // reaches from 0 to 4 on the right
    struct {
        Vec3 rotation, scale;
        Vec2 hit, missed;
    } cases[] = {
        { {}, { 1, 1, 1 }, { 3.9f, 0 }, { -1, 0 } },
        { {}, { -1, 1, 1 }, { -3.9f, 0 }, { 1, 0 } },
        { { 0, 180, 0 }, { 1, 1, 1 }, { -3.9f, 0 }, { 1, 0 } },
        { { 0, 0, 90 }, { 2, 1, 1 }, { 0, 7.9f }, { 1, 0 } },
    };
    for (const auto& [rotation, scale, hit, missed] : cases) {
        CAPTURE(hit.x);
        parent.SetLocalRotation(rotation);
        parent.SetLocalScale(scale);
        CHECK(arm.Bounds().Overlaps(hit, 0.05f));
        CHECK_FALSE(arm.Bounds().Overlaps(missed, 0.05f));
    }
}

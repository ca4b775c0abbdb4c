#include "engine/Collider.h"
#include "engine/Context.h"
#include "engine/Log.h"
#include "engine/Loop.h"
#include "engine/Scene.h"
#include "engine/Task.h"
#include <doctest/doctest.h>

namespace {
std::string heard; // the names of those who were hit, and what the hooks below add

class Striker : public Component {
public:
    std::function<void()> onHit;
    void OnContact(Collider& own, Collider& other) override
    {
        heard += Object().name + (&own.Object() == &Object() ? ">" : "<") + other.Object().name + " ";
        if (onHit)
            onHit();
    }
    LifeTask Flicker(Collider* area, double secondsOn, int* timesOn)
    {
        for (;;) {
            area->SetOn(false);
            co_await GameTime::Delay(0.01);
            area->SetOn(true);
            ++*timesOn;
            co_await GameTime::Delay(secondsOn);
        }
    }
};

class Watcher : public Component {
public:
    void OnContactStay(Collider&, Collider&) override { heard += "."; }
    void OnContactEnd(Collider&, Collider& other) override { heard += "-" + other.Object().name + " "; }
};

struct Fixture {
    Context context;
    Fixture() { heard.clear(); Log::SetEcho(false); }
    BoxCollider& MakeBody(std::string name, Vec2 place, Vec2 size = { 1, 1 }, Name layer = "Enemy")
    {
        GameObject& object = GameObject::Create(name);
        object.layer = layer;
        object.SetPosition(place);
        BoxCollider& body = object.Add<BoxCollider>();
        body.SetSize(size);
        return body;
    }
    CircleCollider& MakeArea(std::string name, Vec2 place, float radius = 1, GameObject* parent = nullptr)
    {
        GameObject& object = GameObject::Create(name, parent);
        object.SetPosition(place);
        CircleCollider& area = object.Add<CircleCollider>();
        area.SetMeets({ "Enemy" });
        area.SetRadius(radius);
        return area;
    }
    std::string Frames(int count, double seconds = 1.0 / 60)
    {
        heard.clear();
        while (count--)
            Loop::RunFrame(seconds);
        return heard;
    }
};
}

TEST_CASE_FIXTURE(Fixture, "A flickering area hits once each time it is switched on, at any frame rate")
{
    for (const double secondsOn : { 0.2, 0.02 })
        for (const double seconds : { 1.0 / 240, 1.0 / 144, 0.01, 1.0 / 60, 1.0 / 31, 0.1, 0.3 }) {
            CAPTURE(seconds);
            CircleCollider& area = MakeArea("a", {});
            MakeBody("x", {});
            int timesOn = 0;
            area.Object().Add<Striker>().Flicker(&area, secondsOn, &timesOn);
            Frames(static_cast<int>(3 / seconds), seconds);
            const int hits = static_cast<int>(std::count(heard.begin(), heard.end(), ' '));
            CHECK(hits >= timesOn - 1); // the last one may not have had its step yet
            CHECK(hits <= timesOn);
            CHECK(timesOn >= 4);
            area.Object().Destroy();
            State<Scene>().Find("x")->Destroy();
        }
}

TEST_CASE_FIXTURE(Fixture, "Contacts begin once, by age, and begin anew after off and on between two steps")
{
    MakeBody("x", {}), MakeBody("far", { 5, 0 }), MakeBody("friend", {}, { 1, 1 }, "Player");
    CircleCollider& area = MakeArea("a", { 5, 0 });
    area.Object().Add<Striker>();
    BoxCollider& late = MakeBody("late", { 5, 0 });
    CHECK(Frames(1) == "a>far a>late ");
    CHECK(Frames(3) == "");
    area.SetOn(false), area.SetOn(true);
    CHECK(Frames(2) == "a>far a>late ");
    late.Object().SetActive(false), late.Object().SetActive(true);
    CHECK(Frames(2) == "a>late ");
    area.Object().SetPosition({ 0.5f, 0 });
    CHECK(Frames(1) == "a>x ");
}

TEST_CASE_FIXTURE(Fixture, "A shot that hides itself hits once, and a body that dies is not hit by those who come later")
{
    MakeBody("x", {}), MakeBody("y", {});
    for (const char* name : { "a", "b" }) {
        CircleCollider& shot = MakeArea(name, {});
        shot.Object().Add<Striker>().onHit = [&shot] { shot.Object().SetActive(false); };
    }
    MakeArea("c", {}).Object().Add<Striker>().onHit = [] { State<Scene>().Find("x") ? State<Scene>().Find("x")->Destroy() : State<Scene>().Find("y")->Destroy(); };
    MakeArea("d", {}).Object().Add<Striker>();
    CHECK(Frames(1) == "a>x b>x c>x c>y ");
}

TEST_CASE_FIXTURE(Fixture, "The object and the nearest owner above are told once, a forwarder alone")
{
    GameObject& skill = GameObject::Create("skill");
    skill.Add<ContactOwner>();
    skill.Add<Striker>();
    GameObject& between = GameObject::Create("between", &skill);
    between.Add<Striker>();
    CircleCollider& area = MakeArea("a", {}, 1, &between);
    area.Object().Add<Striker>();
    MakeBody("x", {});
    CHECK(Frames(1) == "a>x skill<x ");

    struct Forwarder : ContactForwarder {
        void OnContact(Collider&, Collider&) override { heard += "forwarded"; }
    };
    area.Object().Add<Forwarder>();
    area.SetOn(false), area.SetOn(true);
    CHECK(Frames(1) == "forwarded");
}

TEST_CASE_FIXTURE(Fixture, "Contacts go on with each step and end when the two part or one is gone")
{
    MakeArea("a", {}).Object().Add<Watcher>();
    BoxCollider& x = MakeBody("x", {});
    CHECK(Frames(4) == "...");
    x.Object().SetPosition({ 9, 0 });
    CHECK(Frames(2) == "-x ");
    x.Object().SetPosition({});
    Frames(1);
    x.SetOn(false), x.SetOn(true);
    CHECK(Frames(1) == "-x ");
    heard.clear();
    x.Object().Destroy();
    CHECK(heard == "-x ");
    CHECK(Frames(2) == "");
}

TEST_CASE_FIXTURE(Fixture, "A swept shot jumps over nobody, and a shot used again does not sweep from its old place")
{
    struct Fly : Component {
        void OnFrame() override { Object().SetPosition(Object().Position() + Vec3{ static_cast<float>(55 * GameTime::Delta()), 0 }); }
    };
    MakeBody("x", { 7, 0 }, { 0.5f, 0.5f }), MakeBody("above", { 7, 2 });
    GameObject& model = GameObject::CreateModel("shot");
    BoxCollider& shape = model.Add<BoxCollider>();
    shape.SetMeets({ "Enemy" });
    shape.SetSize({ 1, 0.5f });
    shape.isSwept = true;
    model.Add<Fly>(), model.Add<Striker>();
    GameObject& shot = model.Copy(nullptr);
    CHECK(Frames(5, 0.1) == "shot>x ");
    shot.SetActive(false), shot.SetActive(true);
    shot.SetPosition({ 0, 5 });
    CHECK(Frames(5, 0.1) == "");
}

TEST_CASE_FIXTURE(Fixture, "A query sees bodies of one layer where they are now, by age, as far as the buffer goes")
{
    BoxCollider& x = MakeBody("x", {}, { 2, 1 });
    MakeBody("y", { 3, 0 }), MakeBody("z", { 6, 0 }), MakeBody("p", {}, { 1, 1 }, "Player"), MakeBody("odd", {}, { 1, 1 }, "31");
    Collider* buffer[2];
    const auto names = [&](std::span<Collider*> found) {
        std::string all;
        for (Collider* body : found)
            all += body->Object().name;
        return all;
    };
    CHECK(names(Overlap::Circle({ 3, 0 }, 2, "Enemy", buffer)) == "xy"); // x is just touched
    CHECK(names(Overlap::Circle({ 3, 0 }, 10, "Enemy", buffer)) == "xy");
    CHECK(names(Overlap::Box({ 5, 0 }, { 3, 9 }, "Enemy", buffer)) == "yz");
    CHECK(names(Overlap::Area({ 6, 1 }, { 5, -1 }, "Enemy", buffer)) == "z");
    CHECK(names(Overlap::Circle({}, 9, "nowhere", buffer)) == "odd");
    x.Object().SetPosition({ 6, 0 });
    CHECK(names(Overlap::Circle({ 6, 0 }, 0.1f, "Enemy", buffer)) == "xz");
    x.SetOn(false);
    CHECK(names(Overlap::Circle({ 6, 0 }, 0.1f, "Enemy", buffer)) == "z");
}

TEST_CASE_FIXTURE(Fixture, "Colliders follow turning, mirroring and scale, those of their parents too")
{
    GameObject& parent = GameObject::Create("parent");
    BoxCollider& arm = MakeBody("arm", {}, { 4, 0.2f });
    arm.Object().SetParent(&parent);
    arm.SetOffset({ 2, 0 }); // reaches from 0 to 4 on the right
    const auto isAt = [&](Vec2 point) {
        Collider* buffer[1];
        return !Overlap::Circle(point, 0.05f, "Enemy", buffer).empty();
    };
    struct { Vec3 rotation, scale; Vec2 hit, missed; } cases[] = {
        { {}, { 1, 1, 1 }, { 3.9f, 0 }, { -1, 0 } },
        { {}, { -1, 1, 1 }, { -3.9f, 0 }, { 1, 0 } },
        { { 0, 180, 0 }, { 1, 1, 1 }, { -3.9f, 0 }, { 1, 0 } },
        { { 0, 0, 45 }, { 1, 1, 1 }, { 2.7f, 2.7f }, { 2.7f, 2 } }, // inside its upright bounds, beside the arm
        { { 0, 0, 90 }, { 2, 1, 1 }, { 0, 7.9f }, { 1, 0 } },
    };
    for (const auto& [rotation, scale, hit, missed] : cases) {
        CAPTURE(hit.x);
        parent.SetLocalRotation(rotation);
        parent.SetLocalScale(scale);
        CHECK(isAt(hit));
        CHECK_FALSE(isAt(missed));
    }
    CHECK(arm.ClosestPoint({ 3, 7 }).x == doctest::Approx(0.1f));
    CHECK(Box{ 0, 0, 2, 2 }.Overlaps({ 3, 1 }, 1));
    CHECK_FALSE(Box{ 0, 0, 2, 2 }.Overlaps({ 2.8f, 2.8f }, 1));
}

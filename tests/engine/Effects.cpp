#include "engine/Canvas.h"
#include "engine/Content.h"
#include "engine/Context.h"
#include "engine/Display.h"
#include "engine/Figure.h"
#include "engine/FollowCamera.h"
#include "engine/Log.h"
#include "engine/Loop.h"
#include "engine/MapView.h"
#include "engine/Particles.h"
#include "engine/Task.h"
#include "engine/Trail.h"
#include <doctest/doctest.h>

namespace {
// Ten units of the world in each direction, ten pixels for each.
struct Fixture {
    Context context;
    GameObject& camera = GameObject::Create("camera");
    GameObject& object = GameObject::Create("object");

    Fixture()
    {
        Log::SetEcho(false);
        Screen::SetSize({ 200, 200 });
        camera.tag = "MainCamera";
        camera.Add<Camera>().halfHeight = 10;
    }
    void Frames(int count, double seconds = 1.0 / 60)
    {
        while (count--)
            Loop::RunFrame(seconds);
    }
    static Color32 At(Vec2 place) { return Display::TakePicture().At(static_cast<int>(100 + place.x * 10), static_cast<int>(100 - place.y * 10)); }
    static void Plain(const std::string& path, std::string size, std::string colour)
    {
        Content::Replace(path + ".svg", "<svg xmlns=\"http://www.w3.org/2000/svg\" " + size + "><path d=\"M0 0H5000V5000H0Z\" fill=\"" + colour + "\"/></svg>");
    }
};
}

TEST_CASE_FIXTURE(Fixture, "Particles run out after a stop, are gone after a clear, and stand still with the time")
{
    Content::Replace("particles/test.json", R"({"emitters": [{"rate": 50, "loop": true, "life": 0.5, "size": 300}]})");
    Particles& particles = object.Add<Particles>();
    particles.SetEffect("particles/test");
    const Color32 ground = At({});
    particles.Play();
    Frames(60);
    CHECK(At({}) == Color32{});
    particles.Stop();
    Frames(20);
    CHECK(particles.IsPlaying());
    GameTime::SetScale(0);
    Frames(60);
    CHECK(At({}) == Color32{});
    GameTime::SetScale(1);
    Frames(20);
    CHECK_FALSE(particles.IsPlaying());
    CHECK(At({}) == ground);
    particles.Restart();
    Frames(10);
    object.SetActive(false), object.SetActive(true);
    CHECK(At({}) == ground);
    Frames(10);
    CHECK(At({}) == Color32{}); // each showing plays it anew
}

TEST_CASE_FIXTURE(Fixture, "A trail follows its object, and after a clear no streak leads from the old place to the new one")
{
    Trail& trail = object.Add<Trail>();
    trail.width = 2;
    const Color32 ground = At({});
    const auto fly = [&](Vec3 from) {
        for (int i = 0; i < 6; i++) {
            object.SetPosition(from + Vec3{ static_cast<float>(i), 0 });
            Frames(1);
        }
    };
    fly({ -8, 5 });
    CHECK(At({ -4, 5 }) != ground);
    object.SetPosition({ -8, -5 });
    trail.Clear();
    fly({ -8, -5 });
    CHECK(At({ -4, -5 }) != ground);
    for (float y = -3; y < 4; y++)
        CHECK(At({ -5, y }) == ground);
    Frames(30);
    CHECK(At({ -4, -5 }) == ground);
}

TEST_CASE_FIXTURE(Fixture, "The camera is there before the late hooks, shakes while it is told to, and comes back")
{
    struct Bar : Component {
        Camera* camera = nullptr;
        GameObject* owner = nullptr;
        Vec2 seen;
        void OnLateFrame() override { seen = camera->ToPixels().Point(owner->Position().XY()); }
    };
    FollowCamera& follow = camera.Add<FollowCamera>();
    follow.target = object;
    follow.lag = 0;
    Bar& bar = GameObject::Create("bar").Add<Bar>();
    bar.camera = camera.Get<Camera>(), bar.owner = &object;
    object.SetPosition({ 3, 4 });
    Frames(1);
    CHECK(bar.seen == Vec2{ 100, 100 });

    follow.lag = 0.2f;
    object.SetPosition({ 6, 4 });
    Frames(12);
    CHECK(camera.Position().x > 4);
    CHECK(camera.Position().x < 5.5f);
    object.SetPosition({ -60, 0 });
    Frames(1);
    CHECK(camera.Position().x == -60);

    follow.amplitude = 2, follow.frequency = 1;
    float farthest = 0;
    for (int i = 0; i < 60; i++) {
        Frames(1);
        farthest = std::max(farthest, (camera.Position() - object.Position()).Length());
    }
    CHECK(farthest > 0.1f);
    CHECK(farthest < 0.3f);
    follow.amplitude = 0;
    Frames(1);
    CHECK(camera.Position() == object.Position());
}

TEST_CASE_FIXTURE(Fixture, "A map's layers pass at their own speeds, its ground fills the field, and its light falls on it")
{
    // A red sky, and a green ground whose hundredth column is a blue post. The field was painted 1 unit high.
    Plain("maps/test/sky", "width=\"2000\" height=\"2000\"", "#FF0000");
    Content::Replace("maps/test/ground.svg",
        R"(<svg xmlns="http://www.w3.org/2000/svg" width="4000" height="300"><path d="M0 0H4000V300H0Z" fill="#00FF00"/><path d="M1000 0H1100V300H1000Z" fill="#0000FF"/></svg>)");
    Content::Replace("maps/test/map.json", R"({"field": {"top": 900, "bottom": 1000}, "light": "#80FFFF", "shadow": "#101010",
        "layers": [{"picture": "sky", "speed": 0}, {"picture": "ground", "y": 800}, {"picture": "ground", "y": 600, "speed": 0.5}]})");
    MapView& map = object.Add<MapView>();
    map.SetMap("maps/nowhere");
    CHECK(map.Data() == nullptr);
    map.SetMap("maps/test");
    const Color32 red{ 255, 0, 0 }, green{ 0, 255, 0 }, blue{ 0, 0, 255 };
    CHECK(At({ 0, 9.9f }) == green); // half as fast, and further up
    CHECK(At({ 0, 0 }) == green);
    CHECK(At({ 5.1f, 0 }) == blue);
    CHECK(At({ 5.1f, -9 }) == blue);
    CHECK(At({ 5.1f, 9.9f }) == blue);
    camera.SetPosition({ 4, 0 });
    CHECK(At({ 1.1f, 0 }) == blue);
    CHECK(At({ 3.1f, 9.9f }) == blue);
    camera.SetPosition({ 0, 9 });
    CHECK(At({ 0, 5 }) == red);
    CHECK(MapView::Shadow() == Color(Color32{ 0x10, 0x10, 0x10 }));
}

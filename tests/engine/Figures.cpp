#include "engine/AnimationController.h"
#include "engine/Canvas.h"
#include "engine/Content.h"
#include "engine/Context.h"
#include "engine/Display.h"
#include "engine/Figure.h"
#include "engine/Log.h"
#include "engine/Loop.h"
#include "engine/Scene.h"
#include "engine/Task.h"
#include <doctest/doctest.h>

namespace {
// A doll of one bone: its body is a red square of 20 x 20 on its feet, its face can be exchanged, and a cape is a skin.
struct Fixture {
    Context context;
    GameObject& object;
    Figure& figure;
    std::string heard;

    Fixture() : object(Prepared()), figure(object.Add<Figure>())
    {
        figure.SetFigure("figures/doll");
        figure.onEvent.Add([this](const Figure::Happening& what) { heard += what.name.Text() + (what.argument ? "(" + what.argument.Text() + ") " : " "); });
        figure.onEnd.Add([this](const Figure::Happening& what) { heard += "/" + what.clip.Text() + " "; });
    }
    static GameObject& Prepared()
    {
        Log::SetEcho(false);
        const auto sheet = [](std::string name, std::string colour) {
            Content::Replace("figures/doll/" + name + ".svg",
                R"(<svg xmlns="http://www.w3.org/2000/svg" width="40" height="40"><path d="M0 0H40V40H0Z" fill=")" + colour + R"("/></svg>)");
        };
        sheet("sheet", "#FF0000"), sheet("cape", "#0000FF");
        Content::Replace("figures/doll/sheet.json", R"({"body": {"cell": [5, 5, 20, 20], "pivot": [15, 25]}})");
        Content::Replace("figures/doll/cape.json", R"({"body": {"cell": [5, 5, 20, 20], "pivot": [15, 25]}})");
        Content::Replace("figures/doll/figure.json", R"({
            "sheets": ["sheet"], "skins": {"cape": "cape"}, "styles": {"cape": "proud"},
            "bones": [{"name": "root", "x": 0, "y": 0}], "order": [{"slot": "body", "bone": "root"}],
            "clips": {
                "walk": {"length": 0.5, "loop": true, "events": [[0, "step"], [0.25, "effect", "dust/play"]]},
                "walk_proud": {"length": 0.5, "loop": true, "events": [[0, "march"]]},
                "strike": {"length": 0.3, "loop": false, "events": [[0.1, "hit"], [0.3, "last"]],
                    "bones": {"root": {"move": [[0, 0, 0, "linear"], [0.1, 30, 0, "hold"], [0.3, 0, 0]]}}},
                "fall": {"length": 0.2, "loop": false, "slots": {"body": {"part": [[0.1, ""]]}}}
            }})");
        Content::Replace("figures/doll/states.json", R"({
            "start": "walk", "triggers": ["Attack", "Death"], "numbers": {"Anger": 0},
            "changes": [["any", "fall", "Death"], ["any", "strike", "Attack, Anger > 1"], ["strike", "walk", "Ended"]],
            "states": {"fall": {"holds": true}, "strike": {"speed": 2}}})");
        return GameObject::Create("doll");
    }
    std::string Frames(int count, double seconds)
    {
        heard.clear();
        while (count--)
            Loop::RunFrame(seconds);
        return heard;
    }
};
}

TEST_CASE_FIXTURE(Fixture, "A clip's events come once for each play or round, in any length of frame, and its end once")
{
    struct {
        int frames;
        double seconds;
    } cases[] = { { 62, 1.0 / 60 }, { 11, 0.1 }, { 4, 0.26 } };
    for (const auto& [frames, seconds] : cases) {
        CAPTURE(frames);
        figure.Play("strike");
        CHECK(Frames(frames, seconds) == "hit last /strike ");
        figure.Play("walk");
        CHECK(Frames(frames, seconds) == "step effect(dust/play) step effect(dust/play) step ");
        figure.Clear();
    }
    figure.Play("strike");
    Frames(1, 0.1);
    figure.Play("strike"); // the end comes earlier when another clip takes the place, the same one too
    CHECK(heard == "hit /strike ");
    figure.speed = 0;
    CHECK(Frames(5, 0.1) == "");
    figure.speed = 2;
    CHECK(Frames(1, 0.1) == "hit ");
    CHECK(figure.Share() == doctest::Approx(2.0f / 3));
    object.SetActive(false);
    CHECK(Frames(5, 0.1) == "");
    CHECK_FALSE(figure.Play("dance"));
    CHECK(figure.Playing() == "strike");
}

TEST_CASE_FIXTURE(Fixture, "A listener may start another clip, hide the figure or destroy it")
{
    const Handler<const Figure::Happening&> answer([&](const Figure::Happening& what) {
        if (what.name == "hit")
            figure.Play("walk");
    });
    figure.onEvent.Add(answer);
    figure.Play("strike");
    CHECK(Frames(2, 0.3) == "hit /strike step effect(dust/play) ");
    figure.onEvent.Remove(answer);
    figure.onEvent.Add([&](const Figure::Happening&) { object.SetActive(false); });
    figure.Play("strike");
    CHECK(Frames(2, 0.3) == "hit ");
    object.SetActive(true);
    figure.onEvent.Add([&](const Figure::Happening&) { object.Destroy(); });
    figure.Play("strike");
    CHECK(Frames(2, 0.3) == "hit ");
}

TEST_CASE_FIXTURE(Fixture, "The controller follows its table, and triggers wait until a change uses them")
{
    AnimationController& controller = object.Add<AnimationController>();
    CHECK(figure.Playing() == "walk");
    controller.SetTrigger("Attack");
    Frames(2, 0.1);
    CHECK(figure.Playing() == "walk");
    controller.SetFloat("Anger", 2);
    Frames(1, 0.05);
    CHECK(figure.Playing() == "strike");
    CHECK(figure.Share() == doctest::Approx(1.0f / 3)); // at twice the speed
    CHECK(controller.GetFloat("Attack") == 0);
    Frames(1, 0.15);
    CHECK(figure.Playing() == "walk");

    controller.SetTrigger("Attack");
    Frames(1, 0.05);
    controller.SetTrigger("Attack");
    CHECK(Frames(1, 0.01) == "/strike "); // entered again, it starts again
    CHECK(figure.Share() < 0.1f);
    controller.SetTrigger("Death");
    Frames(9, 0.1);
    controller.SetTrigger("Attack");
    Frames(1, 0.1);
    CHECK(figure.Playing() == "fall");
    CHECK(figure.HasEnded());

    object.SetActive(false), object.SetActive(true);
    Frames(1, 0.01);
    CHECK(figure.Playing() == "walk");
    CHECK(controller.GetFloat("Anger") == 0);
    REQUIRE(controller.Play("strike", 0.5f));
    CHECK(controller.Share() == 0.5f);
    figure.SetFigure("figures/nobody");
    Frames(2, 0.1);
    figure.SetFigure("figures/doll");
    Frames(1, 0.01);
    CHECK(figure.Playing() == "walk");
    controller.SetOn(false);
    figure.Play("fall");
    Frames(9, 0.1);
    CHECK(figure.Playing() == "fall");
}

TEST_CASE_FIXTURE(Fixture, "A figure shows its pose, its skin and the light of the map, and can be mirrored")
{
    Screen::SetSize({ 200, 200 }); // a pixel is a unit of the drawing
    GameObject& camera = GameObject::Create("camera");
    camera.tag = "MainCamera";
    camera.Add<Camera>().halfHeight = 1;
    const auto isAt = [](int x, Color32 colour) { // beside the feet, 10 above the ground
        const Color32 seen = Display::TakePicture().At(100 + x, 90);
        return std::abs(seen.r - colour.r) + std::abs(seen.g - colour.g) + std::abs(seen.b - colour.b) < 6;
    };
    CHECK(isAt(0, { 255, 0, 0 }));
    figure.Play("strike");
    Frames(1, 0.2); // held until the end
    CHECK(isAt(30, { 255, 0, 0 }));
    CHECK_FALSE(isAt(0, { 255, 0, 0 }));
    object.SetLocalScale({ -1, 1, 1 });
    CHECK(isAt(-30, { 255, 0, 0 }));
    Figure::SetLight({ 0.5f, 1, 1 });
    CHECK(isAt(-30, { 128, 0, 0 }));
    CHECK(figure.SetSkins({ "cape" }));
    CHECK(isAt(-30, { 0, 0, 255 }));
    CHECK_FALSE(figure.SetSkins({ "crown" }));

    figure.Play("walk");
    CHECK(Frames(1, 0.01) == "march "); // the cape brings its own way to walk
    figure.Play("fall");
    Frames(1, 0.15);
    CHECK_FALSE(isAt(0, { 0, 0, 255 }));
}

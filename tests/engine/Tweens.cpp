#include "engine/Context.h"
#include "engine/Curve.h"
#include "engine/Log.h"
#include "engine/Loop.h"
#include "engine/Task.h"
#include "engine/Tween.h"
#include <doctest/doctest.h>

namespace {
struct Fixture {
    Context context;
    GameObject& object;
    GroupAlpha& group;
    std::string heard;
    Fixture() : object(GameObject::Create("object")), group(object.Add<GroupAlpha>()) { Log::SetEcho(false); }
    Tween Start() { return Tween::Start(group.Shown()); }
    void Frames(int count, double seconds = 0.1)
    {
        while (count--)
            Loop::RunFrame(seconds);
    }
    std::function<void()> Say(std::string word)
    {
        return [this, word] { heard += word + " "; };
    }
};
using doctest::Approx;
}

TEST_CASE_FIXTURE(Fixture, "Steps follow, join and wait as they were told, and read their start when they begin")
{
    group.alpha = 0.5f;
    // Grows for 0.2 s and fades in beside it; then, 0.1 s later, rises, and fades out after a delay.
    Start()
        .Append(To::Scale(object, 3, 0.2f, Ease::Linear))
        .Join(To::Alpha(group, 1, 0.1f, Ease::Linear))
        .Interval(0.1f)
        .Append(To::LocalY(object, 4, 0.2f, Ease::Linear))
        .Join(To::Alpha(group, 0, 0.1f, Ease::Linear).After(0.1f))
        .Insert(0.1f, To::Rotation(object, 90, 0.1f, Ease::Linear));
    struct {
        float scale, alpha, y, turn;
    } seconds[] = {
        { 1, 0.5f, 0, 0 }, // it begins to count in the next frame
        { 2, 1, 0, 0 },
        { 3, 1, 0, 90 },
        { 3, 1, 0, 90 },
        { 3, 1, 2, 90 },
        { 3, 0, 4, 90 },
    };
    for (const auto& [scale, alpha, y, turn] : seconds) {
        CAPTURE(&alpha - &seconds[0].alpha);
        CHECK(object.LocalScale().x == Approx(scale));
        CHECK(group.alpha == Approx(alpha));
        CHECK(object.LocalPosition().y == Approx(y));
        CHECK(object.LocalRotation().z == Approx(turn));
        Frames(1);
    }
    Frames(1);
    CHECK(Tween::Count() == 0);
}

TEST_CASE_FIXTURE(Fixture, "Killing stops where it stands, and nothing is told any more")
{
    Tween tween = Start().Append(To::Field<&GroupAlpha::alpha>(group, 0.0f, 1, Ease::Linear)).OnComplete(Say("complete"));
    Frames(5);
    tween.Kill();
    tween.Kill();
    Frames(9);
    CHECK(group.alpha == Approx(0.5f));

    Start().Append(To::Alpha(group, 0, 1));
    Tween::KillAll(group);
    CHECK(Tween::Count() == 0);
    Start().Append(To::Alpha(group, 0, 1));
    object.SetActive(false);
    CHECK(Tween::Count() == 0);
    object.SetActive(true);

    tween = Start().Append(To::Alpha(group, 1, 0.1f)).OnStep([&] { tween.Kill(); }).OnComplete(Say("complete"));
    GameObject& other = GameObject::Create("other");
    Start().Append(To::Local(other, { 1, 1 }, 1)).OnComplete(Say("complete"));
    other.Destroy();
    Frames(3);
    CHECK(heard.empty());
    CHECK(Tween::Count() == 0);
}

TEST_CASE_FIXTURE(Fixture, "Loops begin anew, go on from the last value or come back")
{
    struct {
        Tween::Repeat repeat;
        float values[6];
    } cases[] = {
        { Tween::Repeat::Anew, { 15, 5, 15, 5, 15, 20 } },
        { Tween::Repeat::Onward, { 15, 25, 35, 45, 55, 60 } },
        { Tween::Repeat::Back, { 15, 15, 5, 5, 15, 20 } },
    };
    for (const auto& [repeat, values] : cases) {
        CAPTURE(static_cast<int>(repeat));
        object.SetLocalPosition({});
        Start().Append(To::LocalX(object, 20, 0.2f, Ease::Linear)).Loops(3, repeat);
        Frames(1, 0.05);
        for (const float value : values) {
            Frames(1);
            CHECK(object.LocalPosition().x == Approx(value));
        }
        Frames(2);
        CHECK(Tween::Count() == 0);
    }
    Start().Append(To::Alpha(group, 0, 0.01f)).Loops(0);
    Frames(20);
    CHECK(Tween::Count() == 1);
}

TEST_CASE_FIXTURE(Fixture, "At time scale 0 only unscaled tweens go on")
{
    GameTime::SetScale(0);
    double number = 0;
    Start().Append(To::Alpha(group, 0, 0.2f));
    Start().Append(To::Number(1e30, 3e30, 0.2f, [&](double value) { number = value; }, Ease::Linear)).Unscaled();
    Frames(1);
    CHECK(group.alpha == 1);
    CHECK(number == Approx(2e30));
    // One that begins inside a frame waits for the next.
    Loop::Register(Loop::Repeat::Frame, [&] {
        Start().Append(To::Number(1, 2, 1, [&](double value) { number = value; }, Ease::Linear)).Unscaled();
        return false;
    });
    Frames(2);
    CHECK(number == Approx(1.1));
}

TEST_CASE_FIXTURE(Fixture, "A shaken object ends where it began")
{
    object.SetLocalPosition({ 3, 4 });
    Start().Append(To::Shake(object, 0.5f, { .strength = 0.4f, .vibrations = 38 }));
    float farthest = 0;
    for (int i = 0; i < 40; i++) {
        Frames(1, 1.0 / 60);
        farthest = std::max(farthest, (object.LocalPosition() - Vec3{ 3, 4 }).Length());
    }
    CHECK(farthest > 0.2f);
    CHECK(farthest <= 0.4f);
    CHECK(object.LocalPosition() == Vec3{ 3, 4 });
}

TEST_CASE("A curve follows its keys' slopes and stays outside them")
{
    CHECK(Curve{}.At(0.25f) == Approx(2 * 0.0625f - 0.015625f)); // 2t² - t³
    Curve curve;
    REQUIRE(FromText("1 10, 3 20 0 5, 5 20 5 0", curve));
    struct {
        float time, value;
    } cases[] = { { 0, 10 }, { 2, 15 }, { 3, 20 }, { 4, 20 }, { 3.5f, 20.9375f }, { 9, 20 } };
    for (const auto& [time, value] : cases) {
        CAPTURE(time);
        CHECK(curve.At(time) == Approx(value));
    }
    CHECK_FALSE(FromText("1", curve));
    CHECK_FALSE(FromText("1 b", curve));
}

/*
 * Plays touches against real screens and counts what the buttons report. The Screens fixture
 * places one button named "buy" and, on request, makes it repeat while held; tests then press,
 * move and lift a finger and let game time pass, since holds and repeats depend on it. Counters
 * tell how often a button fired or was released, and pictures and colours tell how it looks
 * meanwhile.
 */
#include "engine/Content.h"
#include "engine/LongList.h"
#include "framework/ChosenFrame.h"
#include "framework/TipButton.h"
#include "framework/UIButton.h"
#include "tests/TestGame.h"

namespace {
// The button's middle is at 250, 150, which is where the tests below press when they need the
// finger to stay down.
struct Screens : TestGame {
    int fired = 0, released = 0;
    UIButton& button;
    Screens() : button(Add<UIButton>(screen, "buy", { 100, 100, 300, 100 })) {}
    // Counts each firing and each release. Handlers add up, so a test can attach another one
    // without losing the counts.
    ConsecutiveButton& MakeHeld()
    {
        auto& held = button.Object().Add<ConsecutiveButton>();
        held.AddPointerDownEvent([this] { fired++; });
        held.AddPointerUpEvent([this] { released++; });
        return held;
    }
};
}

TEST_CASE_FIXTURE(Screens, "A held button fires at once, again after 0.4 s, then steadily, and stops when released")
{
    MakeHeld();
    // Shorter than the 0.4 s pause, so only the immediate firing happens.
    robot.Hold("buy", 0.3);
    CHECK(fired == 1);
    CHECK(released == 1);
    robot.Hold("buy", 1);
    // A loose lower bound, as the exact count depends on the repeat interval. It includes the one
    // firing from the first hold.
    CHECK(fired > 15);
    const int before = fired;
    Advance(1);
    CHECK(fired == before);
}

TEST_CASE_FIXTURE(Screens, "A held button that its own deed disables ends with the finger, too")
{
    // Disables the button from inside its own firing once the count reaches 5, while the finger is
    // still down. The release must still be reported, and just once.
    MakeHeld().AddPointerDownEvent([this] { button.SetEnable(fired < 5); });
    robot.Hold("buy", 1);
    const int before = fired;
    Advance(1);
    CHECK(fired == before);
    CHECK(released == 1);
}

TEST_CASE_FIXTURE(Screens, "Who taps twice at a button that takes all at once hears no complaint that nothing is left, only who asks again does")
{
    int complaints = 0;
    button.onClick.Add([&] {
        // Read before refusing is set, or the very first tap would count as a complaint.
        complaints += button.IsRefusing();
        button.SetRefusing(true);
    });
    Tap("buy");
    Advance(0.1);
    // Comes so soon after the button began to refuse that it must not reach the handler as a
    // refused tap.
    Tap("buy");
    CHECK((button.IsRefusing() && complaints == 0));
    Advance(0.5);
    Tap("buy");
    // Follows at once and still counts. The handler has just called SetRefusing(true) again, so
    // repeating that call must not start a new quiet time.
    Tap("buy");
    CHECK(complaints == 2);
}

TEST_CASE_FIXTURE(Screens, "A button that wants a hold fires once for a tap, and not at all when its screen closes under the finger")
{
    MakeHeld().SetRequireHoldForFirstFire(true);
    Tap("buy");
    CHECK(fired == 1);
    Input::Press({ 250, 150 });
    // Lets the press arrive before the button is closed.
    RunFrame();
    button.Object().SetActive(false);
    CHECK(fired == 1);
    // One release comes from the tap, the other from closing the button under the finger: the hold
    // ends properly though it never fired.
    CHECK(released == 2);
}

TEST_CASE("Who pushes a list buys nothing by the button under his finger; there a tap buys when it is lifted, and a hold after its pause")
{
    TestGame game;
    Content::Replace("templates/Test.xml",
        R"(<Area><LongSlotList name="list" left="0" top="0" size="600 500"><Image height="100"><with kind="UIButton"/><with kind="ConsecutiveButton"/></Image></LongSlotList></Area>)");
    auto& list = *Assets::Load<Template>("templates/Test")->Model().Copy(&game.screen).GetInChildren<LongList>();
    int fired = 0;
    game.RunFrame();
    list.Show(20, [&](GameObject& row, std::size_t) { row.Get<ConsecutiveButton>()->AddPointerDownEvent([&] { fired++; }); });
    game.RunFrame();
    // Rests the finger for the given seconds, then moves it up by way in three steps with a frame
    // for each, lifts it and returns the firings of this press alone. With 120 the steps end 40,
    // 80 and 120 above the start.
    const auto press = [&](double seconds, float way) {
        fired = 0;
        Input::Press({ 300, 250 });
        game.Advance(seconds);
        for (int step = 1; step <= 3; step++) {
            Input::Move({ 300, 250 - way * static_cast<float>(step) / 3 });
            game.RunFrame();
        }
        Input::Lift();
        game.Advance(0.1);
        return fired;
    };
    CHECK(press(0.1, 0) == 1);
    CHECK(press(1, 0) > 15);
    // The finger sets off after 0.2 s, before the hold's pause is over, so the push belongs to the
    // list and even the lift must not fire.
    CHECK(press(0.2, 120) == 0);
    game.Advance(3);
    CHECK(press(1, 40) > 15); // a thumb that rolls a little
    const int before = fired;
    game.Advance(1);
    CHECK(fired == before);
}

TEST_CASE("A wide button that gives way under the finger still hears a tap at its rim")
{
    TestGame game;
    Content::Replace("templates/Test.xml", R"(<Area><Button left="40" top="100" size="1000 116"/></Area>)");
    auto& button = *Assets::Load<Template>("templates/Test")->Model().Copy(&game.screen).GetInChildren<UIButton>();
    int taps = 0;
    button.onClick.Add([&] { taps++; });
    game.RunFrame();
    // The button reaches from 40 to 1040, so the outer taps land 3 inside its edges. Shrinking by
    // just 1% would draw each edge in by 5 and leave them outside, so touches must be measured
    // against the full size.
    for (const float x : { 43.0f, 540.0f, 1037.0f }) {
        Input::Press({ x, 150 });
        game.Advance(0.2);
        Input::Lift();
        game.Advance(0.3);
    }
    CHECK(taps == 3);
}

TEST_CASE_FIXTURE(Screens, "A hold that code ends marks its row no longer, and fires no more")
{
    const Image& row = *Show<ChosenFrame>("templates/parts/Row").Get<Image>();
    const auto marked = Assets::Load<Picture>("pictures/ui/row-chosen");
    // Keeps the place on the screen, so the press at 250, 150 still hits the button in its new
    // parent.
    button.Object().SetParent(&row.Object(), GameObject::Keep::World);
    ConsecutiveButton& held = MakeHeld();
    Input::Press({ 250, 150 });
    Advance(0.2);
    CHECK(row.picture == marked);
    held.SetPointerDownEvent(false);
    // No frame runs in between: ending the hold must restore the picture at once, with the finger
    // still down.
    CHECK(row.picture != marked);
    Advance(1);
    CHECK(fired == 1);
}

TEST_CASE_FIXTURE(Screens, "A button shown again is never half pressed, and a disabled one lets touches through")
{
    button.onClick.Add([&] { fired++; });
    Tap("buy");
    CHECK(fired == 1);
    Input::Press({ 250, 150 });
    Advance(0.2);
    CHECK(button.GetImage()->color != Color{});
    button.Object().SetActive(false);
    // Closing and reopening must clear the pressed colour immediately, and the lift that follows
    // must not count as a click.
    button.Object().SetActive(true);
    CHECK(button.GetImage()->color == Color{});
    Input::Lift();
    RunFrame();
    button.SetEnable(false);
    Input::Press({ 250, 150 });
    RunFrame();
    Input::Lift();
    RunFrame();
    CHECK(fired == 1);
}

TEST_CASE_FIXTURE(Screens, "A press keeps the picture that a button has been given since")
{
    button.GetImage()->SetPicture("pictures/ui/row");
    // The press changes the look for a while; afterwards it must not bring back the picture from
    // before the change.
    Tap("buy");
    CHECK(button.GetImage()->picture->Path() == "pictures/ui/row");
}

TEST_CASE("A button that refuses looks disabled and can be tapped; one that is held marks its row")
{
    TestGame game;
    auto& row = game.Show<ChosenFrame>("templates/parts/GrowthRow");
    auto& buy = *row.Object().GetInChildren<UIButton>();
    const auto& caption = *buy.Object().GetInChildren<Label>();
    const Color usual = caption.color;
    int taps = 0;
    buy.onClick.Add([&] { taps++; });
    buy.SetRefusing(true);
    CHECK(buy.GetImage()->picture->Path() == "pictures/ui/button-disabled");
    CHECK(caption.color != usual);
    game.Tap("button");
    // Refusing is only a look here: unlike a disabled button, this one still passes the tap on.
    CHECK(taps == 1);
    buy.SetRefusing(false);
    CHECK(caption.color == usual);

    // Taken before the press, to show that lifting restores the row's own picture.
    const Name rowPicture = row.Get<Image>()->picture->Path();
    Input::Press(game.robot.Read("button").area.Middle());
    game.RunFrame();
    CHECK(row.Get<Image>()->picture->Path() == "pictures/ui/row-chosen");
    Input::Lift();
    game.RunFrame();
    CHECK(row.Get<Image>()->picture->Path() == rowPicture);
}

TEST_CASE_FIXTURE(Screens, "A tip goes at the next touch, on its button, on itself or elsewhere")
{
    const GameObject& tip = *Show<TipButton>("templates/parts/TipMark").Object().FindChild("tip");
    // Each round starts with the tip closed. Tapping the mark again must close the tip, not close
    // and reopen it.
    for (const char* next : { "TipMark", "tip", "buy" }) {
        CAPTURE(next);
        Tap("TipMark");
        CHECK(tip.IsActive());
        Tap(next);
        CHECK(!tip.IsActive());
    }
}

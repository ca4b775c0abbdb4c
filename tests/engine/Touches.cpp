#include "engine/Image.h"
#include "engine/Joystick.h"
#include "engine/NumberField.h"
#include "engine/ScrollView.h"
#include "engine/UIAnimator.h"
#include "engine/Widgets.h"
#include "framework/CountSelector.h"
#include "tests/TestGame.h"

namespace {
class Listener : public PointerHandler {
public:
    std::string heard;
    Ref<GameObject> hides;
    void OnPointerDown(const Pointer&) override { heard += "down "; }
    void OnPointerUp(const Pointer&) override { heard += "up "; }
    void OnPointerClick(const Pointer&) override
    {
        heard += "click ";
        if (hides)
            hides->SetActive(false);
    }
    void OnPointerLeave(const Pointer&) override { heard += "leave "; }
    std::string Take() { return std::exchange(heard, ""); }
};

struct Fixture : TestGame {
    Listener& Make(std::string name, Box area) { return Make(screen, name, area); }
    Listener& Make(GameObject& parent, std::string name, Box area) { return Add<Image>(parent, name, area).Object().Add<Listener>(); }
    void Slide(Vec2 from, Vec2 to)
    {
        Input::Press(from);
        RunFrame();
        Input::Move(to);
        RunFrame();
    }
};
}

TEST_CASE_FIXTURE(Fixture, "A touch is told to the nearest handler at or above the topmost graphic, and ends with one leave")
{
    Listener &below = Make("below", { 0, 0, 400, 400 }), &above = Make("above", { 100, 100, 100, 100 });
    Add<Image>(above.Object(), "icon", { 0, 0, 50, 50 }).color.a = 0; // can't be seen and catches all the same
    CHECK(Tap("icon") == "Screen/above");
    CHECK(above.Take() == "down up click leave ");
    CHECK(below.Take() == "");
    above.Get<Image>()->catchesTouches = false;
    above.Object().Children()[0]->Get<Image>()->catchesTouches = false;
    CHECK(robot.TapAt({ 150, 150 }) == "Screen/below");

    // Slid off: one leave, and the click comes only when it is lifted where it was pressed.
    below.Take();
    Slide({ 50, 50 }, { 600, 50 });
    CHECK(below.Take() == "down leave ");
    Input::Lift();
    RunFrame();
    CHECK(below.Take() == "up ");
}

TEST_CASE_FIXTURE(Fixture, "A thumb that just misses a small widget means it, unless it meets another")
{
    Listener &page = Make("page", { 0, 0, 600, 400 }), &small = Make(page.Object(), "small", { 100, 100, 60, 60 });
    Make(page.Object(), "other", { 170, 100, 60, 60 });
    small.Get<Image>()->reach = 24;
    robot.TapAt({ 90, 130 });
    CHECK(small.Take() == "down up click leave ");
    robot.TapAt({ 70, 130 }); // too far
    robot.TapAt({ 175, 130 });
    Make("cover", { 0, 0, 600, 400 });
    robot.TapAt({ 90, 130 });
    CHECK(small.Take() == "");
}

TEST_CASE_FIXTURE(Fixture, "A handler that hides its widget hears nothing more, and several fingers press at once")
{
    Listener &first = Make("first", { 0, 0, 100, 100 }), &second = Make("second", { 200, 0, 100, 100 });
    first.hides = &first.Object();
    Input::Press({ 50, 50 }, 0);
    Input::Press({ 250, 50 }, 1);
    RunFrame();
    CHECK(Input::IsPointerDown());
    Input::Lift(0);
    RunFrame();
    CHECK_FALSE(Input::IsPointerDown());
    CHECK(first.Take() == "down up click ");
    CHECK(second.Take() == "down ");
    Input::Lift(1);
    RunFrame();
    CHECK(second.Take() == "up click leave ");
    CHECK_THROWS_WITH(Tap("first"), "\"first\" is there but hidden");
}

TEST_CASE_FIXTURE(Fixture, "Covered, disabled and unknown widgets can't be tapped, and the message tells why")
{
    Make("buyButton", { 0, 0, 100, 100 });
    Add<Image>(screen, "blocker", { 0, 0, 400, 400 }).color.a = 0;
    Make("shopButton", { 500, 0, 100, 100 }).Get<Image>()->catchesTouches = false;
    CHECK_THROWS_WITH(Tap("buyButton"), "\"buyButton\" is covered by Screen/blocker");
    CHECK_THROWS_WITH(Tap("shopButton"), "\"shopButton\" takes no touches now");
    CHECK_THROWS_WITH(Tap("Screen/buyButtn"), "nothing is called \"Screen/buyButtn\"; did you mean buyButton?");
    screen.FindChild("blocker")->Destroy();
    CHECK(Tap("Screen/buyButton") == "Screen/buyButton");
}

TEST_CASE_FIXTURE(Fixture, "Dragging a list takes the click away from the pressed row, glides on and stays within its ends")
{
    Image& frame = Add<Image>(screen, "list", { 0, 0, 400, 500 });
    ScrollView& view = frame.Object().Add<ScrollView>();
    GameObject& content = GameObject::Create("content", &frame.Object(), true);
    content.Rect()->SetAnchors({ 0, 1 }, { 1, 1 });
    content.Rect()->SetPivot({ 0.5f, 1 });
    content.Rect()->SetSizeDelta({ 0, 2000 });
    view.content = content.Rect();
    Listener& row = Make(content, "row", { 0, 200, 400, 100 });
    CHECK(view.NormalizedPosition().y == 1);

    Tap("row");
    CHECK(row.Take() == "down up click leave ");
    robot.Drag("row", { 0, -100 });
    CHECK(row.Take() == "down up leave ");
    Tap("list"); // a finger stops it, whatever lies there
    const float stopped = content.Rect()->AnchoredPosition().y;
    Advance(1);
    CHECK(content.Rect()->AnchoredPosition().y == doctest::Approx(stopped));
    CHECK(row.Take() == "");
    robot.Drag("list", { 0, -100 });
    Advance(3);
    const float moved = content.Rect()->AnchoredPosition().y;
    CHECK(moved > 100); // it glided on
    robot.Drag("list", { 0, 400 });
    robot.Drag("list", { 0, 400 });
    Advance(3);
    CHECK(view.NormalizedPosition().y == doctest::Approx(1));
    view.SetNormalizedPosition({ 0, 0 });
    CHECK(content.Rect()->AnchoredPosition().y == doctest::Approx(1500));
    Input::Wheel({ 100, 100 }, 1);
    RunFrame();
    CHECK(content.Rect()->AnchoredPosition().y == doctest::Approx(1380));
}

TEST_CASE_FIXTURE(Fixture, "A check box tells only real changes, so its handler may set it")
{
    CheckBox& box = Add<Image>(screen, "box", { 0, 0, 100, 100 }).Object().Add<CheckBox>();
    int told = 0;
    box.onChange.Add([&](bool checked) {
        told++;
        box.SetChecked(checked);
    });
    Tap("box");
    CHECK(box.IsChecked());
    box.SetChecked(true);
    CHECK(told == 1);
}

TEST_CASE_FIXTURE(Fixture, "A number field takes what is typed in place of the old number, and tells once when the player is done")
{
    GameObject& amount = Show<CountSelector>("templates/parts/AmountPicker").Object();
    NumberField& field = *amount.GetInChildren<NumberField>();
    field.onEndEdit.boundCalls.clear(); // which bring it into the limits of amounts
    std::string heard;
    field.onEndEdit.Add([&](NumberField::End end) { heard += field.Text() + (end == NumberField::End::Enter ? " enter " : " left "); });
    field.SetText("100");
    robot.Type("countInputField", "2a5");
    robot.Press(Key::Enter);
    robot.Type("countInputField", "-1.5x");
    robot.Press(Key::Erase);
    Add<Image>(screen, "elsewhere", { 300, 0, 100, 100 });
    Tap("elsewhere");
    Tap("elsewhere");
    CHECK(heard == "25 enter -1. left ");
    CHECK(Input::Focused() == nullptr);
}

TEST_CASE_FIXTURE(Fixture, "The first tap after a typed amount reaches the button that the amount has enabled")
{
    auto& amount = Show<CountSelector>("templates/parts/AmountPicker");
    amount.SetInfo(10, 1, 10);
    robot.Type("countInputField", "7");
    robot.TapAt(robot.Read("more").area.Middle());
    CHECK(amount.Value() == 8);
}

TEST_CASE_FIXTURE(Fixture, "A text is written letter by letter in any language, at its mark and up to its limit")
{
    auto& field = Show<TextField>("templates/parts/InputField");
    field.mostLetters = 8;
    const auto press = [&](std::vector<Key> keys) {
        for (const Key key : keys)
            robot.Press(key);
        return field.Text();
    };
    struct {
        const char* typed;
        std::vector<Key> keys;
        const char* left;
    } cases[] = {
        { "Reeds", { Key::Left, Key::Left, Key::Erase, Key::Delete }, "Res" },
        { "Reeds", { Key::Home, Key::Erase, Key::Delete, Key::Right, Key::Erase }, "eds" },
        { "ที่", { Key::Erase }, "ที" },                        // an accent goes alone
        { "a👨‍👧", { Key::Left, Key::Delete }, "a" }, // a picture of several signs goes whole
        { "1234567🐉", { Key::End }, "1234567" },            // it would be the ninth letter
        { "two\nlines and more", {}, "two line" },
    };
    for (const auto& [typed, keys, left] : cases) {
        CAPTURE(typed);
        field.SetText("");
        robot.Type("InputField", typed);
        CHECK(press(keys) == left);
    }

    // Korean is put together sign by sign; only what is finished counts, and a change of mind leaves nothing.
    field.SetText("<b>");
    robot.Type("InputField", "");
    press({ Key::Left });
    for (const char* unfinished : { "ㅎ", "하", "한" }) {
        Input::Compose(unfinished);
        RunFrame();
        CHECK(Read("label") == "<b" + std::string(unfinished) + ">");
    }
    CHECK(field.Text() == "<b>");
    Input::Type("한");
    Input::Compose("그");
    Input::Compose("");
    RunFrame();
    CHECK(Read("label") == "<b한>");

    // Done in the middle of a letter, it counts. That it is told once more, as finished, is no new one.
    Input::Compose("글");
    robot.Press(Key::Enter);
    CHECK(field.Text() == "<b한글>");
    field.SetText("");
    field.Begin();
    Input::Type("글");
    Input::Type("글");
    RunFrame();
    CHECK(field.Text() == "글");
}

TEST_CASE_FIXTURE(Fixture, "A field keeps its mark in sight, hints while it is empty, and its error goes with the next letter")
{
    auto& field = Show<TextField>("templates/parts/InputField");
    const auto isSeen = [&](const char* name) { return field.Object().FindChild(name)->IsActive(); };
    CHECK(isSeen("hint"));
    field.label->align = Align::MiddleLeft;
    robot.Type("InputField", "Hi");
    CHECK(field.mark->World().x < field.label->Object().Rect()->World().x + 100); // right behind its letter
    robot.Type("InputField", "A line that is much longer than the field is wide, so it has to move along as one goes on");
    const Box page = field.Object().FindChild("page")->Rect()->World();
    CHECK(page.Contains(field.mark->World().Middle()));
    robot.Press(Key::Home);
    CHECK(page.Contains(field.mark->World().Middle()));
    CHECK_FALSE(isSeen("hint"));
    field.ShowError("This nickname is taken");
    CHECK(isSeen("errorText"));
    robot.Press(Key::Delete);
    CHECK_FALSE(isSeen("errorText"));
    field.SetText("");
    robot.Type("InputField", " \u3000");
    robot.Press(Key::Back); // puts the keyboard away, and is no step back
    CHECK_FALSE(Input::IsBackDown());
    CHECK(Input::Focused() == nullptr);
    CHECK(field.Text().empty());                     // blanks alone say nothing
    for (const Key key : { Key::Back, Key::Left }) { // with nothing written they are the game's
        field.Begin();
        Input::KeyDown(key);
        RunFrame();
        CHECK(Input::Focused() == nullptr);
        CHECK(Input::IsBackDown() == (key == Key::Back));
    }
}

TEST_CASE_FIXTURE(Fixture, "A joystick points from its middle, never further than 1, and to nowhere when released")
{
    Joystick& stick = Add<Image>(screen, "stick", { 100, 100, 200, 200 }).Object().Add<Joystick>();
    Input::Press({ 200, 250 });
    RunFrame();
    CHECK(stick.Direction() == Vec2{ 0, -0.5f });
    Input::Move({ 900, 200 });
    RunFrame();
    CHECK(stick.Direction() == Vec2{ 1, 0 });
    Input::Lift();
    RunFrame();
    CHECK(stick.Direction() == Vec2{});
    Input::KeyDown(Key::Left);
    RunFrame();
    CHECK(stick.Direction() == Vec2{ -1, 0 });
    Input::KeyUp(Key::Left);

    stick.base = Add<Image>(stick.Object(), "base", { 0, 0, 50, 50 }).Object().Rect(); // it now begins where the finger does
    Input::Press({ 120, 120 });
    RunFrame();
    CHECK(stick.Direction() == Vec2{});
    Input::Move({ 170, 120 });
    RunFrame();
    CHECK(stick.Direction() == Vec2{ 0.5f, 0 });
    Input::Lift();
    RunFrame();
    CHECK_FALSE(stick.base->Object().IsActive());
}

TEST_CASE_FIXTURE(Fixture, "A motion of an element plays at each showing and can begin anew at once")
{
    Image& banner = Add<Image>(screen, "banner", { 0, 0, 100, 100 });
    const float rest = banner.Object().LocalPosition().y;
    UIAnimator& motion = banner.Object().Add<UIAnimator>();
    REQUIRE(FromText("0 0, 0.5 1 2 0", motion.alpha));
    REQUIRE(FromText("0 -80, 0.5 0", motion.y));
    Advance(1);
    CHECK(banner.color.a == 1);
    CHECK(banner.Object().LocalPosition().y == rest);
    motion.Restart();
    CHECK(banner.color.a == 0);
    CHECK(banner.Object().LocalPosition().y == rest - 80);
    Advance(0.25);
    motion.Restart(); // the earlier play is over
    Advance(0.45);
    CHECK(banner.color.a < 1);
}

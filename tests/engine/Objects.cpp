/*
 * Checks objects, components, tasks and the frame loop largely by listening: the hooks of Speaker
 * append marks to the shared text `heard`, and the cases compare it, order included. Objects live
 * in the fixture's Context, and game time passes only when Frames runs the loop, 1/60 of a second
 * each time. Cases clear `heard` once their objects stand, where only what follows matters.
 */
#include "engine/Context.h"
#include "engine/Log.h"
#include "engine/Loop.h"
#include "engine/RectTransform.h"
#include "engine/Scene.h"
#include "engine/Task.h"
#include <doctest/doctest.h>

namespace {
std::string heard; // what the hooks below say, in order

// A plus marks creation, an opening bracket enabling, an exclamation mark the start, and a closing
// bracket after the word disabling. Speak and Say put a space before their word.
class Speaker : public Component {
public:
    std::string word = "?";
    Ref<Speaker> partner;
    std::vector<Ref<GameObject>> parts;
    Event<> onSpeak;
    int steps = 0, frames = 0;

    void OnCreated() override { heard += "+" + word; }
    void OnEnabled() override { heard += "(" + word; }
    void OnDisabled() override { heard += word + ")"; }
    void OnStarted() override { heard += "!" + word; }
    void OnStep() override { steps++; }
    void OnFrame() override { frames++; }
    void Speak() { heard += " " + word; }
    void Say(std::string other) { heard += " " + other; }
    // Speak and Say are listed by name, which lets FindOperation("Say") find one for an event.
    FIELDS(Component, word, partner, parts, onSpeak)
    OPERATIONS(Speaker, Component, Speak, Say)

    LifeTask Repeat()
    {
        // Has no end of its own; the task stops with the showing in which it was called.
        for (;;) {
            co_await GameTime::Delay(0.1);
            heard += word;
        }
    }
};

struct Fixture {
    Context context;
    Fixture()
    {
        // The text is global and would still hold the marks of the case before.
        heard.clear();
        Log::SetEcho(false);
    }
    Speaker& Make(std::string word, GameObject* parent = nullptr)
    {
        GameObject& object = GameObject::Create(word, parent);
        Speaker& speaker = object.Add<Speaker>();
        // Set only after Add, so hooks that run within Add still say "?".
        speaker.word = word;
        return speaker;
    }
    void Frames(int count)
    {
        while (count--)
            Loop::RunFrame(1.0 / 60);
    }
};
}

TEST_CASE_FIXTURE(Fixture, "A copied tree is created from the top, then enabled, and refers to itself")
{
    GameObject& model = GameObject::CreateModel("model");
    Speaker& outer = model.Add<Speaker>();
    GameObject& child = GameObject::Create("child", &model);
    Speaker& inner = child.Add<Speaker>();
    outer.word = "a", inner.word = "b";
    outer.partner = inner, outer.parts = { Ref<GameObject>(child) };
    // A bound call is data, made of target, operation and argument, and is copied with the model.
    // The call added below it is code and stays behind; otherwise the copy would also say " a".
    outer.onSpeak.boundCalls.push_back({ inner, KindOf<Speaker>().FindOperation("Say"), "hi" });
    outer.onSpeak.Add({ &outer, &Speaker::Speak });
    CHECK(heard.empty());

    GameObject& copy = model.Copy(nullptr);
    // Both are created before either is enabled, so OnEnabled can count on the whole tree being
    // there.
    CHECK(heard == "+a+b(a(b");
    Speaker& speaker = *copy.Get<Speaker>();
    CHECK(speaker.partner.Get() == copy.Children()[0]->Get<Speaker>());
    CHECK(speaker.parts[0].Get() == copy.Children()[0]);
    heard.clear();
    speaker.partner->word = "c";
    speaker.onSpeak(); // what code added to the model stays there
    CHECK(heard == " hi");
}

TEST_CASE_FIXTURE(Fixture, "Hiding ends lives, destroying ends references, and hooks follow the parents")
{
    GameObject& root = GameObject::Create("root");
    Speaker& speaker = Make("a", &root);
    Ref<Speaker> kept = speaker;
    // A Ref lasts until the object is destroyed, a LifeRef only as long as the present showing.
    LifeRef<Speaker> thisLife = speaker;
    heard.clear();
    root.SetActive(false);
    CHECK(heard == "a)");
    CHECK(speaker.Object().IsActiveSelf());
    CHECK(kept);
    CHECK_FALSE(thisLife);
    root.SetActive(true);
    // Being shown again begins another life, which the old reference doesn't join.
    CHECK_FALSE(thisLife);
    speaker.Object().Destroy();
    CHECK(kept.IsDestroyed());
    CHECK(State<Scene>().Find("a") == nullptr);
    Frames(1);
    CHECK(State<Scene>().ObjectCount() == 1);
}

TEST_CASE_FIXTURE(Fixture, "What is shown during a frame is started and updated in that frame, and hidden things cost nothing")
{
    struct Opener : Component {
        Ref<GameObject> opened;
        void OnFrame() override
        {
            if (opened)
                opened->SetActive(true);
        }
    };
    Speaker& speaker = Make("a");
    speaker.Object().SetActive(false);
    // The speaker will be shown in the middle of a frame, by another component's OnFrame.
    GameObject::Create("opener").Add<Opener>().opened = &speaker.Object();
    heard.clear();
    Frames(1);
    CHECK(heard == "(a!a");
    CHECK(speaker.frames == 1);
    // Shown by an OnFrame, it still gets this frame's OnFrame, but no step before the next frame.
    CHECK(speaker.steps == 0);
    Frames(2);
    CHECK(speaker.frames == 3);
    CHECK(speaker.steps == 2);
    GameTime::SetScale(0);
    Frames(3);
    CHECK(speaker.frames == 6);
    // At scale 0 no game time passes, so the steps stand still while the frames go on.
    CHECK(speaker.steps == 2);
}

TEST_CASE_FIXTURE(Fixture, "A LifeTask ends with its showing, also when the object is shown again within a frame")
{
    Speaker& speaker = Make("a");
    heard.clear();
    speaker.Repeat();
    Frames(8);
    // The mark of the start and one word: 8 frames are about 0.13 seconds, enough for a single
    // delay of 0.1.
    CHECK(heard == "!aa");
    speaker.Object().SetActive(false);
    speaker.Object().SetActive(true);
    heard.clear();
    Frames(20);
    // A task still running would have spoken within 20 frames. OnStarted isn't called a second
    // time either.
    CHECK(heard == "");
    CHECK(GameTime::WaitCount() == 0);
}

static Task<int> Answer(double seconds, CancelToken token)
{
    // Cancelling arrives as a value and not as an exception, so the code after the wait still runs
    // and returns 7.
    const Wait wait = co_await GameTime::Delay(seconds, token);
    heard += wait == Wait::Done ? "done " : "cancelled ";
    if (seconds == 0.3)
        throw std::runtime_error("broken");
    co_return 7;
}
static Task<> Ask(double seconds, CancelToken token) { heard += std::to_string(co_await Answer(seconds, token)) + " "; }

TEST_CASE_FIXTURE(Fixture, "Waits begin to count in the next frame, cancelling only marks, and errors that nobody sees are logged")
{
    CancelSource source;
    Ask(0, {}).Forget();
    Ask(10, source.Token()).Forget();
    // Even a wait of 0 seconds isn't over before the next frame.
    CHECK(heard == "");
    Frames(1);
    CHECK(heard == "done 7 ");
    // Cancels the token given out before; the waiting task goes on only in the next frame.
    source.Renew();
    CHECK(heard == "done 7 ");
    Frames(1);
    CHECK(heard == "done 7 cancelled 7 ");
    // Answer throws when given 0.3, the exception passes through Ask, and after Forget nobody is
    // left to take it but the log.
    Ask(0.3, source.Token()).Forget();
    Frames(20);
    CHECK(Log::Count(Log::Level::Error) == 1);
}

TEST_CASE_FIXTURE(Fixture, "A failing hook leaves one line in the log and the next one still runs")
{
    struct Broken : Component {
        void OnFrame() override { throw std::runtime_error("no"); }
    };
    GameObject::Create("broken").Add<Broken>();
    Speaker& speaker = Make("a");
    Frames(1);
    CHECK(speaker.frames == 1);
    // The name of the class stands before the text of the exception.
    CHECK(Log::Lines().back().text == "[Broken] no");
}

TEST_CASE_FIXTURE(Fixture, "A rectangle follows its parent's, and places keep through a change of parents when asked to")
{
    GameObject& screen = GameObject::Create("screen", nullptr, true);
    screen.Rect()->SetSizeDelta({ 1000, 2000 });
    GameObject& bar = GameObject::Create("bar", &screen, true);
    bar.Rect()->SetAnchors({ 0, 1 }, { 1, 1 });
    bar.Rect()->SetPivot({ 0.5f, 1 });
    bar.Rect()->SetSizeDelta({ -40, 100 });
    // Anchored to both sides, the bar is 1000 - 40 = 960 wide. The screen lies around the origin
    // with its upper edge at 1000, and with the pivot on top the bar reaches from there down to
    // 900.
    CHECK(bar.Rect()->World() == Box{ -480, 900, 960, 100 });
    screen.Rect()->SetSizeDelta({ 500, 2000 });
    CHECK(bar.Rect()->Size() == Vec2{ 460, 100 });

    GameObject& moved = GameObject::Create("moved");
    moved.SetPosition({ 3, 4, 0 });
    GameObject& holder = GameObject::Create("holder");
    holder.SetLocalPosition({ 1, 1, 0 });
    holder.SetLocalRotation({ 0, 180, 0 });
    moved.SetParent(&holder, GameObject::Keep::World);
    CHECK(moved.Position().x == doctest::Approx(3));
    // Half a turn about y flips x: -(3 - 1) = -2.
    CHECK(moved.LocalPosition().x == doctest::Approx(-2));
}

TEST_CASE_FIXTURE(Fixture, "Quitting waits for what must be finished, also while the program is paused")
{
    Loop::SetPaused(true);
    int left = 3;
    // Asked once a frame, it counts 2, 1, 0 and so allows the end in the third frame. A further
    // call within Quit itself would end the program one frame early.
    Loop::BeforeQuit([&] { return --left == 0; });
    Loop::Quit();
    Frames(2);
    CHECK_FALSE(Loop::IsQuitting());
    Frames(1);
    CHECK(Loop::IsQuitting());
}

#include "engine/Content.h"
#include "engine/Driver.h"
#include "engine/Input.h"
#include "engine/ScrollView.h"
#include "framework/ConfirmPopup.h"
#include "framework/FadePopup.h"
#include "framework/IndicatorPopup.h"
#include "framework/InputBlockers.h"
#include "framework/ResourceToolTipPopup.h"
#include "framework/SlotGenerator.h"
#include "framework/ToastPopup.h"
#include "framework/UIButton.h"
#include "framework/VResources.h"
#include "tests/TestGame.h"

namespace {
class NotePopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "test/NotePopup" };
    int cancelled = 0;
    void OnClickCancelButton() override
    {
        cancelled++;
        CommonPopup::OnClickCancelButton();
    }
};
class SecondPopup : public NotePopup {
public:
    static constexpr PopupKind kind{ .path = "test/SecondPopup", .depthTag = UIUtils::DEPTH_50 };
};

// As the fight has them.
class PanelPopup : public NotePopup {
public:
    static constexpr PopupKind kind{ .path = "test/PanelPopup", .depthTag = UIUtils::DEPTH_20 };
};
POPUP(PanelPopup)
class PagePopup : public NotePopup {
public:
    static constexpr PopupKind kind{ .path = "test/PagePopup", .depthTag = UIUtils::DEPTH_30 };
};
POPUP(PagePopup)

struct Screens : TestGame {
    Screens()
    {
        Assets::Load<Template>("templates/scene/Game")->Model().Copy(nullptr);
        Offer<NotePopup>();
        Offer<SecondPopup>();
        Offer<PanelPopup>();
        Offer<PagePopup>();
    }
    template<class T> void Offer()
    {
        GameObject& model = GameObject::CreateModel("popup", true);
        model.Add<T>();
        VResources::CachingAsset(T::kind.path, true, std::make_shared<Template>(model));
    }
    template<class T> T* Open()
    {
        PopupManager::CreatePopup<T>().Forget();
        return PopupManager::Instance()->FindPopup<T>();
    }
    void Back()
    {
        Input::KeyDown(Key::Back);
        RunFrame();
        Input::KeyUp(Key::Back);
        RunFrame();
    }
};
}

TEST_CASE_FIXTURE(Screens, "The back key closes popups from the top, and nothing while a cover is up")
{
    NotePopup* note = Open<NotePopup>();
    SecondPopup* second = Open<SecondPopup>();
    IndicatorUtils::Create().Forget();
    Back();
    CHECK(second->Object().IsActive());
    IndicatorUtils::HideIndicator().Forget();
    Back();
    CHECK_FALSE(second->Object().IsActive());
    CHECK(note->Object().IsActive());
    Back();
    CHECK_FALSE(note->Object().IsActive());
}

TEST_CASE_FIXTURE(Screens, "A hold ends when a window opens over its button, but goes on behind what belongs to the fight")
{
    int fired = 0;
    auto& button = Add<UIButton>(screen, "buy", { 100, 100, 300, 100 });
    button.Object().Add<ConsecutiveButton>().AddPointerDownEvent([&] { fired++; });
    const auto firesOn = [&] {
        const int before = fired;
        Advance(0.5);
        return fired > before;
    };
    Input::Press({ 250, 150 });
    CHECK(firesOn());
    Open<PanelPopup>();
    CHECK(firesOn());
    ConfirmPopup::CreatePopup("loginFailed").Forget();
    CHECK_FALSE(firesOn());
}

TEST_CASE_FIXTURE(Screens, "A button that leads to a page closes all windows that would cover it")
{
    NotePopup* windows[] = { Open<NotePopup>(), Open<SecondPopup>() };
    PanelPopup* panel = Open<PanelPopup>();
    PopupManager::Instance()->LeadTo("PagePopup");
    CHECK(PopupManager::Instance()->IsOnPopup<PagePopup>());
    for (const NotePopup* window : windows)
        CHECK_FALSE(window->Object().IsActive());
    CHECK(panel->Object().IsActive());
}

TEST_CASE_FIXTURE(Screens, "A hidden popup is shown again by the next opening, without what belonged to the first")
{
    NotePopup* note = Open<NotePopup>();
    int hides = 0;
    note->AddOnHide([&] {
        hides++;
        throw std::runtime_error("broken");
    });
    note->AddOnHide([&] {
        hides++;
        note->AddOnHide([&] { hides += 100; });
    });
    note->SetOnCancel([&] { hides += 1000; });
    PopupManager::Instance()->HidePopup(note);
    CHECK(hides == 2);
    CHECK_FALSE(note->Object().IsActive());
    CHECK(Open<NotePopup>() == note);
    note->OnClickCancelButton();
    CHECK(hides == 102);
}

TEST_CASE_FIXTURE(Screens, "A window's lists begin at their start when it is opened again, and stay where they were for who only looked at another tab")
{
    Content::Replace("templates/Test.xml", R"(<Area><SlotList left="0" top="0" size="400 500"><Area height="100"/></SlotList></Area>)");
    NotePopup* note = Open<NotePopup>();
    GameObject& tab = Assets::Load<Template>("templates/Test")->Model().Copy(&note->Object());
    auto& list = *tab.GetInChildren<ScrollView>();
    tab.GetInChildren<SlotGenerator>()->CreateSlots(20);
    RunFrame();
    list.SetNormalizedPosition({ 0, 0.5f });
    tab.SetActive(false);
    tab.SetActive(true);
    RunFrame();
    CHECK(list.NormalizedPosition().y == doctest::Approx(0.5));

    tab.SetActive(false); // closed at the other one
    PopupManager::Instance()->HidePopup(note);
    tab.GetInChildren<SlotGenerator>(GameObject::Hidden::Include)->CreateSlots(30); // more have come meanwhile
    Open<NotePopup>();
    tab.SetActive(true);
    RunFrame();
    CHECK(list.NormalizedPosition().y == doctest::Approx(1));
}

TEST_CASE_FIXTURE(Screens, "A tap beside a window closes it, one on its title doesn't, not even where that stands out over the window")
{
    Content::Replace("templates/Test.xml", R"(<Area size="1080 1800"><Shade/><Window size="800 400" title.text="Founding"/></Area>)");
    NotePopup* note = Open<NotePopup>();
    Assets::Load<Template>("templates/Test")->Model().Copy(&note->Object());
    Advance(0.5);
    const Box plate = robot.Read("titleBar").area;
    robot.TapAt({ plate.x + plate.width / 2, plate.y + plate.height / 4 });
    CHECK(note->Object().IsActive());
    robot.TapAt({ plate.x + plate.width / 2, plate.y - 20 });
    CHECK_FALSE(note->Object().IsActive());
}

TEST_CASE_FIXTURE(Screens, "A question has its own window, also after the store review was asked for")
{
    PopupManager::Instance()->HidePopup(Open<YNPopupForReview>());
    CHECK(Open<YNPopup>()->Object().name == "YNPopup");
    CHECK_FALSE(PopupManager::Instance()->IsOnPopup<YNPopupForReview>());
}

TEST_CASE_FIXTURE(Screens, "A tap beside a question is a no, but not where a no would cost something")
{
    for (const bool needsAnswer : { false, true }) {
        YNPopup::CreatePopup("record_refused", {}, {}, { .needsAnswer = needsAnswer }).Forget();
        Advance(0.5);
        CHECK(robot.TapAt({ 540, 60 }).ends_with("YNPopup/Shade"));
        CHECK(PopupManager::Instance()->IsOnPopup<YNPopup>() == needsAnswer);
    }
}

TEST_CASE_FIXTURE(Screens, "What has come below a finger that taps on is answered only after a pause; elsewhere the player is as fast as he likes")
{
    int agreed = 0;
    const auto ask = [&agreed] { YNPopup::CreatePopup("Quit_ConfirmPopup", [&agreed] { agreed++; }).Forget(); };
    ask();
    Advance(0.5);
    const Vec2 yes = robot.Read("yesText").area.Middle();
    Tap("noText");
    Advance(0.5);

    robot.TapAt(yes);
    ask();
    for (int i = 0; i < 4; i++) {
        Advance(0.2);
        robot.TapAt(yes);
    }
    CHECK((agreed == 0 && PopupManager::Instance()->IsOnPopup<YNPopup>()));
    Advance(0.5);
    robot.TapAt(yes);
    CHECK((agreed == 1 && !PopupManager::Instance()->IsOnPopup<YNPopup>()));

    ask();
    Advance(0.1);
    Tap("noText");
    CHECK_FALSE(PopupManager::Instance()->IsOnPopup<YNPopup>());
}

TEST_CASE_FIXTURE(Screens, "Windows that lie over each other are closed by fast taps at one place")
{
    Content::Replace("templates/Test.xml", R"(<Window size="800 400" close.active="true"/>)");
    NotePopup* const popups[] = { Open<NotePopup>(), Open<SecondPopup>() };
    for (NotePopup* popup : popups)
        Assets::Load<Template>("templates/Test")->Model().Copy(&popup->Object());
    Advance(0.5);
    const Vec2 close = robot.Read("close").area.Middle();
    for (NotePopup* popup : { popups[1], popups[0] }) {
        robot.TapAt(close);
        CHECK_FALSE(popup->Object().IsActive());
    }
}

TEST_CASE_FIXTURE(Screens, "A message stands in front of all windows, also of those that open after it")
{
    Open<SecondPopup>();
    ConfirmPopup::CreatePopup("loginFailed").Forget();
    CHECK(openPopups().back().name == "ConfirmPopup");
    PopupManager::Instance()->HidePopup<SecondPopup>();
    Open<SecondPopup>();
    CHECK(openPopups().back().name == "ConfirmPopup");
}

TEST_CASE_FIXTURE(Screens, "A popup whose template loads slowly or not at all leaves no cover behind")
{
    Assets::SetDelay(0.5);
    Open<FadePopup>();
    CHECK(ScreenBlockUtils::GetScreenBlockCount() == 1);
    Advance(0.6);
    CHECK(ScreenBlockUtils::GetScreenBlockCount() == 0);
    CHECK(PopupManager::Instance()->IsOnPopup<FadePopup>());

    Assets::SetFailing(DontShowIndicatorPopup::kind.path, true);
    CHECK(Open<DontShowIndicatorPopup>() == nullptr);
    Advance(0.6);
    CHECK(ScreenBlockUtils::GetScreenBlockCount() == 0);
}

TEST_CASE_FIXTURE(Screens, "A line is told in front of a window that has opened since the last one")
{
    ToastPopup::CreatePopup("confirm").Forget();
    Advance(3);
    const SecondPopup* window = Open<SecondPopup>();
    ToastPopup::CreatePopup("confirm").Forget();
    CHECK(window->Object().Parent()->Children().back() == &PopupManager::Instance()->FindPopup<ToastPopup>()->Object());
}

static Task<> Curtain(double& seconds, float& black)
{
    const Ref<FadePopup> curtain = co_await FadePopup::CreatePopup();
    const double start = GameTime::RealSeconds();
    co_await curtain->FadeOut();
    seconds = GameTime::RealSeconds() - start;
    black = curtain->Object().GetInChildren<Graphic>()->color.a;
    co_await curtain->FadeIn();
}

TEST_CASE_FIXTURE(Screens, "The curtain is wholly black before what lies below changes, and is gone at the end")
{
    double seconds = 0;
    float black = 0;
    Curtain(seconds, black).Forget();
    Advance(1);
    CHECK(black == 1);
    CHECK(seconds == doctest::Approx(0.33).epsilon(0.1));
    CHECK_FALSE(PopupManager::Instance()->IsOnPopup<FadePopup>());
}

TEST_CASE_FIXTURE(Screens, "What is told along with a window stays, until the player opens the next one")
{
    ToastPopup::CreatePopup("confirm").Forget();
    Open<NotePopup>();
    RunFrame();
    FadePopup* curtain = Open<FadePopup>();
    Open<PanelPopup>();
    Open<SecondPopup>(); // behind the curtain, as after a lost fight
    CHECK(PopupManager::Instance()->IsOnPopup<ToastPopup>());
    PopupManager::Instance()->HidePopup(curtain);
    FadePopup::CreatePopup(UIUtils::DEPTH_10).Forget(); // the road's, which leaves the menus free
    Open<SecondPopup>();
    CHECK_FALSE(PopupManager::Instance()->IsOnPopup<ToastPopup>());
}

TEST_CASE_FIXTURE(Screens, "What was denied ends with the next tap, as soon as it can have been read; what has worked stays")
{
    for (const bool isDone : { false, true }) {
        ToastPopup::CreatePopup("confirm", { .isDone = isDone }).Forget();
        RunFrame();
        Input::Press({ 1, 1 });
        RunFrame();
        Input::Lift();
        CHECK(PopupManager::Instance()->IsOnPopup<ToastPopup>());
        Advance(1);
        CHECK(PopupManager::Instance()->IsOnPopup<ToastPopup>() == isDone);
    }
}

TEST_CASE_FIXTURE(Screens, "A help text ends the line that would cover it")
{
    GameObject& help = Assets::Load<Template>("templates/parts/HelpText")->Model().Copy(&Open<NotePopup>()->Object());
    ToastPopup::CreatePopup("confirm").Forget();
    help.SetActive(true);
    CHECK_FALSE(PopupManager::Instance()->IsOnPopup<ToastPopup>());
}

TEST_CASE_FIXTURE(Screens, "What stands over a page's head goes with the page, other messages stay")
{
    for (const auto& [place, stays] : { std::pair(ToastPlace::underTitle, false), { ToastPlace::middle, true } }) {
        PagePopup* page = Open<PagePopup>();
        ToastPopup::CreatePopup("confirm", { .place = place }).Forget();
        PopupManager::Instance()->HidePopup(page);
        CHECK(PopupManager::Instance()->IsOnPopup<ToastPopup>() == stays);
    }
}

TEST_CASE_FIXTURE(Screens, "What comes by itself stays to be read, whatever he opens and closes meanwhile")
{
    PagePopup* page = Open<PagePopup>();
    ToastPopup::CreatePopup("confirm", { .place = ToastPlace::underStage, .isNews = true }).Forget();
    Advance(0.5);
    Open<SecondPopup>();
    PopupManager::Instance()->HidePopup(page);
    CHECK(PopupManager::Instance()->IsOnPopup<ToastPopup>());
}

TEST_CASE_FIXTURE(Screens, "An explanation goes with the window that closes, not with a curtain")
{
    NotePopup* note = Open<NotePopup>();
    FadePopup* curtain = Open<FadePopup>();
    Open<ResourceToolTipPopup>();
    PopupManager::Instance()->HidePopup(curtain);
    CHECK(PopupManager::Instance()->IsOnPopup<ResourceToolTipPopup>());
    PopupManager::Instance()->HidePopup(note);
    CHECK_FALSE(PopupManager::Instance()->IsOnPopup<ResourceToolTipPopup>());
}

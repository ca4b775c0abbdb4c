#include "engine/Widgets.h"
#include "engine/Collider.h"
#include "engine/Content.h"
#include "engine/ScrollView.h"
#include "engine/Template.h"
#include "framework/BezierCalculator.h"
#include "framework/ClaimDisplay.h"
#include "framework/CountSelector.h"
#include "framework/GaugeDisplay.h"
#include "framework/GridLayoutGroupCenter.h"
#include "framework/PhysicsUtils.h"
#include "framework/RedDotUtils.h"
#include "framework/RemainTimer.h"
#include "framework/ScrollRectUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/TabStrip.h"
#include "framework/TransformUtils.h"
#include "framework/UIButton.h"
#include "framework/UIDropdownMenu.h"
#include "framework/UITabGroup.h"
#include "framework/UIToggle.h"
#include "tests/TestGame.h"
#include <limits>

namespace {
struct WidgetPage : TestGame {
    GameObject& page;
    WidgetPage() : page(Show<RectTransform>("templates/gallery/Inputs").Object()) {}
    template<class T> T& Find(std::string_view name) { return *page.FindChild(name)->Get<T>(); }
};
}

TEST_CASE_FIXTURE(WidgetPage, "A tab is selected by a tap, unless it is refused, disabled or its owner says no")
{
    std::string told;
    auto& tabs = Find<UITabGroupBase>("tabs");
    tabs.SetOnSetTab([&](const std::string& key) { told += key + " "; });
    tabs.SetCallbackDisableTab([&](const std::string& key) { told += "no-" + key + " "; });
    tabs.SetDisableKey("locked");
    tabs.Init({ .needFirstKeyInit = true });
    CHECK(page.FindChild("locked")->FindChild("padlock")->IsActive());
    Tap("second");
    Tap("second"); // the same again tells again
    CHECK(told == "first second second ");
    CHECK(tabs.FindTab("second")->IsSelect());
    CHECK_FALSE(tabs.FindTab("first")->IsSelect());

    Tap("locked"); // a key that the page has refused
    tabs.SetCheckCondition([](const std::string& key) { return key != "first"; }, [&] { told += "refused "; });
    Tap("first");
    CHECK(told == "first second second no-locked refused ");
    CHECK(tabs.GetKey() == "second");
    tabs.SetTab("first", { .isNotify = false }); // silently: nobody is asked
    CHECK(tabs.GetKey() == "first");
    tabs.FindTab("second")->SetDisable(true);
    tabs.SetTab("second", { .isForceRefresh = true });
    tabs.SetTab("nothing", { .isForceRefresh = true });
    CHECK(tabs.GetKey() == "first");
    tabs.InitAt("locked"); // a window that is opened there shows the page that it had
    CHECK(tabs.GetKey() == "first");
}

TEST_CASE_FIXTURE(WidgetPage, "Of a group's toggles one is on at most, and its owner hears of taps only")
{
    auto& group = Find<UIToggleGroup>("toggles");
    std::vector<std::pair<int, int>> told;
    group.pOnChanged = [&](int next, int previous) { told.emplace_back(next, previous); };
    group.SelectToggle(1);
    Tap("toggles/music");
    CHECK(told == std::vector<std::pair<int, int>>{ { 0, 1 } });
    CHECK_FALSE(group.pToggles()[1]->IsOn());
    Tap("toggles/music");
    CHECK(told.back() == std::pair(-1, -1));
    group.SelectToggle(7);
    CHECK(group.pIndex() == -1);
}

TEST_CASE_FIXTURE(WidgetPage, "A menu opens over the screen, closes beside it, and tells of a new choice only")
{
    auto& menu = Find<UIDropdownMenu>("menu");
    std::string picked;
    menu.SetOptions({ { "level", "By level" }, { "rarity", "By rarity" } }, "unknown", [&](const std::string& key) { picked += key; });
    CHECK(menu.SelectedKey() == "level");
    Tap("menu/openButton");
    CHECK(menu.IsOpen());
    robot.TapAt({ 20, 20 });
    CHECK_FALSE(menu.IsOpen());
    for (const char* label : { "By level", "By rarity" }) {
        Tap("menu/openButton");
        robot.TapAt(robot.List(label).back().area.Middle());
        CHECK_FALSE(menu.IsOpen());
    }
    CHECK(picked == "rarity");
    CHECK(Read("menu/labelText").starts_with("By rarity"));
    menu.SetOptions({}, "rarity", {});
    menu.Open();
    CHECK_FALSE(menu.IsOpen());
}

TEST_CASE_FIXTURE(WidgetPage, "A typed amount is brought into its limits, an emptied field to the least; what is no number changes nothing")
{
    auto& amount = Find<CountSelector>("amount");
    std::vector<double> told;
    amount.SetInfo(10, 10, 35, [&](double value) { told.push_back(value); });
    struct {
        const char* typed;
        double value;
    } cases[] = { { "37", 30 }, { "1e999", 30 }, { "nan", 30 }, { "-5", 30 }, { "", 10 }, { "0", 10 }, { " 2e1 ", 20 } };
    for (const auto& [typed, value] : cases) {
        CAPTURE(typed);
        Find<NumberField>("countInputField").SetText(typed);
        amount.OnEndEdit();
        CHECK(amount.Value() == value);
    }
    amount.SetValueWithoutNotify(std::numeric_limits<double>::infinity());
    CHECK(amount.Value() == 20);
    Tap("amount/more");
    CHECK(told == std::vector<double>{ 10, 30, 10, 20, 30 });
    CHECK_FALSE(Find<UIButton>("more").IsEnabled()); // its end is seen
    CHECK(Find<UIButton>("less").IsEnabled());
    CHECK(Read("countInputField") == "30");
    amount.SetInfo(10, 10, 0); // nothing is left to pay with
    CHECK(amount.Value() == 10);
}

TEST_CASE("A gauge shows a share, its texts and whether all is reached")
{
    TestGame game;
    auto& gauge = game.Show<GaugeDisplay>("templates/parts/Gauge");
    const auto& fill = *gauge.Object().GetInChildren<Slider>();
    struct {
        double current, max;
        const char* text;
        float share;
    } cases[] = {
        { 30, 120, "30/120", 0.25f }, { 150, 120, "150/120", 1 }, { 5, 0, "ui_max", 1 }, // after the last step
    };
    for (const auto& [current, max, text, share] : cases) {
        gauge.SetInfo(current, max);
        CHECK(game.Read("currentSlashMaxText") == text);
        CHECK(fill.Value() == share);
    }
}

TEST_CASE("A list keeps its slots as long as their number stays, and a last line stands in the middle")
{
    TestGame game;
    auto& grid = game.Add<GridLayoutGroupCenter>(game.screen, "grid", { 0, 0, 300, 300 });
    grid.SetConstraint(GridConstraint::FixedColumnCount, 3);
    grid.SetAlign(Align::UpperCenter);
    game.Add<Image>(grid.Object(), "slot", { 0, 0, 100, 100 });
    auto& generator = grid.Object().Add<SlotGenerator>();
    const auto first = generator.CreateSlots(5);
    CHECK(generator.CreateSlots(5) == first);
    game.RunFrame();
    CHECK(first[3]->Rect()->World().x == doctest::Approx(first[0]->Rect()->World().x + 50));
    generator.CreateSlots(2);
    CHECK_FALSE(first[0]);
    CHECK(generator.CreateSlots(0).empty());
}

TEST_CASE_FIXTURE(TestGame, "A list that was pushed up and has become shorter is still seen")
{
    Content::Replace("templates/Test.xml", R"(<Area><SlotList left="0" top="0" size="400 500"><Area height="100"/></SlotList></Area>)");
    GameObject& page = Assets::Load<Template>("templates/Test")->Model().Copy(&screen);
    auto& list = *page.GetInChildren<ScrollView>();
    auto& slots = *page.GetInChildren<SlotGenerator>();
    slots.CreateSlots(20);
    RunFrame();
    list.SetNormalizedPosition({ 0, 0 });
    slots.CreateSlots(2);
    for (int i = 0; i < 2; i++)
        RunFrame();
    CHECK(list.content->World().Max().y == doctest::Approx(list.viewport->World().Max().y));
}

TEST_CASE("Fighters around a place are found by distance and direction")
{
    Context context;
    const auto add = [](Vec2 place) -> Collider& {
        GameObject& object = GameObject::Create("enemy");
        object.layer = "Enemy";
        object.SetPosition(place);
        auto& body = object.Add<Collider>();
        body.size = { 0.2f, 0.2f };
        return body;
    };
    Collider &far = add({ 2, 2.2f }), &near = add({ 1, 0.9f }), &on = add({ 0, 0 });
    CHECK(PhysicsUtils::OverlapCircleMinDistance({}, 5, "Enemy", 30) == &on);
    CHECK(PhysicsUtils::OverlapCircleFarDistance({}, 5, "Enemy", 30) == &far);
    CHECK(PhysicsUtils::OverlapCircleFarDistance({}, 0.5f, "Enemy", 30) == nullptr); // it stands on the point
    const auto sorted = PhysicsUtils::OverlapCircleMinDistanceArray({}, 5, "Enemy", 10, 30);
    CHECK(std::vector(sorted.begin(), sorted.end()) == std::vector<Collider*>{ &on, &near, &far });
    CHECK(PhysicsUtils::OverlapCirSector(90, 5, {}, { 1, 0 }, "Enemy", 10) == std::vector<Collider*>{ &near }); // 42 degrees, not 48
    CHECK(PhysicsUtils::OverlapBoxAll({ 9, 9 }, { 1, 1 }, "Enemy", {}, 30).empty());
    TransformUtils::LookAtDirection2D(on.Object(), { 1, 0 });
    CHECK(on.Object().Rotation().z == -90);
    CHECK(BezierCalculator::Bezier2({ 0, 0 }, { 2, 4 }, { 4, 0 }, 0.5f) == Vec2{ 2, 2 });
}

TEST_CASE("A list brings an entry to the middle of its view, but never past its ends")
{
    TestGame game;
    auto& view = game.Add<ScrollView>(game.screen, "view", { 0, 0, 100, 200 });
    auto& content = *game.Add<Image>(view.Object(), "content", { 0, 0, 100, 1000 }).Object().Rect();
    auto& entry = *game.Add<Image>(content.Object(), "entry", { 0, 400, 100, 100 }).Object().Rect();
    auto& last = *game.Add<Image>(content.Object(), "last", { 0, 900, 100, 100 }).Object().Rect();
    view.content = content;
    view.viewport = view.Object().Rect();
    ScrollRectUtils::ScrollToCenter_Vertical(&view, &entry);
    CHECK(entry.World().Middle().y == view.viewport->World().Middle().y);
    ScrollRectUtils::ScrollToCenter_Vertical(&view, &last);
    CHECK(content.World().y == view.viewport->World().y);
}

TEST_CASE("Each time a list is shown, something that can be claimed is in sight")
{
    TestGame game;
    Content::Replace("templates/Test.xml", R"(<SlotList left="0" top="0" size="600 500"><Image height="100"><with kind="ClaimDisplay"/></Image></SlotList>)");
    auto& list = *Assets::Load<Template>("templates/Test")->Model().Copy(&game.screen).Get<ScrollView>();
    const auto rows = list.Object().GetInChildren<SlotGenerator>()->CreateSlots<ClaimDisplay>(20);
    const auto seesWhenShown = [&](std::size_t row) {
        list.Object().SetActive(false);
        list.Object().SetActive(true);
        game.RunFrame();
        return ScrollRectUtils::IsWellInSight(list, *rows[row]->Object().Rect());
    };
    CHECK(seesWhenShown(2));
    rows[12]->SetState(ClaimState::Claimable);
    CHECK(seesWhenShown(12));
    rows[2]->SetState(ClaimState::Claimable);
    CHECK(seesWhenShown(12)); // he finds his place again
}

TEST_CASE("A grid's view that was moved begins with a whole row, and stays at its start and its end")
{
    TestGame game;
    auto& view = game.Add<ScrollView>(game.screen, "view", { 0, 0, 100, 200 });
    auto& grid = game.Add<GridLayout>(view.Object(), "grid", { 0, 0, 100, 960 });
    grid.SetCellSize({ 100, 90 });
    grid.SetSpacing({ 0, 10 });
    grid.SetPadding({ 0, 30, 0, 0 });
    view.content = grid.Object().Rect();
    view.viewport = view.Object().Rect();
    const float start = view.content->AnchoredPosition().y;
    for (const auto& [moved, begins] : { std::pair{ 4.0f, 0.0f }, { 160.0f, 120.0f }, { 760.0f, 760.0f } }) {
        view.content->SetAnchoredPosition({ 0, start + moved });
        ScrollRectUtils::AlignToRow(view);
        CHECK(view.content->AnchoredPosition().y - start == begins);
    }
}

TEST_CASE_FIXTURE(WidgetPage, "A tab's badge follows its red dot, and another one's once it is bound anew")
{
    UITabBase& tab = Find<UITabBase>("second");
    const GameObject& badge = *tab.Object().FindChild("redDot");
    RedDotUtils::ChangeValue(RedDotUtils::MAIL_ANI, true);
    tab.ChangeRedDotTag(RedDotUtils::MAIL_ANI);
    CHECK(badge.IsActive());
    RedDotUtils::ChangeValue(RedDotUtils::MAIL_ANI, false);
    CHECK_FALSE(badge.IsActive());
    tab.ChangeRedDotTag(RedDotUtils::DEFAULT);
    RedDotUtils::ChangeValue(RedDotUtils::MAIL_ANI, true);
    CHECK_FALSE(badge.IsActive());
}

TEST_CASE("A countdown tells of its end once, and not of one that has passed already")
{
    TestGame game;
    int ends = 0;
    auto& timer = game.Add<Label>(game.screen, "left", { 0, 0, 200, 50 }).Object().Add<RemainTimer>();
    timer.SetCountdownDuration(5, [&] { ends++; });
    game.RunFrame();
    CHECK(game.Read("left") == " 4 ");
    game.Advance(3);
    timer.SetPrefixLocalId("left:", "FF9A82");
    game.RunFrame();
    CHECK(game.Read("left") == "left: 1 ");
    game.Advance(4);
    CHECK(ends == 1);
    timer.SetCountdownDuration(-1, [&] { ends++; });
    game.Advance(2);
    CHECK(ends == 1);
    timer.SetElapsedFromNow();
    game.Advance(3.1);
    CHECK(game.Read("left") == "left: 3 ");
    timer.Pause();
    game.Advance(3);
    CHECK(game.Read("left") == "left: 3 ");
}

TEST_CASE("A finger sets a lever, and tabs that don't fit side by side come into view when they are selected")
{
    TestGame game;
    auto& lever = game.Show<SliderTouch>("templates/parts/Lever");
    lever.Object().Rect()->SetSize({ 409, 72 });
    float told = 0;
    lever.onChange.Add([&](float value) { told = value; });
    game.RunFrame();
    game.Tap("Lever");
    CHECK(told == 0.5f);
    game.robot.Drag("Lever", { 100, 0 });
    CHECK(told == 0.75f);

    auto& tabs = game.Show<TabStrip>("templates/parts/LongTabBar");
    GameObject& strip = *tabs.Object().FindChild("content");
    for (int i = 0; i < 9; i++) {
        auto& tab = Assets::Load<Template>("templates/parts/Tab")->Model().Copy(&strip);
        tab.Rect()->SetAnchors({ 0, 0 }, { 0, 1 });
        tab.Rect()->SetSize({ 200, 96 });
        tab.Get<UITabBase>()->SetKey(std::to_string(i));
    }
    auto& group = *tabs.Get<UITabGroupBase>();
    group.Init();
    game.RunFrame();
    CHECK(tabs.Object().FindChild("moreRight")->IsActive());
    CHECK_FALSE(tabs.Object().FindChild("moreLeft")->IsActive());
    const auto isSeen = [&](const char* tab) { return strip.Parent()->Rect()->World().Contains(group.FindTab(tab)->Object().Rect()->World().Middle()); };
    ScrollRectUtils::ScrollIntoView_Horizontal(*strip.GetInParents<ScrollView>(), *group.FindTab("5")->Object().Rect(), 20);
    game.RunFrame();
    CHECK(isSeen("5"));
    CHECK(isSeen("1")); // as much as there is room for stays
    group.SetTab("8");
    game.RunFrame();
    CHECK_FALSE(tabs.Object().FindChild("moreRight")->IsActive());
    CHECK(group.FindTab("8")->Object().Rect()->World().Max().x <= tabs.Object().Rect()->World().Max().x);
    tabs.Object().FindChild("moreLeft")->Get<UIButton>()->onClick();
    game.RunFrame();
    CHECK(tabs.Object().FindChild("moreRight")->IsActive());
}

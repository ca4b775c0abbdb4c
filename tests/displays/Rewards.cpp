#include "data/ItemTables.h"
#include "displays/GainItemPopup.h"
#include "displays/ItemDisplay.h"
#include "displays/ToastPopupWithImage.h"
#include "engine/ScrollView.h"
#include "framework/ConfirmPopup.h"
#include "framework/LocalUtils.h"
#include "framework/ResourceToolTipPopup.h"
#include "player/ItemUtils.h"
#include "player/PlayerUtils.h"
#include "tests/Guest.h"
#include "tests/TestGame.h"

namespace {
struct Screens : TestGame {
    Screens()
    {
        BeginAsGuest();
        RunFrame();
    }
    int Revealed()
    {
        const auto slots = PopupManager::Instance()->FindPopup<GainItemPopup>()->Object().GetAllInChildren<GainItemSlot>();
        return std::ranges::count_if(slots, [](const GainItemSlot* slot) { return slot->Object().Get<GroupAlpha>()->alpha > 0; });
    }
    template<class T> bool IsOn() { return PopupManager::Instance()->IsOnPopup<T>(); }
};
}

TEST_CASE_FIXTURE(Screens, "Rewards of one kind share a slot, and appear one after the other, rare ones after a pause")
{
    struct {
        ItemAmounts items;
        bool merge;
        std::vector<double> revealedAfter;
    } cases[] = {
        { { { "item_gold", 100 }, { "item_dia", 5 }, { "item_gold", 50 } }, true, { 0, 0.05 } },
        { { { "item_gold", 100 }, { "item_dia", 5 }, { "item_gold", 50 } }, false, { 0, 0.05, 0.1 } },
        { { { "costume_20013", 1 }, { "item_gold", 5 }, { "nobody_keeps_it", 1 } }, true, { 0, 0.2 } }, // of the rarity Legend
    };
    for (const auto& [items, merge, revealedAfter] : cases) {
        GainItemPopup::CreatePopup(items, { .merge = merge }).Forget();
        double time = 0;
        for (std::size_t i = 0; i < revealedAfter.size(); i++) {
            CAPTURE(i);
            for (; time < revealedAfter[i] - 0.02; time += 1.0 / 60)
                RunFrame();
            CHECK(Revealed() <= static_cast<int>(i));
            for (int frame = 0; frame < 3; frame++, time += 1.0 / 60)
                RunFrame();
            CHECK(Revealed() == static_cast<int>(i) + 1);
        }
    }
    CHECK(GainItemPopup::CreatePopup(ItemAmounts{}).IsDone()); // nothing, no popup
}

TEST_CASE_FIXTURE(Screens, "A second reward takes the place of the first, and only its own end is told")
{
    std::string closed;
    GainItemPopup::CreatePopup({ { "item_gold", 1 }, { "item_dia", 1 }, { "item_enhanceStone", 1 } }, { .onClickCancel = [&] {
        closed += "first ";
    } }).Forget();
    RunFrame();
    GainItemPopup::CreatePopup({ { "costume_20013", 1 } }, { .onClickCancel = [&] { closed += "second "; } }).Forget();
    Advance(0.5);
    CHECK(Revealed() == 1);
    CHECK(Read("nameText") == ItemUtils::GetItemName("costume_20013"));
    PopupManager::Instance()->ClickBackButton();
    CHECK(closed == "second ");
    CHECK_FALSE(IsOn<GainItemPopup>());
}

TEST_CASE_FIXTURE(Screens, "A great reward begins with its first thing, also after the one before was read to its end")
{
    ItemAmounts many;
    for (const MetaItemInfo* row : MetaInfoManager::metaItemInfos)
        if (many.size() < 40)
            many.push_back({ row->dataId, 1 });
    for (int reward = 0; reward < 2; reward++) {
        GainItemPopup::CreatePopup(many).Forget();
        Advance(0.5);
        auto* list = PopupManager::Instance()->FindPopup<GainItemPopup>()->Object().GetInChildren<ScrollView>();
        CHECK(list->NormalizedPosition().y == 1);
        list->SetNormalizedPosition({ 0, 0 });
        REQUIRE(list->NormalizedPosition().y < 1);
        PopupManager::Instance()->HidePopup<GainItemPopup>();
    }
}

TEST_CASE_FIXTURE(Screens, "A usual reward passes by, or goes with the next touch, which still does what it means; a great find waits")
{
    int closed = 0;
    const auto show = [&](Name item) {
        GainItemPopup::CreatePopup({ { item, 1 } }, { .onClickCancel = [&] { closed++; } }).Forget();
        Advance(1);
        REQUIRE(IsOn<GainItemPopup>());
    };
    show("item_dia");
    Advance(1.5);
    CHECK(closed == 1);

    show("item_dia");
    ConfirmPopup::CreatePopup("Go on").Forget();
    Advance(0.5);
    Tap("RowLayout/Button");
    CHECK(closed == 2);
    CHECK_FALSE(IsOn<ConfirmPopup>());

    GainItemPopup::CreatePopup({ { "item_dia", 1 } }, { .onClickCancel = [] { YNPopup::CreatePopup("What follows the reward").Forget(); } }).Forget();
    ConfirmPopup::CreatePopup("Go on").Forget();
    Advance(0.5);
    Tap("RowLayout/Button");
    CHECK_FALSE(IsOn<ConfirmPopup>());
    Advance(0.1);
    REQUIRE(IsOn<YNPopup>());
    PopupManager::Instance()->HidePopup<YNPopup>();

    show("item_dia");
    Tap("holderTransform"); // he asks what it is
    Advance(2);
    CHECK((closed == 2 && IsOn<ResourceToolTipPopup>()));
    Advance(3);
    CHECK(closed == 3);

    PopupManager::CreatePopup<ScrollConfirmPopup>(UIUtils::DEPTH_30).Forget();
    show("item_dia");
    PopupManager::Instance()->ClickBackButton(); // he means the page
    CHECK((closed == 3 && !IsOn<ScrollConfirmPopup>()));
    Advance(1.5);
    CHECK(closed == 4);

    show("costume_20013");
    Advance(60);
    CHECK(closed == 4);
    PopupManager::Instance()->ClickBackButton();
    CHECK(closed == 5);

    show("item_dia");
    robot.TapAt(robot.List("line/nameText").front().area.Middle()); // beside its picture it is in nobody's way
    Advance(1.5);
    CHECK(closed == 6);

    PopupManager::CreatePopup<ScrollConfirmPopup>(UIUtils::DEPTH_30).Forget();
    for (const Name item : { "item_dia", "costume_20013" }) {
        robot.TapAt({ 540, 900 });
        GainItemPopup::CreatePopup({ { item, 1 } }).Forget();
        Advance(0.2);
        robot.TapAt({ 540, 900 }); // he taps twice, and sees it all the same
        Advance(1);
        CHECK(IsOn<GainItemPopup>());
    }
}

TEST_CASE_FIXTURE(
    Screens, "A tooltip stays inside the screen wherever it is asked for, and goes after three seconds, with a popup or when its thing moves away")
{
    GainItemPopup::CreatePopup({ { "costume_20013", 1 } }).Forget();
    const std::string text = "A description that is long enough to need several lines on every phone, whatever language it is in, and a little more";
    const Box screen{ -540, -960, 1080, 1920 };
    for (const Vec2 corner : { Vec2{ -500, -920 }, { 500, -920 }, { -500, 920 }, { 500, 920 }, { 0, 0 }, { 60, 5 } }) {
        CAPTURE(corner.x);
        CAPTURE(corner.y);
        ResourceToolTipPopup::CreatePopup("A thing", text, corner).Forget();
        Advance(0.1);
        REQUIRE(IsOn<ResourceToolTipPopup>());
        const Box box = PopupManager::Instance()->FindPopup<ResourceToolTipPopup>()->Object().FindChild("pivotRectTransform")->Rect()->World();
        CHECK((box.x >= screen.x && box.y >= screen.y && box.Max().x <= screen.Max().x && box.Max().y <= screen.Max().y));
        CHECK_FALSE(box.Contains(corner));
    }
    Advance(2.8);
    CHECK(IsOn<ResourceToolTipPopup>());
    Advance(0.2);
    CHECK_FALSE(IsOn<ResourceToolTipPopup>());

    ResourceToolTipPopup::CreatePopup("A thing", "with an unfilled {0}", {}).Forget();
    Advance(0.1);
    CHECK(Read("descText") == "");
    PopupManager::Instance()->ClickBackButton();
    CHECK_FALSE(IsOn<GainItemPopup>());
    CHECK_FALSE(IsOn<ResourceToolTipPopup>());

    GameObject& thing = Show<PriceDisplay>("templates/parts/Price").Object();
    ResourceToolTipPopup::CreatePopupBeside("A thing", "", thing).Forget();
    Advance(0.1);
    CHECK(IsOn<ResourceToolTipPopup>());
    thing.SetPosition(thing.Position() + Vec3{ 0, 200, 0 }); // another one now lies there
    Advance(0.1);
    CHECK_FALSE(IsOn<ResourceToolTipPopup>());
}

TEST_CASE_FIXTURE(Screens, "A price turns white as soon as the player can pay it")
{
    PriceDisplay& price = Show<PriceDisplay>("templates/parts/Price");
    ItemUtils::AddItemWithEvent("item_enhanceStone", 99);
    price.SetInfo("item_enhanceStone", 100);
    const Color red = Color32{ 0xFF, 0xB5, 0xA3, 255 }, white;
    const auto color = [&] { return robot.Read("itemAmountText").color; };
    CHECK(color() == red);
    ItemUtils::AddItemWithEvent("item_dia", 1);
    RunFrame();
    CHECK(color() == red);
    ItemUtils::AddItemWithEvent("item_enhanceStone", 1);
    RunFrame();
    CHECK(color() == white);
    ItemUtils::AddItemWithEvent("item_enhanceStone", -1);
    RunFrame();
    CHECK(color() == red);
}

TEST_CASE_FIXTURE(Screens, "Who lacks an item reads where more comes from, if there is such a place")
{
    ToastPopupWithImage::CreatePopupWithLackMsg("item_dia").Forget();
    RunFrame();
    CHECK(Read("sourceText") == Text("item_dia_source"));
    ToastPopupWithImage::CreatePopupWithLackMsg("item_nickname").Forget();
    RunFrame();
    CHECK_THROWS(Read("sourceText")); // hidden
}

TEST_CASE_FIXTURE(Screens, "Messages never cover each other: two of one moment stand apart, a later one ends what it would cover")
{
    const auto areaOf = [](CommonPopup* toast) { return toast->Object().GetInChildren<GroupAlpha>()->Object().Rect()->World(); };
    PopupManager& popups = *PopupManager::Instance();
    ToastPopup::CreatePopup("confirm").Forget();
    ToastPopupWithImage::CreatePopupWithLackMsg("item_dia").Forget();
    Advance(1);
    CHECK_FALSE(areaOf(popups.FindPopup<ToastPopup>()).Overlaps(areaOf(popups.FindPopup<ToastPopupWithImage>())));
    ToastPopupWithImage::CreatePopupWithLackMsg("item_dia").Forget();
    CHECK(IsOn<ToastPopupWithImage>());
    CHECK_FALSE(IsOn<ToastPopup>());
}

TEST_CASE_FIXTURE(Screens, "A great reward ends the line told before it, a usual one leaves it to be read")
{
    struct {
        Name item;
        bool stays;
    } cases[] = { { "costume_20013", false }, { "item_dia", true }, { "costume_20013", false } };
    for (const auto& [item, stays] : cases) {
        ToastPopup::CreatePopup("confirm").Forget();
        RunFrame();
        GainItemPopup::CreatePopup({ { item, 1 } }).Forget();
        CHECK(IsOn<ToastPopup>() == stays);
        PopupManager::Instance()->HidePopup<GainItemPopup>();
    }
}

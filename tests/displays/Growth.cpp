/*
 * Checks a row whose button raises something step by step for gold, by single taps and by holding.
 * The row knows its thing only through a key and a set of rules: it reads the state, asks the
 * price, buys, and reports the sum of steps when it finishes. The tests press and lift a finger,
 * let time run, and compare level, gold and reported sums.
 */
#include "data/MetaInfoManager.h"
#include "displays/GrowthSlot.h"
#include "displays/ToastPopupWithImage.h"
#include "framework/LocalUtils.h"
#include "framework/UIUtils.h"
#include "player/ItemUtils.h"
#include "player/PlayerUtils.h"
#include "tests/TestGame.h"

namespace {
// A row for something that costs 10 gold a step and ends at level 1,000.
struct Training : TestGame {
    struct Thing {
        Growth growth{ .maxLevel = 1000, .priceId = "item_gold", .picture = "pictures/stats/atk" };
        std::vector<double> saved;
        // The rules point back to this Thing, so it must stay in place for as long as a row holds
        // them.
        GrowthRules Rules()
        {
            // Nothing here checks the gold, so the row has to compare it with the price before it
            // buys.
            const auto buy = [this](double steps) {
                ItemUtils::AddItemWithEvent("item_gold", -10 * steps);
                growth.level += steps;
                return true;
            };
            return { .read = [this] { return growth; },
                .price = [](double steps) { return 10 * steps; },
                .buy = buy,
                .finish = [this](double steps) { saved.push_back(steps); } };
        }
    };
    Thing sword, shield;
    GrowthSlot* row = nullptr;
    Training()
    {
        MetaInfoManager::LoadContent();
        PlayerUtils::PlayWithoutAccount();
        Assets::Load<Template>("templates/scene/Game")->Model().Copy(nullptr);
        // The row hangs under a layer of the scene, so the scene has to be copied first.
        row = Assets::Load<Template>("templates/parts/GrowthRow")->Model().Copy(UIUtils::FindDepthParent(UIUtils::DEPTH_30)).Get<GrowthSlot>();
        row->SetInfo(&sword, sword.Rules());
        RunFrame();
    }
    // The finger stays down afterwards; the test lifts it itself.
    void Hold()
    {
        Input::Press(robot.Read("GrowthRow/button").area.Middle());
        RunFrame();
    }
    static double Gold() { return ItemUtils::GetItemAmount("item_gold"); }
    bool SeesToast() { return robot.Sees("ToastPopupWithImage/toastText"); }
};
}

TEST_CASE_FIXTURE(Training, "A held button raises until the gold is spent, says so once and saves once")
{
    // At 10 gold a step, 305 pays for 30 steps and leaves 5.
    ItemUtils::AddItemWithEvent("item_gold", 305);
    Hold();
    CHECK(sword.growth.level == 1);
    Advance(1.6);
    CHECK(sword.growth.level == 30);
    CHECK(Gold() == 5);
    // Thirty purchases are reported as one sum, not as thirty single ones.
    CHECK(sword.saved == std::vector<double>{ 30 });
    CHECK(SeesToast());
    Advance(3); // the finger is still there
    CHECK_FALSE(SeesToast());
    Input::Lift();
    RunFrame();
    // The hold was already finished when the gold ran out, so lifting the finger must not report
    // again.
    CHECK(sword.saved.size() == 1);
}

TEST_CASE_FIXTURE(Training, "What is told of a step leaves in sight how much money is left, wherever the page shows it")
{
    RectTransform& purse = *Assets::Load<Template>("templates/parts/Purse")->Model().Copy(UIUtils::FindDepthParent(UIUtils::DEPTH_30)).Rect();
    for (const float fromAbove : { 190, 310, 370 }) {
        CAPTURE(fromAbove);
        purse.SetAnchors({ 1, 1 }, { 1, 1 });
        // The purse hangs from the upper right corner, so negative values move it left and down.
        purse.SetAnchoredPosition({ -120, -fromAbove });
        Tap("GrowthRow/button"); // too dear
        Advance(0.5);
        REQUIRE(SeesToast());
        CHECK_FALSE(robot.Read("ToastPopupWithImage/refusedStroke").area.Overlaps(robot.Read("Purse").area));
    }
}

TEST_CASE_FIXTURE(Training, "Near the maximum exactly the rest is bought, and a full or locked thing takes nothing")
{
    auto& steps = row->Object().Add<GrowthSteps>();
    steps.ClickMultiplyTab("100");
    ItemUtils::AddItemWithEvent("item_gold", 5000);
    // The level is changed behind the row's back, so SetInfo has to follow for the row to show it.
    sword.growth.level = 996;
    row->SetInfo(&sword, sword.Rules());
    // Of the 100 steps chosen only 1000 - 996 = 4 are left, which cost 40 and take the gold from
    // 5000 to 4960.
    CHECK(Read("GrowthRow/stepsText") == "+4");
    Tap("GrowthRow/button");
    CHECK(sword.growth.level == 1000);
    CHECK(Gold() == 4960);
    Tap("GrowthRow/button");
    CHECK(Gold() == 4960);
    CHECK(Read("ToastPopup/toastText") == LocalUtils::GetLocalText("ThisIsMaxLevel"));

    shield.growth.lock = "Needs 4,000 levels in all";
    row->SetInfo(&shield, shield.Rules());
    Tap("GrowthRow/_lockGbj");
    CHECK(shield.growth.level == 0);
    CHECK(Read("ToastPopup/toastText") == "Needs 4,000 levels in all");
}

TEST_CASE_FIXTURE(Training, "A hold ends at the level that something asked for")
{
    ItemUtils::AddItemWithEvent("item_gold", 5000);
    GrowthRules rules = sword.Rules();
    rules.read = [this] {
        Growth now = sword.growth;
        // The aim disappears at level 10, and that ends the hold, although time and gold would
        // allow more.
        now.aim = now.level < 10 ? " / 10" : "";
        return now;
    };
    row->SetInfo(&sword, rules);
    Hold();
    Advance(2);
    CHECK(sword.growth.level == 10);
    Input::Lift();
    Tap("GrowthRow/button"); // nobody keeps him from more
    CHECK(sword.growth.level == 11);
}

TEST_CASE_FIXTURE(Training, "A hold belongs to its thing: it ends when another takes the row, and when the row is hidden")
{
    ItemUtils::AddItemWithEvent("item_gold", 5000);
    Hold();
    Advance(0.5);
    // The key is the same, so the hold must go on through this call.
    row->SetInfo(&sword, sword.Rules()); // the list was filled anew, with the same thing here
    Advance(0.2);
    const double trained = sword.growth.level;
    CHECK(trained > 5);
    // Another key ends the hold and reports its steps to the old thing. The finger is still down
    // but must not start raising the shield.
    row->SetInfo(&shield, shield.Rules());
    Advance(1);
    CHECK(sword.saved == std::vector<double>{ trained });
    CHECK(shield.growth.level == 0);
    Input::Lift();

    Hold();
    row->Object().SetActive(false);
    // Hiding reports at once, before another frame runs.
    CHECK(shield.saved == std::vector<double>{ 1 });
    Advance(1);
    CHECK(shield.growth.level == 1);
}

/*
 * Plays through the bag as a player would: items are added, the bag is opened, a slot is chosen,
 * and the use button is tapped while a pretended server answers. The results are read from the
 * amounts held, the number in the input field and the popups on screen. Since use waits for the
 * server, time must pass between a tap and its check. The cases cover the limit of a hundred per
 * tap, items that arrive while the bag is open, guidance by the pointer, the button for all boxes,
 * failing connections and the list that remains shown.
 */
#include "displays/GainItemPopup.h"
#include "displays/ToastPopupWithImage.h"
#include "engine/DeveloperCommand.h"
#include "engine/Label.h"
#include "framework/LocalUtils.h"
#include "framework/NumberUtils.h"
#include "framework/UIButton.h"
#include "growth/CharacterUtils.h"
#include "player/BoxUtils.h"
#include "player/InventoryPopup.h"
#include "player/ItemUtils.h"
#include "player/PlayerInfo.h"
#include "player/ServerSaveUtils.h"
#include "quests/Advice.h"
#include "quests/GuideQuestUtils.h"
#include "quests/Rounds.h"
#include "quests/TutorialEffect.h"
#include "tests/Guest.h"
#include "tests/network/TestServer.h"

namespace {
// A guest with a bag that can be opened and a server that agrees to everything. Open comes before
// Choose, because Choose looks up the open popup, and the use button needs a chosen item.
struct OpenBag : FakeServer {
    OpenBag()
    {
        BeginAsGuest().currentHighLevel = 10;
        ServerSaveUtils::SetSaveable(true);
        answer = [] { return Reply({ { "isSuccess", true }, { "code", 201 } }); };
    }
    void Open() { InventoryPopup::CreatePopup().Forget(), Advance(0.5); }
    // Calls the popup directly instead of tapping, so the slot need not be in view; the frame lets
    // the choice take effect.
    void Choose(const char* item)
    {
        PopupManager::Instance()->FindPopup<InventoryPopup>()->ClickSlot(ItemUtils::FindItemInfo(item));
        RunFrame();
    }
    void Use()
    {
        Tap("useButton");
        // Leaves time for the answer, which takes 0.05 s.
        Advance(0.3);
    }
    void Close() { PopupManager::Instance()->HidePopup<GainItemPopup>(); }
    static double Held(const char* item) { return ItemUtils::GetItemAmount(item); }
};
}

TEST_CASE_FIXTURE(OpenBag, "Boxes are opened a hundred at a time, and what was in them is all there")
{
    ItemUtils::AddItemWithEvent("item_stoneBox", 250);
    Open();
    Choose("item_stoneBox");
    double stones = 0;
    // What is left after each tap: 250 - 100 = 150, 150 - 100 = 50, 50 - 50 = 0. The field is read
    // before the tap, so it shows 50 in the last round.
    for (const double left : { 150, 50, 0 }) {
        CHECK(Read("countInputField") == (left == 0 ? "50" : "100"));
        if (left == 0) { // the number is another one by now: who taps on hasn't seen it yet
            Use();
            CHECK(Held("item_stoneBox") == 50);
            Advance(0.5);
        }
        Use();
        CHECK(Held("item_stoneBox") == left);
        // How many stones a box gives is left open; each tap just has to add some.
        CHECK(Held("item_enhanceStone") > stones);
        stones = Held("item_enhanceStone");
        REQUIRE(PopupManager::Instance()->IsOnPopup<GainItemPopup>());
        Close();
    }
    CHECK(requests.back().data["url_name"].String() == "ItemUsePopup");
    CHECK_FALSE(robot.Sees("useButton")); // nothing is chosen any more
}

TEST_CASE_FIXTURE(OpenBag, "Chests that the fight brings while the bag is open can be used with the others")
{
    ItemUtils::AddItemWithEvent("item_stageBox", 3);
    Open();
    Choose("item_stageBox");
    ItemUtils::AddItemWithEvent("item_stageBox", 2);
    Advance(0.1);
    // The number stays at the 3 chosen before; the button for the most then takes in the 2 that
    // came later.
    CHECK(Read("countInputField") == "3");
    Tap("most");
    Use();
    CHECK(Held("item_stageBox") == 0);
}

TEST_CASE_FIXTURE(OpenBag, "Who opens a single chest to see what is inside opens a single one with the next tap, too")
{
    ItemUtils::AddItemWithEvent("item_goldBox", 250);
    Open();
    Choose("item_goldBox");
    Tap("least");
    Use();
    Use();
    // 250 - 1 - 1. Had the number gone back to a hundred after the first use, 149 would be left.
    CHECK(Held("item_goldBox") == 248);
}

TEST_CASE_FIXTURE(OpenBag, "Chests that were in a chest stand beside it at once, and it stays chosen")
{
    ItemUtils::AddItemWithEvent("item_guildRadeDiceBox", 150);
    Open();
    Choose("item_guildRadeDiceBox");
    Use();
    // 150 - 100 = 50 in the field shows that the box is still the chosen one.
    CHECK(Read("countInputField") == "50");
    const auto slots = PopupManager::Instance()->FindPopup<InventoryPopup>()->Object().GetAllInChildren<InventorySlot>();
    // Exactly one slot, and without opening the bag anew.
    CHECK(std::ranges::count(slots, "item_goldBox", &InventorySlot::ItemId) == 1);
}

TEST_CASE_FIXTURE(OpenBag, "A reward shows the gold that came, with the hero's bonus")
{
    DeveloperCommand::Run("stat gainBonusRate_gold 9");
    ItemUtils::AddItemWithEvent("item_goldBox", 1);
    Open();
    Choose("item_goldBox");
    const double before = Held("item_gold");
    Use();
    // The expected text comes from the change in the gold held, so the popup has to show the
    // amount after the bonus, not the bare content of the chest.
    CHECK(PopupManager::Instance()->FindPopup<GainItemPopup>()->Object().GetInChildren<GainItemSlot>()->Object().FindChild("amount")->Get<Label>()->Text()
          == NumberUtils::ComputeNumberString(Held("item_gold") - before, 2));
}

TEST_CASE_FIXTURE(OpenBag, "Who gets no further is led to chests that hold some minutes of the fight, and opens them by the taps that the pointer asks for")
{
    PlayerUtils::CurrServerInfo()->currentHighLevel = 100;
    // The amounts add up: 7 chests are too few to be worth opening, 8 are enough.
    for (const double chests : { 7, 1 }) { // of forty enemies each
        ItemUtils::AddItemWithEvent("item_goldBox", chests);
        CHECK(BoxUtils::IsToOpen(*BoxUtils::FindBoxInfo("item_goldBox")) == (chests == 1));
    }
    // Takes back all 8, so that the advice below begins without chests.
    ItemUtils::AddItemWithEvent("item_goldBox", -8);
    PlayerUtils::CurrServerInfo()->currentHighLevel = 3;
    // The loop has no step of its own: receiving the current quest moves on to the next, until one
    // asks for a stage to be cleared.
    for (GuideQuestUtils::RefreshCurrentQuestInfo(); GuideQuestUtils::GetCurrentQuestInfo()->questType != GuideQuestType::stageClear;)
        GuideQuestUtils::AddGuideQuestReceive(GuideQuestUtils::GetCurrentQuestInfo()->id);
    CharacterUtils::BuyStatLevel(CharacterUtils::FindToTemper(), ItemUtils::GetItemAmount(ItemUtils::ITEM_ID_LEVEL)); // there is nothing else to do
    // Without chests there is no advice, and value_or turns that into an empty popup name; with
    // 150 it leads to the bag.
    for (const double chests : { 0, 150 }) {
        ItemUtils::AddItemWithEvent("item_goldBox", chests);
        Advance(2);
        Rounds::RememberDefeat();
        CHECK(Advice::FindNextStep().value_or(GuideStep()).popup == (chests > 0 ? "InventoryPopup" : ""));
    }
    Open();
    // Choosing uses nothing, so 150 remain after the first tap; the next two open 100 and 50.
    for (const double left : { 150, 50, 0 }) { // the first tap chooses them
        const auto* pointer = UIUtils::FindDepthParent(UIUtils::DEPTH_40)->GetInChildren<TutorialEffect>();
        REQUIRE(pointer);
        pointer->Place()->GetInChildren<UIButton>()->onClick();
        // More than the 0.3 s of Use, after which a tap on a changed number is still ignored.
        Advance(0.6);
        CHECK(Held("item_goldBox") == left);
    }
}

TEST_CASE_FIXTURE(OpenBag, "All boxes at once, but for those that grow with the hero's way and those with a choice")
{
    ItemUtils::AddItemWithEvent("item_stageBox", 3);
    ItemUtils::AddItemWithEvent("item_skillSelectTicket", 1);
    Open();
    Tap("allReceiveStageBoxButton");
    // The bag holds just the two kinds that are left out, so the button opens nothing.
    CHECK_FALSE(PopupManager::Instance()->IsOnPopup<GainItemPopup>());
    ItemUtils::AddItemWithEvent("item_guildRadeDiceBox", 150);
    Open();
    Tap("allReceiveStageBoxButton");
    RunFrame();
    CHECK(PopupManager::Instance()->IsOnPopup<GainItemPopup>());
    // The limit of a hundred holds for this button, too: 150 - 100 = 50.
    CHECK(Held("item_guildRadeDiceBox") == 50);
    CHECK(Held("item_stageBox") == 3);
    CHECK(Held("item_skillSelectTicket") == 1);
}

TEST_CASE_FIXTURE(OpenBag, "Without a connection nothing is used, and a second tap while the server is asked uses nothing twice")
{
    ItemUtils::AddItemWithEvent("item_stoneBox", 150);
    Open();
    Choose("item_stoneBox");
    // Tap and not Use, because no time may pass before the second tap.
    Tap("useButton");
    CHECK_THROWS(Tap("useButton")); // the busy sign lies over it
    Advance(0.5);
    CHECK(Held("item_stoneBox") == 50);
    Close();
    answer = [] { return Status(503); };
    Use();
    // The failure shows within these seconds; the bag doesn't wait out the pauses of 30 s between
    // the tries of an ordinary request.
    Advance(3);
    CHECK(Held("item_stoneBox") == 50);
    CHECK(Read("toastText") == LocalUtils::GetLocalText("connectingCheck"));
}

TEST_CASE_FIXTURE(OpenBag, "The list that is shown stays, also when its last chosen item is gone")
{
    ItemUtils::AddItemWithEvent("item_masteryBook", 1.2); // a part of one is as good as none
    ItemUtils::AddItemWithEvent("item_enhanceStone", 1);
    ItemUtils::AddItemWithEvent("item_stoneBox", 1);
    Open();
    InventoryPopup& bag = *PopupManager::Instance()->FindPopup<InventoryPopup>();
    bag.ClickCategoryTab("Common");
    Choose("item_masteryBook");
    // Leaves 0.2, which is above zero but less than a whole book, so its slot has to go.
    ItemUtils::AddItemWithEvent("item_masteryBook", -1);
    EventUtils::TriggerEventListener(EventName::RefreshInventory);
    const auto slots = bag.Object().GetAllInChildren<InventorySlot>();
    // Both slots are read below, so there must be at least two.
    REQUIRE(slots.size() > 1);
    CHECK(slots[0]->ItemId() == "item_enhanceStone");
    // The stone box is held but not listed here. A fall back to a list of everything would have
    // put it into this slot.
    CHECK(slots[1]->ItemId().IsEmpty());
}

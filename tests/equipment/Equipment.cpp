#include "battle/PlayerSpawn.h"
#include "battle/PlayerStatUtils.h"
#include "engine/Label.h"
#include "equipment/EquipInitializer.h"
#include "equipment/EquipUtils.h"
#include "equipment/EquipmentMasteryUtils.h"
#include "equipment/EquipmentPopup.h"
#include "framework/RedDotUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/UIButton.h"
#include "growth/BookUtils.h"
#include "player/ItemUtils.h"
#include "quests/GuideQuestUtils.h"
#include "quests/TutorialEffect.h"
#include "start/GameStart.h"
#include "tests/Guest.h"
#include "tests/TestGame.h"

namespace {
struct Smith : TestGame {
    Smith() { BeginAsGuest(); }
    static const MetaEquipmentInfo& Piece(Name id) { return *EquipUtils::FindEquipmentInfo(id); }
    static void Give(Name item, double amount) { ItemUtils::AddItemWithEvent(item, amount); }
    static double Spare(Name id) { return EquipUtils::GetEquipmentAmount(Piece(id)); }
    double Strength()
    {
        RunFrame();
        return PlayerStatUtils::CombatPoint.ComputeValue();
    }
};
}

TEST_CASE_FIXTURE(Smith, "The first copy is the piece itself, and nobody spends what he hasn't got")
{
    Give("weapon_1", -3);
    CHECK_FALSE(EquipUtils::IsOwnEquipment(Piece("weapon_1")));
    Give("weapon_1", 1);
    CHECK(Spare("weapon_1") == 0);
    CHECK(BookUtils::GetAwakeLevel("weapon_1") == 0); // the book asks for the piece, not for spare ones
    CHECK(BookUtils::GetAwakeLevel("weapon_2") == -1);
}

TEST_CASE_FIXTURE(Smith, "Merging all goes from the weakest piece up, so that one merge feeds the next")
{
    Give("weapon_1", 26);
    Give("weapon_2", 1);
    const ItemAmounts gained = EquipUtils::MergeAll(EquipType::Weapon);
    REQUIRE(gained.size() == 1); // what went on isn't told
    CHECK((gained[0].itemId == "weapon_3" && gained[0].amount == 1));
    CHECK((Spare("weapon_1") == 0 && Spare("weapon_2") == 0 && Spare("weapon_3") == 0));
    CHECK(EquipUtils::MergeAll(EquipType::Weapon).empty());

    Give("weapon_27", 100); // from here on only a make leads further
    CHECK_FALSE(EquipUtils::CanEquipMerge(Piece("weapon_27")));
    EquipUtils::SetEquipInfo(Piece("weapon_27"));
    Give("weapon_26", 6);
    CHECK_FALSE(EquipUtils::FindMerged(EquipType::Weapon));
    CHECK(EquipUtils::CanMakeRarityMyth(Piece("weapon_28")) == MythCheck::AwakenFirst);
    EquipUtils::AddEquipmentAllAwakeLevel(EquipType::Weapon);
    CHECK(EquipUtils::GetEquipmentAwakeLevel(Piece("weapon_27")) == 5);
    CHECK(Spare("weapon_27") == 74);
    Give("weapon_27", -70);
    CHECK(EquipUtils::CanMakeRarityMyth(Piece("weapon_28")) == MythCheck::Lacking);
    Give("weapon_27", 6);
    EquipUtils::MakeRarityMythEquip(Piece("weapon_28"));
    CHECK(EquipUtils::IsOwnEquipment(Piece("weapon_28")));
    CHECK(Spare("weapon_27") == 0);
}

TEST_CASE_FIXTURE(Smith, "The page offers a myth as soon as the piece before it is ready")
{
    EquipmentPopup::CreatePopup("Weapon").Forget();
    Advance(1);
    GameObject& popup = PopupManager::Instance()->FindPopup<EquipmentPopup>()->Object();
    popup.GetInChildren<EquipInitializer>()->ClickEquipmentSlot(Piece("weapon_28"));
    const auto* make = popup.FindChild("makeButton")->Get<UIButton>();
    Give("weapon_27", 36);
    RunFrame();
    const auto& legend = popup.FindChild("equipSlotGenerator")->Get<SlotGenerator>()->GetSlots()[26];
    CHECK(legend->FindChild("skillAwakenText")->Get<Label>()->Text() == "35/10"); // what the myth takes, not a merge
    CHECK(make->IsRefusing());
    EquipUtils::AddEquipmentAllAwakeLevel(EquipType::Weapon);
    RunFrame();
    CHECK_FALSE(make->IsRefusing());
}

TEST_CASE_FIXTURE(Smith, "The best piece is worn: its strength and its look are the hero's, and the red dot goes out")
{
    Give("weapon_4", 1);
    const double owned = Strength();
    CHECK(RedDotUtils::GetValue(RedDotUtils::WEAPON_ANI));
    CHECK(RedDotUtils::GetValue(RedDotUtils::EQUIPMENT_ANI));
    EquipUtils::AutoEquip(EquipType::Weapon);
    CHECK(Strength() > owned);
    CHECK(PlayerUtils::GetSwordSkinId() == "weapon/weapon_4");
    CHECK_FALSE(RedDotUtils::GetValue(RedDotUtils::EQUIPMENT_ANI));

    Give("weapon_3", 1); // a weaker one changes nothing
    RunFrame();
    CHECK_FALSE(EquipUtils::IsBetterWaiting(EquipType::Weapon));
}

TEST_CASE_FIXTURE(Smith, "Swords, which no quest asks for, are pointed at all the same: merged, then worn, then raised")
{
    Give("sword_1", 6);
    CHECK(EquipUtils::FindMerged(EquipType::Sword));
    CHECK_FALSE(EquipUtils::StepToEquip(EquipType::Sword));
    EquipUtils::MergeAll(EquipType::Sword);
    CHECK(EquipUtils::StepToEquip(EquipType::Sword) == makesStronger);
    CHECK_FALSE(EquipUtils::StepToRaise(Piece("sword_2")));
    EquipUtils::AutoEquip(EquipType::Sword);
    Give("item_enhanceStone", 2000);
    CHECK(EquipUtils::StepToRaise(Piece("sword_2")) == makesStronger);
    CHECK_FALSE(EquipUtils::StepToRaise(Piece("sword_1")));
}

TEST_CASE_FIXTURE(Smith, "A whole set awakens for the codex before its copies melt, unless that costs a copy of the worn piece")
{
    GuideQuestUtils::RefreshCurrentQuestInfo(); // he is busy: a part of a set could wait
    Give("weapon_6", 1);
    EquipUtils::AutoEquip(EquipType::Weapon);
    for (int id = 1; id <= 4; id++) {
        CHECK_FALSE(EquipUtils::IsAwakeningFirst(EquipType::Weapon));
        Give(Name("weapon_" + std::to_string(id)), 6);
    }
    CHECK(EquipUtils::IsAwakeningFirst(EquipType::Weapon));
    Give("weapon_5", 5); // one more would make it
    CHECK_FALSE(EquipUtils::IsAwakeningFirst(EquipType::Weapon));
}

TEST_CASE_FIXTURE(Smith, "A spare piece that has been raised to its last level still counts for what he could wear")
{
    Give("accessory_1", 1);
    EquipUtils::AutoEquip(EquipType::Accessory);
    Give("accessory_2", 1);
    ItemUtils::AddItemWithEvent("item_enhanceStone", 1e9);
    while (!EquipUtils::IsMaxLevelEquip(Piece("accessory_2")))
        REQUIRE(EquipUtils::BuyEquipmentLevel(Piece("accessory_2")));
    ItemUtils::AddItemWithEvent("item_enhanceStone", -ItemUtils::GetItemAmount("item_enhanceStone"));
    CHECK(EquipUtils::GetGainInReach(EquipType::Accessory) > 1);
}

TEST_CASE_FIXTURE(Smith, "Whetstones go to the few pieces that gain most by them, also to plain ones that he only owns")
{
    for (int id = 1; id <= 15; id++)
        Give(Name("weapon_" + std::to_string(id)), 1);
    EquipUtils::AutoEquip(EquipType::Weapon);
    const MetaEquipmentInfo& worn = *EquipUtils::GetCurrentEquipInfo(EquipType::Weapon);
    for (int level = 0; level < 40; level++)
        EquipUtils::AddEquipmentLevel(worn);
    const double before = Strength();
    Give("item_enhanceStone", 4e5);
    const double promised = EquipUtils::GetGainInReach(EquipType::Weapon);
    std::vector<const MetaEquipmentInfo*> raised{ nullptr };
    while (const MetaEquipmentInfo* next = EquipUtils::FindToRaise(EquipType::Weapon, raised.back())) {
        REQUIRE(EquipUtils::BuyEquipmentLevel(*next));
        if (next != raised.back())
            raised.push_back(next);
        if (ItemUtils::GetItemAmount("item_enhanceStone") < 4e4)
            break;
    }
    const double gain = Strength() / before;
    CHECK(raised.size() < 10); // he holds each for a while
    CHECK(promised - 1 > (gain - 1) / 1.5);
    CHECK(promised - 1 < (gain - 1) * 1.5);
    CHECK(gain > 1.2);
}

TEST_CASE_FIXTURE(Smith, "Mastery goes on with the next rarity, and counts only once something was learnt")
{
    const double before = Strength();
    const auto* first = EquipmentMasteryUtils::FindMetaInfo(EquipType::Weapon);
    REQUIRE(first);
    for (int level = 0; level < first->levelMax; level++)
        EquipmentMasteryUtils::AddReinforceLevel(EquipType::Weapon);
    CHECK(EquipmentMasteryUtils::IsMaxLevel(*first));
    const double learnt = Strength();
    CHECK(learnt > before);
    EquipmentMasteryUtils::AddAwakeLevel(EquipType::Weapon);
    CHECK(EquipmentMasteryUtils::FindMetaInfo(EquipType::Weapon) != first);
    CHECK(EquipmentMasteryUtils::GetReinforceLv(EquipType::Weapon) == 0);
    CHECK(Strength() >= learnt);
}

TEST_CASE_FIXTURE(Smith, "A held level-up takes stones step by step and ends where the next one can't be paid")
{
    Give("weapon_1", 1);
    const double stones = ItemUtils::GetItemAmount("item_enhanceStone");
    Give("item_enhanceStone", 200 - stones);
    EquipmentPopup::CreatePopup("Weapon").Forget();
    Advance(1);
    robot.Hold("levelUpButton", 4);
    const double left = ItemUtils::GetItemAmount("item_enhanceStone");
    CHECK(EquipUtils::GetEquipmentLevel(Piece("weapon_1")) > 5);
    CHECK(left >= 0);
    CHECK(left < EquipUtils::GetEquipmentLevelUpPrice(Piece("weapon_1")));
}

#include "battle/PlayerStatUtils.h"
#include "data/GlobalValueUtils.h"
#include "data/OptionTables.h"
#include "dungeons/PlayerPresetInfo.h"
#include "equipment/CharacterBloodInitializer.h"
#include "equipment/ContentsOptionInfoPopup.h"
#include "equipment/OptionRoller.h"
#include "framework/ConfirmPopup.h"
#include "framework/RedDotUtils.h"
#include "framework/UIButton.h"
#include "framework/UITabGroup.h"
#include "growth/CharacterTrainingPopup.h"
#include "growth/PromotionUtils.h"
#include "player/ContentsLockUtils.h"
#include "player/ItemUtils.h"
#include "quests/GuideQuestUtils.h"
#include "tests/Guest.h"
#include "tests/network/TestServer.h"

namespace {
struct Gambler : FakeServer {
    Gambler()
    {
        BeginAsGuest();
        ItemUtils::AddItemWithEvent("weapon_27", 1);
        ItemUtils::AddItemWithEvent("item_masteryBook", 1000);
        Advance(0.1);
    }
    static OptionOwner Sabre() { return OptionOwner(*MetaInfoManager::metaEquipmentInfoDic.Find("weapon_27")); }
    static double Books() { return ItemUtils::GetItemAmount("item_masteryBook"); }
    static HttpAnswer Rolled(int rolls)
    {
        const int option = ContentsOptionUtils::GetOptions(Sabre())[0]->id;
        return Reply({ { "isSuccess", true }, { "code", 200 },
            { "returnValue", Json::Object{ { "tryAmount", rolls }, { "slotIndexes", "0,2" },
                                 { "optionIds", std::to_string(option) + "," + std::to_string(option) }, { "rarityTypes", "3,6" } } } });
    }
};
}

TEST_CASE_FIXTURE(Gambler, "A roll is paid for as often as it took, and stays in the preset for which it was asked")
{
    const auto slots = ContentsOptionUtils::GetSlots(Sabre());
    REQUIRE(slots.size() == 3);
    slots[1]->isLocked = true;
    const double price = ContentsOptionUtils::GetRollPrice(Sabre());
    CHECK(price == 8); // one is locked
    const double books = Books(), strength = PlayerStatUtils::CombatPoint.ComputeValue();
    answer = [] { return Rolled(4); };
    const auto roll = ContentsOptionUtils::ChangeContentsOption(Sabre(), 10);
    CHECK(requests.back().data["slotIndexes"].String() == "0,2");
    PlayerUtils::SetContentsOptionPresetId(2); // a dungeon with a preset of its own begins
    Advance(1);
    REQUIRE(roll.IsDone());
    CHECK(Books() == books - 4 * price);
    CHECK(slots[2]->Rarity() == RarityType::Legend);
    CHECK(slots[1]->optionId == 0);
    CHECK(ContentsOptionUtils::GetSlots(Sabre())[2]->optionId == 0);
    CHECK(PlayerStatUtils::CombatPoint.ComputeValue() == strength);
    PlayerUtils::SetContentsOptionPresetId(1); // the hero follows at once
    CHECK(PlayerStatUtils::CombatPoint.ComputeValue() > strength);
}

TEST_CASE_FIXTURE(Gambler, "The button that rolls looks refused while every option is locked")
{
    ContentsOptionInfoPopup::CreatePopup(Sabre()).Forget();
    Advance(1);
    const GameObject& popup = PopupManager::Instance()->FindPopup<ContentsOptionInfoPopup>()->Object();
    const auto& roll = *popup.FindChild("_changeButton")->Get<UIButton>();
    CHECK_FALSE(roll.IsRefusing());
    for (ContentsOptionSlot* slot : popup.GetAllInChildren<ContentsOptionSlot>())
        slot->OnClickSlot();
    CHECK(roll.IsRefusing());
    popup.GetInChildren<ContentsOptionSlot>()->OnClickSlot();
    CHECK_FALSE(roll.IsRefusing());
}

TEST_CASE_FIXTURE(Gambler, "What he gets while the window is open pays for more rolls at once")
{
    ItemUtils::AddItemWithEvent("item_masteryBook", ContentsOptionUtils::GetRollPrice(Sabre()) - Books());
    ContentsOptionInfoPopup::CreatePopup(Sabre()).Forget();
    Advance(1);
    const UIButton& more = *PopupManager::Instance()->FindPopup<ContentsOptionInfoPopup>()->Object().FindChild("more")->Get<UIButton>();
    CHECK_FALSE(more.GetImage()->catchesTouches);
    ItemUtils::AddItemWithEvent("item_masteryBook", 100);
    Advance(0.1);
    CHECK(more.GetImage()->catchesTouches);
}

TEST_CASE_FIXTURE(Gambler, "A roll never changes options that the player doesn't see, whatever preset the next fight brings")
{
    PlayerUtils::SetPlayerPresetInfo(PlayerUtils::StageChallengePresetIndex, 2, 0);
    PlayerUtils::GetPlayerPresetInfo(PlayerUtils::StageChallengePresetIndex).is_on = 1;
    const auto fight = [](int contents) {
        State<GlobalValues>()._curContentsId = contents;
        EventUtils::TriggerEventListener(EventName::RefreshStagePreset);
    };
    ContentsOptionUtils::GetSlots(Sabre())[0]->optionRarity = static_cast<int>(RarityType::Legend);
    ContentsOptionInfoPopup::CreatePopup(Sabre()).Forget();
    Advance(1);
    const auto& tabs = *PopupManager::Instance()->FindPopup<ContentsOptionInfoPopup>()->Object().GetInChildren<UITabGroupBase>();
    Tap("_changeButton");
    Advance(0.5);
    auto* question = PopupManager::Instance()->FindPopup<YNPopup>();
    REQUIRE(question);
    fight(PlayerUtils::StageChallengePresetIndex);
    CHECK(tabs.GetKey() == "preset_2");
    const std::size_t before = requests.size();
    question->OnClickConfirm();
    CHECK(requests.size() == before);
    fight(-1);
    CHECK(tabs.GetKey() == "preset_1");
}

TEST_CASE_FIXTURE(Gambler, "Who agrees to lose a fine option loses none of another preset, and none once its page is gone")
{
    struct {
        const char* meanwhile;
        void (*happens)();
    } cases[] = {
        { "another preset is in force", +[] { PlayerUtils::SetContentsOptionPresetId(2); } },
        { "the fight's end has closed the page", +[] { PopupManager::Instance()->HidePopup<ContentsOptionInfoPopup>(); } },
    };
    answer = [] { return Rolled(1); };
    for (const auto& [meanwhile, happens] : cases) {
        CAPTURE(meanwhile);
        PlayerUtils::SetContentsOptionPresetId(1);
        ContentsOptionUtils::GetSlots(Sabre())[0]->optionRarity = static_cast<int>(RarityType::Legend);
        ContentsOptionInfoPopup::CreatePopup(Sabre()).Forget();
        Advance(1);
        Tap("_changeButton");
        Advance(0.5);
        REQUIRE(robot.Sees("YNPopup"));
        happens();
        const double books = Books();
        PopupManager::Instance()->FindPopup<YNPopup>()->OnClickConfirm();
        Advance(1);
        CHECK(Books() == books);
    }
}

TEST_CASE_FIXTURE(Gambler, "The hero's strength doesn't give a roll away before its show has ended")
{
    int told = 0;
    Listen(EventName::RefreshStat, [&told] { told++; });
    answer = [] { return Rolled(4); };
    ContentsOptionUtils::ChangeContentsOption(Sabre(), 4, [](const auto&) -> Task<> { co_await GameTime::Delay(1); }).Forget();
    Advance(0.8);
    CHECK(ContentsOptionUtils::GetSlots(Sabre())[2]->Rarity() == RarityType::Legend);
    CHECK(told == 0);
    Advance(0.5);
    CHECK(told == 1);
}

TEST_CASE_FIXTURE(Gambler, "While options still run, a tap on the button shows what was paid for, and pays nothing")
{
    int shown = 0;
    Listen(EventName::RefreshContentsOption, [&shown] { shown++; });
    answer = [] { return Rolled(20); };
    ContentsOptionInfoPopup::CreatePopup(Sabre()).Forget();
    Advance(1);
    Tap("_changeButton");
    Advance(1);
    const double books = Books();
    CHECK(shown == 0);
    Tap("_changeButton");
    Advance(0.1);
    CHECK(shown == 1);
    Tap("_changeButton"); // he tapped twice
    CHECK(Books() == books);
    CHECK_FALSE(PopupManager::Instance()->IsOnPopup<YNPopup>()); // which asks before a fine one is lost
}

TEST_CASE_FIXTURE(Gambler, "Nobody locks options unseen: while they run, a tap on them shows what was drawn")
{
    answer = [] { return Rolled(20); };
    OptionOwner owner = Sabre();
    SUBCASE("of a piece") { ContentsOptionInfoPopup::CreatePopup(owner).Forget(); }
    SUBCASE("of the blood")
    {
        for (int quest = 1; !ContentsLockUtils::CanEnterContents("CharacterTraining_Blood"); quest++)
            GuideQuestUtils::AddGuideQuestReceive(quest);
        ItemUtils::AddItemWithEvent("item_bloodStone", 1000);
        owner = OptionOwner::Blood(0);
        CharacterTrainingPopup::CreatePopup(CharacterTrainingType::Blood).Forget();
    }
    Advance(1);
    Tap("_changeButton");
    Advance(1);
    CHECK_THROWS(Tap("touch"));
    Tap("_controlLockGbj");
    Advance(0.5);
    Tap("touch");
    const auto slots = ContentsOptionUtils::GetSlots(owner);
    CHECK(std::ranges::count_if(slots, [](const ContentsOptionInfo* slot) { return slot->isLocked.Get(); }) == 1);
}

TEST_CASE_FIXTURE(Gambler, "A new rank's bloodline has a dot from when he can pay a roll until he has looked at it")
{
    for (const int rank : { 1, 2 }) {
        PromotionUtils::AddPromotion(rank);
        PromotionUtils::SetFirstPromotionOpenInfo(*PromotionUtils::GetMaxPromotionInfo(), true);
    }
    CHECK_FALSE(RedDotUtils::GetValue(RedDotUtils::TRAINING_BLOOD)); // it isn't open yet
    for (int quest = 1; !ContentsLockUtils::CanEnterContents("CharacterTraining_Blood"); quest++)
        GuideQuestUtils::AddGuideQuestReceive(quest);
    for (const double stones : { 0, 100 }) {
        ItemUtils::AddItemWithEvent("item_bloodStone", stones);
        ItemUtils::AddItemWithEvent("armor_1", 1); // as any growth, it lets the dots look again
        Advance(0.1);
        CHECK(RedDotUtils::GetValue(RedDotUtils::TRAINING_BLOOD) == (stones > 0));
    }
    CharacterTrainingPopup::CreatePopup(CharacterTrainingType::Blood).Forget();
    Advance(1);
    CHECK(RedDotUtils::GetValue(RedDotUtils::TRAINING_BLOOD)); // the rank before is new to him, too
    PopupManager::Instance()->FindPopup<CharacterTrainingPopup>()->Object().GetInChildren<CharacterBloodInitializer>()->ClickedSelect(
        *PromotionUtils::FindMetaPromotionInfo(1));
    Advance(0.1);
    CHECK_FALSE(RedDotUtils::GetValue(RedDotUtils::TRAINING_BLOOD));
}

TEST_CASE_FIXTURE(Gambler, "Stones are kept for ranks without lines, and no lock that was chosen for a line is asked to be turned back")
{
    using namespace ContentsOptionUtils;
    const OptionOwner first = OptionOwner::Blood(0), next = OptionOwner::Blood(1);
    ItemUtils::AddItemWithEvent("item_bloodStone", 10);
    CHECK(FindBloodToRoll() == first);
    const auto lines = GetSlots(first);
    for (ContentsOptionInfo* line : lines)
        line->optionId = GetOptions(first)[0]->id; // common ones
    CHECK_FALSE(FindBloodToRoll());
    PromotionUtils::AddPromotion(1);
    CHECK(FindBloodToRoll() == next);

    ItemUtils::AddItemWithEvent("item_bloodStone", 1000);
    lines[0]->isLocked = true;
    CHECK(PlanRolls(first).toTurn == std::vector{ lines[0] });
    lines[0]->settledUntil = GameTime::RealSeconds() + 1;
    CHECK(PlanRolls(first).gain > 1);
    CHECK(PlanRolls(first).toTurn.empty());
}

TEST_CASE_FIXTURE(Gambler, "Nothing is spent on a roll that the server refuses or that makes no sense")
{
    const double books = Books();
    for (const HttpAnswer& given : { Reply({ { "isSuccess", false }, { "code", 500 } }),
             Reply({ { "isSuccess", true }, { "returnValue", Json::Object{ { "slotIndexes", "0" }, { "optionIds", "x" } } } }) }) {
        answer = [&given] { return given; };
        const auto roll = ContentsOptionUtils::ChangeContentsOption(Sabre(), 1);
        Advance(1);
        CHECK(roll.await_resume().slots.empty());
        CHECK(Books() == books);
    }
}

TEST_CASE("An option's value follows its kind and its rarity")
{
    MetaContentsOptionInfo option;
    option.value_common = 2;
    option.value_hero = 5;
    option.value_epic = 7;
    struct {
        AbilityValueType kind;
        RarityType rarity;
        double value;
        const char* text;
    } cases[] = {
        { AbilityValueType::PER, RarityType::Hero, 0.05, "5%" },
        { AbilityValueType::PER, RarityType::Epic, 0.07, "7%" },
        { AbilityValueType::FIX, RarityType::Hero, 5, "5" },
        { AbilityValueType::FIX, static_cast<RarityType>(8), 2, "2" },
    };
    for (const auto& [kind, rarity, value, text] : cases) {
        option.valueType = kind;
        CHECK(ContentsOptionUtils::ComputeOptionValue(option, rarity) == doctest::Approx(value));
        CHECK(ContentsOptionUtils::GetContentsOptionValueString(option, rarity) == text);
    }
}

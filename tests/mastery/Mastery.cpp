/*
 * Checks the rules of neidan, spirits and origins, partly through their pages, and then the
 * pointer that leads the player through them. Cases fill the purse, raise something through the
 * utils or by clicks, and read back levels, purse, stats and popups. Hero is the plain guest,
 * Spirit adds dew and stat slots, and Led plays against a fake server and taps through whole
 * pages. Pages and popups answer over time, so a case has to advance it before it checks what they
 * did.
 */
#include "battle/PlayerStatUtils.h"
#include "data/ConstantTables.h"
#include "engine/DeveloperCommand.h"
#include "framework/ConfirmPopup.h"
#include "framework/LocalUtils.h"
#include "framework/UIButton.h"
#include "growth/CharacterTrainingPopup.h"
#include "mastery/NeidanUtils.h"
#include "mastery/OriginsCaseInitializer.h"
#include "mastery/OriginsPopups.h"
#include "mastery/OriginsUtils.h"
#include "mastery/SpiritCaseInitializer.h"
#include "mastery/SpiritUtils.h"
#include "player/AutoPlay.h"
#include "player/ContentsLockUtils.h"
#include "player/ItemUtils.h"
#include "quests/GuideQuestUtils.h"
#include "tests/Guest.h"
#include "tests/TestGame.h"
#include "tests/network/TestServer.h"
#include <sstream>

namespace {
struct Hero : TestGame {
    Hero() { BeginAsGuest(); }
    // Give and Held are static so that the cases on Led, which isn't a Hero, can use them too.
    // Several cases give a wanted amount less what is held, which may be negative, to set an exact
    // purse.
    static void Give(Name item, double amount) { ItemUtils::AddItemWithEvent(item, amount); }
    static double Held(Name item) { return ItemUtils::GetItemAmount(item); }
    double Stat(const char* stat)
    {
        RunFrame(); // stats are summed up at the end of a frame
        PlayerStatUtils::EnsureTotalStatsApplied();
        return PlayerStatUtils::GetStat(StatId(stat));
    }
};
}

// --- neidan -----------------------------------------------------------------------------------------------------------

TEST_CASE_FIXTURE(Hero, "The next neidan forms once every line is at its top, and then the lines go on")
{
    using namespace NeidanUtils;
    const auto& lines = MetaInfoManager::metaNeidanBaseOptionInfosWithId;
    CHECK(CanNeidanLevelUp() == LevelUpCheck::TooDear);
    Give("item_neidanHerb", 1e6);
    CHECK(CanNeidanBaseOptionLevelUp(lines.Find(1)) == BaseOptionCheck::NoNeidan);
    REQUIRE(NeidanLevelUp());
    CHECK(CurNeidanId() == 1);
    CHECK_FALSE(NeidanLevelUp());
    // The check at the top of each round runs before that line is raised, so even one line below
    // its top has to keep the next neidan from forming.
    for (const auto* row : lines) {
        CHECK_FALSE(IsCheckNeidanBaseOption());
        // Raises until it is refused; the check below makes sure that a full line ended the loop
        // and not a lack of herbs.
        while (NeidanBaseOptionLevelUp(row)) {}
        CHECK(CanNeidanBaseOptionLevelUp(row) == BaseOptionCheck::Full);
    }
    CHECK(GetBaseOptionLevelSum() == CurNeidan()->neidanBaseOptionMaxLevel * static_cast<int>(lines.Count()));
    const double attack = Stat("atkRate_neidan");
    CHECK(attack > 0);
    // After this one line gets one level beyond the old top, and the stat has to pass what the
    // full lines gave.
    REQUIRE(NeidanLevelUp());
    REQUIRE(NeidanBaseOptionLevelUp(lines.Find(1)));
    CHECK(Stat("atkRate_neidan") > attack);
}

TEST_CASE_FIXTURE(Hero, "An option's chance falls with each success and rises with each failure; the first try always succeeds")
{
    using namespace NeidanUtils;
    // Loads its own constants, so the numbers below don't depend on the game's tables: 0.1 less
    // for a success, 0.05 more for a failure.
    MetaInfoManager::Load({ &MetaInfoManager::META_NEIDAN_ETC_INFO },
        { { "NeidanEtcInfo", R"([{"dataId":"optionMax","value":10},{"dataId":"optionChanceDown","value":0.1},{"dataId":"optionChanceUp","value":0.05}])" } });
    const Option* option = MetaInfoManager::metaNeidanOptionInfos[0];
    CHECK(GetNeidanOptionLevelUpChance(option) == 1);
    NeidanOptionInfo& record = NeidanOptionInfoManager::Instance()->FindOrAdd(option->id);
    // The chance starts at 1: two successes and a failure give 1 - 0.2 + 0.05 = 0.85, and two
    // failures give 1.1, which isn't cut to 1. The level is the number of successes. Spaces around
    // an entry don't matter, and an empty entry counts as a success, so "1,,0" is three tries at
    // level 2.
    struct {
        const char* tries;
        std::size_t count;
        int level;
        double chance;
    } cases[] = {
        { "", 0, 0, 1 },
        { "1,1,0", 3, 2, 0.85 },
        { "0,0", 2, 0, 1.1 },
        { "1, 0 ,1", 3, 2, 0.85 },
        { "1,,0", 3, 2, 0.85 },
    };
    for (const auto& [tries, count, level, chance] : cases) {
        CAPTURE(tries);
        record.levelUpResult = tries;
        CHECK(record.GetLevelUpResult().size() == count);
        CHECK(GetNeidanOptionLevel(option) == level);
        CHECK(GetNeidanOptionLevelUpChance(option) == doctest::Approx(chance));
    }
    record.SetLevelUpResult({ false, true });
    CHECK(record.levelUpResult.Get() == "0,1");
}

TEST_CASE_FIXTURE(Hero, "Ten tries to an option, as far as the herbs go; then it starts again for nothing")
{
    using namespace NeidanUtils;
    const Option *option = MetaInfoManager::metaNeidanOptionInfos[0], *later = MetaInfoManager::metaNeidanOptionInfos[10];
    Give("item_neidanHerb", 1e6);
    CHECK(CanNeidanOptionLevelUp(option) == OptionCheck::Locked);
    NeidanLevelUp();
    CHECK(CanNeidanOptionLevelUp(later) == OptionCheck::Locked); // its neidan hasn't formed yet
    CHECK(NeidanOptionLevelUp(option));                          // the first try
    CHECK(CanNeidanOptionLevelReset(option) == OptionCheck::WrongTries);

    // Leaves exactly two and a half prices, so the batch makes two tries and is refused the third.
    Give("item_neidanHerb", 2.5 * GetNeidanOptionLevelUpPriceAmount(option) - Held("item_neidanHerb"));
    Tries tries = NeidanOptionLevelUpBatch(option, 10);
    CHECK(tries.made == 2);
    CHECK(tries.last == OptionCheck::TooDear);
    Give("item_neidanHerb", 1e6);
    tries = NeidanOptionLevelUpBatch(option, 10);
    // One try came first and two from the short batch, so of the ten asked for seven are left.
    // WrongTries then means that no try is left, while above it meant too few for a reset.
    CHECK(tries.made == 7);
    CHECK(CanNeidanOptionLevelUp(option) == OptionCheck::WrongTries);
    const double herbs = Held("item_neidanHerb");
    CHECK(NeidanOptionLevelReset(option));
    CHECK(Held("item_neidanHerb") == herbs);
    CHECK(GetNeidanOptionLevel(option) == 0);
}

// --- spirits ----------------------------------------------------------------------------------------------------------

namespace {
struct Spirit : Hero {
    static constexpr SpiritType type = SpiritType::Mountain;
    Spirit()
    {
        Give("item_spiritDew", 1e9);
        SpiritUtils::CreateMissingSlots(type);
    }
    static SpiritStatInfo& Slot(int slot) { return SpiritUtils::GetOrCreateSlotInfo(slot, type); }
    // Tries until the grade is reached, with failures on the way. The loop has no other end, so it
    // needs the large purse from the constructor.
    static void RaiseTo(int grade)
    {
        while (SpiritUtils::GetSpiritLevel(type) < grade)
            SpiritUtils::Try(type);
    }
};
}

TEST_CASE_FIXTURE(Hero, "What is drawn tells the rarity; the highest draw belongs to the last one")
{
    // The chances add up to limits at 50, 80, 95 and 100, and a value at a limit belongs to the
    // next rarity: 49 is 1, 50 is 2. 100 lies past the last range and still gives 4. Weights are
    // given for two rarities, so the third falls back to 1.
    MetaInfoManager::Load(
        { &MetaInfoManager::META_GAME_CONSTANT_INFO }, { { "GameConstantInfo", R"([{"spiritProbValues":"50,30,15,5","spiritGradeValues":"1,2"}])" } });
    struct {
        double value;
        int rarity;
    } cases[] = { { 0, 1 }, { 49, 1 }, { 50, 2 }, { 79, 2 }, { 80, 3 }, { 95, 4 }, { 100, 4 } };
    for (const auto& [value, rarity] : cases) {
        CAPTURE(value);
        CHECK(SpiritUtils::GetSpiritGradeByProbValue(value) == rarity);
    }
    CHECK(SpiritUtils::GetRandomSpiritProbMaxValue() == 100);
    CHECK(SpiritUtils::GetSpiritGradeWeight(2) == 2);
    CHECK(SpiritUtils::GetSpiritGradeWeight(3) == 1);
}

TEST_CASE_FIXTURE(Spirit, "A locked stat outlasts the failures, not the new grade")
{
    Slot(1).spiritStatLevel = 321;
    Slot(1).is_lock = true;
    int failures = 0;
    for (;;) {
        const double chance = SpiritUtils::GetGradeUpChance(type);
        const SpiritUtils::TryResult result = SpiritUtils::Try(type);
        // The result carries the failures before this try, so it is compared before the count goes
        // up.
        CHECK(result.failures == failures);
        if (result.isGradeUp)
            break;
        failures++;
        CHECK(SpiritUtils::GetGradeUpChance(type) > chance);
        CHECK(Slot(1).spiritStatLevel == 321);
        CHECK(Slot(0).spiritStatLevel > 0);
    }
    // Success starts over: the failures go back to 0, and the stat is cleared and unlocked
    // although it was locked.
    CHECK(SpiritUtils::GetSpiritLevel(type) == 2);
    CHECK(SpiritUtils::GetSpiritFailCount(type) == 0);
    CHECK(Slot(1).spiritStatLevel == 0);
    CHECK_FALSE(Slot(1).is_lock);
}

TEST_CASE_FIXTURE(Spirit, "At the last grade nothing is paid that can change nothing")
{
    int last = 1;
    while (!SpiritUtils::IsLastStatGrade(type, last))
        last++;
    RaiseTo(last);
    // No grade is left to reach, but unlocked stats can still be drawn anew.
    CHECK(SpiritUtils::CanTry(type) == SpiritUtils::TryCheck::Allowed);
    for (const auto* row : SpiritUtils::GetStatRows(type, last))
        Slot(row->slot).is_lock = true;
    CHECK(SpiritUtils::CanTry(type) == SpiritUtils::TryCheck::AllLocked);
    for (const auto* row : SpiritUtils::GetStatRows(type, last))
        Slot(row->slot).spiritStatLevel = static_cast<int>(SpiritUtils::GetRandomSpiritProbMaxValue());
    // The locks are still on, so a full set of stats is reported ahead of them.
    CHECK(SpiritUtils::CanTry(type) == SpiritUtils::TryCheck::Full);
}

TEST_CASE_FIXTURE(Spirit, "Dew is spent while that is likely to help, and brings about as much as he was told")
{
    GuideQuestUtils::AddGuideQuestReceive(ContentsLockUtils::GetCondition(SpiritUtils::GetLockId(type)));
    struct {
        int grade, drawn;
        double dew;
        bool helps;
    } cases[] = {
        { 1, 0, 20, true },
        { 6, 100, 140, true },
        { 8, 900, 160, false }, // a success would take the fine stats, and leave nothing to draw new ones
        { 8, 900, 1500, true },
        { 10, 600, 200, false },
        { 10, 600, 1500, true },
    };
    for (const auto& [grade, drawn, dew, helps] : cases) {
        CAPTURE(grade);
        CAPTURE(dew);
        // Sets one exact starting point: grade, no failures, equal locked stats and the purse of
        // the case. Each of the lives below begins from it, otherwise the luck of one would carry
        // over to the next.
        const auto begin = [&, grade = grade, drawn = drawn, dew = dew] {
            SpiritUtils::GetOrCreateLevelInfo(type).spiritLevel = grade;
            SpiritUtils::GetOrCreateLevelInfo(type).spiritFailCount = 0;
            for (const auto* row : SpiritUtils::GetStatRows(type, grade)) {
                Slot(row->slot).spiritLevel = grade;
                Slot(row->slot).spiritStatLevel = drawn;
                Slot(row->slot).is_lock = true; // as he had left them
            }
            Give("item_spiritDew", dew - Held("item_spiritDew"));
        };
        const auto strength = [] {
            PlayerStatUtils::ApplyTotalStats();
            return PlayerStatUtils::CombatPoint.ComputeValue();
        };
        begin();
        // strength() runs first, so the stats of this start are applied before ExpectGain is
        // asked. That returns a factor: 1.05 becomes a gain of 0.05.
        const double before = strength(), expected = SpiritUtils::ExpectGain(type) - 1;
        CHECK(SpiritUtils::FindToRaise().has_value() == helps);
        constexpr int lives = 100;
        double gain = 0;
        for (int i = 0; i < lives; i++) {
            begin();
            // Starts from -1 so that the habit gets at least one turn, and ends after a turn that
            // spends no dew. strength() is called here just to apply the stats before the habit
            // decides.
            for (double left = -1; left != Held("item_spiritDew");) {
                left = Held("item_spiritDew");
                strength();
                Habits::At(Habit::Spirit)();
            }
            gain += (strength() / before - 1) / lives;
        }
        // Luck remains in a mean of 100 lives, so it may lie between half and twice what was
        // promised. A gain of 0 passes the upper limit, but the lower one then demands that none
        // was expected.
        CHECK(gain >= expected / 2);
        CHECK((gain == 0 || gain <= 2 * expected));
    }
}

TEST_CASE_FIXTURE(Spirit, "A hold that ends by a question or an empty purse counts at once, and a yes is one try")
{
    auto& page = Show<SpiritCaseInitializer>("templates/mastery/SpiritPage");
    page.Init("");
    int stats = 0;
    Listen(EventName::RefreshStat, [&] { stats++; });
    // Presses the button without letting go, so the tries repeat as time is advanced.
    const auto hold = [&] { page.Object().GetInChildren<ConsecutiveButton>()->OnPointerDownEvent(); };
    const double price = SpiritUtils::FindMetaLevelInfo(type, 1)->priceValue;
    SpiritUtils::GetOrCreateLevelInfo(type).spiritFailCount = -100; // none of them succeeds

    const auto lockLegends = [] {
        for (const auto* row : SpiritUtils::GetStatRows(type, 1))
            Slot(row->slot).is_lock = true;
    };
    lockLegends();
    Give("item_spiritDew", 3 * price - Held("item_spiritDew"));
    hold();
    // One try has been paid by now and no refresh sent. Within another second the other two are
    // paid, and the empty purse ends the hold, which sends it.
    Advance(0.3);
    CHECK(Held("item_spiritDew") == 2 * price);
    CHECK(stats == 0);
    Advance(1);
    CHECK(Held("item_spiritDew") == 0);
    CHECK(stats > 0); // the finger is still down

    Give("item_spiritDew", 100 * price);
    // An unlocked stat this high makes the page ask before it tries. Nothing is paid until the
    // yes, which pays for one try and doesn't resume the hold.
    Slot(0).spiritStatLevel = 999;
    Slot(0).is_lock = false;
    hold();
    Advance(1);
    CHECK(Held("item_spiritDew") == 100 * price);
    auto* question = PopupManager::Instance()->FindPopup<YNPopup>();
    REQUIRE(question);
    question->OnClickConfirm();
    Advance(1);
    CHECK(Held("item_spiritDew") == 99 * price);
}

// --- origins ----------------------------------------------------------------------------------------------------------

TEST_CASE_FIXTURE(Hero, "A node is raised through its rarity and goes on from there when it awakens")
{
    using namespace OriginsUtils;
    const Node& node = *FindMetaNodeInfos(1).at(0);
    Give(node.priceItemId, 1e9);
    const int top = GetNodeMaxLevel(node);
    CHECK(GetNodeProgressRatio(node) == 0);
    while (!IsNodeMaxLevel(node))
        AddNodeLevel(node);
    CHECK(GetNodeLevel(1, node.id) == top);
    CHECK(GetNodeProgressRatio(node) == 1);
    const double worth = Stat("atkRate_origin");
    // Awakening keeps the level and lifts its limit. Progress counts within the new stretch: with
    // limits of 10 and 20, level 10 would read 0 and not one half.
    AddNodeAwakeLevel(node);
    CHECK(GetNodeLevel(1, node.id) == top);
    CHECK(GetNodeProgressRatio(node) == 0);
    CHECK(GetNodeMaxLevel(node) > top);
    CHECK(Stat("atkRate_origin") > worth);
    // Each awakening opens further levels, so the two kinds of raise take turns until the node is
    // complete.
    while (!IsNodeComplete(node))
        IsNodeMaxLevel(node) ? AddNodeAwakeLevel(node) : AddNodeLevel(node);
    CHECK(GetNodeAwakeLevel(1, node.id) == 7);
}

TEST_CASE_FIXTURE(Hero, "Every try to raise a panel puts its elements back to sleep; the next panel opens above the last level")
{
    using namespace OriginsUtils;
    for (int element = 1; element <= ElementCount; element++)
        Give(GetElementPriceItemId(element), 1e6);
    Give("item_originStone", 1e9);
    CHECK_FALSE(IsPanelOpen(2));
    bool hasFailed = false;
    // Reinforcing can fail; the cap of 1000 tries keeps the case from hanging if the level doesn't
    // reach its top.
    for (int tries = 0; !IsPanelMaxLevel(1) && tries < 1000; tries++) {
        const int level = GetLevel(1);
        const double chance = GetReinforceChance(1);
        for (int element = 1; element <= ElementCount; element++)
            WakeElement(1, element);
        // Waking can fail, so the bonus counts the elements that did wake and not ElementCount:
        // 0.5 with four awake at 0.05 each would give 0.7.
        CHECK(GetReinforceChance(1) == doctest::Approx(chance + CountElements(1, Awake) * FindPanelInForce(1)->nextLevelBonusRatio));
        // Holds whether element 3 woke or not, since a try counts either way until the panel is
        // reinforced.
        CHECK(CanWakeElement(1, 3) == WakeCheck::AlreadyTried);
        const bool isRaised = ReinforcePanel(1);
        hasFailed |= !isRaised;
        CHECK(GetLevel(1) == level + isRaised);
        CHECK(CountElements(1, Asleep) == ElementCount);
    }
    CHECK(hasFailed);
    CHECK(IsPanelOpen(2));
    CHECK(CanWakeElement(1, 1) == WakeCheck::Full);
}

TEST_CASE_FIXTURE(Hero, "While all elements wake one by one the panel can't be raised, and leaving ends it")
{
    using namespace OriginsUtils;
    OriginsPanelPopup::CreatePopup(1).Forget();
    Advance(0.5);
    auto* popup = PopupManager::Instance()->FindPopup<OriginsPanelPopup>();
    REQUIRE(popup);
    const auto& all = *popup->Object().FindChild("allActiveButton")->Get<UIButton>();
    CHECK(all.IsRefusing()); // he can't pay for any
    for (int element = 1; element <= ElementCount; element++)
        Give(GetElementPriceItemId(element), 1e6);
    Give("item_originStone", 1e9);
    popup->Refresh();
    CHECK_FALSE(all.IsRefusing());
    popup->OnClickAllActiveSlot();
    // One element is tried at once and one more each second, so 2.5 seconds cover three of the
    // seven.
    Advance(2.5);
    CHECK(CountElements(1, Asleep) == 4);
    popup->OnClickReinforcePanel();
    CHECK_FALSE(PopupManager::Instance()->IsOnPopup<YNPopup>());
    PopupManager::Instance()->HidePopup(popup);
    Advance(5);
    CHECK(CountElements(1, Asleep) == 4);

    // popup still points at the one found first, so this counts on the manager showing the same
    // object again.
    OriginsPanelPopup::CreatePopup(1).Forget();
    Advance(0.5);
    popup->OnClickAllActiveSlot();
    // Four are left: tries at 0, 1, 2 and 3 seconds are done by 3.1.
    Advance(3.1);
    CHECK(CountElements(1, Asleep) == 0);
    popup->OnClickReinforcePanel(); // as soon as the last one is tried
    CHECK(PopupManager::Instance()->IsOnPopup<YNPopup>());
}

TEST_CASE_FIXTURE(Hero, "Whoever wakes all elements doesn't wait for those that he can't pay for")
{
    using namespace OriginsUtils;
    Give(GetElementPriceItemId(2), 1e6);
    Give("item_originStone", 1e9);
    OriginsPanelPopup::CreatePopup(1).Forget();
    Advance(0.5);
    auto* popup = PopupManager::Instance()->FindPopup<OriginsPanelPopup>();
    popup->OnClickAllActiveSlot();
    // No time has been advanced, so the one element he can pay for was tried at once. The other
    // six stay asleep and don't hold up the question.
    CHECK(CountElements(1, Asleep) == 6);
    popup->OnClickReinforcePanel();
    CHECK(PopupManager::Instance()->IsOnPopup<YNPopup>());
}

TEST_CASE_FIXTURE(Hero, "A panel whose first level has no row shows its own name, not what stood there before")
{
    // The table has a row for level 1 only, while the panel is at level 0. The name is taken from
    // that row, but its stat isn't shown, as it hasn't been earned yet.
    MetaInfoManager::Load({ &MetaInfoManager::META_ORIGINS_PANEL_INFO },
        { { "OriginsPanelInfo",
            R"([{"panelType":1,"panelLevel":1,"panelName":"originsPanel_2_name","panelStatIds":"hpAndHealRate_origin","panelStatValues":"0.5"}])" } });
    Show<OriginsCaseInitializer>("templates/mastery/OriginsPage").Init("");
    RunFrame();
    CHECK(Read("panelTitleText") == "Lv.0 " + LocalUtils::GetLocalText("originsPanel_2_name"));
    CHECK(Read("panelStatText") == "");
}

// --- the pointer ------------------------------------------------------------------------------------------------------

namespace {
// He taps where the pointer stands, until it leaves the page.
struct Led : FakeServer { // which lets him into the pages
    Led() { BeginAsGuest(); }
    // Marks one guide quest after another as received until the page is unlocked, the current
    // quest is about clearing stages and AreQuestsClose is false. quest is captured by reference,
    // so isReady sees the new one each round.
    void Open(CharacterTrainingType tab, const char* content)
    {
        GuideQuestUtils::RefreshCurrentQuestInfo();
        const auto* quest = GuideQuestUtils::GetCurrentQuestInfo();
        const auto isReady = [&] { return ContentsLockUtils::CanEnterContents(content) && quest->questType == GuideQuestType::stageClear; };
        for (; !isReady() || GuideQuestUtils::AreQuestsClose(); quest = GuideQuestUtils::GetCurrentQuestInfo()) // else he leaves what brings little
            GuideQuestUtils::AddGuideQuestReceive(quest->id);
        CharacterTrainingPopup::CreatePopup(tab).Forget();
    }
    // Returns true when the pointer is gone or leads to another tab, and false if it still leads
    // on after 200 taps, so a pointer that goes in circles fails the case. before is called ahead
    // of each tap and sees the state as it was when the pointer chose.
    bool Follow(const std::function<void(const std::string& place)>& before = [](const std::string&) {})
    {
        for (int taps = 0; taps < 200; taps++) {
            std::string window, place;
            Vec2 at;
            // Waits briefly first, and 8 seconds more only if nothing is pointed at, which is
            // enough for seven elements a second apart.
            for (const double patience : { 0.7, 8.0 }) // elements wake one by one
                if (place.empty()) {
                    Advance(patience);
                    // The command's words are read as position, window and place; place stays
                    // empty if there are fewer.
                    std::istringstream(DeveloperCommand::Run("pointer")) >> at.x >> at.y >> window >> place;
                }
            if (place.empty() || place == "Tab" || place == "moreLeft") // towards another tab
                return true;
            before(place);
            robot.TapAt(at);
            Advance(0.2);
            if (PopupManager::Instance()->IsOnPopup<YNPopup>())
                Tap("yesText");
        }
        return false;
    }
};
}

TEST_CASE_FIXTURE(Led, "The pointer leads to tries while they are likely to help, and first to the locks")
{
    using namespace SpiritUtils;
    constexpr SpiritType type = SpiritType::Mountain;
    Hero::Give("item_spiritDew", 700);
    Open(CharacterTrainingType::Spirit, "CharacterTraining_Spirits");
    int locked = 0;
    CHECK(Follow([&](const std::string& place) {
        const auto rows = GetStatRows(type, GetSpiritLevel(type));
        // A slot whose lock differs from what should be kept is put right first; once they agree,
        // the pointer goes to the try button.
        const bool isLockNext = std::ranges::any_of(rows, [](const auto* row) { return IsLocked(type, row->slot) != IsToKeep(type, row->slot); });
        CHECK(place == (isLockNext ? "RoundButton" : "levelUpButton"));
        locked += isLockNext;
    }));
    CHECK(locked > 0);
    CHECK(GetSpiritLevel(type) >= 4);
    // The pointer may stop with some dew left, but with less than three tries' worth.
    CHECK(Hero::Held("item_spiritDew") < 3 * FindMetaLevelInfo(type, GetSpiritLevel(type))->priceValue);
}

TEST_CASE_FIXTURE(Led, "The pointer leads through a panel's elements and then from node to node, until no stones are left")
{
    using namespace OriginsUtils;
    for (int element = 1; element <= ElementCount; element++)
        Hero::Give(GetElementPriceItemId(element), 30);
    Hero::Give("item_originStone", 500);
    Open(CharacterTrainingType::Origins, "CharacterTraining_Origins");
    CHECK(Follow());
    CHECK(GetLevel(1) > 0);
    CHECK(GetNodeAwakeLevel(1, 1) > 0);
    // The stones must be used up as far as they go: no node that could still be raised may be left
    // when the pointer leaves.
    CHECK_FALSE(FindNodeToRaise());
}

TEST_CASE_FIXTURE(Led, "Origin stones go into strength, however far that has grown; nodes that bring goods get what is left")
{
    using namespace OriginsUtils;
    GetOrCreateInfo(1).panel_level = 5;
    const auto bringsGoods = [](const Node* node) { return node->id == 6 || node->id == 7; };
    const Node* any = nullptr;
    for (const Node* node : FindOpenNodes())
        if (!bringsGoods(node)) {
            GetOrCreateNodeInfo(1, node->id).node_level = 10;
            GetOrCreateNodeInfo(1, node->id).awake_level = 1;
            any = node;
        }
    REQUIRE(any);
    // Enough for one more level of a strength node and 2 stones over. Strength has to be chosen
    // although it has been raised far already; once it is paid, what is left goes to a node for
    // goods.
    Hero::Give("item_originStone", ComputeRequirePrice(*any) + 2);
    REQUIRE(FindNodeToRaise());
    CHECK_FALSE(bringsGoods(FindNodeToRaise()));
    AddNodeLevel(*FindNodeToRaise());
    REQUIRE(FindNodeToRaise());
    CHECK(bringsGoods(FindNodeToRaise()));
}

#include "battle/EnemyUtils.h"
#include "battle/PlayerStatUtils.h"
#include "data/GlobalValueUtils.h"
#include "data/MetaInfoManager.h"
#include "dungeons/PlayerPresetInfo.h"
#include "engine/DeveloperCommand.h"
#include "player/BoxUtils.h"
#include "player/ItemInfo.h"
#include "player/ItemUtils.h"
#include "player/PlayerInfo.h"
#include "player/PlayerUtils.h"
#include "tests/TestGame.h"

namespace {
struct Bag : TestGame {
    PlayerInfo& player = PlayerUtils::PlayWithoutAccount();
    Bag() { MetaInfoManager::LoadContent(); }
};
struct Gained {
    Name id;
    double amount = 0;
};
}

TEST_CASE_FIXTURE(Bag, "Gains of gold grow by the hero's rate, and everybody hears what came")
{
    Gained gained;
    EventUtils::AddEventListener(EventName::ItemGain, Handler<Name, double>([&](Name id, double amount) { gained = { id, amount }; }));
    DeveloperCommand::Run("stat gainBonusRate_gold 0.5");
    PlayerStatUtils::SetTotalStatsDirty();
    CHECK(ItemUtils::AddItemWithEvent("item_gold", 100) == 150);
    CHECK(gained.amount == 150);
    CHECK(ItemUtils::AddItemWithEvent("item_gold", -40) == -40); // a price isn't changed
    CHECK(ItemUtils::GetItemAmount("item_gold") == 110);

    // A gain goes with the next save that has another reason; a price must go with what was bought for it.
    player.isChangedValue = false;
    ItemUtils::AddItemWithEvent("item_gold", 100);
    CHECK_FALSE(player.isChangedValue);
    ItemUtils::AddItemWithEvent("item_gold", -1);
    CHECK(player.isChangedValue);
}

TEST_CASE_FIXTURE(Bag, "Whoever asks a question learns on whose amounts its answer depends, also on those of the questions within")
{
    std::vector<Name> within;
    const std::vector<Name> asked = ItemUtils::FindAskedBy([&] {
        ItemUtils::HasItem("item_gold");
        within = ItemUtils::FindAskedBy([] { ItemUtils::HasItem("item_dia", 5), ItemUtils::HasItem("item_dia"); });
        ItemUtils::GetItemAmount("weapon_1");
    });
    CHECK(within == std::vector<Name>{ "item_dia" });
    CHECK(asked == std::vector<Name>{ "item_gold", "item_dia", "weapon_1" });
}

TEST_CASE_FIXTURE(Bag, "What is supposed within another supposition adds to it, and leaves it as it was")
{
    const auto gold = [] { return ItemUtils::GetItemAmount("item_gold"); };
    {
        const ItemUtils::Supposed outer({ { "item_gold", 100 } });
        {
            const ItemUtils::Supposed inner({ { "item_gold", 20 } });
            CHECK(gold() == 120);
        }
        CHECK(gold() == 100);
    }
    CHECK(gold() == 0);
}

TEST_CASE_FIXTURE(Bag, "Every kind of thing has a name and a picture; what nobody knows isn't there")
{
    for (const char* id : { "item_gold", "activeSkill_1", "passiveSkill_1", "pet_1", "altar_1", "weapon_1", "Title_Start", "item_goldBox" }) {
        CAPTURE(id);
        const MetaImageInfo* row = ItemUtils::FindImageInfo(id);
        CHECK((row && row->dataId == id && row->imgPath));
    }
    CHECK(ItemUtils::AddItemWithEvent("no_such_thing", 5) == 5);
    CHECK(ItemUtils::GetItemAmount("no_such_thing") == 0);
    CHECK(ItemUtils::GetItemRarityType("") == RarityType::Common);
}

TEST_CASE_FIXTURE(Bag, "Boxes hold what their chances say, and a stage box what the highest stage is worth")
{
    MetaBoxInfo box;
    box.itemIds = { "item_gold", "item_dia", "item_gold" };
    box.itemAmounts = { 3, 5, 3 };
    box.itemRatios = { 0.25f, 0.5f, 0.25f };
    const ItemAmounts found = BoxUtils::OpenBox(&box, 1000);
    REQUIRE(found.size() == 2);
    for (const ItemAmount& item : found)
        CHECK(item.amount == doctest::Approx(item.itemId == "item_gold" ? 1500 : 2500).epsilon(0.15));
    CHECK(BoxUtils::OpenBox(&box, 0).empty());
    CHECK(BoxUtils::OpenBox(nullptr, 5).empty());

    player.currentHighLevel = 30;
    const MetaEnemyInfo enemy = EnemyUtils::FindEnemyInfo(30);
    const std::size_t gold = std::ranges::find(enemy.dropItemIds, Name("item_gold")) - enemy.dropItemIds.begin();
    const MetaBoxInfo* stageBox = BoxUtils::FindBoxInfo("item_goldBox");
    const ItemAmounts worth = BoxUtils::OpenBox(stageBox, 2);
    REQUIRE(worth.size() == 1);
    CHECK(worth[0].amount == doctest::Approx(2 * stageBox->itemAmounts[0] * enemy.dropItemMinAmounts[gold] * enemy.dropItemRatios[gold]));
}

TEST_CASE_FIXTURE(Bag, "Levels follow the experience gained, and what comes beyond the highest is counted apart")
{
    const double second = PlayerUtils::GetExpSumValue(2), last = PlayerUtils::GetExpSumValue(PlayerUtils::MaxLevel);
    struct {
        double exp;
        int level;
    } cases[] = {
        { -1, 1 },
        { 0, 1 },
        { second * 0.999, 1 },
        { second, 2 },
        { last * 0.999999, PlayerUtils::MaxLevel - 1 },
        { last, PlayerUtils::MaxLevel },
        { last * 10, PlayerUtils::MaxLevel },
    };
    for (const auto& [exp, level] : cases) {
        CAPTURE(exp);
        CHECK(PlayerUtils::ComputeLevel(exp) == level);
        player.exp = exp;
        CHECK(PlayerUtils::ComputeLevel() == level);
    }
    player.exp = 0;
    int rises = 0;
    Listen(EventName::LevelUp, [&] { rises++; });
    PlayerUtils::AddExp(PlayerUtils::GetExpSumValue(5));
    RunFrame();
    CHECK(rises == 1); // however many levels
    CHECK(player.level == 5);
    CHECK(PlayerUtils::ComputeCurrentExp() == 0);

    player.exp = last;
    PlayerUtils::AddExp(7);
    CHECK(player.exp == last);
    CHECK(ItemUtils::GetItemAmount("item_extendExp") == 7);
}

TEST_CASE_FIXTURE(Bag, "A preset counts where it is meant for, while it is switched on")
{
    player.currentTacticsPreset = 2;
    PlayerUtils::SetPlayerPresetInfo(PlayerUtils::StageChallengePresetIndex, 3, 0);
    PlayerPresetInfo& challenge = PlayerUtils::GetPlayerPresetInfo(PlayerUtils::StageChallengePresetIndex);
    PlayerUtils::GetPlayerPresetInfo(10001).is_on = 1;
    struct {
        int contents;
        int isOn;
        int preset, options;
    } cases[] = {
        { -1, 1, 2, 1 },
        { PlayerUtils::StageChallengePresetIndex, 0, 2, 1 },
        { PlayerUtils::StageChallengePresetIndex, 1, 100, 3 },
        { 1, 0, 10001, 1 },
        { 2, 0, 2, 1 },
    };
    for (const auto& [contents, isOn, preset, options] : cases) {
        CAPTURE(contents);
        State<GlobalValues>()._curContentsId = contents;
        challenge.is_on = isOn;
        CHECK(PlayerUtils::GetCurrentPresetId() == preset);
        CHECK(PlayerUtils::GetContentsOptionPresetId() == options);
    }
    PlayerUtils::SetContentsOptionPresetId(4);
    CHECK(player.selectContentsOptionPreset == 1);
}

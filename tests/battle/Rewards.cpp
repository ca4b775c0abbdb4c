#include "battle/EnemyUtils.h"
#include "battle/EnemyWorth.h"
#include "battle/KillReward.h"
#include "battle/OfflineRewardPopup.h"
#include "battle/StageMovePopup.h"
#include "data/GameConstantUtils.h"
#include "framework/GameUtils.h"
#include "player/ItemUtils.h"
#include "tests/battle/TestRoad.h"
#include <algorithm>

static double AmountOf(const OfflineReward& reward, Name itemId)
{
    const auto found = std::ranges::find(reward.itemIds, itemId);
    return found == reward.itemIds.end() ? 0 : reward.amounts[found - reward.itemIds.begin()];
}

TEST_CASE("What falls grows by the hero's bonuses, on the field, in the preview and while he is away; what nobody keeps never falls")
{
    TestRoad game;
    const Name found = "item_offeringEnhance";
    MetaEnemyInfo row;
    row.hp = 1;
    for (const Name item : { found, Name("weapon_of_nobody") }) {
        row.dropItemIds.push_back(item);
        row.dropItemMinAmounts.push_back(10);
        row.dropItemMaxAmounts.push_back(10);
        row.dropItemRatios.push_back(1);
    }
    game.SetStat("gainBonusRate_offeringEnhance_equipOwn", 0.5);
    const auto drops = EnemyWorth::DropsOf(row);
    REQUIRE(drops.size() == 1);
    CHECK(drops[0].Least() == 15);
    CHECK(drops[0].Average() == 15);

    game.Start();
    const double before = ItemUtils::GetItemAmount(found);
    EnemyControllerBase& foe = *EnemyGenerator::GetEnemyList().front();
    foe.metaEnemyInfo = std::make_shared<const MetaEnemyInfo>(row);
    KillReward::Pay(foe);
    CHECK(ItemUtils::GetItemAmount(found) - before == 15);
}

TEST_CASE("Time away counts in whole minutes, from the least to the most that the game allows")
{
    TestRoad game;
    const MetaEnemyInfo enemy = EnemyUtils::FindEnemyInfo(1);
    constexpr auto minute = TimeSpan::minute, second = TimeSpan::second;
    struct {
        std::int64_t away;
        int minutes;
        const char* text;
    } cases[] = {
        { 10 * minute - second, 0, "00:00:00" },
        { 10 * minute, 10, "00:10:00" },
        { 11 * minute + 59 * second, 11, "00:11:00" },
        { 100 * 60 * minute, 720, "12:00:00" },
    };
    for (const auto& [away, minutes, text] : cases) {
        CAPTURE(text);
        const double kills = minutes * GameConstantUtils::ConstantInfo().offlineMinutePerKill;
        const OfflineReward reward = OfflineReward::Compute({ away });
        CHECK(reward.TimeText() == text);
        CHECK(AmountOf(reward, "item_exp") == doctest::Approx(kills * enemy.exp));
        CHECK(AmountOf(reward, "item_gold") == doctest::Approx(std::floor(kills * enemy.dropItemMinAmounts[0])));
    }
    CHECK(OfflineReward{ .away = { 25 * TimeSpan::hour } }.TimeText() == "25:00:00");
}

TEST_CASE("The reward of an absence is granted once when it is shown")
{
    TestRoad game;
    GameUtils::SetServerTime(DateTime::Of(2025, 6, 2));
    game.Player().lastSaveTime = DateTime::Of(2025, 6, 1, 16);
    GameTime::SetScale(0); // a message has just come up
    OfflineRewardPopup::CreatePopup().Forget();
    game.RunFrame();
    CHECK(game.Read("timeText") == "08:00:00");
    const double gold = ItemUtils::GetItemAmount("item_gold");
    CHECK(gold > 0);
    CHECK(game.Player().lastSaveTime.Get() >= DateTime::Of(2025, 6, 2)); // from which the next absence counts
    game.Tap("cancelButton");
    CHECK(ItemUtils::GetItemAmount("item_gold") == gold);
    CHECK(!PopupManager::Instance()->IsOnPopup<OfflineRewardPopup>());
}

TEST_CASE("The selector shows no stage that the player hasn't reached")
{
    TestRoad game;
    game.Player().currentHighLevel = 27;
    game.Start();
    StageMovePopup::CreatePopup(27).Forget();
    auto* popup = PopupManager::Instance()->FindPopup<StageMovePopup>();
    REQUIRE(popup);
    struct {
        int step;
        const char* stage;
    } steps[] = { { 10, "7" }, { -1, "6" }, { -10, "1" }, { 1, "2" } };
    for (const auto& [step, stage] : steps) {
        popup->SetStage(step);
        CHECK(game.Read("stageText") == stage);
    }
    game.Advance(0.5);
    game.Tap("saveBtn");
    CHECK(game.Player().savedStageLevel == 22);
    game.Tap("enterButton");
    game.UntilFight(StageManager::Type::Stage);
    CHECK(game.Player().currentStageLevel == 22);
    CHECK(!GlobalValueUtils::IsStageBreak()); // a stage behind him repeats
}

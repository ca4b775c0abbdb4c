#include "battle/EffectUtils.h"
#include "battle/EnemyUtils.h"
#include "battle/MapUtils.h"
#include "dungeons/ContentsFailPopup.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "engine/MapView.h"
#include "framework/FadePopup.h"
#include "framework/LocalUtils.h"
#include "framework/SettingUtils.h"
#include "framework/ToastPopup.h"
#include "hud/ContentsPanel.h"
#include "hud/MainUI_StageInfoPopup.h"
#include "tactics/TacticsPopup.h"
#include "tests/battle/TestRoad.h"

using Type = StageManager::Type;

TEST_CASE("The road is laid out from its rows, and its ends stand for all beyond")
{
    TestGame game;
    MetaInfoManager::Load({ &MetaInfoManager::META_STAGE_GENERATOR_INFO },
        { { "StageGeneratorInfo", R"([{"chapterMargin":10,"chapterCount":2,"bossTimeLimit":30},{"chapterMargin":20,"chapterCount":1,"bossTimeLimit":40}])" } });
    struct {
        int level;
        const char* text;
        float limit;
    } cases[] = {
        { -5, "1-1", 30 },
        { 1, "1-1", 30 },
        { 10, "1-10", 30 },
        { 11, "2-1", 30 },
        { 21, "3-1", 40 },
        { 40, "3-20", 40 },
        { 41, "3-20", 40 },
    };
    for (const auto& [level, text, limit] : cases) {
        CAPTURE(level);
        CHECK(StageUtils::GetStageSimpleString(level) == text);
        CHECK(StageUtils::GetMetaStageInfo(level)->BossTimeLimit() == limit);
    }
    CHECK(StageUtils::GetMetaStageInfos(2).size() == 10);
    CHECK(StageUtils::GetMetaStageInfos(0).size() == 20); // those of the last chapter
}

TEST_CASE("Each level's enemy grows out of the one before, with the rule that holds there")
{
    TestGame game;
    MetaInfoManager::Load({ &MetaInfoManager::META_STAGE_ENEMY_INFO }, { { "StageEnemyInfo", R"([
        {"stat_type":"atk","stage":3,"base_value":10,"bottom":1,"fixBottom":5},
        {"stat_type":"atk","stage":1,"base_value":10,"bottom":2,"fixBottom":0},
        {"stat_type":"item","itemId":"item_gold","stage":2,"base_value":7,"bottom":1,"fixBottom":1,"dropRatio":0.5},
        {"stat_type":"weapon","itemId":"weapon_1","stage":1,"dropMinAmount":1,"dropMaxAmount":2,"dropRatio":0.1},
        {"stat_type":"weapon","itemId":"weapon_2","stage":4,"dropMinAmount":1,"dropMaxAmount":2,"dropRatio":0.1}])" } });
    MetaEnemyInfo fifth = EnemyUtils::FindEnemyInfo(5);
    const MetaEnemyInfo first = EnemyUtils::FindEnemyInfo(1);
    CHECK(first.atk == 20);
    CHECK(first.dropItemIds == std::vector<Name>{ "weapon_1" });
    CHECK(fifth.atk == 55); // 20, 40, then 5 more each time
    CHECK(fifth.dropItemIds == std::vector<Name>{ "item_gold", "weapon_2" });
    CHECK(fifth.dropItemMinAmounts == std::vector<double>{ 11, 1 });
    fifth.atk = 0; // a copy
    CHECK(EnemyUtils::FindEnemyInfo(5).atk == 55);
}

TEST_CASE("Each time the road comes to a place it lies there in another light, until all begins anew")
{
    TestRoad game;
    const auto shadow = [](int level) {
        MapUtils::ChangeMapFromStage(level);
        return MapView::Shadow();
    };
    const Color day = shadow(1), evening = shadow(141);
    CHECK(evening != day);
    CHECK(shadow(20) == day);
    CHECK(shadow(160) == evening);
    CHECK(shadow(561) == day);
    shadow(141);
    MapUtils::ChangeMap("road"); // a dungeon there
    CHECK(MapView::Shadow() == day);
}

TEST_CASE("Enough kills bring the boss, his death the next stage")
{
    TestRoad game;
    game.Start();
    CHECK(game.Fight().GetEnemyList().size() == 9);
    const int needed = game.Fight().NeededKillCount();
    game.UntilFight(Type::Boss);
    CHECK(needed == 18);
    CHECK(game.Player().gold >= needed * 9.0);
    CHECK(PopupManager::Instance()->IsOnPopup<MainUI_ContentsInfoPopup>());
    CHECK(!PopupManager::Instance()->IsOnPopup<MainUI_StageInfoPopup>());
    REQUIRE(game.Fight().Boss());
    CHECK(game.Fight().GetEnemyList().size() == 1);

    game.UntilFight(Type::Stage);
    CHECK(game.Player().currentHighLevel == 2);
    CHECK(game.Player().currentStageLevel == 2);
    CHECK(game.Fight().GetEnemyList().size() == 9);
    CHECK(!PopupManager::Instance()->IsOnPopup<FadePopup>());
}

TEST_CASE("Of one fight's effects only what follows a fighter is seen in the next")
{
    TestRoad game;
    game.Start();
    game.UntilFight(Type::Stage);
    const BattleEffect* burst = EffectUtils::Show("figures/effects/hit", { 50, 50 });
    const BattleEffect* worn = EffectUtils::ShowOn(*State<PlayerValues>().playerController, "figures/effects/level_up");
    REQUIRE((burst && worn));
    game.Stages().ChangeCurrentStage({ .isFade = false });
    CHECK(!burst->Object().IsActive());
    CHECK(worn->Object().IsActive());
}

TEST_CASE("A boss who outlasts the hero is tried again when the player wants it")
{
    TestRoad game;
    game.Start();
    game.UntilFight(Type::Boss);
    game.SetStat("atk", 0.001);
    game.UntilFight(Type::Stage);
    CHECK(game.Player().currentStageLevel == 1);
    CHECK(!GlobalValueUtils::IsStageBreak());

    game.SetStat("atk", 400);
    game.Until([] { return !PopupManager::Instance()->IsOnPopup<ContentsFailPopup>(); }); // it goes by itself
    game.Until([&] { return game.Fight().KillCount() > game.Fight().NeededKillCount(); });
    CHECK(game.Stages().CurrentStageType() == Type::Stage);
    game.Tap("_repeatButton");
    game.UntilFight(Type::Boss);
}

TEST_CASE("Who falls on the road goes back by a stage, if he has chosen so")
{
    for (const bool isDown : { true, false }) {
        CAPTURE(isDown);
        TestRoad game;
        State<SettingUtils>().stageDownOn = isDown;
        game.Player().currentStageLevel = game.Player().currentHighLevel = 3;
        game.Start();
        game.SetStat("hp", 1);
        game.SetStat("atk", 0.001);
        PlayerUtils::ResetMaxAndHP();
        game.Until([&] { return game.Stages().IsChangingStage(); });
        game.UntilFight(Type::Stage);
        CHECK(game.Player().currentStageLevel == (isDown ? 2 : 3));
        CHECK(State<PlayerValues>().Hp > 0);
        CHECK(!State<PlayerValues>().playerController->GetIsDeath());
    }
}

TEST_CASE("Who falls back reads where to; who was on a page meanwhile reads it once, when he looks at the road again")
{
    TestRoad game;
    const auto told = [] {
        const auto* toast = PopupManager::Instance()->IsOnPopup<ToastPopup>() ? PopupManager::Instance()->FindPopup<ToastPopup>() : nullptr;
        return toast ? toast->Object().GetInChildren<Label>()->Text() : "";
    };
    const auto fall = [&game] {
        game.Stages().FailStage({ .isStageDown = true, .isPlayerDead = true });
        game.UntilFight(StageManager::Type::Stage);
    };
    game.Player().currentStageLevel = game.Player().currentHighLevel = 9;
    game.Start();
    game.UntilFight(StageManager::Type::Stage);
    fall();
    CHECK(told() == Format(Text("stageClear_fail"), "1-8"));
    game.Advance(4);

    TacticsPopup::CreatePopup().Forget();
    fall();
    fall();
    CHECK(told().empty());
    PopupManager::Instance()->HidePopup<TacticsPopup>();
    game.Advance(0.1);
    CHECK(told() == Format(Text("stageClear_fail"), "1-6"));
    game.Advance(4);
    CHECK(told().empty());
}

TEST_CASE("After the last stage's boss that stage stays the highest")
{
    TestRoad game;
    const int last = StageUtils::GetMetaStageInfo(1000000)->_level;
    game.Player().currentStageLevel = game.Player().currentHighLevel = last;
    game.Stages().ClearStage();
    CHECK(game.Player().currentHighLevel == last);
    game.UntilFight(Type::Stage);
    CHECK(game.Player().currentStageLevel == last);
}

TEST_CASE("Of changes in quick succession the last one counts, and the screen is clear afterwards")
{
    for (const double apart : { 0.0, 0.1, 0.35, 0.5 }) {
        CAPTURE(apart);
        TestRoad game;
        game.Player().currentHighLevel = 10;
        game.Start();
        for (const int level : { 4, 6, 8 }) {
            game.Stages().ChangeStage(level);
            game.Advance(apart);
        }
        game.UntilFight(Type::Stage);
        game.Advance(1);
        CHECK(game.Player().currentStageLevel == 8);
        CHECK(!PopupManager::Instance()->IsOnPopup<FadePopup>());
        CHECK(State<Scene>().FindAll<EnemyGenerator>().size() == 1);
        CHECK(game.Fight().GetEnemyList().size() <= 9); // nobody is left of the other fights
    }
}

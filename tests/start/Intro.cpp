#include "battle/EnemyControllerBase.h"
#include "battle/PlayerController.h"
#include "data/GlobalValueUtils.h"
#include "data/MetaInfoManager.h"
#include "engine/Scene.h"
#include "player/PlayerInfo.h"
#include "player/PlayerUtils.h"
#include "start/GameStart.h"
#include "start/IntroLayer.h"
#include "start/LoadingLayer.h"
#include "start/PrologueLayer.h"
#include "tests/TestGame.h"

namespace {
struct Starts {
    int count = 0;
    double at = 0;
};
Task<> CountStart()
{
    State<Starts>().count++;
    State<Starts>().at = GameTime::RealSeconds();
    co_await GameTime::Delay(0.2);
    LayerManager::Instance()->RemoveCurrentLayer();
}
// The game's start is taken over while it lives.
struct CountedStart {
    StartSteps::Operation layer = StartSteps::At(StartStep::MainLayer), stage = StartSteps::At(StartStep::Stage);
    CountedStart() { Set(&CountStart, nullptr); }
    ~CountedStart() { Set(layer, stage); }
    static void Set(StartSteps::Operation layer, StartSteps::Operation stage)
    {
        StartSteps::Fill(StartStep::MainLayer, layer);
        StartSteps::Fill(StartStep::Stage, stage);
    }
};
struct NewPlayer : TestGame {
    CountedStart start;
    NewPlayer()
    {
        MetaInfoManager::LoadContent();
        GlobalValueUtils::Init();
        Assets::Load<Template>("templates/scene/Game")->Model().Copy(nullptr);
        PlayerUtils::PlayWithoutAccount().isPrologue = false;
    }
};
int StagedEnemies() { return static_cast<int>(State<Scene>().FindAll<EnemyControllerBase>().size()); }
}

TEST_CASE_FIXTURE(NewPlayer, "A tap turns a page once it has been seen for half a second, and the third page leads to the intro")
{
    PrologueLayer::ChangeLayer().Forget();
    const auto words = [&] { return Read("wordsText"); };
    const std::string first = words();
    Advance(0.3);
    Tap("btn");
    CHECK(words() == first);
    Advance(0.3);
    Tap("btn");
    const std::string second = words();
    CHECK(second != first);
    Advance(0.6);
    Tap("btn");
    CHECK(words() != second);
    CHECK(words() != first);
    Advance(0.6);
    PrologueLayer* prologue = State<Scene>().Find<PrologueLayer>();
    for (int i = 0; i < 5; i++)
        prologue->OnClickNext();
    Advance(1);
    CHECK(State<Scene>().FindAll<IntroLayer>().size() == 1);
    CHECK(StagedEnemies() == 3);
}

TEST_CASE_FIXTURE(NewPlayer, "In the intro the hero stands before the three enemies, not among them")
{
    IntroLayer::ChangeLayer().Forget();
    Advance(2);
    const float hero = State<PlayerValues>().playerController->Object().FindChild("body")->Position().x;
    for (const EnemyControllerBase* enemy : State<Scene>().FindAll<EnemyControllerBase>())
        CHECK(enemy->Object().Position().x - hero > 1.5f);
}

TEST_CASE("Whatever is tapped in the intro, the game starts once and nothing of the intro stays")
{
    struct {
        std::string what;
        double firstTap, between;
        const char* taps;
        double loading, earliestStart;
    } cases[] = {
        { "nothing", 0, 0, "", 0, 11.5 },
        { "next, quickly and often", 1.1, 0.12, "nnnnnnnnnnnnnnnn", 0, 1.8 },
        { "next, more quickly than a line may follow", 1.1, 0.02, "nnnnnnnnnnnnnnnnnnnnnnnnnnnnnnnnnnnnnnnnnn", 0, 1.7 },
        { "next while the first balloon opens: one line is left out, no more", 1.3, 0, "n", 0.5, 9.8 },
        { "skip in the first second", 0.3, 0, "s", 0, 0.6 },
        { "skip twice, before the curtain is there", 0.5, 0.05, "ss", 0.4, 0.9 },
        { "skip while a balloon opens", 1.2, 0, "s", 0.9, 1.5 },
        { "next, then skip, then both", 4, 0.11, "nsnsns", 0.2, 4.5 },
    };
    for (const auto& [what, firstTap, between, taps, loading, earliestStart] : cases) {
        CAPTURE(what);
        NewPlayer game;
        IntroLayer::ChangeLayer().Forget();
        const Ref<IntroLayer> layer = State<Scene>().Find<IntroLayer>();
        CHECK(StagedEnemies() == 3);
        Assets::SetDelay(loading);
        game.Advance(firstTap);
        for (const char* tap = taps; *tap; tap++) {
            if (layer) // also where a cover would hold the finger back
                *tap == 'n' ? layer->ClickNextButton() : layer->ClickSkipButton();
            game.Advance(between);
        }
        game.Advance(16);
        Assets::SetDelay(0);
        CHECK(State<Starts>().count == 1);
        CHECK(State<Starts>().at > earliestStart);
        CHECK(PlayerUtils::IsPrologueClear());
        CHECK_FALSE(PopupManager::Instance()->IsOnPopup<DialogBoxPopup>());
        CHECK(StagedEnemies() == 0);
        CHECK(State<PlayerValues>().playerController->IsOn());
    }
}

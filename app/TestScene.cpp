#include "app/TestScene.h"
#include "app/SampleTables.h"
#include "battle/EnemyControllerBase.h"
#include "battle/PlayerController.h"
#include "battle/PlayerSpawn.h"
#include "battle/PlayerStatUtils.h"
#include "engine/Canvas.h"
#include "engine/DeveloperCommand.h"
#include "engine/Joystick.h"
#include "engine/MapView.h"
#include "engine/Scene.h"
#include "engine/Task.h"
#include "engine/Template.h"
#include "player/PlayerUtils.h"

static constexpr const char* scenePath = "templates/test/TestScene";
static const NeededTemplates templates{ [] { return std::vector{ NeededTemplate::With<MapView>(scenePath) }; } };
static const DeveloperCommand testScene{ "testscene", "[MAP]: a hero among foes, to try things out", [](const Arguments& arguments) {
    StartTestScene();
    if (arguments.Count())
        State<Scene>().Find<MapView>()->SetMap("maps/" + arguments.Text(0));
} };

// New ones come as long as the hero lives.
static Task<> SendFoes()
{
    while (State<PlayerValues>().playerController) {
        if (State<EnemyField>().enemies.size() < 6) {
            const auto themes = MetaInfoManager::metaEnemyThemeInfos.Rows();
            for (int i = 0; i < 9; i++)
                DeveloperCommand::Run("foe " + themes[i % std::min<std::size_t>(3, themes.Count())]->dataId.Text());
        }
        co_await GameTime::Delay(1);
    }
}

static Task<> StandUp(Ref<PlayerController> hero)
{
    co_await GameTime::Delay(2);
    if (hero)
        hero->ChangeStateToSpawn();
}

void StartTestScene()
{
    if (State<Scene>().Find<MapView>() != nullptr)
        return;
    if (!MetaInfoManager::metaEnemyThemeInfos.Count())
        LoadSampleTables();
    const auto scene = Assets::Load<Template>(scenePath);
    if (!scene)
        return;
    scene->Model().Copy(nullptr);
    for (const char* stat : { "stat atk 120000", "stat hp 4000000", "stat healOnHit 60000", "stat criRate 0.35", "stat criDmgRate 1", "stat criRate2 0.4", "stat criDmgRate2 1", "stat criRate3 0.3", "stat criDmgRate3 1" })
        DeveloperCommand::Run(stat);
    PlayerStatUtils::SetTotalStatsDirty();
    PlayerUtils::PlayWithoutAccount();
    PlayerController* hero = PlayerUtils::SpawnPlayer();
    if (!hero)
        return;
    hero->SetMovementBound(9, -9, 7.2f, -13);
    hero->OnPlayerDeath = [hero] { StandUp(hero).Forget(); };
    hero->ChangeStateToSpawn();
    SendFoes().Forget();
}

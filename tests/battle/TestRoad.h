#pragma once
#include "battle/EnemyGenerator.h"
#include "battle/PlayerController.h"
#include "battle/PlayerSpawn.h"
#include "battle/PlayerStatUtils.h"
#include "battle/StageManager.h"
#include "battle/StageUtils.h"
#include "data/GlobalValueUtils.h"
#include "data/MetaInfoManager.h"
#include "engine/DeveloperCommand.h"
#include "player/PlayerInfo.h"
#include "player/PlayerUtils.h"
#include "tests/Guest.h"
#include "tests/TestGame.h"

// The road with the game's own tables and screens. The hero is strong enough for the first stages.
struct TestRoad : TestGame {
    TestRoad()
    {
        BeginAsGuest();
        GlobalValueUtils::Init();
        SetStat("atk", 400);
        SetStat("hp", 10000);
        REQUIRE(PlayerUtils::SpawnPlayer());
    }
    void SetStat(const std::string& stat, double total) // whatever else adds to it
    {
        const auto add = [&](double value) {
            DeveloperCommand::Run("stat " + stat + " " + std::to_string(value));
            PlayerStatUtils::ApplyTotalStats();
        };
        add(0);
        add(total - PlayerStatUtils::GetStat(StatId{ stat }));
    }
    void Start() { StageManager::Instance()->ChangeCurrentStageWithGameStart().Forget(); }
    // Until it is so, at most for a minute of the game.
    template<class Condition> double Until(Condition isSo)
    {
        double waited = 0;
        for (; waited < 60 && !isSo(); waited += 1.0 / 60)
            RunFrame();
        CHECK(waited < 60);
        return waited;
    }
    double UntilFight(StageManager::Type type)
    {
        return Until([&] { return Stages().CurrentStageType() == type && !Stages().IsChangingStage(); });
    }
    StageManager& Stages() { return *StageManager::Instance(); }
    EnemyGenerator& Fight() { return *Stages().CurEnemyGenerator(); }
    PlayerInfo& Player() { return PlayerUtils::PlayWithoutAccount(); }
};

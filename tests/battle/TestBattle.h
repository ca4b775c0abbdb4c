#pragma once
#include "battle/EnemyControllerBase.h"
#include "battle/PlayerController.h"
#include "battle/PlayerSpawn.h"
#include "battle/PlayerStatUtils.h"
#include "data/GlobalValueUtils.h"
#include "engine/DeveloperCommand.h"
#include "framework/ObjectPoolManager.h"
#include "framework/RandomUtils.h"
#include "player/PlayerUtils.h"
#include "tests/TestGame.h"
#include "tests/battle/SampleTables.h"

inline MetaEnemyInfo Foe(double hp = 1e6, double atk = 10, double moveSpeed = 1.8)
{
    MetaEnemyInfo row;
    row.hp = hp;
    row.atk = atk;
    row.moveSpeed = moveSpeed;
    return row;
}

// A run with the few rows that a fight needs. The hero has 100 attack and 1000 life unless a test says otherwise.
struct TestBattle : TestGame {
    TestBattle()
    {
        LoadSampleTables();
        SetStat("atk", 100);
        SetStat("hp", 1000);
    }
    void SetStat(const std::string& stat, double value)
    {
        DeveloperCommand::Run("stat " + stat + " " + std::to_string(value));
        PlayerStatUtils::SetTotalStatsDirty();
    }
    PlayerController& SpawnHero(Vec3 place = { 0, 0.001f })
    {
        PlayerUtils::PlayWithoutAccount();
        PlayerController* hero = PlayerUtils::SpawnPlayer();
        REQUIRE(hero);
        hero->ChangeStateToSpawn();
        PlayerUtils::PlayerPosReset(place);
        return *hero;
    }
    // He stands there and lets things happen.
    PlayerController& SpawnBystander(Vec3 place = { 0, 0.001f })
    {
        PlayerController& hero = SpawnHero(place);
        Advance(0.55);
        hero.SetIsStop(true);
        return hero;
    }
    // By the theme's name; the row can be changed before.
    EnemyControllerBase& AddFoe(Name look, Vec3 place, MetaEnemyInfo row = Foe(), EnemyRank rank = {})
    {
        const MetaEnemyThemeInfo* theme = nullptr;
        for (const MetaEnemyThemeInfo* one : MetaInfoManager::metaEnemyThemeInfos)
            if (one->dataId == look)
                theme = one;
        REQUIRE(theme);
        auto* foe = ObjectPoolManager::Instance()->CreateObject<EnemyControllerBase>(theme->prefabPath, theme->prefabPath, nullptr);
        REQUIRE(foe);
        foe->Object().SetPosition(place);
        foe->SetInfo(std::make_shared<MetaEnemyInfo>(std::move(row)), theme, [this](CharacterController&) { deaths++; }, rank);
        return *foe;
    }
    double Life() const { return State<PlayerValues>().Hp; }
    int deaths = 0;
};

#pragma once
#include "battle/EnemyControllerBase.h"
#include "battle/PlayerController.h"
#include "battle/PlayerSpawn.h"
#include "data/MetaInfoManager.h"
#include "data/StageTables.h"
#include "framework/ObjectPoolManager.h"
#include "player/PlayerUtils.h"
#include "tests/TestGame.h"

// The hero stands still before a boss who does the same.
struct FightFixture : TestGame {
    PlayerController* hero;
    EnemyControllerBase* boss = nullptr;
    int hits = 0;

    FightFixture()
    {
        MetaInfoManager::LoadContent();
        PlayerUtils::PlayWithoutAccount();
        hero = PlayerUtils::SpawnPlayer();
        REQUIRE(hero);
        hero->ChangeStateToSpawn();
        PlayerUtils::PlayerPosReset({ 0, 0.001f });
        Advance(0.6);
        hero->SetIsStop(true);
        boss = &AddFoe({ 2, 0.5f }, 1e15);
        EventUtils::AddEventListener(EventName::RefreshEnemyTakeDamage,
            Handler<EnemyControllerBase&, double, double>([this](EnemyControllerBase& enemy, double, double) { hits += &enemy == boss; }));
    }
    EnemyControllerBase& AddFoe(Vec3 place, double hp, EnemyRank rank = { .isStageBoss = true, .isBoss = true })
    {
        const MetaEnemyThemeInfo* theme = *MetaInfoManager::metaEnemyThemeInfos.begin();
        auto row = std::make_shared<MetaEnemyInfo>();
        row->dataId = row->themeId = theme->dataId;
        row->hp = hp;
        auto* foe = ObjectPoolManager::Instance()->CreateObject<EnemyControllerBase>(theme->prefabPath, theme->prefabPath, nullptr);
        REQUIRE(foe);
        foe->Object().SetPosition(place);
        foe->SetInfo(row, theme, {}, rank);
        foe->SetIsStop(true);
        return *foe;
    }
    void Run(double seconds, int framesPerSecond)
    {
        for (int frame = 0; frame < seconds * framesPerSecond; frame++)
            Loop::RunFrame(1.0 / framesPerSecond);
    }
    static int Live(std::string_view folder) // objects from there
    {
        int live = 0;
        for (const auto& [key, count] : ObjectPoolManager::Instance()->GetActiveCountAll())
            live += key.Text().starts_with(folder) ? count : 0;
        return live;
    }
};

#include "battle/EnemyControllerBase.h"
#include "battle/PlayerController.h"
#include "battle/PlayerStatUtils.h"
#include "data/StageTables.h"
#include "engine/DeveloperCommand.h"
#include "framework/ObjectPoolManager.h"
#include "framework/RandomUtils.h"
#include "player/PlayerUtils.h"

// Puts enemies on the field whatever is fought there, as strong as suits the hero.
static const DeveloperCommand foe{ "foe", "NAME [COUNT [LIFE [ATTACK]]]: enemies of that look around the hero; NAME boss: one as the stage's boss",
    [](const Arguments& arguments) {
        const Name name = arguments.Text(0);
        const MetaEnemyThemeInfo* theme = nullptr;
        for (const MetaEnemyThemeInfo* row : MetaInfoManager::metaEnemyThemeInfos)
            if (row->dataId == name)
                theme = row;
        if (!theme)
            throw std::runtime_error("no enemy looks like " + name.Text());
        const PlayerController* hero = State<PlayerValues>().playerController.Get();
        if (!hero)
            throw std::runtime_error("there is no hero yet");

        const bool isBoss = arguments.Text(1, "") == "boss";
        const auto row = std::make_shared<MetaEnemyInfo>();
        row->dataId = row->themeId = name;
        row->moveSpeed = 1.8;
        row->hp = arguments.Number(2, PlayerStatUtils::Atk.ComputeValue() * (isBoss ? 150 : 4));
        row->atk = arguments.Number(3, State<PlayerValues>().MaxHp * 0.01);
        for (int left = isBoss ? 1 : static_cast<int>(arguments.Number(1, 1)); left > 0; left--) {
            auto* enemy = ObjectPoolManager::Instance()->CreateObject<EnemyControllerBase>(theme->prefabPath, theme->prefabPath, nullptr);
            if (!enemy)
                return;
            enemy->Object().SetPosition(isBoss ? Vec3{ 2, 2 } : Vec3(RandomUtils::GetRandomVector2({ -7.5f, -4.5f }, { 7.5f, 2.5f })));
            enemy->SetInfo(row, theme, {}, { .isStageBoss = isBoss, .isBoss = isBoss });
        }
    } };

#include "battle/ContentsRuns.h"
#include "battle/EnemyGenerator.h"
#include "battle/PlayerController.h"
#include "battle/StageManager.h"
#include "battle/StageUtils.h"
#include "data/GlobalValueUtils.h"
#include "dungeons/ContentsUtils.h"
#include "engine/DeveloperCommand.h"
#include "engine/Json.h"
#include "player/ItemUtils.h"
#include "player/PlayerInfo.h"
#include "player/PlayerUtils.h"
#include "quests/GuideQuestUtils.h"

static const DeveloperCommand stage{ "stage", "LEVEL: goes there at once, as if all before it had been cleared",
    [](const Arguments& arguments) {
        PlayerInfo* player = PlayerUtils::CurrServerInfo();
        const MetaStageInfo* row = StageUtils::GetMetaStageInfo(static_cast<int>(arguments.Number(0)));
        if (!player || !row)
            throw std::runtime_error("nobody plays yet");
        player->currentHighLevel = std::max(player->currentHighLevel.Get(), row->_level);
        StageManager::Instance()->ChangeStage(row->_level);
        if (row->_level == player->currentHighLevel)
            GlobalValueUtils::SetStageBreak(true);
        GuideQuestUtils::CheckGuideQuestException();
    } };

static const DeveloperCommand contents{ "contents",
    "ID [STAGE]: starts a dungeon or what is fought like one; the ticket is on the house. A conquest (3000) wants its node", [](const Arguments& arguments) {
        const MetaContentsInfo* row = ContentsUtils::FindMetaInfo(static_cast<int>(arguments.Number(0)));
        if (!row)
            throw std::runtime_error("no such contents");
        if (const Name ticket = ContentsRuns::FindTicket(*row); ticket && !ItemUtils::HasItem(ticket))
            ItemUtils::AddItemWithEvent(ticket, 1);
        if (!StageManager::Instance()->StartContents(row, static_cast<int>(arguments.Number(1, 1))))
            throw std::runtime_error("no such stage");
    } };

static Json Fighter(const CharacterController& fighter, double hp, double maxHp)
{
    const Vec3 place = fighter.Object().Position();
    return Json::Object{ { "x", std::round(place.x * 10) / 10 }, { "y", std::round(place.y * 10) / 10 }, { "hp", hp }, { "maxHp", maxHp } };
}

static const DeveloperCommand fight{ "fight", "the fight that runs: hero, enemies, boss, kills, seconds left",
    [](const Arguments&) {
        const StageManager& stages = *StageManager::Instance();
        const PlayerValues& player = State<PlayerValues>();
        const EnemyGenerator* fight = stages.CurEnemyGenerator();
        constexpr const char* types[] = { "Stage", "Boss", "Contents" };
        Json told = Json::Object{ { "type", types[static_cast<int>(stages.CurrentStageType())] }, { "level", StageUtils::GetCurrentStageLevel() },
            { "highest", StageUtils::GetCurrentStageHighLevel() }, { "heroLevel", PlayerUtils::ComputeLevel() }, { "isChanging", stages.IsChangingStage() },
            { "isBreak", GlobalValueUtils::IsStageBreak() } };
        if (player.playerController)
            told.Set("hero", Fighter(*player.playerController, player.Hp, player.MaxHp));
        if (!fight)
            return told.Text();
        Json enemies = Json::EmptyArray();
        for (const EnemyControllerBase* enemy : fight->GetEnemyList())
            enemies.Add(Fighter(*enemy, enemy->hp, enemy->maxHp));
        told.Set("enemies", std::move(enemies));
        if (const EnemyControllerBase* boss = fight->Boss())
            told.Set("boss", Fighter(*boss, boss->hp, boss->maxHp));
        told.Set("kills", fight->KillCount());
        told.Set("needed", fight->NeededKillCount());
        told.Set("timeLeft", fight->RemainTime());
        return told.Text();
    } };

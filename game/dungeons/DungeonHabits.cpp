#include "battle/ContentsRuns.h"
#include "battle/PlayerStatUtils.h"
#include "battle/StageManager.h"
#include "conquest/WorldBossUtils.h"
#include "data/GlobalValueUtils.h"
#include "dungeons/ContentsChallenge.h"
#include "dungeons/ContentsUtils.h"
#include "engine/Context.h"
#include "engine/Rounding.h"
#include "events/EventCollectionUtils.h"
#include "player/AutoPlay.h"
#include "player/ContentsLockUtils.h"
#include "player/ItemUtils.h"
#include "player/PlayerUtils.h"
#include "quests/GuideQuestUtils.h"
#include <map>

using enum ContentsType;

static bool IsOpen(const MetaContentsInfo& row)
{
    const auto isOpen = &ContentsLockUtils::CanEnterContents;
    switch (row.contentsType) {
    case Abyss: return ContentsUtils::GetElementTypeWithAbyssMetaInfo(row) != ElementType::None && isOpen("Contents_Challenge_Dungeon_Abyss");
    case ElementTower: return ContentsChallenge::FindTower(row) != ContentsTowerType::Normal && isOpen("Contents_Challenge_Dungeon_Element");
    case NormalTower:
    case NormalTower2:
    case DragonPlace: return isOpen(ContentsUtils::GetLockId(row));
    case EventCollectionDungeon: return &row == EventCollectionUtils::GetCurrEventCollectionDungeonMetaInfo() && isOpen("MainUI_CollectionEvent");
    case WorldBoss: {
        const WorldBossUtils::Node* node = WorldBossUtils::FindNodeInfoByContentsMetaInfo(row);
        return node && WorldBossUtils::IsNodeOpen(*node) && isOpen("Contents_Season_Dungeon_WorldBoss");
    }
    default:
        return ContentsUtils::IsNormalDungeon(row.dataId) && isOpen(row.dataId == "dungeon_1" ? Name("MainUIButton_Dungeon") : ContentsUtils::GetLockId(row));
    }
}

// What costs no ticket waits until the road's boss has beaten him, or a quest asks for it.
static bool HasTimeFor(const MetaContentsInfo& row)
{
    const MetaGuideQuestInfo* quest = GuideQuestUtils::GetCurrentQuestInfo();
    return !GlobalValueUtils::IsStageBreak() || (quest && ContentsUtils::FindGuideQuest(row) == quest->questType);
}

// A plain player fights on wherever he gets further. Where he was beaten he sweeps for his tickets, and tries again once he is clearly stronger.
static const Habits::Fill dungeons{ Habit::Dungeons,
    +[] {
        struct Try {
            int level = -1;
            double strength = 0;
        };
        struct Tries {
            std::map<int, Try> of; // by contents
        };
        if (!PlayerUtils::IsOnRoad() || !StageManager::Instance()->CanChangePreset() || StageManager::Instance()->IsChangingStage())
            return;
        const double strength = PlayerStatUtils::CombatPoint.ComputeValue();
        for (const MetaContentsInfo* row : MetaInfoManager::metaContentsInfos) {
            const Name ticket = ContentsRuns::FindTicket(*row);
            if (!IsOpen(*row) || !(ticket ? ItemUtils::HasItem(ticket) : HasTimeFor(*row)))
                continue;
            Try& last = State<Tries>().of[row->id];
            const int level = ContentsChallenge::GetNextLevel(*row);
            const auto sweep = ContentsChallenge::FindSweep(*row);
            const bool isRace = level == 0 || row->contentsType == WorldBoss; // which costs a ticket and pays, however it ends
            if (level != last.level || strength > last.strength * 1.5 || (ticket && !sweep && isRace)) {
                last = { level, strength };
                if (ContentsChallenge::Start(*row))
                    return;
            } else if (sweep && ItemUtils::HasItem(sweep->ticket))
                ContentsChallenge::SweepContents(*row, sweep->ticket, ToInteger(ItemUtils::GetItemAmount(sweep->ticket)));
        }
    } };

#include "battle/StageManager.h"
#include "conquest/ConquestMissionUtils.h"
#include "conquest/ConquestRanks.h"
#include "conquest/ConquestUtils.h"
#include "data/ConquestRules.h"
#include "dungeons/ContentsUtils.h"
#include "framework/GameUtils.h"
#include "framework/RedDotUtils.h"
#include "player/AutoPlay.h"
#include "player/ContentsLockUtils.h"
#include "player/PlayerUtils.h"

// A plain player takes the best free forts, and what they bring.
static const Habits::Fill forts{ Habit::Conquest,
    +[] {
        if (!ContentsLockUtils::CanEnterContents(ConquestUtils::lockId) || !ConquestRules::GetIsStartSeason(GameUtils::GetTime()))
            return;
        if (RedDotUtils::GetValue(RedDotUtils::CONQUEST_MISSION_ANY))
            ConquestMissionUtils::ReceiveAll(ConquestMissionUtils::FindConquestMissionInfosForCurSeason());
        if (ConquestUtils::IsRewardWaiting())
            return ConquestUtils::TakeAllConquestReward().Forget();
        const MetaContentsConquestInfo* fort = ConquestUtils::FindFreeFort();
        if (fort && PlayerUtils::IsOnRoad() && !StageManager::Instance()->IsChangingStage())
            StageManager::Instance()->StartContents(ContentsUtils::FindMetaInfo("dungeon_dominance"), fort->nodeId);
    } };

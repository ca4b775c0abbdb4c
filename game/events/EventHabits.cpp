#include "events/EventBoostingUtils.h"
#include "events/EventCollectionMissionUtils.h"
#include "events/EventCollectionUtils.h"
#include "events/EventNewbieMissionUtils.h"
#include "events/EventNewbieStageUtils.h"
#include "framework/RedDotUtils.h"
#include "player/AutoPlay.h"
#include "player/ContentsLockUtils.h"
#include "player/ItemUtils.h"
#include <cmath>

static void OpenFestivalBoxes()
{
    const MetaEventCollectionInfo* level = EventCollectionUtils::GetCurrMetaInfo();
    if (!level || !ContentsLockUtils::CanEnterContents("MainUI_CollectionEvent"))
        return;
    const double times = level->priceItemId ? std::floor(ItemUtils::GetItemAmount(level->priceItemId) / level->priceItemAmount) : 0;
    if (times > 0 && EventCollectionUtils::OpenBox(times) != EventCollectionUtils::Opening::LacksPoints)
        EventCollectionUtils::GrantPendingLevelRewards();
    if (RedDotUtils::GetValue(RedDotUtils::EVENT_COLLECTION_WEEK_ANY))
        EventCollectionMissionUtils::ReceiveAllReward();
}

// A plain player takes what the events have for him.
static const Habits::Fill taking{ Habit::Events,
    +[] {
        if (RedDotUtils::GetValue(RedDotUtils::EVENT_NEWBIE_MISSION_ANY) && ContentsLockUtils::CanEnterContents("MainUI_NewbieMission"))
            for (const MetaEventNewbieMissionInfo* row : MetaInfoManager::metaEventNewbieMissionInfos)
                if (EventNewbieMissionUtils::CanReceiveReward(*row))
                    EventNewbieMissionUtils::ReceiveReward(*row);
        if (!EventBoostingUtils::IsNormalBoostOn() && ContentsLockUtils::CanEnterContents("MainUI_BoostingEvent"))
            EventBoostingUtils::StartNormalBuff();
        for (const RewardLadder* ladder : { &EventNewbieStageRewards, &BoostingPassRewards })
            if (ladder->CanReceiveAny())
                ladder->ReceiveAll();
        OpenFestivalBoxes();
    } };

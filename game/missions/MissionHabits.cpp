#include "missions/AttendanceUtils.h"
#include "missions/DailyTimeRewardPopup.h"
#include "missions/MissionUtils.h"
#include "missions/NewbieAttendanceUtils.h"
#include "missions/PostManager.h"
#include "player/AutoPlay.h"
#include "player/ContentsLockUtils.h"
#include <algorithm>

// A plain player leaves nothing lying about.

static const Habits::Fill missions{ Habit::Missions,
    +[] {
        if (MissionUtils::FindClaimable()) // the main screen offers them before the quest log opens
            for (const MissionCategory category : { MissionCategory::Repeat, MissionCategory::Daily, MissionCategory::Weekly })
                MissionUtils::ReceiveAll(MissionUtils::FindMissionInfos(category));
    } };

static const Habits::Fill gifts{ Habit::Gifts,
    +[] {
        if (ContentsLockUtils::CanEnterContents("MainUI_RightMenu_Attendance")) {
            for (const AttendanceRules* rules : { &AttendanceUtils, &EventAttendanceUtils })
                if (rules->CanReceiveReward())
                    rules->ReceiveNextDayReward();
            if (NewbieAttendanceUtils::CanReceiveReward())
                NewbieAttendanceUtils::ReceiveNextDayReward().Forget();
        }
        if (ContentsLockUtils::CanEnterContents("MainUI_DailyTimeReward"))
            for (const int box : { 0, 1 })
                if (DailyTimeRewardUtils::IsRewardOn(box) && !DailyTimeRewardUtils::CanReceiveReward(box))
                    DailyTimeRewardUtils::ReceiveDailyReward(box);
    } };

static const Habits::Fill letters{ Habit::Letters,
    +[] {
        if (std::ranges::any_of(PostManager::Posts(), &PostManager::CanReceivePostCondition))
            PostManager::ReceiveAllPost();
    } };

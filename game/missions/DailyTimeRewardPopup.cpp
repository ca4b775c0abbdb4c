#include "missions/DailyTimeRewardPopup.h"
#include "data/MissionTables.h"
#include "engine/FirstOf.h"
#include "engine/Label.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/GlobalTimer.h"
#include "framework/LocalUtils.h"
#include "framework/PlayersTime.h"
#include "framework/RedDotUtils.h"
#include "framework/SwitchComponent.h"
#include "framework/ToastPopup.h"
#include "hud/MainUI_RightMenuPopup.h"
#include "player/ContentsTimerUtils.h"
#include "player/RewardUtils.h"
#include <algorithm>

POPUP(DailyTimeRewardPopup)
SERVER_TABLE(DailyTimeRewardInfoManager)
static const RightMenu::Fill button{ RightMenuButton::DailyTimeReward, +[] { DailyTimeRewardPopup::CreatePopup().Forget(); } };
static const RedDotSources::Fill redDot{ RedDotSource::DailyTimeReward, &DailyTimeRewardUtils::RefreshRedDots };
static const DailyResets::Fill newDay{ DailyReset::DailyTimeReward, &DailyTimeRewardUtils::InitDayCount };

static const MetaDailyTimeRewardInfo* FindMetaInfo(int id) { return FirstOf(MetaInfoManager::metaDailyTimeRewardInfos, id, &MetaDailyTimeRewardInfo::id); }

// Today.
static std::pair<DateTime, DateTime> HoursOf(int id)
{
    using namespace DailyTimeRewardUtils;
    const DateTime opens = GameUtils::GetKstTime().Date() + TimeSpan{ (id == 0 ? START_TIME_AFTER : START_TIME_NIGHT) * TimeSpan::hour };
    return { opens, opens + TimeSpan{ ADD_END_TIME * TimeSpan::hour } };
}
bool DailyTimeRewardUtils::IsRewardOn(int id)
{
    const auto [opens, closes] = HoursOf(id);
    return GameUtils::GetKstTime() >= opens && GameUtils::GetKstTime() <= closes;
}
bool DailyTimeRewardUtils::CanReceiveReward(int id)
{
    const DailyTimeRewardInfo* record = DailyTimeRewardInfoManager::Instance()->Find(id);
    return record && record->isReceiveToday;
}

void DailyTimeRewardUtils::ReceiveDailyReward(int id)
{
    const MetaDailyTimeRewardInfo* row = FindMetaInfo(id);
    if (!row)
        return;
    DailyTimeRewardInfoManager::Instance()->FindOrAdd(id).isReceiveToday = true;
    RewardUtils::Give(JoinAmounts(row->rewardItemIds, row->rewardItemAmounts), "Attendnace");
}

void DailyTimeRewardUtils::InitDayCount()
{
    for (const auto& [key, record] : DailyTimeRewardInfoManager::Instance()->CurrServerInfos())
        record->isReceiveToday = false;
    RefreshRedDots();
}

// Boxes open and close at these hours. However long the program stood still, the next one counts.
static void WakeAtNextHour()
{
    const DateTime now = GameUtils::GetKstTime();
    DateTime next = now.Date() + TimeSpan{ 6 * TimeSpan::hour };
    while (next <= now)
        next = next + TimeSpan{ 6 * TimeSpan::hour };
    GlobalTimer::Instance()->AddTimer("TIMER_DAILY_REWARD", next.ticks, &DailyTimeRewardUtils::RefreshRedDots);
}

void DailyTimeRewardUtils::RefreshRedDots()
{
    WakeAtNextHour();
    const auto& rows = MetaInfoManager::metaDailyTimeRewardInfos;
    RedDotUtils::ChangeValue(
        RedDotUtils::DAILY_TIME_ANI, std::ranges::any_of(rows, [](const auto* row) { return IsRewardOn(row->id) && !CanReceiveReward(row->id); }));
    EventUtils::TriggerEventListener(EventName::RefreshDailyTimeReward);
}

// --- the boxes --------------------------------------------------------------------------------------------------------

void DailyTimeRewardPopup::OnEnabled() { EventUtils::Listen(Shown(), EventName::RefreshDailyTimeReward, { this, &DailyTimeRewardPopup::SetInfo }); }

void DailyTimeRewardPopup::SetInfo()
{
    for (int id = 0; id < static_cast<int>(boxes.size()); id++) {
        const auto place = static_cast<std::size_t>(id);
        const auto [opens, closes] = HoursOf(id);
        const std::string end = PlayersTime::Of(closes).Text("HH:mm");
        hours[place]->SetText(PlayersTime::Of(opens).Text("HH:mm") + "~" + (end == "00:00" ? "24:00" : end));
        closed[place]->SetText(Text(GameUtils::GetKstTime() > closes ? "worldboss_time_end" : "ui_notYet"));
        boxes[place]->SetCase(DailyTimeRewardUtils::CanReceiveReward(id) ? "received" : DailyTimeRewardUtils::IsRewardOn(id) ? "ready" : "wait");
    }
}

void DailyTimeRewardPopup::OnClickReceiveButton(int id)
{
    if (DailyTimeRewardUtils::CanReceiveReward(id))
        return ToastPopup::CreatePopup("cant_reward").Forget();
    if (DailyTimeRewardUtils::IsRewardOn(id)) // it may have closed under the player's finger
        DailyTimeRewardUtils::ReceiveDailyReward(id);
    DailyTimeRewardUtils::RefreshRedDots();
}

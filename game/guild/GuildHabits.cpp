#include "battle/StageManager.h"
#include "engine/Context.h"
#include "framework/RedDotUtils.h"
#include "guild/GuildBuffUtils.h"
#include "guild/GuildJoinPopup.h"
#include "guild/GuildMissionUtils.h"
#include "guild/GuildRaidUtils.h"
#include "guild/GuildShopUtils.h"
#include "guild/GuildUtils.h"
#include "player/AutoPlay.h"
#include "player/ContentsLockUtils.h"
#include "player/ItemUtils.h"
#include "player/PlayerUtils.h"

// The first that takes him at once.
static Task<> Join()
{
    co_await GuildUtils::RefreshGuildInfos(GuildUtils::GuildList::Recommended);
    for (const ServerGuildInfo& guild : State<GuildState>().recommendGuildInfos)
        if (guild.is_auto_join) {
            const auto popup = co_await PopupManager::ShowPopup<GuildJoinConfirmPopup>(guild, std::vector<ServerGuildMemberInfo>());
            co_return popup->OnClickJoin();
        }
}

static Task<> FightRaid()
{
    co_await GuildRaidUtils::GetGuildRaidInfo(false);
    if (RedDotUtils::GetValue(RedDotUtils::GUILD_RAID_REWARD))
        co_await GuildRaidUtils::TakeGuildRaidReward();
    const bool canFight = State<GuildState>().isGuildRaidOpend && GuildRaidUtils::GetMyRecord() == 0 && PlayerUtils::IsOnRoad();
    if (canFight && co_await GuildRaidUtils::CheckGuildRaidEnter())
        StageManager::Instance()->StartGuildRaid();
}

static Task<> Visit()
{
    if (!GuildUtils::IsMyGuildExist())
        co_return co_await Join();
    co_await GuildUtils::GetTodayGuildAttendanceInfos(); // it may be another day
    if (!GuildUtils::IsReceivedTodayAttendance())
        co_await GuildUtils::SignIn();
    co_await GuildUtils::RefreshGuildMemberInfos(); // with them comes what he has had
    co_await GuildUtils::GetYesterdayGuildAttendanceInfos();
    if (std::ranges::any_of(MetaInfoManager::metaGuildAttendanceRewardInfos,
            [](const auto* row) { return GuildUtils::CanReceiveGuildAttendanceReward(*row) && !GuildUtils::IsReceivedGuildAttendanceReward(*row); }))
        co_await GuildUtils::ReceiveGuildMemberAttendanceReward();
    for (const MetaGuildMissionInfo* row : MetaInfoManager::metaGuildMissionInfos)
        if (GuildMissionUtils::CanReceiveMissionReward(*row))
            co_await GuildMissionUtils::ReceiveReward(row);
    if (std::ranges::any_of(
            MetaInfoManager::metaGuildMissionRewardInfos, [](const auto* row) { return GuildMissionUtils::CanReceiveGuildMemberMissionReward(*row); }))
        co_await GuildMissionUtils::ReceiveGuildMemberMissionRewardInfo();
    for (const MetaGuildShopInfo* row : MetaInfoManager::metaGuildShopInfos)
        if (GuildShopUtils::GetRemainBuyCount(*row) > 0 && ItemUtils::HasItem(row->priceId, row->priceAmount))
            GuildShopUtils::BuyProduct(*row, 1);
    for (const MetaGuildBuffInfo* drum : MetaInfoManager::metaGuildBuffInfos)
        if (!GuildBuffUtils::IsGuildBuffActive(drum->id))
            GuildBuffUtils::BuyGuildBuff(*drum);
    co_await FightRaid();
}

// A plain player looks in every ten minutes.
static const Habits::Fill visiting{ Habit::Guild,
    +[] {
        struct Visits {
            Task<> last;
            double next = 0;
        };
        Visits& visits = State<Visits>();
        if (!ContentsLockUtils::CanEnterContents("MainUI_RightMenu_Guild") || !visits.last.IsDone() || GameTime::RealSeconds() < visits.next)
            return;
        visits.next = GameTime::RealSeconds() + 600;
        visits.last = Visit();
    } };

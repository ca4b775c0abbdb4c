#include "guild/GuildBuffUtils.h"
#include "battle/PlayerStatUtils.h"
#include "data/GameConstantUtils.h"
#include "engine/Context.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/GlobalTimer.h"
#include "guild/GuildUtils.h"
#include "hud/MainUIAdBuffInfo.h"
#include "network/GuildRequests.h"
#include "network/ReadFields.h"
#include "player/ContentsLockUtils.h"
#include "player/ItemUtils.h"
#include "start/LoadingLayer.h"
#include <algorithm>

SERVER_TABLE(GuildBuffMemberInfoManager)
static const StatSources::Fill stats{ StatStep::GuildBuffs, &GuildBuffUtils::ApplyGuildBuffActiveStatValuesToPlayerStat };

namespace {
struct Levels {
    std::vector<ServerGuildBuffMasterInfo> ServerGuildBuffMasterInfos;
};

void EndAt(const MetaGuildBuffInfo& row, DateTime end)
{
    GlobalTimer::Instance()->AddTimer(row.dataId.Text(), end.ticks, [] {
        const auto isPlaying = [](const MetaGuildBuffInfo* drum) { return GuildBuffUtils::GetBuffEndDateTime(drum->id) > GameUtils::GetTime(); };
        if (GuildUtils::IsMyGuildExist() && std::ranges::none_of(MetaInfoManager::metaGuildBuffInfos, isPlaying))
            MainUIAdBuffInfo::TellEnd("guildBuff_over").Forget();
        EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
        EventUtils::TriggerEventListener(EventName::RefreshGuildBuff);
    });
}

// Those that still play from last time end on time, too.
Task<> Load()
{
    co_await GuildBuffUtils::GetGuildBuffMasterInfo(RequestOptions());
    for (const MetaGuildBuffInfo* row : MetaInfoManager::metaGuildBuffInfos)
        if (const DateTime end = GuildBuffUtils::GetBuffEndDateTime(row->id); end > GameUtils::GetTime())
            EndAt(*row, end);
}
const LoadSteps::Fill loading{ LoadStep::GuildBuff, &Load };

const HudBuffs::Fill sign{ HudBuffSource::Guild,
    +[] {
        std::vector<HudBuff> signs;
        if (ContentsLockUtils::CanEnterContents("MainUI_RightMenu_Guild"))
            signs.push_back({ .picture = "pictures/guild/music_1", .isActive = GuildBuffUtils::IsGuildBuffAnyActive() });
        return signs;
    } };
}

int GuildBuffUtils::GetBuffLevel(int buffId)
{
    const auto& levels = State<Levels>().ServerGuildBuffMasterInfos;
    const auto found = std::ranges::find(levels, buffId, &ServerGuildBuffMasterInfo::buff_id);
    return found == levels.end() ? 0 : found->buff_level;
}
int GuildBuffUtils::ComputeGuildBuffLevel()
{
    int sum = 0;
    for (const ServerGuildBuffMasterInfo& level : State<Levels>().ServerGuildBuffMasterInfos)
        sum += level.buff_level;
    return sum;
}
void GuildBuffUtils::Forget() { State<Levels>() = {}; }

DateTime GuildBuffUtils::GetBuffEndDateTime(int buffId)
{
    const GuildBuffMemberInfo* record = GuildBuffMemberInfoManager::Instance()->Find(buffId);
    return record ? record->buff_active_end_time.Get() : DateTime();
}
bool GuildBuffUtils::IsGuildBuffActive(int buffId) { return GuildUtils::IsMyGuildExist() && GetBuffEndDateTime(buffId) > GameUtils::GetTime(); }
int GuildBuffUtils::GuildBuffActiveCount()
{
    return static_cast<int>(
        std::ranges::count_if(MetaInfoManager::metaGuildBuffInfos, [](const MetaGuildBuffInfo* row) { return IsGuildBuffActive(row->id); }));
}
bool GuildBuffUtils::IsMaxTimeGuildBuff(int buffId) { return (GetBuffEndDateTime(buffId) - GameUtils::GetTime()).TotalSeconds() >= GUILD_BUFF_MAX_HOUR * 3600; }
bool GuildBuffUtils::IsMaxLevel(const MetaGuildBuffInfo& row) { return row.effectReinforceData.IsMaxLevel(GetBuffLevel(row.id)); }
double GuildBuffUtils::ComputeStatValue(const MetaGuildBuffInfo& row) { return row.effectReinforceData.GetValue(GetBuffLevel(row.id)); }
std::string GuildBuffUtils::ComputeGuildBuffStatDisplayValue(const MetaGuildBuffInfo& row)
{
    return row.effectReinforceData.GetDisplayValue(GetBuffLevel(row.id));
}

void GuildBuffUtils::SetGuildBuffInfo(const MetaGuildBuffInfo& row)
{
    GuildBuffMemberInfo& record = GuildBuffMemberInfoManager::Instance()->FindOrAdd(row.id);
    const DateTime end = std::max(record.buff_active_end_time.Get(), GameUtils::GetTime()) + TimeSpan::Seconds(row.durationSecond);
    record.buff_active_end_time = end;
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
    EventUtils::TriggerEventListener(EventName::RefreshGuildBuff);
    EndAt(row, end);
}
bool GuildBuffUtils::CanPlay(const MetaGuildBuffInfo& row)
{
    return GuildUtils::IsMyGuildExist() && !IsGuildBuffActive(row.id) && ItemUtils::HasItem(row.priceId, row.priceAmount);
}
bool GuildBuffUtils::BuyGuildBuff(const MetaGuildBuffInfo& row)
{
    if (IsMaxTimeGuildBuff(row.id) || !ItemUtils::HasItem(row.priceId, row.priceAmount))
        return false;
    ItemUtils::AddItemWithEvent(row.priceId, -row.priceAmount);
    SetGuildBuffInfo(row);
    return true;
}

static void TakeLevels(const NetworkReturnObject& reply)
{
    if (reply.isSuccess) {
        State<Levels>().ServerGuildBuffMasterInfos = ReadRecords<ServerGuildBuffMasterInfo>(reply.returnValue);
        EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
        EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshItemAmount, ItemUtils::ITEM_ID_GUILD_BUFF_ENHANCE); // the points that are left
    }
    GuildUtils::ProcessErrorGuildAPI(reply);
}
Task<bool> GuildBuffUtils::GetGuildBuffMasterInfo(RequestOptions options)
{
    return GuildUtils::AskMyGuild(&NetworkAPI::GetGuildBuffMasterInfo, &TakeLevels, std::move(options));
}
Task<bool> GuildBuffUtils::AddGuildBuffMasterLevel(int buff_id)
{
    co_return GuildUtils::IsGuildMaster() && co_await GuildUtils::AskMyGuild(&NetworkAPI::AddGuildBuffMasterLevel, buff_id, &TakeLevels);
}
Task<bool> GuildBuffUtils::ResetGuildBuffMasterLevel()
{
    if (!GuildUtils::IsGuildMaster() || !co_await GuildUtils::AskMyGuild(&NetworkAPI::ResetGuildBuffMasterLevel, &TakeLevels))
        co_return false;
    GuildUtils::Pay(ItemUtils::ITEM_ID_DIA, GameConstantUtils::GuildConstantInfo().guildBuffResetPriceAmount, "GuildBuffReset");
    co_return true;
}

void GuildBuffUtils::ApplyGuildBuffActiveStatValuesToPlayerStat()
{
    for (const MetaGuildBuffInfo* row : MetaInfoManager::metaGuildBuffInfoDic) // the first row of each stat
        if (IsGuildBuffActive(row->id))
            PlayerStatUtils::AddStat(row->statId, ComputeStatValue(*row));
}

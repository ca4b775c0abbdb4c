#include "device/AdBuffUtils.h"
#include "battle/PlayerStatUtils.h"
#include "device/AdManager.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/GlobalTimer.h"
#include "hud/MainUIAdBuffInfo.h"
#include "player/ItemUtils.h"
#include "player/ServerSaveUtils.h"
#include "quests/GuideQuestUtils.h"
#include "shop/ShopUtils.h"
#include "start/LoadingLayer.h"
#include <algorithm>

SERVER_TABLE(AdBuffInfoManager)
static const StatSources::Fill source{ StatStep::AdBuffs, &AdBuffUtils::ApplyBuffValuesToPlayerStat };
static const LoadSteps::Fill timers{ LoadStep::AdBuffs,
    +[]() -> Task<> {
        AdBuffUtils::StartAdBuff();
        co_return;
    } };

static const ItemWatchers::Fill watcher{ ItemWatcher::AdBuffs,
    +[](Name dataId, double) {
        if (std::ranges::any_of(MetaInfoManager::metaAdBuffInfos, [&](const AdBuffUtils::Row* row) { return row->priceId == dataId; }))
            EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshAdBuff); // a level may have come within reach
    } };
static const HudBuffs::Fill signs{ HudBuffSource::Adverts,
    +[] {
        std::vector<HudBuff> buffs;
        for (const AdBuffUtils::Row* row : MetaInfoManager::metaAdBuffInfos)
            buffs.push_back({ row->imgPath, AdBuffUtils::IsBuffActive(row), AdBuffUtils::CanLevelUp(row) });
        return buffs;
    } };

static constexpr TimeSpan duration{ TimeSpan::hour };

static AdBuffInfo* FindRecord(const AdBuffUtils::Row* row) { return row ? AdBuffInfoManager::Instance()->Find(row->id) : nullptr; }

// Who watches several in a row is told once that their time is over: with the first, when he begins to grow weaker.
static bool FollowsAnother(const AdBuffUtils::Row* row)
{
    constexpr TimeSpan inARow{ 5 * TimeSpan::minute };
    const auto end = [](const AdBuffUtils::Row* each) { return std::pair(AdBuffUtils::GetEndTime(each), each->id); };
    return std::ranges::any_of(MetaInfoManager::metaAdBuffInfos,
        [&](const AdBuffUtils::Row* other) { return end(other) < end(row) && AdBuffUtils::GetEndTime(row) < AdBuffUtils::GetEndTime(other) + inARow; });
}

static void TellChange()
{
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshAdBuff);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
    GuideQuestUtils::CheckGuideQuestException(); // one asks for them
}

// --- being up ---------------------------------------------------------------------------------------------------------

DateTime AdBuffUtils::GetEndTime(const Row* row)
{
    const AdBuffInfo* record = FindRecord(row);
    return record ? record->lastAdShowTime.Get() + duration : DateTime();
}

bool AdBuffUtils::IsBuffActive(const Row* row) { return ShopUtils::IsAdRemove() || GameUtils::GetTime() < GetEndTime(row); }
bool AdBuffUtils::IsBuffAnyOn() { return std::ranges::any_of(MetaInfoManager::metaAdBuffInfos, &AdBuffUtils::IsBuffActive); }

static bool IsAskedFor(const AdBuffUtils::Row* row)
{
    return row->statId == StatId("gainBonusRateAds_exp") && GuideQuestUtils::IsAskedFor(GuideQuestType::levelUp);
}
static bool HasHad(const AdBuffUtils::Row* row) { return AdBuffUtils::GetEndTime(row) != DateTime(); }
bool AdBuffUtils::IsMissed(const Row* row) { return !IsBuffActive(row) && (IsAskedFor(row) || std::ranges::any_of(MetaInfoManager::metaAdBuffInfos, HasHad)); }

static void Count(const AdBuffUtils::Row* row)
{
    AdBuffInfoManager::Instance()->FindOrAdd(row->id).lastAdShowTime = GameUtils::GetTime();
    ItemUtils::AddItemWithEvent(row->priceId, 1);
}

void AdBuffUtils::WatchAd(const Row* row)
{
    if (IsBuffActive(row))
        return;
    AdManager::ShowRewardAd([row] {
        Count(row);
        LoopAdBuffItem(row);
        TellChange();
        ServerSaveUtils::UpdateServerInfos("AdBuff");
    });
}

void AdBuffUtils::StartAdBuff()
{
    for (const Row* row : MetaInfoManager::metaAdBuffInfos)
        LoopAdBuffItem(row);
}

void AdBuffUtils::LoopAdBuffItem(const Row* row)
{
    const bool isForGood = ShopUtils::IsAdRemove();
    if (isForGood && !FindRecord(row))
        AdBuffInfoManager::Instance()->FindOrAdd(row->id).lastAdShowTime = GameUtils::GetTime();
    else if (isForGood && GetEndTime(row) <= GameUtils::GetTime()) // its hour has passed while he was away
        Count(row);
    const DateTime end = GetEndTime(row);
    GlobalTimer::Instance()->AddTimer("AdBuff_" + std::to_string(row->id), end.ticks, [row, isForGood] {
        if (isForGood) {
            Count(row);
            LoopAdBuffItem(row);
        } else if (!FollowsAnother(row)) {
            MainUIAdBuffInfo::TellEnd("adBuff_over").Forget();
        }
        TellChange();
    });
}

// --- levels -----------------------------------------------------------------------------------------------------------

int AdBuffUtils::GetLevel(const Row* row)
{
    const AdBuffInfo* record = FindRecord(row);
    return record ? record->level.Get() : 0;
}
double AdBuffUtils::GetBuffValue(const Row* row) { return row->buffValueReinforceData.GetValue(GetLevel(row)); }
double AdBuffUtils::GetLevelUpPrice(const Row* row) { return row->expReinforceData.GetValue(GetLevel(row)); }
bool AdBuffUtils::IsMaxLevel(const Row* row) { return GetLevel(row) >= row->maxLevel; }
bool AdBuffUtils::CanLevelUp(const Row* row) { return row && !IsMaxLevel(row) && ItemUtils::HasItem(row->priceId, GetLevelUpPrice(row)); }

void AdBuffUtils::LevelUp(const Row* row)
{
    if (!CanLevelUp(row))
        return;
    ItemUtils::AddItemWithEvent(row->priceId, -GetLevelUpPrice(row)); // of the level that is left behind
    ++AdBuffInfoManager::Instance()->FindOrAdd(row->id).level;
    TellChange();
}

void AdBuffUtils::ApplyBuffValuesToPlayerStat()
{
    for (const Row* row : MetaInfoManager::metaAdBuffInfos)
        if (IsBuffActive(row))
            PlayerStatUtils::AddStat(row->statId, GetBuffValue(row));
}

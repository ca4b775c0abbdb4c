#include "growth/PromotionMissionUtils.h"
#include "battle/BattlePointToastPopup.h"
#include "data/HeroTables.h"
#include "displays/GainItemPopup.h"
#include "engine/Context.h"
#include "engine/Log.h"
#include "equipment/ContentsOptionUtils.h"
#include "framework/EventUtils.h"
#include "framework/RedDotUtils.h"
#include "growth/AlchemyUtils.h"
#include "growth/AltarUtils.h"
#include "growth/CharacterUtils.h"
#include "growth/OfferingUtils.h"
#include "growth/PromotionResultPopup.h"
#include "player/ContentsLockUtils.h"
#include "player/ItemUtils.h"
#include "player/PlayerUtils.h"
#include "player/RewardUtils.h"
#include "shop/SpecialShopUtils.h"
#include "start/GameStart.h"
#include <algorithm>

using Row = PromotionMissionUtils::Row;
using enum PromotionMissionType;

SERVER_TABLE(PromotionMissionProgressInfoManager)
SERVER_TABLE(PromotionMissionReceiveInfoManager)
static const RedDotSources::Fill redDot{ RedDotSource::PromotionMissions, &PromotionMissionUtils::RefreshRedDots };
static const StartSteps::Fill waiting{ StartStep::Promotion,
    +[]() -> Task<> { // the program ended between the last claim and the rank
        if (PromotionMissionUtils::UpdatePromotionCheck())
            PromotionUtils::AddPromotion(PromotionUtils::GetMaxPromotionId() + 1);
        co_return;
    } };

template<const char* const& dataId>
static double TrainedLevel()
{
    return CharacterUtils::GetStatLevel(CharacterUtils::FindMetaCharacterStatInfo(dataId));
}
static const PromotionMeasures::Fill measures[] = {
    { reachLv_gold_atk, &TrainedLevel<CharacterUtils::CharcterStatKey_GoldAtkUpKey> },
    { reachLv_gold_hp, &TrainedLevel<CharacterUtils::CharcterStatKey_GoldHpUpKey> },
    { reachLv_gold_healOnHit, &TrainedLevel<CharacterUtils::CharcterStatKey_GoldHealOnHit> },
    { reachLv_characterLv, +[]() -> double { return PlayerUtils::ComputeLevel(); } },
    { reachLvSum_alter, +[]() -> double { return AltarUtils::GetTotalLevel(); } },
    { reachLvSum_alter2, +[]() -> double { return AltarUtils::GetTotalLevel(2); } },
    { offering_grade_sum, +[]() -> double { return OfferingUtils::GetGradeSum(); } },
    { alchemy_level_sum, +[]() -> double { return AlchemyUtils::GetTotalLevel(); } },
};

// --- how far they are -------------------------------------------------------------------------------------------------

double PromotionMissionUtils::GetPromotionMissionProgress(PromotionMissionType type)
{
    const auto measure = PromotionMeasures::At(type);
    if (!measure && type != None)
        Log::InfoOnce("[PromotionMissionUtils] Nobody measures " + EnumName(type) + " yet");
    const double amount = measure ? measure() : 0;
    PromotionMissionProgressInfoManager::Instance()->FindOrAdd(type).missionCount = amount;
    return amount;
}

double PromotionMissionUtils::GetPromotionReceiveMissionCount(int missionId)
{
    const PromotionMissionReceiveInfo* record = PromotionMissionReceiveInfoManager::Instance()->Find(missionId);
    return record ? record->receiveCount.Get() : 0;
}
bool PromotionMissionUtils::IsMissionCompleted(const Row* row) { return GetPromotionMissionProgress(row->missionType) >= row->clearAmount; }
bool PromotionMissionUtils::CanReceive(const Row* row) { return GetPromotionReceiveMissionCount(row->id) == 0 && IsMissionCompleted(row); }

static std::vector<const Row*> MissionsOf(int promotionId, int type)
{
    const Name promotion = PromotionUtils::ComputePromotionDataId(promotionId);
    std::vector<const Row*> found;
    for (const Row* row : MetaInfoManager::metaPromotionMissionInfos)
        if (row->promotionDataId == promotion && row->type == type)
            found.push_back(row);
    return found;
}

// Of the repeating ones of a kind the first that isn't claimed yet; once all are, the last.
static const Row* SelectRepeatMissionToShow(const std::vector<const Row*>& missions)
{
    const auto isClaimed = [](const Row* row) { return PromotionMissionUtils::GetPromotionReceiveMissionCount(row->id) != 0; };
    const auto order = [&](const Row* row) { return isClaimed(row) ? std::pair(1, -row->id) : std::pair(0, row->id); };
    return *std::ranges::min_element(missions, {}, order);
}

std::vector<const Row*> PromotionMissionUtils::GetDisplayMissions()
{
    const int rank = PromotionUtils::GetMaxPromotionId();
    std::vector<const Row*> shown = MissionsOf(rank, Required);
    std::vector<std::vector<const Row*>> kinds;
    for (int earlier = 0; earlier < rank; earlier++)
        for (const Row* row : MissionsOf(earlier, Repeating))
            if (row->show == 1) {
                const auto same = std::ranges::find_if(kinds, [row](const auto& kind) { return kind.front()->missionType == row->missionType; });
                (same == kinds.end() ? kinds.emplace_back() : *same).push_back(row);
            }
    std::ranges::transform(kinds, std::back_inserter(shown), &SelectRepeatMissionToShow);
    return shown;
}

// --- claims and ranks -------------------------------------------------------------------------------------------------

bool PromotionMissionUtils::IsRankWaiting()
{
    return PromotionUtils::FindMetaPromotionInfo(PromotionUtils::GetMaxPromotionId() + 1)
        && std::ranges::all_of(MissionsOf(PromotionUtils::GetMaxPromotionId(), Required), &IsMissionCompleted);
}
static constexpr std::pair<PromotionMissionType, const char*> trained[] = { { reachLv_gold_atk, CharacterUtils::CharcterStatKey_GoldAtkUpKey },
    { reachLv_gold_hp, CharacterUtils::CharcterStatKey_GoldHpUpKey }, { reachLv_gold_healOnHit, CharacterUtils::CharcterStatKey_GoldHealOnHit } };

double PromotionMissionUtils::GetLevelAsked(const MetaCharacterStatInfo& stat)
{
    for (const Row* mission : MissionsOf(PromotionUtils::GetMaxPromotionId(), Required)) {
        const auto asked = std::ranges::find(trained, mission->missionType, &std::pair<PromotionMissionType, const char*>::first);
        if (asked != std::end(trained) && stat.dataId == asked->second && !IsMissionCompleted(mission))
            return mission->clearAmount;
    }
    return 0;
}

// What he trains for gold, if he can pay for all that is missing and nothing else keeps him from the next rank for long.
const MetaCharacterStatInfo* PromotionMissionUtils::FindToTrain(double nearly)
{
    if (!PromotionUtils::FindMetaPromotionInfo(PromotionUtils::GetMaxPromotionId() + 1))
        return nullptr;
    const MetaCharacterStatInfo* next = nullptr;
    double price = 0;
    for (const Row* mission : MissionsOf(PromotionUtils::GetMaxPromotionId(), Required)) {
        if (IsMissionCompleted(mission))
            continue;
        const auto stat = std::ranges::find(trained, mission->missionType, &std::pair<PromotionMissionType, const char*>::first);
        if (stat != std::end(trained)) {
            next = CharacterUtils::FindMetaCharacterStatInfo(stat->second);
            price += CharacterUtils::ComputeRequirePrice(next, mission->clearAmount - CharacterUtils::GetStatLevel(next));
        } else if (GetPromotionMissionProgress(mission->missionType) < nearly * mission->clearAmount) {
            return nullptr;
        }
    }
    return next && ItemUtils::HasItem(next->priceId, price) ? next : nullptr;
}
bool PromotionMissionUtils::UpdatePromotionCheck()
{
    return IsRankWaiting() && std::ranges::none_of(MissionsOf(PromotionUtils::GetMaxPromotionId(), Required), &CanReceive);
}

void PromotionMissionUtils::ReceiveMissionReward(const Row& row)
{
    PromotionMissionReceiveInfo& record = PromotionMissionReceiveInfoManager::Instance()->FindOrAdd(row.id);
    record.missionType = row.missionType;
    ++record.receiveCount;
    RewardUtils::Give(JoinAmounts(row.rewardItemIds, row.rewardItemAmounts), "PromotionMissionChange");
    if (row.type == Required)
        Promote();
    RefreshRedDots();
    RedDotUtils::Refresh(RedDotSource::Perks); // it brings points for them
}

// Whoever asks, and however often: the check decides, so that no rank is granted twice.
static void GrantNextRank()
{
    if (!PromotionMissionUtils::UpdatePromotionCheck())
        return;
    PromotionUtils::AddPromotion(PromotionUtils::GetMaxPromotionId() + 1);
    BattlePointToastPopup::SkipShow();
    PromotionResultPopup::CreatePopup(PromotionUtils::GetBeforeMaxPromotionInfo(), PromotionUtils::GetMaxPromotionInfo()).Forget();
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshPromotion);
    SpecialShopUtils::CheckConditionInfo(SpecialShopCondition::ReachPromotionLevel);
    PromotionMissionUtils::RefreshRedDots();
}

void PromotionMissionUtils::Promote()
{
    if (auto* reward = PopupManager::Instance()->FindPopup<GainItemPopup>(); reward && reward->Object().IsActive())
        reward->AddOnHide(&GrantNextRank);
    else
        GrantNextRank();
}

// Whatever makes the hero stronger may complete a mission, and a level does so without a stat.
namespace {
struct Growing {
    Growing()
    {
        for (const EventName change : { EventName::RefreshStat, EventName::LevelUp })
            EventUtils::AddEventListener(change, &PromotionMissionUtils::RefreshRedDots);
    }
};
}
void PromotionMissionUtils::RefreshRedDots()
{
    State<Growing>();
    RedDotUtils::ChangeValue(RedDotUtils::TRAINING_PROMOTION, std::ranges::any_of(GetDisplayMissions(), &CanReceive));
    const auto isToFill = [](const MetaPromotionInfo* rank) {
        return PromotionUtils::GetFirstPromotionOpen(*rank) && ContentsOptionUtils::CanFillBlood(rank->id);
    };
    const bool isAnyToFill = std::ranges::any_of(MetaInfoManager::metaPromotionInfos.Rows(), isToFill);
    RedDotUtils::ChangeValue(RedDotUtils::TRAINING_BLOOD, isAnyToFill && ContentsLockUtils::CanEnterContents("CharacterTraining_Blood"));
}

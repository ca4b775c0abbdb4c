#include "summons/SummonTacticsUtils.h"
#include "engine/Rounding.h"
#include "events/EventContentUtils.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "network/GrowthRequests.h"
#include "player/ContentsLockUtils.h"
#include "player/RewardUtils.h"
#include "summons/SummonInfo.h"
#include "summons/SummonRedDotUtils.h"
#include "tactics/SteleInfo.h"
#include <algorithm>

static const SummonTacticsInfo* FindRecord(TacticsType type, const std::string& key) { return SummonTacticsInfoManager::Instance()->Find(type, key); }

int SummonTacticsUtils::GetSummonExp(TacticsType tacticsType, const std::string& key)
{
    const SummonTacticsInfo* record = FindRecord(tacticsType, key);
    return record ? record->summon_exp.Get() : 0;
}
int SummonTacticsUtils::GetReceiveCount(TacticsType tacticsType, const std::string& key)
{
    const SummonTacticsInfo* record = FindRecord(tacticsType, key);
    return record ? record->receive_count.Get() : 0;
}
int SummonTacticsUtils::GetSummonAllExp(TacticsType tacticsType)
{
    int sum = 0;
    for (const auto& [key, record] : SummonTacticsInfoManager::Instance()->CurrServerInfos())
        if (record->tactics_type == tacticsType)
            sum += record->summon_exp;
    return sum;
}

// --- what events favour -----------------------------------------------------------------------------------------------

static SummonPickup Describe(const EventContentInfo& entry)
{
    SummonPickup pickup{ .eventKey = entry.event_key,
        .tacticsType = static_cast<TacticsType>(ToInteger(entry.value_1)),
        .pickupItemId = ToInteger(entry.value_2),
        .recordKey = entry.event_key,
        .endTime = entry.end_time };
    if (entry.event_type != EventContentType::StelePickUp)
        return pickup;
    pickup.isSelectable = true;
    pickup.tacticsType = TacticsType::Stele;
    pickup.pickupItemId = 0;
    DateTime weekEnd = SummonRules::GetStelePickupResetTime(GameUtils::GetTime());
    if (const SteleSelectInfo* choice = SteleSelectInfoManager::Instance()->Find(entry.event_key); choice && GameUtils::GetTime() < choice->reset_time) {
        pickup.pickupItemId = choice->selectedPickupItemId;
        pickup.recordKey = SummonRules::GetStelePickupKey(entry.event_key, choice->reset_time);
        weekEnd = choice->reset_time;
    }
    pickup.endTime = std::min(pickup.endTime, weekEnd);
    return pickup;
}

std::vector<SummonPickup> SummonTacticsUtils::FindPickups()
{
    std::vector<SummonPickup> running;
    for (const EventContentType type : { EventContentType::SummonTacticsPickup, EventContentType::StelePickUp })
        for (const EventContentInfo* entry : EventContentUtils::FindEventContentInfos(type))
            if (entry->IsOngoing())
                running.push_back(Describe(*entry));
    return running;
}

Name SummonTacticsUtils::GetLockId(const SummonPickup& pickup)
{
    return pickup.tacticsType == TacticsType::Stele && ContentsLockUtils::CanEnterContents("Summon_Event") ? "Summon_Tactic_Stele" : "Summon_Event";
}

std::vector<const MetaSummonTacticsInfo*> SummonTacticsUtils::FindSelectablePickupMetaInfos(TacticsType tacticsType)
{
    std::vector<const MetaSummonTacticsInfo*> rows;
    for (const MetaSummonTacticsInfo* row : MetaInfoManager::metaSummonTacticsInfos)
        if (row->tactics_type == static_cast<int>(tacticsType) && row->pickupItemId >= 0)
            rows.push_back(row);
    return rows;
}

Task<bool> SummonTacticsUtils::SelectStelePickup(std::string eventKey, int pickupItemId)
{
    FollowCalendar(); // the new choice takes the place of the last one
    const auto running = FindPickups();
    const auto event = std::ranges::find(running, eventKey, &SummonPickup::eventKey);
    if (event == running.end() || !event->isSelectable || event->pickupItemId)
        co_return false;
    bool isChosen = false;
    co_await NetworkAPI::SelectStelePickup(eventKey, pickupItemId, [&](const NetworkReturnObject& reply) {
        isChosen = reply.isSuccess && SteleSelectInfoManager::Instance()->SetServerInfo(reply.returnValue).selectedPickupItemId == pickupItemId;
    });
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshTacticsSummon);
    SummonRedDotUtils::RefreshRedDot();
    co_return isChosen;
}

// --- rewards for summoning there --------------------------------------------------------------------------------------

std::vector<const MetaSummonTacticsPickupInfo*> SummonTacticsUtils::FindMetaPickupInfos(TacticsType tacticsType)
{
    constexpr int firstOfSteles = 10;
    std::vector<const MetaSummonTacticsPickupInfo*> ofSteles, others;
    for (const MetaSummonTacticsPickupInfo* row : MetaInfoManager::metaSummonTacticsPickupInfos)
        (row->id >= firstOfSteles ? ofSteles : others).push_back(row);
    return tacticsType == TacticsType::Stele && !ofSteles.empty() ? ofSteles : others;
}

int SummonTacticsUtils::GetNextPickupGoal(TacticsType tacticsType, const std::string& key)
{
    const auto steps = FindMetaPickupInfos(tacticsType);
    const int made = GetSummonExp(tacticsType, key);
    const auto next = std::ranges::find_if(steps, [made](const auto* step) { return step->requireExp > made; });
    return next == steps.end() ? 0 : (*next)->requireExp;
}

static ItemAmount OpenRewards(const SummonPickup& pickup, int& steps)
{
    ItemAmount reward;
    const MetaImageInfo* piece = SummonRules::FindPiece(pickup.tacticsType, pickup.pickupItemId);
    const int exp = SummonTacticsUtils::GetSummonExp(pickup.tacticsType, pickup.recordKey),
              received = SummonTacticsUtils::GetReceiveCount(pickup.tacticsType, pickup.recordKey);
    for (const MetaSummonTacticsPickupInfo* step : SummonTacticsUtils::FindMetaPickupInfos(pickup.tacticsType))
        if (piece && exp >= step->requireExp && received < step->level) {
            reward.itemId = piece->dataId;
            reward.amount += step->rewardItemAmount;
            steps++;
        }
    return reward;
}

bool SummonTacticsUtils::CanReceivePickupReward(const SummonPickup& pickup)
{
    int steps = 0;
    OpenRewards(pickup, steps);
    return steps > 0;
}

static ItemAmounts TakeRewards(const SummonPickup& pickup)
{
    int steps = 0;
    const ItemAmount reward = OpenRewards(pickup, steps);
    if (steps == 0)
        return {};
    SummonTacticsInfoManager::Instance()->Find(pickup.tacticsType, pickup.recordKey)->receive_count += steps;
    return { reward };
}

// The calendar keeps the last run until the next one begins, and a player's choice stays known until he makes another.
void SummonTacticsUtils::FollowCalendar()
{
    ItemAmounts owed;
    const auto add = [&owed](const SummonPickup& ended) {
        for (const ItemAmount& reward : TakeRewards(ended))
            AddAmount(owed, reward);
    };
    for (const EventContentInfo* entry : EventContentUtils::FindEventContentInfos(EventContentType::SummonTacticsPickup))
        if (entry->end_time < GameUtils::GetTime())
            add(Describe(*entry));
    for (const EventContentInfo* entry : EventContentUtils::FindEventContentInfos(EventContentType::StelePickUp))
        if (const SteleSelectInfo* choice = SteleSelectInfoManager::Instance()->Find(entry->event_key); choice && choice->reset_time <= GameUtils::GetTime())
            add({ .tacticsType = TacticsType::Stele,
                .pickupItemId = choice->selectedPickupItemId,
                .recordKey = SummonRules::GetStelePickupKey(entry->event_key, choice->reset_time) });
    EventContentUtils::PayOwed(owed);
    SummonRedDotUtils::RefreshRedDot();
}

void SummonTacticsUtils::ReceivePickupRewards(const SummonPickup& pickup)
{
    const ItemAmounts rewards = TakeRewards(pickup);
    if (rewards.empty())
        return;
    RewardUtils::Give(rewards, "PickUpRewardReceive", { .depthTag = UIUtils::DEPTH_40 });
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshTacticsSummon);
    SummonRedDotUtils::RefreshRedDot();
}

#include "battle/OfflineRewardPopup.h"
#include "battle/EnemyUtils.h"
#include "battle/EnemyWorth.h"
#include "battle/PlayerStatUtils.h"
#include "battle/RewardItemSlot.h"
#include "battle/StageUtils.h"
#include "data/GameConstantUtils.h"
#include "device/AdManager.h"
#include "displays/GainItemPopup.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "engine/Maps.h"
#include "framework/GameUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/SwitchComponent.h"
#include "framework/ToastPopup.h"
#include "player/ItemUtils.h"
#include "player/PlayerInfo.h"
#include "player/PlayerUtils.h"
#include "player/ServerSaveUtils.h"
#include "shop/ShopUtils.h"
#include <algorithm>

POPUP(OfflineRewardPopup)

OfflineReward OfflineReward::Compute(TimeSpan away)
{
    OfflineReward reward;
    const MetaGameConstantInfo& constants = GameConstantUtils::ConstantInfo();
    const MetaStageInfo* stage = StageUtils::GetMetaStageInfo(StageUtils::GetCurrentStageHighLevel());
    if (away < TimeSpan{ constants.offlineMinMinute * TimeSpan::minute } || !stage)
        return reward;
    const TimeSpan most{ constants.offlineMaxMinute * TimeSpan::minute };
    reward.isMost = away >= most;
    reward.away = std::min(away, most);

    const double kills =
        static_cast<double>(reward.away.ticks / TimeSpan::minute) * constants.offlineMinutePerKill * PlayerStatUtils::ComputeOfflineRewardBonusRate();
    const MetaEnemyInfo enemy = EnemyUtils::FindEnemyInfo(stage->_level);
    OrderedMap<Name, double> totals;
    for (const EnemyWorth::Drop& drop : EnemyWorth::DropsOf(enemy))
        if (const double amount = std::floor(kills * drop.Average()); amount > 0)
            totals[drop.itemId] += amount;
    if (!totals.Contains(ItemUtils::ITEM_ID_EXP))
        totals[ItemUtils::ITEM_ID_EXP] = kills * enemy.exp;

    for (const auto& [itemId, amount] : totals) {
        reward.itemIds.push_back(itemId);
        reward.amounts.push_back(amount);
        reward.displayAmounts.push_back(ItemUtils::WithGainRate(itemId, amount));
    }
    return reward;
}

void OfflineReward::Add(const OfflineReward& other)
{
    away.ticks += other.away.ticks;
    isMost |= other.isMost;
    for (std::size_t i = 0; i < other.itemIds.size(); i++) {
        const auto place = static_cast<std::size_t>(std::ranges::find(itemIds, other.itemIds[i]) - itemIds.begin());
        if (place == itemIds.size()) {
            itemIds.push_back(other.itemIds[i]);
            amounts.push_back(0);
            displayAmounts.push_back(0);
        }
        amounts[place] += other.amounts[i];
        displayAmounts[place] += other.displayAmounts[i];
    }
}

std::string OfflineReward::TimeText() const { return Format("{0:00}:{1:00}:00", away.ticks / TimeSpan::hour, away.ticks / TimeSpan::minute % 60); }

Task<> OfflineRewardPopup::Offer()
{
    const Ref<OfflineRewardPopup> popup = co_await CreatePopup();
    co_await GameTime::Until([popup] { return !popup || !popup->Object().IsActiveSelf(); }); // the sleep screen hides it at first
}

Task<> OfflineRewardPopup::OpenSample()
{
    if (PlayerInfo* player = PlayerUtils::CurrServerInfo())
        player->lastSaveTime = GameUtils::GetTime() - TimeSpan{ 8 * TimeSpan::hour };
    co_await CreatePopup();
}

void OfflineRewardPopup::Show()
{
    CommonPopup::Show();
    const OfflineReward stillOpen = std::exchange(reward, {}); // he left again without having closed it
    const bool isDoubled = std::exchange(isShowAd, false);
    const PlayerInfo* player = PlayerUtils::CurrServerInfo();
    constexpr int firstYear = 2023; // an earlier time is none
    if (!player || player->lastSaveTime.Get().Year() < firstYear)
        return RefreshSlotGenerator();
    reward = OfflineReward::Compute(GameUtils::GetTime() - player->lastSaveTime.Get());
    if (reward.itemIds.empty())
        return PopupManager::Instance()->HidePopup(this, { .isForceNotSave = true });
    OfflineReceiveReward(false);
    if (!isDoubled)
        reward.Add(stillOpen);
    timeText->SetText(reward.TimeText());
    mostNote->SetActive(reward.isMost);
    RefreshSlotGenerator();
    PopupManager::Instance()->HidePopup("SleepPopup");
}

void OfflineRewardPopup::Hide(bool isForceNotSave)
{
    isShowAd = false;
    reward = {};
    CommonPopup::Hide(isForceNotSave);
}

// The save notes the time, so the same minutes don't count again, also when a message has come up meanwhile.
void OfflineRewardPopup::OfflineReceiveReward(bool isShowGainItemPopup)
{
    if (isShowGainItemPopup)
        GainItemPopup::CreatePopup(JoinAmounts(reward.itemIds, reward.displayAmounts), { .depthTag = kind.depthTag }).Forget();
    PlayerManager::Instance()->EndAbsence();
    ItemUtils::AddItems(reward.itemIds, reward.amounts);
    ServerSaveUtils::SetOfflineSaveUnlock(true);
    ServerSaveUtils::UpdateServerInfos("OfflineReward");
}

void OfflineRewardPopup::RefreshSlotGenerator()
{
    adSwitchComponent->SetCase(isShowAd ? "AlreadyAd" : "AD");
    const auto slots = rewardSlotGenerator->CreateSlots<RewardItemSlot>(reward.itemIds.size());
    for (std::size_t i = 0; i < slots.size(); i++)
        slots[i]->SetInfo(reward.itemIds[i], reward.displayAmounts[i] * (isShowAd ? 2 : 1), 0);
}

void OfflineRewardPopup::TakeBonus()
{
    isShowAd = true;
    OfflineReceiveReward(true);
    RefreshSlotGenerator();
}

void OfflineRewardPopup::OnClickAdRewardButton()
{
    if (isShowAd)
        return;
    AdManager::ShowRewardAd([self = LifeRef<OfflineRewardPopup>(this)] {
        if (self && !self->isShowAd)
            self->TakeBonus();
    });
}

void OfflineRewardPopup::OnClickAlreadyAdRewardButton() { ToastPopup::CreatePopup("offline_reward_ad_already_desc").Forget(); }

bool OfflineRewardPopup::ClosesBeside() const { return isShowAd || ShopUtils::IsAdRemove(); }

// Whoever needs no advertisement doesn't leave the bonus behind.
void OfflineRewardPopup::OnClickCancelButton()
{
    if (ShopUtils::IsAdRemove())
        OnClickAdRewardButton();
    PopupManager::Instance()->HidePopup(this, { .isForceNotSave = true });
}

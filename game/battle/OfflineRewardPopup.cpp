#include "battle/OfflineRewardPopup.h"
#include "battle/EnemyUtils.h"
#include "battle/PlayerStatUtils.h"
#include "battle/RewardItemSlot.h"
#include "battle/StageUtils.h"
#include "data/GameConstantUtils.h"
#include "device/AdManager.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "engine/Maps.h"
#include "framework/GameUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/SwitchComponent.h"
#include "framework/ToastPopup.h"
#include "player/GainItemPopup.h"
#include "player/ItemUtils.h"
#include "player/PlayerInfo.h"
#include "player/PlayerUtils.h"
#include "player/ServerSaveUtils.h"
#include "shop/ShopUtils.h"

POPUP(OfflineRewardPopup)

static const Name gold = "item_gold", experience = "item_exp";

OfflineReward OfflineReward::Compute(TimeSpan away)
{
    OfflineReward reward;
    const MetaGameConstantInfo& constants = GameConstantUtils::ConstantInfo();
    const MetaStageInfo* stage = StageUtils::GetMetaStageInfo(StageUtils::GetCurrentStageHighLevel());
    if (away < TimeSpan{ constants.offlineMinMinute * TimeSpan::minute } || !stage)
        return reward;
    reward.away = std::min(away, TimeSpan{ constants.offlineMaxMinute * TimeSpan::minute });

    const double kills = static_cast<double>(reward.away.ticks / TimeSpan::minute) * constants.offlineMinutePerKill * PlayerStatUtils::ComputeOfflineRewardBonusRate();
    const MetaEnemyInfo enemy = EnemyUtils::FindEnemyInfo(stage->_level);
    OrderedMap<Name, double> totals;
    for (std::size_t i = 0; i < enemy.dropItemIds.size(); i++) {
        const Name itemId = enemy.dropItemIds[i];
        const float chance = enemy.dropItemRatios[i] * static_cast<float>(PlayerStatUtils::ComputeDropBonusRate(itemId));
        const double each = (enemy.dropItemMinAmounts[i] + enemy.dropItemMaxAmounts[i]) * 0.5 * chance * PlayerStatUtils::ComputeDropAmountBonusRate(itemId);
        if (const double amount = std::floor(kills * each); amount > 0)
            totals[itemId] += amount;
    }
    if (!totals.Contains(experience))
        totals[experience] = kills * enemy.exp;

    for (const auto& [itemId, amount] : totals) {
        reward.itemIds.push_back(itemId);
        reward.amounts.push_back(amount);
        reward.displayAmounts.push_back(amount * (itemId == gold ? PlayerStatUtils::GainBonusRateGold.ComputeValue()
            : itemId == experience                               ? PlayerStatUtils::GainBonusRateExp.ComputeValue()
                                                                 : 1));
    }
    return reward;
}

std::string OfflineReward::TimeText() const { return Format("{0:00}:{1:00}:00", away.ticks / TimeSpan::hour, away.ticks / TimeSpan::minute % 60); }

Task<> OfflineRewardPopup::OpenSample()
{
    if (PlayerInfo* player = PlayerUtils::CurrServerInfo())
        player->lastSaveTime = GameUtils::GetTime() - TimeSpan{ 8 * TimeSpan::hour };
    co_await CreatePopup();
}

void OfflineRewardPopup::Show()
{
    CommonPopup::Show();
    isShowAd = false;
    reward = {};
    const PlayerInfo* player = PlayerUtils::CurrServerInfo();
    constexpr int firstYear = 2023; // an earlier time is none
    if (!player || player->lastSaveTime.Get().Year() < firstYear)
        return RefreshSlotGenerator();
    reward = OfflineReward::Compute(GameUtils::GetTime() - player->lastSaveTime.Get());
    if (reward.itemIds.empty())
        return PopupManager::Instance()->HidePopup(this, true);
    if (timeText)
        timeText->SetText(reward.TimeText());
    OfflineReceiveReward(false);
    RefreshSlotGenerator();
    PopupManager::Instance()->HidePopup("SleepPopup");
}

void OfflineRewardPopup::Hide(bool isForceNotSave)
{
    isShowAd = false;
    CommonPopup::Hide(isForceNotSave);
}

// The save notes the time, so the same minutes don't count again.
void OfflineRewardPopup::OfflineReceiveReward(bool isShowGainItemPopup)
{
    if (isShowGainItemPopup)
        GainItemPopup::CreatePopup(reward.itemIds, reward.displayAmounts).Forget();
    if (PlayerInfo* player = PlayerUtils::CurrServerInfo())
        player->isChangedValue = true;
    ItemUtils::AddItems(reward.itemIds, reward.amounts);
    ServerSaveUtils::SetOfflineSaveUnlock(true);
    ServerSaveUtils::UpdateServerInfos("OfflineReward");
}

void OfflineRewardPopup::RefreshSlotGenerator()
{
    if (adSwitchComponent)
        adSwitchComponent->SetCase(isShowAd ? "AlreadyAd" : "AD");
    if (!rewardSlotGenerator)
        return;
    const std::size_t count = reward.itemIds.size();
    const auto slots = rewardSlotGenerator->CreateSlots<RewardItemSlot>(isShowAd ? count * 2 : count);
    for (std::size_t i = 0; i < slots.size(); i++)
        slots[i]->SetInfo(reward.itemIds[i % count], reward.displayAmounts[i % count], 0);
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

// Whoever needs no advertisement shouldn't leave the bonus behind.
void OfflineRewardPopup::OnClickCancelButton()
{
    if (ShopUtils::IsAdRemove() && !isShowAd && !reward.itemIds.empty())
        ToastPopup::CreatePopup("OfflineRewardBonusAlarm").Forget();
    else
        PopupManager::Instance()->HidePopup(this, true);
}

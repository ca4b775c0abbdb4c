#include "growth/AlchemyRewardPopup.h"
#include "displays/BuyItemSlot.h"
#include "displays/ItemDisplay.h"
#include "displays/ToastPopupWithImage.h"
#include "dungeons/ContentsUtils.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "framework/CountSelector.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "player/ItemUtils.h"
#include "player/PlayerUtils.h"
#include "player/RewardUtils.h"
#include "quests/TutorialEffect.h"

POPUP(AlchemyRewardPopup)

bool AlchemyRewardPopup::IsOpen() { return ContentsTowerUtils::GetClearFloor(ContentsTowerType::Normal) >= neededFloors; }

ItemAmounts AlchemyRewardPopup::FindRewards(double count)
{
    const MetaContentsTowerInfo* floor =
        ContentsTowerUtils::GetMetaInfo(ContentsTowerType::Normal, ContentsTowerUtils::GetClearFloor(ContentsTowerType::Normal));
    ItemAmounts reward = floor ? floor->sweepItemInfos : ItemAmounts();
    for (ItemAmount& item : reward)
        item.amount *= count;
    return reward;
}

void AlchemyRewardPopup::OnEnabled()
{
    CommonPopup::OnEnabled();
    sweepCountSelector->Object().GetInChildren<TutorialEffectGenerator>()->LeadOnlyTo(makesStronger); // all at once
    EventUtils::Listen(
        Shown(), EventName::RefreshItemAmount, Handler<Name>([this](Name) { Refresh(); })); // tickets come, and a floor that he clears brings something
}

void AlchemyRewardPopup::SetInfo()
{
    sweepCountSelector->SetInfo(1, 1, ItemUtils::GetItemAmount(SWEEP_TICKET_KEY), { this, &AlchemyRewardPopup::ShowReward });
    Refresh();
}

void AlchemyRewardPopup::Refresh()
{
    towerFloorText->SetText(Format(Text("dungeon_level_tower"), ContentsTowerUtils::GetClearFloor(ContentsTowerType::Normal)));
    sweepCountSelector->SetMost(ItemUtils::GetItemAmount(SWEEP_TICKET_KEY));
    sweepButton->SetUsable(ItemUtils::HasItem(SWEEP_TICKET_KEY)); // else the way out
    ShowReward(sweepCountSelector->Value());
}

void AlchemyRewardPopup::ShowReward(double count)
{
    priceDisplay->SetInfo(SWEEP_TICKET_KEY, count);
    const ItemAmounts reward = FindRewards(count);
    towerFloorRewardItem->Object().SetActive(!reward.empty());
    if (!reward.empty())
        towerFloorRewardItem->SetInfo(reward.front().itemId, reward.front().amount);
}

void AlchemyRewardPopup::ClickSweep()
{
    const double count = sweepCountSelector->Value();
    if (!ItemUtils::HasItem(SWEEP_TICKET_KEY, count))
        return ToastPopupWithImage::CreatePopupWithLackMsg(SWEEP_TICKET_KEY).Forget();
    const ItemAmounts reward = FindRewards(count);
    if (reward.empty()) // no floor was ever cleared
        return ToastPopup::CreatePopup(Format(Text("guideQuest_clear_tower"), 1, 0)).Forget();
    ItemUtils::AddItemWithEvent(SWEEP_TICKET_KEY, -count);
    RewardUtils::Give(reward, "GameDB/UpdateAllDatas.php");
    SetInfo();
}

void AlchemyRewardPopup::ClickMove()
{
    if (!PlayerUtils::IsOnRoad())
        return ToastPopup::CreatePopup("dungeon_stage").Forget();
    PopupManager::Instance()->LeadTo("ContentsPopup", "Challenge");
}

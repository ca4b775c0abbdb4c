/*
 * Lets the player choose how many sweeps to pay for and shows price and rewards for that number.
 * SetInfo keeps the row and sets up the selector, Refresh takes ticket and limit from the current
 * sweep, and ShowReward redraws at each new count.
 */
#include "dungeons/ContentsSweepPopup.h"
#include "displays/BuyItemSlot.h"
#include "displays/ItemDisplay.h"
#include "dungeons/ContentsChallenge.h"
#include "dungeons/ContentsUtils.h"
#include "engine/Label.h"
#include "framework/CountSelector.h"
#include "framework/EventUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/SpriteChanger.h"
#include "player/ItemUtils.h"
#include "quests/TutorialEffect.h"

POPUP(ContentsSweepPopup)

Task<> ContentsSweepPopup::OpenSample()
{
    const MetaContentsInfo& vault = *ContentsUtils::FindMetaInfo("dungeon_1");
    ContentsUtils::SetContentsStage(vault.id, 2);
    co_await CreatePopup(vault);
}

void ContentsSweepPopup::OnEnabled()
{
    CommonPopup::OnEnabled();
    EventUtils::Listen(
        Shown(), EventName::RefreshItemAmount, Handler<Name>([this](Name) { Refresh(); })); // tickets come, and a fight that he wins brings something
}

void ContentsSweepPopup::SetInfo(const MetaContentsInfo* contents)
{
    metaContentsInfo = contents;
    for (auto* place : Object().GetAllInChildren<TutorialEffectGenerator>()) // all keys at once, then the sweep
        place->LeadOnlyTo(ContentsUtils::FindGuideQuest(*contents).value_or(makesStronger));
    // Has to come before Refresh, which sets the selector's upper limit and reads its value.
    countSelector->SetInfo(1, 1, 1, { this, &ContentsSweepPopup::ShowReward });
    Refresh();
}

void ContentsSweepPopup::Refresh()
{
    const auto sweep = ContentsChallenge::FindSweep(*metaContentsInfo);
    // What was shown last stays, including the ticket id.
    if (!sweep) // any more: the button says why
        return;
    enterTicketId = sweep->ticket;
    ticketPicture->ChangeSprite(ItemUtils::FindImageInfo(enterTicketId));
    descText->SetText(sweep->question);
    countSelector->SetMost(ItemUtils::GetItemAmount(enterTicketId));
    // Read after the limit is set, so that price and rewards fit the count that the selector now
    // holds.
    ShowReward(countSelector->Value());
}

// The count is multiplied in before the gain rate: 50 of an item at count 3 asks for the rate on
// 150. Without a sweep the reward list is emptied.
void ContentsSweepPopup::ShowReward(double count)
{
    priceDisplay->SetInfo(enterTicketId, count);
    ItemAmounts rewards;
    if (const auto sweep = ContentsChallenge::FindSweep(*metaContentsInfo))
        for (const ItemAmount& reward : sweep->rewards)
            AddAmount(rewards, { reward.itemId, ItemUtils::WithGainRate(reward.itemId, reward.amount * count) });
    BuyItemSlot::ShowAll(*rewardItemSlotGenerator, rewards);
}

void ContentsSweepPopup::ClickClearButton()
{
    // Pays with the ticket that Refresh stored last, then closes the window without waiting for a
    // result.
    ContentsChallenge::SweepContents(*metaContentsInfo, enterTicketId, static_cast<int>(countSelector->Value()));
    OnClickCancelButton();
}

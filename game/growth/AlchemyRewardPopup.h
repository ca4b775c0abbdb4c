#pragma once
#include "framework/PopupManager.h"

class BuyItemSlot;
class CountSelector;
class Label;
class PriceDisplay;
class TutorialEffectGenerator;
struct ItemAmount;

// The rewards of the highest floor that the player has cleared in the tower, again, for sweep tickets.
class AlchemyRewardPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/growth/AlchemyRewardPopup" };
    static constexpr const char* SWEEP_TICKET_KEY = "item_dungeon_ElementSweep";
    static constexpr int neededFloors = 100; // of the tower, before anything is swept
    static bool IsOpen();
    static std::vector<ItemAmount> FindRewards(double count); // for so many tickets; none: no floor was ever cleared
    static Task<Ref<AlchemyRewardPopup>> CreatePopup() { return PopupManager::ShowPopup<AlchemyRewardPopup>(); }

    void SetInfo();
    void Refresh();
    void ClickSweep();
    void ClickMove();

    void OnEnabled() override;
    FIELDS(CommonPopup, priceDisplay, towerFloorText, towerFloorRewardItem, sweepCountSelector, sweepButton)
    OPERATIONS(AlchemyRewardPopup, CommonPopup, ClickSweep, ClickMove)

private:
    void ShowReward(double count);

    Needed<PriceDisplay> priceDisplay;
    Needed<Label> towerFloorText;
    Needed<BuyItemSlot> towerFloorRewardItem;
    Needed<CountSelector> sweepCountSelector;
    Needed<TutorialEffectGenerator> sweepButton;
};

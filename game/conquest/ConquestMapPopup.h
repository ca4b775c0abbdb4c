#pragma once
#include "data/ConquestTables.h"
#include "framework/PopupManager.h"

class BuyItemSlot;
class ElementSlot;
class Image;
class Label;
class RemainTimer;
class SlotGenerator;
class SpriteChanger;
class SwitchComponent;
class UIButton;

// A fort on the map: how many it holds or when it opens, and whether the player's flag stands there.
class ConquestMapNode : public Component {
public:
    void SetInfo(const MetaContentsConquestInfo& row);
    void OnClickEnter();
    FIELDS(Component, fort, raritySprite, nodeNameText, rankText, flag, flagCloth, remainTimeUntilEntry, closedGbj, buffAreaGbj)
    OPERATIONS(ConquestMapNode, Component, OnClickEnter)

private:
    Needed<Image> fort, flagCloth;
    Needed<SpriteChanger> raritySprite;
    Needed<Label> nodeNameText, rankText;
    Needed<GameObject> flag, closedGbj;
    std::vector<Ref<GameObject>> buffAreaGbj; // what marks the rich land
    Needed<RemainTimer> remainTimeUntilEntry;
    const MetaContentsConquestInfo* _metaContentsConquestInfo = nullptr;
};

// One of the three places that the player can hold.
class ConquestMapMyInfoNodeSlot : public Component {
public:
    void SetInfo(const MetaContentsConquestInfo* row); // null: it is free
    void OnClickCancelOccupy();
    FIELDS(Component, occupySwitch, fort, nodeNameText, rankText, expectedPointText, rewardBonusText, cancelOccupyBtn, cancelOccupyBtnRedDotGbj)
    OPERATIONS(ConquestMapMyInfoNodeSlot, Component, OnClickCancelOccupy)

private:
    Needed<SwitchComponent> occupySwitch;
    Needed<Image> fort;
    Needed<Label> nodeNameText, rankText, expectedPointText, rewardBonusText;
    Needed<UIButton> cancelOccupyBtn;
    Needed<GameObject> cancelOccupyBtnRedDotGbj;
    const MetaContentsConquestInfo* _metaContentsConquestInfo = nullptr;
};

// The land with its forts, the player's own ones below, and the medals that wait for him.
class ConquestMapPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/conquest/ConquestMapPopup", .page = "ContentsPopup", .pageTab = "Season" };
    static Task<Ref<ConquestMapPopup>> CreatePopup();

    void SetInfo();
    void Refresh();
    void OnClickBuffs();
    void OnClickTakeReward();
    void OnClickRanks();
    void OnClickMissions();
    void OnClickExchange();

    void OnEnabled() override;
    FIELDS(CommonPopup, nodeSlotGenerator, myNodeSlotGenerator, blessElementSlot, aggregationRemainTimer, takeRewardButton, takeRewardText, takeRewardRedDot,
        limitedProductInfoSwitch, limitedProductRemainTimer, limitedProductBonusText, seasonStartTimer)
    OPERATIONS(ConquestMapPopup, CommonPopup, OnClickBuffs, OnClickTakeReward, OnClickRanks, OnClickMissions, OnClickExchange)

private:
    LifeTask Renew();
    LifeTask FollowHours();

    Needed<SlotGenerator> nodeSlotGenerator, myNodeSlotGenerator;
    Needed<ElementSlot> blessElementSlot;
    Needed<UIButton> takeRewardButton;
    Needed<GameObject> takeRewardRedDot;
    Needed<RemainTimer> aggregationRemainTimer, limitedProductRemainTimer, seasonStartTimer;
    Needed<Label> takeRewardText, limitedProductBonusText;
    Needed<SwitchComponent> limitedProductInfoSwitch;
};

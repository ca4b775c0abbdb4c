#pragma once
#include "data/EventTables.h"
#include "framework/PopupManager.h"
#include "framework/SwitchComponent.h"

class CollectionDisplay;
class ConsecutiveButton;
class ContentsCard;
class GaugeDisplay;
class GoodsChest;
class ItemDisplay;
class Label;
class LockCover;
class LongList;
class MissionDisplay;
class PriceDisplay;
class RankPodium;
class RankSlot;
class RemainTimer;
class ShopProductPage;
class SlotGenerator;
class UIButton;
class UITabGroupBase;

// A page of the festival: its name and the time that is left stand on each.
class FestivalPage : public CaseInitializer {
public:
    void Init(std::string key) override;

    void OnEnabled() override;
    FIELDS(CaseInitializer, titleText, remainTimer)

protected:
    virtual void Refresh() = 0;

private:
    Needed<Label> titleText;
    Needed<RemainTimer> remainTimer;
};

// The picture that is collected, and the chest that brings its pieces. Holding the button goes on opening it, up to the next level.
class EventCollectionInitializer : public FestivalPage {
public:
    void OnClickTooltip();

    void OnCreated() override;
    FIELDS(FestivalPage, picture, chest, descText, levelText, gauge, pointsDisplay, price, openButton)
    OPERATIONS(EventCollectionInitializer, FestivalPage, OnClickTooltip)

private:
    void Refresh() override;
    void Open();

    Needed<CollectionDisplay> picture;
    Needed<GoodsChest> chest;
    Needed<Label> descText, levelText;
    Needed<GaugeDisplay> gauge;
    Needed<ItemDisplay> pointsDisplay;
    Needed<PriceDisplay> price;
    Needed<ConsecutiveButton> openButton;
};

class EventCollectionMissionSlot : public Component {
public:
    void SetInfo(const MetaEventCollectionMissionInfo& row);
    FIELDS(Component, mission, _lockGbj)

private:
    Needed<MissionDisplay> mission;
    Needed<LockCover> _lockGbj;
};
class EventCollectionMissionInitializer : public FestivalPage {
public:
    void ClickedReceiveAllReward();

    void OnCreated() override;
    void OnEnabled() override;
    FIELDS(FestivalPage, weeks, weekDesc, missions, claimAllButton)
    OPERATIONS(EventCollectionMissionInitializer, FestivalPage, ClickedReceiveAllReward)

private:
    void Refresh() override;
    void ShowWeek(const std::string& key);
    std::string shownWeek;
    Needed<UITabGroupBase> weeks;
    Needed<Label> weekDesc;
    Needed<SlotGenerator> missions;
    Needed<UIButton> claimAllButton;
};

// The festival's own dungeon, stage by stage.
class CollectionContentsSlot : public Component {
public:
    void SetInfo(const std::string& name, const ItemAmounts& rewards, bool isCleared);
    FIELDS(Component, stageText, rewardSlots, clearMark)

private:
    Needed<Label> stageText;
    Needed<SlotGenerator> rewardSlots;
    Needed<GameObject> clearMark;
};
class EventCollectionContentsInitializer : public FestivalPage {
public:
    FIELDS(FestivalPage, cardPlace, ticketDisplay, stages)

private:
    void Refresh() override;
    Needed<GameObject> cardPlace; // of the card that all dungeons have
    Ref<ContentsCard> card;
    Needed<ItemDisplay> ticketDisplay;
    Needed<LongList> stages;
};

class CaseCollectionRankInitializer : public FestivalPage {
public:
    void Init(std::string key) override;
    void OnClickTooltip();

    void OnEnabled() override;
    FIELDS(FestivalPage, podium, ranks, emptyObject, untoldObject, myRankSlot)
    OPERATIONS(CaseCollectionRankInitializer, FestivalPage, OnClickTooltip)

private:
    void Refresh() override;
    Needed<RankPodium> podium;
    Needed<LongList> ranks; // from the fourth on
    Needed<GameObject> emptyObject, untoldObject;
    Needed<RankSlot> myRankSlot;
};

// What the festival sells, as long as it runs.
class EventCollectionShopCase : public FestivalPage {
public:
    void Init(std::string key) override;
    FIELDS(FestivalPage, goods)

private:
    void Refresh() override {}
    Needed<ShopProductPage> goods;
};

// The festival that runs now. It closes with it.
class EventCollectionPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/events/EventCollectionPopup", .depthTag = UIUtils::DEPTH_30 };
    static Task<Ref<EventCollectionPopup>> CreatePopup(std::string tabKey = {}) { return PopupManager::ShowPopup<EventCollectionPopup>(std::move(tabKey)); }

    void SetInfo(const std::string& tabKey);

    void OnCreated() override;
    void OnEnabled() override;
    FIELDS(CommonPopup, tabs)

private:
    void CloseAfterEnd();
    Needed<UITabGroupBase> tabs;
};

// What levels, places and the last level are worth.
class EventCollectionRewardPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/events/EventCollectionRewardPopup", .IsSaveWhenHidePopup = false };
    static Task<Ref<EventCollectionRewardPopup>> CreatePopup(std::string tabKey = "level")
    {
        return PopupManager::ShowPopup<EventCollectionRewardPopup>(std::move(tabKey));
    }

    void SetInfo(const std::string& tabKey);

    void OnCreated() override;
    void OnEnabled() override;
    FIELDS(CommonPopup, titleText, tabs, rewards)

private:
    void ShowTab(const std::string& key);
    Needed<Label> titleText;
    Needed<UITabGroupBase> tabs;
    Needed<SlotGenerator> rewards;
    int festival = 0; // whose rewards these are
};

#pragma once
#include "data/MetaImageInfo.h"
#include "framework/PopupManager.h"

class Label;
class RankBadge;
class RemainTimer;
class SlotGenerator;
class UITabGroupBase;
struct MetaRankRewardInfo;

// What some places are worth, or anything else that is reached.
class RankRewardSlot : public Component {
public:
    void SetInfo(const MetaRankRewardInfo& row);
    void SetInfo(int startRank, int endRank, const ItemAmounts& goods);
    void SetInfo(const std::string& title, const ItemAmounts& rewards);
    void SetHighlighted(bool isOn); // what everybody gets at least

    void OnCreated() override;
    FIELDS(Component, switchRank, chest, rankText, rewardItemSlotGenerator)

private:
    Needed<RankBadge> switchRank;
    Needed<GameObject> chest; // in place of a medal
    Needed<Label> rankText;
    Needed<SlotGenerator> rewardItemSlotGenerator;
    Color usual;
};

// The leaderboards: who stands where, and what it brings.
class RankPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/conquest/RankPopup", .IsSaveWhenHidePopup = false };
    static Task<Ref<RankPopup>> CreatePopup(std::string rankName);
    static Task<> OpenSample();

    void SetInfo(const std::string& rankName);
    void ClickRankNameTab(const std::string& key);

    void OnCreated() override;
    FIELDS(CommonPopup, titleText, rankAggregationRemainTimer, rankNameTabGroup, rankInfoTabGroup, rewards, descText, countedText)

private:
    void CountDown();
    LifeTask Recount();
    LifeTask Refresh(std::string rankName);
    void ShowBoard();

    Needed<Label> titleText, descText;
    Needed<Label> countedText; // whoever has come further since wonders
    Needed<RemainTimer> rankAggregationRemainTimer;
    Needed<UITabGroupBase> rankNameTabGroup, rankInfoTabGroup;
    Needed<SlotGenerator> rewards;
    std::string currentRankName;
};

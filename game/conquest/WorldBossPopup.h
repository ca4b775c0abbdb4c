#pragma once
#include "conquest/WorldBossUtils.h"
#include "dungeons/ContentsCards.h"
#include "framework/PopupManager.h"

class BossDisplay;
class ContentsPresetSwitch;
class Figure;
class GaugeDisplay;
class Image;
class Label;
class PriceDisplay;
class RemainTimer;
class SlotGenerator;
class SwitchComponent;
class UIButton;
class UITabGroupBase;

// A fort or the castle on the land: when it opens, how long it still stands, and what has become of it.
class WorldBossHolder : public Component {
public:
    void Refresh();
    void OnClickHolder();

    void OnEnabled() override;
    FIELDS(Component, nodeId, nodeNameText, stateSwitchComponent, building, boss, openMarks, arrow, remainTimer, openTimer, endText, endMark)
    OPERATIONS(WorldBossHolder, Component, OnClickHolder)

private:
    int nodeId = 0;
    std::vector<Ref<Label>> nodeNameText; // for each state
    std::vector<Ref<GameObject>> openMarks;
    Needed<Label> endText;
    Needed<SwitchComponent> stateSwitchComponent;
    Needed<Image> building;
    Needed<Figure> boss;
    Needed<RemainTimer> remainTimer, openTimer;
    Needed<GameObject> endMark, arrow;
};

// The land of the world bosses.
class WorldBossPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/conquest/WorldBossPopup", .page = "ContentsPopup", .pageTab = "Season" };
    static Task<> CreatePopup();

    void OnClickRanks();

    void OnEnabled() override;
    FIELDS(CommonPopup)
    OPERATIONS(WorldBossPopup, CommonPopup, OnClickRanks)

private:
    LifeTask BeginDay();
};

// One boss: how much of him is left, what he brings, and the way to him.
class ContentsWorldBossDetailPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{
        .path = "templates/conquest/ContentsWorldBossDetailPopup", .IsSaveWhenHidePopup = false, .page = "ContentsPopup", .pageTab = "Season"
    };
    static Task<> CreatePopup(const WorldBossUtils::Node* node);
    static Task<> OpenSample() { return CreatePopup(WorldBossUtils::FindNodeInfo(1)); }

    void SetInfo(const WorldBossUtils::Node* node);
    void RefreshUI();
    void OnClickRanks();
    void OnClickChallenge();

    void OnEnabled() override;
    FIELDS(CommonPopup, titleText, scene, stand, recordText, gauge, progressText, clearObject, rewards, clearRewardsText, clearRewards, preset, challengeButton,
        enterPrice)
    OPERATIONS(ContentsWorldBossDetailPopup, CommonPopup, OnClickRanks, OnClickChallenge)

private:
    Needed<Label> titleText, recordText, progressText, clearRewardsText;
    Needed<Image> scene;
    Needed<BossDisplay> stand;
    Needed<GaugeDisplay> gauge;
    Needed<GameObject> clearObject;
    Needed<SlotGenerator> rewards, clearRewards;
    Needed<ContentsPresetSwitch> preset;
    Needed<UIButton> challengeButton;
    Needed<PriceDisplay> enterPrice;
    const WorldBossUtils::Node* curNodeInfo = nullptr;
    const MetaContentsInfo* curMetaContentInfo = nullptr;
};

// Who has come how far with each boss this week. Ranks are worth something at the castle only.
class ContentsWorldBossRankPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/conquest/ContentsWorldBossRankPopup", .IsSaveWhenHidePopup = false };
    static Task<> CreatePopup(int nodeId = 1) { co_await PopupManager::ShowPopup<ContentsWorldBossRankPopup>(nodeId); }

    void SetInfo(int nodeId);
    void ClickNodeTab(const std::string& key);

    void OnCreated() override;
    void OnEnabled() override;
    FIELDS(CommonPopup, titleText, emptyText, building, boss, nodeTabGroup, rankInfoTabGroup, rankAggregationRemainTimer, rewards)

private:
    LifeTask Refresh(int nodeId);
    void ShowRanks();

    Needed<Label> titleText, emptyText;
    Needed<Image> building;
    Needed<Figure> boss;
    Needed<UITabGroupBase> nodeTabGroup, rankInfoTabGroup;
    Needed<RemainTimer> rankAggregationRemainTimer;
    Needed<SlotGenerator> rewards;
    int shownNode = 0;
};

// Its card in the dungeons' hub: what is left of each, and the way to the land.
class ContentsWorldBossSlot : public ContentsCard {
public:
    void SetInfo(const MetaContentsInfo& row) override;
    void OnClickChallenge();

    void OnEnabled() override;
    FIELDS(ContentsCard, _name, worldbossStatus, _enterPriceDisplay, _worldbossSeasonTimer, nodePictures, nodeTexts, boss)
    OPERATIONS(ContentsWorldBossSlot, ContentsCard, OnClickChallenge)

private:
    void RefreshNodeArea();
    LifeTask TickNodeRefresh();
    LifeTask Enter();

    Needed<Label> _name, worldbossStatus;
    Needed<PriceDisplay> _enterPriceDisplay;
    Needed<RemainTimer> _worldbossSeasonTimer;
    std::vector<Ref<Image>> nodePictures;
    std::vector<Ref<Label>> nodeTexts;
    Needed<Figure> boss;
    Name shownBoss;
};

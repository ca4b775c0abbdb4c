#pragma once
#include "data/ConquestTables.h"
#include "framework/PopupManager.h"

class BuyItemSlot;
class GaugeDisplay;
class Image;
class Label;
class SlotGenerator;
class SwitchComponent;
class UITabGroupBase;

// A fort that the guild is to hold with many members.
class ConquestGuildMissionSlot : public Component {
public:
    void SetInfo(const MetaContentsConquestGuildMissionInfo& row);
    void OnClickShowRankInfos();
    FIELDS(Component, itemSlot, descText, progressDisplay)
    OPERATIONS(ConquestGuildMissionSlot, Component, OnClickShowRankInfos)

private:
    Needed<BuyItemSlot> itemSlot;
    Needed<Label> descText;
    Needed<GaugeDisplay> progressDisplay;
    const MetaContentsConquestGuildMissionInfo* metaGuildMissionInfo = nullptr;
};

// Who of the guild stands on a fort.
class ConquestGuildMissionRankPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/conquest/ConquestGuildMissionRankPopup", .IsSaveWhenHidePopup = false };
    static Task<Ref<ConquestGuildMissionRankPopup>> CreatePopup(int nodeId);
    static Task<> OpenSample() { co_await CreatePopup(1); }

    void SetInfo(int nodeId);

    void OnEnabled() override;
    FIELDS(CommonPopup, nodeNameText, maxDominancePlayerText, fort)

private:
    LifeTask Renew();

    int nodeId = 0;
    Needed<Label> nodeNameText, maxDominancePlayerText;
    Needed<Image> fort;
};

// What there is to do on the map this season, alone and with the guild.
class ConquestMissionPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/conquest/ConquestMissionPopup", .page = "ContentsPopup", .pageTab = "Season" };
    static Task<Ref<ConquestMissionPopup>> CreatePopup() { return PopupManager::ShowPopup<ConquestMissionPopup>(); }

    void SetInfo();
    void Refresh();
    void OnClickReceiveAll();

    void OnCreated() override;
    void OnEnabled() override;
    FIELDS(CommonPopup, missionTabGroup, pages, missionSlotGenerator, guildMissionSlotGenerator)
    OPERATIONS(ConquestMissionPopup, CommonPopup, OnClickReceiveAll)

private:
    LifeTask SetMissionTab(std::string key);

    Needed<UITabGroupBase> missionTabGroup;
    Needed<SwitchComponent> pages;
    Needed<SlotGenerator> missionSlotGenerator, guildMissionSlotGenerator;
};

#pragma once
#include "framework/PopupManager.h"
#include "framework/TabPages.h"

class ItemDisplay;
class UITabGroupBase;

NAMED_ENUM(GuildTab, GuildInfo, GuildAttendance, GuildMission, GuildBuff, GuildRaid, GuildRank, GuildShop, GuildVisitor)
using GuildPages = TabPageList<GuildTab>;

// The hall of the player's guild.
class GuildPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/guild/GuildPopup", .IsSaveWhenHidePopup = false };
    static Task<Ref<GuildPopup>> CreatePopup(std::string tabKey) { return PopupManager::ShowPopup<GuildPopup>(std::move(tabKey)); }
    static Task<> OpenSample();

    void SetInfo(const std::string& key);
    void ClickTabGuildCategory(const std::string& key);
    void OnGuildRaidHideObjBtn();

    void Show() override;
    void OnCreated() override;
    void OnEnabled() override;
    FIELDS(CommonPopup, pages, tabGroupGuild, guildBuffEnhanceItemDisplay, guildRaidHideObjBtn)
    OPERATIONS(GuildPopup, CommonPopup, OnGuildRaidHideObjBtn)

private:
    LifeTask Open(std::string key); // once the server has told what it shows
    void ShowFreePoints();
    Needed<TabPages> pages;
    Needed<UITabGroupBase> tabGroupGuild;
    Needed<ItemDisplay> guildBuffEnhanceItemDisplay;
    Needed<GameObject> guildRaidHideObjBtn;
    int opening = 0;                                       // only the latest tab shows
    std::string shownTab{ EnumName(GuildTab::GuildInfo) }; // to which a closed one leads back
};

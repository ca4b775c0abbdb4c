#pragma once
#include "framework/PopupManager.h"

class ItemDisplay;
class SwitchComponent;
class UIButton;
class UITabGroupBase;

// What the master and his deputies look after: who wants to join, and the emblem. Deputies may only look at the applicants.
class GuildSettingPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/guild/GuildSettingPopup", .IsSaveWhenHidePopup = false };
    static Task<> CreatePopup();

    void SetInfo();
    void OnClickTab(const std::string& key);
    void OnClickGuildDestroyBtn();

    void OnCreated() override;
    void OnEnabled() override;
    FIELDS(CommonPopup, tabGroup, pages, guildDestroyBtn, guildBuffEnhanceItemDisplay)
    OPERATIONS(GuildSettingPopup, CommonPopup, OnClickGuildDestroyBtn)

private:
    void ShowWhoMayDisband();
    Needed<UITabGroupBase> tabGroup;
    Needed<SwitchComponent> pages;
    Needed<UIButton> guildDestroyBtn;
    Needed<ItemDisplay> guildBuffEnhanceItemDisplay;
};

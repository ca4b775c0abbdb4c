#pragma once
#include "framework/PopupManager.h"

class PriceDisplay;
class TextField;
class UITabGroupBase;

// Founds a guild: its name, and who may join.
class GuildFoundPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/guild/GuildFoundPopup", .IsSaveWhenHidePopup = false };
    static Task<Ref<GuildFoundPopup>> CreatePopup() { return PopupManager::CreatePopup<GuildFoundPopup>(); }

    void Show() override;
    void ClickGuildFoundButton();
    FIELDS(CommonPopup, nameField, joinTabs, priceDisplay)
    OPERATIONS(GuildFoundPopup, CommonPopup, ClickGuildFoundButton)

private:
    static Task<> Found(std::string name, bool isAutoJoin);

    Needed<TextField> nameField;
    Needed<UITabGroupBase> joinTabs;
    Needed<PriceDisplay> priceDisplay;
};

class GuildNameChangePopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/guild/GuildNameChangePopup", .IsSaveWhenHidePopup = false };
    static Task<Ref<GuildNameChangePopup>> CreatePopup() { return PopupManager::CreatePopup<GuildNameChangePopup>(); }

    void Show() override;
    void ClickChangeGuildname();
    FIELDS(CommonPopup, nameField, priceDisplay)
    OPERATIONS(GuildNameChangePopup, CommonPopup, ClickChangeGuildname)

private:
    static Task<> Change(std::string name);

    Needed<TextField> nameField;
    Needed<PriceDisplay> priceDisplay;
};

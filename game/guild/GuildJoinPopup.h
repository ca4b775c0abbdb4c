#pragma once
#include "guild/GuildInfoPanel.h"

class TextField;
struct RequestOptions;

// A guild in a list: the building block GuildRow.
class GuildSlot : public Component {
public:
    void SetInfo(const ServerGuildInfo& guild, Handler<> onClick);

    void OnCreated() override;
    FIELDS(Component, guildStick, markSwitch, guildNameText, masterText, pointText, memberText, conditionText, slotButton)

private:
    Needed<GuildStick> guildStick;
    Needed<SwitchComponent> markSwitch;
    Needed<Label> guildNameText, masterText, pointText, memberText, conditionText;
    Needed<UIButton> slotButton;
    Handler<> onClick;
};

// For a player without a guild: which there are, and the ways into one.
class GuildJoinPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/guild/GuildJoinPopup", .IsSaveWhenHidePopup = false };
    static Task<> CreatePopup() { co_await PopupManager::CreatePopup<GuildJoinPopup>(); }

    void SetTabGuildList(const std::string& key);
    void OnClickClearSearch();
    void OnClickFound();
    void OnClickRequests();

    void Show() override;
    void OnCreated() override;
    FIELDS(CommonPopup, tabGroup, searchField, guildList, emptyObject, untoldObject)
    OPERATIONS(GuildJoinPopup, CommonPopup, OnClickClearSearch, OnClickFound, OnClickRequests)

private:
    LifeTask Load(std::string key, std::string name, RequestOptions options);
    static Task<> Open(ServerGuildInfo guild);

    Needed<UITabGroupBase> tabGroup;
    Needed<TextField> searchField;
    Needed<LongList> guildList;
    Needed<GameObject> emptyObject, untoldObject;
    int loading = 0; // only the latest list shows
};

// One guild, and the button that leads into it.
class GuildJoinConfirmPopup : public GuildInfoPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/guild/GuildJoinConfirmPopup", .IsSaveWhenHidePopup = false };
    static Task<> OpenSample();

    void SetInfo(ServerGuildInfo guildInfo, std::vector<ServerGuildMemberInfo> guildMemberInfos);
    void OnClickJoin();
    FIELDS(GuildInfoPopup, joinSwitch)
    OPERATIONS(GuildJoinConfirmPopup, GuildInfoPopup, OnClickJoin)

private:
    static Task<> Join(BigInteger guild_uid);

    Needed<SwitchComponent> joinSwitch;
};

// Where he has applied.
class GuildJoinAppGuildListPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/guild/GuildJoinAppGuildListPopup", .IsSaveWhenHidePopup = false };

    void Refresh();
    void Show() override;
    FIELDS(CommonPopup, guildList, emptyObject)

private:
    LifeTask Load();
    static Task<> Withdraw(BigInteger guild_uid);

    Needed<LongList> guildList;
    Needed<GameObject> emptyObject;
    bool isKnown = false; // the server has told
};
class GuildJoinAppSlot : public Component {
public:
    void SetInfo(const ServerGuildInfo& guild, Handler<> onCancel);
    void OnClickCancel() { onClickCancel(); }
    FIELDS(Component, guildStick, guildNameText, masterText)
    OPERATIONS(GuildJoinAppSlot, Component, OnClickCancel)

private:
    Needed<GuildStick> guildStick;
    Needed<Label> guildNameText, masterText;
    Handler<> onClickCancel;
};

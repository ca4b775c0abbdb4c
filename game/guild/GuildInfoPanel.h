#pragma once
#include "framework/PopupManager.h"
#include "guild/GuildInfo.h"

class GaugeDisplay;
class Label;
class LongList;
class ProfileDisplay;
class RankBadge;
class SpriteChanger;
class SwitchComponent;
class TextField;
class UIButton;
class UITabGroupBase;

// A guild's flag with its sign on it: the building block Emblem.
class GuildStick : public Component {
public:
    void SetInfo(int flagId, int shapeId);
    FIELDS(Component, flagSprite, shapeSprite)

private:
    Needed<SpriteChanger> flagSprite, shapeSprite;
};

// A member in a list: the building block MemberRow. On the page for signing in he has two seals as well.
class GuildMemberSlot : public Component {
public:
    void SetInfo(const ServerGuildMemberInfo& member, const ServerGuildInfo& guild, Handler<> onClickMemberInfo);

    void OnCreated() override;
    FIELDS(Component, profileDisplay, light, roleSwitch, nicknameText, combatPointText, guildPointText, weeklyPointText, prevDayText, todayMark, yesterdayMark,
        infoButton)

private:
    Needed<ProfileDisplay> profileDisplay;
    Needed<GameObject> light;
    Needed<SwitchComponent> roleSwitch;
    Needed<Label> nicknameText, prevDayText;
    Ref<Label> combatPointText, guildPointText, weeklyPointText;
    Ref<GameObject> todayMark, yesterdayMark;
    Needed<UIButton> infoButton;
    Handler<> onClickMemberInfo;
};

// Any guild: its emblem, how far it is, what it says, and its members. The master of his own changes the words here.
class GuildInfoPanel : public Component {
public:
    // Another guild and its members, which whoever shows them keeps; null: his own.
    void SetInfo(const ServerGuildInfo* other = nullptr, const std::vector<ServerGuildMemberInfo>* otherMembers = nullptr);
    void Refresh();
    void OnClickRename();
    void OnClickChange();

    void OnCreated() override;
    void OnEnabled() override;
    FIELDS(Component, guildStick, nameText, levelText, memberText, rankText, expGauge, totalPointText, weeklyPointText, renameButton, titleSwitch,
        introduceText, textTabs, textField, plainText, changeButton, memberList)
    OPERATIONS(GuildInfoPanel, Component, OnClickRename, OnClickChange)

private:
    void ShowText(const std::string& key);
    const ServerGuildInfo* Guild() const; // null: he has left his own meanwhile
    bool MayEdit() const;

    const ServerGuildInfo* other = nullptr;
    const std::vector<ServerGuildMemberInfo>* otherMembers = nullptr;
    std::string filledFor, filledWith; // the tab and its words that the field got last
    Needed<GuildStick> guildStick;
    Needed<Label> nameText, levelText, memberText, rankText, totalPointText, weeklyPointText, introduceText, plainText;
    Needed<GaugeDisplay> expGauge;
    Needed<SwitchComponent> titleSwitch; // tabs above the own guild's words, and with what another one introduces itself
    Needed<GameObject> renameButton, changeButton;
    Needed<UITabGroupBase> textTabs;
    Needed<TextField> textField;
    Needed<LongList> memberList;
};

// Another guild, to be looked at or to be joined.
class GuildInfoPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/guild/GuildInfoPopup", .IsSaveWhenHidePopup = false };
    static Task<> OpenSample();
    void SetInfo(ServerGuildInfo guildInfo, std::vector<ServerGuildMemberInfo> guildMemberInfos);

    void OnEnabled() override;
    FIELDS(CommonPopup, panel)

protected:
    ServerGuildInfo guild;
    std::vector<ServerGuildMemberInfo> members;

private:
    Needed<GuildInfoPanel> panel;
};

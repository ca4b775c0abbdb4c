#pragma once
#include "framework/PopupManager.h"
#include "guild/GuildInfo.h"

class Label;
class UIButton;

// One member, and what those who lead the guild can do about him.
class GuildMemberInfoPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/guild/GuildMemberInfoPopup", .IsSaveWhenHidePopup = false };
    static Task<> OpenSample();

    void SetInfo(const ServerGuildMemberInfo& member, const ServerGuildInfo& guild);
    void OnClickShowDetail();
    void OnClickGiveMaster();
    void OnClickHireSubMaster();
    void OnClickFireSubMaster();
    void OnClickKickMemger();
    void OnEnabled() override;
    FIELDS(CommonPopup, nicknameText, guildRoleText, pointText, weeklyPointText, maxStageText, lastSaveTimeText, masterGiveBtn, subMasterHireBtn,
        subMasterFireBtn, memberKickBtn)
    OPERATIONS(GuildMemberInfoPopup, CommonPopup, OnClickShowDetail, OnClickGiveMaster, OnClickHireSubMaster, OnClickFireSubMaster, OnClickKickMemger)

private:
    ServerGuildMemberInfo member;
    ServerGuildInfo guild;
    Needed<Label> nicknameText, guildRoleText, pointText, weeklyPointText, maxStageText, lastSaveTimeText;
    Needed<GameObject> masterGiveBtn, subMasterFireBtn, memberKickBtn;
    Needed<UIButton> subMasterHireBtn;
};

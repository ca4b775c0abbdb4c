#include "guild/GuildMemberInfoPopup.h"
#include "battle/StageUtils.h"
#include "engine/Context.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/PlayersTime.h"
#include "framework/ToastPopup.h"
#include "framework/UIButton.h"
#include "guild/GuildUtils.h"
#include "network/GuildRequests.h"
#include "social/OtherProfilePopup.h"
#include <algorithm>

POPUP(GuildMemberInfoPopup)

Task<> GuildMemberInfoPopup::OpenSample()
{
    const auto [guild, members] = GuildUtils::Sample();
    co_await PopupManager::ShowPopup<GuildMemberInfoPopup>(members[1], guild);
}

// He may have another role by now, or be gone: by this card, or as a refusal tells.
void GuildMemberInfoPopup::OnEnabled()
{
    CommonPopup::OnEnabled();
    EventUtils::Listen(Shown(), EventName::RefreshGuildInfo, [this] {
        const ServerGuildInfo* own = GuildUtils::MyGuildInfo();
        if (!own || own->guild_uid != guild.guild_uid)
            return;
        const auto& members = State<GuildState>().myGuildMemberInfos;
        const auto found = std::ranges::find(members, member.playerId, &ServerGuildMemberInfo::playerId);
        if (found != members.end())
            SetInfo(*found, *own);
        else
            PopupManager::Instance()->HidePopup(this);
    });
}

void GuildMemberInfoPopup::SetInfo(const ServerGuildMemberInfo& nextMember, const ServerGuildInfo& nextGuild)
{
    using enum GuildUtils::GuildRole;
    member = nextMember;
    guild = nextGuild;
    const auto* own = GuildUtils::MyGuildInfo();
    const bool isOwn = own && own->guild_uid == guild.guild_uid;
    if (isOwn)
        guild = *own;
    const auto role = GuildUtils::RoleOf(member.playerId, guild);
    nicknameText->SetText(Label::Plain(member.nickname));
    guildRoleText->SetText(Text(GuildUtils::RoleText(role)));
    pointText->SetText(FormatNumber(member.guild_point, "N0"));
    weeklyPointText->SetText(FormatNumber(member.weekly_point, "N0"));
    maxStageText->SetText(StageUtils::GetStageSimpleString(member.currentHighLevel));
    lastSaveTimeText->SetText(GuildUtils::GetLastSaveTimeString(member.lastSaveTime));

    const bool isMaster = isOwn && GuildUtils::IsGuildMaster(), leads = isMaster || (isOwn && GuildUtils::IsGuildSubMaster());
    masterGiveBtn->SetActive(isMaster && role == SubMaster);
    subMasterFireBtn->SetActive(isMaster && role == SubMaster);
    subMasterHireBtn->Object().SetActive(isMaster && role == Member);
    subMasterHireBtn->SetRefusing(GuildUtils::HasAllSubMasters(guild));
    memberKickBtn->SetActive(leads && role == Member);
}

void GuildMemberInfoPopup::OnClickShowDetail() { OtherProfilePopup::Open(member.nickname, -1, -1).Forget(); }

void GuildMemberInfoPopup::OnClickGiveMaster()
{
    GuildUtils::Ask({ "askChangeGuildMaster", "guildMasterChangeSuccess" },
        [m = member](const BigInteger& uid, const OnReply& onReply) { return NetworkAPI::GuildMemberChangeMaster(uid, m.playerId, m.nickname, onReply); });
}
void GuildMemberInfoPopup::OnClickHireSubMaster()
{
    if (GuildUtils::HasAllSubMasters(guild))
        return ToastPopup::CreatePopup("ERROR_GUILD_SUB_MASTER_IS_FULL").Forget();
    GuildUtils::Ask({ "askSetSubMaster", "subMasterSetSuccess" },
        [m = member](const BigInteger& uid, const OnReply& onReply) { return NetworkAPI::GuildMemberSetSubMaster(uid, m.playerId, m.nickname, onReply); });
}
void GuildMemberInfoPopup::OnClickFireSubMaster()
{
    GuildUtils::Ask({ "askRemoveSubMaster", "subMasterRemoveSuccess", true },
        [m = member](const BigInteger& uid, const OnReply& onReply) { return NetworkAPI::GuildRemoveSubMaster(uid, m.playerId, onReply); });
}
void GuildMemberInfoPopup::OnClickKickMemger()
{
    GuildUtils::Ask({ "askBan", "banSuccess", true },
        [m = member](const BigInteger& uid, const OnReply& onReply) { return NetworkAPI::GuildMemberBan(uid, m.playerId, onReply); });
}

#include "guild/GuildInfoPanel.h"
#include "data/GuildRules.h"
#include "data/TextUtils.h"
#include "displays/ProfileDisplay.h"
#include "engine/Format.h"
#include "engine/LongList.h"
#include "engine/TextField.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/GaugeDisplay.h"
#include "framework/LocalUtils.h"
#include "framework/NumberUtils.h"
#include "framework/SpriteChanger.h"
#include "framework/SwitchComponent.h"
#include "framework/ToastPopup.h"
#include "framework/UIButton.h"
#include "framework/UITabGroup.h"
#include "guild/GuildFoundPopup.h"
#include "guild/GuildMemberInfoPopup.h"
#include "guild/GuildUtils.h"
#include "network/GuildRequests.h"
#include "social/ChatUtils.h"

COMPONENT(GuildStick)
COMPONENT(GuildMemberSlot)
COMPONENT(GuildInfoPanel)
POPUP(GuildInfoPopup)

void GuildStick::SetInfo(int flagId, int shapeId)
{
    if (const auto* flag = GuildUtils::FindGuildFlagInfo(flagId, FlagType::Flag))
        flagSprite->ChangeSprite(flag->imgPath);
    if (const auto* shape = GuildUtils::FindGuildFlagInfo(shapeId, FlagType::Shape))
        shapeSprite->ChangeSprite(shape->imgPath);
}

// --- members ---------------------------------------------------------------------------------------------------------

static constexpr std::string_view good = "#12694F", usual = "#6A5D45";

void GuildMemberSlot::OnCreated()
{
    infoButton->onClick.Add([this] { onClickMemberInfo(); });
}

void GuildMemberSlot::SetInfo(const ServerGuildMemberInfo& member, const ServerGuildInfo& guild, Handler<> onClick)
{
    constexpr TimeSpan online{ 30 * TimeSpan::minute };
    const bool isOnline = GameUtils::GetTime() - member.lastSaveTime <= online;
    onClickMemberInfo = std::move(onClick);
    profileDisplay->SetInfo(member.equipFrameId, member.equipIconId);
    light->SetActive(isOnline);
    roleSwitch->SetCase(EnumName(GuildUtils::RoleOf(member.playerId, guild)));
    nicknameText->SetText(Label::Plain(member.nickname));
    prevDayText->SetText(TextUtils::Colored(GuildUtils::GetLastSaveTimeString(member.lastSaveTime), isOnline ? good : usual));
    if (combatPointText)
        combatPointText->SetText(NumberUtils::ComputeNumberString(member.combat_point, 2));
    if (guildPointText)
        guildPointText->SetText(FormatNumber(member.guild_point, "N0"));
    if (weeklyPointText)
        weeklyPointText->SetText(TextUtils::Colored("+" + FormatNumber(member.weekly_point, "N0"), member.weekly_point ? good : usual));
    const GuildState& state = State<GuildState>();
    if (todayMark)
        todayMark->SetActive(GuildUtils::HasSignedIn(state.todayGuildAttendanceInfos, member.playerId));
    if (yesterdayMark)
        yesterdayMark->SetActive(GuildUtils::HasSignedIn(state.yesterdayGuildAttendanceInfos, member.playerId));
}

// --- the guild -------------------------------------------------------------------------------------------------------

void GuildInfoPanel::OnCreated() { textTabs->SetOnSetTab({ this, &GuildInfoPanel::ShowText }); }
void GuildInfoPanel::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::RefreshGuildInfo, { this, &GuildInfoPanel::Refresh });
    filledFor.clear();
    textTabs->SetTab("Notice", { .isForceRefresh = true, .isNotify = false });
}

void GuildInfoPanel::SetInfo(const ServerGuildInfo* nextOther, const std::vector<ServerGuildMemberInfo>* nextMembers)
{
    other = nextOther;
    otherMembers = nextMembers;
    Refresh();
}

const ServerGuildInfo* GuildInfoPanel::Guild() const { return other ? other : GuildUtils::MyGuildInfo(); }
bool GuildInfoPanel::MayEdit() const { return !other && GuildUtils::IsGuildMaster(); }

void GuildInfoPanel::Refresh()
{
    const ServerGuildInfo* guild = Guild();
    if (!guild)
        return;
    const auto [reached, required] = GuildUtils::ComputeGuildExp(*guild);
    guildStick->SetInfo(guild->flag_id, guild->shape_id);
    nameText->SetText(Label::Plain(guild->guild_name));
    levelText->SetText(Format("Lv.{0}", GuildRules::ComputeLevel(guild->guild_exp)));
    memberText->SetText(Format("{0} / {1}", guild->member_count, GuildRules::ComputeMaxMembers(guild->guild_exp)));
    rankText->SetText(guild->guild_rank ? FormatNumber(guild->guild_rank, "N0") : "-");
    expGauge->SetInfo(reached, required);
    totalPointText->SetText(FormatNumber(guild->guild_point, "N0"));
    weeklyPointText->SetText(FormatNumber(guild->weekly_point, "N0"));
    renameButton->SetActive(MayEdit());
    titleSwitch->SetCase(other ? "Introduce" : "TabBtns");
    introduceText->SetText(guild->guild_description.empty() ? Text("ui_notice") : Label::Plain(guild->guild_description));
    ShowText(textTabs->GetKey());
    const auto& members = other ? *otherMembers : State<GuildState>().myGuildMemberInfos;
    memberList->Show<GuildMemberSlot>(members, [guild = *guild](GuildMemberSlot& slot, const ServerGuildMemberInfo& member) {
        slot.SetInfo(member, guild, [guild, member] { PopupManager::ShowPopup<GuildMemberInfoPopup>(member, guild).Forget(); });
    });
}

void GuildInfoPanel::ShowText(const std::string& key)
{
    const ServerGuildInfo* guild = Guild();
    if (!guild)
        return;
    const std::string& text = key == "Notice" ? guild->guild_notice : guild->guild_description;
    textField->Object().SetActive(MayEdit());
    changeButton->SetActive(MayEdit());
    const bool isTouched = key == filledFor && textField->Text() != filledWith; // he may be writing, or was refused
    if (!isTouched && (key != filledFor || text != filledWith)) {
        textField->SetText(text);
        filledFor = key;
        filledWith = textField->Text();
    }
    if (!MayEdit()) // else the field lies over it
        plainText->SetText(text.empty() ? Text("ui_visitor_empty") : Label::Plain(text));
}

void GuildInfoPanel::OnClickRename() { GuildNameChangePopup::CreatePopup().Forget(); }

// The text that was sent is the one that's kept, whatever the field holds by the time of the answer.
void GuildInfoPanel::OnClickChange()
{
    const ServerGuildInfo* guild = Guild();
    if (!guild || !MayEdit())
        return;
    const bool isNotice = textTabs->GetKey() == "Notice";
    const std::string text = textField->Text();
    std::string filtered = text;
    const bool isUnchanged = text == (isNotice ? guild->guild_notice : guild->guild_description), isBad = ChatUtils::TryFiltering(filtered);
    if (isUnchanged || isBad) // a description that was there before such words were forbidden has to go
        return ToastPopup::CreatePopup(isUnchanged && (isNotice || !isBad) ? "no_changed" : "include_bad_word").Forget();
    const OnReply onReply = [isNotice, text](const NetworkReturnObject& reply) {
        GuildUtils::AnswerRefusal(reply);
        auto& own = State<GuildState>().myGuildInfo;
        if (!reply.isSuccess || !own)
            return;
        (isNotice ? own->guild_notice : own->guild_description) = text;
        ToastPopup::CreatePopup(isNotice ? "guild_notice_change_success" : "guild_description_change_success", { .isDone = true }).Forget();
    };
    (isNotice ? NetworkAPI::ChangeGuildNotice(guild->guild_uid, text, onReply) : NetworkAPI::ChangeGuildDescription(guild->guild_uid, text, onReply)).Forget();
}

// --- another guild ---------------------------------------------------------------------------------------------------

void GuildInfoPopup::SetInfo(ServerGuildInfo guildInfo, std::vector<ServerGuildMemberInfo> guildMemberInfos)
{
    guild = std::move(guildInfo);
    members = std::move(guildMemberInfos);
    GuildUtils::SortGuildMembers(guild, members);
    panel->SetInfo(&guild, &members);
}
// It may be his own, found in a ranking, and he has just expelled somebody by his card.
void GuildInfoPopup::OnEnabled()
{
    CommonPopup::OnEnabled();
    EventUtils::Listen(Shown(), EventName::RefreshGuildInfo, [this] {
        if (const ServerGuildInfo* own = GuildUtils::MyGuildInfo(); own && own->guild_uid == guild.guild_uid)
            SetInfo(*own, State<GuildState>().myGuildMemberInfos);
    });
}
Task<> GuildInfoPopup::OpenSample()
{
    const auto [guild, members] = GuildUtils::Sample();
    co_await PopupManager::ShowPopup<GuildInfoPopup>(guild, members);
}

#include "guild/GuildJoinPopup.h"
#include "data/GuildRules.h"
#include "data/TextUtils.h"
#include "engine/Format.h"
#include "engine/LongList.h"
#include "engine/TextField.h"
#include "framework/ConfirmPopup.h"
#include "framework/LocalUtils.h"
#include "framework/SwitchComponent.h"
#include "framework/ToastPopup.h"
#include "framework/UIButton.h"
#include "framework/UITabGroup.h"
#include "guild/GuildFoundPopup.h"
#include "guild/GuildUtils.h"
#include "network/GuildRequests.h"
#include "network/ReadFields.h"

COMPONENT(GuildSlot)
COMPONENT(GuildJoinAppSlot)
POPUP(GuildJoinPopup)
POPUP(GuildJoinConfirmPopup)
POPUP(GuildJoinAppGuildListPopup)

// --- the list --------------------------------------------------------------------------------------------------------

static std::string MemberText(const ServerGuildInfo& guild)
{
    return Format(Text("guild_member_count"), guild.member_count, GuildRules::ComputeMaxMembers(guild.guild_exp));
}

void GuildSlot::OnCreated()
{
    slotButton->onClick.Add([this] { onClick(); });
}
void GuildSlot::SetInfo(const ServerGuildInfo& guild, Handler<> onClickSlot)
{
    onClick = std::move(onClickSlot);
    guildStick->SetInfo(guild.flag_id, guild.shape_id);
    markSwitch->SetCase(guild.guild_mark);
    guildNameText->SetText(Format("Lv.{0}  {1}", GuildRules::ComputeLevel(guild.guild_exp), Label::Plain(guild.guild_name)));
    masterText->SetText(Format(Text("guild_master_name"), Label::Plain(guild.master_nickname)));
    pointText->SetText(Format("{0} (+{1})", FormatNumber(guild.guild_point, "N0"), FormatNumber(guild.weekly_point, "N0")));
    const std::string members = MemberText(guild), condition = Text(guild.is_auto_join ? "FreeJoin" : "ConfirmJoin");
    memberText->SetText(TextUtils::Colored(members, guild.member_count < GuildRules::ComputeMaxMembers(guild.guild_exp) ? "" : "#B02A1B"));
    conditionText->SetText(TextUtils::Colored(condition, guild.is_auto_join ? "" : "#7E4E0E"));
}

void GuildJoinPopup::OnCreated()
{
    CommonPopup::OnCreated();
    tabGroup->SetOnSetTab({ this, &GuildJoinPopup::SetTabGuildList });
    searchField->onEndEdit.Add([this](TextField::End end) {
        if (!searchField->Text().empty())
            Load("Named", searchField->Text(), end == TextField::End::Enter ? NetworkHelper::casual : NetworkHelper::inPassing);
    });
}
void GuildJoinPopup::Show()
{
    CommonPopup::Show();
    tabGroup->Init({ .needFirstKeyInit = true });
}
void GuildJoinPopup::SetTabGuildList(const std::string& key)
{
    searchField->SetText("");
    Load(key, {}, NetworkHelper::casual);
}
void GuildJoinPopup::OnClickClearSearch()
{
    SetTabGuildList(tabGroup->GetKey());
    searchField->Begin();
}

LifeTask GuildJoinPopup::Load(std::string key, std::string name, RequestOptions options)
{
    const int number = ++loading;
    using enum GuildUtils::GuildList;
    const bool isAnswered = co_await GuildUtils::RefreshGuildInfos(key == "Recommend" ? Recommended : key == "Ranking" ? Best : Named, name, options);
    if (number != loading)
        co_return;
    auto& guilds = State<GuildState>().recommendGuildInfos;
    if (!isAnswered)
        guilds.clear(); // those of another list
    emptyObject->SetActive(guilds.empty() && isAnswered);
    untoldObject->SetActive(!isAnswered);
    guildList->Show<GuildSlot>(
        guilds, [](GuildSlot& slot, const ServerGuildInfo& guild) { slot.SetInfo(guild, [guild] { Open(guild).Forget(); }); }, key + name);
}

Task<> GuildJoinPopup::Open(ServerGuildInfo guild)
{
    std::vector<ServerGuildMemberInfo> members;
    const bool isFound = co_await NetworkAPI::GetGuildMemberInfos(guild.guild_uid, [&members](const NetworkReturnObject& reply) {
        GuildUtils::AnswerRefusal(reply);
        members = ReadRecords<ServerGuildMemberInfo>(reply.returnValue["guild_member_infos"]);
    });
    if (isFound)
        co_await PopupManager::ShowPopup<GuildJoinConfirmPopup>(std::move(guild), std::move(members));
}

void GuildJoinPopup::OnClickFound() { GuildFoundPopup::CreatePopup().Forget(); }
void GuildJoinPopup::OnClickRequests() { PopupManager::CreatePopup<GuildJoinAppGuildListPopup>().Forget(); }

// --- into one --------------------------------------------------------------------------------------------------------

void GuildJoinConfirmPopup::SetInfo(ServerGuildInfo guildInfo, std::vector<ServerGuildMemberInfo> guildMemberInfos)
{
    joinSwitch->SetCase(guildInfo.is_auto_join ? "InstantJoin" : "ApplyToJoin");
    for (UIButton* button : joinSwitch->Object().GetAllInChildren<UIButton>(GameObject::Hidden::Include))
        button->SetRefusing(guildInfo.member_count >= GuildRules::ComputeMaxMembers(guildInfo.guild_exp));
    GuildInfoPopup::SetInfo(std::move(guildInfo), std::move(guildMemberInfos));
}
void GuildJoinConfirmPopup::OnClickJoin() { Join(guild.guild_uid).Forget(); }

Task<> GuildJoinConfirmPopup::Join(BigInteger guild_uid)
{
    constexpr int hasApplied = 211, hasJoined = 212;
    int code = 0;
    co_await NetworkAPI::JoinGuild(guild_uid, [&code](const NetworkReturnObject& reply) {
        GuildUtils::AnswerRefusal(reply);
        if (!GuildUtils::MustWaitAfterLeaving(reply) && reply.isSuccess)
            code = reply.code;
    });
    if (code == hasApplied) {
        PopupManager::Instance()->HidePopup<GuildJoinConfirmPopup>();
        ConfirmPopup::CreatePopup("guild_join_submit_success").Forget();
    } else if (code == hasJoined) {
        co_await GuildUtils::EnterNewGuild("guild_join_success");
    }
}
Task<> GuildJoinConfirmPopup::OpenSample()
{
    const auto [guild, members] = GuildUtils::Sample();
    co_await PopupManager::ShowPopup<GuildJoinConfirmPopup>(guild, members);
}

// --- applications ----------------------------------------------------------------------------------------------------

void GuildJoinAppSlot::SetInfo(const ServerGuildInfo& guild, Handler<> onCancel)
{
    onClickCancel = std::move(onCancel);
    guildStick->SetInfo(guild.flag_id, guild.shape_id);
    guildNameText->SetText(Label::Plain(guild.guild_name));
    masterText->SetText(Format(Text("guild_master_name"), Label::Plain(guild.master_nickname)) + "   " + MemberText(guild));
}

void GuildJoinAppGuildListPopup::Show()
{
    CommonPopup::Show();
    Refresh();
    Load();
}
LifeTask GuildJoinAppGuildListPopup::Load()
{
    co_await GuildUtils::RefreshMyGuildInfo();
    if (GuildUtils::IsMyGuildExist())
        co_return GuildUtils::EnterNewGuild("guild_join_success").Forget(); // one has let him in
    isKnown = co_await GuildUtils::RefreshAppGuildInfos();
    Refresh();
}
void GuildJoinAppGuildListPopup::Refresh()
{
    const auto& guilds = State<GuildState>().appGuildInfos;
    emptyObject->SetActive(guilds.empty() && isKnown);
    guildList->Show<GuildJoinAppSlot>(
        guilds, [](GuildJoinAppSlot& slot, const ServerGuildInfo& guild) { slot.SetInfo(guild, [uid = guild.guild_uid] { Withdraw(uid).Forget(); }); });
}
Task<> GuildJoinAppGuildListPopup::Withdraw(BigInteger guild_uid)
{
    std::optional<NetworkReturnObject> refusal;
    if (co_await NetworkAPI::GuildSubmitCancel(guild_uid, [&refusal](const NetworkReturnObject& reply) {
            if (!reply.isSuccess)
                refusal = reply;
        }))
        ToastPopup::CreatePopup("guild_submit_cancel_success", { .isDone = true }).Forget();
    if (refusal) { // the master may have answered meanwhile
        co_await GuildUtils::RefreshMyGuildInfo();
        if (GuildUtils::IsMyGuildExist())
            co_return GuildUtils::EnterNewGuild("guild_join_success").Forget();
        GuildUtils::AnswerRefusal(*refusal);
    }
    co_await GuildUtils::RefreshAppGuildInfos();
    if (auto* popup = PopupManager::Instance()->FindPopup<GuildJoinAppGuildListPopup>())
        popup->Refresh();
}

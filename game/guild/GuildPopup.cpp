#include "guild/GuildPopup.h"
#include "displays/ItemDisplay.h"
#include "engine/Context.h"
#include "framework/EventUtils.h"
#include "framework/ToastPopup.h"
#include "framework/UITabGroup.h"
#include "guild/GuildBuffUtils.h"
#include "guild/GuildRaidUtils.h"
#include "guild/GuildUtils.h"
#include "player/ContentsBlockUtils.h"
#include "player/ContentsTimerUtils.h"
#include "player/ItemUtils.h"
#include "quests/TutorialEffect.h"

POPUP(GuildPopup)

void GuildPopup::OnCreated()
{
    CommonPopup::OnCreated();
    tabGroupGuild->SetOnSetTab({ this, &GuildPopup::ClickTabGuildCategory });
    TutorialEffectGenerator::LeadToTabs(*tabGroupGuild, "GuildPopup");
}
void GuildPopup::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::RefreshGuildInfo, { this, &GuildPopup::ShowFreePoints });
    ContentsTimerUtils::FollowDays(*this, [this] { Open(tabGroupGuild->GetKey()); }).Forget();
}
void GuildPopup::SetInfo(const std::string& key)
{
    tabGroupGuild->SetKey(key);
    tabGroupGuild->Init();
}
void GuildPopup::Show()
{
    CommonPopup::Show();
    guildRaidHideObjBtn->SetActive(!State<GuildState>().isGuildRaidOpend);
    GuildRaidUtils::RefreshGuildRaidRedDots();
}
// For the master, whoever that is by now.
void GuildPopup::ShowFreePoints()
{
    guildBuffEnhanceItemDisplay->Object().SetActive(GuildUtils::IsGuildMaster());
    guildBuffEnhanceItemDisplay->SetInfo(ItemUtils::ITEM_ID_GUILD_BUFF_ENHANCE);
}
void GuildPopup::ClickTabGuildCategory(const std::string& key) { Open(key); }
void GuildPopup::OnGuildRaidHideObjBtn() { ToastPopup::CreatePopup("updateYet").Forget(); }

LifeTask GuildPopup::Open(std::string key)
{
    using enum GuildTab;
    const GuildTab tab = EnumFromName<GuildTab>(key).value_or(GuildInfo);
    const int number = ++opening;
    if (!GuildUtils::IsMyGuildExist()) // expelled during a raid
        co_return PopupManager::Instance()->HidePopup(this);
    GuildUtils::RefreshGuildRankRewardRedDots(false).Forget();
    if (tab == GuildInfo || tab == GuildAttendance || tab == GuildMission) { // the missions' ladder goes by the guild's points and by what he has had
        co_await GuildUtils::RefreshMyGuildInfo();
        co_await GuildUtils::RefreshGuildMemberInfos();
    }
    if (tab == GuildAttendance) {
        co_await GuildUtils::GetTodayGuildAttendanceInfos();
        co_await GuildUtils::GetYesterdayGuildAttendanceInfos();
    } else if (tab == GuildRank)
        co_await GuildUtils::RefreshRanking(GuildRanking::Points);
    else if (tab == GuildBuff)
        co_await GuildBuffUtils::GetGuildBuffMasterInfo();
    else if (tab == GuildRaid) {
        const bool isBlocked = ContentsBlockUtils::IsBlockContents(ContentsBlockUtils::CONTENTS_GUILD_RAID);
        if (isBlocked)
            ToastPopup::CreatePopup("contentsBlock").Forget();
        if (isBlocked || !co_await GuildRaidUtils::GetGuildRaidInfo(false)) {
            if (number == opening)
                tabGroupGuild->SetTab(shownTab);
            co_return;
        }
    }
    if (number != opening || !GuildUtils::IsMyGuildExist())
        co_return;
    ShowFreePoints();
    shownTab = key;
    if (const auto path = GuildPages::At(tab))
        pages->Show(path(), {});
}

Task<> GuildPopup::OpenSample()
{
    auto [guild, members] = GuildUtils::Sample();
    GuildState& state = State<GuildState>();
    if (!state.myGuildInfo) {
        state.myGuildInfo = guild;
        state.myGuildMemberInfos = members;
    }
    if (const Ref<GuildPopup> popup = co_await PopupManager::CreatePopup<GuildPopup>())
        popup->pages->Show(GuildPages::At(GuildTab::GuildInfo)(), {});
}

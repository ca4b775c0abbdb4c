#include "guild/GuildRankCase.h"
#include "conquest/RankPopup.h"
#include "data/GuildRules.h"
#include "engine/Context.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "engine/LongList.h"
#include "framework/GameUtils.h"
#include "framework/LocalUtils.h"
#include "framework/RankBadge.h"
#include "framework/RemainTimer.h"
#include "framework/SlotGenerator.h"
#include "framework/ToastPopup.h"
#include "framework/UIButton.h"
#include "framework/UITabGroup.h"
#include "guild/GuildInfoPanel.h"
#include "guild/GuildPopup.h"
#include "guild/GuildRaidUtils.h"
#include "guild/GuildUtils.h"
#include <cmath>

// A guild in a ranking. A tap shows it.
class GuildRankSlot : public Component {
public:
    void SetInfo(const ServerGuildRankInfo& entry, GuildRanking ranking);
    void SetUnrankedInfo(bool isTold); // the player's own; not told: nobody knows yet whether it has a place
    void ClickGuildInfoButton() { GuildUtils::ShowGuild(guild_uid).Forget(); }
    FIELDS(Component, switchRank, rankText, guildStick, nameText, masterText, memberText, scoreText)
    OPERATIONS(GuildRankSlot, Component, ClickGuildInfoButton)

private:
    BigInteger guild_uid;
    Needed<RankBadge> switchRank;
    Needed<Label> rankText, nameText, masterText, memberText, scoreText;
    Needed<GuildStick> guildStick;
};
COMPONENT(GuildRankSlot)

void GuildRankSlot::SetInfo(const ServerGuildRankInfo& entry, GuildRanking ranking)
{
    guild_uid = entry.guild_uid;
    int place = 0;
    ReadNumber(entry.ranking.Text(), place);
    switchRank->SetRank(place);
    rankText->SetText(FormatNumber(place, "N0"));
    guildStick->SetInfo(entry.flag_id, entry.shape_id);
    nameText->SetText(Label::Plain(entry.guild_name));
    masterText->SetText(Label::Plain(entry.master_nickname));
    memberText->SetText(Format("{0}/{1}", entry.member_count, entry.member_max_count));
    const std::string score = FormatNumber(std::nearbyint(entry.point), "N0");
    scoreText->SetText(ranking == GuildRanking::Raid ? Format(Text("guild_raid_defeat_count_2"), score) : score);
}

void GuildRankSlot::SetUnrankedInfo(bool isTold)
{
    const ServerGuildInfo* guild = GuildUtils::MyGuildInfo();
    if (!guild)
        return; // he was expelled a moment ago
    SetInfo(
        { .guild_uid = guild->guild_uid,
            .guild_name = guild->guild_name,
            .member_count = guild->member_count,
            .member_max_count = GuildRules::ComputeMaxMembers(guild->guild_exp),
            .master_nickname = guild->master_nickname,
            .flag_id = guild->flag_id,
            .shape_id = guild->shape_id },
        {});
    rankText->SetText("-");
    scoreText->SetText(isTold ? Text("record_empty") : "");
}

// --- the page --------------------------------------------------------------------------------------------------------

class GuildRankCase : public CaseInitializer {
public:
    void Init(std::string) override
    {
        raidLock->SetActive(!State<GuildState>().isGuildRaidOpend);
        rankTabs->Init();
    }
    void OnCreated() override { rankTabs->SetOnSetTab({ this, &GuildRankCase::ClickSetTab }); }
    void OnEnabled() override { rankTabs->SetKey({}); } // the first one; a new day leaves him where he is
    void ClickSetTab(const std::string& key)
    {
        ranking = key == "RaidRank" ? GuildRanking::Raid : GuildRanking::Points;
        lastWeek->SetActive(ranking == GuildRanking::Points);
        remainTimer->Object().SetActive(ranking == GuildRanking::Points || GuildRaidUtils::IsRaidDay()); // both end with the week
        remainTimer->SetInfo(GameUtils::GetKstNextWeekTicks());
        Refresh();
        Load(ranking);
    }
    void ClickRankRewardInfo() { GuildRankRewardPopup::CreatePopup(rankTabs->GetKey()).Forget(); }
    void ClickRankReceiveButton() { GuildUtils::ReceiveWeeklyRankReward().Forget(); }
    void ClickRaidLock() { ToastPopup::CreatePopup("updateYet").Forget(); }
    FIELDS(CaseInitializer, remainTimer, rankTabs, ranks, emptyObject, untoldObject, myRankSlot, podium, lastWeek, raidLock, raidTip)
    OPERATIONS(GuildRankCase, CaseInitializer, ClickRankRewardInfo, ClickRankReceiveButton, ClickRaidLock)

private:
    LifeTask Load(GuildRanking which)
    {
        co_await GuildUtils::RefreshRanking(which);
        if (which == ranking)
            Refresh();
    }
    void Refresh()
    {
        const GuildState::Ranking& shown = GuildUtils::RankingOf(ranking);
        const bool isTold = !shown.listRead.asked.IsEmpty();
        emptyObject->SetActive(shown.list.empty() && isTold);
        untoldObject->SetActive(shown.list.empty() && !isTold);
        ranks->Show<GuildRankSlot>(
            shown.list, [ranking = ranking](GuildRankSlot& slot, const ServerGuildRankInfo& entry) { slot.SetInfo(entry, ranking); }, rankTabs->GetKey());
        if (shown.own)
            myRankSlot->SetInfo(*shown.own, ranking);
        else
            myRankSlot->SetUnrankedInfo(!shown.ownRead.asked.IsEmpty());
        for (std::size_t i = 0; i < podium.size(); i++) {
            podium[i]->Object().SetActive(i < shown.list.size());
            if (i < shown.list.size())
                podium[i]->SetInfo(shown.list[i].flag_id, shown.list[i].shape_id);
        }
        raidTip->SetActive(ranking == GuildRanking::Raid);
    }

    GuildRanking ranking{};
    Needed<RemainTimer> remainTimer;
    Needed<UITabGroupBase> rankTabs;
    Needed<LongList> ranks;
    Needed<GameObject> emptyObject, untoldObject, lastWeek, raidLock, raidTip;
    std::vector<Ref<GuildStick>> podium; // of the first three
    Needed<GuildRankSlot> myRankSlot;
};
COMPONENT(GuildRankCase)
TAB_PAGE(GuildPages, GuildTab::GuildRank, GuildRankCase, "templates/guild/GuildRankPage")

// --- rewards ---------------------------------------------------------------------------------------------------------

POPUP(GuildRankRewardPopup)
void GuildRankRewardPopup::OnCreated()
{
    CommonPopup::OnCreated();
    tabGroupRank->SetOnSetTab({ this, &GuildRankRewardPopup::ClickTab });
}
void GuildRankRewardPopup::ClickRaidLock() { ToastPopup::CreatePopup("updateYet").Forget(); }
void GuildRankRewardPopup::SetInfo(const std::string& rankCaseKey)
{
    raidLock->SetActive(!State<GuildState>().isGuildRaidOpend);
    tabGroupRank->SetKey(rankCaseKey);
    tabGroupRank->Init();
}
void GuildRankRewardPopup::ClickTab(const std::string& key)
{
    using namespace MetaInfoManager;
    const auto rows = key == "RaidRank" ? metaGuildRaidBossRankRewardInfos.Rows() : metaGuildRankRewardInfos.Rows();
    rewards->Show<RankRewardSlot>(rows, [](RankRewardSlot& slot, const MetaGuildRankRewardInfo* row) {
        slot.SetInfo(
            { .startRank = row->startRank, .endRank = row->endRank, .rewardItemIds = { row->rewardItemId }, .rewardItemAmounts = { row->rewardItemAmount } });
    });
}

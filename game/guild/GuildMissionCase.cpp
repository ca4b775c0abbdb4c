#include "data/ResetRules.h"
#include "displays/MissionDisplay.h"
#include "displays/RewardTrackDisplay.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/LocalUtils.h"
#include "framework/RemainTimer.h"
#include "framework/SlotGenerator.h"
#include "framework/SwitchComponent.h"
#include "guild/GuildMissionUtils.h"
#include "guild/GuildPopup.h"
#include "guild/GuildUtils.h"

// What the player does for his guild this week, and what all have earned together.
class GuildMissionCase : public CaseInitializer {
public:
    void Init(std::string) override
    {
        remainTimer->SetInfo(ResetRules::NextWeek(GameUtils::GetKstTime()).ticks);
        Refresh();
    }

    void OnEnabled() override { EventUtils::Listen(Shown(), EventName::RefreshMission, { this, &GuildMissionCase::Refresh }); } // he fights on meanwhile
    FIELDS(CaseInitializer, remainTimer, rewardTrack, earnedText, missions)

private:
    void Refresh();
    LifeTask OnClickReceive(const MetaGuildMissionInfo* row);
    LifeTask ClickGuildMissionRewardButton();

    Needed<RemainTimer> remainTimer;
    Needed<RewardTrackDisplay> rewardTrack;
    Needed<Label> earnedText;
    Needed<SlotGenerator> missions;
};
COMPONENT(GuildMissionCase)
TAB_PAGE(GuildPages, GuildTab::GuildMission, GuildMissionCase, "templates/guild/GuildMissionPage")

LifeTask GuildMissionCase::OnClickReceive(const MetaGuildMissionInfo* row)
{
    if (!co_await GuildMissionUtils::ReceiveReward(row))
        co_return;
    co_await GuildUtils::RefreshMyGuildInfo();
    Refresh();
}
LifeTask GuildMissionCase::ClickGuildMissionRewardButton()
{
    if (co_await GuildMissionUtils::ReceiveGuildMemberMissionRewardInfo())
        Refresh();
}

void GuildMissionCase::Refresh()
{
    if (!GuildUtils::IsMyGuildExist())
        return;
    std::vector<RewardStep> steps;
    for (const MetaGuildMissionRewardInfo* row : MetaInfoManager::metaGuildMissionRewardInfos)
        steps.push_back({ .need = static_cast<double>(row->guild_point_count),
            .itemId = row->reward_item_id,
            .amount = row->reward_item_amount,
            .state = ClaimStateOf(GuildMissionUtils::IsReceivedGuildMemberMissionReward(*row), GuildMissionUtils::CanReceiveGuildMemberMissionReward(*row)) });
    const int earned = GuildUtils::MyGuildInfo()->weekly_point;
    rewardTrack->SetInfo(earned, steps, [this](int) { ClickGuildMissionRewardButton(); });
    earnedText->SetText(Text("ui_guildEarned") + " " + FormatNumber(earned, "N0"));
    missions->Show<MissionDisplay>(GuildMissionUtils::GetOrderedMissions(), [this](MissionDisplay& slot, const MetaGuildMissionInfo* row) {
        const int left = GuildMissionUtils::GetRemainCanClearCount(*row);
        slot.SetInfo(
            { .picture = row->imgPath,
                .text = Format(Text(row->localId), FormatNumber(row->requireAmount, "N0")),
                .progress = GuildMissionUtils::GetCurrentProgress(*row),
                .required = row->requireAmount,
                .rewards = JoinAmounts(row->rewardItemIds, row->rewardItemAmounts),
                .isClaimed = GuildMissionUtils::IsCompleteMission(*row),
                .timesLeft = left,
                .isCountingOn = left > 1 },
            [this, row] { OnClickReceive(row); });
    });
}

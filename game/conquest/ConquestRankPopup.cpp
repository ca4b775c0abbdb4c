#include "conquest/ConquestRankPopup.h"
#include "conquest/ConquestRanks.h"
#include "conquest/ConquestUtils.h"
#include "conquest/RankPopup.h"
#include "data/ConquestRules.h"
#include "data/GuildTables.h"
#include "displays/RankBoard.h"
#include "engine/Format.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/LocalUtils.h"
#include "framework/RemainTimer.h"
#include "framework/SlotGenerator.h"
#include "framework/UITabGroup.h"
#include "player/ItemIds.h"
#include <algorithm>
#include <cmath>

POPUP(ConquestRankPopup)
POPUP(ConquestWeeklyRankPopup)

void ShowNextCounting(RemainTimer& timer, Handler<> whenCounted)
{
    const auto next = ConquestRules::GetNextRankAggregationTime(GameUtils::GetKstTime());
    timer.Object().SetActive(next.has_value());
    if (next)
        timer.SetInfo(next->ticks, [&timer, whenCounted] {
            ShowNextCounting(timer, whenCounted);
            whenCounted();
        });
}

Task<> ConquestRankPopup::OpenSample() { co_await CreatePopup(ConquestUtils::FindMetaInfo(ConquestUtils::GetCurrentSet(), 3)); }

void ConquestRankPopup::SetInfo(const MetaContentsConquestInfo* node)
{
    titleText->SetText(Format(Text("conquest_rank_reward_title"), Text(node->localId)));
    ShowNextCounting(*rankAggregationRemainTimer);
    const auto rows = MetaInfoManager::metaContentsConquesNodeRankInfos.Find(node->nodeId);
    std::vector<const MetaContentsConquesNodeRankInfo*> bands(rows.begin(), rows.end());
    std::erase_if(bands, [node](const auto* band) { return band->startRank > node->maxDominancePlayer; }); // nobody is paid there
    std::ranges::stable_sort(bands, {}, &MetaContentsConquesNodeRankInfo::startRank);
    rankRewardSlotGenerator->Show<RankRewardSlot>(bands, [node](RankRewardSlot& slot, const MetaContentsConquesNodeRankInfo* band) {
        slot.SetInfo(band->startRank, std::min(band->endRank, node->maxDominancePlayer),
            { { ItemUtils::ITEM_ID_CONQUEST_POINT, node->rewardItemAmount + band->rewardItemAmount } });
        slot.SetHighlighted(band->isBaseReward == 1);
    });
}

Task<Ref<ConquestWeeklyRankPopup>> ConquestWeeklyRankPopup::CreatePopup()
{
    co_await ConquestUtils::RefreshConquestWeeklyRanks();
    co_return co_await PopupManager::ShowPopup<ConquestWeeklyRankPopup>();
}

void ConquestWeeklyRankPopup::OnEnabled() // the map below follows days and countings
{
    EventUtils::Listen(Shown(), EventName::RefreshConquest, [this] { Renew().Forget(); });
}
LifeTask ConquestWeeklyRankPopup::Renew() // he stays on his page
{
    co_await ConquestUtils::RefreshConquestWeeklyRanks();
    Refresh();
}

void ConquestWeeklyRankPopup::SetInfo()
{
    rankInfoTabGroup->Init({ .needFirstKeyInit = true });
    Refresh();
}
void ConquestWeeklyRankPopup::Refresh()
{
    rankAggregationRemainTimer->SetInfo(GameUtils::GetKstNextWeekTicks());
    const ConquestBoard* week = ConquestUtils::GetWeeklyRanks();
    Get<RankBoard>()->Show(week ? &week->ranks : nullptr, week && week->myRank ? &*week->myRank : nullptr,
        [](double score) { return "P " + FormatNumber(std::round(score), "N0"); });
    rewards->Show<RankRewardSlot>(
        MetaInfoManager::metaRankConquestSeasonRewardInfos.Rows(), [](RankRewardSlot& slot, const MetaRankRewardInfo* row) { slot.SetInfo(*row); });
}

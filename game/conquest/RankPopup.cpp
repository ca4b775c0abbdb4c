#include "conquest/RankPopup.h"
#include "battle/EnemyUtils.h"
#include "battle/MapUtils.h"
#include "battle/StageUtils.h"
#include "conquest/RankUtils.h"
#include "displays/BuyItemSlot.h"
#include "displays/RankBoard.h"
#include "engine/Format.h"
#include "engine/Rounding.h"
#include "framework/LocalUtils.h"
#include "framework/NumberUtils.h"
#include "framework/RankBadge.h"
#include "framework/RemainTimer.h"
#include "framework/SlotGenerator.h"
#include "framework/UITabGroup.h"
#include "hud/MainUI_RightMenuPopup.h"
#include "player/Deeds.h"
#include <cmath>

POPUP(RankPopup)
COMPONENT(RankRewardSlot)
static const RightMenu::Fill button{ RightMenuButton::Ranking, +[] { RankPopup::CreatePopup(RankUtils::RankWeeklyStageName).Forget(); } };

Task<Ref<RankPopup>> RankPopup::CreatePopup(std::string rankName)
{
    RankUtils::UpdateRankScore("RankWeeklyStageWaitInfo", StageUtils::GetCurrentStageHighLevel());
    return PopupManager::ShowPopup<RankPopup>(std::move(rankName));
}
Task<> RankPopup::OpenSample() { co_await PopupManager::ShowPopup<RankPopup>(std::string(RankUtils::RankWeeklyStageName)); }

void RankPopup::OnCreated()
{
    CommonPopup::OnCreated();
    rankNameTabGroup->SetOnSetTab({ this, &RankPopup::ClickRankNameTab });
}

void RankPopup::SetInfo(const std::string& rankName)
{
    Deeds::Report(Deed::RanksVisited);
    rankNameTabGroup->InitAt(rankName);
}

static const char* TitleOf(const std::string& rankName)
{
    if (rankName == RankUtils::RankDailyDealName)
        return "dragon_palace_ranking";
    return rankName == RankUtils::RankWeeklyStageName ? "stage_ranking" : "tower_ranking";
}

void RankPopup::ClickRankNameTab(const std::string& key)
{
    currentRankName = key;
    titleText->SetText(LocalUtils::GetLocalText(TitleOf(key)));
    countedText->SetText(Text(key == RankUtils::RankDailyDealName ? "rank_countedDaily" : "rank_countedWeekly"));
    CountDown();
    rankInfoTabGroup->Init({ .needFirstKeyInit = true });
    Refresh(key);
}

void RankPopup::CountDown()
{
    rankAggregationRemainTimer->SetInfo(RankUtils::GetNextCounting(currentRankName).ticks, [this] {
        CountDown();
        Recount();
    });
}
LifeTask RankPopup::Recount()
{
    constexpr double seconds = 5; // until they are counted
    co_await GameTime::DelayReal(seconds);
    Refresh(currentRankName);
}

LifeTask RankPopup::Refresh(std::string rankName)
{
    ShowBoard();
    co_await RankUtils::RefreshRankInfos(rankName);
    if (rankName == currentRankName)
        ShowBoard();
}

static std::string ScoreText(const std::string& rankName, double score)
{
    if (rankName == RankUtils::RankWeeklyStageName) {
        const int stage = ToInteger(score);
        return StageUtils::GetStageSimpleString(stage) + "\n" + MapUtils::GetMapName(EnemyUtils::ComputeEnemyMapId(stage));
    }
    if (rankName == RankUtils::RankWeeklyNormalTowerName)
        return Format(Text("dungeon_level_tower"), ToInteger(std::nearbyint(score)));
    return NumberUtils::ComputeNumberString(score, 2);
}

void RankPopup::ShowBoard()
{
    Get<RankBoard>()->Show(
        RankUtils::GetRankList(currentRankName), RankUtils::GetMyRank(currentRankName),
        [rankName = currentRankName](double score) { return ScoreText(rankName, score); }, currentRankName);
    if (!RankUtils::IsMyRankKnown(currentRankName))
        Get<RankBoard>()->ShowOwnUntold();
    descText->SetText(RankUtils::GetRankRewardDescText(currentRankName));
    rewards->Show<RankRewardSlot>(
        RankUtils::GetRankRewardInfos(currentRankName), [](RankRewardSlot& slot, const MetaRankRewardInfo* row) { slot.SetInfo(*row); });
}

void RankRewardSlot::OnCreated() { usual = rankText->color; }
void RankRewardSlot::SetHighlighted(bool isOn) { rankText->color = isOn ? Color{ 0.894f, 0.412f, 0.208f } : usual; }
void RankRewardSlot::SetInfo(const MetaRankRewardInfo& row) { SetInfo(row.startRank, row.endRank, JoinAmounts(row.rewardItemIds, row.rewardItemAmounts)); }
void RankRewardSlot::SetInfo(int startRank, int endRank, const ItemAmounts& goods)
{
    constexpr int farthest = 100000; // beyond it a place stands for all others
    const bool isOne = startRank == endRank;
    SetInfo(isOne ? Format(Text("guildRankId"), startRank)
                  : Format(Text("guildRankRangeId"), FormatNumber(startRank, "N0"),
                        endRank > farthest ? Text("conquest_rank_display_all") : FormatNumber(endRank, "N0")),
        goods);
    switchRank->SetRank(isOne ? startRank : 0);
    chest->SetActive(false);
}
void RankRewardSlot::SetInfo(const std::string& title, const ItemAmounts& goods)
{
    switchRank->SetRank(0);
    chest->SetActive(true);
    rankText->SetText(title);
    BuyItemSlot::ShowAll(*rewardItemSlotGenerator, goods);
}

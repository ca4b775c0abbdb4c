#include "conquest/ConquestNodeDetailPopup.h"
#include "battle/EnemyUtils.h"
#include "battle/StageManager.h"
#include "conquest/ConquestMapPopup.h"
#include "conquest/ConquestRankPopup.h"
#include "conquest/ConquestUtils.h"
#include "displays/RankBoard.h"
#include "dungeons/ContentsPopup.h"
#include "dungeons/ContentsUtils.h"
#include "engine/Figure.h"
#include "engine/Format.h"
#include "engine/Image.h"
#include "engine/Rounding.h"
#include "framework/ConfirmPopup.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/LocalUtils.h"
#include "framework/NumberUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/ToastPopup.h"
#include "framework/UIButton.h"
#include "player/PlayerUtils.h"
#include "quests/TutorialEffect.h"
#include "tactics/ElementSlot.h"

POPUP(ConquestNodeDetailPopup)

Task<Ref<ConquestNodeDetailPopup>> ConquestNodeDetailPopup::CreatePopup(const MetaContentsConquestInfo* node)
{
    co_await ConquestUtils::RefreshMyConquestRanks();
    co_await ConquestUtils::RefreshConquestNodeRanks(node->nodeId);
    co_return co_await PopupManager::ShowPopup<ConquestNodeDetailPopup>(node);
}
Task<> ConquestNodeDetailPopup::ReturnTo(const MetaContentsConquestInfo* node)
{
    co_await ContentsPopup::CreatePopup("Season");
    co_await ConquestMapPopup::CreatePopup();
    co_await CreatePopup(node);
}
Task<> ConquestNodeDetailPopup::OpenSample() { co_await CreatePopup(ConquestUtils::FindMetaInfo(ConquestUtils::GetCurrentSet(), 3)); }

// A record that was refused may count at the second try, and each night the ranks are counted.
void ConquestNodeDetailPopup::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::RefreshConquest, [this] { Renew().Forget(); });
}
LifeTask ConquestNodeDetailPopup::Renew()
{
    co_await ConquestUtils::RefreshConquestNodeRanks(_metaContentsConquestInfo->nodeId);
    SetInfo(_metaContentsConquestInfo);
}

static bool HasFortsEnough(int nodeId)
{
    return !ConquestUtils::IsOccupying(nodeId) && ConquestUtils::GetAllMyWaitRankInfos().size() >= ConquestUtils::CHALLENGE_NODE_MAX;
}

void ConquestNodeDetailPopup::SetInfo(const MetaContentsConquestInfo* node)
{
    const MetaContentsConquestInfo& row = *(_metaContentsConquestInfo = node);
    const MetaContentsConquestSeasonInfo* season = ConquestUtils::FindSeasonMetaInfo(ConquestUtils::GetSeasonIndex(), row.nodeId);
    nodeNameText->SetText(Text(row.localId));
    maxDominancePlayerText->SetText(Format(Text("dominance_player_max"), ConquestUtils::GetPlacesText(row)));
    const ConquestBoard* board = ConquestUtils::GetNodeRanks(row.nodeId);
    ShowRanks(*Get<RankBoard>(), row, board ? &board->ranks : nullptr);

    scene->SetPicture("maps/" + row.mapId.Text());
    fort->SetPicture(row.imgPath);
    const float size = row.contentsType == ConquestContentsType::DamageBoss ? 0.75f : 1.1f; // a siege's giant would fill the sky
    enemySlotGenerator->Show<Figure>(row.enemyIds, [size](Figure& figure, Name enemyId) {
        figure.Object().SetLocalScale({ -size, size, 1 });
        const MetaEnemyInfo* enemy = EnemyUtils::FindEnemyInfo(enemyId);
        if (const MetaEnemyThemeInfo* theme = EnemyUtils::FindEnemyThemeInfo(enemy ? enemy->themeId : enemyId))
            figure.SetFigure(theme->spineDataPath);
    });
    const std::vector<ElementType> weaknesses = season ? season->weaknessTypes : std::vector<ElementType>();
    weaknessSlotGenerator->Show<ElementSlot>(weaknesses, [](ElementSlot& slot, ElementType element) { slot.SetInfo(element); });
    weaknessEmptyTextGbj->SetActive(weaknesses.empty());
    battleRuleText->SetText(Text(row.typeLocalId));
    battleRuleDescText->SetText(Text(row.typeDescId));

    const ConquestUtils::DailyMedals medals = ConquestUtils::GetDailyMedals(row);
    buffDescText->SetText(ConquestUtils::GetBuffText(row.nodeId));
    const bool isRunning = ConquestRules::GetIsStartSeason(GameUtils::GetKstTime());
    rewardText->SetText(isRunning ? NumberUtils::ComputeNumberString(medals.amount, 2) : Text("conquest_seasonOver"));
    rewardBonusText->SetText(isRunning && medals.bonus > 0 ? "+" + NumberUtils::ComputeNumberString(medals.bonus, 2) : "");
    retreatBtn->Object().SetActive(ConquestUtils::IsOccupying(row.nodeId));
    retreatBtn->SetRefusing(ConquestUtils::FindRetreatRefusal(row.nodeId));
    retreatBtnRedDotGbj->SetActive(isRunning && ConquestUtils::IsOverMaxDominance(row.nodeId));
    challengeBtn->SetRefusing(HasFortsEnough(row.nodeId));
    const bool isFree = !ConquestUtils::IsOccupying(row.nodeId) && ConquestUtils::TakesScores(row.nodeId); // also another than the next
    challengeBtn->Object().Get<TutorialEffectGenerator>()->SetLeads(makesStronger, isFree);
}

std::string ConquestNodeDetailPopup::ScoreText(const MetaContentsConquestInfo& node, double score)
{
    return node.contentsType == ConquestContentsType::DamageBoss ? NumberUtils::ComputeNumberString(score, 2) : Format(Text("dungeon_level"), ToInteger(score));
}

// A score that waits stands there until the next counting; the last one is counted once both are the same.
void ConquestNodeDetailPopup::ShowRanks(RankBoard& shown, const MetaContentsConquestInfo& node, const std::vector<ConquestRankEntry>* ranks)
{
    const ConquestBoard* board = ConquestUtils::GetNodeRanks(node.nodeId);
    const ConquestWaitRankInfo* held = ConquestUtils::GetMyWaitRankInfo(node.nodeId);
    const bool isCounted = held && board && board->myRank && board->myRank->score == held->score;
    shown.Show(ranks, isCounted ? &*board->myRank : nullptr, [&node](double score) { return ScoreText(node, score); });
    const ConquestMyRankInfo* ranked = ConquestUtils::GetMyRankInfo(node.nodeId);
    if (held && !isCounted)
        shown.ShowOwn(ScoreText(node, held->score), ranked && ranked->score == held->score ? ranked->rank : 0);
}

void ConquestNodeDetailPopup::OnClickRankPopup() { ConquestRankPopup::CreatePopup(_metaContentsConquestInfo).Forget(); }
void ConquestNodeDetailPopup::OnClickRetreat() { AskToRetreat(_metaContentsConquestInfo->nodeId, "conquest_retreat_confirm"); }

void ConquestNodeDetailPopup::AskToRetreat(int nodeId, const char* question)
{
    if (const char* refusal = ConquestUtils::FindRetreatRefusal(nodeId))
        return ToastPopup::CreatePopup(refusal).Forget();
    YNPopup::CreatePopup(question, [nodeId] {
        ConquestUtils::CancelConquestOccupying(nodeId).Forget();
        PopupManager::Instance()->HidePopup<ConquestNodeDetailPopup>();
    }).Forget();
}

void ConquestNodeDetailPopup::OnClickChallenge()
{
    const int nodeId = _metaContentsConquestInfo->nodeId;
    if (!PlayerUtils::IsOnRoad())
        return ToastPopup::CreatePopup("unableJoinDungeon").Forget();
    if (HasFortsEnough(nodeId))
        return ToastPopup::CreatePopup("conquest_max_challenge_node").Forget();
    if (ConquestUtils::TakesScores(nodeId))
        return Challenge();
    YNPopup::CreatePopup("conquest_noScore_confirm", [self = Ref(this)] {
        if (self)
            self->Challenge();
    }).Forget();
}

void ConquestNodeDetailPopup::Challenge()
{
    const int nodeId = _metaContentsConquestInfo->nodeId;
    if (!StageManager::Instance()->StartContents(ContentsUtils::FindMetaInfo("dungeon_dominance"), nodeId, {}))
        return;
    PopupManager::Instance()->HidePopup("ContentsPopup");
    PopupManager::Instance()->HidePopup<ConquestMapPopup>();
    PopupManager::Instance()->HidePopup(this);
}

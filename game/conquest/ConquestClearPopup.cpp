#include "conquest/ConquestClearPopup.h"
#include "battle/ContentsRuns.h"
#include "battle/DamageRace.h"
#include "battle/StageManager.h"
#include "conquest/ConquestNodeDetailPopup.h"
#include "conquest/ConquestRanks.h"
#include "conquest/ConquestUtils.h"
#include "displays/HeroDisplay.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "engine/Particles.h"
#include "engine/Rounding.h"
#include "framework/LocalUtils.h"
#include "framework/NumberUtils.h"
#include "framework/SoundManager.h"
#include "framework/ToastPopup.h"

POPUP(ConquestClearPopup)
POPUP(ConquestAskUploadNewRecord)

Task<> ConquestClearPopup::OpenSample()
{
    co_await PopupManager::ShowPopup<ConquestClearPopup>(ConquestUtils::FindMetaInfo(ConquestUtils::GetCurrentSet(), 5), 71e6);
}

static std::string ScoreLine(const MetaContentsConquestInfo& node, double score)
{
    if (node.contentsType != ConquestContentsType::DamageBoss)
        return Format(Text("contents_level2"), ToInteger(score));
    const MetaBossLevelInfo* boss = BossLevels(MetaInfoManager::metaContentsConquestBossInfos).FindReached(score);
    return Format("{0}  {1} ({2})", Text("total_damage"), NumberUtils::ComputeNumberString(score, 2), Format(Text("dungeon_level"), boss ? boss->level : 1));
}

void ConquestClearPopup::SetInfo(const MetaContentsConquestInfo* node, double score)
{
    _metaConquestInfo = node;
    _score = score;
    _isChangedStage = isBusy = false;
    _stageNameText->SetText(Text(node->localId));
    _scoreText->SetText(ScoreLine(*node, score));
    _newRecordGbj->SetActive(ConquestUtils::IsNewRecord(node->nodeId, score));
    heroView->Strike();
    _effect->Restart();
    SoundManager::PlayUI("Sfx_UI_ContentsClearPopup");
    tickCts.Renew();
    Tick(tickCts.Token()).Forget();
}

LifeTask ConquestClearPopup::Tick(CancelToken closed)
{
    if (co_await GameTime::Delay(5, closed) != Wait::Cancelled && !_isChangedStage)
        ReturnToRoad(UIUtils::DEPTH_10, {});
}
void ConquestClearPopup::ReturnToRoad(std::string_view fadeDepth, Handler<> whenDark)
{
    _isChangedStage = true;
    StageManager::Instance()->ChangeCurrentStage({ .isResetDPS = true, .fadeDepth = fadeDepth, .onFadeOut = std::move(whenDark) });
}

void ConquestClearPopup::OnClickCancelButton()
{
    if (isBusy)
        return;
    if (ConquestUtils::IsNewRecord(_metaConquestInfo->nodeId, _score))
        return AskWhetherItCounts().Forget();
    Leave(ConquestUtils::TakesScores(_metaConquestInfo->nodeId) ? "Higher_Score_Exists" : "is_not_season_start");
}

LifeTask ConquestClearPopup::AskWhetherItCounts()
{
    isBusy = true;
    const int rank = co_await ConquestUtils::GetExpectedRank(_metaConquestInfo->nodeId, _score);
    co_await PopupManager::ShowPopup<ConquestAskUploadNewRecord>(_metaConquestInfo, rank, _scoreText->Text(), Handler<bool>([self = Ref(this)](bool isConfirm) {
        if (self)
            self->OnCloseAskNewRecord(isConfirm).Forget();
    }));
}

LifeTask ConquestClearPopup::OnCloseAskNewRecord(bool isConfirm)
{
    if (isConfirm)
        co_await ConquestUtils::RecordConquestRank(_metaConquestInfo->nodeId, _score);
    Leave();
}

// Why the score doesn't count is said last: the screens that open would take the words away.
static Task<> Return(const MetaContentsConquestInfo* node, const char* reason)
{
    if (!ContentsRuns::HasGoneElsewhere())
        co_await ConquestNodeDetailPopup::ReturnTo(node);
    if (reason)
        ToastPopup::CreatePopup(reason).Forget();
}

void ConquestClearPopup::Leave(const char* reason)
{
    isBusy = true;
    const auto goBack = [self = Ref(this), node = _metaConquestInfo, reason] {
        if (self)
            PopupManager::Instance()->HidePopup(self.Get());
        Return(node, reason).Forget();
    };
    if (_isChangedStage)
        goBack();
    else
        ReturnToRoad(UIUtils::DEPTH_40, goBack);
}

Task<> ConquestAskUploadNewRecord::OpenSample()
{
    const MetaContentsConquestInfo* node = *MetaInfoManager::metaContentsConquestInfos.begin();
    co_await PopupManager::ShowPopup<ConquestAskUploadNewRecord>(node, 31, Format(Text("contents_level2"), 71), Handler<bool>());
}

void ConquestAskUploadNewRecord::SetInfo(const MetaContentsConquestInfo* node, int expectedRank, const std::string& score, Handler<bool> onConfirm)
{
    const bool pays = expectedRank <= node->maxDominancePlayer;
    const std::string rank = pays ? FormatNumber(expectedRank, "N0") : ConquestUtils::GetRankText(*node, expectedRank);
    _expectedRankText->SetText(expectedRank < 1 ? "-" : rank);
    _scoreText->SetText(Format("{0} : {1}", Text("current_score"), score));
    _onConfirm = std::move(onConfirm);
}

void ConquestAskUploadNewRecord::Close(bool isConfirm)
{
    PopupManager::Instance()->HidePopup(this);
    if (const Handler<bool> answer = std::exchange(_onConfirm, {}))
        answer(isConfirm);
}

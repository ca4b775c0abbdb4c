#pragma once
#include "conquest/ConquestRanks.h"
#include "framework/PopupManager.h"

class Image;
class Label;
class RankBoard;
class SlotGenerator;
class UIButton;

// A fort: who stands where, whom one fights there and by which rule, and what it gives to those who hold it.
class ConquestNodeDetailPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/conquest/ConquestNodeDetailPopup", .page = "ContentsPopup", .pageTab = "Season" };
    static Task<Ref<ConquestNodeDetailPopup>> CreatePopup(const MetaContentsConquestInfo* node);
    static Task<> ReturnTo(const MetaContentsConquestInfo* node); // after a fight, with the screens that lead to it
    static Task<> OpenSample();
    static void AskToRetreat(int nodeId, const char* question); // from any screen
    // With the own row.
    static void ShowRanks(RankBoard& shown, const MetaContentsConquestInfo& node, const std::vector<ConquestRankEntry>* ranks);
    static std::string ScoreText(const MetaContentsConquestInfo& node, double score);

    void OnEnabled() override;
    void SetInfo(const MetaContentsConquestInfo* node);
    LifeTask Renew();
    void OnClickRankPopup();
    void OnClickRetreat();
    void OnClickChallenge();
    FIELDS(CommonPopup, scene, fort, nodeNameText, maxDominancePlayerText, enemySlotGenerator, weaknessSlotGenerator, weaknessEmptyTextGbj, battleRuleText,
        battleRuleDescText, buffDescText, rewardText, rewardBonusText, retreatBtn, retreatBtnRedDotGbj, challengeBtn)
    OPERATIONS(ConquestNodeDetailPopup, CommonPopup, OnClickRankPopup, OnClickRetreat, OnClickChallenge)

private:
    void Challenge();
    Needed<Image> scene, fort;
    Needed<Label> nodeNameText, maxDominancePlayerText, battleRuleText, battleRuleDescText, buffDescText, rewardText, rewardBonusText;
    Needed<SlotGenerator> enemySlotGenerator, weaknessSlotGenerator;
    Needed<GameObject> weaknessEmptyTextGbj, retreatBtnRedDotGbj;
    Needed<UIButton> retreatBtn, challengeBtn;
    const MetaContentsConquestInfo* _metaContentsConquestInfo = nullptr;
};

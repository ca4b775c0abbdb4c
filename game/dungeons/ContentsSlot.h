#pragma once
#include "dungeons/ContentsCards.h"

class AutoChallengeSwitch;
class ContentsPresetSwitch;
class Image;
class Label;
class LockCover;
class PriceDisplay;
class RemainTimer;
class SlotGenerator;
class SpriteChanger;
class TutorialEffectGenerator;
class UIButton;

// The card of a dungeon that is fought stage by stage, of a tower or of the dragon: how far the player is, what the next fight brings
// and costs, and all that he can do about it.
class ContentsSlot : public ContentsCard {
public:
    void SetInfo(const MetaContentsInfo& row) override;
    void Refresh();
    void OnClickSweep();
    void OnClickRank();
    void OnClickChallenge();

    void OnEnabled() override;
    FIELDS(ContentsCard, scene, _icon, _name, progressText, _highScore, _weaknesses, weaknessText, preset, autoChallenge, _sweepGbj, _sweepStageNum,
        _sweepReward, _sweepBtn, _rankBtn, challengeInfo, _challengeStageNum, _challengeReward, _challengeReward2, _challengeBtn, _enterBtnName, _enterPrice,
        _lockGbj)
    OPERATIONS(ContentsSlot, ContentsCard, OnClickSweep, OnClickRank, OnClickChallenge)

private:
    void ShowProgress();
    void ShowSweep();
    void ShowChallenge();
    void OnEventItemGain(Name itemId);

    Needed<Image> scene;
    Needed<SpriteChanger> _icon;
    Needed<Label> _name, progressText, _highScore, weaknessText;
    Needed<SlotGenerator> _weaknesses;
    Needed<ContentsPresetSwitch> preset;
    Needed<AutoChallengeSwitch> autoChallenge;
    Needed<GameObject> _sweepGbj, challengeInfo; // stage and reward over the buttons
    Needed<Label> _sweepStageNum, _challengeStageNum, _enterBtnName;
    Needed<PriceDisplay> _sweepReward, _challengeReward, _challengeReward2, _enterPrice;
    Needed<UIButton> _sweepBtn, _rankBtn, _challengeBtn;
    Needed<LockCover> _lockGbj;
    const MetaContentsInfo* _metaInfo = nullptr;
};

// The card of what there is once for each element: towers and abysses. It leads to their own screen.
class ContentsElementSlot : public ContentsCard {
public:
    void SetInfo(const MetaContentsInfo& row) override;
    void OnClickChallenge();
    FIELDS(ContentsCard, _name, highestStageNumText, stageNumTexts, resetRemainTimer, _lockGbj)
    OPERATIONS(ContentsElementSlot, ContentsCard, OnClickChallenge)

private:
    Needed<Label> _name, highestStageNumText;
    std::vector<Ref<Label>> stageNumTexts;
    Ref<RemainTimer> resetRemainTimer;
    Needed<LockCover> _lockGbj;
    const MetaContentsInfo* _metaInfo = nullptr;
};

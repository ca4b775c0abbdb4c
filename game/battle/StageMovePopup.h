#pragma once
#include "data/StageTables.h"
#include "framework/PopupManager.h"
#include <span>

class CountSelector;
class Image;
class Label;
class SlotGenerator;
class SpriteChanger;
class UIButton;

// The looks of an enemy in a list.
class StageEnemySlot : public Component {
public:
    void SetInfo(const MetaEnemyThemeInfo* look);
    FIELDS(Component, icon)

private:
    Needed<Image> icon;
};

// Browses the stages that the player has reached, chapter by chapter: what lives there and what it leaves. He can go there, or
// keep one stage as a bookmark.
class StageMovePopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/battle/StageMovePopup" };
    static Task<> CreatePopup(int level);
    static Task<> OpenSample() { return CreatePopup(1); }

    void SetInfo(int level);
    void SetStage(int addLevel); // within the chapter, and never past the highest stage reached
    void OnClickEnterStage();
    void OnClickSaveStage();
    void OnClickLoadStage();

    void OnEnabled() override;
    FIELDS(CommonPopup, enemySlotGenerator, rewardInfoSlotGenerator, chapterSelector, chapterText, chapterNameText, stageText, hpText, atkText, savedStageText,
        mapSprite, fastPrevButton, prevButton, nextButton, fastNextButton)
    OPERATIONS(StageMovePopup, CommonPopup, SetStage, OnClickEnterStage, OnClickSaveStage, OnClickLoadStage)

private:
    void ClickSectionSelector(double value);
    void RefreshUI(const MetaStageInfo* stage);
    void RefreshRewardInfoSlots();
    void RefreshSaveStageText();
    int LastLevel() const;

    const MetaStageInfo* CurrStageInfo = nullptr;  // shown now
    std::span<const MetaStageInfo> currStageInfos; // of its chapter
    Needed<SlotGenerator> enemySlotGenerator, rewardInfoSlotGenerator;
    Needed<CountSelector> chapterSelector;
    Needed<UIButton> fastPrevButton, prevButton, nextButton, fastNextButton;
    Needed<Label> chapterText, chapterNameText, stageText, hpText, atkText, savedStageText;
    Needed<SpriteChanger> mapSprite;
};

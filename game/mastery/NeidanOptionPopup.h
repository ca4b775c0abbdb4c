#pragma once
#include "data/MasteryTables.h"
#include "engine/Task.h"
#include "engine/Tween.h"
#include "framework/PopupManager.h"

class GrowthButton;
class Image;
class Label;
class LongList;
class PriceDisplay;
class SuccessMotion;
class UIButton;

// The present neidan between those before and after it.
class NeidanPath : public Component {
public:
    void OnEnabled() override;
    FIELDS(Component, stages)

private:
    std::vector<Ref<Image>> stages; // the middle one is the present neidan
};

// One of an option's tries.
class TryMark : public Component {
public:
    enum class State { Open, Success, Failure };
    void Show(State state);
    void Pop(float delay); // it has just been made
    FIELDS(Component, mark, success)

private:
    Needed<Image> mark;
    Needed<SuccessMotion> success;
    State state{};
    Tween popping;
};

// An option that is a matter of luck.
class NeidanOptionSlot : public Component {
public:
    void SetInfo(const MetaNeidanOptionInfo* row);
    void RefreshCellView();
    void PlayTries(int count); // the last ones
    void OnClickLevelUpBtn();
    void OnClickLevelResetBtn() { onClickLevelReset(); }
    const MetaNeidanOptionInfo* Row() const { return metaNeidanOptionInfo; }

    Event<> onClickLevelUp, onClickLevelReset;
    void OnEnabled() override { isResting = false; }
    FIELDS(Component, neidanSprite, neidanOptionNameText, statText, levelUpChanceText, levelToggles, levelUpBtn, levelUpPriceDisplay, levelResetBtn, maxGbj,
        openGbj, lockGbj, lockNameText, lockMsgText)
    OPERATIONS(NeidanOptionSlot, Component, OnClickLevelUpBtn, OnClickLevelResetBtn)

private:
    LifeTask Rest();

    Needed<Image> neidanSprite;
    Needed<Label> neidanOptionNameText, statText, levelUpChanceText;
    std::vector<Ref<TryMark>> levelToggles;
    Needed<UIButton> levelUpBtn;
    Needed<PriceDisplay> levelUpPriceDisplay;
    Needed<GameObject> levelResetBtn, maxGbj; // in place of the other button
    Needed<GameObject> openGbj, lockGbj;      // one of them
    Needed<Label> lockNameText, lockMsgText;
    const MetaNeidanOptionInfo* metaNeidanOptionInfo = nullptr;
    bool isResting = false; // between two presses
};

class NeidanOptionPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/mastery/NeidanOptionPopup" };
    static Task<Ref<NeidanOptionPopup>> CreatePopup() { return PopupManager::ShowPopup<NeidanOptionPopup>(); }
    static int CurrentBatchTargetTryCount(); // a press makes tries up to so many; 0: just one

    void SetInfo();
    void OnClickQuickReinforceOption();

    void OnEnabled() override;
    FIELDS(CommonPopup, slotScroller, _quickReinforceOptionText)
    OPERATIONS(NeidanOptionPopup, CommonPopup, OnClickQuickReinforceOption)

private:
    void OnClickNeidanOptionLevelUp(NeidanOptionSlot& slot);
    void OnClickNeidanOptionLevelReset(NeidanOptionSlot& slot);
    void ShowQuickReinforce();

    Needed<LongList> slotScroller;
    Needed<Label> _quickReinforceOptionText;
};

// All neidans.
class NeidanDescSlot : public Component {
public:
    void SetInfo(const MetaNeidanInfo& row);
    FIELDS(Component, neidanSprite, neidanNameText, statText, optionCountText, curNeidanEquipIconGbj, shade)

private:
    Needed<Image> neidanSprite;
    Needed<Label> neidanNameText, statText, optionCountText;
    Needed<GameObject> curNeidanEquipIconGbj, shade; // the present one; those still to come
};
class NeidanDescPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/mastery/NeidanDescPopup", .IsSaveWhenHidePopup = false };
    static Task<Ref<NeidanDescPopup>> CreatePopup() { return PopupManager::ShowPopup<NeidanDescPopup>(); }

    void SetInfo();
    FIELDS(CommonPopup, slotScroller)

private:
    Needed<LongList> slotScroller;
};

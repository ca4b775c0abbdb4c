#pragma once
#include "data/MissionTables.h"
#include "engine/Task.h"
#include "engine/Tween.h"
#include "equipment/ContentsOptionUtils.h"

class CountSelector;
class Graphic;
class Label;
class PriceDisplay;
class SlotGenerator;
class SuccessMotion;
class UITabGroupBase;

// One random option: how rare it is, its stat and its value, and how much stronger that makes him.
class OptionLine : public Component {
public:
    void Show(const OptionOwner& owner, int optionId, RarityType rarity);
    FIELDS(Component, ground, _rarityText, _nameText, _valueText, worth, _worthText)

protected:
    Needed<Label> _valueText;

private:
    Needed<Graphic> ground; // in the rarity's colour
    Ref<Label> _rarityText, _worthText;
    Needed<Label> _nameText;
    Ref<GameObject> worth; // with its picture
};

// And the slot in which it sits: a tap locks it, so that rolls leave it alone.
class ContentsOptionSlot : public OptionLine {
public:
    void SetInfo(const OptionOwner& owner, ContentsOptionInfo& slot);
    void RefreshOption();
    void TurnOver(float delay = 0); // something else stands there now
    void Settle(float delay);       // what was drawn
    void LeadToLock(std::optional<GuideQuestType> quest);
    const ContentsOptionInfo* Info() const { return _optionInfo; }
    void OnClickSlot();
    Event<> onClick;

    FIELDS(OptionLine, words, lockedObject, unlockedObject, lockedRim, success)
    OPERATIONS(ContentsOptionSlot, Component, OnClickSlot)

private:
    void RefreshLock();

    Needed<GameObject> words, lockedObject, unlockedObject, lockedRim;
    Needed<SuccessMotion> success;
    OptionOwner owner;
    ContentsOptionInfo* _optionInfo = nullptr;
    Tween turning;
};

// Rolls the options of an owner anew: his slots, how often, for what price, and in which preset. While the result is on its way the open
// slots run through random ones; a tap on a preset or on the button shows it at once, and another owner ends it.
class OptionRoller : public Component {
public:
    void SetInfo(const OptionOwner& next);
    void Refresh();
    void BeginWithOneRoll(); // nobody pays for twenty because he did so elsewhere
    const OptionOwner& Owner() const { return owner; }
    Event<> onChange;  // of the preset, by the player
    Event<> onRefresh; // other lines or locks: elsewhere a roll may be worth more now

    void OnClickPresetTab(const std::string& key);
    void OnClickChangeOption();
    void OnClickOptionProbability();
    void OnClickCheckBox(); // effects on or off

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    FIELDS(Component, tabGroupBase, _slotGenerator, _changeCountSelector, _changePriceDisplay, lockPriceText, _checkboxArrowObj, _effParentRT, _controlLockGbj,
        warning, presetTitle)
    OPERATIONS(OptionRoller, Component, OnClickChangeOption, OnClickOptionProbability, OnClickCheckBox)

private:
    void RefreshPrice();
    void LeadOn(); // first to the locks, then to the roll
    void SelectPresetInForce();
    void FollowPreset();
    LifeTask Roll();
    static Task<> ShowRoll(Ref<OptionRoller> self, ContentsOptionUtils::Rolled rolled, int show, int preset); // ends with the page
    void ShowResult(const std::vector<int>& rolledSlots);
    void SetRunning(bool isRunning);
    void EndShow();
    std::vector<ContentsOptionSlot*> Lines() const;
    std::vector<ContentsOptionInfo*> OpenSlots() const; // those that a roll changes

    Needed<UITabGroupBase> tabGroupBase; // keys "preset_1" to "preset_3"
    Needed<SlotGenerator> _slotGenerator;
    Needed<CountSelector> _changeCountSelector;
    Needed<PriceDisplay> _changePriceDisplay;
    Needed<Label> lockPriceText;
    Needed<GameObject> _controlLockGbj;                     // lies over the slots while they run: nobody locks what he has yet to see
    Ref<GameObject> _checkboxArrowObj;                      // the mark of the effects' switch
    Ref<SuccessMotion> _effParentRT;                        // for a result from Elite on
    std::string warning = "option_over_alert", presetTitle; // before a good option is lost; before the presets' numbers
    OptionOwner owner;
    bool isEffectOn = true, _isRollAnimating = false;
    CancelSource skipping;
    double seenAt = 0; // when he can have seen the last show's result, in real seconds
    int shows = 0;     // each ends those before it
};

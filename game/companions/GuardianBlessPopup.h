#pragma once
#include "framework/PopupManager.h"

class ConsecutiveButton;
class Figure;
class Image;
class ItemDisplay;
class Label;
class PriceDisplay;
class SlotGenerator;
class SuccessMotion;
class UITabGroupBase;
struct MetaGuardianInfo;
struct MetaGuardianOptionInfo;

// A slot of a guardian's blessings: a hold rolls it again and again, and stops before it would lose something rare.
class GuardianBlessOptionSlot : public Component {
public:
    void SetInfo(const MetaGuardianInfo& guardian, int slot);
    void Refresh();
    void OnClickLockButton();

    void OnCreated() override;
    FIELDS(Component, ground, rarityText, nameText, valueText, lockIcon, lockButton, rerollButton, rerollPriceDisplay, levelUpFx, hideGbj, hideDescText)
    OPERATIONS(GuardianBlessOptionSlot, Component, OnClickLockButton)

private:
    void Reroll();
    bool Roll();
    void Stop(); // the hold; what it has rolled counts and is saved

    Needed<Image> ground, lockIcon;
    Needed<Label> rarityText, nameText, valueText, hideDescText;
    Needed<GameObject> lockButton; // for what was rolled
    Needed<ConsecutiveButton> rerollButton;
    Needed<PriceDisplay> rerollPriceDisplay;
    Needed<SuccessMotion> levelUpFx;
    Needed<GameObject> hideGbj; // over one that his level hasn't opened
    const MetaGuardianInfo* guardian = nullptr;
    int slot = 0;
};

// How a guardian strengthens the hero: what is trained, and what is rolled.
class GuardianBlessInfoPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/companions/GuardianBlessInfoPopup" };
    static Task<Ref<GuardianBlessInfoPopup>> CreatePopup(const MetaGuardianInfo& row) { return PopupManager::ShowPopup<GuardianBlessInfoPopup>(&row); }
    static Task<> OpenSample();

    void SetInfo(const MetaGuardianInfo* row);
    void OnClickTab(const std::string& key);
    void OnClickPrevBtn() { Step(-1); }
    void OnClickNextBtn() { Step(1); }
    void OnClickOptionProbInfoBtn();

    void OnCreated() override;
    FIELDS(CommonPopup, guardianNameText, figure, itemDisplay, tabGroupBase, reinforcePage, optionPage, reinforceSlotGenerator, optionSlotGenerator, limitText)
    OPERATIONS(GuardianBlessInfoPopup, CommonPopup, OnClickPrevBtn, OnClickNextBtn, OnClickOptionProbInfoBtn)

private:
    void Step(int by);
    void LeadOn();
    void ShowStats();

    Needed<Label> guardianNameText, limitText;
    Needed<Figure> figure;
    Needed<ItemDisplay> itemDisplay;
    Needed<UITabGroupBase> tabGroupBase;
    Needed<GameObject> reinforcePage, optionPage;
    Needed<SlotGenerator> reinforceSlotGenerator, optionSlotGenerator;
    const MetaGuardianInfo* metaGuardianInfo = nullptr;
};

// How likely each rarity is in a slot, and what it gives.
class GuardianBlessOptionProbInfoPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{
        .path = "templates/companions/GuardianBlessOptionProbInfoPopup", .depthTag = UIUtils::DEPTH_50, .IsSaveWhenHidePopup = false
    };
    static Task<Ref<GuardianBlessOptionProbInfoPopup>> CreatePopup(const MetaGuardianInfo& row, int slot)
    {
        return PopupManager::ShowPopup<GuardianBlessOptionProbInfoPopup>(&row, slot);
    }
    static Task<> OpenSample();

    void SetInfo(const MetaGuardianInfo* row, int slot);
    void OnClickTab(const std::string& key);
    void OnClickLeft() { Step(-1); }
    void OnClickRight() { Step(1); }

    void OnCreated() override;
    FIELDS(CommonPopup, titleText, tabGroup, _rarityRatioTexts, givesText, slotGenerator, btnLeftArrow, btnRightArrow)
    OPERATIONS(GuardianBlessOptionProbInfoPopup, CommonPopup, OnClickLeft, OnClickRight)

private:
    void Step(int by);
    Needed<Label> titleText, givesText;
    Needed<UITabGroupBase> tabGroup; // keys are names of RarityType
    std::vector<Ref<Label>> _rarityRatioTexts;
    Needed<SlotGenerator> slotGenerator;
    Needed<GameObject> btnLeftArrow, btnRightArrow;
    const MetaGuardianInfo* guardian = nullptr;
    int slot = 1;
};

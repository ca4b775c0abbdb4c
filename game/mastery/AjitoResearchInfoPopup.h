#pragma once
#include "data/MasteryTables.h"
#include "framework/PopupManager.h"

class AjitoBuildPicture;
class AjitoLevelUp;
class GaugeDisplay;
class Image;
class Label;
class LongList;
class PriceDisplay;
class SuccessMotion;
class SwitchComponent;
class UIButton;
class UITabGroupBase;

// A desk of the research building: what is being worked at there, and what shortens it.
class AjitoResearchSlot : public Component {
public:
    void SetInfo(int slotIndex);
    void OnClickReduceTimeButton(std::string itemId);
    void OnClickCompleteButton();

    void OnEnabled() override;
    FIELDS(Component, slotSwitch, icon, titleText, statText, gauge, gaugeText, bottomSwitch, reduceTexts, reducePrices)
    OPERATIONS(AjitoResearchSlot, Component, OnClickReduceTimeButton, OnClickCompleteButton)

private:
    void Refresh();
    void RefreshProgressUI();
    LifeTask EachSecond();

    int slotIndex = -1;
    Needed<SwitchComponent> slotSwitch, bottomSwitch; // "construct", "lock", "empty" or "progress"; "research" or "complete"
    Needed<Image> icon;
    Needed<Label> titleText, statText, gaugeText;
    Needed<GaugeDisplay> gauge;
    std::vector<Ref<Label>> reduceTexts; // of the two hourglasses
    std::vector<Ref<PriceDisplay>> reducePrices;
};

// A research in the list.
class AjitoResearchStatSlot : public Component {
public:
    void SetInfo(const MetaAjitoResearchInfo& row);
    void OnClickStartButton();
    void OnClickCompleteButton();
    void OnClickToolTipBtn();

    void OnCreated() override;
    void OnEnabled() override;
    FIELDS(Component, icon, nameText, levelText, valueText, timeObject, timeText, buttonSwitch, startButton, startPrice, tooltipButton, success, lock,
        lockNameText, lockText)
    OPERATIONS(AjitoResearchStatSlot, Component, OnClickStartButton, OnClickCompleteButton, OnClickToolTipBtn)

private:
    void Refresh();
    int ComputeRequiredSeconds() const;

    const MetaAjitoResearchInfo* row = nullptr;
    Needed<Image> icon;
    Needed<Label> nameText, levelText, valueText, timeText, lockNameText, lockText;
    Needed<GameObject> timeObject, tooltipButton, lock;
    Needed<SwitchComponent> buttonSwitch; // "ajito_research_start", "research" or "max"
    Needed<UIButton> startButton;
    Needed<PriceDisplay> startPrice;
    Needed<SuccessMotion> success;
    Color valueColor;
};

// The research building: its own next level, its two desks, and everything that can be researched.
class AjitoResearchInfoPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/mastery/AjitoResearchInfoPopup", .page = "AjitoPopup" };
    static Task<Ref<AjitoResearchInfoPopup>> CreatePopup() { return PopupManager::ShowPopup<AjitoResearchInfoPopup>(); }

    void SetInfo();
    void ClickResearchTab(const std::string& key);
    void OnClickMoveExchangeButton();

    void OnCreated() override;
    void OnEnabled() override;
    FIELDS(CommonPopup, picture, levelUp, slots, tabs, exchangeButton, researchList)
    OPERATIONS(AjitoResearchInfoPopup, CommonPopup, OnClickMoveExchangeButton)

private:
    void Refresh();
    void LeadToTab(); // where the research that helps most stands

    Needed<AjitoBuildPicture> picture;
    Needed<AjitoLevelUp> levelUp;
    std::vector<Ref<AjitoResearchSlot>> slots;
    Needed<UITabGroupBase> tabs;
    Needed<GameObject> exchangeButton; // while adverts pay hourglasses and the like
    Needed<LongList> researchList;
};

/*
 * Declares the perk page, from the single icon up to the sheet. PerkInitialization shows
 * PerkSlots, which in turn hold PerkIconSlots; a tap travels the other way, as a Handler that
 * carries the MetaPerkInfo row. PerkInfoPopup shows that row in detail and uses a PerkIconSlot of
 * its own for the picture. The rows are only pointed at here, so they have to outlive these
 * components.
 */
#pragma once
#include "engine/Handler.h"
#include "framework/PopupManager.h"
#include "framework/SwitchComponent.h"

class GaugeDisplay;
class GroupAlpha;
class Image;
class Label;
class ScrollView;
class SlotGenerator;
class SuccessMotion;
class ConsecutiveButton;
class UITabGroupBase;
struct MetaPerkInfo;

// One bonus of the tree, in the preset in force.
class PerkIconSlot : public Component {
public:
    // Each call replaces the former handler, so leaving out onClick also takes away an earlier
    // one.
    void SetPerkInfo(const MetaPerkInfo* row, Handler<const MetaPerkInfo*> onClick = {});
    void SetSelect(bool isSelected) { selectedImg->SetActive(isSelected); }
    void OnClick()
    {
        if (callbackClick)
            callbackClick(metaPerkInfo);
    }
    // Null until SetPerkInfo; afterwards the last row stays, even while the icon is hidden.
    const MetaPerkInfo* Row() const { return metaPerkInfo; }
    FIELDS(Component, selectedImg, fullLight, perkBackSprite, perkIconSprite, padlock, progressGaugeDisplay, textLockMsg)
    OPERATIONS(PerkIconSlot, Component, OnClick)

private:
    Needed<GameObject> selectedImg, fullLight, padlock;
    Needed<Image> perkBackSprite, perkIconSprite;
    Needed<GaugeDisplay> progressGaugeDisplay;
    Needed<Label> textLockMsg;
    const MetaPerkInfo* metaPerkInfo = nullptr;
    Handler<const MetaPerkInfo*> callbackClick;
};

// A row of the tree.
class PerkSlot : public Component {
public:
    void SetInfo(const std::vector<const MetaPerkInfo*>& perks, const Handler<const MetaPerkInfo*>& onClick);
    void SetSelect(int perkId); // -1: none
    FIELDS(Component, perkIconList, cords)

private:
    void ShowCords(const MetaPerkInfo& row);

    std::vector<Ref<PerkIconSlot>> perkIconList; // by slotIndex, from 1 on
    // Three for each place, so those of slot 2 are at 3 to 5.
    std::vector<Ref<Image>> cords;               // of each: to the left, the middle and the right
};

// The page itself. A tab can't be merely looked at: choosing it puts its preset in force, or the
// tab goes back.
class PerkInitialization : public CaseInitializer {
public:
    void Init(std::string key) override;
    void Refresh();
    void OnClickPreset(const std::string& key);
    void OnClickPerk(const MetaPerkInfo* row);
    void ClickPoints(); // what they are for
    void ClickReset();

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    FIELDS(CaseInitializer, steps, treeView, perkUITab, perkPointIcon, perkPointText, resetButton)
    OPERATIONS(PerkInitialization, CaseInitializer, ClickPoints, ClickReset)

private:
    void ShowPresetInForce();
    void FollowPreset();
    void LeavePerk();

    Needed<SlotGenerator> steps; // a PerkSlot for each step
    Needed<ScrollView> treeView;
    Needed<UITabGroupBase> perkUITab;
    Needed<Image> perkPointIcon;
    Needed<Label> perkPointText;
    Needed<GroupAlpha> resetButton;
    // currentPresetId is the preset last shown, and FollowPreset compares it with the one in force
    // to notice a change. selectedPerkId is a row's id, -1 when no perk is marked.
    int currentPresetId = 1, selectedPerkId = -1;
};

// The sheet of one perk. Hiding it saves.
class PerkInfoPopup : public CommonPopup {
public:
    // Saving on hide is switched off here because OnDisabled asks for it under the name of its own
    // table update.
    static constexpr PopupKind kind{ .path = "templates/growth/PerkInfoPopup", .IsSaveWhenHidePopup = false };
    static Task<Ref<PerkInfoPopup>> CreatePopup(const MetaPerkInfo* row) { return PopupManager::ShowPopup<PerkInfoPopup>(row); }
    static Task<> OpenSample();

    // Can be called again with another row; a hold on the button is ended first.
    void SetInfo(const MetaPerkInfo* row);
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    FIELDS(CommonPopup, perkIconSlot, textPerkName, textLevel, textStatDesc, perkPriceIcon, perkPriceText, price, levelUPButton, levelUpText, levelUpFx)

private:
    void Refresh();
    void LevelUp();

    Needed<PerkIconSlot> perkIconSlot;
    Needed<Label> textPerkName, textLevel, textStatDesc, perkPriceText, levelUpText;
    Needed<GameObject> price; // of the next level
    Needed<ConsecutiveButton> levelUPButton;
    Needed<Image> perkPriceIcon;
    Needed<SuccessMotion> levelUpFx;
    const MetaPerkInfo* currMetaPerkInfo = nullptr;
};

#pragma once
#include "data/SharedEnums.h"
#include "framework/PopupManager.h"

class AutoChallengeSwitch;
class BossDisplay;
class ContentsPresetSwitch;
class Figure;
class Image;
class Label;
class PriceDisplay;
class SlotGenerator;
class SpriteChanger;
class UIButton;
class UITabGroupBase;
struct ItemAmount;
struct MetaContentsInfo;

// The screen of what there is once for each element: a tab for each says how far the player is there; above stand the foes, below what
// they bring and the ways to them.
class ElementContentsPopup : public CommonPopup {
public:
    void SetInfo(ElementType element); // None: the first
    void OnClickTab(const std::string& key);
    void OnClickSweep();
    void OnClickChallenge();

    void OnCreated() override;
    void OnEnabled() override;
    FIELDS(CommonPopup, tabGroup, scene, titleText, preset, rewardInfoSlotGenerator, rewardNote, sweepBtn, sweepPrice, challengeBtn)
    OPERATIONS(ElementContentsPopup, CommonPopup, OnClickSweep, OnClickChallenge)

protected:
    virtual const MetaContentsInfo* FindRow(ElementType element) const = 0;
    virtual int GetReached(ElementType element) const = 0;
    virtual bool ShowFoes(const MetaContentsInfo& row, ElementType element) = 0; // and what they bring; false: there is nobody
    void ShowRewards(const std::vector<ItemAmount>& rewards);

    Needed<Label> titleText, rewardNote;
    Needed<PriceDisplay> sweepPrice;
    Needed<UIButton> sweepBtn;

private:
    void Lead(); // the pointer, to where he gets on

    Needed<UITabGroupBase> tabGroup; // keys are the names of the elements
    Needed<UIButton> challengeBtn;
    Needed<Image> scene;
    Needed<ContentsPresetSwitch> preset;
    Needed<SlotGenerator> rewardInfoSlotGenerator;
    const MetaContentsInfo* curMetaContentInfo = nullptr;
};

// Of this week: how deep the player has been, and what a sweep of that brings.
class ContentsAbyssDetailPopup : public ElementContentsPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/dungeons/ContentsAbyssDetailPopup", .page = "ContentsPopup", .pageTab = "Season" };
    static Task<Ref<ContentsAbyssDetailPopup>> CreatePopup(ElementType element = ElementType::None)
    {
        return PopupManager::ShowPopup<ContentsAbyssDetailPopup>(element);
    }

    FIELDS(ElementContentsPopup, stageNumText, elementSprite, enemies, rewardItemEmptyGbj)

protected:
    const MetaContentsInfo* FindRow(ElementType element) const override;
    int GetReached(ElementType element) const override;
    bool ShowFoes(const MetaContentsInfo& row, ElementType element) override;

private:
    Needed<Label> stageNumText;
    Needed<SpriteChanger> elementSprite;
    std::vector<Ref<Figure>> enemies;
    Needed<GameObject> rewardItemEmptyGbj;
};

// The lord of the floor that is next, and what his defeat brings.
class ContentsElementTowerPopup : public ElementContentsPopup {
public:
    static constexpr PopupKind kind{
        .path = "templates/dungeons/ContentsElementTowerPopup", .IsSaveWhenHidePopup = false, .page = "ContentsPopup", .pageTab = "Challenge"
    };
    static Task<Ref<ContentsElementTowerPopup>> CreatePopup(ElementType element = ElementType::None)
    {
        return PopupManager::ShowPopup<ContentsElementTowerPopup>(element);
    }
    FIELDS(ElementContentsPopup, lord, floorText, autoChallenge)

protected:
    const MetaContentsInfo* FindRow(ElementType element) const override;
    int GetReached(ElementType element) const override;
    bool ShowFoes(const MetaContentsInfo& row, ElementType element) override;

private:
    Needed<BossDisplay> lord;
    Needed<Label> floorText;
    Needed<AutoChallengeSwitch> autoChallenge;
};

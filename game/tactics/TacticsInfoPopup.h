#pragma once
#include "framework/PopupManager.h"
#include "tactics/TacticsRules.h"

class GaugeDisplay;
class GrowthButton;
class Image;
class Label;
class SlotGenerator;
class SuccessMotion;
class UIButton;

// What both popups about one piece have: its picture, what it is, how far it is, and a button that awakens the player's own.
class TacticsCard : public CommonPopup {
public:
    void ClickAwakeButton();
    FIELDS(CommonPopup, nameText, frame, icon, awakenText, tags, levelText, levelGauge, steps, levelEffectDescText, awakeEffectDescText, ownDescSlotGenerator,
        mythSkillConditionText, awakeGauge, awakeCopiesText, awakeButton, awakeButtonText, redDotObject, awakeLevelUpFx, notOwnedObject)
    OPERATIONS(TacticsCard, CommonPopup, ClickAwakeButton)

protected:
    void ShowPiece(int level, int awakening);  // that anybody may have
    void ShowEffect(int level, int awakening); // what it does then
    void ShowAwakening();                      // how far the player is towards his next one
    void ShowLack(bool isLacking);             // that he doesn't own it

    const CollectedPieces* rules = nullptr;
    const MetaTacticsInfo* row = nullptr;
    Needed<GaugeDisplay> awakeGauge; // copies; of what is fully awakened, those that can be spared
    Needed<UIButton> awakeButton;
    Needed<GameObject> redDotObject; // on it
    Needed<SuccessMotion> awakeLevelUpFx;

private:
    Needed<Label> nameText, awakenText, levelText, mythSkillConditionText, levelEffectDescText, awakeEffectDescText, awakeCopiesText, awakeButtonText;
    Needed<Image> frame, icon;
    Needed<SlotGenerator> tags, steps, ownDescSlotGenerator; // rarity, elements, cool time; one for each awakening; what owning it brings
    Needed<GaugeDisplay> levelGauge;                         // towards the highest level
    Needed<GameObject> notOwnedObject;
};

// All about one piece, and what can be done with it: levels, awakening, wearing it, and the fusion of myths.
class TacticsInfoPopup : public TacticsCard {
public:
    using OnEquip = std::function<void(const MetaTacticsInfo& row)>;
    static constexpr PopupKind kind{ .path = "templates/tactics/TacticsInfoPopup" };
    // Whoever gives no `onEquip` gets no button for it.
    static Task<Ref<TacticsInfoPopup>> CreatePopup(const CollectedPieces& rules, const MetaTacticsInfo& row, int preset, OnEquip onEquip = {})
    {
        return PopupManager::ShowPopup<TacticsInfoPopup>(&rules, &row, preset, std::move(onEquip));
    }
    static Task<> OpenSample();

    void SetInfo(const CollectedPieces* rules, const MetaTacticsInfo* row, int preset, OnEquip onEquip);
    void RefreshSkillLevelUI(int id);
    void ClickEquipButton();
    void OnClickAlchemyBtn();
    void OnClickContentsOption();

    void OnEnabled() override;
    FIELDS(TacticsCard, alchemyButton, equipObject, equipButton, equipText, presetText, levelUpButton, holdNote, levelUpFx, ownedObject, _optionButton)
    OPERATIONS(TacticsInfoPopup, TacticsCard, ClickEquipButton, OnClickAlchemyBtn, OnClickContentsOption)

private:
    void Refresh();

    Needed<UIButton> alchemyButton, _optionButton, equipButton;
    Needed<Label> equipText, presetText;
    Needed<GrowthButton> levelUpButton;
    Needed<SuccessMotion> levelUpFx;
    Needed<GameObject> ownedObject, equipObject;
    Needed<GameObject> holdNote; // below the button, while there is more to raise

    int _presetId = -1;
    OnEquip _onClickEquip;
};

// The same to read only, also of another player's piece. Below a stele stands the player's own, which he may awaken there.
class TacticsSimpleInfoPopup : public TacticsCard {
public:
    static constexpr PopupKind kind{ .path = "templates/tactics/TacticsSimpleInfoPopup", .depthTag = UIUtils::DEPTH_50, .IsSaveWhenHidePopup = false };
    static Task<> CreatePopup(const CollectedPieces* rules, const MetaTacticsInfo* row, std::string_view depth = kind.depthTag); // the player's own
    static Task<Ref<TacticsSimpleInfoPopup>> CreatePopup(const CollectedPieces& rules, const MetaTacticsInfo& row, int level, int awakenLevel) // another's
    {
        return PopupManager::ShowPopup<TacticsSimpleInfoPopup>(&rules, &row, level, awakenLevel);
    }
    static Task<> OpenSample();

    void SetInfo(const CollectedPieces* rules, const MetaTacticsInfo* row);
    void SetInfo(const CollectedPieces* rules, const MetaTacticsInfo* row, int level, int awakenLevel);

    void OnEnabled() override;
    FIELDS(TacticsCard, awakenObject)

private:
    void ShowOwn();
    Needed<GameObject> awakenObject; // the player's copies
    bool isOwn = false;
};

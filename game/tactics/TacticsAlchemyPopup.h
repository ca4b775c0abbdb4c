#pragma once
#include "displays/CollectSlot.h"
#include "framework/PopupManager.h"
#include "tactics/TacticsRules.h"

class ConsecutiveButton;
class Image;
class Label;
class SlotGenerator;
class UIButton;

// A piece whose copies can be fused. A hold takes more of them.
class TacticsMaterialSlot : public CollectSlot {
public:
    void SetInfo(const TacticsRules& rules, const MetaTacticsInfo& row);
    void SetSelectAmount(double copies);
    const MetaTacticsInfo& Piece() const { return *row; }
    double Held() const { return held; }
    double SelectedAmount() const { return selected; }
    bool IsEligible() const { return isEligible; }
    Event<> onSelect;

    void OnCreated() override;
    FIELDS(CollectSlot, selectBtn, selectGbj, selectText, haveAmountText, addAmountText)

private:
    void Select();
    Needed<ConsecutiveButton> selectBtn;
    Needed<GameObject> selectGbj;
    Needed<Label> selectText, haveAmountText, addAmountText;
    const MetaTacticsInfo* row = nullptr;
    double held = 0, selected = 0;
    bool isEligible = false; // fully awakened
};

// Spare copies of fully awakened pieces become points, and points copies of a myth.
class TacticsAlchemyPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/tactics/TacticsAlchemyPopup" };
    static Task<Ref<TacticsAlchemyPopup>> CreatePopup(const TacticsRules& rules, const MetaTacticsInfo& target)
    {
        return PopupManager::ShowPopup<TacticsAlchemyPopup>(&rules, &target);
    }
    static Task<> OpenSample();

    void SetInfo(const TacticsRules* rules, const MetaTacticsInfo* target);
    void OnClickAllSelectBtn() { SelectSlots(true); }
    void OnClickEleteOrAboveSelectBtn() { SelectSlots(false); }
    void OnClickAlchemyBtn();

    void OnCreated() override;
    FIELDS(CommonPopup, targetMythSkillSlot, targetMythSkillName, materialSlotGenerator, currentGaugeImg, previewGaugeImg, previewGaugeText, allSelectBtn,
        eleteOrAboveSelectBtn, alchemyBtn, ring)
    OPERATIONS(TacticsAlchemyPopup, CommonPopup, OnClickAllSelectBtn, OnClickEleteOrAboveSelectBtn, OnClickAlchemyBtn)

private:
    void RefreshMaterialSlots();
    void RefreshGauge();
    void SelectSlots(bool isContainsLowRarity);
    std::vector<TacticsMaterialSlot*> Slots() const;
    TacticsRules::Materials Selected() const;

    Needed<CollectSlot> targetMythSkillSlot;
    Needed<Label> targetMythSkillName, previewGaugeText;
    Needed<SlotGenerator> materialSlotGenerator;
    Needed<Image> currentGaugeImg, previewGaugeImg; // gathered, and with what is chosen
    Needed<UIButton> allSelectBtn, eleteOrAboveSelectBtn, alchemyBtn;
    Needed<GameObject> ring; // turns on with what is chosen
    const TacticsRules* rules = nullptr;
    const MetaTacticsInfo* target = nullptr;
};

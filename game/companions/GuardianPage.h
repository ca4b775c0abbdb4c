#pragma once
#include "displays/CollectSlot.h"
#include "displays/PresetPage.h"
#include "engine/Task.h"

class Figure;
class GrowthButton;
class Image;
class ItemDisplay;
class Label;
class PriceDisplay;
class SlotGenerator;
class SuccessMotion;
class UIButton;
struct MetaGuardianInfo;

// The guardians on their terrace: one of them stands in the middle, with all that can be done with him.
class GuardianCaseInitializer : public PresetPage {
public:
    void OnClickContractBtn();
    void OnClickEquipBtn();
    void OnClickBlessBtn();

    void OnCreated() override;
    void OnEnabled() override;
    FIELDS(CaseInitializer, slots, purse, figure, contractFx, guardianNameText, elementSlotGenerator, skillIcon, skillNameText, skillLevelText, skillDescText,
        ownObject, notOwnObject, contractPriceDisplay, contractBtn, blessButton, equipButton, equipText, levelUpButton, levelUpFx)
    OPERATIONS(GuardianCaseInitializer, CaseInitializer, OnClickContractBtn, OnClickEquipBtn, OnClickBlessBtn)

private:
    void Open() override;
    void Refresh() override;
    void Choose(const MetaGuardianInfo& row);
    LifeTask AskForContract();

    Needed<SlotGenerator> slots, elementSlotGenerator;
    Needed<ItemDisplay> purse;
    Needed<Figure> figure;
    Needed<SuccessMotion> contractFx, levelUpFx;
    Needed<Label> guardianNameText, skillNameText, skillLevelText, skillDescText, equipText;
    Needed<Image> skillIcon;
    Needed<GameObject> ownObject, notOwnObject;
    Needed<PriceDisplay> contractPriceDisplay;
    Needed<UIButton> contractBtn, blessButton, equipButton;
    Needed<GrowthButton> levelUpButton;
    const MetaGuardianInfo* metaInfo = nullptr;
};

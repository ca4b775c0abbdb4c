#pragma once
#include "data/SharedEnums.h"
#include "framework/PopupManager.h"
#include <functional>

class Label;
class SlotGenerator;
class UIButton;

// The player chooses the piece that an event favours for him.
class SummonPickupSelectPopup : public CommonPopup {
public:
    using OnSelect = std::function<void(int pickupItemId)>;
    static constexpr PopupKind kind{ .path = "templates/summons/SummonPickupSelectPopup" };
    static Task<Ref<SummonPickupSelectPopup>> CreatePopup(TacticsType tacticsType, OnSelect onSelect)
    {
        return PopupManager::ShowPopup<SummonPickupSelectPopup>(tacticsType, std::move(onSelect));
    }
    static Task<> OpenSample();

    void SetInfo(TacticsType nextType, OnSelect nextSelect);
    void ClickSlot(Name dataId); // a second tap tells what it is
    void ClickSelectBtn();
    FIELDS(CommonPopup, titleText, itemSlotGenerator, selectButton)
    OPERATIONS(SummonPickupSelectPopup, CommonPopup, ClickSelectBtn)

private:
    Needed<Label> titleText;
    Needed<SlotGenerator> itemSlotGenerator;
    Needed<UIButton> selectButton; // dull until he has chosen
    TacticsType tacticsType{};
    OnSelect onSelect;
    Name selectDataId;
};

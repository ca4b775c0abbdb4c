#include "summons/SummonPickupSelectPopup.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "framework/LocalUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/ToastPopup.h"
#include "framework/UIButton.h"
#include "player/InventoryTacticsSelectPopup.h"
#include "player/ItemUtils.h"
#include "summons/SummonTacticsUtils.h"

POPUP(SummonPickupSelectPopup)

Task<> SummonPickupSelectPopup::OpenSample()
{
    co_await CreatePopup(TacticsType::Stele, [](int) {});
}

void SummonPickupSelectPopup::SetInfo(TacticsType nextType, OnSelect nextSelect)
{
    tacticsType = nextType;
    onSelect = std::move(nextSelect);
    selectDataId = {};
    titleText->SetText(Text(Format("summon_{0}PickUp_select_button", EnumName(tacticsType))));
    std::vector<Name> pieces;
    for (const MetaSummonTacticsInfo* row : SummonTacticsUtils::FindSelectablePickupMetaInfos(tacticsType))
        if (const MetaImageInfo* piece = SummonRules::FindPiece(tacticsType, row->pickupItemId))
            pieces.push_back(piece->dataId);
    itemSlotGenerator->Show<InventoryTacticsSelectSlot>(pieces, [this](InventoryTacticsSelectSlot& slot, Name piece) {
        slot.SetInfo(piece, { this, &SummonPickupSelectPopup::ClickSlot });
        slot.SetSelect({});
    });
    selectButton->SetRefusing(true);
}

void SummonPickupSelectPopup::ClickSlot(Name dataId)
{
    if (dataId == selectDataId)
        return ItemUtils::ShowInfo(dataId, Object());
    selectDataId = dataId;
    for (const auto& slot : itemSlotGenerator->GetSlots())
        slot->Get<InventoryTacticsSelectSlot>()->SetSelect(dataId);
    selectButton->SetRefusing(false);
}

void SummonPickupSelectPopup::ClickSelectBtn()
{
    const MetaImageInfo* piece = selectDataId ? ItemUtils::FindImageInfo(selectDataId) : nullptr;
    if (!piece)
        return ToastPopup::CreatePopup(Format("summon_{0}PickUp_select_button", EnumName(tacticsType))).Forget();
    onSelect(piece->id);
    PopupManager::Instance()->HidePopup(this);
}

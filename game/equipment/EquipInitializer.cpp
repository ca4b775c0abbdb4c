#include "equipment/EquipInitializer.h"
#include "displays/ItemDisplay.h"
#include "engine/Label.h"
#include "engine/Layout.h"
#include "equipment/EquipUtils.h"
#include "equipment/EquipmentInfoPanel.h"
#include "equipment/EquipmentMasteryPanel.h"
#include "equipment/EquipmentMasteryUtils.h"
#include "equipment/EquipmentSlot.h"
#include "framework/ConfirmPopup.h"
#include "framework/EventUtils.h"
#include "framework/ScrollRectUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/SoundManager.h"
#include "framework/ToastPopup.h"
#include "framework/UIButton.h"
#include "framework/UIUtils.h"
#include "player/ContentsLockUtils.h"
#include "quests/GuideQuestUtils.h"
#include "quests/TutorialEffect.h"

COMPONENT(EquipInitializer)

using Row = MetaEquipmentInfo;

EquipmentInfoPanel& EquipInitializer::Panel() const { return *Get<EquipmentInfoPanel>(); }

void EquipInitializer::OnCreated()
{
    autoEquipButton->Object().Add<TutorialEffectGenerator>();
    masteryButton->Object().Add<TutorialEffectGenerator>().AddGuideQuestType(makesStronger);
}

void EquipInitializer::OnEnabled()
{
    _equipmentMasteryPanel->Object().SetActive(false);
    for (const EventName change : { EventName::RefreshEquipment, EventName::RefreshContentsOption })
        EventUtils::Listen(Shown(), change, { this, &EquipInitializer::RefreshSlots });
    EventUtils::Listen(Shown(), EventName::RefreshItemAmount, Handler<Name>([this](Name item) {
        if (Panel().Piece() && item == Panel().Piece()->upgradePriceId) { // with more stones another piece may be worth them
            Panel().Refresh();
            RefreshButtons();
        }
    }));
    EventUtils::Listen(Shown(), EventName::RefreshEquipment, Handler<int>(this, &EquipInitializer::RefreshPiece));
}

void EquipInitializer::Init(std::string key)
{
    selectedEquipType = EnumFromName<EquipType>(key).value_or(EquipType::Weapon);
    masteryButton->Object().SetActive(ContentsLockUtils::CanEnterContents("Equipment_Mastery"));
    _equipmentMasteryPanel->SetInfo(selectedEquipType);
    ShowPieces();
    const Row* worn = EquipUtils::GetCurrentEquipInfo(selectedEquipType);
    const auto pieces = EquipUtils::FindEquipmentInfos(selectedEquipType);
    if (!worn && pieces.IsEmpty())
        return;
    ClickEquipmentSlot(worn ? *worn : *pieces[0]);
    ShowChosen();
}

void EquipInitializer::ShowChosen()
{
    auto* list = equipSlotGenerator->Object().GetInParents<ScrollView>();
    const float covered = equipSlotGenerator->Get<GridLayout>()->Padding().bottom; // by the buttons at its foot
    for (const auto& slot : equipSlotGenerator->GetSlots())
        if (&slot->Get<EquipmentSlot>()->Piece() == Panel().Piece()) {
            ScrollRectUtils::ScrollToCenter_Vertical(list, slot->Rect(), covered / 2);
            ScrollRectUtils::AlignToRow(*list);
        }
}

// --- the list ---------------------------------------------------------------------------------------------------------

void EquipInitializer::ShowPieces()
{
    const EquipUtils::Rows rows = EquipUtils::FindShowEquipmentInfos(selectedEquipType);
    equipSlotGenerator->Show<EquipmentSlot>(rows, [&](EquipmentSlot& slot, const Row* row) {
        slot.SetInfo(*row);
        slot.onClick.Clear();
        slot.onClick.Add([this, row] { ClickEquipmentSlot(*row); });
    });
    RefreshButtons();
}

void EquipInitializer::ClickEquipmentSlot(const Row& row)
{
    for (const auto& slot : equipSlotGenerator->GetSlots())
        slot->Get<EquipmentSlot>()->SetFocus(&slot->Get<EquipmentSlot>()->Piece() == &row);
    Panel().SetInfo(row);
    enhanceStoneDisplay->SetInfo(row.upgradePriceId);
    RefreshButtons();
}

void EquipInitializer::RefreshSlots()
{
    ShowPieces();
    Panel().Refresh();
}

void EquipInitializer::RefreshPiece(int id)
{
    for (const auto& slot : equipSlotGenerator->GetSlots())
        if (auto* piece = slot->Get<EquipmentSlot>(); piece->Piece().id == id || piece->Piece().id == id + 1) // a myth also waits for the piece before it
            piece->Refresh();
    Panel().Refresh();
    RefreshButtons();
}

// Coloured only while there is something to do. A quest counts the press, even if he wears the best already.
void EquipInitializer::RefreshButtons()
{
    const bool isBetterWaiting = EquipUtils::IsBetterWaiting(selectedEquipType), canMerge = EquipUtils::CanAllMerge(selectedEquipType);
    const bool mergesFirst = EquipUtils::FindMerged(selectedEquipType); // it costs nothing
    const bool awakensFirst = EquipUtils::IsAwakeningFirst(selectedEquipType);
    autoEquipButton->SetRefusing(!isBetterWaiting && !GuideQuestUtils::IsAskedFor(EquipUtils::Kind(selectedEquipType).equipQuest));
    canAutoEquipRedDot->SetActive(isBetterWaiting);
    allAwakeButton->SetRefusing(!EquipUtils::CanAnyEquipAwake(selectedEquipType));
    allMergeButton->SetRefusing(!canMerge);
    canMergeRedDot->SetActive(canMerge);
    const Row* toAwaken = EquipUtils::FindToAwaken(selectedEquipType); // its copies would melt with the others
    const Row* worn = toAwaken ? toAwaken : EquipUtils::FindToRoll(selectedEquipType);
    for (const auto& [button, helps, isFirst] :
        { std::tuple(&*allAwakeButton, awakensFirst, awakensFirst), { &*allMergeButton, canMerge && !toAwaken, !awakensFirst } }) {
        auto* pointer = button->Get<TutorialEffectGenerator>();
        pointer->SetLeads(makesStronger, helps && isFirst);
        for (const auto quest : { EquipUtils::Kind(selectedEquipType).equipQuest, EquipUtils::Kind(selectedEquipType).levelQuest })
            if (quest)
                pointer->SetLeads(*quest, mergesFirst && isFirst);
    }
    autoEquipButton->Get<TutorialEffectGenerator>()->LeadOnlyTo(EquipUtils::StepToEquip(selectedEquipType));
    masteryButton->Get<TutorialEffectGenerator>()->SetUsable(
        !mergesFirst && !awakensFirst && !worn && EquipmentMasteryUtils::CanBuyLevel(selectedEquipType) && !_equipmentMasteryPanel->IsActive());
    const Row* next = EquipUtils::FindToRaise(selectedEquipType, Panel().Piece());
    const auto step = next && next != Panel().Piece() ? EquipUtils::StepToRaise(*next) : std::nullopt;
    for (const auto& slot : equipSlotGenerator->GetSlots())
        if (const Row* row = &slot->Get<EquipmentSlot>()->Piece(); row == worn && row != Panel().Piece())
            slot->Get<TutorialEffectGenerator>()->LeadOnlyTo(makesStronger);
        else
            slot->Get<TutorialEffectGenerator>()->LeadOnlyTo(row == next ? step : std::nullopt);
}

// --- what the player does ---------------------------------------------------------------------------------------------

void EquipInitializer::ClickSummonButton() { PopupManager::Instance()->LeadTo("ShopPopup", "Summon", EquipUtils::Kind(selectedEquipType).deed); }

void EquipInitializer::ClickAutoEquip()
{
    const bool isBetter = EquipUtils::IsBetterWaiting(selectedEquipType);
    EquipUtils::AutoEquip(selectedEquipType);
    if (const Row* worn = EquipUtils::GetCurrentEquipInfo(selectedEquipType))
        ClickEquipmentSlot(*worn);
    ShowChosen();
    if (isBetter)
        Panel().TryNewPiece();
}

void EquipInitializer::ClickAllAwakeButton()
{
    if (!EquipUtils::CanAnyEquipAwake(selectedEquipType))
        return ToastPopup::CreatePopup("cantAllEquipAwake", { ToastPlace::underTitle }).Forget();
    YNPopup::CreatePopup("equipment_awake_warning", [type = selectedEquipType] {
        EquipUtils::AddEquipmentAllAwakeLevel(type);
        SoundManager::PlayUI("Sfx_UI_LevelUp");
    }).Forget();
}

void EquipInitializer::ClickAllMergeButton()
{
    if (!EquipUtils::CanAllMerge(selectedEquipType))
        return ToastPopup::CreatePopup("cantAllMerge", { ToastPlace::underTitle }).Forget();
    if (const ItemAmounts gained = EquipUtils::MergeAll(selectedEquipType); !gained.empty())
        EquipmentInfoPanel::ShowMerged(gained);
}

void EquipInitializer::ClickMastery()
{
    _equipmentMasteryPanel->Object().SetActive(!_equipmentMasteryPanel->IsActive());
    RefreshButtons();
    UIUtils::Refresh(Object()); // the list is shorter or longer at once
    ShowChosen();
}

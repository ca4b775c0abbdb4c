#include "tactics/SteleCaseInitializer.h"
#include "battle/ElementUtils.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/SlotRows.h"
#include "framework/SoundManager.h"
#include "framework/SuccessMotion.h"
#include "framework/ToastPopup.h"
#include "framework/UIButton.h"
#include "framework/UIDropdownMenu.h"
#include "player/ContentsLockUtils.h"
#include "quests/TutorialEffect.h"
#include "tactics/SteleUtils.h"
#include "tactics/TacticsCaseInitializer.h"
#include "tactics/TacticsInfoPopup.h"
#include "tactics/TacticsPopup.h"
#include <algorithm>
#include <set>
#include <utility>

COMPONENT(SteleCaseInitializer)
TAB_PAGE(TacticsPages, TacticsTab::Stele, SteleCaseInitializer, "templates/tactics/StelePage")

using Row = MetaTacticsInfo;

static constexpr std::size_t inARow = 5;

// --- what it shows ----------------------------------------------------------------------------------------------------

void SteleCaseInitializer::OnCreated()
{
    autoEquipButton->Object().Add<TutorialEffectGenerator>().AddGuideQuestType(makesStronger);
    allAwakeButton->Object().Add<TutorialEffectGenerator>();
    steleEquipSlots = Object().GetAllInChildren<EquipSlot>(GameObject::Hidden::Include);
    for (std::size_t i = 0; i < steleEquipSlots.size(); i++) {
        const int place = static_cast<int>(i);
        steleEquipSlots[i]->onClick.Add([this, place] { ClickEquipSteleSlot(place); });
        steleEquipSlots[i]->onClickUnEquip.Add([this, place] { SteleUtils.UnEquip(SteleUtils.GetEquipMetaInfo(place, Preset()), Preset()); });
    }
}

void SteleCaseInitializer::OnEnabled()
{
    PresetPage::OnEnabled();
    EventUtils::Listen(Shown(), EventName::RefreshSteleInfo, Handler<int>(this, &SteleCaseInitializer::RefreshStele));
    EventUtils::Listen(Shown(), EventName::RefreshSteleEquip, { this, &SteleCaseInitializer::Refresh });
    EventUtils::Listen(Shown(), EventName::RefreshContentLock, { this, &SteleCaseInitializer::ShowWorn });
}

void SteleCaseInitializer::Open()
{
    RefreshFilterDropdowns();
    ShowSteles();
    Choose(nullptr);
}

void SteleCaseInitializer::RefreshFilterDropdowns()
{
    std::vector<UIDropdownMenu::Option> elements{ { "all", Text("stele_filter_element_all") } };
    for (int number = 1; number < static_cast<int>(enumCount<ElementType>); number++)
        if (const MetaElementInfo* row = ElementUtils::FindElementalInfo(static_cast<ElementType>(number)))
            elements.push_back({ std::string(EnumName(row->elementType)), Text(row->localId) });
    std::set<RarityType> present;
    for (const Row* row : SteleUtils.All())
        present.insert(static_cast<RarityType>(row->rarityType));
    std::vector<UIDropdownMenu::Option> rarities{ { "all", Text("stele_filter_rarity_all") } };
    for (const RarityType rarity : present)
        if (const MetaItemRarityInfo* row = ItemRarityUtils::FindMetaItemRarity(RarityGroup::Basic, rarity))
            rarities.push_back({ std::string(EnumName(rarity)), Text(row->rarityNameId) });
    const auto filter = [this](const std::string&) { ShowSteles(); };
    elementFilterDropdown->SetOptions(std::move(elements), elementFilterDropdown->SelectedKey(), filter);
    rarityFilterDropdown->SetOptions(std::move(rarities), rarityFilterDropdown->SelectedKey(), filter);
}

void SteleCaseInitializer::ShowSteles()
{
    const auto element = EnumFromName<ElementType>(elementFilterDropdown->SelectedKey());
    const auto rarity = EnumFromName<RarityType>(rarityFilterDropdown->SelectedKey());
    steles.clear();
    for (const MetaSteleInfo* row : MetaInfoManager::metaSteleInfos) {
        const bool hasElement = !element || std::ranges::find(row->elementTypes, *element) != row->elementTypes.end();
        if (hasElement && (!rarity || row->rarityType == static_cast<int>(*rarity)))
            steles.push_back(row);
    }
    SlotRows::Show<CollectSlot>(
        *slots, steles, inARow,
        [this](CollectSlot& slot, const MetaSteleInfo* row) {
            slot.Show(StateOf(SteleUtils, *row, Preset()));
            slot.Object().GetOrAdd<TutorialEffectGenerator>().SetLeads(makesStronger, row == toRaise);
            slot.onClick.Clear();
            slot.onClick.Add([this, row] { ClickSteleSlot(*row); });
        },
        elementFilterDropdown->SelectedKey() + rarityFilterDropdown->SelectedKey());
    RefreshButtons();
}

void SteleCaseInitializer::RefreshButtons()
{
    const bool hasAny = SteleUtils.OwnsAny();
    autoEquipButton->SetRefusing(!SteleUtils.IsBetterWaiting(Preset()));
    const bool canAwaken = SteleUtils.CanAnyAwakeLevelUp();
    allAwakeButton->SetRefusing(!canAwaken);
    allAwakeButton->Get<TutorialEffectGenerator>()->SetLeads(makesStronger, canAwaken);
    allAwakeButton->Object().SetActive(hasAny);
    summonButton->SetActive(!hasAny);
    LeadToRaise();
}

// On the wall only the rows in sight exist: where a stele there is next, its own has to be one of them.
void SteleCaseInitializer::LeadToRaise()
{
    const Row* next = SteleUtils.FindToRaise(Preset());
    const int worn = SteleUtils.GetEquippedIndex(next, Preset());
    for (int place = 0; auto* niche : steleEquipSlots)
        niche->Get<TutorialEffectGenerator>()->SetLeads(makesStronger, place++ == worn);
    const Row* before = std::exchange(toRaise, worn < 0 ? next : nullptr);
    if (toRaise == before)
        return;
    slots->Refresh();
    const auto found = std::ranges::find(steles, toRaise);
    const auto entry = static_cast<std::size_t>(found - steles.begin());
    if (found != steles.end() && !SlotRows::Find<CollectSlot>(*slots, entry, inARow))
        slots->JumpTo(entry / inARow);
}

void SteleCaseInitializer::RefreshStele(int id)
{
    const auto found = std::ranges::find(steles, id, &MetaSteleInfo::id);
    if (CollectSlot* slot = found == steles.end() ? nullptr : SlotRows::Find<CollectSlot>(*slots, static_cast<std::size_t>(found - steles.begin()), inARow))
        slot->Show(StateOf(SteleUtils, **found, Preset()));
    ShowWorn();
    RefreshButtons();
}

void SteleCaseInitializer::Refresh()
{
    slots->Refresh();
    ShowWorn();
    RefreshButtons();
}

void SteleCaseInitializer::ShowWorn()
{
    if (selectedSteleInfo && SteleUtils.IsEquipped(selectedSteleInfo, Preset())) // it has found its place
        return Choose(nullptr);
    for (std::size_t i = 0; i < steleEquipSlots.size(); i++) {
        const int place = static_cast<int>(i);
        const bool isOpen = SteleUtils.IsEquipSlotOpen(place);
        const MetaSteleInfo* worn = SteleUtils.GetEquipMetaInfo(place, Preset());
        const Collected state = worn ? StateOf(SteleUtils, *worn, Preset()) : Collected();
        steleEquipSlots[i]->Show(worn ? &state : nullptr, !isOpen);
        steleEquipSlots[i]->SetChoosing(selectedSteleInfo && isOpen);
    }
}

// --- what the player does ---------------------------------------------------------------------------------------------

void SteleCaseInitializer::ClickSteleSlot(const Row& row)
{
    TacticsInfoPopup::CreatePopup(SteleUtils, row, Preset(), [self = Ref(this)](const Row& chosen) {
        if (self)
            self->ClickSteleEquip(chosen);
    }).Forget();
}

void SteleCaseInitializer::Choose(const Row* row)
{
    selectedSteleInfo = row;
    steleSelectBG->SetActive(row);
    filters->SetActive(!row);
    ShowWorn();
}

// The stone settles in its niche.
void SteleCaseInitializer::Equip(const Row& row, int place)
{
    SteleUtils.Equip(&row, place, Preset());
    if (SteleUtils.GetEquippedIndex(&row, Preset()) == place)
        steleEquipSlots[static_cast<std::size_t>(place)]->Object().GetInChildren<SuccessMotion>()->Play();
}

void SteleCaseInitializer::ClickSteleEquip(const Row& row)
{
    const int place = SteleUtils.GetCanEquipIndex(Preset());
    if (SteleUtils.IsEquipped(&row, Preset()))
        SteleUtils.UnEquip(&row, Preset());
    else if (place < 0)
        Choose(&row);
    else
        Equip(row, place);
}

void SteleCaseInitializer::ClickEquipSteleSlot(int place)
{
    if (!SteleUtils.IsEquipSlotOpen(place))
        return ToastPopup::CreatePopup(ContentsLockUtils::GetLockMsg(ContentsLockUtils::GetSteleEquipLockDataId(place)), { ToastPlace::overWorn }).Forget();
    if (const Row* row = selectedSteleInfo)
        Equip(*row, place);
    else if (const Row* worn = SteleUtils.GetEquipMetaInfo(place, Preset()))
        ClickSteleSlot(*worn);
    else {
        const bool canChoose = SteleUtils.HasUnworn(Preset());
        ToastPopup::CreatePopup(canChoose ? "tactics_chooseBelow" : "passive_skill_auto_fail", { .place = ToastPlace::overWorn, .isDone = canChoose }).Forget();
    }
}

void SteleCaseInitializer::ClickAutoEquip()
{
    Choose(nullptr);
    SteleUtils.AutoEquip(Preset());
}

void SteleCaseInitializer::ClickAllAwakeButton()
{
    if (SteleUtils.AddAwakenAllLevel() > 0)
        SoundManager::PlayUI("Sfx_UI_Awake");
    else
        ToastPopup::CreatePopup("cant_all_stele_awake", { ToastPlace::overList }).Forget();
}

#include "tactics/TacticsCaseInitializer.h"
#include "companions/PetDisplay.h"
#include "displays/GainItemPopup.h"
#include "engine/Format.h"
#include "framework/ConfirmPopup.h"
#include "framework/EventUtils.h"
#include "framework/GaugeDisplay.h"
#include "framework/LocalUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/SoundManager.h"
#include "framework/SpriteChanger.h"
#include "framework/ToastPopup.h"
#include "framework/UIButton.h"
#include "player/ContentsLockUtils.h"
#include "quests/GuideQuestUtils.h"
#include "quests/TutorialEffect.h"
#include "tactics/TacticsInfoPopup.h"
#include "tactics/TacticsMasteryPopup.h"
#include "tactics/TacticsMasteryUtils.h"
#include "tactics/TacticsPopup.h"
#include <algorithm>

COMPONENT(TacticsSlot)
COMPONENT(TacticsEquipSlot)
COMPONENT(TacticsCaseInitializer)
TAB_PAGE(TacticsPages, TacticsTab::Skill, TacticsCaseInitializer, "templates/tactics/SkillPage")

using Row = MetaTacticsInfo;

// --- its slots --------------------------------------------------------------------------------------------------------

Collected StateOf(const CollectedPieces& rules, const Row& row, int preset)
{
    return { .picture = row.imgPath,
        .rarityGroup = RarityGroup::Basic,
        .rarity = static_cast<RarityType>(row.rarityType),
        .elements = row.elementTypes,
        .isOwned = rules.IsOwn(row.id),
        .level = static_cast<double>(rules.GetLevel(row.id)),
        .awakening = rules.GetAwakeLevel(row.id),
        .copies = rules.GetAmount(row.id),
        .needed = rules.GetAwakenPriceAmount(&row),
        .canAwaken = rules.CanAwakeLevelUp(&row) == TacticsCheck::Allowed,
        .isUsed = rules.IsEquipped(&row, preset),
        .name = row.localId,
        .desc = row.descId };
}

void TacticsSlot::SetInfo(const TacticsRules& rules, const Row& next, int preset)
{
    row = &next;
    Collected state = StateOf(rules, next, preset);
    if (!state.isOwned && rules.IsFused(next)) { // he sees how near it is
        state.copies = static_cast<double>(rules.GetPointsInReach(next));
        state.needed = rules.Kind().makeCost();
    }
    Show(state);
}

void TacticsEquipSlot::SetInfo(const TacticsRules& rules, int place, int preset, bool isChoosing)
{
    const bool isOpen = rules.IsPlaceOpen(place);
    if (const Row* worn = rules.GetEquipMetaInfo(place, preset)) {
        Collected state = StateOf(rules, *worn, preset);
        state.awakening = 0; // there is no room for it
        Show(&state, !isOpen);
    } else
        Show(nullptr, !isOpen);
    SetChoosing(isChoosing && isOpen);
}

// --- what it shows ----------------------------------------------------------------------------------------------------

void TacticsCaseInitializer::OnCreated()
{
    autoEquipButton->Object().Add<TutorialEffectGenerator>().AddGuideQuestType(Rules().Kind().equipQuest);
    allAwakeButton->Object().Add<TutorialEffectGenerator>();
    masteryButton->Object().Add<TutorialEffectGenerator>().AddGuideQuestType(makesStronger);
    equipSlots = Object().GetAllInChildren<TacticsEquipSlot>(GameObject::Hidden::Include);
    for (std::size_t place = 0; place < equipSlots.size(); place++) {
        equipSlots[place]->onClick.Add([this, place] { ClickEquipSkillSlot(static_cast<int>(place)); });
        equipSlots[place]->onClickUnEquip.Add([this, place] { ClickUnEquipSkillSlot(static_cast<int>(place)); });
    }
}

void TacticsCaseInitializer::OnEnabled()
{
    PresetPage::OnEnabled();
    const TacticsRules::Traits& traits = Rules().Kind();
    EventUtils::Listen(Shown(), traits.infoEvent, Handler<int>(this, &TacticsCaseInitializer::RefreshPiece));
    EventUtils::Listen(Shown(), traits.equipEvent, { this, &TacticsCaseInitializer::Refresh });
    EventUtils::Listen(Shown(), EventName::RefreshContentLock, { this, &TacticsCaseInitializer::ShowWorn });
    EventUtils::Listen(Shown(), EventName::RefreshStat, { this, &TacticsCaseInitializer::RefreshButtons }); // he has raised the mastery
}

void TacticsCaseInitializer::Open()
{
    ShowPieces();
    Choose(nullptr);
    RefreshButtons();
}

void TacticsCaseInitializer::ShowPieces()
{
    TacticsRules::Rows rows = Rules().All();
    const char* mythLock = Rules().Kind().mythLock;
    if (mythLock && !ContentsLockUtils::CanEnterContents(mythLock))
        std::erase_if(rows, [](const Row* row) { return row->rarityType == static_cast<int>(RarityType::Myth); });
    std::ranges::stable_sort(rows, {}, &Row::showOrder);
    slots->Show<TacticsSlot>(rows, [&](TacticsSlot& slot, const Row* row) {
        slot.SetInfo(Rules(), *row, Preset());
        slot.onClick.Clear();
        slot.onClick.Add([this, row] { ClickSkillSlot(*row); });
    });
}

void TacticsCaseInitializer::RefreshPiece(int id)
{
    for (const auto& slot : slots->GetSlots())
        if (auto* piece = slot->Get<TacticsSlot>(); piece->Piece().id == id)
            piece->SetInfo(Rules(), piece->Piece(), Preset());
    ShowWorn();
    RefreshButtons();
}

void TacticsCaseInitializer::Refresh()
{
    for (const auto& slot : slots->GetSlots())
        if (auto* piece = slot->Get<TacticsSlot>())
            piece->SetInfo(Rules(), piece->Piece(), Preset());
    ShowWorn();
    RefreshButtons();
}

void TacticsCaseInitializer::ShowWorn()
{
    if (selectedSkillInfo && Rules().IsEquipped(selectedSkillInfo, Preset())) // it has found its place
        return Choose(nullptr);
    if (selectedSkillInfo && Rules().LacksCompany(*selectedSkillInfo, Preset())) { // which he has just taken off, or left in another preset
        ToastPopup::CreatePopup(Rules().Kind().texts.mythFail, { ToastPlace::overPieces }).Forget();
        return Choose(nullptr);
    }
    const int best = selectedSkillInfo ? Rules().FindPlaceFor(*selectedSkillInfo, Preset()) : -1;
    for (int place = 0; place < static_cast<int>(equipSlots.size()); place++) {
        TacticsEquipSlot& slot = *equipSlots[static_cast<std::size_t>(place)];
        slot.SetInfo(Rules(), place, Preset(), selectedSkillInfo && Rules().CanStand(*selectedSkillInfo, place, Preset()));
        slot.Get<TutorialEffectGenerator>()->SetLeads(makesStronger, place == best);
    }
    if (meadow)
        meadow->SetInfo(Preset());
}

// Coloured only while there is something to do. A quest counts the press, even if he has the best with him already.
void TacticsCaseInitializer::RefreshButtons()
{
    autoEquipButton->SetRefusing(!Rules().IsBetterWaiting(Preset()) && !GuideQuestUtils::IsAskedFor(Rules().Kind().equipQuest));
    const bool canAwaken = Rules().CanAnyAwakeLevelUp();
    allAwakeButton->SetRefusing(!canAwaken);
    allAwakeButton->Get<TutorialEffectGenerator>()->SetLeads(makesStronger, canAwaken);
    masteryButton->Get<TutorialEffectGenerator>()->SetUsable(!canAwaken && TacticsMasteryUtils::CanReinforce(pieces));
    disassembleButton->SetRefusing(!Rules().CanAnyDisassemble());
    disassembleButton->Object().GetOrAdd<TutorialEffectGenerator>().SetLeads(makesStronger, Rules().HasSpares() && !canAwaken);
    const bool hasAny = Rules().OwnsAny();
    allAwakeButton->Object().SetActive(hasAny);
    disassembleButton->Object().SetActive(hasAny);
    summonButton->SetActive(!hasAny);
    const Row *next = Rules().FindToRaise(Preset()), *myth = canAwaken ? nullptr : Rules().FindToFuse();
    for (const auto& slot : slots->GetSlots()) {
        slot->Get<TutorialEffectGenerator>()->SetLeads(Rules().Kind().levelQuest, &slot->Get<TacticsSlot>()->Piece() == next);
        slot->Get<TutorialEffectGenerator>()->SetLeads(makesStronger, &slot->Get<TacticsSlot>()->Piece() == myth);
    }
}

// --- what the player does ---------------------------------------------------------------------------------------------

void TacticsCaseInitializer::ClickSkillSlot(const Row& row)
{
    TacticsInfoPopup::CreatePopup(Rules(), row, Preset(), [self = Ref(this)](const Row& chosen) {
        if (self)
            self->ClickSkillEquip(chosen);
    }).Forget();
}

void TacticsCaseInitializer::Choose(const Row* row)
{
    selectedSkillInfo = row;
    skillSelectBG->SetActive(row);
    ShowWorn();
}

void TacticsCaseInitializer::ClickSkillEquip(const Row& row)
{
    if (Rules().IsEquipped(&row, Preset()))
        Rules().UnEquip(&row, Preset());
    else if (Rules().IsEquippedAllSlots(Preset()))
        return Rules().LacksCompany(row, Preset()) ? ToastPopup::CreatePopup(Rules().Kind().texts.mythFail, { ToastPlace::overPieces }).Forget() : Choose(&row);
    else
        Rules().Equip(&row, Rules().GetCanEquipIndex(Preset()), Preset());
    Rules().AutoUnEquipMythSkill(Preset());
}

void TacticsCaseInitializer::ClickEquipSkillSlot(int place)
{
    if (!Rules().IsPlaceOpen(place))
        return ToastPopup::CreatePopup(ContentsLockUtils::GetLockMsg(Rules().Kind().placeLocks[static_cast<std::size_t>(place)]), { ToastPlace::overWorn })
            .Forget();
    if (const Row* row = selectedSkillInfo) {
        Rules().Equip(row, place, Preset());
        Rules().AutoUnEquipMythSkill(Preset());
    } else if (const Row* worn = Rules().GetEquipMetaInfo(place, Preset()))
        ClickSkillSlot(*worn);
    else {
        const bool canChoose = Rules().HasUnworn(Preset());
        ToastPopup::CreatePopup(canChoose ? "tactics_chooseBelow" : Rules().Kind().texts.autoFail, { .place = ToastPlace::overWorn, .isDone = canChoose })
            .Forget();
    }
}

void TacticsCaseInitializer::ClickUnEquipSkillSlot(int place)
{
    Rules().UnEquip(Rules().GetEquipMetaInfo(place, Preset()), Preset());
    Rules().AutoUnEquipMythSkill(Preset());
}

void TacticsCaseInitializer::ClickAutoEquip()
{
    Choose(nullptr); // his next tap looks at a worn piece
    Rules().AutoEquip(Preset());
}

void TacticsCaseInitializer::ClickAllAwakeButton()
{
    if (!Rules().CanAnyAwakeLevelUp())
        return ToastPopup::CreatePopup(Rules().Kind().texts.cantAwake, { ToastPlace::overList }).Forget();
    Rules().AddAwakenAllLevel();
    SoundManager::PlayUI("Sfx_UI_Awake");
}

void TacticsCaseInitializer::ClickDisassembleButton()
{
    if (!Rules().CanAnyDisassemble())
        return ToastPopup::CreatePopup("skillCantDisassemble", { ToastPlace::overList }).Forget();
    const auto takeApart = [&rules = Rules()] { GainItemPopup::CreatePopup(rules.DisassembleAll(), { .depthTag = UIUtils::DEPTH_40 }).Forget(); };
    if (Rules().HasSpares())
        return takeApart();
    std::int64_t points = 0;
    for (const Row* row : Rules().All())
        points = std::max(points, Rules().GetPointsInReach(*row));
    YNPopup::CreatePopup(Format(Text("tactics_keepForFusion"), Rules().Kind().makeCost(), points), takeApart).Forget(); // it takes weeks to gather them
}

void TacticsCaseInitializer::ClickMasteryPopup() { TacticsMasteryPopup::CreatePopup(pieces).Forget(); }
void TacticsCaseInitializer::ClickSummonButton() { PopupManager::Instance()->LeadTo("ShopPopup", "Summon", Rules().Kind().deed); }

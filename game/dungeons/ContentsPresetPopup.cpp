#include "dungeons/ContentsPresetPopup.h"
#include "companions/GuardianUtils.h"
#include "data/ContentsTables.h"
#include "displays/Presets.h"
#include "dungeons/ContentsChallenge.h"
#include "dungeons/ContentsUtils.h"
#include "dungeons/PlayerPresetInfo.h"
#include "engine/Format.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "equipment/CostumeUtils.h"
#include "framework/ConfirmPopup.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/SpriteChanger.h"
#include "framework/ToastPopup.h"
#include "framework/UIButton.h"
#include "framework/UITabGroup.h"
#include "framework/UIToggle.h"
#include "framework/Windows.h"
#include "hud/MainUIButtonPopup.h"
#include "player/ContentsLockUtils.h"
#include "player/PlayerUtils.h"
#include "player/ServerSaveUtils.h"
#include "start/LoadingLayer.h"
#include "tactics/ElementSlot.h"
#include "tactics/PassiveSkillUtils.h"
#include "tactics/PetUtils.h"
#include "tactics/SkillUtils.h"
#include "tactics/SteleUtils.h"
#include "tactics/TacticsInfoPopup.h"
#include "tactics/TacticsPopup.h"

COMPONENT(PresetPieceSlot)
COMPONENT(PresetPieces)
POPUP(ContentsPresetPopup)

// --- what it wears ----------------------------------------------------------------------------------------------------

void PresetPieceSlot::SetInfo(const CollectedPieces& rules, const MetaTacticsInfo* worn, bool isOpen)
{
    Collected state;
    if (worn)
        state = { .picture = worn->imgPath,
            .rarityGroup = RarityGroup::Basic,
            .rarity = static_cast<RarityType>(worn->rarityType),
            .elements = worn->elementTypes,
            .isOwned = true,
            .level = static_cast<double>(rules.GetLevel(worn->id)) };
    Show(worn ? &state : nullptr, !isOpen);
    unEquipButton->Object().SetActive(false);
    onClick.Clear();
}

void PresetPieces::OnEnabled()
{
    const auto kind = TacticsKinds::At(pieces); // steles are none of them
    EventUtils::Listen(Shown(), kind ? kind()->Kind().infoEvent : EventName::RefreshSteleInfo, Handler<int>([this](int) { Refresh(); }));
}

void PresetPieces::SetInfo(int presetId)
{
    preset = presetId;
    Refresh();
}

void PresetPieces::Refresh()
{
    if (preset < 0)
        return;
    const auto kind = TacticsKinds::At(pieces);
    const CollectedPieces& rules = kind ? static_cast<const CollectedPieces&>(*kind()) : SteleUtils;
    const bool isOpen = !MainUIButtonPopup::IsLocked("TacticsPopup") && TacticsTabs::IsOpen(EnumName(pieces));
    const auto shown = slots->CreateSlots<PresetPieceSlot>(static_cast<std::size_t>(rules.PlaceCount()));
    for (int place = 0; place < rules.PlaceCount(); place++) {
        const MetaTacticsInfo* worn = rules.GetEquipMetaInfo(place, preset);
        shown[place]->SetInfo(rules, worn, isOpen && rules.IsPlaceOpen(place));
        if (worn)
            shown[place]->onClick.Add([&rules, worn, preset = preset] { TacticsInfoPopup::CreatePopup(rules, *worn, preset).Forget(); });
        else if (isOpen && !rules.IsPlaceOpen(place))
            shown[place]->onClick.Add([kind, place] {
                const Name lock = kind ? kind()->Kind().placeLocks[static_cast<std::size_t>(place)] : ContentsLockUtils::GetSteleEquipLockDataId(place);
                ToastPopup::CreatePopup(ContentsLockUtils::GetLockMsg(lock), { ToastPlace::overList }).Forget();
            });
        else
            shown[place]->onClick.Add([this] { Object().GetInParents<ContentsPresetPopup>()->OnClickEdit(EnumName(pieces)); });
    }
}

// --- the window -------------------------------------------------------------------------------------------------------

Task<Ref<ContentsPresetPopup>> ContentsPresetPopup::CreatePopup(std::string preset)
{
    int number = PlayerUtils::StageChallengePresetIndex;
    ReadNumber(preset, number);
    return CreatePopup(ContentsUtils::FindMetaInfo(number - ContentsUtils::GetPresetIndex(nullptr)));
}

void ContentsPresetPopup::OnCreated()
{
    CommonPopup::OnCreated();
    usePresetToggle->Init(0, [this](UIToggle& toggle) {
        PlayerUtils::GetPlayerPresetInfo(preset).is_on = toggle.IsOn();
        TellChange();
    });
    const auto choose = [this](UITabGroupBase& tabs, PresetKind kind, auto set) {
        tabs.SetOnSetTab([this, kind, set](const std::string& key) {
            const int chosen = std::atoi(key.c_str());
            set(preset, chosen);
            TellChange();
            Presets::TellChosen(kind, chosen);
        });
    };
    choose(*optionTabGroup, PresetKind::Options, [](int preset, int id) { PlayerUtils::SetPlayerPresetInfo(preset, id, 0); });
    choose(*perkTabGroup, PresetKind::Perks, [](int preset, int id) { PlayerUtils::SetPlayerPresetInfo(preset, 0, id); });
}

void ContentsPresetPopup::OnEnabled() { EventUtils::Listen(Shown(), EventName::RefreshGuardianEquip, { this, &ContentsPresetPopup::RefreshGuardian }); }

// It may be the one in force.
void ContentsPresetPopup::TellChange()
{
    for (const EventName told : { EventName::RefreshStagePreset, EventName::RefreshSkin, EventName::RefreshStat })
        EventUtils::TriggerEventListenerEndOfFrame(told);
    ServerSaveUtils::UpdateServerInfos();
}

bool ContentsPresetPopup::HasFighters(int preset)
{
    return !SkillUtils.IsUnequippedAllSlots(preset) || !PassiveSkillUtils.IsUnequippedAllSlots(preset) || !PetUtils.IsUnequippedAllSlots(preset)
        || GuardianUtils::GetEquipGuardianId(preset) >= 0;
}

// The game may have ended while its window was open.
static const LoadSteps::Fill withoutFighters{ LoadStep::Presets,
    +[]() -> Task<> {
        for (const auto& [key, record] : PlayerPresetInfoManager::Instance()->CurrServerInfos())
            if (record->is_on == 1 && !ContentsPresetPopup::HasFighters(record->preset))
                record->is_on = 0;
        co_return;
    } };

// A costume and steles alone beat nobody.
void ContentsPresetPopup::SwitchOffWithoutFighters()
{
    PlayerPresetInfo& record = PlayerUtils::GetPlayerPresetInfo(preset);
    if (record.is_on != 1 || HasFighters(preset))
        return;
    record.is_on = 0;
    TellChange();
    ToastPopup::CreatePopup("preset_noFightersOff").Forget();
}

void ContentsPresetPopup::Hide(bool isForceNotSave)
{
    SwitchOffWithoutFighters();
    CommonPopup::Hide(isForceNotSave);
}

void ContentsPresetPopup::SetInfo(const MetaContentsInfo* row)
{
    selectGbj->SetActive(row && row->contentsType != ContentsType::ElementTower && row->contentsType != ContentsType::GuildRaid);
    ShowPreset(row);
}

void ContentsPresetPopup::ShowPreset(const MetaContentsInfo* row)
{
    metaInfo = row;
    preset = row ? ContentsUtils::GetPresetIndex(row) : PlayerUtils::StageChallengePresetIndex;
    setPanel->Object().SetActive(false);
    Refresh();
}

void ContentsPresetPopup::Refresh()
{
    const PlayerPresetInfo& record = PlayerUtils::GetPlayerPresetInfo(preset);
    onOffGbj->SetActive(!metaInfo);
    usePresetToggle->SetIsOn(record.is_on == 1);
    editButton->SetRefusing(MainUIButtonPopup::IsLocked("TacticsPopup"));
    titleText->SetText(Text(metaInfo ? metaInfo->localId.Text() : "challenge_preset_title"));
    scene->SetPicture(metaInfo ? metaInfo->imgPath3 : "maps/road");
    icon->ChangeSprite(metaInfo ? metaInfo->imgPath2 : "pictures/signs/stage");

    const std::vector<ElementType> weaknesses = metaInfo ? ContentsChallenge::GetWeaknesses(*metaInfo) : std::vector<ElementType>();
    weaknessGbj->SetActive(!weaknesses.empty());
    _weaknesses->Show<ElementSlot>(weaknesses, [](ElementSlot& slot, ElementType element) { slot.SetInfo(element); });

    for (const auto& kind : pieces)
        kind->SetInfo(preset);
    RefreshGuardian();
    PlayerUtils::SetPlayerPresetInfo(preset, std::max(record.option_preset_id.Get(), 1), std::max(record.perk_preset_id.Get(), 1));
    for (const auto& [tabs, id] : { std::pair(&*optionTabGroup, record.option_preset_id.Get()), { &*perkTabGroup, record.perk_preset_id.Get() } })
        tabs->SetTab(std::to_string(id), { .isForceRefresh = true, .isNotify = false });
    for (std::size_t stagePreset = 0; stagePreset < copyButtons.size(); stagePreset++)
        copyButtons[stagePreset]->SetRefusing(!HasAnything(static_cast<int>(stagePreset)));
}

void ContentsPresetPopup::RefreshGuardian()
{
    const MetaGuardianInfo* guardian = GuardianUtils::GetEquipMetaInfo(preset);
    guardian ? guardianIcon->ChangeSprite(guardian) : guardianIcon->SetEmpty();
    const bool isOpen = TacticsTabs::IsOpen("Guardian");
    guardianFree->SetActive(!guardian && isOpen);
    guardianLock->SetActive(!isOpen);
}

void ContentsPresetPopup::OnClickContents(int step)
{
    const auto& rows = MetaInfoManager::metaContentsInfos;
    const int count = static_cast<int>(rows.Count());
    int place = 0;
    while (place < count - 1 && rows[place] != metaInfo)
        place++;
    for (int tried = 0; tried < count; tried++) {
        place = (place + step + count) % count;
        if (rows[place]->isPreset && rows[place]->contentsType != ContentsType::ElementTower) {
            SwitchOffWithoutFighters();
            return ShowPreset(rows[place]);
        }
    }
}

// --- taken over from the road -----------------------------------------------------------------------------------------

bool ContentsPresetPopup::HasAnything(int stagePreset)
{
    return HasFighters(stagePreset) || !SteleUtils.IsUnequippedAllSlots(stagePreset) || CostumeUtils::GetEquipCostumeId(CostumeType::ARMOR, stagePreset) != -1
        || CostumeUtils::GetEquipCostumeId(CostumeType::WEAPON, stagePreset) != -1;
}

void ContentsPresetPopup::OnClickCopy(int stagePreset)
{
    if (!HasAnything(stagePreset - 1))
        return ToastPopup::CreatePopup(Format(Text("preset_copyEmpty"), stagePreset)).Forget();
    YNPopup::CreatePopup(Format(Text("confirm_preset_copy"), stagePreset), [self = Ref(this), stagePreset] {
        if (self)
            self->CopyStagePreset(stagePreset - 1);
    }).Forget();
}

void ContentsPresetPopup::CopyStagePreset(int from)
{
    TacticsKinds::ForEach([&](TacticsType, auto find) {
        const TacticsRules& rules = *find();
        rules.UnequipAll(preset);
        for (int place = 0; place < rules.Kind().places; place++)
            if (const MetaTacticsInfo* worn = rules.GetEquipMetaInfo(place, from))
                rules.Equip(worn, place, preset, TacticsRules::MythRule::Ignored);
    });
    SteleUtils.UnequipAll(preset);
    for (int place = 0; place < SteleRules::EQUIP_SLOT_COUNT; place++)
        if (const MetaSteleInfo* worn = SteleUtils.GetEquipMetaInfo(place, from))
            SteleUtils.Equip(worn, place, preset);
    if (const MetaGuardianInfo* guardian = GuardianUtils::GetEquipMetaInfo(from))
        GuardianUtils::Equip(guardian, preset);
    else
        GuardianUtils::Unequip(preset);
    for (const CostumeType type : { CostumeType::ARMOR, CostumeType::WEAPON }) {
        if (const int worn = CostumeUtils::GetEquipCostumeId(type, from); worn != -1)
            CostumeUtils::EquipCostume(worn, preset);
        else
            CostumeUtils::UnEquipCostume(MetaInfoManager::metaCostumeInfos.Find(CostumeUtils::GetEquipCostumeId(type, preset)), preset);
    }
    Refresh();
}

// --- its pages --------------------------------------------------------------------------------------------------------

void ContentsPresetPopup::OnClickEdit(std::string tab)
{
    if (refusesLocked("TacticsPopup")) // its pages are the same
        return;
    if (!TacticsTabs::IsOpen(tab))
        return TacticsTabs::TellLock(tab);
    setPanel->Object().SetActive(true);
    setPanel->SetInfo(tab, preset);
}

void ContentsPresetPopup::OnClickCancelButton()
{
    if (!setPanel->Object().IsActive())
        return CommonPopup::OnClickCancelButton();
    setPanel->Object().SetActive(false);
    ServerSaveUtils::UpdateServerInfos();
    Refresh();
}

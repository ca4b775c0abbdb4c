#include "tactics/TacticsInfoPopup.h"
#include "battle/ElementUtils.h"
#include "data/TextUtils.h"
#include "displays/CollectSlot.h"
#include "displays/GrowthButton.h"
#include "displays/ToastPopupWithImage.h"
#include "engine/Format.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "equipment/ContentsOptionInfoPopup.h"
#include "framework/EventUtils.h"
#include "framework/GaugeDisplay.h"
#include "framework/LocalUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/SoundManager.h"
#include "framework/SuccessMotion.h"
#include "framework/TagSlot.h"
#include "framework/UIButton.h"
#include "player/ContentsLockUtils.h"
#include "player/ItemUtils.h"
#include "quests/GuideQuestUtils.h"
#include "quests/TutorialEffect.h"
#include "tactics/ElementSlot.h"
#include "tactics/SkillUtils.h"
#include "tactics/TacticsAlchemyPopup.h"
#include <algorithm>

COMPONENT(TacticsCard)
POPUP(TacticsInfoPopup)
POPUP(TacticsSimpleInfoPopup)

void ShowTacticsInfo(const CollectedPieces& rules, const MetaTacticsInfo& row, std::string_view depth)
{
    TacticsSimpleInfoPopup::CreatePopup(&rules, &row, depth).Forget();
}

using Row = MetaTacticsInfo;

static constexpr int roadPresets = 6; // dungeons have their own, without a number
static const TacticsRules* KindOf(const CollectedPieces& pieces) { return dynamic_cast<const TacticsRules*>(&pieces); } // null: steles
static const char* LackOf(const CollectedPieces& pieces) { return KindOf(pieces) ? KindOf(pieces)->Kind().texts.lack : "stele_lack"; }
static const MetaSkillInfo& Sample() { return **MetaInfoManager::metaSkillInfos1.begin(); }

// --- the head ---------------------------------------------------------------------------------------------------------

void TacticsCard::ShowPiece(int level, int awakening)
{
    level = std::max(level, 1); // of what he lacks: what the first copy would do
    const Row& row = *this->row;
    const TacticsRules::Traits* kind = KindOf(*rules) ? &KindOf(*rules)->Kind() : nullptr;
    nameText->SetText(Text(row.localId));
    icon->SetPicture(row.imgPath);
    awakenText->SetText(awakening > 0 ? "+" + std::to_string(awakening) : "");

    std::vector<TagSlot::Info> told;
    if (const MetaItemRarityInfo* rarity = ItemRarityUtils::FindMetaItemRarity(RarityGroup::Basic, static_cast<RarityType>(row.rarityType))) {
        frame->SetPicture(rarity->rarityBackImgPath);
        told.push_back({ Text(rarity->rarityNameId), rarity->rarityTextColor });
    }
    for (const ElementType element : ShownElements(row.elementTypes))
        if (const MetaElementInfo* info = ElementUtils::FindElementalInfo(element))
            told.push_back({ Text(info->localId), {}, info->imgPath });
    if (row.coolTime > 0 && kind && kind->type == TacticsType::Skill)
        told.push_back({ Format(Text("TIME_SS"), FormatNumber(row.coolTime, "0.#")), {}, "icon/stopwatch" });
    tags->Show<TagSlot>(told, [](TagSlot& slot, const TagSlot::Info& info) { slot.SetInfo(info); });

    const double most = row.maxLevelReinforceData.GetValue(awakening);
    levelText->SetText("Lv." + std::to_string(level) + " / " + FormatNumber(most, "F0"));
    levelGauge->SetInfo(level, most);
    steps->Object().SetActive(true);
    const auto& diamonds = steps->CreateSlots(row.maxAwakenLevel);
    for (int step = 0; step < row.maxAwakenLevel; step++) {
        const char* look = step < awakening ? "pictures/ui/step-on" : step == awakening ? "pictures/ui/step-next" : "pictures/ui/step-off";
        diamonds[static_cast<std::size_t>(step)]->Get<Image>()->SetPicture(look);
    }

    ShowEffect(level, awakening);
    std::vector<std::string> gains;
    for (const int index : { 0, 1 })
        if (std::string gain = CollectedPieces::GetOwnStatDescText(row, index, level); !gain.empty())
            gains.push_back(std::move(gain));
    ownDescSlotGenerator->Show<TagSlot>(gains, [](TagSlot& slot, const std::string& gain) { slot.SetInfo({ gain }); });

    const bool isMyth = kind && kind->hasMythRule && row.rarityType == static_cast<int>(RarityType::Myth);
    mythSkillConditionText->Object().SetActive(isMyth);
    if (const MetaElementInfo* element = ElementUtils::FindElementalInfo(row.mainElement); isMyth && element)
        mythSkillConditionText->SetText(Format(Text(kind->texts.mythCondition), Text(element->localId)));
}

void TacticsCard::ShowEffect(int level, int awakening)
{
    levelEffectDescText->SetText(TextUtils::GetParamDesc(Text(row->descId), row->levelParams, level, TextUtils::ON_PAPER));
    const Name awakeText = awakening >= row->maxAwakenLevel ? row->awakeMaxLevelDescId : row->awakeDescId;
    awakeEffectDescText->SetText(TextUtils::GetParamDesc(Text(awakeText), row->awakeParams, awakening));
}

void TacticsCard::ShowAwakening()
{
    const double copies = rules->GetAmount(row->id), needed = rules->GetAwakenPriceAmount(row);
    awakeGauge->SetInfo(copies, needed);
    awakeCopiesText->SetText(CopiesText(copies, needed));
    const bool canAwaken = rules->CanAwakeLevelUp(row) == TacticsCheck::Allowed;
    awakeButton->SetRefusing(!canAwaken);
    redDotObject->SetActive(canAwaken);
    awakeButtonText->SetText(Text(rules->IsAwakeMaxLevel(row) ? "ui_max" : "ui_awaken"));
}

void TacticsCard::ShowLack(bool isLacking)
{
    notOwnedObject->SetActive(isLacking);
    notOwnedObject->Get<Label>()->SetText(Text(LackOf(*rules)));
}

void TacticsCard::ClickAwakeButton()
{
    if (!rules->IsOwn(row->id))
        return ToastPopup::CreatePopup(LackOf(*rules), { ToastPlace::overPieces }).Forget();
    switch (rules->CanAwakeLevelUp(row)) {
    case TacticsCheck::Allowed:
        rules->AddAwakenLevel(row);
        awakeLevelUpFx->Play();
        return SoundManager::PlayUI("Sfx_UI_Awake");
    case TacticsCheck::Full: return ToastPopup::CreatePopup("awakeMaxLevelWarning", { ToastPlace::overPieces }).Forget();
    case TacticsCheck::Lacking: return ToastPopupWithImage::CreatePopupWithLackMsg(row, { ToastPlace::overPieces }).Forget();
    default: return;
    }
}

// --- to read only -----------------------------------------------------------------------------------------------------

Task<> TacticsSimpleInfoPopup::CreatePopup(const CollectedPieces* rules, const Row* row, std::string_view depth)
{
    const Ref<TacticsSimpleInfoPopup> popup = co_await PopupManager::CreatePopup<TacticsSimpleInfoPopup>(depth);
    if (popup)
        popup->SetInfo(rules, row);
}
Task<> TacticsSimpleInfoPopup::OpenSample() { return CreatePopup(&SkillUtils, &Sample()); }

void TacticsSimpleInfoPopup::OnEnabled()
{
    CommonPopup::OnEnabled();
    EventUtils::Listen(Shown(), EventName::RefreshSteleInfo, Handler<int>([this](int) {
        if (isOwn)
            ShowPiece(rules->GetLevel(row->id), rules->GetAwakeLevel(row->id));
        ShowOwn();
    }));
}

void TacticsSimpleInfoPopup::SetInfo(const CollectedPieces* nextRules, const Row* next)
{
    SetInfo(nextRules, next, nextRules->GetLevel(next->id), nextRules->GetAwakeLevel(next->id));
    isOwn = true;
    ShowOwn();
}
void TacticsSimpleInfoPopup::SetInfo(const CollectedPieces* nextRules, const Row* next, int level, int awakenLevel)
{
    rules = nextRules;
    row = next;
    isOwn = false;
    ShowPiece(level, awakenLevel);
    ShowOwn();
}

void TacticsSimpleInfoPopup::ShowOwn()
{
    if (!row)
        return;
    awakenObject->SetActive(isOwn);
    awakeButton->Object().SetActive(!KindOf(*rules)); // a stele's
    ShowAwakening();
    ShowLack(isOwn && !rules->IsOwn(row->id));
}

// --- and what can be done ---------------------------------------------------------------------------------------------

Task<> TacticsInfoPopup::OpenSample()
{
    co_await CreatePopup(SkillUtils, Sample(), PlayerUtils::GetCurrentStagePresetId(), [](const Row&) {});
}

void TacticsInfoPopup::OnEnabled()
{
    CommonPopup::OnEnabled();
    EventUtils::Listen(Shown(), EventName::RefrechChangeLanguage, Handler<>([this] { RefreshSkillLevelUI(row->id); }));
    TacticsKinds::ForEach(
        [this](TacticsType, auto kind) { EventUtils::Listen(Shown(), kind()->Kind().infoEvent, Handler<int>(this, &TacticsInfoPopup::RefreshSkillLevelUI)); });
    EventUtils::Listen(Shown(), EventName::RefreshSteleInfo, Handler<int>(this, &TacticsInfoPopup::RefreshSkillLevelUI));
}

void TacticsInfoPopup::SetInfo(const CollectedPieces* nextRules, const Row* next, int preset, OnEquip onEquip)
{
    rules = nextRules;
    row = next;
    _presetId = preset;
    _onClickEquip = std::move(onEquip);
    const TacticsRules* kind = KindOf(*rules);
    const GuideQuestType quest = kind ? kind->Kind().levelQuest : makesStronger;
    const bool isToRaise = GuideQuestUtils::IsAskedFor(quest) || rules->FindToRaise(_presetId) == row;
    levelUpButton->SetInfo(row,
        { .read =
                [this] {
                    return Growth{
                        .level = static_cast<double>(rules->GetLevel(row->id)), .maxLevel = rules->GetMaxLevel(row), .priceId = row->levelUpPriceId
                    };
                },
            .price = [this](double) { return rules->GetLevelUpPriceAmount(row); },
            .buy =
                [this](double) {
                    const bool isRaised = rules->AddLevel(row);
                    if (isRaised)
                        levelUpFx->Play();
                    return isRaised;
                },
            .sound = kind ? kind->Kind().levelSound : "Sfx_UI_LevelUp",
            .toastPlace = ToastPlace::overPieces,
            .quest = isToRaise ? std::optional(quest) : std::nullopt });
    Refresh();
}

void TacticsInfoPopup::RefreshSkillLevelUI(int id)
{
    if (row && row->id == id)
        Refresh();
}

void TacticsInfoPopup::Refresh()
{
    ShowPiece(rules->GetLevel(row->id), rules->GetAwakeLevel(row->id));
    ShowAwakening();
    const bool isOwned = rules->IsOwn(row->id), canAwaken = rules->CanAwakeLevelUp(row) == TacticsCheck::Allowed;
    const bool isFused = KindOf(*rules) && KindOf(*rules)->IsFused(*row) && !canAwaken;
    awakeButton->Object().SetActive(!isFused);
    alchemyButton->Object().SetActive(isFused);
    alchemyButton->Object().GetOrAdd<TutorialEffectGenerator>().SetLeads(makesStronger, isFused && KindOf(*rules)->FindToFuse() == row);
    ownedObject->SetActive(isOwned);
    ShowLack(!isOwned);
    _optionButton->Object().SetActive(isOwned && row->optionCount > 0 && ContentsLockUtils::CanEnterContents("Tactic_Options"));
    _optionButton->SetRefusing(rules->GetLevel(row->id) < row->optionOpenLevel);
    holdNote->SetActive(!rules->IsMaxLevel(row));
    equipObject->SetActive(static_cast<bool>(_onClickEquip));
    presetText->SetText(_presetId < roadPresets ? Text("ui_preset") + " " + std::to_string(_presetId + 1) : "");
    const bool isWorn = rules->IsEquipped(row, _presetId);
    equipText->SetText(Text(isWorn ? "ui_unequip" : "ui_equip"));
    equipButton->SetRefusing(!isWorn && KindOf(*rules) && KindOf(*rules)->LacksCompany(*row, _presetId));
}

void TacticsInfoPopup::ClickEquipButton()
{
    if (!rules->IsOwn(row->id))
        return ToastPopup::CreatePopup(LackOf(*rules), { ToastPlace::overPieces }).Forget();
    _onClickEquip(*row);
    PopupManager::Instance()->HidePopup(this);
}

void TacticsInfoPopup::OnClickAlchemyBtn() { TacticsAlchemyPopup::CreatePopup(*KindOf(*rules), *row).Forget(); }

void TacticsInfoPopup::OnClickContentsOption()
{
    if (rules->GetLevel(row->id) < row->optionOpenLevel)
        return ToastPopup::CreatePopup(Format(Text("contents_option_tactics_lock_msg"), row->optionOpenLevel)).Forget();
    ContentsOptionUtils::ForEachOwnedTactics([this](const OptionOwner& owner, const CollectedPieces& pieces, const Row& piece) {
        if (&pieces == rules && &piece == row)
            ContentsOptionInfoPopup::CreatePopup(owner).Forget();
    });
}

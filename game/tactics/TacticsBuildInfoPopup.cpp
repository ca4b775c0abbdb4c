#include "tactics/TacticsBuildInfoPopup.h"
#include "engine/Format.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "engine/Tween.h"
#include "framework/ConfirmPopup.h"
#include "framework/EventUtils.h"
#include "framework/GaugeDisplay.h"
#include "framework/LocalUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/SoundManager.h"
#include "framework/SuccessMotion.h"
#include "framework/ToastPopup.h"
#include "framework/UIButton.h"
#include "quests/TutorialEffect.h"
#include "tactics/TacticsCaseInitializer.h"
#include "tactics/TacticsInfoPopup.h"
#include <algorithm>

COMPONENT(TacticsBuildInfoTabSlot)
COMPONENT(TacticsBuildPieces)
POPUP(TacticsBuildInfoPopup)

using namespace TacticsBuildUtils;
using MetaInfoManager::metaTacticsBuildInfos;

static const MetaItemRarityInfo* RarityOf(const Row& row)
{
    return ItemRarityUtils::FindMetaItemRarity(RarityGroup::Basic, static_cast<RarityType>(row.rarityType));
}

// --- a banner ---------------------------------------------------------------------------------------------------------

void TacticsBuildInfoTabSlot::SetInfo(const Row& row)
{
    metaInfo = &row;
    if (const MetaItemRarityInfo* rarity = RarityOf(row))
        banner->color = chosenBanner->color = rarity->rarityTextColor;
    nameText->SetText(Text(row.localId));
    SetSelect(false);
    RefreshRedDot();
}
void TacticsBuildInfoTabSlot::SetSelect(bool isSelected)
{
    banner->Object().SetActive(!isSelected);
    chosenBanner->Object().SetActive(isSelected);
}
void TacticsBuildInfoTabSlot::RefreshRedDot()
{
    const bool canRise = CanBuildLevelUp(*metaInfo);
    redDotObject->SetActive(canRise);
    Get<TutorialEffectGenerator>()->SetUsable(canRise && !chosenBanner->Object().IsActive());
}

// --- its pieces -------------------------------------------------------------------------------------------------------

void TacticsBuildPieces::SetInfo(const Pieces& pieces)
{
    const auto [awakened, most] = pieces.rules.GetAwakeLevelSum(pieces.dataIds);
    awakeText->SetText(std::to_string(awakened) + " / " + std::to_string(most));
    TacticsRules::Rows rows;
    for (const Name dataId : pieces.dataIds)
        if (const MetaTacticsInfo* row = pieces.rules.FindMetaInfo(dataId))
            rows.push_back(row);
    slots->Show<TacticsSlot>(rows, [&rules = pieces.rules](TacticsSlot& slot, const MetaTacticsInfo* row) {
        slot.SetInfo(rules, *row, -1);
        slot.onClick.Clear();
        slot.onClick.Add([&rules, row] { TacticsInfoPopup::CreatePopup(rules, *row, -1).Forget(); });
    });
}

void TacticsBuildPieces::Jump()
{
    constexpr float apart = 0.06f;
    float delay = 0;
    for (const auto& slot : slots->GetSlots())
        Tween::Start(Alive()).Interval(delay += apart).Append(To::Scale(*slot, 1.12f, 0.08f)).Append(To::Scale(*slot, 1, 0.12f));
}

// --- the map ----------------------------------------------------------------------------------------------------------

void TacticsBuildInfoPopup::OnEnabled()
{
    CommonPopup::OnEnabled();
    TacticsKinds::ForEach([this](TacticsType, auto kind) { EventUtils::Listen(Shown(), kind()->Kind().infoEvent, Handler<int>([this](int) { Refresh(); })); });
}

void TacticsBuildInfoPopup::SetInfo()
{
    const std::vector<const Row*> rows(metaTacticsBuildInfos.begin(), metaTacticsBuildInfos.end());
    tabSlots->Show<TacticsBuildInfoTabSlot>(rows, [this](TacticsBuildInfoTabSlot& slot, const Row* row) {
        slot.SetInfo(*row);
        slot.onClick.Clear();
        slot.onClick.Add([this, row] { OnClickTabBuildType(*row); });
    });
    if (!rows.empty())
        OnClickTabBuildType(*rows.front());
}

void TacticsBuildInfoPopup::OnClickTabBuildType(const Row& row)
{
    selectedMetaInfo = &row;
    for (const auto& slot : tabSlots->GetSlots()) {
        auto* tab = slot->Get<TacticsBuildInfoTabSlot>();
        tab->SetSelect(&tab->MetaInfo() == &row);
    }
    Refresh();
}

void TacticsBuildInfoPopup::Refresh()
{
    if (!selectedMetaInfo)
        return;
    const Row& row = *selectedMetaInfo;
    if (const MetaItemRarityInfo* rarity = RarityOf(row))
        frame->SetPicture(rarity->rarityBackImgPath);
    icon->SetPicture(row.imgPath);
    nameText->SetText(Text(row.localId));
    descText->SetText(Text(row.descId));
    const auto groups = PiecesOf(row);
    for (std::size_t i = 0; i < std::min(pieces.size(), groups.size()); i++)
        pieces[i]->SetInfo(groups[i]);
    autoEquipButton->SetRefusing(!OwnsAnyPiece(row));
    RefreshTacticsBuildLevelDependency();
}

void TacticsBuildInfoPopup::RefreshTacticsBuildLevelDependency()
{
    const Row& row = *selectedMetaInfo;
    const int level = GetBuildLevel(row.id), reached = GetRequiredAwakeLevel(row, level);
    const bool canRise = CanBuildLevelUp(row), isMax = IsMaxLevel(row);
    nextLevel->SetActive(!isMax);
    totalAwakeLevelGauge->SetInfo(GetCurAwakeLevel(row) - reached, GetRequiredAwakeLevel(row, level + 1) - reached);
    levelText->SetText("Lv." + std::to_string(level));
    statText->SetText(GetStatText(row));
    buildLevelUpButton->SetRefusing(!canRise);
    buildLevelUpButton->Object().SetActive(!isMax);
    buildLevelUpRedDot->SetActive(canRise);
    maxObject->SetActive(isMax);
    for (const auto& slot : tabSlots->GetSlots())
        slot->Get<TacticsBuildInfoTabSlot>()->RefreshRedDot();
}

void TacticsBuildInfoPopup::OnClickBuildLevelUp()
{
    if (!selectedMetaInfo)
        return;
    if (!BuildLevelUp(*selectedMetaInfo))
        return ToastPopup::CreatePopup("cantUpgradeStat").Forget();
    RefreshTacticsBuildLevelDependency();
    SoundManager::PlayUI("Sfx_UI_LevelUp");
    for (const auto& group : pieces)
        group->Jump();
    levelUpFx->Play(levelText->Text());
}

void TacticsBuildInfoPopup::OnClickAutoEquip()
{
    if (!selectedMetaInfo)
        return;
    if (!OwnsAnyPiece(*selectedMetaInfo)) // the hero would stand there with nothing
        return ToastPopup::CreatePopup("skillAutoFail", { ToastPlace::overList }).Forget();
    const int preset = PlayerUtils::GetCurrentStagePresetId();
    const auto equip = [self = Ref(this), row = selectedMetaInfo, preset] {
        Equip(*row, preset);
        PopupManager::Instance()->HidePopup(self.Get());
        ToastPopup::CreatePopup(Format(Text("preset_inUse"), Text(row->localId), preset + 1), { .place = ToastPlace::overList, .isDone = true }).Forget();
    };
    if (const std::string warning = GetWarning(*selectedMetaInfo, preset); !warning.empty())
        YNPopup::CreatePopup(warning, equip).Forget();
    else
        equip();
}

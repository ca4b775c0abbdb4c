#include "equipment/ArtifactInfoPanel.h"
#include "battle/ElementUtils.h"
#include "battle/StatKeyUtils.h"
#include "data/EquipmentTables.h"
#include "displays/GrowthButton.h"
#include "displays/ToastPopupWithImage.h"
#include "engine/Label.h"
#include "equipment/ArtifactEquipInfoPopup.h"
#include "equipment/ArtifactEquipPopup.h"
#include "equipment/ArtifactSlot.h"
#include "equipment/ArtifactUtils.h"
#include "framework/ConfirmPopup.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/SuccessMotion.h"
#include "framework/TagSlot.h"
#include "player/ItemUtils.h"

COMPONENT(ArtifactOptionSlot)
COMPONENT(ArtifactInfoPanel)

using namespace ArtifactUtils;

// --- a line -----------------------------------------------------------------------------------------------------------

void ArtifactOptionSlot::OnCreated() { ownColor = value->color; }

void ArtifactOptionSlot::SetInfo(StatId stat, double amount, ArrowType arrow)
{
    static constexpr Color32 better{ 0x12, 0x69, 0x4F, 255 }, worse{ 0xB0, 0x2A, 0x1B, 255 };
    label->SetText(StatKeyUtils::GetDescName(stat));
    value->SetText("+" + StatKeyUtils::GetDescValueWithParam(stat, amount));
    value->color = arrow == ArrowType::None ? ownColor : Color(arrow == ArrowType::Up ? better : worse);
    if (upArrow)
        upArrow->SetActive(arrow == ArrowType::Up);
    if (downArrow)
        downArrow->SetActive(arrow == ArrowType::Down);
}

// --- the artifact -----------------------------------------------------------------------------------------------------

void ArtifactInfoPanel::SetInfo(ServerArtifactInfo& artifact)
{
    if (shown == &artifact)
        return Refresh(); // perhaps in the middle of a hold
    shown = artifact;
    if (levelUpButton)
        levelUpButton->SetInfo(FindMetaArtifactInfoWith(artifact.part),
            { .read =
                    [part = artifact.part] {
                        const int level = ComputeEquipLevel(part);
                        const int highest = MetaInfoManager::metaArtifactLevelInfos[MetaInfoManager::metaArtifactLevelInfos.Count() - 1]->artifactLevel;
                        const bool isHeldBack = level >= ComputeMaxEquipLevel() && level < highest;
                        return Growth{ .level = static_cast<double>(level),
                            .maxLevel = static_cast<double>(highest),
                            .priceId = ItemUtils::ITEM_ID_ARTIFACT_SHARD,
                            .lock = isHeldBack ? Text("artifact_maxLevelMsg") : "" };
                    },
                .price = [part = artifact.part](double) { return GetLevelUpPrice(part); },
                .buy =
                    [this, part = artifact.part](double) {
                        if (!AddLevelUpArtifactPart(part, consecutiveLevelUpCount == 0))
                            return false;
                        consecutiveLevelUpCount++;
                        levelUpParticle->Play();
                        return true;
                    },
                .finish =
                    [this](double levels) {
                        consecutiveLevelUpCount = 0;
                        if (levels > 1)
                            TriggerRefreshStatAfterLevelUp();
                        RefreshCombatPoints(); // by now another one may be better
                        EventUtils::TriggerEventListener(EventName::ArtifactLevelUpEnd);
                    },
                .fullMessage = "max_level_msg",
                .toastPlace = ToastPlace::overArtifacts,
                .quest = GuideQuestType::levelUp_artifact });
    Refresh();
}

void ArtifactInfoPanel::Refresh()
{
    const MetaArtifactInfo* row = shown ? FindMetaArtifactInfo(shown->artifactId) : nullptr;
    if (!row)
        return;
    const ArtifactRarity rarity{ shown->rarity };
    if (artifactSlot)
        artifactSlot->SetInfo(*shown);
    artifactName->SetText(Text(row->localId));
    rarityText->SetText(GetRarityText(rarity));
    if (const MetaItemRarityInfo* look = ItemRarityUtils::FindMetaItemRarity(RarityGroup::Basic, rarity.Shown()))
        artifactName->color = rarityText->color = look->rarityTextColor;
    if (artifactLevel)
        artifactLevel->SetText("Lv." + std::to_string(ComputeEquipLevel(shown->part)));
    if (levelUpButton)
        levelUpButton->Refresh(); // the maker may have raised the highest level
    if (const MetaElementInfo* element = ElementUtils::FindElementalInfo(row->elementTypes))
        elementTag->SetInfo({ .text = Text(element->localId), .picture = element->imgPath });
    ShowStats();
}

static double SumOf(const std::vector<StatValue>& all, StatId stat)
{
    double sum = 0;
    for (const StatValue& one : all)
        sum += one.stat == stat ? one.value : 0;
    return sum;
}

// Beside the worn one of its part. A stat may come in several lines: all of them count together.
void ArtifactInfoPanel::ShowStats()
{
    const ServerArtifactInfo* worn = isEquiped(*shown) ? nullptr : GetEquipped(shown->part);
    const std::vector<StatValue> own = ComputeStatInfos(*shown), others = worn ? ComputeStatInfos(*worn) : std::vector<StatValue>();
    optionSlots->Show<ArtifactOptionSlot>(own, [&](ArtifactOptionSlot& line, const StatValue& mine) {
        using enum ArtifactOptionSlot::ArrowType;
        const double now = SumOf(own, mine.stat), before = SumOf(others, mine.stat);
        line.SetInfo(mine.stat, mine.value, !worn || now == before ? None : now > before ? Up : Down);
    });
    if (artifactSlot)
        artifactSlot->SetArrow(worn && CompareEquippedCombatPoint(*shown) > 0);
    if (equipButtonText)
        equipButtonText->SetText(Text(worn ? "artifact_equip_change" : "equip"));
}

// --- what the player does ---------------------------------------------------------------------------------------------

static void LeaveEquipPopup() { PopupManager::Instance()->HidePopup<ArtifactEquipPopup>(); }

void ArtifactInfoPanel::OnClickEquipButton()
{
    if (shown)
        RequestEquipArtifact(shown->part, shown->uid, [part = shown->part](bool isWorn) {
            if (!isWorn)
                return;
            LeaveEquipPopup();
            if (auto* worn = PopupManager::Instance()->FindPopup<ArtifactEquipInfoPopup>())
                worn->SelectArtifactEquipSlot(part);
        }).Forget();
}

void ArtifactInfoPanel::OnClickDisassembleButton()
{
    if (shown)
        YNPopup::CreatePopup("artifact_disassemble_confirm", [uid = shown->uid] {
            RequestDisassembleArtifact(uid, [](bool isDone) {
                if (isDone)
                    LeaveEquipPopup();
            }).Forget();
        }).Forget();
}

void ArtifactInfoPanel::OnClickLevelChangeBtn()
{
    if (!shown)
        return;
    if (!ItemUtils::HasItem(ItemUtils::ITEM_ID_ALTER_LEVEL_CHANGE_TICKET))
        return ToastPopupWithImage::CreatePopupWithLackMsg(ItemUtils::ITEM_ID_ALTER_LEVEL_CHANGE_TICKET).Forget();
    if (auto* popup = PopupManager::Instance()->FindPopup<ArtifactEquipInfoPopup>())
        popup->ShowLevelChange(shown->part);
}

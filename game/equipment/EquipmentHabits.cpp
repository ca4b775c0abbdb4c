#include "equipment/ArtifactUtils.h"
#include "equipment/EquipUtils.h"
#include "equipment/EquipmentMasteryUtils.h"
#include "player/AutoPlay.h"
#include "player/ContentsLockUtils.h"
#include "player/ItemUtils.h"
#include "quests/GuideQuestUtils.h"
#include <algorithm>

// A plain player merges what he can, gives the best of it a share of his stones, wears it once it beats the old one, and then raises the next best.
static const Habits::Fill gear{ Habit::Equipment,
    +[] {
        for (const auto& [name, type] : EnumValues<EquipType>()) {
            if (type == EquipType::None || !EquipUtils::IsOpen(type))
                continue;
            const MetaEquipmentInfo* old = EquipUtils::GetCurrentEquipInfo(type);
            for (const MetaEquipmentInfo* row : EquipUtils::FindEquipmentInfos(type)) // what he has outgrown is only good for the book
                if (old && row->id + 4 <= old->id && EquipUtils::GetEquipmentAwakeLevel(*row) < 5)
                    EquipUtils::AddEquipmentAwakeLevel(*row);
            EquipUtils::MergeAll(type);
            const MetaGuideQuestInfo* quest = GuideQuestUtils::GetCurrentQuestInfo();
            if (EquipUtils::IsBetterWaiting(type) || (quest && quest->questType == EquipUtils::Kind(type).equipQuest))
                EquipUtils::AutoEquip(type);
            const EquipUtils::Rows pieces = EquipUtils::FindShowEquipmentInfos(type);
            const auto next = std::find_if(
                pieces.rbegin(), pieces.rend(), [](const auto* row) { return EquipUtils::IsOwnEquipment(*row) && !EquipUtils::IsMaxLevelEquip(*row); });
            if (next == pieces.rend())
                continue;
            constexpr double share = 0.1;
            if (EquipUtils::GetEquipmentLevelUpPrice(**next) <= ItemUtils::GetItemAmount((*next)->upgradePriceId) * share)
                EquipUtils::BuyEquipmentLevel(**next);
        }
    } };

static const Habits::Fill mastery{ Habit::Mastery,
    +[] {
        if (ContentsLockUtils::CanEnterContents("Equipment_Mastery"))
            for (const auto& [name, type] : EnumValues<EquipType>())
                EquipmentMasteryUtils::BuyLevel(type);
    } };

// He makes all he can, wears the best, raises what he wears, and takes the rest apart once some have gathered.
static const Habits::Fill artifacts{ Habit::Artifacts,
    +[] {
        constexpr std::size_t many = 20;
        if (!ContentsLockUtils::CanEnterContents("Equipment_Artifact"))
            return;
        if (const int count = ArtifactUtils::GetMakeableCount(); count > 0)
            ArtifactUtils::ReserveMakeArtifact(count);
        if (ArtifactUtils::GetCompletedMakeCount() > 0)
            return ArtifactUtils::RequestTakeArtifacts([](bool, const ArtifactUtils::ArtifactList&) {}).Forget();
        const ArtifactUtils::ArtifactList unworn = ArtifactUtils::GetUnwornArtifacts();
        if (!unworn.empty())
            ArtifactUtils::RefreshCombatPoints();
        if (ArtifactUtils::HasBoostArtifact())
            return ArtifactUtils::RequestEquipArtifacts(ArtifactUtils::GetBoostArtifacts()).Forget();
        const MetaGuideQuestInfo* quest = GuideQuestUtils::GetCurrentQuestInfo();
        if (unworn.size() >= many || (!unworn.empty() && quest && quest->questType == GuideQuestType::disassemble_artifact))
            return ArtifactUtils::RequestDisassembleArtifacts(unworn);
        for (int part = 0; part < ArtifactUtils::EQUIP_ARTIFACT_SLOT_COUNT; part++)
            if (ArtifactUtils::GetEquipped(part) && ArtifactUtils::CanLevelUpArtifactPart(part))
                ArtifactUtils::AddLevelUpArtifactPart(part, true);
    } };

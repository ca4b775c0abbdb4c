#include "equipment/EquipUtils.h"
#include "player/AutoPlay.h"
#include "player/ItemUtils.h"
#include "quests/GuideQuestUtils.h"

// A plain player merges what he can, wears the best of it, and gives it a share of his stones.
static const Habits::Fill gear{ Habit::Equipment, +[] {
    for (const auto& [name, type] : EnumValues<EquipType>()) {
        if (type == EquipType::None || !EquipUtils::IsOpen(type))
            continue;
        EquipUtils::MergeAll(type);
        const MetaGuideQuestInfo* quest = GuideQuestUtils::GetCurrentQuestInfo();
        if (EquipUtils::IsBetterWaiting(type) || (quest && quest->questType == EquipUtils::Kind(type).equipQuest))
            EquipUtils::AutoEquip(type);
        const MetaEquipmentInfo* worn = EquipUtils::GetCurrentEquipInfo(type);
        if (!worn)
            continue;
        constexpr double share = 0.1;
        const double price = EquipUtils::GetEquipmentLevelUpPrice(*worn);
        if (!EquipUtils::IsMaxLevelEquip(*worn) && price <= ItemUtils::GetItemAmount(worn->upgradePriceId) * share) {
            ItemUtils::AddItemWithEvent(worn->upgradePriceId, -price);
            EquipUtils::AddEquipmentLevel(*worn);
        }
    }
} };

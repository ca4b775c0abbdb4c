#include "equipment/EquipmentMasteryUtils.h"
#include "battle/PlayerStatUtils.h"
#include "engine/FirstOf.h"
#include "framework/EventUtils.h"
#include "player/ContentsLockUtils.h"
#include "player/ItemUtils.h"

using Row = EquipmentMasteryUtils::Row;

SERVER_TABLE(EquipmentMasteryInfoManager)
static const StatSources::Fill source{ StatStep::EquipmentMastery, &EquipmentMasteryUtils::ApplyStatValuesToPlayerStat };

static const Row* RowOf(EquipType type, int awakening)
{
    return FirstOf(MetaEquipmentMasteryUtils::Infos, [&](const Row* row) { return row->type == type && static_cast<int>(row->rarityType) == awakening; });
}
const Row* EquipmentMasteryUtils::FindMetaInfo(EquipType type) { return RowOf(type, GetAwakeLv(type)); }

static const EquipmentMasteryInfo* RecordOf(EquipType type) { return EquipmentMasteryInfoManager::Instance()->Find(type); }
int EquipmentMasteryUtils::GetReinforceLv(EquipType type) { return RecordOf(type) ? RecordOf(type)->reinforce_lv.Get() : 0; }
int EquipmentMasteryUtils::GetAwakeLv(EquipType type) { return RecordOf(type) ? RecordOf(type)->awake_lv.Get() : 0; }
double EquipmentMasteryUtils::GetReinforcePriceAmount(const Row& row) { return row.priceReinforceData.GetValue(GetReinforceLv(row.type)); }
bool EquipmentMasteryUtils::IsMaxLevel(const Row& row) { return GetReinforceLv(row.type) >= row.levelMax; }
bool EquipmentMasteryUtils::IsMaxAwake(const Row& row) { return !RowOf(row.type, static_cast<int>(row.rarityType) + 1); }
static double NextPrice(const Row& row)
{
    return EquipmentMasteryUtils::IsMaxLevel(row) ? row.awakePriceAmount : EquipmentMasteryUtils::GetReinforcePriceAmount(row);
}
static bool CanBuy(const Row* row)
{
    using namespace EquipmentMasteryUtils;
    return row && !(IsMaxLevel(*row) && IsMaxAwake(*row)) && ItemUtils::HasItem(row->priceItemId, NextPrice(*row));
}
bool EquipmentMasteryUtils::CanBuyLevel(EquipType type) { return ContentsLockUtils::CanEnterContents("Equipment_Mastery") && CanBuy(FindMetaInfo(type)); }

static void TellChange()
{
    EventUtils::TriggerEventListener(EventName::RefreshEquipment);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
}

void EquipmentMasteryUtils::AddReinforceLevel(EquipType type)
{
    ++EquipmentMasteryInfoManager::Instance()->FindOrAdd(type).reinforce_lv;
    TellChange();
}

void EquipmentMasteryUtils::AddAwakeLevel(EquipType type)
{
    EquipmentMasteryInfo& record = EquipmentMasteryInfoManager::Instance()->FindOrAdd(type);
    ++record.awake_lv;
    record.reinforce_lv = 0;
    TellChange();
}

bool EquipmentMasteryUtils::BuyLevel(EquipType type)
{
    const Row* row = FindMetaInfo(type);
    if (!CanBuy(row))
        return false;
    ItemUtils::AddItemWithEvent(row->priceItemId, -NextPrice(*row));
    IsMaxLevel(*row) ? AddAwakeLevel(type) : AddReinforceLevel(type);
    return true;
}

void EquipmentMasteryUtils::ApplyStatValuesToPlayerStat()
{
    for (const auto& [key, record] : EquipmentMasteryInfoManager::Instance()->CurrServerInfos()) {
        const Row* row = record->reinforce_lv > 0 || record->awake_lv > 0 ? FindMetaInfo(record->equip_type) : nullptr;
        if (!row)
            continue;
        PlayerStatUtils::AddStat(row->statId1, row->statReinforceData1.GetValue(record->reinforce_lv));
        PlayerStatUtils::AddStat(row->statId2, row->statReinforceData2.GetValue(record->reinforce_lv));
    }
}

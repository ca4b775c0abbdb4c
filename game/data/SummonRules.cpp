#include "data/SummonRules.h"
#include "data/EquipmentTables.h"
#include "data/MetaTableMake.h"
#include "data/SkillTables.h"

namespace MetaInfoManager {
static const MetaGroups summonLevels{ META_SUMMON_EQUIPMENT_INFO, &MetaSummonEquipmentInfo::equip_type };
static const MetaMap summonsOfTactics{ META_SUMMON_TACTICS_INFO, &MetaSummonTacticsInfo::tactics_type, &MetaSummonTacticsInfo::pickupItemId };
static const MetaMap piecesOfEquipment{ META_EQUIP_INFO, &MetaEquipmentInfo::type, &MetaEquipmentInfo::id };
}

MetaRows<MetaSummonEquipmentInfo> SummonRules::GetLevels(EquipType equipType) { return MetaInfoManager::summonLevels.Find(static_cast<int>(equipType)); }

int SummonRules::ComputeLevel(EquipType equipType, int summonExp)
{
    const auto levels = GetLevels(equipType);
    std::int64_t left = summonExp;
    int level = 0;
    for (const MetaSummonEquipmentInfo* row : levels) {
        level++;
        if ((left -= row->requireLevelUpExp) < 0)
            break;
    }
    return level;
}

const MetaSummonTacticsInfo* SummonRules::FindMetaInfo(TacticsType tacticsType, int pickupItemId)
{
    return MetaInfoManager::summonsOfTactics.Find(static_cast<int>(tacticsType), pickupItemId);
}

SummonRules::Price SummonRules::ComputePrice(const MetaSummonInfo& row, int count, double tickets)
{
    if (tickets >= count)
        return { row.ticketId, static_cast<double>(count), 0 };
    return { row.priceId, row.priceAmount * count, row.mileageAmount * count };
}

const MetaImageInfo* SummonRules::FindPiece(EquipType equipType, int id) { return MetaInfoManager::piecesOfEquipment.Find(equipType, id); }
const MetaImageInfo* SummonRules::FindPiece(TacticsType tacticsType, int id)
{
    switch (tacticsType) {
    case TacticsType::Skill: return MetaInfoManager::metaSkillInfos1.Find(id);
    case TacticsType::PassiveSkill: return MetaInfoManager::metaPassiveSkillInfos1.Find(id);
    case TacticsType::Pet: return MetaInfoManager::metaPetInfos1.Find(id);
    case TacticsType::Stele: return MetaInfoManager::metaSteleInfos1.Find(id);
    default: return nullptr;
    }
}

DateTime SummonRules::GetStelePickupResetTime(DateTime now)
{
    const int days = (static_cast<int>(Weekday::Tuesday) + 7 - static_cast<int>(now.DayOfWeek())) % 7;
    return now.Date().AddDays(days == 0 ? 7 : days);
}
std::string SummonRules::GetStelePickupKey(const std::string& eventKey, DateTime resetTime) { return eventKey + "_R" + resetTime.Text("yyyyMMdd"); }

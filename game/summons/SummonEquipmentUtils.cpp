#include "summons/SummonEquipmentUtils.h"
#include "framework/EventUtils.h"
#include "player/RewardUtils.h"
#include "summons/SummonInfo.h"
#include "summons/SummonRedDotUtils.h"

static const SummonEquipmentInfo* FindRecord(EquipType equipType) { return SummonEquipmentInfoManager::Instance()->Find(equipType); }

const MetaSummonEquipmentInfo* SummonEquipmentUtils::FindMetaInfo(EquipType equipType, int level)
{
    const auto levels = SummonRules::GetLevels(equipType);
    return level >= 1 && level <= static_cast<int>(levels.Count()) ? levels[static_cast<std::size_t>(level) - 1] : nullptr;
}
const MetaSummonEquipmentInfo* SummonEquipmentUtils::GetCurrentMetaInfo(EquipType equipType) { return FindMetaInfo(equipType, ComputeLevel(equipType)); }

int SummonEquipmentUtils::GetSummonExp(EquipType equipType)
{
    const SummonEquipmentInfo* record = FindRecord(equipType);
    return record ? record->summon_exp.Get() : 0;
}
int SummonEquipmentUtils::ComputeLevel(EquipType equipType) { return SummonRules::ComputeLevel(equipType, GetSummonExp(equipType)); }

double SummonEquipmentUtils::ComputeRemainExp(EquipType equipType)
{
    double exp = GetSummonExp(equipType);
    for (int level = ComputeLevel(equipType) - 1; level > 0; level--)
        exp -= FindMetaInfo(equipType, level)->requireLevelUpExp;
    return exp;
}
double SummonEquipmentUtils::GetMaxExp(EquipType equipType)
{
    const MetaSummonEquipmentInfo* row = GetCurrentMetaInfo(equipType);
    return row && FindMetaInfo(equipType, row->level + 1) ? row->requireLevelUpExp : 0;
}

// --- a reward for each level that was passed --------------------------------------------------------------------------

static int NextReward(EquipType equipType)
{
    const SummonEquipmentInfo* record = FindRecord(equipType);
    return record ? record->receive_count + 1 : 1;
}

bool SummonEquipmentUtils::IsLevelRewardReceived(EquipType equipType, int level) { return level < NextReward(equipType); }
bool SummonEquipmentUtils::CanReceiveLevelReward(EquipType equipType) { return NextReward(equipType) < ComputeLevel(equipType); }

ItemAmount SummonEquipmentUtils::GetLevelRewardItem(EquipType equipType)
{
    if (!CanReceiveLevelReward(equipType))
        return {};
    const MetaSummonEquipmentInfo* row = FindMetaInfo(equipType, NextReward(equipType));
    return { row->levelRewardItemId, row->levelRewardItemAmount };
}

static void CountReward(EquipType equipType)
{
    ++SummonEquipmentInfoManager::Instance()->FindOrAdd(equipType).receive_count;
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshEquipmentSummon);
}

void SummonEquipmentUtils::ReceiveLevelReward(EquipType equipType)
{
    const ItemAmount reward = GetLevelRewardItem(equipType);
    if (!reward.itemId)
        return;
    CountReward(equipType);
    RewardUtils::Give({ reward }, "SummonLevelReward", { .depthTag = UIUtils::DEPTH_40 });
    SummonRedDotUtils::RefreshRedDot();
}

void SummonEquipmentUtils::PassEmptyLevelRewards()
{
    for (int type = 0; type < static_cast<int>(EquipType::None); type++)
        while (CanReceiveLevelReward(static_cast<EquipType>(type)) && !GetLevelRewardItem(static_cast<EquipType>(type)).itemId)
            CountReward(static_cast<EquipType>(type));
}

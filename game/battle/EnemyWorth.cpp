#include "battle/EnemyWorth.h"
#include "battle/PlayerStatUtils.h"
#include "events/EventBoostingUtils.h"
#include "framework/RandomUtils.h"
#include "player/ItemUtils.h"

static double BoostOf(Name itemId)
{
    if (itemId == ItemUtils::ITEM_ID_GOLD)
        return EventBoostingUtils::GetStageDropBoostValue("gainBonusStageDrop_gold_boosting");
    if (itemId == ItemUtils::ITEM_ID_ENHANCE_STONE)
        return EventBoostingUtils::GetStageDropBoostValue("gainBonusStageDrop_enhanceStone_boosting");
    return 1;
}

std::vector<EnemyWorth::Drop> EnemyWorth::DropsOf(const MetaEnemyInfo& enemy)
{
    std::vector<Drop> drops;
    drops.reserve(enemy.dropItemIds.size());
    for (std::size_t i = 0; i < enemy.dropItemIds.size(); i++)
        if (const Name itemId = enemy.dropItemIds[i]; ItemUtils::IsKept(itemId))
            drops.push_back({ itemId, enemy.dropItemRatios[i] * static_cast<float>(PlayerStatUtils::ComputeDropBonusRate(itemId)), enemy.dropItemMinAmounts[i],
                enemy.dropItemMaxAmounts[i], PlayerStatUtils::ComputeDropAmountBonusRate(itemId), BoostOf(itemId) });
    return drops;
}

double EnemyWorth::Drop::Draw() const { return RandomUtils::NextDouble(least, most) * rate * boost; }
double EnemyWorth::ExpOf(const MetaEnemyInfo& enemy) { return enemy.exp * EventBoostingUtils::GetStageDropBoostValue("gainBonusStageDrop_exp_boosting"); }

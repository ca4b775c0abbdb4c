#include "tactics/TacticsMasteryUtils.h"
#include "battle/StatKeyUtils.h"
#include "engine/FirstOf.h"
#include "engine/Format.h"
#include "player/ContentsLockUtils.h"
#include "tactics/TacticsRules.h"
#include <algorithm>
#include <cmath>
#include <limits>

using namespace TacticsMasteryUtils;
using MetaTacticsMasteryUtils::Infos;

SERVER_TABLE(TacticsMasteryInfoManager)
static const StatSources::Fill source{ StatStep::TacticsMastery, &ApplyStatValuesToPlayerStat };

const Row* TacticsMasteryUtils::GetFirstMetaInfo(TacticsType type) { return FirstOf(Infos, type, &Row::type); }

int TacticsMasteryUtils::GetReinforceLv(TacticsType type)
{
    const TacticsMasteryInfo* record = TacticsMasteryInfoManager::Instance()->Find(type);
    return record ? record->reinforce_lv.Get() : 0;
}
bool TacticsMasteryUtils::IsMaxLevel(TacticsType type)
{
    const Row* row = GetFirstMetaInfo(type);
    return !row || GetReinforceLv(type) >= row->maxLevel;
}
double TacticsMasteryUtils::GetReinforcePriceAmount(TacticsType type)
{
    const Row* row = GetFirstMetaInfo(type);
    return row ? row->priceReinforceData.GetValue(GetReinforceLv(type)) : std::numeric_limits<double>::max();
}
static bool CanBuy(TacticsType type) { return !IsMaxLevel(type) && ItemUtils::HasItem(GetFirstMetaInfo(type)->priceItemId, GetReinforcePriceAmount(type)); }
bool TacticsMasteryUtils::CanReinforce(TacticsType type) { return ContentsLockUtils::CanEnterContents("Tactic_Mastery") && CanBuy(type); }
void TacticsMasteryUtils::AddReinforceLevel(TacticsType type, int levels) { TacticsMasteryInfoManager::Instance()->FindOrAdd(type).reinforce_lv += levels; }
bool TacticsMasteryUtils::BuyReinforceLevel(TacticsType type)
{
    if (!CanBuy(type))
        return false;
    ItemUtils::AddItemWithEvent(GetFirstMetaInfo(type)->priceItemId, -GetReinforcePriceAmount(type));
    AddReinforceLevel(type, 1);
    return true;
}

// --- what it is worth -------------------------------------------------------------------------------------------------

int TacticsMasteryUtils::GetReinforceLvSumByElement(ElementType element, TacticsType type)
{
    const auto kind = TacticsKinds::At(type);
    const Row* first = GetFirstMetaInfo(type);
    const int sum = kind ? kind()->GetLevelSumWithElementType(element) : 0;
    return first && first->maxLevel >= 1 ? std::min(sum, first->maxLevel) : sum;
}

static double ComputeStatValue(const Row& row, ElementType element)
{
    const double base = row.statReinforceData.GetValue(GetReinforceLv(row.type));
    const bool isGrowing = row.growthMultiplier > 0 && row.growthMultiplier != 1; // else nobody needs to count levels
    return isGrowing ? base * std::pow(row.growthMultiplier, GetReinforceLvSumByElement(element, row.type)) : base;
}

std::string TacticsMasteryUtils::GetStatText(TacticsType type, ElementType element)
{
    const Row* named = nullptr;
    double sum = 0;
    for (const Row* row : Infos)
        if (row->type == type && std::ranges::count(row->elementTypes, element)) {
            named = named ? named : row;
            sum += ComputeStatValue(*row, element);
        }
    return named ? StatKeyUtils::GetDescName(named->statId) + "\n+" + FormatNumber(sum * 100, "0.###") + "%" : "";
}

void TacticsMasteryUtils::ApplyStatValuesToPlayerStat()
{
    for (const Row* row : Infos)
        for (const ElementType element : row->elementTypes)
            PlayerStatUtils::AddStat(row->statId, ComputeStatValue(*row, element));
}

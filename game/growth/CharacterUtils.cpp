#include "growth/CharacterUtils.h"
#include "battle/PlayerStatUtils.h"
#include "data/HeroTables.h"
#include "engine/FirstOf.h"
#include "framework/EventUtils.h"
#include "framework/RedDotUtils.h"
#include "growth/CharacterStatInfo.h"
#include "growth/PromotionMissionUtils.h"
#include "player/ItemUtils.h"
#include "player/PlayerUtils.h"
#include "player/QuestGoals.h"
#include "quests/Defeats.h"
#include <algorithm>
#include <cmath>

using Row = MetaCharacterStatInfo;

SERVER_TABLE(CharacterStatManager)
static const StatSources::Fill source{ StatStep::Training, &CharacterUtils::ApplyStatValuesToPlayerStat };
static const RedDotSources::Fill redDot{ RedDotSource::LevelStats, &CharacterUtils::RefreshLevelStatRedDot };
static const LevelUpSteps::Fill newPoints{ LevelUpStep::LevelStats,
    +[] {
        EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshItemAmount, ItemUtils::ITEM_ID_LEVEL); // they follow from the level: nobody adds them
        CharacterUtils::RefreshLevelStatRedDot();
    } };

// The guide quests that a stat's level serves.
static constexpr std::pair<GuideQuestType, const char*> questStats[] = {
    { GuideQuestType::atkUp_practice, CharacterUtils::CharcterStatKey_GoldAtkUpKey },
    { GuideQuestType::hpUp_practice, CharacterUtils::CharcterStatKey_GoldHpUpKey },
    { GuideQuestType::drainUp_practice, CharacterUtils::CharcterStatKey_GoldHealOnHit },
    { GuideQuestType::atkUp_training, CharacterUtils::CharcterStatKey_TrainingAtkUpKey },
};
static double LevelAskedFor(const MetaGuideQuestInfo& quest)
{
    const auto stat = std::ranges::find(questStats, quest.questType, &std::pair<GuideQuestType, const char*>::first);
    return CharacterUtils::GetStatLevel(CharacterUtils::FindMetaCharacterStatInfo(stat->second));
}
static const QuestGoals::Fill goals[] = { { questStats[0].first, &LevelAskedFor }, { questStats[1].first, &LevelAskedFor },
    { questStats[2].first, &LevelAskedFor }, { questStats[3].first, &LevelAskedFor } };

std::optional<GuideQuestType> CharacterUtils::GetGuideQuestType(const Row* row)
{
    const auto stat = std::ranges::find_if(questStats, [row](const auto& each) { return row->dataId == each.second; });
    return stat == std::end(questStats) ? std::nullopt : std::optional(stat->first);
}

// --- rows -------------------------------------------------------------------------------------------------------------

const Row* CharacterUtils::FindMetaCharacterStatInfo(Name dataId) { return FirstOf(MetaInfoManager::metaCharacterStatInfos, dataId, &Row::dataId); }
const Row* CharacterUtils::FindMetaCharacterStatInfo(int id, int type)
{
    return FirstOf(MetaInfoManager::metaCharacterStatInfos, [=](const Row* row) { return row->id == id && row->statType == type; });
}

std::vector<const Row*> CharacterUtils::GetCanShowStatInfos(int upgradeType)
{
    std::vector<const Row*> shown;
    for (const Row* row : MetaInfoManager::metaCharacterStatInfos)
        if (row->statType == upgradeType && (row->isHideCondition || IsShowStat(row)))
            shown.push_back(row);
    return shown;
}

// --- levels -----------------------------------------------------------------------------------------------------------

double CharacterUtils::GetStatLevel(const Row* row)
{
    const CharacterStatInfo* record = row ? CharacterStatManager::Instance()->Find(row->id, row->statType) : nullptr;
    return record ? record->statLevel.Get() : 0;
}
double CharacterUtils::GetStatLevel(int id, int type) { return GetStatLevel(FindMetaCharacterStatInfo(id, type)); }
double CharacterUtils::GetMaxLevel(const Row* row) { return row ? row->statReinforceData.maxLv : -1; }
bool CharacterUtils::IsStatMaxLevel(const Row* row) { return !row || row->statReinforceData.IsMaxLevel(GetStatLevel(row)); }

bool CharacterUtils::IsShowStat(const Row* row)
{
    if (!row)
        return false;
    const auto levelOf = [row](int id) { return GetStatLevel(id, row->statType); };
    if (row->needLevelSum > 0) {
        double sum = 0;
        for (const int id : row->needLevelIds)
            sum += levelOf(id);
        return sum >= row->needLevelSum;
    }
    return row->needLevelMin <= 0 || std::ranges::all_of(row->needLevelIds, [&](int id) { return levelOf(id) >= row->needLevelMin; });
}

// A level costs what the formula gives at the present one. Formulas with a power are worth nothing at level 0: there it is the next one.
// Thousands of levels go in blocks at the price of their middle one, or a rich hero would wait for his sum.
double CharacterUtils::ComputeRequirePrice(const Row* row, double levelMargin)
{
    if (!row)
        return 0;
    const AbilityValueType kind = row->priceReinforceData.abilityValueType;
    const int ahead = kind == AbilityValueType::FIX_Q || kind == AbilityValueType::PER_Q;
    const double level = GetStatLevel(row), max = GetMaxLevel(row);
    const double end = max > 0 ? std::min(level + levelMargin, max) : level + levelMargin;
    const double block = std::max(1.0, std::floor((end - level) / 1000));
    double price = 0;
    for (double each = level; each < end; each += block) {
        const double count = std::min(block, end - each);
        price += count * row->priceReinforceData.GetValue(each + (count - 1) / 2 + ahead);
    }
    return price;
}

bool CharacterUtils::CanLevelUp(const Row* row)
{
    return !IsStatMaxLevel(row) && IsShowStat(row) && ItemUtils::HasItem(row->priceId, ComputeRequirePrice(row, 1));
}

const Row* CharacterUtils::FindToTrain(double patience, const Row* present, double levels)
{
    const double longer = levels < 100 ? 3 : 2; // so many times the price of the cheapest: he isn't led to and fro, nor is all spent in one hold
    std::vector<const Row*> others = GetCanShowStatInfos(Training);
    std::erase_if(others, [=](const Row* row) { return row == present || !IsShowStat(row) || IsStatMaxLevel(row); });
    const auto cost = [=](const Row* row) {
        const double missing = PromotionMissionUtils::GetLevelAsked(*row) - GetStatLevel(row); // for the next rank, which is worth more than any of them
        if (missing > 0)
            return 0.1 * ComputeRequirePrice(row, std::min(levels, missing));
        return ComputeRequirePrice(row, levels) * (row->dataId == CharcterStatKey_GoldAtkUpKey ? 1 : patience);
    };
    if (others.empty())
        return IsStatMaxLevel(present) ? nullptr : present;
    const auto [cheapest, dearest] = std::ranges::minmax_element(others, {}, cost);
    const bool goesOn = present && !IsStatMaxLevel(present) && cost(present) <= std::max(longer * cost(*cheapest), cost(*dearest));
    return goesOn ? present : *cheapest;
}

static double GetShareOfStrength(const Row* row) // of its next level
{
    using namespace PlayerStatUtils;
    const double level = CharacterUtils::GetStatLevel(row);
    const StatChanges more{ { row->statId, row->statReinforceData.GetValue(level + 1) - row->statReinforceData.GetValue(level) } };
    return CompareCombatPoint(&more, nullptr) / CompareCombatPoint(nullptr, nullptr) - 1;
}

const Row* CharacterUtils::FindToTemper()
{
    std::vector<const Row*> rows = GetCanShowStatInfos(Tempering);
    std::erase_if(rows, [](const Row* row) { return !IsShowStat(row) || IsStatMaxLevel(row); });
    return rows.empty() ? nullptr : *std::ranges::max_element(rows, {}, &GetShareOfStrength);
}

const Row* CharacterUtils::FindToRaise(int statType, const Row* present)
{
    if (statType == Tempering)
        return present ? present : FindToTemper();
    const Row* forRank = PromotionMissionUtils::FindToTrain(0.98);
    if (forRank)
        return forRank;
    const Row* attack = FindMetaCharacterStatInfo(CharcterStatKey_GoldAtkUpKey);
    double levels = 100; // at once, as many as he can pay: that is what a press takes
    while (levels > 1 && !ItemUtils::HasItem(attack->priceId, ComputeRequirePrice(attack, levels)))
        levels /= 10;
    return FindToTrain(Defeats::CountDeathsBeforeBoss() >= 2 ? 1 : 1.5, present, levels);
}

bool CharacterUtils::AnyStatCanLevelUp(int statType)
{
    return std::ranges::any_of(MetaInfoManager::metaCharacterStatInfos, [statType](const Row* row) { return row->statType == statType && CanLevelUp(row); });
}

bool CharacterUtils::BuyStatLevel(const Row* row, double levels)
{
    const double price = ComputeRequirePrice(row, levels);
    if (IsStatMaxLevel(row) || !IsShowStat(row) || !ItemUtils::HasItem(row->priceId, price))
        return false;
    ItemUtils::AddItemWithEvent(row->priceId, -price);
    AddStatLevel(row, levels);
    return true;
}

void CharacterUtils::AddStatLevel(const Row* row, double level)
{
    if (!IsShowStat(row))
        return;
    const double next = GetStatLevel(row) + level, max = GetMaxLevel(row);
    CharacterStatManager::Instance()->FindOrAdd(row->id, row->statType).statLevel = max > 0 ? std::min(next, max) : next;
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
    EventUtils::TriggerEventListener(EventName::RefreshGuideQuest);
}

void CharacterUtils::ResetExpStat()
{
    for (const auto& [key, record] : CharacterStatManager::Instance()->CurrServerInfos())
        if (record->statType == Tempering)
            record->statLevel = 0;
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
    RefreshLevelStatRedDot();
}

int CharacterUtils::ComputeLevelPointStatLevelSum()
{
    double sum = 0;
    for (const Row* row : MetaInfoManager::metaCharacterStatInfos)
        if (row->priceId == ItemUtils::ITEM_ID_LEVEL)
            sum += GetStatLevel(row);
    return static_cast<int>(sum);
}

void CharacterUtils::RefreshLevelStatRedDot() { RedDotUtils::ChangeValue(RedDotUtils::TRAINING_TEMPERING, AnyStatCanLevelUp(Tempering)); }

void CharacterUtils::ApplyStatValuesToPlayerStat()
{
    for (const Row* row : MetaInfoManager::metaCharacterStatInfos)
        PlayerStatUtils::AddStat(row->statId, row->statReinforceData.GetValue(GetStatLevel(row)));
}

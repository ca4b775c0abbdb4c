#include "growth/AltarUtils.h"
#include "battle/PlayerStatUtils.h"
#include "displays/ToastPopupWithImage.h"
#include "engine/Context.h"
#include "engine/DeveloperCommand.h"
#include "engine/FirstOf.h"
#include "framework/ConfirmPopup.h"
#include "framework/EventUtils.h"
#include "framework/OneAtATime.h"
#include "framework/RandomUtils.h"
#include "framework/RedDotUtils.h"
#include "framework/ToastPopup.h"
#include "network/NetworkAPI.h"
#include "player/ContentsLockUtils.h"
#include "player/Deeds.h"
#include "player/QuestGoals.h"
#include "player/ServerSaveUtils.h"
#include <algorithm>

SERVER_TABLE(AltarInfoManager)
static const StatSources::Fill source{ StatStep::Altar, &AltarUtils::ApplyAltarValuesToPlayerStat };
static const RedDotSources::Fill redDot{ RedDotSource::Altar, &AltarUtils::RefreshRedDots };
static const ItemWatchers::Fill materials{ ItemWatcher::Altar,
    +[](Name dataId, double) {
        if (!FirstOf(MetaInfoManager::metaAltarInfos, dataId, &MetaAltarInfo::priceId))
            return;
        AltarUtils::RefreshRedDots();
        RedDotUtils::Refresh(RedDotSource::Summons); // theirs ends once the altars need no more
        EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshAltar);
    } };
static const QuestGoals::Fill goals[] = { { GuideQuestType::levelUp_altar, &CountedSinceQuest }, { GuideQuestType::summon_altar, &CountedSinceQuest } };

namespace {
using Row = MetaAltarInfo;
constexpr double highestLevel = 1000; // that materials are worked out for

struct Altars {
    std::unordered_map<const Row*, std::vector<double>> required; // materials from level 0 on, by altar and level
};

// Each altar has a price formula of its own.
double RequiredUpTo(const Row& row, double level)
{
    std::vector<double>& sums = State<Altars>().required[&row];
    if (sums.empty()) {
        sums.push_back(0);
        for (double each = 0; each < highestLevel; each++)
            sums.push_back(sums.back() + row.priceReinforceData.GetValue(each));
    }
    return sums[static_cast<std::size_t>(std::clamp(level, 0.0, highestLevel))];
}

AltarInfo& RecordOf(const Row& row)
{
    AltarInfo& record = AltarInfoManager::Instance()->FindOrAdd(row.id);
    record.grade = row.grade;
    return record;
}

void TellLevels(double levels)
{
    Deeds::Report(Deed::LevelRaised, "altar", levels);
    AltarUtils::RefreshRedDots();
    RedDotUtils::Refresh(RedDotSource::Summons); // the last level of one grade opens the summon of the next
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshAltar);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
}
}

// --- rows and levels --------------------------------------------------------------------------------------------------

AltarUtils::Rows AltarUtils::GetMetaAltarInfosByGrade(int grade)
{
    Rows rows = GetCanShowInfos();
    std::erase_if(rows, [grade](const Row* row) { return row->grade != grade; });
    return rows;
}
AltarUtils::Rows AltarUtils::GetCanShowInfos() { return { MetaInfoManager::metaAltarInfos.begin(), MetaInfoManager::metaAltarInfos.end() }; }

double AltarUtils::GetAltarLevel(int altarId)
{
    const AltarInfo* record = AltarInfoManager::Instance()->Find(altarId);
    return record ? record->level.Get() : 0;
}
bool AltarUtils::IsAltarMaxLevel(const Row* row) { return row && row->valueReinforceData.IsMaxLevel(GetAltarLevel(row->id)); }
double AltarUtils::ComputeAltarPrice(const Row* row) { return row ? row->priceReinforceData.GetValue(GetAltarLevel(row->id)) : 0; }
double AltarUtils::ComputeAltarValue(const Row* row) { return row ? row->valueReinforceData.GetValue(GetAltarLevel(row->id)) : 0; }
std::string AltarUtils::ComputeAltarDisplayValue(const Row* row) { return row ? row->valueReinforceData.GetDisplayValue(GetAltarLevel(row->id)) : ""; }
bool AltarUtils::CanAltarLevelUp(const Row* row)
{
    const bool isOffered = row && (row->grade == 1 || IsAllAltarMaxLevel(1)); // the high altars show once the others are complete
    return isOffered && !IsAltarMaxLevel(row) && ItemUtils::HasItem(row->priceId, ComputeAltarPrice(row));
}

static int SumOfLevels(const AltarUtils::Rows& rows)
{
    double sum = 0;
    for (const Row* row : rows)
        sum += AltarUtils::GetAltarLevel(row->id);
    return static_cast<int>(sum);
}
int AltarUtils::GetTotalLevel() { return SumOfLevels(GetCanShowInfos()); }
int AltarUtils::GetTotalLevel(int grade) { return SumOfLevels(GetMetaAltarInfosByGrade(grade)); }
bool AltarUtils::IsAllAltarMaxLevel(int grade) { return std::ranges::all_of(GetMetaAltarInfosByGrade(grade), &IsAltarMaxLevel); }

void AltarUtils::AddAltarLevel(const Row* row)
{
    if (!row || IsAltarMaxLevel(row))
        return;
    ++RecordOf(*row).level;
    TellLevels(1);
}
bool AltarUtils::BuyAltarLevel(const Row* row)
{
    if (!CanAltarLevelUp(row))
        return false;
    ItemUtils::AddItemWithEvent(row->priceId, -ComputeAltarPrice(row));
    AddAltarLevel(row);
    ServerSaveUtils::UpdateServerInfos("ReinforceAltar");
    return true;
}

// One payment and one event for each altar, however many steps it takes.
void AltarUtils::AddAllAlterLevel(const Rows& rows)
{
    double raised = 0;
    for (const Row* row : rows) {
        const double held = ItemUtils::GetItemAmount(row->priceId), from = GetAltarLevel(row->id);
        double level = from, cost = 0;
        while (!row->valueReinforceData.IsMaxLevel(level) && level < highestLevel && cost + row->priceReinforceData.GetValue(level) <= held)
            cost += row->priceReinforceData.GetValue(level++);
        if (level == from)
            continue;
        ItemUtils::AddItemWithEvent(row->priceId, -cost);
        RecordOf(*row).level = level;
        raised += level - from;
    }
    if (raised == 0)
        return ToastPopup::CreatePopup("AllTabletLevelUp_Fail", { ToastPlace::overGrowth }).Forget();
    TellLevels(raised);
    ToastPopup::CreatePopup("AllTabletLevelUp_Success", { .place = ToastPlace::overGrowth, .isDone = true }).Forget();
    ServerSaveUtils::UpdateServerInfos("ReinforceAllAltar");
}

// --- materials --------------------------------------------------------------------------------------------------------

double AltarUtils::GetCanSummonAltarMaterialNumber(const Row* row)
{
    return row ? RequiredUpTo(*row, row->valueReinforceData.maxLv) - RequiredUpTo(*row, GetAltarLevel(row->id)) - ItemUtils::GetItemAmount(row->priceId) : 0;
}
double AltarUtils::GetCanSummonAltarMaterialNumber(const Rows& rows)
{
    double sum = 0;
    for (const Row* row : rows)
        sum += std::max(GetCanSummonAltarMaterialNumber(row), 0.0);
    return sum;
}
double AltarUtils::GetCanSummonAltarMaterialNumber() { return GetCanSummonAltarMaterialNumber(GetCanShowInfos()); }

std::pair<Name, double> AltarUtils::ComputeSummonPriceData(const Row* row, int count)
{
    if (!row)
        return {};
    if (ItemUtils::HasItem(row->altarSummonTicketId, count))
        return { row->altarSummonTicketId, count };
    return { row->altarSummonPriceId, row->altarSummonPriceAmount * count };
}
double AltarUtils::ComputeRewardMileageAmount(const Row* row, int count)
{
    return row && ComputeSummonPriceData(row, count).first != row->altarSummonTicketId ? row->altarSummonMileageAmount * count : 0;
}

ItemAmounts AltarUtils::ComputeRandomSummonAltarMaterial(int amount, const Rows& targets, double maximum)
{
    std::vector<double> useful;
    for (const Row* row : targets)
        useful.push_back(GetCanSummonAltarMaterialNumber(row));
    ItemAmounts drawn;
    const auto drawnOf = [&](Name item) {
        const auto found = std::ranges::find(drawn, item, &ItemAmount::itemId);
        return found == drawn.end() ? 0 : found->amount;
    };
    for (int draw = 0; draw < std::min<double>(amount, maximum); draw++) {
        Rows open;
        int weights = 0;
        for (std::size_t i = 0; i < targets.size(); i++)
            if (useful[i] > drawnOf(targets[i]->priceId)) {
                open.push_back(targets[i]);
                weights += targets[i]->rateWeight;
            }
        if (open.empty())
            break;
        int left = weights > 0 ? RandomUtils::Index(weights) : 0;
        const Row* chosen = open.front();
        if (weights > 0)
            for (const Row* row : open)
                if ((left -= row->rateWeight) < 0) {
                    chosen = row;
                    break;
                }
        AddAmount(drawn, { chosen->priceId, 1 });
    }
    return drawn;
}

// And says what is missing.
static bool RefusesPrice(const std::pair<Name, double>& price)
{
    const bool isLacking = !ItemUtils::HasItem(price.first, price.second);
    if (isLacking)
        ToastPopupWithImage::CreatePopupWithLackMsg(price.first, { ToastPlace::overGrowth }).Forget();
    return isLacking;
}

Task<std::optional<AltarSummonResult>> AltarUtils::SummonAltarMaterial(int amount, Rows targets)
{
    const OneAtATime<struct Summoning> turn;
    if (targets.empty() || !turn)
        co_return std::nullopt;
    const double useful = GetCanSummonAltarMaterialNumber(targets);
    if (useful < amount) {
        ToastPopup::CreatePopup(useful <= 0 ? "cantSummonAltarMaterial1" : "cantSummonAltarMaterial2", { ToastPlace::overGrowth }).Forget();
        co_return std::nullopt;
    }
    const Row* first = targets.front();
    if (RefusesPrice(ComputeSummonPriceData(first, amount)))
        co_return std::nullopt;
    if (!co_await NetworkAPI::CanReachServer()) {
        ConfirmPopup::CreatePopup(EnumName(LocalString::connectingCheck)).Forget(); // who lets the summons run by themselves looks away
        co_return std::nullopt;
    }
    if (RefusesPrice(ComputeSummonPriceData(first, amount)))
        co_return std::nullopt;

    // Draw first: altars that share a material may need less than was asked for, and only what comes is paid.
    AltarSummonResult result{ .items = ComputeRandomSummonAltarMaterial(amount, targets, useful) };
    double count = 0;
    for (const ItemAmount& item : result.items)
        count += item.amount;
    if (count == 0) {
        ToastPopup::CreatePopup("cantSummonAltarMaterial1", { ToastPlace::overGrowth }).Forget();
        co_return std::nullopt;
    }
    const auto [price, cost] = ComputeSummonPriceData(first, static_cast<int>(count));
    result.isPaidWithTickets = price == first->altarSummonTicketId;
    result.mileage = ComputeRewardMileageAmount(first, static_cast<int>(count));
    ItemUtils::AddItemWithEvent(price, -cost);
    ItemUtils::AddItems(result.items);
    if (result.mileage > 0)
        ItemUtils::AddItemWithEvent(ItemUtils::ITEM_ID_FREE_MILEAGE, result.mileage);
    ServerSaveUtils::UpdateServerInfos("SummonAltar");
    Deeds::Report(Deed::Summoned, "altar", count);
    RedDotUtils::Refresh(RedDotSource::Summons);
    co_return result;
}

static const DeveloperCommand summon{ "summonaltar", "[COUNT] [GRADE]: draws materials for altars, as the summon's button does",
    [](const Arguments& arguments) {
        AltarUtils::SummonAltarMaterial(
            static_cast<int>(arguments.Number(0, 10)), AltarUtils::GetMetaAltarInfosByGrade(static_cast<int>(arguments.Number(1, 1))))
            .Forget();
    } };

// --- for others -------------------------------------------------------------------------------------------------------

void AltarUtils::RefreshRedDots()
{
    const bool isOpen = ContentsLockUtils::CanEnterContents("CharacterTraining_Altar");
    RedDotUtils::ChangeValue(RedDotUtils::TRAINING_ALTER, isOpen && std::ranges::any_of(MetaInfoManager::metaAltarInfos, &CanAltarLevelUp));
}

void AltarUtils::ApplyAltarValuesToPlayerStat()
{
    for (const Row* row : MetaInfoManager::metaAltarInfos)
        PlayerStatUtils::AddStat(row->statId, ComputeAltarValue(row));
}

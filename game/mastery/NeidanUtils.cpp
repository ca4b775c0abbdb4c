#include "mastery/NeidanUtils.h"
#include "battle/PlayerStatUtils.h"
#include "battle/StatKeyUtils.h"
#include "engine/Format.h"
#include "engine/Rounding.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/RandomUtils.h"
#include "framework/RedDotUtils.h"
#include "growth/PromotionMissionUtils.h"
#include "player/ContentsLockUtils.h"
#include "player/ItemUtils.h"
#include "player/ServerSaveUtils.h"
#include <algorithm>
#include <limits>

using namespace NeidanUtils;

SERVER_TABLE(NeidanInfoManager)
SERVER_TABLE(NeidanBaseOptionInfoManager)
SERVER_TABLE(NeidanOptionInfoManager)
static const StatSources::Fill source{ StatStep::Neidan, &ApplyStatValuesToPlayerStat };
static const RedDotSources::Fill redDot{ RedDotSource::Neidan, &RefreshRedDots };
static const ItemWatchers::Fill herbs{ ItemWatcher::Neidan,
    +[](Name dataId, double) {
        const auto isPaidWithIt = [dataId](const BaseOption* row) { return row->levelUpPriceItemId == dataId; };
        if (GetNeidanLevelPriceAmount().first == dataId || std::ranges::any_of(MetaInfoManager::metaNeidanBaseOptionInfosWithId, isPaidWithIt))
            RefreshRedDots();
    } };
static const PromotionMeasures::Fill measure{ PromotionMissionType::neidan_level_sum, +[]() -> double { return GetBaseOptionLevelSum(); } };

static constexpr double unpayable = std::numeric_limits<double>::max();

static void Changed(const char* reason)
{
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
    RefreshRedDots();
    ServerSaveUtils::UpdateServerInfos(reason);
    EventUtils::TriggerEventListener(EventName::RefreshNeidan);
}

// --- the tries of an option -------------------------------------------------------------------------------------------

std::vector<bool> NeidanOptionInfo::GetLevelUpResult() const
{
    std::vector<bool> results;
    const std::string& text = levelUpResult.Get();
    for (std::size_t at = 0; !text.empty() && at <= text.size();) {
        const std::size_t end = std::min(text.find(',', at), text.size());
        std::string piece = text.substr(at, end - at);
        std::erase(piece, ' ');
        results.push_back(piece != "0");
        at = end + 1;
    }
    return results;
}

void NeidanOptionInfo::SetLevelUpResult(const std::vector<bool>& results)
{
    std::string text;
    for (const bool isSuccess : results)
        text += std::string(text.empty() ? "" : ",") + (isSuccess ? "1" : "0");
    levelUpResult = text;
}

// --- the neidan -------------------------------------------------------------------------------------------------------

int NeidanUtils::CurNeidanId()
{
    int highest = 0;
    for (const auto& [key, record] : NeidanInfoManager::Instance()->CurrServerInfos())
        highest = std::max(highest, record->neidanId);
    return highest;
}
const Row* NeidanUtils::FindMetaNeidanInfoWithId(int id) { return MetaInfoManager::metaNeidanInfosWithId.Find(id); }
static const Row* NextNeidan() { return FindMetaNeidanInfoWithId(CurNeidanId() + 1); }

std::string NeidanUtils::GetNeidanStatText(const Row* row)
{
    return row ? Format(Text("defense_reduce_desc"), StatKeyUtils::GetDamageReduction(row->statValue)) : "";
}

std::pair<Name, double> NeidanUtils::GetNeidanLevelPriceAmount()
{
    const Row* next = NextNeidan();
    return next ? std::pair(next->priceItemId, next->priceAmount) : std::pair(Name(), unpayable);
}

bool NeidanUtils::IsCheckNeidanBaseOption()
{
    const Row* next = NextNeidan();
    const auto& options = MetaInfoManager::metaNeidanBaseOptionInfosWithId;
    return next && !std::ranges::empty(options)
        && std::ranges::all_of(options, [next](const BaseOption* row) { return GetNeidanBaseOptionLevel(row) >= next->requireNeidanBaseOptionLevel; });
}

LevelUpCheck NeidanUtils::CanNeidanLevelUp()
{
    if (!NextNeidan())
        return LevelUpCheck::LastNeidan;
    const auto [item, amount] = GetNeidanLevelPriceAmount();
    if (!ItemUtils::HasItem(item, amount))
        return LevelUpCheck::TooDear;
    return IsCheckNeidanBaseOption() ? LevelUpCheck::Allowed : LevelUpCheck::OptionsTooLow;
}

bool NeidanUtils::NeidanLevelUp()
{
    if (CanNeidanLevelUp() != LevelUpCheck::Allowed)
        return false;
    const Row* next = NextNeidan();
    ItemUtils::AddItemWithEvent(next->priceItemId, -next->priceAmount);
    NeidanInfoManager::Instance()->FindOrAdd(next->id);
    Changed("neidanLevelUp");
    return true;
}

// --- base options -----------------------------------------------------------------------------------------------------

int NeidanUtils::GetNeidanBaseOptionLevel(const BaseOption* row)
{
    const NeidanBaseOptionInfo* record = row ? NeidanBaseOptionInfoManager::Instance()->Find(row->id) : nullptr;
    return record ? record->level.Get() : 0;
}

int NeidanUtils::GetBaseOptionLevelSum()
{
    int sum = 0;
    for (const auto& [key, record] : NeidanBaseOptionInfoManager::Instance()->CurrServerInfos())
        sum += record->level;
    return sum;
}

double NeidanUtils::GetNeidanBaseOptionLevelUpPriceAmount(const BaseOption* row)
{
    return row ? row->levelUpPriceReinforceData.GetValue(GetNeidanBaseOptionLevel(row)) : unpayable;
}

BaseOptionCheck NeidanUtils::CanNeidanBaseOptionLevelUp(const BaseOption* row)
{
    const Row* neidan = CurNeidan();
    if (!row || !neidan)
        return BaseOptionCheck::NoNeidan;
    if (GetNeidanBaseOptionLevel(row) >= neidan->neidanBaseOptionMaxLevel)
        return BaseOptionCheck::Full;
    return ItemUtils::HasItem(row->levelUpPriceItemId, GetNeidanBaseOptionLevelUpPriceAmount(row)) ? BaseOptionCheck::Allowed : BaseOptionCheck::TooDear;
}

bool NeidanUtils::NeidanBaseOptionLevelUp(const BaseOption* row)
{
    if (CanNeidanBaseOptionLevelUp(row) != BaseOptionCheck::Allowed)
        return false;
    ItemUtils::AddItemWithEvent(row->levelUpPriceItemId, -GetNeidanBaseOptionLevelUpPriceAmount(row));
    ++NeidanBaseOptionInfoManager::Instance()->FindOrAdd(row->id).level;
    Changed("neidanBaseOptionLevelUp");
    return true;
}

std::string NeidanUtils::GetNeidanBaseOptionStatText(const BaseOption* row)
{
    return row ? StatKeyUtils::GetDescValueWithParam(row->statId, row->levelUpStatReinforceData.GetValue(GetNeidanBaseOptionLevel(row))) : "";
}

// --- options by luck --------------------------------------------------------------------------------------------------

static double EtcValue(Name dataId)
{
    const MetaNeidanEtcInfo* row = MetaInfoManager::metaNeidanEtcInfos.Find(dataId);
    return row ? row->value : 0;
}
static int SuccessesIn(const std::vector<bool>& results) { return static_cast<int>(std::ranges::count(results, true)); }
static int TriesOf(const Option* row) { return static_cast<int>(GetNeidanOptionLevelUpResult(row).size()); }

std::vector<bool> NeidanUtils::GetNeidanOptionLevelUpResult(const Option* row)
{
    const NeidanOptionInfo* record = row ? NeidanOptionInfoManager::Instance()->Find(row->id) : nullptr;
    return record ? record->GetLevelUpResult() : std::vector<bool>();
}
int NeidanUtils::GetNeidanOptionLevel(const Option* row) { return SuccessesIn(GetNeidanOptionLevelUpResult(row)); }
int NeidanUtils::GetNeidanOptionLevelMax() { return ToInteger(EtcValue("optionMax")); }
int NeidanUtils::GetRemainNeidanOptionLevelUpCount(const Option* row)
{
    return row && GetNeidanOptionLevelMax() ? GetNeidanOptionLevelMax() - TriesOf(row) : 0;
}

double NeidanUtils::GetNeidanOptionLevelUpChance(const Option* row)
{
    const auto& values = MetaInfoManager::metaNeidanEtcInfos;
    if (!row || !values.Find("optionChanceDown") || !values.Find("optionChanceUp"))
        return 0;
    const int successes = GetNeidanOptionLevel(row), failures = TriesOf(row) - successes;
    return RoundToEven(1 - EtcValue("optionChanceDown") * successes + EtcValue("optionChanceUp") * failures, 2);
}

double NeidanUtils::GetNeidanOptionLevelUpPriceAmount(const Option* row)
{
    return row ? row->levelUpPriceReinforceData.GetValue(GetNeidanOptionLevel(row)) : unpayable;
}
double NeidanUtils::GetNeidanOptionLevelUpPriceAmountForRemaining(const Option* row, int targetTryCount)
{
    return row ? GetNeidanOptionLevelUpPriceAmount(row) * std::max(targetTryCount - TriesOf(row), 0) : unpayable;
}
std::string NeidanUtils::GetNeidanOptionStatText(const Option* row)
{
    return row ? StatKeyUtils::GetDescWithParam(row->statId, row->levelUpStatReinforceData.GetValue(GetNeidanOptionLevel(row))) : "";
}

static OptionCheck IsOpen(const Option* row)
{
    if (!row || GetNeidanOptionLevelMax() == 0)
        return OptionCheck::NoRow;
    return FindMetaNeidanInfoWithId(row->requireNeidanId) && row->requireNeidanId <= CurNeidanId() ? OptionCheck::Allowed : OptionCheck::Locked;
}
OptionCheck NeidanUtils::CanNeidanOptionLevelUp(const Option* row)
{
    if (const OptionCheck open = IsOpen(row); open != OptionCheck::Allowed)
        return open;
    if (GetRemainNeidanOptionLevelUpCount(row) <= 0)
        return OptionCheck::WrongTries;
    return ItemUtils::HasItem(row->levelUpPriceItemId, GetNeidanOptionLevelUpPriceAmount(row)) ? OptionCheck::Allowed : OptionCheck::TooDear;
}
OptionCheck NeidanUtils::CanNeidanOptionLevelReset(const Option* row)
{
    if (const OptionCheck open = IsOpen(row); open != OptionCheck::Allowed)
        return open;
    return GetRemainNeidanOptionLevelUpCount(row) > 0 ? OptionCheck::WrongTries : OptionCheck::Allowed;
}

static bool Try(const Option& row)
{
    ItemUtils::AddItemWithEvent(row.levelUpPriceItemId, -GetNeidanOptionLevelUpPriceAmount(&row));
    const bool isSuccess = RandomUtils::IsRandomCorrect(GetNeidanOptionLevelUpChance(&row));
    std::vector<bool> results = GetNeidanOptionLevelUpResult(&row);
    results.push_back(isSuccess);
    NeidanOptionInfoManager::Instance()->FindOrAdd(row.id).SetLevelUpResult(results);
    return isSuccess;
}

bool NeidanUtils::NeidanOptionLevelUp(const Option* row) { return NeidanOptionLevelUpBatch(row, TriesOf(row) + 1).successes > 0; }

Tries NeidanUtils::NeidanOptionLevelUpBatch(const Option* row, int targetTryCount)
{
    Tries tries{ .last = row ? OptionCheck::Allowed : OptionCheck::NoRow };
    while (row && TriesOf(row) < targetTryCount && (tries.last = CanNeidanOptionLevelUp(row)) == OptionCheck::Allowed) {
        tries.made++;
        tries.successes += Try(*row);
    }
    if (tries.made > 0)
        Changed("neidanOptionLevelUp");
    return tries;
}

bool NeidanUtils::NeidanOptionLevelReset(const Option* row)
{
    if (CanNeidanOptionLevelReset(row) != OptionCheck::Allowed)
        return false;
    NeidanOptionInfoManager::Instance()->FindOrAdd(row->id).SetLevelUpResult({});
    Changed("neidanOptionLevelReset");
    return true;
}

// --- what follows from it ---------------------------------------------------------------------------------------------

void NeidanUtils::RefreshRedDots()
{
    RedDotUtils::ChangeValue(RedDotUtils::NEIDAN_ANY,
        ContentsLockUtils::CanEnterContents("CharacterTraining_Neidan")
            && (CanNeidanLevelUp() == LevelUpCheck::Allowed || std::ranges::any_of(MetaInfoManager::metaNeidanBaseOptionInfosWithId, [](const BaseOption* row) {
                   return CanNeidanBaseOptionLevelUp(row) == BaseOptionCheck::Allowed;
               })));
}

void NeidanUtils::ApplyStatValuesToPlayerStat()
{
    if (const Row* neidan = CurNeidan())
        PlayerStatUtils::AddStat(neidan->statId, neidan->statValue);
    const auto add = [](const auto* row, int level) {
        if (row)
            PlayerStatUtils::AddStat(row->statId, row->levelUpStatReinforceData.GetValue(level));
    };
    for (const auto& [key, record] : NeidanBaseOptionInfoManager::Instance()->CurrServerInfos())
        add(MetaInfoManager::metaNeidanBaseOptionInfosWithId.Find(record->neidanBaseOptionId), record->level);
    for (const auto& [key, record] : NeidanOptionInfoManager::Instance()->CurrServerInfos())
        add(MetaInfoManager::metaNeidanOptionInfosWithId.Find(record->neidanOptionId), SuccessesIn(record->GetLevelUpResult()));
}

#include "equipment/ContentsOptionUtils.h"
#include "battle/PlayerStatUtils.h"
#include "data/GlobalValueUtils.h"
#include "engine/FirstOf.h"
#include "engine/Format.h"
#include "engine/Maps.h"
#include "equipment/CostumeUtils.h"
#include "equipment/EquipUtils.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/RandomUtils.h"
#include "framework/ToastPopup.h"
#include "growth/PromotionUtils.h"
#include "network/GrowthRequests.h"
#include "network/ServerUtils.h"
#include "player/Deeds.h"
#include "player/ItemUtils.h"
#include "player/ServerSaveUtils.h"
#include "quests/Gains.h"
#include "quests/GuideQuestUtils.h"
#include "quests/Ways.h"
#include "tactics/SteleUtils.h"
#include <algorithm>
#include <cmath>
#include <ranges>

using Option = ContentsOptionUtils::Option;
using enum ContentsOptionType;

SERVER_TABLE(ContentsOptionInfoManager)

static const StatSources::Fill source{ StatStep::ContentsOptions,
    +[] {
        for (int rank = 0; rank <= PromotionUtils::GetMaxPromotionId(); rank++) {
            ContentsOptionUtils::GetSlots(OptionOwner::Blood(rank));
            ContentsOptionUtils::ApplyToPlayerStat(OptionOwner::Blood(rank));
        }
        ContentsOptionUtils::ForEachOwnedTactics(
            [](const OptionOwner& owner, const CollectedPieces&, const MetaTacticsInfo&) { ContentsOptionUtils::ApplyToPlayerStat(owner); });
    } };

// --- owners -----------------------------------------------------------------------------------------------------------

OptionOwner::OptionOwner(const MetaEquipmentInfo& row)
    : type(EquipOption), optionIndex(row.optionIndex), itemId(static_cast<int>(row.type) * unit + row.id), count(row.optionCount)
{
}
OptionOwner::OptionOwner(const MetaCostumeInfo& row) : type(Costume), optionIndex(row.optionIndex), itemId(row.id), count(row.optionCount) {}
OptionOwner::OptionOwner(TacticOptionCategory category, const MetaTacticsInfo& row)
    : type(TacticsOption), optionIndex(row.optionIndex), itemId(static_cast<int>(category) * unit + row.id), count(row.optionCount)
{
}
OptionOwner OptionOwner::Blood(int promotionId)
{
    OptionOwner blood;
    blood.type = ContentsOptionType::Blood;
    blood.optionIndex = promotionId;
    blood.count = 8;
    return blood;
}

void ContentsOptionUtils::ForEachOwnedTactics(const std::function<void(const OptionOwner&, const CollectedPieces&, const MetaTacticsInfo&)>& visit)
{
    const auto all = [&](TacticOptionCategory category, const CollectedPieces& pieces) {
        for (const MetaTacticsInfo* row : pieces.All())
            if (row->optionCount > 0 && pieces.IsOwn(row->id))
                visit({ category, *row }, pieces, *row);
    };
    constexpr std::pair<TacticOptionCategory, TacticsType> kinds[] = { { TacticOptionCategory::Skill, TacticsType::Skill },
        { TacticOptionCategory::PassiveSkill, TacticsType::PassiveSkill }, { TacticOptionCategory::Pet, TacticsType::Pet } };
    for (const auto& [category, type] : kinds)
        if (const auto kind = TacticsKinds::At(type))
            all(category, *kind());
    all(TacticOptionCategory::Stele, SteleUtils);
}

static const MetaTacticsInfo* FindTactics(const OptionOwner& owner)
{
    const MetaTacticsInfo* found = nullptr;
    ContentsOptionUtils::ForEachOwnedTactics([&](const OptionOwner& other, const CollectedPieces&, const MetaTacticsInfo& row) {
        if (other.itemId == owner.itemId)
            found = &row;
    });
    return found;
}

const MetaImageInfo* ContentsOptionUtils::FindRow(const OptionOwner& owner)
{
    switch (owner.type) {
    case EquipOption: return EquipUtils::FindEquipmentInfo(static_cast<EquipType>(owner.Kind()), owner.Id());
    case Costume: return CostumeUtils::FindMetaCostumeInfo(owner.Id());
    case TacticsOption: return FindTactics(owner);
    default: return nullptr;
    }
}

std::vector<OptionOwner> ContentsOptionUtils::GetNeighbours(const OptionOwner& like)
{
    std::vector<std::pair<int, OptionOwner>> owners; // with their place in the lists
    if (like.type == EquipOption) {
        for (const MetaEquipmentInfo* row : MetaInfoManager::metaEquipmentInfos)
            if (row->optionCount > 0 && EquipUtils::IsOwnEquipment(*row))
                owners.emplace_back(0, *row);
    } else if (like.type == Costume) {
        for (const MetaCostumeInfo* row : MetaInfoManager::metaCostumeInfos)
            if (row->optionCount > 0 && CostumeUtils::IsOwnCostume(row->id))
                owners.emplace_back(row->priority, *row);
    } else
        ForEachOwnedTactics([&](const OptionOwner& owner, const CollectedPieces& pieces, const MetaTacticsInfo& row) {
            constexpr int kindApart = 100'000;
            if (pieces.GetLevel(row.id) >= row.optionOpenLevel)
                owners.emplace_back(owner.Kind() * kindApart + row.showOrder, owner);
        });
    std::ranges::stable_sort(owners, {}, [](const auto& each) { return each.first; });
    std::vector<OptionOwner> sorted;
    for (const auto& [place, owner] : owners)
        sorted.push_back(owner);
    return sorted;
}

std::string ContentsOptionUtils::GetTypeText(const OptionOwner& owner)
{
    constexpr const char* tactics[] = { "skill", "passiveSkill", "pet", "stele" }; // by TacticOptionCategory
    std::string type = EnumName(owner.type);
    if (owner.type == EquipOption)
        type = EnumName(static_cast<EquipType>(owner.Kind()));
    else if (owner.type == TacticsOption)
        type = tactics[owner.Kind()];
    return Text("contents_option_type_" + type);
}

// --- slots ------------------------------------------------------------------------------------------------------------

namespace {
using Slots = std::vector<ContentsOptionInfo*>;
// Each owner's slots together: at every press of a held button all of them are added up.
struct KnownSlots {
    using Key = std::tuple<ContentsOptionType, int, int, int>;
    std::unordered_map<Key, Slots, KeyHash<Key>> of;
};

const Slots& FindSlots(const OptionOwner& owner, int preset)
{
    Slots& slots = State<KnownSlots>().of[{ owner.type, preset, owner.optionIndex, owner.itemId }];
    while (static_cast<int>(slots.size()) < owner.count) {
        ContentsOptionInfo* next =
            ContentsOptionInfoManager::Instance()->Find(owner.type, preset, owner.optionIndex, owner.itemId, static_cast<int>(slots.size()));
        if (!next)
            break;
        slots.push_back(next);
    }
    return slots;
}
}

void ContentsOptionInfoManager::RefreshServerInfo()
{
    State<KnownSlots>().of.clear();
    Json rows = Json::EmptyArray();
    for (Json row : GetServerData().Items()) {
        const std::int64_t preset = row["optionPresetId"].Integer();
        if (preset < 1 || preset > ContentsOptionUtils::presetCount) // from before there were presets
            row.Set("optionPresetId", PlayerUtils::GetContentsOptionPresetId());
        rows.Add(std::move(row));
    }
    ReadRows(rows);
}

std::vector<ContentsOptionInfo*> ContentsOptionUtils::GetSlots(const OptionOwner& owner, int preset)
{
    for (int slot = static_cast<int>(FindSlots(owner, preset).size()); slot < owner.count; slot++)
        ContentsOptionInfoManager::Instance()->FindOrAdd(owner.type, preset, owner.optionIndex, owner.itemId, slot);
    return FindSlots(owner, preset);
}

void ContentsOptionUtils::InitPresetIfEmpty(int preset)
{
    for (int rank = 0; rank <= PromotionUtils::GetMaxPromotionId(); rank++)
        GetSlots(OptionOwner::Blood(rank), preset);
    for (const MetaEquipmentInfo* row : MetaInfoManager::metaEquipmentInfos)
        if (EquipUtils::IsOwnEquipment(*row))
            GetSlots(OptionOwner(*row), preset);
    for (const auto& [id, record] : CostumeInfoManager::Instance()->CurrServerInfos())
        if (const MetaCostumeInfo* row = CostumeUtils::FindMetaCostumeInfo(record->costumeId))
            GetSlots(OptionOwner(*row), preset);
}

void ContentsOptionUtils::ChoosePreset(int preset)
{
    InitPresetIfEmpty(preset);
    PlayerUtils::SetContentsOptionPresetId(preset);
    ServerSaveUtils::UpdateServerInfos("ContentsOptionPresetChange");
    EventUtils::TriggerEventListener(EventName::RefreshContentsOption);
}

// --- what an option is worth ------------------------------------------------------------------------------------------

MetaRows<Option> ContentsOptionUtils::GetOptions(const OptionOwner& owner)
{
    return MetaInfoManager::metaContentsOptionInfos.Find(owner.type, owner.optionIndex);
}
const Option* ContentsOptionUtils::FindMetaContentsOptionInfo(const OptionOwner& owner, int optionId)
{
    const auto options = GetOptions(owner);
    return FirstOf(options, [optionId](const Option* option) { return option->id == optionId; });
}

static double ValueColumn(const Option& option, RarityType rarity)
{
    constexpr double Option::* columns[] = { &Option::value_common, &Option::value_uncommon, &Option::value_rare, &Option::value_elite, &Option::value_hero,
        &Option::value_epic, &Option::value_legend, &Option::value_myth };
    const auto place = static_cast<std::size_t>(rarity);
    return option.*columns[place < std::size(columns) ? place : 0];
}

double ContentsOptionUtils::ComputeOptionValue(const Option& option, RarityType rarity)
{
    return ValueColumn(option, rarity) * (ReinforceData::IsPerType(option.valueType) ? 0.01 : 1);
}
std::string ContentsOptionUtils::GetContentsOptionValueString(const Option& option, RarityType rarity)
{
    return FormatNumber(ValueColumn(option, rarity), "#,##0.###") + (ReinforceData::IsPerType(option.valueType) ? "%" : "");
}

ContentsOptionUtils::Drawn ContentsOptionUtils::GetRandomOptionInfo(const OptionOwner& owner, RarityType highest)
{
    const auto options = GetOptions(owner);
    if (options.IsEmpty())
        return {};
    return { options[static_cast<std::size_t>(RandomUtils::Index(static_cast<int>(options.Count())))]->id,
        static_cast<RarityType>(RandomUtils::Index(static_cast<int>(highest) + 1)) };
}

void ContentsOptionUtils::ApplyToPlayerStat(const OptionOwner& owner)
{
    for (const ContentsOptionInfo* slot : FindSlots(owner, PlayerUtils::GetContentsOptionPresetId()))
        if (const Option* option = slot->optionId == 0 ? nullptr : FindMetaContentsOptionInfo(owner, slot->optionId))
            PlayerStatUtils::AddStat(option->effectId, ComputeOptionValue(*option, slot->Rarity()));
}

// --- drawing anew -----------------------------------------------------------------------------------------------------

const MetaContentsOptionPriceInfo* ContentsOptionUtils::FindMetaContentsOptionPriceInfo(const OptionOwner& owner)
{
    return FirstOf(MetaInfoManager::metaContentsOptionPriceInfos,
        [&](const MetaContentsOptionPriceInfo* row) { return row->optionType == owner.type && row->optionIndex == owner.optionIndex; });
}

double ContentsOptionUtils::GetRollPrice(const OptionOwner& owner)
{
    const MetaContentsOptionPriceInfo* price = FindMetaContentsOptionPriceInfo(owner);
    const auto locked = std::ranges::count_if(GetSlots(owner), [](const ContentsOptionInfo* slot) { return slot->isLocked.Get(); });
    return price ? price->priceAmount + price->lockPriceAmount * static_cast<double>(locked) : 0;
}

namespace {
// How much stronger an option makes him, by the stats that he has now.
class Worths {
public:
    double Of(const Option& option, RarityType rarity)
    {
        const auto [share, isNew] = shares.try_emplace(option.effectId);
        if (isNew) {
            const PlayerStatUtils::StatChanges one{ { option.effectId, 1 } };
            share->second = PlayerStatUtils::CompareCombatPoint(&one, nullptr) / present - 1;
        }
        return share->second * ContentsOptionUtils::ComputeOptionValue(option, rarity);
    }

private:
    double present = PlayerStatUtils::CompareCombatPoint(nullptr, nullptr);
    PlayerStatUtils::StatChanges shares; // for a value of 1
};
}

double ContentsOptionUtils::GetGain(const Option& option, RarityType rarity) { return Worths().Of(option, rarity); }
bool ContentsOptionUtils::IsPrecious(const ContentsOptionInfo& slot) { return slot.Rarity() >= RarityType::Legend; }

namespace {
struct Rolling {
    std::optional<OptionOwner> last; // there he goes on, unless another rank is clearly better
};
}

static bool IsEmpty(const OptionOwner& owner)
{
    return std::ranges::all_of(FindSlots(owner, PlayerUtils::GetContentsOptionPresetId()), [](const ContentsOptionInfo* slot) { return slot->optionId == 0; });
}

bool ContentsOptionUtils::CanFillBlood(int rank)
{
    const MetaContentsOptionPriceInfo* price = FindMetaContentsOptionPriceInfo(OptionOwner::Blood(rank));
    return price && ItemUtils::HasItem(price->itemId, price->priceAmount) && IsEmpty(OptionOwner::Blood(rank));
}

// What he can spend on it. Nothing brings as much as a rank's first lines: other blood leaves the stones for ranks that have none, and for those that he
// soon reaches.
static double GetPurse(const OptionOwner& owner)
{
    double purse = ItemUtils::GetItemAmount(ContentsOptionUtils::FindMetaContentsOptionPriceInfo(owner)->itemId);
    if (owner.type != Blood || IsEmpty(owner))
        return purse;
    const int soon = GuideQuestUtils::AreQuestsClose() ? 5 : 1;
    for (int rank = 0; rank <= PromotionUtils::GetMaxPromotionId() + soon; rank++)
        if (const auto* price = ContentsOptionUtils::FindMetaContentsOptionPriceInfo(OptionOwner::Blood(rank)); price && IsEmpty(OptionOwner::Blood(rank)))
            purse -= price->priceAmount;
    constexpr double badLuck = 1.5; // who begins can go on when it takes longer
    return State<Rolling>().last == owner ? purse : purse / badLuck;
}

namespace {
struct Outlook {      // for a line, by the rolls that are left
    double worth = 0; // what it is likely to be worth then, if he keeps it once the rest of them would hardly bring more
    double again = 0; // how often one that has just come is drawn once more
};
}
static std::vector<Outlook> ForeseeRolls(Worths& worths, const OptionOwner& owner)
{
    std::vector<std::pair<double, double>> chances; // of one roll: what a line is worth then, and how often
    const auto options = ContentsOptionUtils::GetOptions(owner);
    for (const Option* option : options)
        for (const auto* row : MetaInfoManager::metaContentsOptionRarityRatioInfos)
            chances.emplace_back(worths.Of(*option, row->rarityType), row->ratio / static_cast<double>(options.Count()));
    const int most = owner.type == Blood && !GuideQuestUtils::AreQuestsClose() ? 5 : 1; // books, and the first days' stones, have better uses than luck
    std::vector<Outlook> outlooks(1);
    for (int rolls = 1; rolls <= most; rolls++) {
        Outlook next;
        for (const auto& [worth, chance] : chances)
            next.worth += chance * std::max(worth, outlooks.back().worth);
        for (const auto& [worth, chance] : chances)
            next.again += worth <= next.worth ? chance : 0;
        outlooks.push_back(next);
    }
    return outlooks;
}

static ContentsOptionUtils::Plan PlanBy(Worths& worths, const OptionOwner& owner)
{
    const MetaContentsOptionPriceInfo* price = ContentsOptionUtils::FindMetaContentsOptionPriceInfo(owner);
    if (!price || !ItemUtils::HasItem(price->itemId, price->priceAmount))
        return {};
    struct Line {
        enum { Opened, Free, Kept } lock; // what he has chosen stays so, and he would be asked whether he really wants to lose a precious one
        double worth;
        ContentsOptionInfo* slot;
    };
    std::vector<Line> lines; // the finest first
    double all = 0;
    for (ContentsOptionInfo* slot : ContentsOptionUtils::GetSlots(owner)) {
        const Option* option = ContentsOptionUtils::FindMetaContentsOptionInfo(owner, slot->optionId);
        const bool isSettled = GameTime::RealSeconds() < slot->settledUntil;
        const bool isKept = isSettled ? slot->isLocked.Get() : ContentsOptionUtils::IsPrecious(*slot);
        lines.push_back({ isKept ? Line::Kept : isSettled ? Line::Opened : Line::Free, option ? worths.Of(*option, slot->Rarity()) : 0, slot });
        all += lines.back().worth;
    }
    std::ranges::stable_sort(lines, std::greater(), [](const Line& line) { return std::pair(line.lock, line.worth); });

    ContentsOptionUtils::Plan best;
    std::size_t kept = 0;
    const double purse = GetPurse(owner);
    const std::vector<Outlook> outlooks = ForeseeRolls(worths, owner);
    for (std::size_t rolls = 1; rolls < outlooks.size(); rolls++) {
        double lost = all;
        for (std::size_t locks = 0; locks < lines.size(); lost -= lines[locks++].worth) {
            double open = static_cast<double>(lines.size() - locks);
            ContentsOptionUtils::Plan plan{ 1 + outlooks[rolls].worth * open - lost };
            for (std::size_t left = rolls; left-- > 0; open *= outlooks[left].again)
                plan.price += price->priceAmount + price->lockPriceAmount * (static_cast<double>(lines.size()) - open);
            const bool isAsHeChose = lines[locks].lock != Line::Kept && (locks == 0 || lines[locks - 1].lock != Line::Opened);
            if (isAsHeChose && plan.price <= purse && (best.price == 0 || plan.GainForPrice() > best.GainForPrice())) {
                best = plan;
                kept = locks;
            }
        }
    }
    for (std::size_t i = 0; i < lines.size() && best.price > 0; i++)
        if (lines[i].slot->isLocked != (i < kept))
            best.toTurn.push_back(lines[i].slot);
    return best;
}

ContentsOptionUtils::Plan ContentsOptionUtils::PlanRolls(const OptionOwner& owner)
{
    Worths worths;
    return PlanBy(worths, owner);
}

static std::vector<std::pair<OptionOwner, ContentsOptionUtils::Plan>> PlanBlood() // of the ranks that are worth it, the best first
{
    constexpr double clearly = 3;
    const double least = GuideQuestUtils::AreQuestsClose() ? Gains::some : Ways::any;
    Worths worths;
    std::vector<std::pair<OptionOwner, ContentsOptionUtils::Plan>> plans;
    for (int rank = 0; rank <= std::max(PromotionUtils::GetMaxPromotionId(), 0); rank++)
        if (const ContentsOptionUtils::Plan plan = PlanBy(worths, OptionOwner::Blood(rank)); plan.gain >= least)
            plans.emplace_back(OptionOwner::Blood(rank), plan);
    std::ranges::stable_sort(plans, std::greater(), [](const auto& each) {
        const auto& [blood, plan] = each;
        return plan.GainForPrice() * (State<Rolling>().last == blood ? clearly : 1);
    });
    return plans;
}

std::optional<OptionOwner> ContentsOptionUtils::FindBloodToRoll()
{
    const auto plans = PlanBlood();
    return plans.empty() ? std::nullopt : std::optional(plans.front().first);
}

double ContentsOptionUtils::ExpectGainOfBlood()
{
    double gain = 1, price = 0;
    for (const auto& [blood, plan] : PlanBlood())
        if (price + plan.price <= GetPurse(blood)) {
            price += plan.price;
            gain *= plan.gain;
        }
    return gain;
}

bool ContentsOptionUtils::RefusesChange()
{
    const bool isLocked = GlobalValueUtils::CurContentsId() == PlayerUtils::StageChallengePresetIndex;
    if (isLocked)
        ToastPopup::CreatePopup("contents_options_stage_challenge_lock_desc").Forget();
    return isLocked;
}

Task<ContentsOptionUtils::Rolled> ContentsOptionUtils::ChangeContentsOption(OptionOwner owner, int rolls, std::function<Task<>(const Rolled&)> show)
{
    State<Rolling>().last = owner;
    // The preset in force may be another one when the answer comes.
    const int preset = PlayerUtils::GetContentsOptionPresetId();
    const double price = GetRollPrice(owner);
    std::vector<int> open;
    for (const ContentsOptionInfo* slot : GetSlots(owner, preset))
        if (!slot->isLocked)
            open.push_back(slot->slotIndex);

    NetworkReturnObject reply;
    co_await NetworkAPI::ChangeContentsOption(
        owner.type, preset, owner.optionIndex, owner.itemId, open, rolls, [&reply](const NetworkReturnObject& sent) { reply = sent; });
    if (!reply.isSuccess || ServerSaveUtils::IsMaintenance(reply) || ServerSaveUtils::IsBlockUser(reply))
        co_return Rolled{};
    const auto slots = ServerUtils::GetIntList(reply.returnValue, "slotIndexes"), options = ServerUtils::GetIntList(reply.returnValue, "optionIds"),
               rarities = ServerUtils::GetIntList(reply.returnValue, "rarityTypes");
    if (!slots || !options || !rarities) {
        Log::Error("[ContentsOptionUtils] This is no roll: " + reply.returnValue.Text());
        co_return Rolled{};
    }

    Rolled rolled{ .rolls = static_cast<int>(reply.returnValue["tryAmount"].Integer()) };
    const std::vector<ContentsOptionInfo*> drawn = GetSlots(owner, preset);
    for (ContentsOptionInfo* slot : drawn)
        slot->settledUntil = slot->isLocked ? GameTime::RealSeconds() + aVisit : 0;
    for (std::size_t i = 0; i < std::min({ slots->size(), options->size(), rarities->size() }); i++)
        if (const int place = (*slots)[i]; place >= 0 && place < static_cast<int>(drawn.size())) {
            drawn[static_cast<std::size_t>(place)]->optionRarity = (*rarities)[i];
            drawn[static_cast<std::size_t>(place)]->optionId = (*options)[i];
            rolled.slots.push_back(place);
        }
    ItemUtils::AddItemWithEvent(FindMetaContentsOptionPriceInfo(owner)->itemId, -price * rolled.rolls);
    ServerSaveUtils::UpdateServerInfos(owner.type == Blood ? "BloodOptionChange" : owner.type == Costume ? "CostumeOptionChange" : "EquipOptionChange");
    if (owner.type == Blood)
        Deeds::Report(Deed::BloodChanged);
    if (show)
        co_await show(rolled);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshContentsOption);
    co_return rolled;
}

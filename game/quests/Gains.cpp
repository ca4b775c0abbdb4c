#include "quests/Gains.h"
#include "battle/PlayerStatUtils.h"
#include "companions/GuardianUtils.h"
#include "conquest/ConquestRanks.h"
#include "data/HeroTables.h"
#include "device/AdBuffUtils.h"
#include "engine/Context.h"
#include "equipment/ArtifactUtils.h"
#include "equipment/ContentsOptionUtils.h"
#include "equipment/EquipUtils.h"
#include "equipment/EquipmentMasteryUtils.h"
#include "framework/PopupManager.h"
#include "framework/RedDotUtils.h"
#include "growth/AlchemyUtils.h"
#include "growth/AltarUtils.h"
#include "growth/BookUtils.h"
#include "growth/CharacterTrainingPopup.h"
#include "growth/CharacterUtils.h"
#include "growth/OfferingUtils.h"
#include "growth/PerkUtils.h"
#include "growth/PromotionMissionUtils.h"
#include "guild/GuildBuffUtils.h"
#include "mastery/AjitoBuildUtils.h"
#include "mastery/AjitoResearchUtils.h"
#include "mastery/NeidanUtils.h"
#include "mastery/OriginsUtils.h"
#include "mastery/SpiritUtils.h"
#include "player/ItemUtils.h"
#include "player/PlayerUtils.h"
#include "quests/GuideQuestUtils.h"
#include "quests/Ways.h"
#include "social/OwnProfiles.h"
#include "tactics/SteleUtils.h"
#include "tactics/TacticsMasteryUtils.h"
#include <algorithm>
#include <cmath>
#include <map>
#include <ranges>

using PlayerStatUtils::StatChanges;
using namespace Gains;

// --- levels -----------------------------------------------------------------------------------------------------------

static double GainOf(const StatChanges& added)
{
    return PlayerStatUtils::CompareCombatPoint(&added, nullptr) / PlayerStatUtils::CompareCombatPoint(nullptr, nullptr);
}

namespace {
// What is raised step by step. Its price grows evenly or faster.
struct Rising {
    Name priceId;
    const ReinforceData* price;
    double level, maxLevel; // 0: without end
    std::vector<std::pair<StatId, const ReinforceData*>> stats;
    std::pair<double, const ReinforceData*> strikes{}; // so many times as much of them
    bool isFirst = false;                              // the others get what it leaves
    double Cost(double steps) const { return steps * price->GetValue(level + (steps - 1) / 2); }
};
}

static double StepsFor(double purse, const Rising& thing)
{
    const double most = thing.maxLevel > 0 ? thing.maxLevel - thing.level : 1e6;
    double steps = 0;
    for (double next = 1; purse > 0 && next <= most && thing.Cost(next) <= purse; next = std::ceil(next * 1.1))
        steps = next;
    return steps;
}

static double Grown(const ReinforceData& worth, double steps, double level = 0) { return worth.GetValue(level + steps) - worth.GetValue(level); }

// What is paid with the same goods gets equal parts of them, or a step if it can be paid; the dearest first, so that the others get what it leaves.
static double GainOfRaising(std::vector<Rising> things)
{
    std::ranges::sort(things, std::greater(), [](const Rising& thing) { return std::pair(thing.isFirst, thing.Cost(1)); });
    std::map<Name, double> purses;
    StatChanges stats;
    double strikes = 0;
    for (auto thing = things.begin(); thing != things.end(); ++thing) {
        double& purse = purses.try_emplace(thing->priceId, ItemUtils::GetItemAmount(thing->priceId)).first->second;
        const double sharing = thing->isFirst ? 1 : static_cast<double>(std::ranges::count(thing, things.end(), thing->priceId, &Rising::priceId));
        const double steps = std::max(StepsFor(purse / sharing, *thing), std::min(StepsFor(purse, *thing), 1.0));
        purse -= steps > 0 ? thing->Cost(steps) : 0;
        if (const auto& [each, worth] = thing->strikes; worth)
            strikes += each * Grown(*worth, steps, thing->level);
        for (const auto& [stat, worth] : thing->stats)
            stats[stat] += Grown(*worth, steps, thing->level);
    }
    return GainOf(stats) * Gains::OfStrikes(strikes);
}

static double GainOfRank() // the next one
{
    const MetaPromotionInfo& next = *PromotionUtils::FindMetaPromotionInfo(PromotionUtils::GetMaxPromotionId() + 1);
    StatChanges stats;
    for (std::size_t i = 0; i < next.statIds.size(); i++)
        stats[next.statIds[i]] = next.statValues[i];
    return GainOf(stats);
}

double Gains::Train(const GuideStep& step)
{
    const int type = step.tab == KeyOf(CharacterTrainingType::Training) ? CharacterUtils::Training : CharacterUtils::Tempering;
    const MetaCharacterStatInfo* first = type == CharacterUtils::Tempering ? CharacterUtils::FindToTemper() : nullptr; // where his points are led
    std::vector<Rising> stats;
    for (const MetaCharacterStatInfo* row : CharacterUtils::GetCanShowStatInfos(type))
        if (CharacterUtils::IsShowStat(row) && !CharacterUtils::IsStatMaxLevel(row))
            stats.push_back({ row->priceId, &row->priceReinforceData, CharacterUtils::GetStatLevel(row), row->statReinforceData.maxLv,
                { { row->statId, &row->statReinforceData } }, {}, row == first });
    const auto isNearlyFree = [](const Rising& stat) { // a new one, which his strength may not tell
        constexpr double many = 100, hardlyFelt = 0.1; // of his gold
        const double steps = stat.maxLevel - stat.level;
        return steps >= many && stat.Cost(steps) <= hardlyFelt * ItemUtils::GetItemAmount(stat.priceId);
    };
    if (std::ranges::any_of(stats, isNearlyFree))
        return std::max(GainOfRaising(stats), much);
    const bool bringsRank = type == CharacterUtils::Training && PromotionMissionUtils::FindToTrain();
    const bool endsMission = type == CharacterUtils::Training && PromotionMissionUtils::FindToTrain(0); // which the rank will ask for
    constexpr double many = 100;                                                                        // points: he sees how many lie there
    const bool areMany = type == CharacterUtils::Tempering && !stats.empty() && ItemUtils::GetItemAmount(stats.front().priceId) >= many;
    return std::max(GainOfRaising(stats) * (bringsRank ? GainOfRank() : 1), endsMission ? (Ways::IsOn(step) ? much : some) : areMany ? little : nothing);
}

double Gains::Promote(const GuideStep&)
{
    if (PromotionMissionUtils::IsRankWaiting())
        return GainOfRank();
    const bool isThere = PopupManager::Instance()->IsOnPopup("CharacterTrainingPopup");
    return !RedDotUtils::GetValue(RedDotUtils::TRAINING_PROMOTION) ? nothing : isThere ? much : little; // it brings points for perks
}

double Gains::ChoosePerks(const GuideStep&) // much of what they do his strength doesn't tell
{
    constexpr double each = 0.03;
    const double least = PopupManager::Instance()->IsOnPopup("CharacterTrainingPopup") ? much : some;
    const bool isAny = RedDotUtils::GetValue(RedDotUtils::TRAINING_PERK);
    return isAny ? std::max(1 + each * PerkUtils::GetRemainPerPoint(PerkUtils::GetSelectPerkPreset()), least) : nothing;
}

double Gains::Brew(const GuideStep&) // each level goes where luck wants
{
    const auto& all = MetaInfoManager::metaAlchemyInfos;
    const int levels = AlchemyUtils::GetMaxAffordableLevelUpCount(AlchemyUtils::GetTotalMaxLevel());
    StatChanges stats;
    for (const MetaAlchemyInfo* row : all)
        stats[row->statId] += Grown(row->statReinforceData, levels / static_cast<double>(all.Count()));
    return GainOf(stats);
}

double Gains::Offer(const GuideStep& step)
{
    const OfferingType track = *EnumFromName<OfferingType>(step.subTab);
    const MetaOfferingInfo* row = OfferingUtils::FindCurrentInfo(track);
    if (OfferingUtils::CanLevelUp(track) != OfferingUtils::Allowed)
        return nothing;
    const auto [grade, level] = OfferingUtils::GetOfferingGradeAndLevel(track);
    if (!row->levelUpStatReinforceData.IsMaxLevel(level + 1))
        return GainOfRaising(
            { { row->levelUpPriceItemId, &row->levelUpPriceReinforceData, 1.0 * level, 0, { { row->levelUpStatId, &row->levelUpStatReinforceData } } } });
    StatChanges stats{ { row->levelUpStatId, -row->levelUpStatReinforceData.GetValue(level) } }; // the next grade takes the place of this one
    const auto add = [&](const MetaOfferingInfo& of, int times) {
        for (std::size_t i = 0; i < of.gradeStatIds.size(); i++)
            stats[of.gradeStatIds[i]] += times * of.gradeStatValues[i];
    };
    add(*row, -1);
    add(*OfferingUtils::FindMetaInfo(track, grade + 1), 1);
    return std::max(GainOf(stats), little);
}

double Gains::GrowNeidan(const GuideStep&)
{
    using namespace NeidanUtils;
    const Row* neidan = CurNeidan() ? CurNeidan() : FindMetaNeidanInfoWithId(1);
    std::vector<Rising> options;
    for (const BaseOption* row : MetaInfoManager::metaNeidanBaseOptionInfosWithId)
        options.push_back({ row->levelUpPriceItemId, &row->levelUpPriceReinforceData, 1.0 * GetNeidanBaseOptionLevel(row),
            1.0 * neidan->neidanBaseOptionMaxLevel, { { row->statId, &row->levelUpStatReinforceData } } });
    return std::max(GainOfRaising(options), RedDotUtils::GetValue(RedDotUtils::NEIDAN_ANY) ? little : nothing); // or the next one, or luck
}

double Gains::RaiseSpirits(const GuideStep&) { return std::max(SpiritUtils::ExpectGain(SpiritType::Mountain), SpiritUtils::ExpectGain(SpiritType::DarkAltar)); }

double Gains::RaiseOrigins(const GuideStep&)
{
    using namespace OriginsUtils;
    return std::max(ExpectGain(), FindPanelToRaise() || FindNodeToRaise() ? little : nothing);
}

static AltarUtils::Rows FindAltarsToRaise()
{
    AltarUtils::Rows altars = AltarUtils::GetCanShowInfos();
    std::erase_if(altars, [](const MetaAltarInfo* row) { return !AltarUtils::CanAltarLevelUp(row); });
    return altars;
}
double Gains::OfAltars()
{
    std::vector<Rising> altars;
    for (const MetaAltarInfo* row : FindAltarsToRaise())
        altars.push_back({ row->priceId, &row->priceReinforceData, AltarUtils::GetAltarLevel(row->id), row->valueReinforceData.maxLv,
            { { row->statId, &row->valueReinforceData } } });
    return GainOfRaising(altars);
}
double Gains::RaiseAltars(const GuideStep&)
{
    constexpr double many = 25; // he has just drawn them, and one touch uses them all
    double gifts = 0;
    for (const MetaAltarInfo* row : FindAltarsToRaise())
        gifts += ItemUtils::GetItemAmount(row->priceId);
    return std::max(OfAltars(), gifts >= many ? much : nothing);
}

double Gains::ReadOn(const GuideStep&)
{
    StatChanges stats;
    for (const auto& [name, type] : EnumValues<BookType>())
        for (const MetaBookInfo* entry : BookUtils::GetEntries(type))
            if (const MetaBookInfo& next = *BookUtils::FindBookCurrentLevelInfo(entry->id); BookUtils::CanLevelUp(next))
                for (const int level = BookUtils::GetBookLevel(entry->id); const StatId stat : next.statIds)
                    stats[stat] += BookUtils::GetStatValue(entry->id, stat, level + 1) - BookUtils::GetStatValue(entry->id, stat, level);
    return GainOf(stats);
}

// He sees to small things there as he comes for its goods.
static double AtHideout(bool isAny, double gain)
{
    const bool isBusy = GuideQuestUtils::AreQuestsClose(), isWorthComing = gain > (isBusy ? little : 1.015);
    if (!isAny || !(isWorthComing || PopupManager::Instance()->IsOnPage("AjitoPopup")))
        return nothing;
    return std::max(gain, isWorthComing && !isBusy ? some : little);
}
static double GainOfResearch(const MetaAjitoResearchInfo* row) { return row ? GainOf(AjitoResearchUtils::ExpectChanges(*row)) : nothing; }
double Gains::TakeFromHideout(const GuideStep&)
{
    using namespace AjitoResearchUtils;
    const bool isBuilt = std::ranges::any_of(AjitoBuildUtils::ServerAjitoBuildInfos(), [](const auto& one) { return AjitoBuildUtils::IsBuildEnd(&one); });
    double gain = isBuilt && !GuideQuestUtils::AreQuestsClose() ? some : nothing; // until he has seen it, it makes nothing and no research begins
    for (int slot = 0; slot < RESEARCH_SLOT_COUNT; slot++)
        if (CanComplete(GetSlotInfo(slot)))
            gain = std::max({ gain, GainOfResearch(FindMetaResearchInfo(GetSlotInfo(slot)->research_index)), GainOfResearch(FindNext()) }); // which could begin
    return AtHideout(isBuilt || HasCompletableResearch(), gain);
}
double Gains::StartResearch(const GuideStep&)
{
    using namespace AjitoResearchUtils;
    const MetaAjitoResearchInfo* next = FindToStart();
    const auto hourglass = FindHourglass();
    const MetaAjitoResearchInfo* ending = hourglass ? FindMetaResearchInfo(GetSlotInfo(hourglass->slot)->research_index) : nullptr;
    return AtHideout(next || ending, std::max(GainOfResearch(next), GainOfResearch(ending)));
}
double Gains::RaiseBuildings(const GuideStep&) { return AtHideout(AjitoBuildUtils::FindToRaise().has_value(), nothing); }

double Gains::DrawBlood(const GuideStep&) { return ContentsOptionUtils::ExpectGainOfBlood(); }

double Gains::ClaimLooks(const GuideStep& step) // each helps a bit: a few aren't worth the way
{
    constexpr int many = 3; // of all three kinds
    int ready = 0;
    StatChanges stats;
    for (const ProfileType type : { ProfileType::Title, ProfileType::Icon, ProfileType::Frame })
        for (const MetaProfileInfo* row : ProfileUtils::FindProfileInfos(type))
            if (ProfileUtils::IsReady(*row)) {
                ready++;
                stats[row->ownStat] += step.tab == "Profile" + EnumName(type) ? row->ownValue : 0;
            }
    const bool isThere = PopupManager::Instance()->IsOnPopup(step.popup);
    const double gain = GainOf(stats);
    const bool isEnough = isThere || ready >= many || (gain >= 1.015 && !GuideQuestUtils::AreQuestsClose());
    return gain > 1 && isEnough ? std::max(gain, little) : nothing;
}

// --- gear -------------------------------------------------------------------------------------------------------------

// Who earns more grows faster, which shows only later.
double Gains::OfGear(EquipType type)
{
    const double gain = EquipUtils::GetGainInReach(type);
    if (type != EquipType::Wallet && type != EquipType::Bell)
        return gain;
    const bool isAskedFor = type == EquipType::Bell && GuideQuestUtils::IsAskedFor(GuideQuestType::levelUp); // it brings experience
    const bool isFree = EquipUtils::FindMerged(type) || EquipUtils::IsBetterWaiting(type);
    return !isFree && gain <= 1.2 ? nothing : isAskedFor ? some : little;
}

static std::optional<Rising> FindMastery(EquipType type)
{
    using namespace EquipmentMasteryUtils;
    const Row* row = FindMetaInfo(type);
    if (!CanBuyLevel(type))
        return {};
    return Rising{ row->priceItemId, &row->priceReinforceData, 1.0 * GetReinforceLv(type), 1.0 * row->levelMax,
        { { row->statId1, &row->statReinforceData1 }, { row->statId2, &row->statReinforceData2 } } };
}
static std::optional<Rising> FindMastery(TacticsType type)
{
    using namespace TacticsMasteryUtils;
    if (!CanReinforce(type))
        return {};
    const Row* row = GetFirstMetaInfo(type);
    Rising mastery{ row->priceItemId, &row->priceReinforceData, 1.0 * GetReinforceLv(type), 1.0 * row->maxLevel };
    mastery.stats.assign(row->elementTypes.size(), { row->statId, &row->statReinforceData }); // once for each
    return mastery;
}

static double GainPerBook(const std::optional<Rising>& mastery) // of the next level
{
    StatChanges stats;
    if (mastery)
        for (const auto& [stat, worth] : mastery->stats)
            stats[stat] += Grown(*worth, 1, mastery->level);
    return mastery ? (GainOf(stats) - 1) / mastery->Cost(1) : 0;
}
static ContentsOptionUtils::Plan PlanRolls(EquipType type)
{
    const MetaEquipmentInfo* worn = EquipUtils::GetCurrentEquipInfo(type);
    return worn ? ContentsOptionUtils::PlanRolls(OptionOwner(*worn)) : ContentsOptionUtils::Plan();
}
double Gains::RollGear(const GuideStep& step) { return PlanRolls(*EnumFromName<EquipType>(step.tab)).gain; }

namespace {
struct BestUse { // of a book, until he has others or another strength
    double books = -1, strength = 0, gain = 0;
};
}
static double GainOfBestBook(Name book)
{
    const double books = ItemUtils::GetItemAmount(book), strength = PlayerStatUtils::CompareCombatPoint(nullptr, nullptr);
    BestUse& known = State<BestUse>();
    if (books == known.books && strength == known.strength)
        return known.gain;
    known = { books, strength };
    for (const auto& [name, type] : EnumValues<EquipType>())
        known.gain = std::max({ known.gain, GainPerBook(FindMastery(type)), EquipUtils::FindToRoll(type) ? PlanRolls(type).GainForPrice() : 0 });
    for (const auto& [name, type] : EnumValues<TacticsType>())
        known.gain = std::max(known.gain, GainPerBook(FindMastery(type)));
    return known.gain;
}

// The same books serve all masteries, and new options of gear: they go where they help most.
template<class Type>
static double GainOfMastery(const GuideStep& step)
{
    constexpr double nearly = 0.7;
    const auto mastery = FindMastery(*EnumFromName<Type>(step.tab));
    return mastery && GainPerBook(mastery) >= nearly * GainOfBestBook(mastery->priceId) ? GainOfRaising({ *mastery }) : nothing;
}
double Gains::MasterGear(const GuideStep& step) { return GainOfMastery<EquipType>(step); }
double Gains::MasterPieces(const GuideStep& step) { return GainOfMastery<TacticsType>(step); }

// Each part is worth a seventh more as soon as anything is worn there.
static double GainOfNewArtifacts(int count)
{
    constexpr int many = 10, few = 3; // one of many is likely to be better than the worn ones
    const auto free = std::ranges::count(std::views::iota(0, ArtifactUtils::EQUIP_ARTIFACT_SLOT_COUNT), nullptr, &ArtifactUtils::GetEquipped);
    return count > 0 ? std::max(count >= many ? some : count >= few ? little : nothing, std::pow(1.14, std::min<double>(count, free))) : nothing;
}
double Gains::MakeArtifacts(const GuideStep&) { return GainOfNewArtifacts(ArtifactUtils::GetMakeableCount()); }
double Gains::WearArtifacts(const GuideStep&)
{
    constexpr int few = 5; // one by one he would be led to and fro
    const int made = ArtifactUtils::GetCompletedMakeCount();
    const double gain = GainOfNewArtifacts(made);
    const bool isTime = ArtifactUtils::GetReservedMakeCount() == 0 || (gain > little && made >= few);
    return std::max(ArtifactUtils::GetGainOfBest(), isTime ? gain : nothing);
}
double Gains::TakeArtifactsApart(const GuideStep&) // which raises the worn ones
{
    const std::size_t many = PopupManager::Instance()->IsOnPopup("ArtifactInventoryPopup") ? 1 : 20;
    return ArtifactUtils::GetUnwornArtifacts().size() >= many ? little : nothing;
}

double Gains::RaiseArtifacts(const GuideStep&) // that he wears, by a level each in turn as long as there are shards
{
    using namespace ArtifactUtils;
    double shards = ItemUtils::GetItemAmount(ItemUtils::ITEM_ID_ARTIFACT_SHARD);
    std::array<int, EQUIP_ARTIFACT_SLOT_COUNT> raised{};
    for (bool isAny = true; std::exchange(isAny, false);)
        for (int part = 0; part < EQUIP_ARTIFACT_SLOT_COUNT; part++)
            if (const double price = GetLevelUpPrice(part, raised[part]); price <= shards && GetEquipped(part) && CanLevelUpArtifactPart(part, raised[part])) {
                shards -= price;
                raised[part]++;
                isAny = true;
            }
    StatChanges stats;
    for (int part = 0; part < EQUIP_ARTIFACT_SLOT_COUNT; part++)
        if (raised[part]) {
            for (const auto& [stat, value] : ComputeStatInfos(*GetEquipped(part), raised[part]))
                stats[stat] += value;
            for (const auto& [stat, value] : GetEquipped(part)->statInfoDic)
                stats[stat] -= value;
        }
    return GainOf(stats);
}

// --- tactics ----------------------------------------------------------------------------------------------------------

static int Preset() { return PlayerUtils::GetCurrentStagePresetId(); }

// What worn pieces do beside his own blows isn't in his combat points.
double Gains::OfStrikes(double more)
{
    double all = PlayerStatUtils::GetWorthOfStrikes(1, AttackMethod::NormalAttack);
    TacticsKinds::ForEach([&](TacticsType, auto kind) {
        for (const MetaTacticsInfo* worn : kind()->Worn(Preset()))
            all += worn->role == TacticsRole::Strikes ? kind()->GetWorth(*worn) : 0;
    });
    return 1 + std::max(more, 0.0) / all;
}

static const CollectedPieces& RulesOf(const GuideStep& step)
{
    const auto kind = TacticsKinds::At(*EnumFromName<TacticsType>(step.tab));
    return kind ? static_cast<const CollectedPieces&>(*kind()) : SteleUtils;
}

double Gains::TakeAlong(const GuideStep& step)
{
    const CollectedPieces& pieces = RulesOf(step);
    const CollectedPieces::Rows chosen = pieces.Chosen(Preset()), worn = pieces.Worn(Preset());
    double more = 0;
    int rarest = 0; // that he has just won
    for (const MetaTacticsInfo* row : chosen)
        if (!pieces.IsEquipped(row, Preset())) {
            more += pieces.GetWorth(*row);
            rarest = std::max(rarest, row->rarityType);
        }
    for (const MetaTacticsInfo* row : worn)
        more -= std::ranges::find(chosen, row) == chosen.end() ? pieces.GetWorth(*row) : 0;
    const bool isAnyPlaceFree = chosen.size() > worn.size(); // nobody leaves one empty
    const bool isLeap = isAnyPlaceFree || rarest >= static_cast<int>(RarityType::Myth);
    return std::max(OfStrikes(more), isLeap ? Ways::leap : rarest >= static_cast<int>(RarityType::Hero) ? much : nothing);
}

double Gains::WearSteles(const GuideStep&)
{
    const bool isPlaceFree = SteleUtils.GetCanEquipIndex(Preset()) >= 0 && SteleUtils.IsBetterWaiting(Preset());
    return std::max(SteleUtils.GetGainOfAutoEquip(Preset()), isPlaceFree ? Ways::leap : nothing);
}

static std::pair<double, const ReinforceData*> StrikesBy(const ReinforceData& effect, double level, const CollectedPieces& pieces, const MetaTacticsInfo& row)
{
    const double present = effect.GetValue(level);
    return { present > 0 && pieces.IsEquipped(&row, Preset()) ? pieces.GetWorth(row) / present : 0, &effect };
}

double Gains::Awaken(const GuideStep& step) // the others get more levels, and count for the builds
{
    const CollectedPieces& rules = RulesOf(step);
    std::vector<Rising> pieces;
    for (const MetaTacticsInfo* row : rules.Worn(Preset())) {
        const double level = rules.GetAwakeLevel(row->id);
        pieces.push_back({ row->dataId, &row->requireAwakeAmount, level, 1.0 * row->maxAwakenLevel, {}, StrikesBy(row->awakeParams[0], level, rules, *row) });
    }
    const bool hasTime = Ways::IsOn(step) || !GuideQuestUtils::AreQuestsClose();
    return std::max(GainOfRaising(std::move(pieces)), hasTime && rules.CanAnyAwakeLevelUp() ? little : nothing);
}

double Gains::Fuse(const GuideStep& step) { return TacticsKinds::At(*EnumFromName<TacticsType>(step.tab))()->FindToFuse() ? Ways::leap : nothing; }
double Gains::TakeSparesApart(const GuideStep& step) { return TacticsKinds::At(*EnumFromName<TacticsType>(step.tab))()->HasSpares() ? little : nothing; }

double Gains::RaisePieces(const GuideStep& step) // also those that he doesn't wear: they help by being owned
{
    const CollectedPieces& rules = RulesOf(step);
    const MetaTacticsInfo* pointed = rules.FindToRaise(Preset());
    std::vector<Rising> pieces, alone; // alone: all for the one that the pointer means
    for (const MetaTacticsInfo* row : rules.All())
        if (rules.CanLevelUp(row) == TacticsCheck::Allowed) {
            const double level = rules.GetLevel(row->id);
            pieces.push_back({ row->levelUpPriceId, &row->levelUpPriceReinforceData, level, rules.GetMaxLevel(row),
                { { row->ownStatId01, &row->ownParam01 }, { row->ownStatId02, &row->ownParam02 } }, StrikesBy(row->levelParams[0], level, rules, *row) });
            if (row == pointed)
                alone = { pieces.back() };
        }
    return std::max(GainOfRaising(std::move(pieces)), GainOfRaising(std::move(alone)));
}

// Those that can be had now. Some bring gold or experience.
static double GainOfBlessings(const auto& rows, auto canHave, auto getValue)
{
    StatChanges stats;
    for (const auto* row : rows)
        if (canHave(row))
            stats[row->statId] += getValue(row);
    return stats.empty() ? nothing : std::max(GainOf(stats), little);
}
double Gains::WatchAdverts(const GuideStep&) { return GainOfBlessings(MetaInfoManager::metaAdBuffInfos, AdBuffUtils::IsMissed, AdBuffUtils::GetBuffValue); }
double Gains::PlayDrums(const GuideStep&)
{
    return GainOfBlessings(
        MetaInfoManager::metaGuildBuffInfos, [](const auto* row) { return GuildBuffUtils::CanPlay(*row); },
        [](const auto* row) { return GuildBuffUtils::ComputeStatValue(*row); });
}

double Gains::TakeFort(const GuideStep&)
{
    const MetaContentsConquestInfo* fort = ConquestUtils::FindFreeFort();
    return fort ? std::max(GainOf({ ConquestUtils::GetBuff(fort->nodeId) }), some) : nothing; // it also brings medals each day
}

namespace {
struct Refused {
    bool isGuardian = false;
};
}
void Gains::RefuseGuardian() { State<Refused>().isGuardian = true; }

double Gains::CallGuardian(const GuideStep&)
{
    using namespace GuardianUtils;
    const Row *worn = GetEquipMetaInfo(Preset()), *next = FindToCall(Preset());
    if (next && (IsContracted(next->id) || !State<Refused>().isGuardian))
        return std::max(OfStrikes(GetWorth(*next) - (worn ? GetWorth(*worn) : 0)), little);
    return CanLevelUp(worn) == Check::Allowed ? little : nothing;
}

double Gains::BlessGuardian(const GuideStep&)
{
    const MetaGuardianStatInfo* row = GuardianUtils::GetEquipGuardianId(Preset()) >= 0 ? GuardianStatUtils::FindToBless() : nullptr;
    const bool isRefused = row && State<Refused>().isGuardian && !GuardianUtils::IsContracted(GuardianUtils::FindMetaInfo(row->guardianDataId)->id);
    return !row || isRefused
             ? nothing
             : GainOfRaising({ { row->priceId, &row->priceReinforceData, GuardianStatUtils::GetStatLevel(*row), GuardianStatUtils::GetMaxLevel(*row),
                   { { row->statId, &row->statReinforceData } } } });
}

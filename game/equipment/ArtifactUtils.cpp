/*
 * Keeps the player's artifacts and what is worn in each part, and works out what they are worth.
 * Owned is the shared state. A server row becomes an artifact, ComputeStatInfos fills its
 * statInfoDic, and RefreshCombatPoints turns that into cachedCombatPoint, which the comparisons
 * and red dots read; after a change these steps must run in that order. Requests wait for the
 * server's answer before they touch Owned, and tell the listeners afterwards.
 */
#include "equipment/ArtifactUtils.h"
#include "data/ArtifactRules.h"
#include "data/EquipmentTables.h"
#include "data/ItemTables.h"
#include "displays/ToastPopupWithImage.h"
#include "engine/FirstOf.h"
#include "framework/ConfirmPopup.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/RedDotUtils.h"
#include "growth/PromotionMissionUtils.h"
#include "network/GrowthRequests.h"
#include "network/NetworkAPI.h"
#include "player/ContentsLockUtils.h"
#include "player/Deeds.h"
#include "player/ItemUtils.h"
#include "player/QuestGoals.h"
#include "player/RewardUtils.h"
#include "player/ServerSaveUtils.h"
#include "quests/GuideQuestUtils.h"
#include "start/LoadingLayer.h"
#include <algorithm>
#include <functional>
#include <numeric>
#include <unordered_set>

using namespace ArtifactUtils;
using Artifact = ServerArtifactInfo;
using enum GuideQuestType;
using enum PromotionMissionType;

static const Name shards = ItemUtils::ITEM_ID_ARTIFACT_SHARD, charm = ItemUtils::ITEM_ID_ALTER_LEVEL_CHANGE_TICKET;
static constexpr const char* saveReason = "Artifact";

SERVER_TABLE(ArtifactLevelInfoManager)

Json ArtifactLevelInfoManager::GetServerDatas()
{
    // The row is marked as changed, and created if need be, before the base class gathers the
    // data.
    FindOrAdd().isChangedValue = true;
    return ServerManager::GetServerDatas();
}

// --- who else asks ----------------------------------------------------------------------------------------------------

namespace {
// Worn artifacts are kept by uid, not by pointer, so an entry whose artifact is gone is simply not
// found and cannot dangle.
struct Owned {
    Artifacts all;
    std::vector<std::int64_t> worn = std::vector<std::int64_t>(EQUIP_ARTIFACT_SLOT_COUNT, -1); // by part; -1: nothing
};

bool IsPart(int part) { return part >= 0 && part < EQUIP_ARTIFACT_SLOT_COUNT; }

// A part outside 0 to 6 is ignored, so a row with part 7 or an artifact with part -1 changes
// nothing. Nobody is told here; callers do that once all parts are set.
void Wear(int part, std::int64_t uid)
{
    if (IsPart(part))
        State<Owned>().worn[part] = uid;
}

// What the server keeps of the player's artifacts.
void Init(const Json& returnValue)
{
    // Everything is replaced, which destroys the former artifacts: pointers to them must not be
    // kept across a load.
    State<Owned>() = {};
    for (const Json& row : returnValue["artifactInfos"].Items())
        AddArtifact(row);
    for (const Json& row : returnValue["artifactEquipInfo"].Items())
        Wear(static_cast<int>(row["part"].Integer()), row["artifact_uid"].Integer());
}

void RefreshStatInfo(Artifact& artifact)
{
    // Cleared first, then summed, because the main stat and a sub stat may be the same: 5 and 3 of
    // one stat become 8. Without the clearing a second run would double them.
    artifact.statInfoDic.clear();
    for (const auto& [stat, value] : ComputeStatInfos(artifact))
        artifact.statInfoDic[stat] += value;
}
// Passes over artifacts that still wait to be collected; RequestTakeArtifacts computes theirs when
// they are taken.
void RefreshStatInfos(int part = -1) // -1: of all
{
    for (const auto& [uid, artifact] : ServerArtifactInfos())
        if (artifact->isTaken && (part < 0 || artifact->part == part))
            RefreshStatInfo(*artifact);
}

// These entries hook the functions of this file into tables that others run through: loading,
// stats, red dots, item changes, quests and promotion missions. A function that seems to have no
// caller here may be reached through them.
const AllDataReaders::Fill reader{ AllDataReader::Artifacts, &Init };
const TableSteps::Fill stats{ TableStep::ArtifactStats, +[] { RefreshStatInfos(); } };
const StatSources::Fill source{ StatStep::Artifacts, &ApplyEquipValuesToPlayerStat };
const RedDotSources::Fill redDots{ RedDotSource::Artifacts, &RefreshCombatPoints };
const ItemWatchers::Fill prices{ ItemWatcher::Artifacts,
    +[](Name dataId, double) {
        // Only tickets and shards decide what can be made or raised, so a change of another item
        // needs no refresh.
        if (dataId != ItemUtils::ITEM_ID_ARTIFACT_SUMMON_TICKET && dataId != shards)
            return;
        RefreshRedDots();
        EventUtils::TriggerEventListener(EventName::RefreshArtifact);
    } };
const QuestGoals::Fill goals[] = { { summon_artifact, &CountedSinceQuest }, { levelUp_artifact, &CountedSinceQuest },
    { disassemble_artifact, &CountedSinceQuest } };
const PromotionMeasures::Fill measure{ artifact_level_sum, +[]() -> double { return ComputeEquipLevelSum(); } };
}

// --- what the player has ----------------------------------------------------------------------------------------------

const Artifacts& ArtifactUtils::ServerArtifactInfos() { return State<Owned>().all; }

Artifact& ArtifactUtils::AddArtifact(const Json& row)
{
    auto artifact = std::make_unique<Artifact>();
    ForEachField(*artifact, [&](std::string_view column, auto& field) { RecordField::Read(row, column, field); });
    const MetaArtifactInfo* info = FindMetaArtifactInfo(artifact->artifactId);
    if (!info)
        Log::Error("[ArtifactUtils] There is no such artifact: " + row.Text());
    // The part comes from the table, not from the server's row. An unknown artifact is kept with
    // part -1, which IsPart refuses, so it is neither worn nor listed among the unworn ones.
    artifact->part = info ? info->part : -1;
    // The uid can still be read for the key, since std::move is only a cast and the pointer is
    // handed over by the assignment itself. A second row with the same uid replaces the first and
    // destroys it.
    return *(State<Owned>().all[artifact->uid] = std::move(artifact));
}

Artifact* ArtifactUtils::GetEquipped(int part)
{
    // Null for a part out of range, for an empty one, and for a uid that is no longer among the
    // artifacts.
    const auto* found = IsPart(part) ? ServerArtifactInfos().Find(State<Owned>().worn[part]) : nullptr;
    return found ? found->get() : nullptr;
}
// Comparing addresses is enough, because there is one object for each uid. The reference must be
// to the stored artifact; a copy would count as not worn.
bool ArtifactUtils::isEquiped(const Artifact& artifact) { return GetEquipped(artifact.part) == &artifact; }

ArtifactList ArtifactUtils::GetUnwornArtifacts()
{
    ArtifactList list;
    for (const auto& [uid, artifact] : ServerArtifactInfos())
        if (artifact->isTaken && IsPart(artifact->part) && !isEquiped(*artifact))
            list.push_back(artifact.get());
    return list;
}

static ArtifactList GetMade()
{
    ArtifactList made;
    for (const auto& [uid, artifact] : ServerArtifactInfos())
        if (!artifact->isTaken)
            made.push_back(artifact.get());
    return made;
}
int ArtifactUtils::GetCompletedMakeCount() { return static_cast<int>(GetMade().size()); }
bool ArtifactUtils::IsAnyToComeApart()
{
    return !GetUnwornArtifacts().empty() || GetCompletedMakeCount() > 0 || ItemUtils::HasItem(ItemUtils::ITEM_ID_ARTIFACT_SUMMON_TICKET);
}
Artifact* ArtifactUtils::GetHeightestRarityNotTakeServerArtifactInfo()
{
    const ArtifactList made = GetMade();
    const auto best = std::ranges::max_element(made, std::ranges::less_equal{}, &Artifact::rarity); // of equal ones the last
    return best == made.end() ? nullptr : *best;
}

const MetaArtifactInfo* ArtifactUtils::FindMetaArtifactInfo(int id) { return FirstOf(MetaInfoManager::metaArtifactInfos, id, &MetaArtifactInfo::id); }
const MetaArtifactInfo* ArtifactUtils::FindMetaArtifactInfoWith(int part) { return FirstOf(MetaInfoManager::metaArtifactInfos, part, &MetaArtifactInfo::part); }

Name ArtifactUtils::GetArtifactImgPath(const MetaArtifactInfo* row, int tier)
{
    if (!row || row->imgPaths.empty())
        return {};
    // A tier without a picture of its own, negative or past the end, falls back to the first one.
    return row->imgPaths[tier >= 0 && tier < static_cast<int>(row->imgPaths.size()) ? tier : 0];
}
Name ArtifactUtils::GetArtifactImgPath(const Artifact& artifact)
{
    return GetArtifactImgPath(FindMetaArtifactInfo(artifact.artifactId), ArtifactRarity{ artifact.rarity }.Tier());
}

std::string ArtifactUtils::GetRarityText(ArtifactRarity rarity)
{
    const MetaItemRarityInfo* row = ItemRarityUtils::FindMetaItemRarity(RarityGroup::Basic, rarity.Shown());
    const MetaItemGradeInfo* grade = ItemRarityUtils::FindMetaGradeInfo(rarity.Grade());
    return (row ? Text(row->rarityNameId) : "") + (grade ? " " + Text(grade->localId) : "");
}

// --- what they bring --------------------------------------------------------------------------------------------------

std::vector<StatValue> ArtifactUtils::ComputeStatInfos(const Artifact& artifact, int raised)
{
    std::vector<StatValue> values;
    // Adds the first row that fits, or nothing if none does. The value at the part's level is
    // multiplied by the power for the artifact's rarity: 10 at that level with a power of 1.5
    // gives 15. A rarity outside the list counts as 1.
    const auto add = [&, level = ComputeEquipLevel(artifact.part) + raised](auto isIt) {
        const MetaArtifactStatInfo* row = FirstOf(MetaInfoManager::metaArtifactStatInfos, [&](const MetaArtifactStatInfo* each) { return isIt(*each); });
        if (!row)
            return;
        const auto& powers = row->tierPowers;
        const bool hasPower = artifact.rarity >= 0 && artifact.rarity < static_cast<int>(powers.size());
        values.push_back({ row->statId, row->valueReinforce.GetValue(level) * (hasPower ? powers[artifact.rarity] : 1) });
    };
    add([&](const MetaArtifactStatInfo& row) { return row.statType == "Main" && row.part == artifact.part; });
    // A negative id stands for an empty sub stat and is left out.
    for (const int id : { artifact.sub_stat_id_0, artifact.sub_stat_id_1, artifact.sub_stat_id_2 })
        if (id >= 0)
            add([&](const MetaArtifactStatInfo& row) { return row.id == id; });
    return values;
}

void ArtifactUtils::ApplyEquipValuesToPlayerStat()
{
    // Reads the stored statInfoDic and does not compute it anew, so RefreshStatInfo must have run
    // since the last change of level.
    for (int part = 0; part < EQUIP_ARTIFACT_SLOT_COUNT; part++)
        if (const Artifact* worn = GetEquipped(part))
            for (const auto& [stat, value] : worn->statInfoDic)
                PlayerStatUtils::AddStat(stat, value);
}

void ArtifactUtils::RefreshCombatPoints()
{
    PlayerStatUtils::SetTotalStatsDirty(); // they may still count what was worn before
    for (const auto& [uid, artifact] : ServerArtifactInfos())
        if (artifact->isTaken) {
            // The points are the hero's whole strength with this artifact in place of the worn one
            // of its part, not the artifact's own share. They therefore go stale for all artifacts
            // as soon as anything else about the hero changes.
            const Artifact* worn = GetEquipped(artifact->part);
            artifact->cachedCombatPoint = PlayerStatUtils::CompareCombatPoint(&artifact->statInfoDic, worn ? &worn->statInfoDic : nullptr);
        }
    RefreshRedDots();
}

int ArtifactUtils::CompareEquippedCombatPoint(const Artifact& artifact)
{
    const Artifact* worn = GetEquipped(artifact.part);
    // An empty part makes any artifact better. If a uid is entered but its artifact can't be
    // found, the answer is 0, so nothing is recommended on incomplete data.
    if (!worn)
        return IsPart(artifact.part) && State<Owned>().worn[artifact.part] < 0 ? 1 : 0;
    return artifact.cachedCombatPoint > worn->cachedCombatPoint ? 1 : artifact.cachedCombatPoint < worn->cachedCombatPoint ? -1 : 0;
}
bool ArtifactUtils::HasBoostArtifact()
{
    return std::ranges::any_of(GetUnwornArtifacts(), [](const Artifact* artifact) { return CompareEquippedCombatPoint(*artifact) > 0; });
}

double ArtifactUtils::GetGainOfBest()
{
    // With nothing added or removed this is the hero's present strength, the base for the ratios
    // below.
    const double present = PlayerStatUtils::CompareCombatPoint(nullptr, nullptr);
    std::array<double, EQUIP_ARTIFACT_SLOT_COUNT> gains;
    gains.fill(1);
    for (const Artifact* artifact : GetUnwornArtifacts())
        if (CompareEquippedCombatPoint(*artifact) > 0) {
            // Each part keeps its best ratio and starts at 1, so parts without a better artifact
            // don't count. With a present strength of 1000, one that reaches 1100 and one of
            // another part that reaches 1200 give 1.1 * 1.2 = 1.32. Parts are taken as
            // independent, which makes this an estimate.
            double& gain = gains[static_cast<std::size_t>(artifact->part)];
            gain = std::max(gain, artifact->cachedCombatPoint / present);
        }
    return std::accumulate(gains.begin(), gains.end(), 1.0, std::multiplies());
}

// Two that help alone may be worse together, and one that doesn't may help beside another. So each is tried in its place until none of them
// makes the whole stronger.
ArtifactList ArtifactUtils::GetBoostArtifacts()
{
    if (!HasBoostArtifact())
        return {};
    using Chosen = std::array<Artifact*, EQUIP_ARTIFACT_SLOT_COUNT>;
    const auto add = [](PlayerStatUtils::StatChanges& sum, const Chosen& artifacts) {
        for (const Artifact* artifact : artifacts)
            if (artifact)
                for (const auto& [stat, value] : artifact->statInfoDic)
                    sum[stat] += value;
    };
    // The worn ones join the candidates, so a later pass can put one back when it fits better
    // beside the new choices.
    ArtifactList all = GetUnwornArtifacts();
    Chosen worn{};
    for (int part = 0; part < EQUIP_ARTIFACT_SLOT_COUNT; part++)
        if (Artifact* present = GetEquipped(part)) {
            worn[static_cast<std::size_t>(part)] = present;
            all.push_back(present);
        }
    // The strongest come first, so the first pass already starts from the likeliest choices. The
    // sort is stable, which keeps equal ones in their order and the result repeatable.
    std::ranges::stable_sort(all, std::greater(), &Artifact::cachedCombatPoint);
    // Every try takes off all that is worn and puts on the whole chosen set. This sum is therefore
    // the same throughout and needs computing only once.
    PlayerStatUtils::StatChanges removed;
    add(removed, worn);

    Chosen best = worn;
    double strength = PlayerStatUtils::CompareCombatPoint(nullptr, nullptr);
    // The exchange clears the flag before each pass, and another pass follows only if the last one
    // found something. It must end: strength rises with each change, and there are only so many
    // combinations.
    for (bool isStronger = true; std::exchange(isStronger, false);)
        for (Artifact* artifact : all) {
            Chosen next = best;
            next[static_cast<std::size_t>(artifact->part)] = artifact;
            PlayerStatUtils::StatChanges added;
            add(added, next);
            // An artifact that is already chosen changes nothing; it gets 0 and saves the costly
            // comparison.
            if (const double reached = next == best ? 0 : PlayerStatUtils::CompareCombatPoint(&added, &removed); reached > strength) {
                best = next;
                strength = reached;
                isStronger = true;
            }
        }
    ArtifactList found;
    // Only the parts that change are returned. One that ended with the artifact it already wore
    // needs no request.
    std::ranges::copy_if(
        best, std::back_inserter(found), [&](const Artifact* artifact) { return artifact && artifact != worn[static_cast<std::size_t>(artifact->part)]; });
    return found;
}

// --- the parts --------------------------------------------------------------------------------------------------------

static Saved<int>& LevelOf(int part) { return *ArtifactLevelInfoManager::Instance()->FindOrAdd().PartLevels()[part]; }

// The check comes first because LevelOf indexes without one; other code must not call LevelOf with
// a part it hasn't checked.
int ArtifactUtils::ComputeEquipLevel(int part) { return IsPart(part) ? LevelOf(part).Get() : -1; }
int ArtifactUtils::ComputeEquipLevelSum()
{
    int sum = 0;
    for (int part = 0; part < EQUIP_ARTIFACT_SLOT_COUNT; part++)
        sum += ComputeEquipLevel(part);
    return sum;
}
double ArtifactUtils::GetLevelUpPrice(int part, int raised)
{
    const MetaArtifactInfo* row = FindMetaArtifactInfoWith(part);
    // The price is read at the level the step starts from: a part at level 10 with `raised` 2 asks
    // for the price at 12. An unknown part costs 0, so callers check the part separately.
    return row ? row->levelUpPriceData.GetValue(ComputeEquipLevel(part) + raised) : 0;
}
bool ArtifactUtils::CanLevelUpArtifactPart(int part, int raised)
{
    // Strictly below the maximum, since the step leads one level higher: with a maximum of 50,
    // level 49 can still be raised and 50 can't.
    const int level = ComputeEquipLevel(part) + raised;
    return FindMetaArtifactInfoWith(part) && level >= 0 && level < ComputeMaxEquipLevel() && ItemUtils::HasItem(shards, GetLevelUpPrice(part, raised));
}

bool ArtifactUtils::AddLevelUpArtifactPart(int part, bool isRefreshStat)
{
    // All checks come before the first change, so a refusal costs nothing. An unknown part fails
    // silently; the other two refusals tell the player why.
    if (!FindMetaArtifactInfoWith(part))
        return false;
    if (ComputeEquipLevel(part) < 0 || ComputeEquipLevel(part) >= ComputeMaxEquipLevel())
        return ToastPopup::CreatePopup("artifact_maxLevelMsg", { ToastPlace::overArtifacts }).Forget(), false;
    // Must be read before the level rises, or the player would pay for the following step.
    const double price = GetLevelUpPrice(part);
    if (!ItemUtils::HasItem(shards, price))
        return ToastPopupWithImage::CreatePopupWithLackMsg(shards, { ToastPlace::overArtifacts }).Forget(), false;
    ItemUtils::AddItemWithEvent(shards, -price);
    ++LevelOf(part);
    Deeds::Report(Deed::LevelRaised, "artifact");
    // Only artifacts of this part depend on its level, so the others keep their stats.
    RefreshStatInfos(part);
    RefreshRedDots();
    EventUtils::TriggerEventListener(EventName::RefreshArtifact);
    if (isRefreshStat)
        TriggerRefreshStatAfterLevelUp();
    return true;
}
void ArtifactUtils::TriggerRefreshStatAfterLevelUp() { EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat); }

// What is worn brings something else.
static void TellWorn()
{
    RefreshCombatPoints(); // who hears of it asks at once what would be better still
    EventUtils::TriggerEventListener(EventName::RefreshArtifact);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
}

void ArtifactUtils::ChangeArtifactPartLevel(int part_1, int part_2)
{
    if (!ItemUtils::HasItem(charm))
        return ToastPopupWithImage::CreatePopupWithLackMsg(charm).Forget();
    if (part_1 == part_2 || !FindMetaArtifactInfoWith(part_1) || !FindMetaArtifactInfoWith(part_2))
        return;
    // Swapping equal levels would use up a charm for nothing.
    if (ComputeEquipLevel(part_1) == ComputeEquipLevel(part_2))
        return ToastPopup::CreatePopup("levelChange_same").Forget();
    ItemUtils::AddItemWithEvent(charm, -1);
    // Copied as a plain number, because the next line overwrites this part's level. Levels 12 and
    // 30 become 30 and 12.
    const int level = LevelOf(part_1);
    LevelOf(part_1) = LevelOf(part_2).Get();
    LevelOf(part_2) = level;
    // Both parts need new stats before TellWorn, which compares strengths by them.
    RefreshStatInfos(part_1);
    RefreshStatInfos(part_2);
    TellWorn();
    ServerSaveUtils::UpdateServerInfos(saveReason);
    ToastPopup::CreatePopup("levelChange_success", { .isDone = true }).Forget();
}

// --- collecting and wearing -------------------------------------------------------------------------------------------

static std::vector<std::int64_t> UidsOf(const ArtifactList& artifacts)
{
    std::vector<std::int64_t> uids;
    for (const Artifact* artifact : artifacts)
        uids.push_back(artifact->uid);
    return uids;
}
// Those that are still there.
static ArtifactList Find(const std::vector<std::int64_t>& uids)
{
    ArtifactList found;
    for (const std::int64_t uid : uids)
        if (const auto* artifact = ServerArtifactInfos().Find(uid))
            found.push_back(artifact->get());
    return found;
}

Task<> ArtifactUtils::RequestTakeArtifacts(OnTaken callback)
{
    // The uids, not the pointers, are held across the wait, during which artifacts may be replaced
    // or removed. Find then gives those that are still there.
    const std::vector<std::int64_t> uids = UidsOf(GetMade());
    if (uids.empty()) {
        ToastPopup::CreatePopup("equip_disassemble_haveNone", { ToastPlace::overMaker }).Forget();
        co_return callback(false, {});
    }
    if (!co_await NetworkAPI::TakeArtifacts(uids))
        co_return callback(false, {});
    const ArtifactList taken = Find(uids);
    for (Artifact* artifact : taken) {
        // These had no stats so far, as RefreshStatInfos skips uncollected ones. Without this step
        // they would be compared as if they brought nothing.
        RefreshStatInfo(*artifact);
        artifact->isTaken = true;
    }
    // The callback sees the artifacts as collected and with stats, but runs before
    // RefreshCombatPoints, so their cachedCombatPoint is not yet current in it.
    callback(true, taken);
    RefreshCombatPoints();
    EventUtils::TriggerEventListener(EventName::RefreshArtifact);
}

static void PutOn(const std::vector<int>& parts, const std::vector<std::int64_t>& uids)
{
    // The two lists run side by side: the uid at a position goes to the part at the same position,
    // and both must be of equal length. What was worn there before becomes unworn merely by being
    // overwritten. The others are told once, after the last part.
    for (std::size_t i = 0; i < parts.size(); i++)
        Wear(parts[i], uids[i]);
    TellWorn();
    GuideQuestUtils::CheckGuideQuestException(); // one asks for a spare one
}

Task<> ArtifactUtils::RequestEquipArtifact(int part, std::int64_t uid, OnDone callback)
{
    const bool isWorn = co_await NetworkAPI::EquipArtifact(part, uid);
    if (isWorn)
        PutOn({ part }, { uid });
    callback(isWorn);
}

Task<> ArtifactUtils::RequestEquipArtifacts(ArtifactList artifacts)
{
    if (artifacts.empty()) {
        ToastPopup::CreatePopup("artifact_auto_fail", { ToastPlace::overArtifacts }).Forget();
        co_return;
    }
    // Parts and uids are copied out before the wait, and PutOn uses just these, so no artifact
    // pointer is needed once the server has answered.
    std::vector<int> parts;
    for (const Artifact* artifact : artifacts)
        parts.push_back(artifact->part);
    const std::vector<std::int64_t> uids = UidsOf(artifacts);
    if (co_await NetworkAPI::EquipArtifacts(parts, uids))
        PutOn(parts, uids);
}

// --- taking apart -----------------------------------------------------------------------------------------------------

double ArtifactUtils::GetDisassembleAddItemAmount(const Artifact& artifact) { return ArtifactRules::ComputeShards(artifact.artifactId, artifact.rarity); }

// The server has stored the shards with their end; here both change in one step, too.
static void TakeApart(const std::vector<std::int64_t>& uids, double gain)
{
    const std::unordered_set<std::int64_t> gone(uids.begin(), uids.end());
    Artifacts left;
    // Only the owning pointers move to the new map, so the artifacts that stay keep their
    // addresses. The others are destroyed when the old map is replaced, and pointers to them, also
    // in lists held elsewhere, are invalid from then on.
    for (auto& [uid, artifact] : State<Owned>().all)
        if (!gone.contains(uid))
            left[uid] = std::move(artifact);
    State<Owned>().all = std::move(left);
    RewardUtils::Give({ { shards, gain } }, saveReason, { .depthTag = UIUtils::DEPTH_50 });
    Deeds::Report(Deed::ArtifactTakenApart, {}, static_cast<double>(uids.size()));
    EventUtils::TriggerEventListener(EventName::RefreshArtifact);
    RefreshRedDots();
}

Task<> ArtifactUtils::RequestDisassembleArtifact(std::int64_t uid, OnDone callback)
{
    const ArtifactList found = Find({ uid });
    if (found.empty())
        co_return;
    // Worked out before the request, because TakeApart destroys the artifact it is read from.
    const double gain = GetDisassembleAddItemAmount(*found.front());
    // The request carries the new total, not the gain: with 500 shards and a gain of 30 it sends
    // 530.
    const bool isDone = co_await NetworkAPI::DisassembleArtifact(uid, ItemUtils::GetItemAmount(shards) + gain);
    if (isDone)
        TakeApart({ uid }, gain);
    callback(isDone);
}

// Takes the uids by value, since the task goes on after its caller has returned and a reference
// would outlive the list.
static Task<> TakeAllApart(std::vector<std::int64_t> uids)
{
    double gain = 0;
    for (const Artifact* artifact : Find(uids))
        gain += GetDisassembleAddItemAmount(*artifact);
    if (co_await NetworkAPI::DisassembleArtifacts(uids, ItemUtils::GetItemAmount(shards) + gain))
        TakeApart(uids, gain);
}

void ArtifactUtils::RequestDisassembleArtifacts(const ArtifactList& artifacts)
{
    if (artifacts.empty())
        return ToastPopup::CreatePopup("equip_disassemble_haveNone", { .place = { 0, 1100 } }).Forget();
    // Holds uids because the player may answer the popup much later, when the artifacts in the
    // list could be gone.
    const auto go = [uids = UidsOf(artifacts)] { TakeAllApart(uids).Forget(); };
    if (std::ranges::any_of(artifacts, [](const Artifact* artifact) { return CompareEquippedCombatPoint(*artifact) > 0; }))
        YNPopup::CreatePopup("HighTierArtifactDisassembleWarning", go, {}, { .uiDepth = UIUtils::DEPTH_50 }).Forget();
    else
        go();
}

// --- red dots ---------------------------------------------------------------------------------------------------------

void ArtifactUtils::RefreshRedDots_Makeable()
{
    const bool isOpen = ContentsLockUtils::CanEnterContents("Equipment_Artifact");
    RedDotUtils::ChangeValue(RedDotUtils::ARTIFACT_MAKEABLE, isOpen && CanMake(1) == MakeCheck::Allowed);
    RedDotUtils::ChangeValue(RedDotUtils::ARTIFACT_MAKE_COMPLETE, isOpen && GetCompletedMakeCount() > 0);
    if (isOpen) {
        // A part counts only while something is worn in it, because raising an empty one brings
        // nothing yet.
        bool canRaise = false;
        for (int part = 0; part < EQUIP_ARTIFACT_SLOT_COUNT; part++)
            canRaise |= GetEquipped(part) && CanLevelUpArtifactPart(part);
        RedDotUtils::ChangeValue(RedDotUtils::ARTIFACT_LEVEL_UP, canRaise);
    }
    const auto isOn = [](std::string_view dot) { return RedDotUtils::GetValue(dot); };
    // Comes last, since it reads the values set above. While the contents are locked it is off,
    // whatever the single dots say.
    RedDotUtils::ChangeValue(RedDotUtils::ARTIFACT_ANI,
        isOpen
            && (isOn(RedDotUtils::ARTIFACT_MAKEABLE) || isOn(RedDotUtils::ARTIFACT_MAKE_COMPLETE) || isOn(RedDotUtils::ARTIFACT_EQUIP)
                || isOn(RedDotUtils::ARTIFACT_LEVEL_UP)));
}
void ArtifactUtils::RefreshRedDots()
{
    // Has to be set before the call below, which reads this dot for the combined one.
    RedDotUtils::ChangeValue(RedDotUtils::ARTIFACT_EQUIP, ContentsLockUtils::CanEnterContents("Equipment_Artifact") && HasBoostArtifact());
    RefreshRedDots_Makeable();
}

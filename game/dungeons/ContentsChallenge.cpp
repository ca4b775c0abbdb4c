/*
 * Answers for each kind of dungeon what comes next, what it pays and whether it is easy, then
 * starts the fight or settles a sweep. Towers are recognised by FindTower and the abyss by its
 * element; what is left goes through the general functions of ContentsUtils. For sweeps, a table
 * gives each kind its own way to find ticket, question and rewards. FindSweep is asked anew at
 * each step, because the records may change while a window is open.
 */
#include "dungeons/ContentsChallenge.h"
#include "battle/ContentsRuns.h"
#include "battle/EnemyUtils.h"
#include "battle/StageManager.h"
#include "battle/StageUtils.h"
#include "displays/GainItemPopup.h"
#include "displays/ToastPopupWithImage.h"
#include "dungeons/ContentsSweepPopup.h"
#include "dungeons/ContentsUtils.h"
#include "engine/Format.h"
#include "events/EventCollectionMissionUtils.h"
#include "framework/LocalUtils.h"
#include "framework/ToastPopup.h"
#include "player/Deeds.h"
#include "player/ItemUtils.h"
#include "player/PlayerUtils.h"
#include "player/ServerSaveUtils.h"
#include "shop/SpecialShopUtils.h"

using enum ContentsType;

// No value means that it isn't a tower, and the functions below branch on that.
std::optional<ContentsTowerType> ContentsChallenge::FindTower(const MetaContentsInfo& contents)
{
    switch (contents.contentsType) {
    case NormalTower: return ContentsTowerType::Normal;
    case NormalTower2: return ContentsTowerType::Normal2;
    case ElementTower: return ContentsTowerUtils::GetContentsTowerTypeByContentsDataId(contents.dataId);
    default: return std::nullopt;
    }
}

int ContentsChallenge::GetNextLevel(const MetaContentsInfo& contents)
{
    if (const auto tower = FindTower(contents))
        return ContentsTowerUtils::GetCurFloor(*tower);
    // Dragon place and abyss have no level to choose here, so they get 0; the others continue from
    // their stored stage.
    return contents.contentsType == DragonPlace || contents.contentsType == Abyss ? 0 : ContentsUtils::GetContentsStage(contents.id);
}

bool ContentsChallenge::IsDone(const MetaContentsInfo& contents)
{
    // Only a tower can be done. For everything else this is false, however far the player has
    // come.
    const auto tower = FindTower(contents);
    return tower && ContentsTowerUtils::IsAllFloorCleared(*tower);
}

static const MetaContentsTowerInfo* FindNextFloor(const MetaContentsInfo& contents)
{
    const auto tower = ContentsChallenge::FindTower(contents);
    // Null both for what isn't a tower and for a floor without a row. Callers that need rewards or
    // weaknesses then fall back on the dungeon itself.
    return tower ? ContentsTowerUtils::GetMetaInfo(*tower, ContentsTowerUtils::GetCurFloor(*tower)) : nullptr;
}

// Of the road: where nobody has held him up for long.
static int GetEasyLevel()
{
    constexpr int least = 10, share = 25; // so many stages behind the highest, later on one in so many
    const int highest = StageUtils::GetCurrentStageHighLevel();
    // At stage 100 the gap is max(10, 4), so 90 is easy; at stage 500 it is 20, so 480 is. The
    // share takes over once a twenty-fifth of the highest is more than 10.
    return highest - std::max(least, highest / share);
}
static int FindEasyStage(ElementType abyss) // -1: none yet
{
    // The loop doesn't stop at the first match: the last row that fits wins, so the rows have to
    // come in rising order.
    int stage = -1;
    for (const MetaContentsAbyssInfo* row : MetaInfoManager::metaContentsAbyssInfosList.Find(abyss))
        if (row->stageLevel <= GetEasyLevel())
            stage = row->stage;
    return stage;
}

bool ContentsChallenge::IsEasy(const MetaContentsInfo& contents)
{
    constexpr int weaker = 60;   // stages by which the foes of the Cloud Tower are weaker than its floors say
    constexpr int worthARun = 3; // stages beyond this week's best
    // With 12 as this week's best, stage 15 has to be easy. Without a run this week the best is
    // -1, and stage 2 is enough.
    if (const ElementType abyss = ContentsUtils::GetElementTypeWithAbyssMetaInfo(contents); abyss != ElementType::None)
        return FindEasyStage(abyss) >= ContentsAbyssUtils::GetCurrentStage(abyss) + worthARun;
    const MetaContentsTowerInfo* floor = FindNextFloor(contents);
    constexpr int quick = 50; // stages below the road's, whose bosses are as strong: there only one element's skills strike
    // A floor of level 200 is easy once the road has reached 250. No floor left counts as easy,
    // too.
    if (contents.contentsType == ElementTower)
        return !floor || floor->stageLevel + quick <= StageUtils::GetCurrentStageHighLevel();
    // With 500 as the highest stage the limit is 480, and 540 for the NormalTower. What has no
    // floor row, such as a daily dungeon, comes out as easy here.
    return !floor || floor->stageLevel <= GetEasyLevel() + (contents.contentsType == NormalTower ? weaker : 0);
}

ItemAmounts ContentsChallenge::GetRewards(const MetaContentsInfo& contents)
{
    if (IsDone(contents))
        return {};
    // Counts from this week's stage up to the last easy one, not just to the next. If that isn't
    // further than he already is, the list is empty.
    if (const ElementType abyss = ContentsUtils::GetElementTypeWithAbyssMetaInfo(contents); abyss != ElementType::None)
        return ContentsAbyssUtils::GetRewardItemInfos(abyss, ContentsAbyssUtils::GetCurrentStage(abyss), FindEasyStage(abyss));
    const MetaContentsTowerInfo* floor = FindNextFloor(contents);
    return floor ? floor->rewardItemInfos : ContentsUtils::GetRewardItemInfos(contents, GetNextLevel(contents));
}

const std::vector<ElementType>& ContentsChallenge::GetWeaknesses(const MetaContentsInfo& contents)
{
    const MetaContentsTowerInfo* floor = FindNextFloor(contents);
    // The result refers to the list inside the floor or inside contents, so it must not outlive
    // them.
    return floor ? floor->weaknessTypes : contents.weaknessTypes;
}

// --- fights -----------------------------------------------------------------------------------------------------------

bool ContentsChallenge::Start(const MetaContentsInfo& contents, Handler<> onFadeOut)
{
    // The result is that of StartContents, so false means that no run began. When the tower is
    // done, onFadeOut is dropped without being called.
    if (!IsDone(contents))
        return StageManager::Instance()->StartContents(&contents, GetNextLevel(contents), std::move(onFadeOut));
    ToastPopup::CreatePopup("contents_tower_max_floor_clear").Forget();
    return false;
}

bool ContentsChallenge::StartFromRoad(const MetaContentsInfo& contents)
{
    if (PlayerUtils::IsOnRoad())
        return Start(contents);
    ToastPopup::CreatePopup("unableJoinDungeon").Forget();
    return false;
}

// --- sweeps -----------------------------------------------------------------------------------------------------------

namespace {
std::string NameOf(const MetaContentsInfo& contents) { return Text(contents.localId); }
std::string Question(const std::string& what) { return Format(Text("sweeping_dungeon_desc"), what); }

std::optional<ContentsChallenge::Sweep> SweepOfStage(const MetaContentsInfo& contents)
{
    const int stage = ContentsUtils::GetSweptStage(contents);
    // Stages count from 1 here, so anything less means that nothing has been beaten.
    if (stage < 1)
        return std::nullopt;
    return ContentsChallenge::Sweep{ ContentsRuns::FindTicket(contents), Question(NameOf(contents)), ContentsUtils::GetRewardItemInfos(contents, stage) };
}
std::optional<ContentsChallenge::Sweep> SweepOfAbyss(const MetaContentsInfo& contents)
{
    const ElementType element = ContentsUtils::GetElementTypeWithAbyssMetaInfo(contents);
    const int stage = ContentsAbyssUtils::GetCurrentStage(element);
    // In the abyss 0 is a stage that was beaten; only -1 stands for none.
    if (stage < 0)
        return std::nullopt;
    // A sweep pays the whole sum up to the stage again. The -1 as last stage leaves nothing to
    // take off, unlike in a real clear.
    return ContentsChallenge::Sweep{ "item_dungeon_AbyssSweep", Question(NameOf(contents)), ContentsAbyssUtils::GetRewardItemInfos(element, -1, stage) };
}
// Of the floor that is next: its lord is known by now.
std::optional<ContentsChallenge::Sweep> SweepOfElement(const MetaContentsInfo& contents)
{
    const MetaContentsTowerInfo* floor = FindNextFloor(contents);
    // At least one floor must be cleared, though the rewards come from the floor after it. Without
    // a next floor there is no sweep.
    if (!floor || ContentsTowerUtils::GetClearFloor(floor->towerType) < 1)
        return std::nullopt;
    // A floor without an enemy theme still gets its sweep, with an empty name in the question.
    const MetaEnemyThemeInfo* lord = floor->enemyThemeIds.empty() ? nullptr : EnemyUtils::FindEnemyThemeInfo(floor->enemyThemeIds.front());
    return ContentsChallenge::Sweep{ "item_dungeon_ElementTowerSweep", Format(Text("element_tower_sweep_help"), lord ? Text(lord->localId) : std::string()),
        floor->sweepItemInfos };
}
std::optional<ContentsChallenge::Sweep> SweepOfTower2(const MetaContentsInfo& contents)
{
    const int cleared = ContentsTowerUtils::GetClearFloor(ContentsTowerType::Normal2);
    // Here the sweep repeats the last cleared floor and not the next one. If that number has no
    // row, there is nothing to sweep.
    const MetaContentsTowerInfo* floor = ContentsTowerUtils::GetMetaInfo(ContentsTowerType::Normal2, cleared);
    if (!floor)
        return std::nullopt;
    return ContentsChallenge::Sweep{ ContentsRuns::FindTicket(contents), Question(NameOf(contents) + " " + Format(Text(contents.stageLocalId), cleared)),
        floor->sweepItemInfos };
}

// What differs between kinds of sweeps. A new kind needs a row in sweepKinds and a function that
// returns no value while nothing can be swept.
struct SweepKind {
    ContentsType type;
    std::optional<ContentsChallenge::Sweep> (*find)(const MetaContentsInfo& contents);
    const char* refusal; // while nothing has been beaten
    const char* saveReason;
};
// Stands in for each type that isn't in the table below, so its own type is never looked up.
constexpr SweepKind dungeonKind{ Default, SweepOfStage, "contents_element_tower_require_min_clear", "ContentsClear" };
constexpr SweepKind sweepKinds[] = {
    { Abyss, SweepOfAbyss, "abyss_sweep_no_record", "contentsAbyssSweep" },
    { ElementTower, SweepOfElement, dungeonKind.refusal, "ElementTowerSweep" },
    { NormalTower2, SweepOfTower2, dungeonKind.refusal, "BossTowerSweep" },
};
// Returns a reference to the table entry itself, not a copy: SweepContents compares addresses to
// tell dungeons from the rest.
const SweepKind& KindOf(const MetaContentsInfo& contents)
{
    const auto* kind = std::ranges::find(sweepKinds, contents.contentsType, &SweepKind::type);
    return kind == std::end(sweepKinds) ? dungeonKind : *kind;
}
}

std::optional<ContentsChallenge::Sweep> ContentsChallenge::FindSweep(const MetaContentsInfo& contents) { return KindOf(contents).find(contents); }

void ContentsChallenge::OfferSweep(const MetaContentsInfo& contents)
{
    // The record is checked before the ticket, so a player who has beaten nothing hears that first
    // and isn't sent to look for tickets.
    const auto sweep = FindSweep(contents);
    if (!sweep)
        ToastPopup::CreatePopup(KindOf(contents).refusal).Forget();
    else if (!ItemUtils::HasItem(sweep->ticket))
        ToastPopupWithImage::CreatePopupWithLackMsg(sweep->ticket).Forget();
    else
        ContentsSweepPopup::CreatePopup(contents).Forget();
}

void ContentsChallenge::SweepContents(const MetaContentsInfo& contents, Name ticket, int count)
{
    const auto sweep = FindSweep(contents);
    if (!sweep) // any more: a new week has begun in the abyss
        return ToastPopup::CreatePopup(KindOf(contents).refusal).Forget();
    // Comes before the ticket is taken, so that a sweep without rewards or with a count of zero or
    // less costs nothing.
    if (sweep->rewards.empty() || count < 1)
        return;
    if (!ItemUtils::HasItem(ticket, count))
        return ToastPopupWithImage::CreatePopupWithLackMsg(ticket).Forget();
    // One ticket pays for one run. From here on nothing returns early, so what was paid for is
    // also handed out and saved.
    ItemUtils::AddItemWithEvent(ticket, -count);
    ItemAmounts rewards;
    if (&KindOf(contents) != &dungeonKind) {
        // The list holds one run: 20 of an item and a count of 3 ask for 60 at once. What
        // AddItemWithEvent returns goes into the popup's list.
        for (const ItemAmount& reward : sweep->rewards)
            if (reward.amount > 0)
                AddAmount(rewards, { reward.itemId, ItemUtils::AddItemWithEvent(reward.itemId, reward.amount * count) });
    } else {
        const int stage = ContentsUtils::GetSweptStage(contents);
        // Dungeons go through the same processing as a clear, with the count passed along. That is
        // why no reward is added here, and why the sweep is then reported as cleared runs.
        rewards = contents.contentsType == EventCollectionDungeon
                    ? ContentsUtils::ProcessEventCollectionDungeonClear(contents, stage, count)
                    : ContentsUtils::ProcessClear(contents, stage, count);
        Deeds::Report(Deed::DungeonCleared, contents.dataId, count);
        SpecialShopUtils::CheckConditionContentsInfo(contents.dataId);
        if (contents.contentsType == EventCollectionDungeon)
            EventCollectionMissionUtils::AddEventCollectionMissionProgress(EventCollectionMissionType::DungeonEnter, count);
    }
    GainItemPopup::CreatePopup(std::move(rewards)).Forget();
    // Saved last, when the ticket, the rewards and the progress have all changed.
    ServerSaveUtils::UpdateServerInfos(KindOf(contents).saveReason);
}

#include "battle/ContentsRuns.h"
#include "battle/DamageRace.h"
#include "battle/StageManager.h"
#include "conquest/ConquestRanks.h"
#include "conquest/ConquestUtils.h"
#include "conquest/RankUtils.h"
#include "conquest/WorldBossUtils.h"
#include "data/GuildTables.h"
#include "dungeons/ContentsPopup.h"
#include "dungeons/ContentsUtils.h"
#include "dungeons/ElementContentsPopup.h"
#include "engine/Context.h"
#include "engine/DeveloperCommand.h"
#include "engine/Format.h"
#include "events/EventCollectionPopup.h"
#include "framework/LocalUtils.h"
#include "framework/PopupManager.h"
#include "framework/ToastPopup.h"
#include "framework/Windows.h"
#include "guild/GuildRaidUtils.h"
#include "hud/ContentsPanel.h"
#include "network/NetworkAPI.h"
#include "network/NetworkHelper.h"
#include "player/Deeds.h"
#include "player/ItemUtils.h"
#include "player/PlayerInfo.h"
#include "player/PlayerUtils.h"
#include "player/ServerRefusal.h"
#include "player/UserUtils.h"
#include "quests/Rounds.h"
#include <algorithm>

using enum ContentsType;

// --- how each kind begins ---------------------------------------------------------------------------------------------

static bool PrepareNamed(ContentsRun&) { return true; }
static bool PrepareDungeon(ContentsRun& run)
{
    run.name += " " + Format(Text(run.row->stageLocalId), run.level);
    run.isLeft = run.row->contentsType == BossRaid;
    return true;
}

static bool PrepareFloor(ContentsRun& run, ContentsTowerType tower, std::initializer_list<ContentsTowerPattern> bossPatterns)
{
    run.floor = ContentsTowerUtils::GetMetaInfo(tower, run.level);
    if (!run.floor)
        return false;
    PrepareDungeon(run);
    run.weaknessTypes = run.floor->weaknessTypes;
    run.isLeft = std::ranges::find(bossPatterns, run.floor->spawnPattern) != bossPatterns.end();
    return true;
}
static bool PrepareTower(ContentsRun& run) { return PrepareFloor(run, ContentsTowerType::Normal, { ContentsTowerPattern::D }); }
static bool PrepareTower2(ContentsRun& run) { return PrepareFloor(run, ContentsTowerType::Normal2, { ContentsTowerPattern::D, ContentsTowerPattern::E }); }
static bool PrepareElementTower(ContentsRun& run)
{
    const ContentsTowerType tower = ContentsTowerUtils::GetContentsTowerTypeByContentsDataId(run.row->dataId);
    const bool isThere = tower != ContentsTowerType::Normal && PrepareFloor(run, tower, {});
    run.isLeft = true;
    return isThere;
}

static bool PrepareRace(ContentsRun& run)
{
    run.isLeft = run.row->contentsType != DragonPlace;
    run.isWeaknessShown = run.row->contentsType == GuildRaid;
    return true;
}
static bool PrepareWorldBoss(ContentsRun& run)
{
    if (const MetaContentsWorldBossNodeInfo* node = WorldBossUtils::FindNodeInfoByContentsMetaInfo(*run.row))
        run.name = Text(node->localId);
    return PrepareRace(run);
}

static bool PrepareConquest(ContentsRun& run)
{
    const MetaContentsConquestInfo* node = run.node = ConquestUtils::FindMetaInfo(ConquestUtils::GetCurrentSet(), run.level);
    if (!node)
        return false;
    run.name = Text(node->localId);
    run.mapId = node->mapId;
    run.enemyIds = node->enemyIds;
    run.limitSecond = node->limitSecond;
    run.spawnLocation = node->spawnLocation;
    const MetaContentsConquestSeasonInfo* season = ConquestUtils::FindSeasonMetaInfo(ConquestUtils::GetSeasonIndex(), node->nodeId);
    run.weaknessTypes = season ? season->weaknessTypes : std::vector<ElementType>();
    if (node->contentsType == ConquestContentsType::DamageBoss)
        run.generator = "DamageRaceGenerator";
    return true;
}

// --- what stands over the fight ---------------------------------------------------------------------------------------

template<class Panel>
static void Show(const ContentsRun& run)
{
    Panel::CreatePopup(run.name).Forget();
}
static constexpr auto ShowClimb = Show<MainUI_ContentsAbyssInfoPopup>, ShowRace = Show<MainUI_ContentsDragonPlaceInfoPopup>;
static void ShowCommon(const ContentsRun& run)
{
    MainUI_ContentsInfoPopup::CreatePopup(run.name, run.floor ? run.floor->rewardItemInfos : ContentsUtils::GetRewardItemInfos(*run.row, run.level)).Forget();
}

// Without an earlier one there is no record to beat. In a fort any damage is one.
static std::optional<double> Beatable(double record) { return record > 0 ? std::optional(record) : std::nullopt; }

static void ShowDragonPlace(const ContentsRun& run)
{
    const PlayerInfo* player = PlayerUtils::CurrServerInfo();
    State<DamageTally>().Begin(BossLevels(MetaInfoManager::metaContentsDragonPlaceInfos), Beatable(player ? player->dealRankHighScore.Get() : 0));
    ShowRace(run);
}
static void ShowGuildRaid(const ContentsRun& run)
{
    State<DamageTally>().Begin(BossLevels(MetaInfoManager::metaGuildRaidBossStatusInfos), Beatable(GuildRaidUtils::GetMyRecord()), true);
    ShowRace(run);
}
static void ShowWorldBoss(const ContentsRun& run)
{
    WorldBossUtils::StartBattle(WorldBossUtils::FindNodeInfoByContentsMetaInfo(*run.row), *run.row);
    ShowCommon(run);
}
static void ShowConquest(const ContentsRun& run)
{
    ConquestUtils::ApplyConquestStats();
    switch (run.node->contentsType) {
    case ConquestContentsType::LevelUpBoss: return ShowClimb(run);
    case ConquestContentsType::LevelUp: return ShowCommon(run);
    case ConquestContentsType::DamageBoss:
        State<DamageTally>().Begin(BossLevels(MetaInfoManager::metaContentsConquestBossInfos),
            ConquestUtils::TakesScores(run.level) ? std::optional(ConquestUtils::GetMyScore(run.level)) : std::nullopt);
        ShowRace(run);
    }
}

// --- how those end that pay for what was reached ----------------------------------------------------------

static StageManager& Stages() { return *StageManager::Instance(); }
static void EndAbyss(const ContentsRun& run, double stage, int delay)
{
    Rounds::RememberDefeat(run.row); // somebody has stopped him
    Stages().ClearContents(run.row, static_cast<int>(stage), delay).Forget();
}
static void EndDragonPlace(const ContentsRun& run, double, int delay) { Stages().ClearContents(run.row, 0, delay).Forget(); }
static void EndConquest(const ContentsRun& run, double score, int delay) { Stages().ClearConquest(run.node, score, delay).Forget(); }
static void EndGuildRaid(const ContentsRun&, double, int delay) { Stages().EndGuildRaid(delay).Forget(); }
static void EndWorldBoss(const ContentsRun&, double, int delay) { Stages().EndWorldBoss(delay).Forget(); }

// --- what a victory brings --------------------------------------------------------------------------------------------

static void NoteProgress(const ContentsResult& result)
{
    ContentsUtils::SetContentsStage(result.row->id, result.level + 1);
    ContentsUtils::SetContentsClearStage(result.row->id, result.level);
}
static void ClearDungeon(ContentsResult& result)
{
    result.rewards = ContentsUtils::ProcessClear(*result.row, result.level, 1);
    NoteProgress(result);
}
static void ClearEventDungeon(ContentsResult& result)
{
    result.rewards = ContentsUtils::ProcessEventCollectionDungeonClear(*result.row, result.level, 1);
    NoteProgress(result);
}
static void ClearDragonPlace(ContentsResult& result)
{
    result.rewards = ContentsUtils::ProcessClear(*result.row, 0, 1);
    const double dealt = State<DamageTally>().DealAmount;
    if (PlayerInfo* player = PlayerUtils::CurrServerInfo(); player && player->dealRankHighScore < dealt) {
        player->dealRankHighScore = dealt;
        result.isNewRecord = true;
    }
    SendRecord([dealt](const OnReply& take) {
        return NetworkAPI::UpdateLeaderboard("RankDailyDealWaitInfo", UserUtils::GetUserNickname(), dealt, 0, take, NetworkHelper::unseen);
    }).Forget();
}
static void ClearTower(ContentsResult& result)
{
    result.rewards = ContentsTowerUtils::ProcessLastFloorClear(ContentsTowerType::Normal);
    RankUtils::UpdateRankScore("RankWeeklyNormalTowerWaitInfo", ContentsTowerUtils::GetCurFloor(ContentsTowerType::Normal));
}
static void ClearTower2(ContentsResult& result) { result.rewards = ContentsTowerUtils::ProcessLastFloorClear(ContentsTowerType::Normal2); }
static void ClearElementTower(ContentsResult& result)
{
    result.rewards = ContentsTowerUtils::ProcessLastFloorClear(ContentsTowerUtils::GetContentsTowerTypeByContentsDataId(result.row->dataId));
}
static void ClearAbyss(ContentsResult& result)
{
    if (const ElementType element = ContentsUtils::GetElementTypeWithAbyssMetaInfo(*result.row); element != ElementType::None)
        result.rewards = ContentsAbyssUtils::ProcessClear(element, result.level);
}

// --- the table --------------------------------------------------------------------------------------------------------

enum class Ticket { Dungeon, Event, Tower2, Kept }; // kept: asked for, but not spent by a victory
struct ContentsKind {
    ContentsType type;
    const char* generator; // templates/battle/...
    Ticket ticket = Ticket::Dungeon;
    bool (*prepare)(ContentsRun& run) = PrepareDungeon; // no: a row is missing
    void (*show)(const ContentsRun& run) = ShowCommon;
    void (*clear)(ContentsResult& result) = ClearDungeon;
    void (*end)(const ContentsRun& run, double reached, int millisecondDelay) = nullptr; // of those that end with what was reached
};
static constexpr ContentsKind commonKind{ Default, "ContentsEnemyGenerator" };
static constexpr ContentsKind kinds[] = {
    { DragonPlace, "DamageRaceGenerator", Ticket::Dungeon, PrepareRace, ShowDragonPlace, ClearDragonPlace, EndDragonPlace },
    { NormalTower, "ContentsTowerGenerator", Ticket::Kept, PrepareTower, ShowCommon, ClearTower },
    { NormalTower2, "ContentsTowerGenerator", Ticket::Tower2, PrepareTower2, ShowCommon, ClearTower2 },
    { ElementTower, "ContentsTowerGenerator", Ticket::Kept, PrepareElementTower, ShowCommon, ClearElementTower },
    { Abyss, "ClimbGenerator", Ticket::Kept, PrepareNamed, ShowClimb, ClearAbyss, EndAbyss },
    { EventCollectionDungeon, "ContentsEnemyGenerator", Ticket::Event, PrepareDungeon, ShowCommon, ClearEventDungeon },
    { GuildRaid, "DamageRaceGenerator", Ticket::Kept, PrepareRace, ShowGuildRaid, nullptr, EndGuildRaid },
    { WorldBoss, "DamageRaceGenerator", Ticket::Kept, PrepareWorldBoss, ShowWorldBoss, nullptr, EndWorldBoss },
    { dominance, "ClimbGenerator", Ticket::Kept, PrepareConquest, ShowConquest, nullptr, EndConquest },
};

static const ContentsKind& KindOf(const MetaContentsInfo& row)
{
    const auto* kind = std::ranges::find(kinds, row.contentsType, &ContentsKind::type);
    return kind == std::end(kinds) ? commonKind : *kind;
}

std::optional<ContentsRun> ContentsRun::Find(int contentsId, int level)
{
    const MetaContentsInfo* row = ContentsUtils::FindMetaInfo(contentsId);
    if (!row)
        return std::nullopt;
    ContentsRun run{ .row = row,
        .level = level,
        .generator = KindOf(*row).generator,
        .mapId = row->mapId,
        .enemyIds = row->enemyIds,
        .limitSecond = row->limitSecond,
        .spawnLocation = row->spawnLocation,
        .name = Text(row->localId),
        .weaknessTypes = row->weaknessTypes };
    if (!KindOf(*row).prepare(run))
        return std::nullopt;
    run.generator = "templates/battle/" + run.generator.Text();
    return run;
}

ElementType ContentsRun::Element() const { return ContentsUtils::GetElementTypeWithAbyssMetaInfo(*row); }
void ContentsRun::Show() const { KindOf(*row).show(*this); }
void ContentsRun::End(double reached, int millisecondDelay) const { KindOf(*row).end(*this, reached, millisecondDelay); }

void ContentsRun::Retreat() const
{
    if (node)
        Stages().RetreatConquest(node);
    else if (row->contentsType == GuildRaid)
        Stages().RetreatGuildRaid();
    else
        Stages().FailContents(false).Forget();
}

// --- tickets and the end ----------------------------------------------------------------------------------------------

// Those that let the player in, the first that he holds is taken. The key to all dungeons opens the daily ones, not the dragon's lake.
static std::vector<Name> TicketsFor(const MetaContentsInfo& row)
{
    const Name own = row.enterItemId;
    switch (row.category == ContentsCategory::EventCollection ? Ticket::Event : KindOf(row).ticket) {
    case Ticket::Event: return { own ? own : ItemUtils::ITEM_ID_EVENT_ENTER_TICKET };
    case Ticket::Tower2: return { own ? own : ItemUtils::ITEM_ID_DUNGEON_TOWER2_ENTER_TICKET };
    default: break;
    }
    if (!own)
        return {};
    return row.category == ContentsCategory::Common ? std::vector{ own, ItemUtils::ITEM_ID_ALL_ENTER_TICKET } : std::vector{ own };
}

Name ContentsRuns::FindTicket(const MetaContentsInfo& row)
{
    const std::vector<Name> tickets = TicketsFor(row);
    const auto held = std::ranges::find_if(tickets, [](Name ticket) { return ItemUtils::HasItem(ticket, 1); });
    return held != tickets.end() ? *held : tickets.empty() ? Name() : tickets.front();
}

ContentsResult ContentsRuns::Clear(const MetaContentsInfo& row, int level)
{
    ContentsResult result{ .row = &row, .level = level };
    if (const Name ticket = KindOf(row).ticket != Ticket::Kept ? FindTicket(row) : Name(); ticket && ItemUtils::HasItem(ticket)) {
        ItemUtils::AddItemWithEvent(ticket, -1);
        result.spentTicket = ticket;
    }
    KindOf(row).clear(result);
    Deeds::Report(Deed::DungeonCleared, row.dataId);
    return result;
}

void ContentsRuns::HideScreens()
{
    for (const char* screen : { "ContentsPopup", "ContentsAbyssDetailPopup", "ContentsElementTowerPopup", "EventCollectionPopup", "GuildPopup",
             "ContentsWorldBossDetailPopup", "WorldBossPopup" })
        PopupManager::Instance()->HidePopup(screen);
}

bool ContentsRuns::HasGoneElsewhere()
{
    return std::ranges::any_of(PopupManager::Instance()->Popups(), [](const auto& popup) { return popup && popup->Object().IsActive() && IsPage(*popup); });
}

Task<> ContentsRuns::ReopenScreen(const MetaContentsInfo* row, Parting parting)
{
    if (!row)
        co_return;
    if (row->category == ContentsCategory::EventCollection) {
        co_await EventCollectionPopup::CreatePopup("event_collection_contents");
        if (parting == Parting::Won) // unlike those from missions, which he has to fill in
            ToastPopup::CreatePopup("event_collection_filled", { .place = ToastPlace::underTitle, .isDone = true }).Forget();
        co_return;
    }
    if (row->contentsType == WorldBoss)
        co_return co_await WorldBossUtils::ReturnToNodeDetail(row);
    if (parting != Parting::Won || row->category != ContentsCategory::Season) // after a victory in the abyss its own window is enough
        if (const Ref<ContentsPopup> hub = co_await ContentsPopup::CreatePopup(EnumName(row->category)))
            hub->ShowPlace(*row); // the next one to fight is often the one below
    if (row->contentsType == Abyss)
        co_await ContentsAbyssDetailPopup::CreatePopup(ContentsUtils::GetElementTypeWithAbyssMetaInfo(*row));
    else if (row->contentsType == ElementTower)
        co_await ContentsElementTowerPopup::CreatePopup(static_cast<ElementType>(ContentsTowerUtils::GetContentsTowerTypeByContentsDataId(row->dataId)));
}

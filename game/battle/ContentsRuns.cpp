#include "battle/ContentsRuns.h"
#include "conquest/ConquestUtils.h"
#include "conquest/RankUtils.h"
#include "conquest/WorldBossUtils.h"
#include "dungeons/ContentsUtils.h"
#include "engine/Context.h"
#include "engine/DeveloperCommand.h"
#include "engine/Format.h"
#include "framework/LocalUtils.h"
#include "framework/PopupManager.h"
#include "framework/VResources.h"
#include "hud/MainUI_ContentsInfoPopup.h"
#include "player/Deeds.h"
#include "player/ItemUtils.h"
#include "player/PlayerInfo.h"
#include "player/PlayerUtils.h"
#include <algorithm>

using enum ContentsType;
static const Name allDungeonTicket = "item_dungeon_AllEnterTicket", eventTicket = "item_dungeon_EventEnterTicket", tower2Ticket = "item_dungeon_Tower2EnterTicket";

// --- how each kind begins ---------------------------------------------------------------------------------------------

static bool PrepareDungeon(ContentsRun& run)
{
    run.name = LocalUtils::GetLocalText(run.row->localId.Text()) + " " + Format(LocalUtils::GetLocalText(run.row->stageLocalId.Text()), run.level);
    run.weaknessTypes = run.row->weaknessTypes;
    run.isLeft = run.row->contentsType == BossRaid;
    return true;
}

static bool PrepareFloor(ContentsRun& run, ContentsTowerType tower, std::initializer_list<ContentsTowerPattern> bossPatterns)
{
    const MetaContentsTowerInfo* floor = ContentsTowerUtils::GetMetaInfo(tower, run.level);
    if (!floor)
        return false;
    PrepareDungeon(run);
    run.weaknessTypes = floor->weaknessTypes;
    run.isLeft = std::ranges::find(bossPatterns, floor->spawnPattern) != bossPatterns.end();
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

static bool PrepareNothing(ContentsRun&) { return true; }
static bool PrepareAbyss(ContentsRun& run) { return run.weaknessTypes = run.row->weaknessTypes, true; }
static bool PrepareGuildRaid(ContentsRun& run) { return run.isLeft = true, PrepareAbyss(run); }
static bool PrepareWorldBoss(ContentsRun& run)
{
    const MetaContentsWorldBossNodeInfo* node = WorldBossUtils::FindNodeInfoByContentsMetaInfo(*run.row);
    run.name = LocalUtils::GetLocalText((node ? node->localId : run.row->localId).Text());
    run.isLeft = true;
    return true;
}

static const MetaContentsConquestInfo* NodeOf(const ContentsRun& run) { return ConquestUtils::FindMetaInfo(ConquestUtils::GetCurrentSet(), run.level); }
static bool PrepareConquest(ContentsRun& run)
{
    const MetaContentsConquestInfo* node = NodeOf(run);
    if (!node)
        return false;
    constexpr const char* generators[] = { "ConquestLevelBossGenerator", "ConquestDamageBossGenerator", "ConquestLevelGenerator" }; // by ConquestContentsType
    run.generator = generators[static_cast<int>(node->contentsType)];
    run.mapId = node->mapId;
    run.weaknessTypes.emplace();
    if (const auto* season = ConquestUtils::FindSeasonMetaInfo(ConquestUtils::GetSeasonIndex(), node->nodeId))
        run.weaknessTypes = season->weaknessTypes;
    return true;
}

// --- what stands over the fight ---------------------------------------------------------------------------------------

static Task<> ShowNamed(std::string name)
{
    const Ref<MainUI_ContentsInfoPopup> panel = co_await MainUI_ContentsInfoPopup::CreatePopup();
    if (panel)
        panel->ShowContetntsName(name);
}
static void ShowCommon(const ContentsRun& run) { ShowNamed(run.name).Forget(); }
static void ShowDragonPlace(const ContentsRun&) { NotBuilt("MainUI_ContentsDragonPlaceInfoPopup::CreatePopup"); }
static void ShowGuildRaid(const ContentsRun&) { NotBuilt("MainUI_ContentsGuildRaidInfoPopup::CreatePopup"); }
static void ShowAbyss(const ContentsRun&) { NotBuilt("MainUI_ContentsAbyssInfoPopup::CreatePopup"); }
static void ShowConquest(const ContentsRun&) // by the node's kind
{
    NotBuilt("MainUI_ConquestLevelBossInfoPopup::CreatePopup"), NotBuilt("MainUI_ConquestDamageBossInfoPopup::CreatePopup"), NotBuilt("MainUI_ConquestLevelInfoPopup::CreatePopup");
    ConquestUtils::ApplyConquestStats();
}
static void ShowWorldBoss(const ContentsRun& run)
{
    ShowCommon(run);
    WorldBossUtils::StartBattle(WorldBossUtils::FindNodeInfoByContentsMetaInfo(*run.row), *run.row);
}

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
    result.rewards = ContentsUtils::GetRewardItemInfos(*result.row, 0);
    for (const ItemAmount& reward : result.rewards)
        ItemUtils::AddItemWithEvent(reward.itemId, reward.amount);
    const double dealt = State<DamageTally>().DealAmount;
    if (PlayerInfo* player = PlayerUtils::CurrServerInfo(); player && player->dealRankHighScore < dealt) {
        player->dealRankHighScore = dealt;
        result.isNewRecord = true;
    }
    RankUtils::UpdateRankScore("RankDailyDealWaitInfo", dealt);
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
};
static constexpr ContentsKind commonKind{ Default, "ContentsEnemyGenerator" };
static constexpr ContentsKind kinds[] = {
    { DragonPlace, "ContentsDragonPlaceEnemyGenerator", Ticket::Dungeon, PrepareNothing, ShowDragonPlace, ClearDragonPlace },
    { NormalTower, "ContentsTowerEnemyGenerator", Ticket::Kept, PrepareTower, ShowCommon, ClearTower },
    { NormalTower2, "ContentsTower2EnemyGenerator", Ticket::Tower2, PrepareTower2, ShowCommon, ClearTower2 },
    { ElementTower, "ContentsElementTowerEnemyGenerator", Ticket::Kept, PrepareElementTower, ShowCommon, ClearElementTower },
    { Abyss, "ContentsAbyssEnemyGenerator", Ticket::Kept, PrepareAbyss, ShowAbyss, ClearAbyss },
    { EventCollectionDungeon, "ContentsEnemyGenerator", Ticket::Event, PrepareDungeon, ShowCommon, ClearEventDungeon },
    { GuildRaid, "GuildRaidEnemyGenerator", Ticket::Kept, PrepareGuildRaid, ShowGuildRaid },
    { WorldBoss, "WorldBossEnemyGenerator", Ticket::Kept, PrepareWorldBoss, ShowWorldBoss },
    { dominance, "", Ticket::Kept, PrepareConquest, ShowConquest },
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
    ContentsRun run{ .row = row, .level = level, .generator = KindOf(*row).generator, .mapId = row->mapId };
    if (!KindOf(*row).prepare(run))
        return std::nullopt;
    run.generator = "templates/battle/" + run.generator.Text();
    if (!VResources::Load<Template>(run.generator)) // nobody would come
        return std::nullopt;
    return run;
}

void ContentsRun::Show() const
{
    State<DamageTally>().DealAmount = 0;
    KindOf(*row).show(*this);
}

// --- tickets and the end ----------------------------------------------------------------------------------------------

// Those that let the player in, the first that he holds is taken.
static std::vector<Name> TicketsFor(const MetaContentsInfo& row)
{
    const Name own = row.enterItemId;
    switch (row.category == ContentsCategory::EventCollection ? Ticket::Event : KindOf(row).ticket) {
    case Ticket::Event: return { own ? own : eventTicket };
    case Ticket::Tower2: return { own ? own : tower2Ticket };
    default: return own ? std::vector{ own, allDungeonTicket } : std::vector<Name>();
    }
}

Name ContentsRuns::FindTicket(const MetaContentsInfo& row, bool* isNeeded)
{
    const std::vector<Name> tickets = TicketsFor(row);
    if (isNeeded)
        *isNeeded = !tickets.empty();
    const auto held = std::ranges::find_if(tickets, [](Name ticket) { return ItemUtils::HasItem(ticket, 1); });
    return held == tickets.end() ? Name() : *held;
}

ContentsResult ContentsRuns::Clear(const MetaContentsInfo& row, int level)
{
    ContentsResult result{ .row = &row, .level = level };
    if (KindOf(row).ticket != Ticket::Kept)
        result.spentTicket = FindTicket(row);
    if (result.spentTicket)
        ItemUtils::AddItemWithEvent(result.spentTicket, -1);
    KindOf(row).clear(result);
    Deeds::Report(Deed::DungeonCleared, row.dataId);
    return result;
}

void ContentsRuns::HideScreens()
{
    for (const char* screen : { "ContentsPopup", "ContentsAbyssDetailPopup", "EventCollectionPopup", "GuildPopup", "ContentsWorldBossDetailPopup", "WorldBossPopup" })
        PopupManager::Instance()->HidePopup(screen);
}

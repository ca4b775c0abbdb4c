#include "battle/ContentsRuns.h"
#include "battle/DamageRace.h"
#include "battle/EnemyGenerator.h"
#include "battle/PlayerController.h"
#include "battle/StageClearPopup.h"
#include "battle/StageManager.h"
#include "battle/StageUtils.h"
#include "conquest/ConquestClearPopup.h"
#include "conquest/ConquestNodeDetailPopup.h"
#include "conquest/RankUtils.h"
#include "conquest/WorldBossController.h"
#include "conquest/WorldBossUtils.h"
#include "data/GlobalValueUtils.h"
#include "dungeons/ContentsClearPopup.h"
#include "dungeons/ContentsFailPopup.h"
#include "dungeons/ContentsUtils.h"
#include "engine/Context.h"
#include "engine/Format.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/ToastPopup.h"
#include "guild/GuildPopup.h"
#include "guild/GuildRaidUtils.h"
#include "guild/GuildUtils.h"
#include "hud/MainUI_StageInfoPopup.h"
#include "player/Deeds.h"
#include "player/ItemUtils.h"
#include "player/PlayerInfo.h"
#include "player/PlayerUtils.h"
#include "player/ServerSaveUtils.h"
#include "quests/GuideQuestUtils.h"
#include "quests/Rounds.h"

static void StopPlayer()
{
    if (PlayerController* hero = State<PlayerValues>().playerController.Get())
        hero->SetIsStop(true);
}

static void LetHeroCelebrate()
{
    if (PlayerController* hero = State<PlayerValues>().playerController.Get())
        hero->Celebrate();
}

void StageManager::Freeze()
{
    isEnding = true;
    StopPlayer();
    if (!curEnemyGenerator)
        return;
    curEnemyGenerator->StopSpawn();
    curEnemyGenerator->StopEnemies();
}

// --- the road ---------------------------------------------------------------------------------------------------------

void StageManager::ClearStage()
{
    PlayerInfo* player = PlayerUtils::CurrServerInfo();
    if (!player)
        return;
    isEnding = true;
    StopPlayer();
    LetHeroCelebrate();
    StageClearPopup::CreatePopup(player->currentHighLevel).Forget();
    // The road's last stage can be fought again and again.
    player->currentHighLevel = StageUtils::GetMetaStageInfo(player->currentHighLevel + 1)->_level;
    player->currentStageLevel = player->currentHighLevel.Get();

    for (const EventName event : { EventName::RefreshGuideQuest, EventName::RefreshQuest })
        EventUtils::TriggerEventListener(event);
    Deeds::Report(Deed::StageCleared);
    RankUtils::UpdateRankScore("RankWeeklyStageWaitInfo", StageUtils::GetCurrentStageHighLevel());
    const auto save = [] { ServerSaveUtils::UpdateServerInfos("StageClear"); };
    BeginOnRoad({ .level = player->currentHighLevel, .delay = 2, .curtain = { .fadeDepth = UIUtils::DEPTH_10, .onFadeOut = save } });
}

namespace {
struct Untold {
    int level = 0;           // where he fights since his defeat; 0: he knows
    bool isStepBack = false; // it was further before
};
}

static void TellDefeat(const std::string& text)
{
    const ToastPlace place = PopupManager::Instance()->IsPageOpen() ? ToastPlace::underStage : ToastPlace::middle; // above a question
    ToastPopup::CreatePopup(text, { .place = place, .isNews = true }).Forget();
}

static std::string TellHelp() // if the pointer leads him to it now
{
    const auto next = Rounds::FindNext(false);
    return next == Ways::FindBest({}, Ways::Order::GoodsLast).step ? "\n" + GuideQuestUtils::TellBest(*next) : "";
}

// Who shops hears of it when he looks at the road again, and of several defeats only where they have led.
static Task<> Tell(int level, bool isStepBack)
{
    State<Untold>().isStepBack |= isStepBack;
    if (std::exchange(State<Untold>().level, level) > 0)
        co_return;
    co_await GameTime::Until([] { return !PopupManager::Instance()->IsPlayerElsewhere(); });
    const auto [reached, hasFallenBack] = std::exchange(State<Untold>(), {});
    if (PlayerUtils::IsOnRoad() && StageUtils::GetCurrentStageLevel() == reached)
        TellDefeat(hasFallenBack ? Format(Text("stageClear_fail"), StageUtils::GetStageSimpleString(reached)) + TellHelp() : "characterDie_retreat");
}

void StageManager::FailStage(Fail fail)
{
    isEnding = true;
    StopPlayer();
    // It holds also when he is in a dungeon before the screen is dark.
    const int level = std::max(StageUtils::GetCurrentStageLevel() - (fail.isStageDown ? 1 : 0), 1);
    GlobalValueUtils::SetStageBreak(false);
    if (auto* road = PopupManager::Instance()->FindPopup<MainUI_StageInfoPopup>(); road && road->IsActive())
        road->RefreshRepeatBreakSwitch(); // a tap on it would else do the opposite of what it shows
    if (fail.isPlayerDead)
        Rounds::HelpHimUp();
    if (PlayerInfo* player = PlayerUtils::CurrServerInfo())
        player->currentStageLevel = level;
    if (fail.isStageDown || fail.isPlayerDead)
        Tell(level, fail.isStageDown).Forget();
    BeginOnRoad({ .level = level,
        .delay = fail.delay,
        .curtain = { .fadeDepth = UIUtils::DEPTH_10, .onFadeOut = [isShown = fail.isShowFailPopup] {
                        if (isShown)
                            ContentsFailPopup::CreatePopup(nullptr, 0).Forget();
                    } } });
}

// --- contents ---------------------------------------------------------------------------------------------------------

// So long, and until a great one has come to rest. Cancelled: the player has gone elsewhere meanwhile.
static Task<Wait> Rest(Ref<EnemyGenerator> fight, int milliseconds, CancelToken gone)
{
    if (co_await GameTime::Delay(milliseconds * 0.001, gone) == Wait::Cancelled)
        co_return Wait::Cancelled;
    co_return co_await GameTime::Until([fight] { return !fight || !fight->IsBossFalling(); }, gone);
}

LifeTask StageManager::ClearContents(const MetaContentsInfo* row, int level, int millisecondDelay)
{
    if (!row)
        co_return;
    Freeze();
    LetHeroCelebrate();
    const ContentsResult result = ContentsRuns::Clear(*row, level);
    EventUtils::TriggerEventListener(EventName::RefreshGuideQuest);
    ServerSaveUtils::UpdateServerInfos("ContentsClear");
    if (co_await Rest(curEnemyGenerator, millisecondDelay, stageChangeCTS.Token()) == Wait::Cancelled)
        co_return;
    ContentsClearPopup::CreatePopup(result).Forget();
}

static int ShownStage(const MetaContentsInfo& row)
{
    switch (row.contentsType) {
    case ContentsType::NormalTower: return ContentsTowerUtils::GetCurFloor(ContentsTowerType::Normal);
    case ContentsType::NormalTower2: return ContentsTowerUtils::GetCurFloor(ContentsTowerType::Normal2);
    case ContentsType::ElementTower: return ContentsTowerUtils::GetCurFloor(ContentsTowerUtils::GetContentsTowerTypeByContentsDataId(row.dataId));
    default: return ContentsUtils::GetContentsStage(row.id);
    }
}

void StageManager::Retreat(Handler<> onFadeOut)
{
    Freeze();
    ChangeCurrentStage({ .isResetDPS = true, .fadeDepth = UIUtils::DEPTH_40, .onFadeOut = std::move(onFadeOut) });
}

LifeTask StageManager::FailContents(bool isShowFailPopup)
{
    const MetaContentsInfo* row = ContentsUtils::FindMetaInfo(GlobalValueUtils::CurContentsId());
    if (!isShowFailPopup) {
        Retreat([row] {
            if (!ContentsRuns::HasGoneElsewhere())
                ContentsRuns::ReopenScreen(row, ContentsRuns::Parting::Lost).Forget();
        });
        co_return;
    }
    Freeze();
    const int stage = row ? ShownStage(*row) : 0;
    if (co_await Rest(curEnemyGenerator, 2000, stageChangeCTS.Token()) == Wait::Cancelled)
        co_return;
    ContentsFailPopup::CreatePopup(row, stage).Forget();
}

// --- conquest, guild raid and world boss ------------------------------------------------------------------------------

LifeTask StageManager::ClearConquest(const MetaContentsConquestInfo* node, double score, int millisecondDelay)
{
    if (!node)
        co_return;
    Freeze();
    if (co_await Rest(curEnemyGenerator, millisecondDelay, stageChangeCTS.Token()) == Wait::Cancelled)
        co_return;
    PopupManager::ShowPopup<ConquestClearPopup>(node, score).Forget();
}

void StageManager::RetreatConquest(const MetaContentsConquestInfo* node)
{
    if (node)
        Retreat([node] { ConquestNodeDetailPopup::ReturnTo(node).Forget(); });
}

LifeTask StageManager::EndGuildRaid(int millisecondDelay)
{
    Freeze();
    const CancelToken gone = stageChangeCTS.Token();
    const double dealt = State<DamageTally>().DealAmount;
    const bool isBetter = dealt > GuildRaidUtils::GetMyRecord();
    const bool isAccepted = co_await GuildRaidUtils::SubmitResult(dealt);
    ServerSaveUtils::UpdateServerInfos("GuildRaidClear");
    if (co_await Rest(curEnemyGenerator, millisecondDelay, gone) == Wait::Cancelled)
        co_return;
    if (GuildUtils::IsMyGuildExist())
        GuildRaidUtils::ShowResult(isBetter && isAccepted).Forget();
    else
        Retreat({}); // expelled meanwhile, as he has heard
}
void StageManager::RetreatGuildRaid()
{
    Retreat([] { GuildPopup::CreatePopup("GuildRaid").Forget(); });
}

// Before a hero who still stands.
static bool LetFall()
{
    PlayerController* hero = State<PlayerValues>().playerController.Get();
    EnemyGenerator* fight = StageManager::Instance()->CurEnemyGenerator();
    auto* boss = fight && hero && !hero->GetIsDeath() ? dynamic_cast<WorldBossController*>(fight->Boss()) : nullptr;
    if (!boss)
        return false;
    boss->Fall();
    hero->Celebrate();
    StageClearPopup::CreatePopup(WorldBossUtils::GetNodeName(*WorldBossUtils::FindNodeInfo(WorldBossUtils::CurBattleNodeId()))).Forget();
    return true;
}

LifeTask StageManager::EndWorldBoss(int millisecondDelay)
{
    Freeze();
    const CancelToken gone = stageChangeCTS.Token();
    const MetaContentsInfo* row = WorldBossUtils::CurBattleContentsInfo();
    ContentsResult result{ .row = row, .level = WorldBossUtils::CurBattleBossLevel() };
    const WorldBossUtils::BattleResult submitted = co_await WorldBossUtils::SubmitBattleResult();
    result.isNewRecord = submitted.isNewRecord;
    if (submitted.isFallen && LetFall())
        millisecondDelay = std::max(millisecondDelay, 4500);
    if (row) {
        const MetaContentsWorldBossNodeInfo* node = WorldBossUtils::FindNodeInfoByContentsMetaInfo(*row);
        if (const Name ticket = node ? WorldBossUtils::GetEnterTicketId(node->nodeId) : Name(); ticket && ItemUtils::HasItem(ticket, 1)) {
            ItemUtils::AddItemWithEvent(ticket, -1);
            result.spentTicket = ticket;
        }
        result.rewards = ContentsUtils::ProcessClear(*row, 1, 1);
        ServerSaveUtils::UpdateServerInfos(submitted.saveReason);
    }
    if (co_await Rest(curEnemyGenerator, millisecondDelay, gone) == Wait::Cancelled)
        co_return;
    if (row)
        ContentsClearPopup::CreatePopup(result).Forget();
    else
        RetreatWorldBoss();
}
void StageManager::RetreatWorldBoss()
{
    Retreat([row = WorldBossUtils::CurBattleContentsInfo()] { WorldBossUtils::ReturnToNodeDetail(row).Forget(); });
}

#include "battle/StageManager.h"
#include "battle/CameraUtils.h"
#include "battle/ContentsRuns.h"
#include "battle/EffectUtils.h"
#include "battle/EnemyGenerator.h"
#include "battle/FightPanel.h"
#include "battle/MapUtils.h"
#include "battle/PlayerController.h"
#include "battle/PlayerSpawn.h"
#include "battle/StageClearPopup.h"
#include "battle/StageUtils.h"
#include "data/ContentsTables.h"
#include "data/GlobalValueUtils.h"
#include "displays/RevealMotion.h"
#include "displays/ToastPopupWithImage.h"
#include "dungeons/ContentsFailPopup.h"
#include "engine/Log.h"
#include "framework/EventUtils.h"
#include "framework/FadePopup.h"
#include "framework/LocalUtils.h"
#include "framework/ObjectPoolManager.h"
#include "framework/SoundManager.h"
#include "guild/GuildRaidUtils.h"
#include "hud/ContentsPanel.h"
#include "hud/MainUIPopup.h"
#include "hud/MainUI_StageInfoPopup.h"
#include "player/Deeds.h"
#include "player/ItemUtils.h"
#include "player/PlayerInfo.h"
#include "player/PlayerUtils.h"
#include "player/ServerSaveUtils.h"

COMPONENT(StageManager)

static constexpr const char *STAGE_ENEMY_GENERATOR_PATH = "templates/battle/EnemyGenerator", *BOSS_ENEMY_GENERATOR_PATH = "templates/battle/BossGenerator";
static const NeededTemplates templates{ [] {
    std::vector<NeededTemplate> needed;
    for (const char* fight : { STAGE_ENEMY_GENERATOR_PATH, BOSS_ENEMY_GENERATOR_PATH, "templates/battle/ContentsEnemyGenerator",
             "templates/battle/ContentsTowerGenerator", "templates/battle/ClimbGenerator", "templates/battle/DamageRaceGenerator" })
        needed.push_back(NeededTemplate::With<EnemyGenerator>(fight));
    return needed;
} };

static constexpr float fadeSeconds = 0.3f;
static const Vec3 middleSpot, leftSpot{ -4, 2 }; // zero stands for the middle of the field

// --- the ways into a change -------------------------------------------------------------------------------------------

void StageManager::ChangeStage(int level)
{
    PopupManager::Instance()->HidePopup<ContentsFailPopup>(); // it would begin this one anew
    BeginOnRoad({ .level = level });
}
void StageManager::ChangeHighStage() { ChangeStage(StageUtils::GetCurrentStageHighLevel()); }
void StageManager::ChangeCurrentStage(Curtain curtain) { BeginOnRoad({ .level = StageUtils::GetCurrentStageLevel(), .curtain = std::move(curtain) }); }
void StageManager::ChangeBossStage()
{
    BeginOnRoad({ .type = Type::Boss, .level = StageUtils::GetCurrentStageLevel(), .curtain = { .fadeDepth = UIUtils::DEPTH_10 } });
}

// On a stage that lies behind him the hero stays, until the player sends him on.
static const MetaStageInfo* FindStageToEnter(int level)
{
    const MetaStageInfo* stage = StageUtils::GetMetaStageInfo(level);
    if (stage && level < StageUtils::GetCurrentStageHighLevel())
        GlobalValueUtils::SetStageBreak(false);
    return stage;
}

void StageManager::BeginOnRoad(Change change)
{
    const MetaStageInfo* stage = FindStageToEnter(change.level);
    if (!stage)
        return;
    change.level = stage->_level;
    Begin(std::move(change)).Forget();
}

LifeTask StageManager::ChangeCurrentStageWithGameStart()
{
    if (const MetaStageInfo* stage = FindStageToEnter(StageUtils::GetCurrentStageLevel()))
        co_await Begin({ .level = stage->_level, .curtain = { .isFade = false } });
}

bool StageManager::StartContents(const MetaContentsInfo* row, int level, Handler<> onFadeOut)
{
    if (!row || !ContentsRun::Find(row->id, level))
        return false;
    if (const Name ticket = ContentsRuns::FindTicket(*row); ticket && !ItemUtils::HasItem(ticket)) {
        ToastPopupWithImage::CreatePopupWithLackMsg(ticket).Forget();
        return false;
    }
    Deeds::Report(Deed::DungeonEntered, row->dataId);
    ServerSaveUtils::UpdateServerInfos("ContentsStart");
    Begin({ .type = Type::Contents,
              .contentsId = row->id,
              .level = level,
              .curtain = { .isResetDPS = true, .fadeDepth = UIUtils::DEPTH_40, .onFadeOut = std::move(onFadeOut) } })
        .Forget();
    return true;
}

bool StageManager::CanChangePreset() const
{
    return currentStageType == Type::Stage && PlayerUtils::GetCurrentPresetId() == PlayerUtils::GetCurrentStagePresetId();
}

void StageManager::StartGuildRaid()
{
    const MetaContentsInfo* raid = GuildRaidUtils::FindCurrentRaid();
    if (!raid)
        return;
    ServerSaveUtils::UpdateServerInfos("GuildRaidStart");
    Begin({ .type = Type::Contents, .contentsId = raid->id, .level = 0, .curtain = { .isResetDPS = true } }).Forget();
}

// --- the change -------------------------------------------------------------------------------------------------------

LifeTask StageManager::Begin(Change change)
{
    stageChangeCTS.Renew(); // the change before ends at its next wait
    const CancelToken token = stageChangeCTS.Token();
    isChangingStage = true;
    currentStageType = change.type;
    if (change.type != Type::Stage) // a lost fight's window would call the hero back out of this one
        PopupManager::Instance()->HidePopup<ContentsFailPopup>();

    if (change.delay > 0 && co_await GameTime::Delay(change.delay, token) == Wait::Cancelled)
        co_return;
    Ref<FadePopup> curtain;
    if (change.curtain.isFade) {
        const Ref<FadePopup> opened = co_await FadePopup::CreatePopup(change.curtain.fadeDepth);
        curtain = opened;
        if (curtain && co_await curtain->FadeOut({ .isSetAlphaReset = false, .duration = fadeSeconds, .token = token }))
            co_return;
    }
    if (token.IsCancelled())
        co_return;

    // From here to the next wait nobody else acts: the old fight goes, the new one stands.
    if (change.curtain.onFadeOut)
        change.curtain.onFadeOut();
    PopupManager::Instance()->HidePopup<StageClearPopup>();
    PopupManager::Instance()->HidePopup<BossAppearPopup>();
    Fight fight;
    if (change.type == Type::Contents)
        fight = EnterContents(change);
    if (!fight.generator && change.type == Type::Contents) {
        Log::Error("[StageManager] Contents " + std::to_string(change.contentsId) + " have no stage " + std::to_string(change.level));
        change = { .level = StageUtils::GetCurrentStageLevel(), .curtain = { .isResetDPS = change.curtain.isResetDPS } };
        currentStageType = change.type;
    }
    if (change.type != Type::Contents)
        fight = change.type == Type::Boss ? EnterBoss(change.level) : EnterRoad(change.level);
    StartFight(fight, change);

    if (curtain)
        curtain->Object().MoveToLast(); // over what has opened in the dark
    if (curtain && co_await curtain->FadeIn({ .isSetAlphaReset = false, .duration = fadeSeconds, .token = token }))
        co_return;
    if (token.IsCancelled())
        co_return;
    if (change.type != Type::Stage && curEnemyGenerator && curEnemyGenerator->IsDuel())
        AnnounceBoss();
    isChangingStage = false;
}

void StageManager::AnnounceBoss() const
{
    static const Name effect = "templates/effects/BossEnter";
    const EnemyControllerBase* boss = curEnemyGenerator ? curEnemyGenerator->Boss() : nullptr;
    const MetaEnemyThemeInfo* look = boss ? boss->metaEnemyThemeInfo : nullptr;
    const bool isFirst = look && GreatMoment::Meet(look->dataId.Text());
    BossAppearPopup::CreatePopup(look ? Text(look->localId) : std::string(), look ? look->imgPath : Name(), isFirst).Forget();
    if (boss)
        EffectUtils::Show(effect, boss->Object().Position(), { .scale = 2 });
    if (isFirst) {                   // one looks him in the face before it begins: below the announcement
        constexpr float room = 2.5f; // units, up to there
        const float height = boss->center.y * 2.2f;
        CameraUtils::LookAt(boss->Object(), 1.3f, { 0, std::max(0.0f, height - room) });
    }
    CameraUtils::StartShake(0.4f, 1.5f);
}

static void RefreshPlayer()
{
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStagePreset);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshResetMaxAndHP);
}

StageManager::Fight StageManager::EnterRoad(int level)
{
    MapUtils::ChangeMapFromStage(level);
    if (PlayerInfo* player = PlayerUtils::CurrServerInfo())
        player->currentStageLevel = level;
    MainUIPopup::ShowRoad();
    FightPanel::HideAll();
    MainUI_StageInfoPopup::CreatePopup().Forget();
    State<GlobalValues>()._curContentsId = -1;
    SoundManager::Instance()->PlayBgmWithLocalId(GlobalValueUtils::IsStageBreak() ? "Bgm_Stage_Boss" : "Bgm_Stage", "BGM");
    RefreshPlayer();
    return { STAGE_ENEMY_GENERATOR_PATH, middleSpot };
}

StageManager::Fight StageManager::EnterBoss(int level)
{
    MapUtils::ChangeMapFromStage(level);
    MainUIPopup::ShowRoad();
    FightPanel::HideAll();
    MainUI_ContentsInfoPopup::CreatePopup().Forget();
    State<GlobalValues>()._curContentsId = PlayerUtils::IsStageChallengePresetOn() ? PlayerUtils::StageChallengePresetIndex : -1;
    RefreshPlayer();
    return { BOSS_ENEMY_GENERATOR_PATH, leftSpot };
}

StageManager::Fight StageManager::EnterContents(const Change& change)
{
    const auto run = ContentsRun::Find(change.contentsId, change.level);
    if (!run)
        return {};
    ContentsRuns::HideScreens();
    FightPanel::HideAll();
    run->Show();
    MainUIPopup::ShowContents(run->row->contentsType, run->isWeaknessShown ? std::optional(run->weaknessTypes) : std::nullopt);
    MapUtils::ChangeMap(run->mapId);
    State<GlobalValues>()._curContentsId = change.contentsId;
    EventUtils::TriggerEventListener(EventName::RefreshStagePreset);
    if (run->row->music)
        SoundManager::Instance()->PlayBgmWithFilePath(run->row->music, "BGM", run->row->volume);
    RefreshPlayer();
    return { run->generator, run->isLeft ? leftSpot : middleSpot };
}

void StageManager::StartFight(const Fight& fight, const Change& change)
{
    EffectUtils::EndWithFight();
    PlayerUtils::PlayerPosReset(fight.playerPos);
    PlayerUtils::ResetHp();
    if (PlayerController* hero = State<PlayerValues>().playerController.Get()) {
        hero->ChangeStateToSpawn();
        hero->OnPlayerDeath = {};
    }
    if (curEnemyGenerator)
        curEnemyGenerator->Object().SetActive(false);
    curEnemyGenerator = ObjectPoolManager::Instance()->CreateObject<EnemyGenerator>(fight.generator, fight.generator, nullptr);
    if (curEnemyGenerator)
        curEnemyGenerator->StartGenerate(change.contentsId, change.level);
    isEnding = false;

    FightStarts::ForEach([](FightStart, auto prepare) { prepare(); });
    if (change.curtain.isResetDPS)
        EventUtils::TriggerEventListener(EventName::RefreshDps);
}

static const FightStarts::Fill told{ FightStart::Told,
    +[] {
        EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
        for (const EventName event : { EventName::RefreshStage, EventName::RefreshSkin, EventName::StageTransition })
            EventUtils::TriggerEventListener(event);
    } };

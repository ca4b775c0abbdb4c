#pragma once
#include "engine/FeatureCalls.h"
#include "engine/Handler.h"
#include "engine/Task.h"
#include "framework/SingletonBehaviour.h"
#include "framework/UIUtils.h"

class EnemyGenerator;
struct MetaContentsConquestInfo;
struct MetaContentsInfo;

// What is made ready for each new fight, in this order. Features fill their places.
enum class FightStart { PassiveSkills, Pets, Perks, Told, ActiveSkills, GuardianSkills, Book, Count };
using FightStarts = FeatureCalls<FightStart, void()>;

// Which fight runs. There is always exactly one: the road's present stage, its boss, or a run of some contents. A change
// darkens the screen, puts the old fight away and begins the new one; a newer change takes the place of one under way.
class StageManager : public SingletonBehaviour<StageManager> {
public:
    enum class Type { Stage, Boss, Contents };

    Type CurrentStageType() const { return currentStageType; }
    EnemyGenerator* CurEnemyGenerator() const { return curEnemyGenerator.Get(); }
    bool IsChangingStage() const { return isChangingStage; } // no fight does anything then
    bool CanChangePreset() const;                            // not while a fight's own one is in force, which lasts until the screen is dark
    bool IsOver() const { return isEnding; }                 // won or lost; until the next fight begins, nobody has anything to strike
    bool CanRetreat() const { return !IsOver(); }

    // --- to another fight
    struct Curtain {
        bool isResetDPS = false; // the damage meter begins anew
        bool isFade = true;
        std::string_view fadeDepth = UIUtils::DEPTH_20;
        Handler<> onFadeOut = {}; // when the screen is dark
    };
    void ChangeStage(int level);
    void ChangeHighStage();
    void ChangeCurrentStage(Curtain curtain);
    void ChangeBossStage();
    LifeTask ChangeCurrentStageWithGameStart();
    // False when it can't begin: a ticket is missing, or there is no such stage of it. Nothing has changed then.
    bool StartContents(const MetaContentsInfo* metaContentsInfo, int level, Handler<> onFadeOut = {});
    void StartGuildRaid();

    // --- the ends of fights. The field stands still until the next one begins.
    struct Fail {
        float delay = 0; // seconds
        bool isShowFailPopup = false, isStageDown = false, isPlayerDead = false;
    };
    void ClearStage();
    void FailStage(Fail fail);
    LifeTask ClearContents(const MetaContentsInfo* metaContentsInfo, int level, int millisecondDelay);
    LifeTask FailContents(bool isShowFailPopup);
    LifeTask ClearConquest(const MetaContentsConquestInfo* metaConquestInfo, double score, int millisecondDelay);
    void RetreatConquest(const MetaContentsConquestInfo* metaConquestInfo);
    LifeTask EndGuildRaid(int millisecondDelay);
    void RetreatGuildRaid();
    LifeTask EndWorldBoss(int millisecondDelay);
    void RetreatWorldBoss();

private:
    struct Change {
        Type type = Type::Stage;
        int contentsId = -1;
        int level = 1; // of the road, or within the contents
        float delay = 0;
        Curtain curtain = {};
    };
    LifeTask Begin(Change change);
    void BeginOnRoad(Change change); // to a level that the road has
    struct Fight {
        Name generator;
        Vec3 playerPos;
    };
    Fight EnterRoad(int level);
    Fight EnterBoss(int level);
    Fight EnterContents(const Change& change); // without a generator when one of its rows is missing
    void StartFight(const Fight& fight, const Change& change);
    void AnnounceBoss() const;
    void Freeze();
    void Retreat(Handler<> onFadeOut);

    Type currentStageType = Type::Stage;
    Ref<EnemyGenerator> curEnemyGenerator;
    bool isChangingStage = false;
    bool isEnding = false; // until the next fight has begun
    CancelSource stageChangeCTS;
};

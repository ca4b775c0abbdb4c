#pragma once
#include "battle/DamageRace.h"
#include "conquest/WorldBossRecords.h"
#include "engine/Task.h"

class Label;
class SoundPlayer;

// A world boss, the mightiest foe of the week. He rises from what is left of him, grows with each level to which the hero drives him up,
// and breaks down once all players together have beaten him. The best of them fight at the hero's side.
class WorldBossController : public DamageRaceBossController {
public:
    using DamageRaceBossController::SetInfo;
    void SetInfo(EnemyRow info, const MetaEnemyThemeInfo* theme, double atk, double hp, Handler<CharacterController&> onDeath, EnemyRank rank = {}) override;
    void Fall(); // for good
    bool HasFallen() const { return hasFallen; }

    void OnStep() override;
    void OnSpawnEnter() override;
    FIELDS(DamageRaceBossController)

private:
    LifeTask Appear();
    void Grow();

    int shownLevel = 0, growth = 0;
    float rest = 0; // seconds until he may grow again
    bool hasFallen = false;
};

// Another player who fights the same boss. He is only seen: what he deals is in his own record.
class WorldBossAlly : public Component {
public:
    static void Join(WorldBossController& boss, const WorldBossRecords::Ally& player, Vec2 place); // seen from the boss

    void OnCreated() override;
    void OnFrame() override;
    FIELDS(Component, nameText)

private:
    LifeTask Fight(Vec2 place);
    void Face(bool isLeft);

    Needed<Label> nameText;
    Figure* figure = nullptr;
    AnimationController* animator = nullptr;
    LifeRef<WorldBossController> boss;
};

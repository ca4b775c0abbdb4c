#pragma once
#include "battle/ContentsRuns.h"
#include "battle/EnemyGenerator.h"

// Base of the fights that are started from a screen. Whoever derives from it sends the enemies of `run` and says how it ends:
//     ContentsEnemyGenerator   dungeons: so many must fall, or bosses one after the other
//     ContentsTowerGenerator   the same, floor by floor
//     ClimbGenerator           stage after stage, as far as the hero comes: the abyss, forts of the conquest
//     DamageRaceGenerator      one who can't be killed: what counts is the damage
class ContentsGenerator : public EnemyGenerator {
public:
    void StartGenerate(int contentsId, int level) final;
    void Retreat() final { run.Retreat(); }
    EnemyControllerBase* Boss() const override;

    void OnEnabled() override;
    FIELDS(EnemyGenerator)

protected:
    virtual void SendFirst() = 0;
    virtual void EndRun(End end) = 0;
    void OnEnd(End end) final;

    struct Foe {
        EnemyRow info;
        const MetaEnemyThemeInfo* theme = nullptr;
    };
    std::vector<Foe> FindFoes() const;                                      // all who may come, as their table has them
    Foe MakeFoe(MetaEnemyInfo info, const MetaEnemyThemeInfo* theme) const; // weak against the elements of this run
    static std::string NameOf(const Foe& foe);
    static float RespawnSeconds(); // until a fallen one's place is taken

    ContentsRun run;
};

#pragma once
#include "battle/HitUtils.h"
#include "companions/WornPieces.h"
#include "engine/Figure.h"
#include "tactics/PetUtils.h"
#include <array>

class AnimationController;

// A pet above the hero's head. He is stronger by its element while it is out, and from the eighth on it attacks by itself: it bites whom its
// template covers, or sends the shots of its row. Its blow falls when its clip says "hit".
class PetControllerBase : public Component {
public:
    void SetInfo(const MetaPetInfo& row, int place);
    const MetaPetInfo& Row() const { return *metaInfo; }

    void OnCreated() override;
    void OnEnabled() override;
    void OnFrame() override;
    void OnLateFrame() override;
    void OnDisabled() override { TakeBack(); }
    FIELDS(Component, range, isAtHero, radius, step)

private:
    struct Target {
        LifeRef<EnemyControllerBase> enemy;
        Vec2 place;
    };

    void Refresh(); // what it gives the hero
    void TakeBack();
    void Face(bool isLeft);
    void Rest(); // from now on, and for its whole cool time
    bool FindTargets();
    void OnFigureEvent(const Figure::Happening& happening);
    void OnFigureEnd(const Figure::Happening& happening);
    void Strike();
    void Bite(const Target& target) const;
    double DamageRate() const;

    // Of its template.
    float range = 0;       // where it looks for enemies; 0: it only helps
    bool isAtHero = false; // its shot needs no target
    float radius = 0;      // of a bite; 0: one enemy alone
    float step = 0;        // seconds from one shot to the next

    Figure* figure = nullptr;
    AnimationController* animator = nullptr;
    Vec3 home; // of its figure in the template
    const MetaPetInfo* metaInfo = nullptr;
    std::array<double, enumCount<ElementType>> given{}; // to the hero's damage, by element
    std::vector<Target> targets;
    double wait = 0;
    bool isAttacking = false, isTurned = false; // towards its one target, whatever the hero does
};

class PetManager : public WornPieces<PetManager, PetUtils, PetControllerBase> {};

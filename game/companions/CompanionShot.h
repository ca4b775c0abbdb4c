#pragma once
#include "battle/Debuffs.h"
#include "battle/HitUtils.h"
#include "engine/GameObject.h"
#include <optional>
#include <vector>

class Figure;

// What whoever sends a shot gives it on its way.
struct ShotOrder {
    Blow blow;
    Name hitEffect; // on each one it hits, and where it arrives
    Name hitSound;
    float hitVolume = 0;
    LifeRef<EnemyControllerBase> target = {}; // whom it is for,
    std::optional<Vec2> goal = {};            // and where he stands, or has fallen
    LifeRef<EnemyControllerBase> passes = {}; // whom it doesn't touch
    float angle = 0;                          // degrees: its way
    bool isLeft = false;
    float delay = 0;               // seconds until it shows itself
    DebuffParameters weakens = {}; // for the debuff of its template
    float life = 0, cycle = 0;     // in place of its template's; a cycle without a length has no blows
};

// Stays: at its target, or where it was sent from. Hunts: to its target, or to where he has died; there it strikes and ends.
NAMED_ENUM(ShotWay, Stays, Ahead, Hunts)
NAMED_ENUM(ShotHits, InTime, Entering, First) // all inside at its moments; each one who comes inside; or only the first one, and then it ends

// What passives and pets release: it flies or stays, and strikes in its own time. Its template says how.
class CompanionShot : public Component {
public:
    static void Send(Name path, Vec3 place, const ShotOrder& order);

    void OnCreated() override;
    void OnFrame() override;
    void OnDisabled() override { order.reset(); }
    FIELDS(Component, way, speed, distance, isTurning, isOnGround, hits, life, first, cycle, strikes, box, middle, radius, pull, leaps, debuff, hasHitEffect,
        shake)

private:
    void Begin(const ShotOrder& next);
    void Move(float passed);
    void Arrive();
    void Leap();
    void Strike();
    void Touch();
    void Hit(EnemyControllerBase& enemy);
    void PointToGoal();
    void ShowFigures(bool isShown);
    void End() { Object().SetActive(false); }
    BlowShape Shape() const { return { box, middle, radius }; }

    // Of its template. Times are seconds.
    ShotWay way{};
    float speed = 10;        // units a second
    float distance = 0;      // after which it ends; 0: none
    bool isTurning = false;  // towards its target, while he lives
    bool isOnGround = false; // it stays at its target's feet, not at his middle
    ShotHits hits{};
    float life = 1;
    float first = 0, cycle = 0.1f; // its blows: the first, and from one to the next
    int strikes = 1;
    Vec2 box, middle; // what it covers: see BlowShape
    float radius = 0;
    float pull = 0;    // units a second by which it draws in whom it covers
    int leaps = 0;     // to other enemies
    DebuffId debuff{}; // of whom it weakens before it hits
    bool hasHitEffect = true;
    Vec2 shake; // of the camera with each blow: seconds and strength

    std::vector<Figure*> figures;
    std::optional<ShotOrder> order; // while it is on its way
    Vec2 goal;
    Vec3 ownScale;
    float elapsed = 0, flown = 0, opening = 0, pace = 0, lasts = 0;
    int struck = 0, leapt = 0;
    bool isShown = false;
    std::vector<const EnemyControllerBase*> met; // inside it a frame ago, or hit by an earlier leap
};

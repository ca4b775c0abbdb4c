#pragma once
#include "battle/Hit.h"
#include "data/SkillTables.h"
#include "engine/Geometry.h"
#include "engine/Name.h"
#include <limits>

class Component;
class EnemyControllerBase;
class GameObject;
struct MetaGuardianInfo;

// A blow of the hero's side: who is credited with it, its elements, and its share of a plain hit (1.5 is half as much again).
struct Blow {
    AttackMethod method{};
    ElementTypes elementTypes;
    Name dataId;
    double rate = 1;

    Blow(AttackMethod method, ElementTypes elementTypes, Name dataId, double rate = 1) : method(method), elementTypes(elementTypes), dataId(dataId), rate(rate)
    {
    }
    Blow(const MetaSkillInfo& row, double rate) : Blow(AttackMethod::ActiveSkill, row.elementTypes, row.dataId, rate) {}
    Blow(const MetaPassiveSkillInfo& row, double rate) : Blow(AttackMethod::PassiveSkill, row.elementTypes, row.dataId, rate) {}
    Blow(const MetaPetInfo& row, double rate) : Blow(AttackMethod::PetAttack, row.elementTypes, row.dataId, rate) {}
    Blow(const MetaGuardianInfo& row, double rate);
};

inline constexpr float everywhere = std::numeric_limits<float>::infinity(); // a range without an end

// Where it lands: HitArea(place, 3) is a circle, HitArea(box) a box, HitArea::Everywhere() the whole field.
class HitArea {
public:
    HitArea(Vec2 middle, float radius) : middle(middle), size(radius, radius), shape(Shape::Circle) {}
    HitArea(const Box& box) : middle(box.Middle()), size(box.Size()), shape(Shape::Box) {}
    static HitArea Everywhere() { return {}; }

private:
    friend struct EnemiesInside;
    HitArea() = default;
    Vec2 middle, size;
    enum class Shape { Everywhere, Circle, Box } shape = Shape::Everywhere;
};

// What an object covers, seen from its place when it looks to the right: a box around `middle`, or a circle; without either the whole field.
// It grows and turns with the object.
struct BlowShape {
    Vec2 box, middle;
    float radius = 0;
    HitArea Area(const GameObject& object, Vec2 place) const;
    bool Covers(const GameObject& object, const EnemyControllerBase& enemy) const; // of those in its area: a turned box covers only a part of it
};

// The living enemies inside an area as it was hit; a blow may end lives, but not this list.
struct EnemiesInside {
    explicit EnemiesInside(const HitArea& area);
    EnemyControllerBase* const* begin() const { return enemies; }
    EnemyControllerBase* const* end() const { return enemies + count; }
    EnemyControllerBase* enemies[128];
    std::size_t count = 0;
};

// Every hit on an enemy goes through here.
//
//     HitUtils::Strike(HitArea(place, 3), { *row, rate }, [&](EnemyControllerBase& enemy, CriticalType) { struck.push_back(&enemy); });
namespace HitUtils {
CriticalType Strike(EnemyControllerBase& enemy, const Blow& blow);

// What strikes later than it was sent out calls this as it sets out: it goes when the next fight begins, and strikes nobody there.
void EndWithFight(Component& sent);

// Strikes all inside, and tells of each one. Answers how many they were.
template<class Then>
int Strike(const HitArea& area, const Blow& blow, Then&& then)
{
    int struck = 0;
    for (EnemyControllerBase* enemy : EnemiesInside(area)) {
        then(*enemy, Strike(*enemy, blow));
        struck++;
    }
    return struck;
}
inline int Strike(const HitArea& area, const Blow& blow)
{
    return Strike(area, blow, [](EnemyControllerBase&, CriticalType) {});
}

// The living ones within a range, the nearest first; those who came earlier win a tie.
struct NearEnemy {
    float sqrDistance;
    EnemyControllerBase* enemy;
};
std::span<NearEnemy> FindNear(Vec2 from, float range, std::span<NearEnemy> buffer);

// Rank 1 is the second nearest. When there are too few, the nearest one; null when there is none.
EnemyControllerBase* FindNearest(Vec2 from, int rank = 0, float range = everywhere);
}

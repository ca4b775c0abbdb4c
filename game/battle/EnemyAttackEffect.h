#pragma once
#include "engine/GameObject.h"

class Particles;
class PlayerController;
class Trail;

// What a ranged enemy shoots. It flies straight to where the hero stood, so he can step aside, and goes when it has hit him or
// after three seconds.
class EnemyAttackEffect : public Component {
public:
    void SetInfo(Vec3 firePos, Vec3 destination, double atk, bool isBoss);

    void OnCreated() override;
    void OnFrame() override;
    FIELDS(Component, moveSpeed, explosionPrefabPath)

private:
    void Hit(PlayerController& player);
    float moveSpeed = 55; // units a second
    Name explosionPrefabPath;
    double atk = 30;
    float left = 0; // seconds
    Vec2 direction;
    Vec3 originScale{ 1, 1, 1 };
    std::vector<Trail*> trailRenderers;
    std::vector<Particles*> particles;
};

#pragma once
#include "engine/Name.h"
#include "engine/Task.h"
#include "framework/SingletonBehaviour.h"

class EnemyControllerBase;
class SpriteRenderer;
class Trail;

// What a fallen enemy leaves: his row's drops, each with its chance, and experience.
namespace KillReward {
void Pay(const EnemyControllerBase& enemy);
}

// Shows a thing that was dropped: it bursts out, lies for a moment and flies to the hero, who owns it already.
class DropItem : public Component {
public:
    void SetInfo(Vec3 pos, Name itemId);

    void OnDisabled() override;
    void OnFrame() override;
    FIELDS(Component, spriteRenderer, glow, outline, trail)

private:
    Needed<SpriteRenderer> spriteRenderer, glow, outline; // the glow behind it tells that it is rare, the outline that it is no coin
    Ref<Trail> trail;
    Name itemId; // none: hidden
    Vec3 start, rest;
    float age = 0, delay = 0; // seconds, and those until it flies
    float speed = 0;          // units a second
};

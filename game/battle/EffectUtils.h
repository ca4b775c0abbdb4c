#pragma once
#include "engine/GameObject.h"

class CharacterController;
class EnemyControllerBase;
class Figure;

// An effect that the pool hands out: it goes when its figure's clip has ended, or when the fighter is gone whom it follows.
class BattleEffect : public Component {
public:
    void OnCreated() override;
    void OnDisabled() override { isFollowing = false; }
    void OnFrame() override;
    void EndWithFight()
    {
        if (!isFollowing)
            Object().SetActive(false);
    }
    FIELDS(Component)

private:
    friend class EffectPlayer;
    Figure* figure = nullptr;
    LifeRef<CharacterController> target;
    bool isFollowing = false;
};

// Effects by their path: a template with a BattleEffect at its root, or a figure ("figures/effects/fire"), whose clip `play` is
// then shown. None when there is nothing at the path.
namespace EffectUtils {
inline constexpr float DefaultEffectDuration = 2;

struct Options {
    float scale = 1;
    bool isLeft = false;
    bool isOnTop = false; // a blow of the hero's own or on him: it is seen over the bodies, all else between them
    bool isNews = false;  // it doesn't only please: the player sees it with simple effects, too
    CharacterController* follows = nullptr;
};
BattleEffect* Show(Name path, Vec3 place, Options options = {});     // of a hit, a death, an arrival: with simple effects only news
void ShowHit(Name path, const EnemyControllerBase& enemy);           // what a blow leaves on his body: on a boss it is seen
BattleEffect* ShowOn(CharacterController& fighter, Name path);       // at his feet, over and over, until it is switched off or he is gone
void ShowClip(Name folderAndClip, Vec3 place, Options options = {}); // "slash/down", as the events of clips name them

// Before the next fight: nothing of the last one flies apart in it. What follows a fighter stays with him.
void EndWithFight();

// Switches an effect off after so many seconds.
void AutoDisable(GameObject* effect, float duration = DefaultEffectDuration);
}

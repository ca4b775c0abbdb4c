#pragma once
#include "engine/Particles.h"
#include "engine/Task.h"
#include "engine/Trail.h"

// Begins the particles and trails below it anew at each showing, after a delay if there is one.
class ParticleAutoPlay : public Component {
public:
    LifeTask Play();

    void OnEnabled() override { Play(); }
    FIELDS(Component, delay, holderGbj, childParticleEmitters, childTrails)

private:
    float delay = 0;           // scaled seconds
    Ref<GameObject> holderGbj; // hidden meanwhile
    std::vector<Ref<Particles>> childParticleEmitters;
    std::vector<Ref<Trail>> childTrails;
};

// The same for one effect on a screen, at its first showing only.
class UIParticleAutoPlay : public Component {
public:
    void OnSetUp() override
    {
        if (!particle)
            particle = Object().GetInChildren<Particles>(GameObject::Hidden::Include);
    }
    void OnStarted() override
    {
        if (particle)
            particle->Restart();
    }
    FIELDS(Component, particle)

private:
    Ref<Particles> particle;
};

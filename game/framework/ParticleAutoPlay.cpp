#include "framework/ParticleAutoPlay.h"

COMPONENT(ParticleAutoPlay)
COMPONENT(UIParticleAutoPlay)

LifeTask ParticleAutoPlay::Play()
{
    if (delay > 0) {
        if (holderGbj)
            holderGbj->SetActive(false);
        co_await GameTime::Delay(delay);
    }
    if (holderGbj)
        holderGbj->SetActive(true);
    for (const auto& particles : childParticleEmitters)
        if (particles)
            particles->Stop(), particles->Play();
    for (const auto& trail : childTrails)
        if (trail)
            trail->Clear();
}

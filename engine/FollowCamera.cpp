#include "engine/FollowCamera.h"
#include "engine/Context.h"
#include "engine/Loop.h"
#include "engine/Task.h"

COMPONENT(FollowCamera)

class FollowCameras {
public:
    std::vector<FollowCamera*> all;
    void Run()
    {
        for (FollowCamera* camera : all)
            camera->Follow(static_cast<float>(GameTime::Delta()));
    }
};

static const Loop::Part followCameras{ Loop::Place::Camera, [] { State<FollowCameras>().Run(); } };

void FollowCamera::OnEnabled()
{
    State<FollowCameras>().all.push_back(this);
    hasPlace = false;
}

void FollowCamera::OnDisabled() { std::erase(State<FollowCameras>().all, this); }

// Smooth, between -1 and 1, and never the same way twice for long.
static float Noise(float time, float seed) { return 0.6f * std::sin(time + seed) + 0.4f * std::sin(time * 2.3f + seed * 2.7f); }

void FollowCamera::Follow(float seconds)
{
    if (!hasPlace)
        place = Object().Position();
    if (target) {
        const Vec3 to{ target->Position().XY() + aim, place.z };
        const bool isThere = !hasPlace || lag <= 0 || (to - place).SqrLength() > leap * leap;
        const Vec3 behind = isThere ? Vec3{} : (place - to) * std::exp(-seconds / lag);
        const float distance = behind.Length();
        isOnItsWay = (isOnItsWay || target != followed) && distance > most;
        followed = target;
        place = to + (isOnItsWay || distance <= most ? behind : behind * (most / distance));
    }
    hasPlace = true;
    noiseTime = amplitude > 0 && frequency > 0 ? noiseTime + seconds * frequency * 38 : 0;
    const Vec2 shaken = noiseTime > 0 ? Vec2{ Noise(noiseTime, 1), Noise(noiseTime, 4) } * (amplitude * 0.1f) : Vec2{};
    Object().SetPosition(place + Vec3(shaken));
}

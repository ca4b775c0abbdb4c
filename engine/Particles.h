#pragma once
#include "engine/Graphic.h"
#include "engine/Picture.h"
#include <cstdint>
#include <memory>
#include <vector>

// How an effect of many small things behaves, read from content/particles/<name>.json. The README there says what the
// fields mean.
class ParticleEffect : public Asset {
public:
    static std::shared_ptr<ParticleEffect> Read(Name path); // "particles/glitter"

    struct Emitter {
        PictureRef picture;
        bool isGlow = false, isLooping = false, follows = false;
        float wait = 0, seconds = 1, rate = 0;
        int burst = 0, most = 200;
        Vec2 life{ 1, 1 }, area, aim{ 0, 360 }, speed, pull, size{ 20, 20 }, turn, spin; // ranges, but for `area` and `pull`
        float drag = 0;
        std::vector<float> grow{ 1 };
        std::vector<Color> colors{ Color{} };
    };
    std::vector<Emitter> emitters;
};

// Plays such an effect where its object is, in the world or on a screen, in scaled time.
class Particles : public Graphic {
public:
    bool playsWhenShown = true;

    void SetEffect(Name path); // a missing one changes nothing
    void Play();               // from the beginning; what still lives goes on
    void Stop();               // nothing new appears, what lives runs out
    void Clear() { particles.clear(); }
    void Restart() { Clear(), Play(); }
    bool IsPlaying() const { return isEmitting || !particles.empty(); }

    void Draw(Painter& painter, const Affine& place, Color tint) override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnLateFrame() override;
    FIELDS(Graphic, effect, playsWhenShown)
    OPERATIONS(Particles, Graphic, Play, Stop, Clear, Restart)

private:
    struct Particle {
        int emitter;
        Vec2 at, speed;
        float age, life, size, angle, spin;
    };
    bool Load();
    float Random(Vec2 range);
    void Emit(int emitter, int count);

    Name effect;
    std::shared_ptr<ParticleEffect> data;
    std::vector<Particle> particles;
    std::vector<float> due; // of each emitter: how much of the next particle is there already
    float time = 0;         // since the beginning
    bool isEmitting = false;
    std::uint32_t random = 1;
};

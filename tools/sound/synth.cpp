// Makes every sound of the game out of text files: scores in music/, short sounds in effects/.
//
//   synth <folder with music/ and effects/> <folder for the sounds> [--parts] [name ...]
//
// Music is packed as Ogg Vorbis, which keeps loops exact; effects as engine/PackedSound.h tells. Names limit the run to these files.
// --parts also writes each piece's melody and its accompaniment alone.
// The same texts always give the same sounds. content/sounds/README.md explains both notations.
#include "tools/sound/Pack.h"
#include <algorithm>
#include <array>
#include <atomic>
#include <cmath>
#include <cstdint>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <functional>
#include <iostream>
#include <map>
#include <numbers>
#include <sstream>
#include <stdexcept>
#include <string>
#include <thread>
#include <vector>
#include <vorbis/vorbisenc.h>

namespace {

constexpr int rate = 44100; // samples in a second
constexpr double tau = 2 * std::numbers::pi;

using Signal = std::vector<float>;    // one channel
using Stereo = std::array<Signal, 2>; // left and right

size_t Samples(double seconds) { return static_cast<size_t>(std::max(0.0, seconds) * rate); }
double FromDecibel(double decibel) { return std::pow(10.0, decibel / 20); }
double ToDecibel(double factor) { return 20 * std::log10(std::max(factor, 1e-9)); }

// ---------------------------------------------------------------------------------------------------------------------
// Building blocks

// Our own random numbers, because those of the standard library may differ from one computer to the next.
struct Random {
    uint32_t state;
    explicit Random(uint32_t seed) : state(seed * 2654435761u + 88172645u) { Next(), Next(); }
    float Next() // -1 to 1
    {
        state ^= state << 13, state ^= state >> 17, state ^= state << 5;
        return static_cast<float>(state) / 2147483648.0f - 1;
    }
};

// Takes away what lies above a frequency, gently (6 dB an octave).
struct LowPass {
    float share, value = 0;
    explicit LowPass(double hz) : share(static_cast<float>(1 - std::exp(-tau * std::min(hz, 20000.0) / rate))) {}
    float operator()(float in) { return value += share * (in - value); }
};

// Lets a band around a frequency through. The frequency may move while it sounds.
struct BandPass {
    double width, g = 0, first = 0, second = 0; // width 2 is wide, 0.05 rings
    BandPass(double hz, double width) : width(width) { Move(hz); }
    void Move(double hz) { g = std::tan(tau / 2 * std::clamp(hz, 20.0, 18000.0) / rate); }
    float operator()(float in)
    {
        double band = (first + g * (in - second)) / (1 + g * (g + width));
        double low = second + g * band;
        first = 2 * band - first, second = 2 * low - second;
        return static_cast<float>(band * width);
    }
};

// The general filter with two poles, for measuring loudness.
struct Biquad {
    double b0, b1, b2, a1, a2, x1 = 0, x2 = 0, y1 = 0, y2 = 0;
    double operator()(double in)
    {
        double out = b0 * in + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
        x2 = x1, x1 = in, y2 = y1, y1 = out;
        return out;
    }
};

// Rises to 1 within the attack, stays until `seconds`, then dies away within the release.
double Envelope(double time, double attack, double seconds, double release)
{
    double rise = std::min(1.0, time / attack);
    double fall = std::clamp(1 - (time - seconds) / release, 0.0, 1.0);
    return rise * (2 - rise) * fall * fall;
}

// ---------------------------------------------------------------------------------------------------------------------
// Instruments. Each turns a note into one channel of sound.

struct Note {
    double hz = 440;
    double fromHz = 0;   // glide from here, 0 when the note starts on its pitch
    double seconds = 1;  // how long it is held; most instruments ring on
    double strength = 1; // 0.5 soft, 1 normal, 1.5 hard: louder, and brighter too
    double attack = 0;   // seconds, 0 for the instrument's own
    uint32_t seed = 1;

    // Melodies glide quickly into a note, sweeps (glide as long as the note) take their time.
    double HzAt(double time, double glide) const
    {
        if (fromHz <= 0 || time >= glide)
            return hz;
        double way = time / glide;
        return fromHz * std::pow(hz / fromHz, way * way * (3 - 2 * way));
    }
};

struct StringKind {
    double ring;     // seconds until a middle note has died away
    double shine;    // the same for what lies around 4000 Hz
    double pick;     // where it is plucked, as a share of the string: near the end is thin, the middle is round
    double hardness; // Hz up to which the plectrum excites the string
    double release;  // seconds it goes on after its time
};

// A wave runs around in a loop as long as one period and loses a little on each round, the high parts most.
Signal Pluck(const Note& note, const StringKind& kind)
{
    double ring = kind.ring * std::pow(300 / note.hz, 0.4);
    Signal out(Samples(std::min(ring, note.seconds + kind.release)));
    Random random(note.seed);

    for (double cents : { -0.7, 0.8 }) { // two strings, never quite the same
        double hz = note.hz * std::exp2(cents / 1200), period = rate / hz, turn = tau / period;

        // Choose the mix of neighbouring samples that damps 4000 Hz as wanted.
        double keep = std::pow(10, -3 * period / rate / ring);
        double high = std::pow(10, -3 * period / rate / std::min(kind.shine, ring)) / keep;
        double wanted = (1 - high * high) / (2 * (1 - std::cos(tau * 4000 / rate)));
        double blur = (1 - std::sqrt(std::max(0.0, 1 - 4 * wanted))) / 2;

        // Blur and a fraction of a sample both delay the wave; together with whole samples they make the period exact.
        double blurDelay = std::atan2(blur * std::sin(turn), 1 - blur + blur * std::cos(turn)) / turn;
        int whole = static_cast<int>(period - blurDelay - 0.3);
        double rest = period - blurDelay - whole;
        double tune = std::sin((1 - rest) * turn / 2) / std::sin((1 + rest) * turn / 2);

        // The wave at the start holds the overtones that this place and plectrum give, out of step so that it has no spike.
        Signal loop(whole);
        for (int n = 1; n * hz < std::min(4 * kind.hardness, 12000.0); n++) {
            double soft = std::pow(n * hz / (kind.hardness * note.strength), 2);
            double loudness = std::sin(tau / 2 * n * kind.pick) / (n * kind.pick) / (1 + soft);
            for (int i = 0; i < whole; i++)
                loop[i] += static_cast<float>(loudness * std::sin(tau * n * i / whole + 0.4 * n * n));
        }
        for (float& sample : loop)
            sample += 0.03f * random.Next();

        double last = 0, tuneIn = 0, tuneOut = 0;
        for (size_t i = 0, at = 0; i < out.size(); i++, at = at + 1 == loop.size() ? 0 : at + 1) {
            double wave = loop[at], damped = keep * ((1 - blur) * wave + blur * last);
            last = wave;
            tuneOut = tune * (damped - tuneOut) + tuneIn;
            tuneIn = damped;
            loop[at] = static_cast<float>(tuneOut);
            out[i] += static_cast<float>(wave);
        }
    }

    BandPass body(240, 0.7), wood(520, 0.5);
    for (size_t i = 0; i < out.size(); i++) {
        double time = static_cast<double>(i) / rate;
        out[i] = static_cast<float>((out[i] + 0.7 * body(out[i]) + 0.5 * wood(out[i])) * note.strength * Envelope(time, 0.0015, note.seconds, kind.release));
    }
    if (note.fromHz <= 0)
        return out;

    // The left hand pulls the string: play the finished sound slower or faster until the pitch is reached.
    Signal bent(out.size());
    double place = 0;
    for (size_t i = 0; i < bent.size() && place + 1 < out.size(); i++) {
        auto at = static_cast<size_t>(place);
        float part = static_cast<float>(place - at);
        bent[i] = out[at] * (1 - part) + out[at + 1] * part;
        place += note.HzAt(static_cast<double>(i) / rate, 0.14) / note.hz;
    }
    return bent;
}

struct WindKind {
    std::function<double(int, double)> overtone; // loudness of the n-th overtone, which lies at that many Hz
    double attack, release;                      // seconds
    double vibrato;                              // in hundredths of a half tone
    double breath;                               // noise of air or bow, as a share
    double glide = 0.09;                         // seconds
};

// Held notes: flute, fiddle and mouth organ. Overtones are added up one by one.
Signal Hold(const Note& note, const WindKind& kind)
{
    double attack = note.attack > 0 ? note.attack : std::min(kind.attack, note.seconds * 0.4);
    Signal out(Samples(note.seconds + kind.release));
    Random random(note.seed);
    std::array<double, 24> loudness{};
    int count = 0;
    for (double n = 1; count < 24 && n * note.hz < 11000; n++, count++)
        loudness[count] = kind.overtone(count + 1, n * note.hz) * std::pow(note.strength, 0.12 * count);

    BandPass air(note.hz * 2, 1.2);
    double phase = 0, wander = 0;
    for (size_t i = 0; i < out.size(); i++) {
        double time = static_cast<double>(i) / rate;
        double depth = std::clamp((time - 0.22) / 0.5, 0.0, 1.0); // players let a note stand before it trembles
        double wave = std::sin(tau * 5.1 * time + wander) * depth;
        wander += random.Next() * 0.004;
        double hz = note.HzAt(time, kind.glide) * std::exp2(kind.vibrato * wave / 1200);
        phase = std::fmod(phase + tau * hz / rate, tau);

        // sin(n x) follows from the two before it, so one sine and one cosine are enough.
        double before = 0, now = std::sin(phase), twice = 2 * std::cos(phase);
        double ground = loudness[0] * now, colour = 0;
        for (int n = 1; n < count; n++) {
            double next = twice * now - before;
            before = now, now = next;
            colour += loudness[n] * now;
        }
        double arc = 0.75 + 0.25 * std::sin(tau / 2 * std::min(1.0, time / note.seconds)); // breath and bow swell and sink
        double envelope = Envelope(time, attack, note.seconds, kind.release) * arc;
        double noise = air(random.Next()) * kind.breath * (1 + 2 * std::exp(-time / 0.04));
        out[i] = static_cast<float>((ground + colour * (0.4 + 0.6 * envelope) + noise) * envelope * (1 + 0.08 * wave) * note.strength);
    }
    return out;
}

struct Partial {
    double ratio, loudness, ring; // ring: seconds until it is 60 dB down
};

struct StruckKind {
    std::vector<Partial> partials; // the first one rings longest
    double drop = 0;               // how much higher the first moment is: the skin of a drum
    double bloom = 0.001;          // seconds until the sound is full: long for gongs
    double stick = 0;              // loudness of the hit itself
    double stickHz = 2000;
};

// Drums, wood, bells and gongs: partials that die away each in its own time.
Signal Strike(const Note& note, const StruckKind& kind)
{
    Signal out(Samples(kind.partials[0].ring));
    std::vector<double> turns(out.size());
    for (size_t i = 1; i < out.size(); i++) {
        double time = static_cast<double>(i) / rate, drop = kind.drop * note.strength * std::exp(-time / 0.035);
        turns[i] = turns[i - 1] + tau * note.HzAt(time, 0.1) * (1 + drop) / rate;
    }
    for (size_t p = 0; p < kind.partials.size(); p++) {
        const Partial& partial = kind.partials[p];
        if (partial.ratio * note.hz > 14000)
            continue;
        double loudness = partial.loudness * std::pow(note.strength, 1 + 0.15 * p);
        double rise = 1 - std::exp(-1 / (kind.bloom * (1 + 0.3 * p) * rate)), risen = 0;
        double fall = std::pow(10, -3 / (partial.ring * rate)), level = loudness;
        for (size_t i = 0; i < out.size() && level > loudness * 0.001; i++, level *= fall) {
            risen += (1 - risen) * rise;
            out[i] += static_cast<float>(std::sin(partial.ratio * turns[i]) * level * risen);
        }
    }
    Random random(note.seed);
    BandPass stick(kind.stickHz, 1);
    double hit = kind.stick * note.strength * note.strength;
    for (size_t i = 0; i < out.size() && hit > 0.0005; i++, hit *= 0.9975)
        out[i] += static_cast<float>(stick(random.Next()) * hit * std::min(1.0, i / 40.0));
    return out;
}

// Moving air: brushes, sleeves, blades. The band moves from one frequency to the other.
Signal Air(const Note& note, double width, double attack)
{
    attack = std::min(note.attack > 0 ? note.attack : attack, note.seconds);
    Signal out(Samples(note.seconds));
    Random random(note.seed);
    BandPass band(note.hz, width), again(note.hz, width);
    for (size_t i = 0; i < out.size(); i++) {
        double time = static_cast<double>(i) / rate;
        if (i % 16 == 0)
            for (BandPass* filter : { &band, &again })
                filter->Move(note.HzAt(time, note.seconds));
        out[i] = static_cast<float>(again(band(random.Next())) * 3 * note.strength * Envelope(time, attack, attack, note.seconds - attack + 0.001));
    }
    return out;
}

// Noise that flickers: fire with its crackling, thunder and rockfalls without.
Signal Flicker(const Note& note, double width, double flickers, double crackles) // both in a second
{
    Signal out(Samples(note.seconds));
    Random random(note.seed);
    BandPass band(note.hz, width), again(note.hz, width), crackle(3000, 0.9);
    LowPass slow(flickers), slower(flickers);
    double wild = 1.7 / std::sqrt(flickers / rate), burst = 0; // brings what the two let through back to about 1
    for (size_t i = 0; i < out.size(); i++) {
        double time = static_cast<double>(i) / rate;
        if (i % 16 == 0)
            for (BandPass* filter : { &band, &again })
                filter->Move(note.HzAt(time, note.seconds));
        double flame = std::clamp(0.8 + slower(slow(random.Next())) * wild, 0.15, 2.2);
        if (random.Next() > 1 - 2 * crackles / rate) {
            burst = 0.4 + 0.6 * std::abs(random.Next());
            crackle.Move(2600 + 1500 * random.Next());
        }
        burst *= 0.985;
        out[i] = static_cast<float>(
            (again(band(random.Next())) * 3 * flame + crackle(random.Next()) * burst * 1.6) * note.strength
            * Envelope(time, note.attack > 0 ? note.attack : 0.02, note.seconds * 0.25, note.seconds * 0.75 + 0.001));
    }
    return out;
}

// Electricity: little cracks at uneven distances, about `hz` in a second, dense at first.
Signal Spark(const Note& note)
{
    Signal out(Samples(note.seconds));
    Random random(note.seed);
    BandPass bright(3000, 1.1), body(1150, 0.8);
    LowPass soft(5500);
    double wait = 0, crack = 0, side = 1;
    for (size_t i = 0; i < out.size(); i++) {
        double time = static_cast<double>(i) / rate, fall = Envelope(time, 0.0015, note.seconds * 0.1, note.seconds * 0.9);
        if (--wait <= 0) {
            wait = rate / note.HzAt(time, note.seconds) * (1 + 0.55 * random.Next()) * (1.6 - 0.6 * fall);
            crack = 0.55 + 0.45 * random.Next();
            side = -side;
        }
        crack *= 0.983;
        double wave = crack * (0.75 * random.Next() + 0.5 * side);
        float heard = soft(bright(static_cast<float>(wave))) + body(static_cast<float>(wave)) * 0.7f;
        out[i] = static_cast<float>(heard * fall * note.strength);
    }
    return out;
}

struct ThroatKind {
    double rough;  // 0 sings, 1 growls
    double breath; // noise, as a share
};

// A living thing: a train of pulses goes through a mouth that opens and closes. The higher the voice, the smaller the mouth.
Signal Cry(const Note& note, const ThroatKind& kind)
{
    Signal out(Samples(note.seconds + 0.08));
    Random random(note.seed);
    double size = std::pow(note.hz / 100, 0.55), phase = 0, pulse = 1, shake = 0, wander = 0;
    std::array<BandPass, 4> mouth{ BandPass(500, 0.22), BandPass(1100, 0.16), BandPass(2400, 0.14), BandPass(3500, 0.2) };
    constexpr std::array places{ 520.0, 1150.0, 2450.0, 3600.0 }, loudness{ 1.0, 0.8, 0.45, 0.25 };
    LowPass soft(std::min(6000.0, 4200 * std::max(1.0, size))), softer(6500), jitter(30), lean(40);
    double attack = note.attack > 0 ? note.attack : std::min(0.05, note.seconds * 0.25);
    for (size_t i = 0; i < out.size(); i++) {
        double time = static_cast<double>(i) / rate, way = std::min(1.0, time / note.seconds);
        double open = std::sin(tau / 2 * std::pow(way, 0.7)); // the mouth, 0 closed
        if (i % 16 == 0)
            for (size_t f = 0; f < mouth.size(); f++)
                mouth[f].Move(places[f] * size * (f < 2 ? 0.72 + 0.4 * open : 0.95 + 0.08 * open));
        wander = jitter(random.Next()) * (0.5 + 1.5 * kind.rough);
        double bend = (note.fromHz > 0 ? 1 : 0.88 + 0.14 * open) * (1 + wander * 0.5); // a cry rises and sinks again
        phase += note.HzAt(time, note.seconds) * bend / rate;
        if (phase >= 1) {
            phase -= 1;
            pulse = -pulse; // a rough voice weakens every other pulse, and none is like the one before
            shake = 1 - kind.rough * (pulse > 0 ? 0.45 : 0) + 0.3 * kind.rough * random.Next();
        }
        double edge = std::min(1.0, phase / std::max(0.05, 3 * note.hz / rate)); // a hard one would hiss
        double flow = phase < 0.6 ? std::sin(tau / 2 * phase / 0.6) : 0;
        double slope = phase < 0.6 ? std::cos(tau / 2 * phase / 0.6) * edge * edge * (3 - 2 * edge) : -2.5 * (1 - phase);
        float wave = soft(static_cast<float>((slope + 0.25 * flow) * shake + random.Next() * kind.breath * (0.4 + flow)));
        double sound = 0.12 * wave;
        for (size_t f = 0; f < mouth.size(); f++)
            sound += mouth[f](wave) * loudness[f] * (f % 2 ? -1 : 1);
        double loud = Envelope(time, attack, note.seconds * 0.55, note.seconds * 0.45 + 0.08) * (0.35 + 0.65 * open);
        sound *= loud * note.strength;
        out[i] = softer(static_cast<float>(sound - lean(static_cast<float>(sound)))); // around the middle
    }
    return out;
}

double Hump(double hz, double centre, double width) // 1 at the centre: a place where a body resounds
{
    return std::exp(-std::pow(std::log2(hz / centre) / width, 2));
}

std::vector<Partial> GongPartials()
{
    std::vector<Partial> partials{ { 1, 1, 4.5 }, { 1.48, 0.5, 4 } };
    Random random(7);
    for (double ratio = 1.9; ratio < 11; ratio *= 1.12 + 0.03 * random.Next())
        partials.push_back({ ratio, 0.42 / std::pow(ratio, 0.6), 5 / std::pow(ratio, 0.7) });
    return partials;
}

struct Instrument {
    double naturalHz; // the pitch of an `x` in a score
    std::function<Signal(const Note&)> play;
};

// clang-format off: the table of the instruments
const std::map<std::string, Instrument> instruments{
    // Strings
    { "zither", { 294, [](const Note& n) { return Pluck(n, { 5.0, 1.2, 0.17, 2800, 3.0 }); } } },
    { "lute", { 294, [](const Note& n) { return Pluck(n, { 2.2, 0.7, 0.12, 3600, 0.5 }); } } },
    { "bass", { 73, [](const Note& n) { return Pluck(n, { 2.6, 0.5, 0.24, 1800, 0.3 }); } } },
    { "fiddle", { 294, [](const Note& n) { return Hold(n, { [](int number, double hz) {
          return std::pow(number, -1.15) * (0.35 + Hump(hz, 620, 0.8) + 0.7 * Hump(hz, 1500, 0.6)) * (hz < 5000 ? 1 : 0.4);
      }, 0.09, 0.14, 22, 0.05 }); } } },

    // Air
    { "flute", { 587, [](const Note& n) { return Hold(n, { [](int number, double) {
          return std::array{ 1.0, 0.38, 0.22, 0.07, 0.04, 0.02 }[std::min(number - 1, 5)] / std::max(1, number - 5);
      }, 0.06, 0.12, 13, 0.09 }); } } },
    { "reed", { 294, [](const Note& n) { return Hold(n, { [](int number, double hz) {
          return std::pow(number, -1.3) * (number % 2 ? 1 : 0.6) * (hz < 2500 ? 1 : 0.3);
      }, 0.5, 0.9, 4, 0.015 }); } } },

    { "horn", { 220, [](const Note& n) { return Hold(n, { [](int number, double hz) {
          return std::pow(number, -0.55) * (0.5 + Hump(hz, 900, 0.9)) / (1 + std::pow(hz / 3200, 3));
      }, 0.07, 0.16, 9, 0.03, 0.14 }); } } },

    { "choir", { 294, [](const Note& n) { return Hold(n, { [](int number, double hz) {
          return std::pow(number, -0.8) * (0.12 + Hump(hz, 640, 0.45) + 0.6 * Hump(hz, 1080, 0.3) + 0.2 * Hump(hz, 2700, 0.4));
      }, 0.22, 0.45, 16, 0.05, 0.16 }); } } },

    // Living things: a beast growls, a small or sad one calls. `choir` is for music, it stays in tune.
    { "throat", { 98, [](const Note& n) { return Cry(n, { 0.9, 0.5 }); } } },
    { "voice", { 440, [](const Note& n) { return Cry(n, { 0.08, 0.12 }); } } },

    // Skins and wood
    { "drum", { 82, [](const Note& n) { return Strike(n, { { { 1, 1, 0.9 }, { 1.59, 0.6, 0.5 }, { 2.14, 0.45, 0.38 },
          { 2.65, 0.4, 0.32 }, { 4.1, 0.4, 0.26 }, { 6.3, 0.35, 0.2 } }, 0.45, 0.001, 1.1, 800 }); } } },
    { "tom", { 175, [](const Note& n) { return Strike(n, { { { 1, 1, 0.4 }, { 1.59, 0.5, 0.22 }, { 2.3, 0.3, 0.15 } },
          0.25, 0.001, 0.4, 1600 }); } } },
    { "block", { 780, [](const Note& n) { return Strike(n, { { { 1, 1, 0.11 }, { 1.47, 0.5, 0.07 }, { 2.6, 0.25, 0.04 } },
          0.02, 0.0006, 0.25, 2500 }); } } },
    { "bamboo", { 420, [](const Note& n) { return Strike(n, { { { 1, 1, 0.16 }, { 2.05, 0.3, 0.07 }, { 3.4, 0.12, 0.04 } },
          0.05, 0.0008, 0.2, 1400 }); } } },

    // Metal
    { "bell", { 587, [](const Note& n) { return Strike(n, { { { 0.5, 0.25, 3.2 }, { 1, 1, 2.6 }, { 1.19, 0.2, 1.5 },
          { 2.0, 0.4, 1.3 }, { 2.74, 0.2, 0.7 }, { 4.1, 0.1, 0.4 } }, 0, 0.0015, 0.04, 3000 }); } } },
    { "chime", { 1175, [](const Note& n) { return Strike(n, { { { 1, 1, 1.3 }, { 2.0, 0.12, 0.7 }, { 2.76, 0.22, 0.45 },
          { 5.4, 0.06, 0.15 } }, 0, 0.001, 0.03, 4000 }); } } },
    { "gong", { 110, [](const Note& n) { return Strike(n, { GongPartials(), 0.015, 0.012, 0.1, 500 }); } } },
    { "blade", { 2100, [](const Note& n) { return Strike(n, { { { 1, 1, 0.5 }, { 1.52, 0.6, 0.4 }, { 2.31, 0.4, 0.25 },
          { 3.17, 0.2, 0.15 } }, 0.03, 0.002, 0.1, 5000 }); } } },

    // Elements
    { "fire", { 700, [](const Note& n) { return Flicker(n, 1.3, 11, 38); } } },
    { "rumble", { 380, [](const Note& n) { return Flicker(n, 0.9, 7, 0); } } },
    { "spark", { 160, Spark } },
    { "drop", { 700, [](const Note& n) { return Strike({ n.hz, n.fromHz > 0 ? n.fromHz : n.hz * 0.55, 0.2, n.strength, 0, n.seed },
          { { { 1, 1, 0.17 }, { 2, 0.08, 0.05 } }, 0, 0.004, 0.03, 2500 }); } } },

    // Noise
    { "wind", { 900, [](const Note& n) { return Air(n, 0.9, 0.03); } } },
    { "hiss", { 5200, [](const Note& n) { return Air(n, 1.3, 0.004); } } },
    { "shaker", { 5200, [](const Note& n) { return Air({ n.hz, 0, 0.09, n.strength, 0.02, n.seed }, 1.2, 0.02); } } },
};
// clang-format on

const Instrument& FindInstrument(const std::string& name)
{
    if (!instruments.contains(name))
        throw std::runtime_error("no instrument is called " + name);
    return instruments.at(name);
}

// ---------------------------------------------------------------------------------------------------------------------
// Room and loudness

// Eight echoes that feed each other. Walls swallow the high parts first.
struct Reverb {
    explicit Reverb(double seconds)
    {
        for (int i = 0; i < 8; i++) {
            lines[i].resize(lengths[i]);
            keep[i] = static_cast<float>(std::pow(10, -3.0 * lengths[i] / rate / seconds) / std::sqrt(8.0));
        }
    }
    std::array<float, 2> operator()(float left, float right)
    {
        std::array<float, 8> echo;
        for (int i = 0; i < 8; i++)
            echo[i] = walls[i](lines[i][place[i]]);
        std::array<float, 2> out{ echo[0] - echo[2] + echo[4] - echo[6], echo[1] - echo[3] + echo[5] - echo[7] };
        for (int step = 1; step < 8; step *= 2) // every line hears every other one
            for (int i = 0; i < 8; i++)
                if (!(i & step)) {
                    float one = echo[i], other = echo[i + step];
                    echo[i] = one + other, echo[i + step] = one - other;
                }
        left -= rumble[0](left), right -= rumble[1](right);
        for (int i = 0; i < 8; i++) {
            lines[i][place[i]] = echo[i] * keep[i] + (i % 2 ? right : left) * 0.35f;
            place[i] = (place[i] + 1) % lengths[i];
        }
        return out;
    }

    static constexpr std::array<int, 8> lengths{ 1187, 1327, 1523, 1693, 1931, 2129, 2357, 2633 }; // samples, primes
    std::array<Signal, 8> lines;
    std::array<float, 8> keep{};
    std::array<int, 8> place{};
    std::vector<LowPass> walls = std::vector<LowPass>(8, LowPass(5200)), rumble = std::vector<LowPass>(2, LowPass(180));
};

void AddRoom(Stereo& dry, const Stereo& send, double seconds, bool isLoop)
{
    Reverb reverb(seconds);
    size_t size = dry[0].size();
    if (isLoop) // the room still rings from the round before
        for (size_t i = size - std::min(size, Samples(2 * seconds)); i < size; i++)
            reverb(send[0][i], send[1][i]);
    for (size_t i = 0; i < size; i++) {
        auto [left, right] = reverb(send[0][i], send[1][i]);
        dry[0][i] += left;
        dry[1][i] += right;
    }
}

// Pan: -100 left, 0 middle, 100 right. A loop puts what rings on past its end at its start.
void Place(const Signal& signal, Stereo& target, size_t start, double factor, double pan, bool isLoop)
{
    double angle = (pan + 100) / 200 * tau / 4;
    size_t size = target[0].size(), count = isLoop ? signal.size() : std::min(signal.size(), size - std::min(size, start));
    for (int side : { 0, 1 }) {
        float gain = static_cast<float>(factor * (side == 0 ? std::cos(angle) : std::sin(angle)));
        for (size_t i = 0, at = start; i < count; i++, at++)
            target[side][at % size] += signal[i] * gain;
    }
}

// How loud people find it (the broadcast measure, ITU-R BS.1770): the power of 0.4 seconds each, a new one every 0.1.
std::vector<double> Powers(const Stereo& sound)
{
    constexpr size_t step = rate / 10;
    std::vector<double> energy(sound[0].size() / step + 4), powers;
    for (const Signal& channel : sound) {
        double k = std::tan(tau / 2 * 1681.97445 / rate), q = 0.70717524, lift = 1.58486470, bend = 1.25872093;
        double unit = 1 + k / q + k * k;
        Biquad head{ (lift + bend * k / q + k * k) / unit, 2 * (k * k - lift) / unit, (lift - bend * k / q + k * k) / unit, 2 * (k * k - 1) / unit,
            (1 - k / q + k * k) / unit };
        k = std::tan(tau / 2 * 38.1354709 / rate), q = 0.50032704, unit = 1 + k / q + k * k;
        Biquad ear{ 1, -2, 1, 2 * (k * k - 1) / unit, (1 - k / q + k * k) / unit };
        for (size_t i = 0; i < channel.size(); i++) {
            double heard = ear(head(channel[i]));
            energy[i / step] += heard * heard / step;
        }
    }
    for (size_t i = 0; i + 3 < energy.size(); i++)
        powers.push_back((energy[i] + energy[i + 1] + energy[i + 2] + energy[i + 3]) / 4);
    return powers;
}

double ToLufs(double power) { return -0.691 + 10 * std::log10(std::max(power, 1e-12)); }

double LoudestLufs(const Stereo& sound) { return ToLufs(std::ranges::max(Powers(sound))); }

double MeanLufs(const Stereo& sound) // of what sounds: without silence, then without what lies 10 below the mean
{
    std::vector<double> powers = Powers(sound);
    double mean = -120;
    for (double gate : { -70.0, 0.0 }) {
        double sum = 0, count = 0;
        for (double power : powers)
            if (ToLufs(power) > (gate < 0 ? gate : mean - 10))
                sum += power, count++;
        mean = ToLufs(sum / std::max(count, 1.0));
    }
    return mean;
}

double Peak(const Stereo& sound)
{
    float peak = 1e-6f;
    for (const Signal& channel : sound)
        for (float sample : channel)
            peak = std::max(peak, std::abs(sample));
    return peak;
}

void Scale(Stereo& sound, double factor)
{
    for (Signal& channel : sound)
        for (float& sample : channel)
            sample *= static_cast<float>(factor);
}

// ---------------------------------------------------------------------------------------------------------------------
// Reading texts

using Words = std::vector<std::string>;
using Numbers = std::map<std::string, double>;

double ToNumber(const std::string& word)
{
    char* end = nullptr;
    double value = std::strtod(word.c_str(), &end);
    if (word.empty() || *end)
        throw std::runtime_error("'" + word + "' should be a number");
    return value;
}

double ToHz(const std::string& word) // "A4", "F#5" or "440"
{
    size_t step = word.empty() ? std::string::npos : std::string("C D EF G A B").find(word[0]);
    if (step == std::string::npos)
        return ToNumber(word);
    bool isSharp = word.size() > 1 && word[1] == '#';
    return 440 * std::exp2((static_cast<double>(step) + isSharp - 9) / 12 + ToNumber(word.substr(isSharp ? 2 : 1)) - 4);
}

// Pairs of a name and a number from a place in the line on, such as `pan -20 room 30`. Only known names are taken.
void ReadOptions(const Words& words, size_t first, Numbers& options)
{
    for (size_t i = first; i < words.size(); i += 2) {
        if (!options.contains(words[i]) || i + 1 == words.size())
            throw std::runtime_error("'" + words[i] + "' is not known here, or has no number");
        options[words[i]] = words[i] == "key" ? ToHz(words[i + 1]) : ToNumber(words[i + 1]);
    }
}

// Hands each line to the reader, without comments, and says in which line a mistake is.
void ReadLines(const std::filesystem::path& path, const std::function<void(const Words&)>& read)
{
    std::ifstream file(path);
    std::string line;
    for (int number = 1; std::getline(file, line); number++) {
        Words words;
        std::istringstream stream(line);
        for (std::string word; stream >> word && word[0] != '#';)
            words.push_back(word);
        try {
            if (!words.empty())
                read(words);
        } catch (const std::exception& error) {
            throw std::runtime_error("line " + std::to_string(number) + ": " + error.what());
        }
    }
}

struct Result {
    Stereo sound, melody, accompaniment; // the last two of music only
    std::string report;
};

// ---------------------------------------------------------------------------------------------------------------------
// Effects: each line is one sound, `time instrument pitch length level`, then options.

struct Effect {
    std::filesystem::path path;
    Numbers settings{ { "loudness", -24 }, { "room", 12 }, { "takes", 1 }, { "vary", 0.7 } };
    int take = 0;                  // each one has other random numbers, is a little higher or lower and not quite as even
    double steps = 0, stretch = 1; // how other effects want it: half tones up, factor for its length
    int depth = 0;                 // of effects within effects
};

Stereo PlayLines(Effect& effect)
{
    Stereo sound{ Signal(Samples(6)), Signal(Samples(6)) };
    if (effect.depth > 4)
        throw std::runtime_error("effects play each other in a circle");
    uint32_t seed = 1 + 1000 * static_cast<uint32_t>(effect.take);
    ReadLines(effect.path, [&](const Words& words) {
        if (effect.settings.contains(words[0]))
            return ReadOptions(words, 0, effect.settings);
        if (words.size() < 5)
            throw std::runtime_error("a sound needs time, instrument, pitch, length and level");
        Numbers options{ { "pan", 0 }, { "attack", 0 }, { "strength", 1 }, { "times", 1 }, { "over", 0 } };
        ReadOptions(words, 5, options);

        Random random(seed);
        bool isFirst = effect.take == 0;
        double start = ToNumber(words[0]) * effect.stretch, length = ToNumber(words[3]), level = ToNumber(words[4]);
        double steps = effect.steps + (isFirst ? 0 : effect.settings["vary"] * (effect.take % 2 ? -1 : 0.85));
        start += isFirst || start == 0 ? 0 : 0.006 * (1 + random.Next());
        level += isFirst ? 0 : 1.2 * random.Next();

        if (words[1][0] == '@') { // another effect: half tones, factor for its length, level
            Effect other{ .path = effect.path.parent_path() / (words[1].substr(1) + ".txt"),
                .take = effect.take,
                .steps = steps + ToNumber(words[2]),
                .stretch = effect.stretch * length,
                .depth = effect.depth + 1 };
            if (!std::filesystem::exists(other.path))
                throw std::runtime_error("there is no effect " + words[1].substr(1));
            Stereo layer = PlayLines(other);
            double factor = FromDecibel(level) / Peak(layer);
            for (size_t side : { 0, 1 })
                for (size_t i = 0, at = Samples(start); at < sound[side].size(); i++, at++)
                    sound[side][at] += static_cast<float>(layer[side][i] * factor);
            return;
        }

        size_t glide = words[2].find('>');
        double shift = std::exp2(steps / 12);
        Note whole{ .hz = shift * ToHz(words[2].substr(glide == std::string::npos ? 0 : glide + 1)),
            .fromHz = glide == std::string::npos ? 0 : shift * ToHz(words[2].substr(0, glide)),
            .seconds = length * effect.stretch,
            .strength = options["strength"],
            .attack = options["attack"],
            .seed = seed++ };

        // `times 9 over 0.5`: so many of them, scattered, each at another pitch, and rarer and softer towards the end.
        for (double n = 0; n < options["times"]; n++) {
            Note note = whole;
            double way = n / options["times"], place = 0;
            if (n > 0) {
                double other = std::exp2(0.45 * random.Next());
                note.hz *= other, note.fromHz *= other, note.seed += 100 * static_cast<uint32_t>(n);
                place = options["over"] * effect.stretch * (std::pow(way, 1.3) + 0.4 / options["times"] * random.Next());
            }

            // The length is all a sound gets: what would ring on dies away. The level compares peaks.
            Signal signal = FindInstrument(words[1]).play(note);
            signal.resize(std::min(signal.size(), Samples(note.seconds + 0.05)));
            float peak = 1e-6f;
            for (size_t i = 0; i < signal.size(); i++) {
                double time = static_cast<double>(i) / rate;
                signal[i] *= static_cast<float>(Envelope(time, 0.0003, note.seconds * 0.3, note.seconds * 0.7 + 0.05));
                peak = std::max(peak, std::abs(signal[i]));
            }
            double soft = n > 0 ? -9 * way + 3 * random.Next() - 2 : 0, aside = n > 0 ? 45 * random.Next() : 0;
            Place(signal, sound, Samples(start + std::max(0.0, place)), FromDecibel(level + soft) / peak, std::clamp(options["pan"] + aside, -100.0, 100.0),
                false);
        }
    });
    return sound;
}

Result MakeEffect(Effect& effect)
{
    Stereo sound = PlayLines(effect), send = sound;
    Scale(send, effect.settings["room"] / 100);
    AddRoom(sound, send, 0.7, false);

    // End where nothing is heard any more, and end on silence.
    size_t size = sound[0].size();
    for (double floor = Peak(sound) * 0.002; size > 1 && std::hypot(sound[0][size - 1], sound[1][size - 1]) < floor;)
        size--;
    for (Signal& channel : sound) {
        channel.resize(size);
        for (size_t i = 0, fade = std::min(size, Samples(0.04)); i < fade; i++)
            channel[size - 1 - i] *= static_cast<float>(i) / static_cast<float>(fade);
    }

    double factor = FromDecibel(std::min(effect.settings["loudness"], -14.0) - LoudestLufs(sound));
    double limit = FromDecibel(-3) / Peak(sound);
    Scale(sound, std::min(factor, limit));
    char report[100];
    std::snprintf(report, sizeof report, "%5.2f s  loudest %5.1f LUFS  peak %5.1f dB%s", static_cast<double>(size) / rate, LoudestLufs(sound),
        ToDecibel(Peak(sound)), factor > limit ? "  held back by its peak" : "");
    return { std::move(sound), {}, {}, report };
}

// ---------------------------------------------------------------------------------------------------------------------
// Music

struct ScoreNote {
    double beat = 0, beats = 1;
    std::vector<double> steps; // half tones above the key's note; empty for the instrument's own pitch
    double strength = 1;
    bool isRest = false, isGlide = false, isTremolo = false;
};

struct ScoreLine {
    std::vector<ScoreNote> notes;
    int bars = 0;
    bool isBorrowed = false; // from the section named by `like`, until the section has a line of its own
};

struct Section {
    std::map<std::string, ScoreLine> lines; // by voice
    Numbers options;
    int bars = 0; // of its own longest line
};

struct Voice {
    std::string name;
    const Instrument* instrument;
    Numbers options{ { "level", 0 }, { "pan", 0 }, { "room", 20 }, { "octave", 0 } };
    bool isLead = false;
};

struct Score {
    Numbers settings{ { "tempo", 90 }, { "beats", 4 }, { "loudness", -20 }, { "room", 2 }, { "key", 293.66 } };
    std::vector<Voice> voices;
    std::map<std::string, Section> sections;
    Words order;
};

ScoreNote ReadNote(const std::string& word) // `5`, `/6'_`, `1,+5,+3_.`, `x!`
{
    static constexpr std::array<int, 8> degrees{ 0, 0, 2, 4, 5, 7, 9, 11 };
    ScoreNote note;
    for (char letter : word) {
        switch (letter) {
        case '_': note.beats /= 2; break;
        case '.': note.beats *= 1.5; break;
        case '0': note.isRest = true; break;
        case '!': note.strength = 1.35; break;
        case '?': note.strength = 0.6; break;
        case '/': note.isGlide = true; break;
        case '*': note.isTremolo = true; break;
        case 'x':
        case '+':
        case '-': break;
        default:
            if (letter >= '1' && letter <= '7')
                note.steps.push_back(degrees[letter - '0']);
            else if ((letter == '\'' || letter == ',') && !note.steps.empty())
                note.steps.back() += letter == ',' ? -12 : 12;
            else
                throw std::runtime_error("'" + word + "' is no note");
        }
    }
    return note;
}

// `| 5 - 6_ 5_ 3 | % |`. A second line of the same voice goes on where the first one ends.
void ReadBars(const Words& words, double beatsInBar, ScoreLine& line)
{
    if (words.size() < 3 || words[1] != "|" || words.back() != "|")
        throw std::runtime_error("notes stand between bar lines: | 1 2 3 5 |");
    double start = line.bars * beatsInBar, beat = start;
    for (size_t i = 2; i < words.size(); i++) {
        if (words[i] == "|") {
            line.bars++;
            if (std::abs(beat - start - beatsInBar) > 0.001)
                throw std::runtime_error(
                    "bar " + std::to_string(line.bars) + " of " + words[0] + " has " + std::to_string(beat - start).substr(0, 5) + " beats");
            start = beat;
        } else if (words[i] == "%") { // the bar before once more
            for (size_t n = 0, count = line.notes.size(); n < count; n++)
                if (ScoreNote note = line.notes[n]; note.beat > start - beatsInBar - 0.001) {
                    note.beat += beatsInBar;
                    line.notes.push_back(note);
                }
            beat += beatsInBar;
        } else {
            ScoreNote note = ReadNote(words[i]);
            note.beat = beat;
            beat += note.beats;
            if (words[i][0] != '-')
                line.notes.push_back(note);
            else if (!line.notes.empty()) // holds the note or rest before it, also over the bar line
                line.notes.back().beats += note.beats;
        }
    }
}

Score ReadScore(const std::filesystem::path& path)
{
    Score score;
    Section* section = nullptr;
    ReadLines(path, [&](const Words& words) {
        const std::string& first = words[0];
        if (section && std::ranges::count(score.voices, first, &Voice::name) > 0) {
            ScoreLine& line = section->lines[first];
            if (line.isBorrowed)
                line = {};
            if (words.back() == "off")
                return;
            ReadBars(words, score.settings["beats"], line);
            section->bars = 0;
            for (const auto& [voice, other] : section->lines)
                section->bars = std::max(section->bars, other.isBorrowed ? 0 : other.bars);
        } else if (score.settings.contains(first)) {
            ReadOptions(words, 0, score.settings);
        } else if (first == "order") {
            score.order.assign(words.begin() + 1, words.end());
        } else if (first == "voice" && words.size() > 2) {
            Voice& voice = score.voices.emplace_back(words[1], &FindInstrument(words[2]));
            voice.isLead = words.back() == "lead";
            ReadOptions(Words(words.begin(), words.end() - voice.isLead), 3, voice.options);
        } else if (first == "section" && words.size() > 1) {
            section = &score.sections[words[1]];
            section->options = { { "key", score.settings["key"] }, { "loud", 0 }, { "ground", 0 } };
            bool isLike = words.size() > 3 && words[2] == "like";
            if (isLike && !score.sections.contains(words[3]))
                throw std::runtime_error("there is no section " + words[3] + " above");
            if (isLike) {
                *section = score.sections.at(words[3]);
                for (auto& [voice, line] : section->lines)
                    line.isBorrowed = true;
            }
            ReadOptions(words, isLike ? 4 : 2, section->options);
        } else {
            throw std::runtime_error("'" + first + "' is neither a voice nor a setting");
        }
    });
    for (const std::string& name : score.order)
        if (!score.sections.contains(name))
            throw std::runtime_error("the order names a section " + name + " that is not there");
    return score;
}

// Plays one note of the score: chords string by string, tremolo as many quick notes.
void PlayNote(const ScoreNote& scored, Note note, double keyHz, double naturalHz, const auto& play)
{
    double lastHz = note.fromHz;
    int hits = scored.isTremolo ? std::max(2, static_cast<int>(note.seconds / 0.085)) : 1;
    note.seconds /= hits;
    for (size_t i = 0; i < std::max<size_t>(1, scored.steps.size()); i++) {
        note.hz = scored.steps.empty() ? naturalHz : keyHz * std::exp2(scored.steps[i] / 12);
        double leap = std::abs(std::log2(std::max(lastHz, 1.0) / note.hz)); // from too far away, glide in from just below
        note.fromHz = !scored.isGlide ? 0 : leap > 0.01 && leap < 0.6 ? lastHz : note.hz * std::exp2(-2 / 12.0);
        for (int hit = 0; hit < hits; hit++) {
            note.strength = scored.strength * (hits == 1 ? 1 : 0.5 + 0.4 * hit / hits);
            play(note, 0.02 * static_cast<double>(i) + hit * note.seconds);
        }
    }
}

Stereo PlayVoice(const Score& score, const Voice& voice, size_t size)
{
    Stereo loop{ Signal(size), Signal(size) };
    double beats = score.settings.at("beats"), beatSeconds = 60 / score.settings.at("tempo"), sectionBeat = 0, lastHz = 0;
    uint32_t seed = 1000 * static_cast<uint32_t>(&voice - score.voices.data()); // other random numbers for each voice
    Random random(seed);
    for (const std::string& name : score.order) {
        const Section& section = score.sections.at(name);
        double loud = section.options.at("loud") + (voice.isLead ? 0 : section.options.at("ground"));
        double keyHz = section.options.at("key") * std::exp2(voice.options.at("octave")), end = section.bars * beats;
        ScoreLine line = section.lines.contains(voice.name) ? section.lines.at(voice.name) : ScoreLine{};
        for (double round = 0; line.bars > 0 && round < end; round += line.bars * beats) // a short line starts again
            for (const ScoreNote& scored : line.notes) {
                double beat = round + scored.beat;
                if (scored.isRest || beat > end - 0.001)
                    continue;
                Note note{ .fromHz = lastHz, .seconds = scored.beats * beatSeconds };
                PlayNote(scored, note, keyHz, voice.instrument->naturalHz, [&](Note one, double delay) {
                    one.strength *= 1 + 0.07 * random.Next(); // nobody plays like a clock
                    one.seed = ++seed;
                    double time = (sectionBeat + beat) * beatSeconds + delay + 0.005 * random.Next();
                    size_t start = Samples(time + static_cast<double>(size) / rate) % size;
                    Place(voice.instrument->play(one), loop, start, FromDecibel(loud), 0, true);
                    lastHz = one.hz;
                });
            }
        sectionBeat += end;
    }
    return loop;
}

Result MakePiece(const std::filesystem::path& path)
{
    Score score = ReadScore(path);
    double beats = 0;
    for (const std::string& name : score.order)
        beats += score.sections.at(name).bars * score.settings["beats"];
    size_t size = Samples(beats * 60 / score.settings["tempo"]);
    if (size == 0)
        throw std::runtime_error("there is nothing to play; is there an order line?");

    Stereo empty{ Signal(size), Signal(size) };
    Result result{ empty, empty, empty, {} };
    for (Stereo* part : { &result.melody, &result.accompaniment }) {
        Stereo send = empty;
        for (Voice& voice : score.voices) {
            if (voice.isLead != (part == &result.melody))
                continue;
            // Bring each voice to the same loudness first, so that levels can be compared.
            Stereo alone = PlayVoice(score, voice, size);
            double factor = FromDecibel(voice.options["level"] - 20 - MeanLufs(alone));
            Place(alone[0], *part, 0, factor, voice.options["pan"], true);
            Place(alone[0], send, 0, factor * voice.options["room"] / 100, voice.options["pan"] / 2, true);
        }
        AddRoom(*part, send, score.settings["room"], true);
        for (int side : { 0, 1 })
            for (size_t i = 0; i < size; i++)
                result.sound[side][i] += (*part)[side][i];
    }
    double factor = FromDecibel(score.settings["loudness"] - MeanLufs(result.sound));
    double limit = FromDecibel(-1) / Peak(result.sound);
    for (Stereo* sound : { &result.sound, &result.melody, &result.accompaniment })
        Scale(*sound, std::min(factor, limit));

    // How far the melody stands out while it plays.
    std::vector<double> melody = Powers(result.melody), rest = Powers(result.accompaniment);
    double gate = MeanLufs(result.melody) - 10, melodySum = 0, restSum = 1e-12;
    for (size_t i = 0; i < melody.size(); i++)
        if (ToLufs(melody[i]) > gate)
            melodySum += melody[i], restSum += rest[i];
    char report[120];
    std::snprintf(report, sizeof report, "%5.1f s  mean %5.1f LUFS  peak %5.1f dB  melody %+.1f dB%s", static_cast<double>(size) / rate, MeanLufs(result.sound),
        ToDecibel(Peak(result.sound)), 10 * std::log10(melodySum / restSum), factor > limit ? "  held back by its peak" : "");
    result.report = report;
    return result;
}

// What has next to nothing above 10 kHz gets along with half the samples. Returns how many are in a second.
int Thin(Stereo& sound)
{
    constexpr int reach = 47;
    std::array<float, reach + 1> weights{ 0.5f }; // of the neighbours; every other one is 0
    for (int k = 1; k <= reach; k += 2) {
        double way = tau / 2 * k / (reach + 1);
        weights[k] = static_cast<float>(std::sin(tau / 4 * k) / (tau / 2 * k) * (0.42 + 0.5 * std::cos(way) + 0.08 * std::cos(2 * way)));
    }
    Stereo thin;
    double lost = 0, all = 1e-9;
    for (size_t side : { 0, 1 }) {
        Signal wide(reach);
        wide.insert(wide.end(), sound[side].begin(), sound[side].end());
        wide.resize(wide.size() + reach);
        for (size_t i = reach; i + reach < wide.size(); i++) {
            float low = wide[i] * weights[0];
            for (size_t k = 1; k <= reach; k += 2)
                low += (wide[i - k] + wide[i + k]) * weights[k];
            lost += (wide[i] - low) * (wide[i] - low), all += wide[i] * wide[i];
            if ((i - reach) % 2 == 0)
                thin[side].push_back(low);
        }
    }
    if (lost > all * 0.0002)
        return rate;
    sound = std::move(thin);
    return rate / 2;
}

std::vector<int16_t> ToSamples(const Stereo& sound) // left and right in turn
{
    std::vector<int16_t> samples;
    for (size_t i = 0; i < sound[0].size(); i++)
        for (const Signal& channel : sound)
            samples.push_back(static_cast<int16_t>(std::lround(std::clamp(channel[i], -1.0f, 1.0f) * 32767)));
    return samples;
}

void Write(const std::filesystem::path& path, const std::string& bytes)
{
    if (!std::ofstream(path, std::ios::binary).write(bytes.data(), static_cast<std::streamsize>(bytes.size())))
        throw std::runtime_error("can't write " + path.string());
}

void WriteWav(const std::filesystem::path& path, const Stereo& sound)
{
    std::string bytes;
    auto add = [&](uint32_t value, int count) {
        for (int i = 0; i < count; i++)
            bytes += static_cast<char>(value >> (8 * i));
    };
    auto dataSize = static_cast<uint32_t>(sound[0].size() * 4);
    bytes += "RIFF";
    add(36 + dataSize, 4);
    bytes += "WAVEfmt ";
    add(16, 4), add(1, 2), add(2, 2); // size of this block, plain samples, channels
    add(rate, 4), add(rate * 4, 4);   // and bytes in a second
    add(4, 2), add(16, 2);            // bytes in a sample of both channels, bits in one
    bytes += "data";
    add(dataSize, 4);
    for (int16_t sample : ToSamples(sound))
        add(static_cast<uint16_t>(sample), 2);
    Write(path, bytes);
}

void WriteOgg(const std::filesystem::path& path, const Stereo& sound)
{
    std::ofstream file(path, std::ios::binary);
    vorbis_info info;
    vorbis_comment comment;
    vorbis_dsp_state coder;
    vorbis_block block;
    ogg_stream_state stream;
    vorbis_info_init(&info);
    if (vorbis_encode_init_vbr(&info, 2, rate, 0.4f) != 0)
        throw std::runtime_error("the Vorbis encoder refuses");
    vorbis_comment_init(&comment);
    vorbis_analysis_init(&coder, &info);
    vorbis_block_init(&coder, &block);
    ogg_stream_init(&stream, 1);

    auto write = [&](auto take) {
        for (ogg_page page; take(&stream, &page) != 0;) {
            file.write(reinterpret_cast<char*>(page.header), page.header_len);
            file.write(reinterpret_cast<char*>(page.body), page.body_len);
        }
    };
    ogg_packet heads[3];
    vorbis_analysis_headerout(&coder, &comment, &heads[0], &heads[1], &heads[2]);
    for (ogg_packet& head : heads)
        ogg_stream_packetin(&stream, &head);
    write(ogg_stream_flush); // the sound begins on a page of its own

    constexpr size_t most = 4096;
    for (size_t at = 0, count = 1; count > 0; at += count) {
        count = std::min(most, sound[0].size() - at);
        if (count > 0) {
            float** buffer = vorbis_analysis_buffer(&coder, static_cast<int>(count));
            for (size_t side : { 0, 1 })
                std::copy_n(sound[side].begin() + static_cast<std::ptrdiff_t>(at), count, buffer[side]);
        }
        vorbis_analysis_wrote(&coder, static_cast<int>(count)); // 0: the end
        while (vorbis_analysis_blockout(&coder, &block) == 1) {
            vorbis_analysis(&block, nullptr);
            vorbis_bitrate_addblock(&block);
            for (ogg_packet packet; vorbis_bitrate_flushpacket(&coder, &packet) != 0;)
                ogg_stream_packetin(&stream, &packet);
            write(ogg_stream_pageout);
        }
    }
    write(ogg_stream_flush);

    ogg_stream_clear(&stream);
    vorbis_block_clear(&block);
    vorbis_dsp_clear(&coder);
    vorbis_comment_clear(&comment);
    vorbis_info_clear(&info);
    if (!file.flush())
        throw std::runtime_error("can't write " + path.string());
}

struct Job {
    std::filesystem::path path;
    bool isPiece, isDone = false;
    std::string name = path.stem().string(), report{};
};

// Takes of an effect after the first one are called NAME.2, NAME.3 and so on.
void RunEffect(Job& job, const std::filesystem::path& target)
{
    Effect effect{ job.path };
    auto file = [&] { return target / (job.name + (effect.take ? "." + std::to_string(effect.take + 1) : "") + ".sound"); };
    for (int takes = 1; effect.take < takes; effect.take++) {
        Result result = MakeEffect(effect);
        int samplesInSecond = Thin(result.sound);
        Write(file(), PackedSound::Pack(ToSamples(result.sound), static_cast<uint32_t>(samplesInSecond)));
        if (effect.take == 0)
            job.report = result.report;
        takes = static_cast<int>(effect.settings["takes"]);
    }
    if (effect.take > 1)
        job.report += "  " + std::to_string(effect.take) + " takes";
    if (!exists(job.path.parent_path() / file().filename().replace_extension(".txt"))) // written by hand
        std::filesystem::remove(file());                                               // there were more once
}

void Run(Job& job, const std::filesystem::path& target, bool withParts)
{
    try {
        if (!job.isPiece) {
            RunEffect(job, target);
        } else {
            Result result = MakePiece(job.path);
            WriteOgg(target / (job.name + ".ogg"), result.sound);
            if (withParts) {
                WriteWav(target / (job.name + ".melody.wav"), result.melody);
                WriteWav(target / (job.name + ".accompaniment.wav"), result.accompaniment);
            }
            job.report = result.report;
        }
        job.isDone = true;
    } catch (const std::exception& error) {
        job.report = error.what();
    }
}

} // namespace

int main(int count, char** arguments)
{
    Words words(arguments + 1, arguments + count);
    bool withParts = std::erase(words, "--parts") > 0;
    if (words.size() < 2) {
        std::cerr << "synth <folder with music/ and effects/> <folder for the sounds> [--parts] [name ...]\n";
        return 2;
    }
    std::vector<Job> jobs;
    for (const char* folder : { "music", "effects" }) // the long ones first
        for (const auto& file : std::filesystem::directory_iterator(std::filesystem::path(words[0]) / folder))
            if (words.size() == 2 || std::count(words.begin() + 2, words.end(), file.path().stem()) > 0)
                jobs.push_back({ file.path(), folder[0] == 'm' });
    std::filesystem::create_directories(words[1]);

    std::atomic<size_t> next = 0;
    std::vector<std::jthread> threads;
    for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); i++)
        threads.emplace_back([&] {
            for (size_t at; (at = next++) < jobs.size();)
                Run(jobs[at], words[1], withParts);
        });
    threads.clear(); // waits for them

    std::ranges::sort(jobs, {}, &Job::name);
    for (const Job& job : jobs)
        std::printf("%-34s %s\n", job.name.c_str(), job.report.c_str());
    return !jobs.empty() && std::ranges::all_of(jobs, &Job::isDone) ? 0 : 1;
}

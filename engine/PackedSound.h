#pragma once
#include <algorithm>
#include <array>
#include <cstddef>
#include <cstdint>

// How short sounds are stored: in less than a quarter of their samples' size, and nobody hears a difference. Left and right become their middle and
// half their difference. Each sample of these two is guessed from the three before it, and the file says how many steps the guess was off: up to 16 for
// the middle, up to 2 for the difference. Each block chooses anew which guess fits it, and how long a step is. Written by tools/sound/Pack.h.
namespace PackedSound {
constexpr std::uint32_t rate = 44100; // samples in a second, or half of them where there are no high parts

struct Head {
    std::array<char, 4> kind{ 'S', 'F', 'X', '1' };
    std::uint32_t rate = 0, samples = 0; // of each channel
};

constexpr int middleSteps = 16, differenceSteps = 2;
constexpr int codeBits = 7; // 5 for the middle below 2 for the difference
constexpr std::size_t blockSamples = 32;
struct Block {
    std::uint8_t middle, difference; // which guess, times 16, and which step
    std::array<std::uint8_t, blockSamples * codeBits / 8> codes;
};

// What the sample before counts for, and the two before that, in 256ths: what fits our effects best.
constexpr int guesses[16][3]{ { 0, 0, 0 }, { 128, 78, 35 }, { 230, 69, -43 }, { 305, 50, -102 }, { 323, 7, -112 }, { 361, 29, -136 }, { 364, 11, -130 },
    { 415, -80, -84 }, { 430, -162, -15 }, { 480, -254, 6 }, { 484, -355, 120 }, { 500, -260, 7 }, { 506, -380, 93 }, { 566, -397, 84 }, { 590, -493, 149 },
    { 640, -553, 164 } };
constexpr int steps[16]{ 1, 2, 3, 4, 7, 11, 18, 30, 49, 79, 128, 208, 338, 549, 891, 1448 };

// The middle or the difference, sample by sample.
class Track {
public:
    int Guess(int choice) const
    {
        const auto& [last, second, third] = guesses[choice >> 4];
        return (last * before[0] + second * before[1] + third * before[2]) >> 8;
    }
    int Next(int choice, int off) // so many whole steps above or below the guess, and half a one
    {
        const int sample = std::clamp(Guess(choice) + (2 * off + 1) * steps[choice & 15] / 2, -32768, 32767);
        before = { sample, before[0], before[1] };
        return sample;
    }

private:
    std::array<int, 3> before{}; // the last one first
};
}

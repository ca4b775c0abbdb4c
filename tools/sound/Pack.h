#pragma once
#include "engine/PackedSound.h"
#include <cmath>
#include <limits>
#include <string>
#include <vector>

// Packs a short sound of two channels: for each block it tries every guess and step, and keeps what comes closest.
namespace PackedSound {
// Fills its track's codes of a block, and returns which guess and step it chose. What was best for the block before is tried first: it often is again,
// and the others are given up the sooner.
inline std::uint8_t PackTrack(Track& track, int lastChoice, const std::array<int, blockSamples>& samples, int mostSteps, std::array<int, blockSamples>& codes)
{
    const Track start = track;
    double least = std::numeric_limits<double>::max();
    int best = 0;
    for (int other = 0; other < 256; other++) {
        const int choice = lastChoice ^ other;
        const int step = steps[choice & 15];
        Track tried = start;
        std::array<int, blockSamples> triedCodes{};
        double error = 0;
        for (std::size_t i = 0; i < blockSamples && error < least; i++) {
            const int off = static_cast<int>(std::floor(static_cast<double>(samples[i] - tried.Guess(choice)) / step));
            triedCodes[i] = std::clamp(off, -mostSteps, mostSteps - 1);
            error += std::pow(tried.Next(choice, triedCodes[i]) - samples[i], 2);
        }
        if (error < least)
            least = error, best = choice, track = tried, codes = triedCodes;
    }
    return static_cast<std::uint8_t>(best);
}

inline std::string Pack(const std::vector<std::int16_t>& samples, std::uint32_t samplesInSecond) // left and right in turn
{
    const Head head{ .rate = samplesInSecond, .samples = static_cast<std::uint32_t>(samples.size() / 2) };
    std::string bytes(reinterpret_cast<const char*>(&head), sizeof head);
    Track middleTrack, differenceTrack;
    Block block{};
    for (std::size_t at = 0; at < head.samples; at += blockSamples) {
        std::array<int, blockSamples> middle{}, difference{}, middleCodes{}, differenceCodes{};
        for (std::size_t i = 0; i < std::min(blockSamples, head.samples - at); i++) {
            const int left = samples[2 * (at + i)], right = samples[2 * (at + i) + 1];
            middle[i] = (left + right) >> 1, difference[i] = (left - right) >> 1;
        }
        block = { PackTrack(middleTrack, block.middle, middle, middleSteps, middleCodes),
            PackTrack(differenceTrack, block.difference, difference, differenceSteps, differenceCodes), {} };
        for (std::size_t i = 0; i < blockSamples; i++) {
            const int code = (middleCodes[i] + middleSteps) | (differenceCodes[i] + differenceSteps) << 5;
            const std::size_t bit = i * codeBits;
            block.codes[bit / 8] |= static_cast<std::uint8_t>(code << bit % 8);
            if (bit % 8 + codeBits > 8)
                block.codes[bit / 8 + 1] |= static_cast<std::uint8_t>(code >> (8 - bit % 8));
        }
        bytes.append(reinterpret_cast<const char*>(&block), sizeof block);
    }
    return bytes;
}
}

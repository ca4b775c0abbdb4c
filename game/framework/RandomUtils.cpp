#include "framework/RandomUtils.h"
#include "engine/Context.h"
#include "engine/DeveloperCommand.h"
#include "engine/StartOptions.h"
#include <numeric>
#include <random>

namespace {
struct RandomSource {
    std::uint64_t state = State<StartOptions>().seed ? *State<StartOptions>().seed : std::random_device()();

    std::uint64_t Next() // SplitMix64: every seed is a good one
    {
        std::uint64_t mixed = state += 0x9E3779B97F4A7C15ull;
        mixed = (mixed ^ mixed >> 30) * 0xBF58476D1CE4E5B9ull;
        mixed = (mixed ^ mixed >> 27) * 0x94D049BB133111EBull;
        return mixed ^ mixed >> 31;
    }
};
std::uint64_t Next() { return State<RandomSource>().Next(); }
}

void RandomUtils::SetSeed(std::uint64_t seed) { State<RandomSource>().state = seed; }
static const DeveloperCommand seed{ "seed", "N: chance begins anew, and the same way after the same number",
    [](const Arguments& arguments) { RandomUtils::SetSeed(static_cast<std::uint64_t>(arguments.Number(0))); } };

float RandomUtils::Value() { return static_cast<float>(Next() >> 41) / 8388607.0f; }
float RandomUtils::Range(float from, float to) { return from + (to - from) * Value(); }
int RandomUtils::Index(int count) { return static_cast<int>((Next() >> 32) * static_cast<std::uint32_t>(count) >> 32); }
double RandomUtils::NextDouble(double minValue, double maxValue)
{
    return minValue + (maxValue - minValue) * (static_cast<double>(Next() >> 11) / 9007199254740992.0);
}

bool RandomUtils::IsRandomCorrect(double ratio, bool isZeroInclude) { return (ratio != 0 || isZeroInclude) && Value() < ratio; }

int RandomUtils::PickRandomIndex(std::span<const float> randomRatios)
{
    const float drawn = Value();
    float sum = 0;
    for (std::size_t i = 0; i < randomRatios.size(); i++)
        if (drawn <= (sum += randomRatios[i]))
            return static_cast<int>(i);
    return 0;
}

Vec2 RandomUtils::GetRandomVector2(Vec2 randomRange) { return GetRandomVector2(-randomRange, randomRange); }
Vec2 RandomUtils::GetRandomVector2(Vec2 min, Vec2 max)
{
    const float x = Range(min.x, max.x);
    return { x, Range(min.y, max.y) };
}
Vec3 RandomUtils::GetRandomVector3(Vec3 min, Vec3 max)
{
    const Vec2 flat = GetRandomVector2(min.XY(), max.XY());
    return { flat, Range(min.z, max.z) };
}

std::vector<int> RandomUtils::PeekIndexes(int listSize, int elementsCount)
{
    if (elementsCount < 1 || elementsCount > listSize)
        return {};
    std::vector<int> places(listSize);
    std::iota(places.begin(), places.end(), 0);
    for (int i = 0; i < elementsCount; i++)
        std::swap(places[i], places[i + Index(listSize - i)]);
    places.resize(elementsCount);
    return places;
}

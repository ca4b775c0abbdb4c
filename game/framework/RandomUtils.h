#pragma once
#include "engine/Geometry.h"
#include <cstdint>
#include <span>
#include <vector>

// Chance in the game. All of it draws from one source, so with the same seed (--seed) a run goes the same way each time.
namespace RandomUtils {
void SetSeed(std::uint64_t seed);

float Value();                                       // 0 to 1, both included
float Range(float from, float to);                   // both included
int Index(int count);                                // from 0, below the count
double NextDouble(double minValue, double maxValue); // the upper end left out

// Whether something with this chance happens. A chance of exactly 0 costs no draw, unless that is asked for.
bool IsRandomCorrect(double ratio, bool isZeroInclude = false);
// The place of the share that is drawn. Shares that end below the draw give 0.
int PickRandomIndex(std::span<const float> randomRatios);

Vec2 GetRandomVector2(Vec2 randomRange); // from its negative to itself
Vec2 GetRandomVector2(Vec2 min, Vec2 max);
Vec3 GetRandomVector3(Vec3 min, Vec3 max);

// One of a list that isn't empty.
template<class List>
auto& PeekRandom(List& list)
{
    return list[Index(static_cast<int>(std::size(list)))];
}

// So many different places of a list, in the order drawn; none when it has fewer.
std::vector<int> PeekIndexes(int listSize, int elementsCount);
template<class T>
std::vector<T> PeekRandoms(const std::vector<T>& list, int elementsCount)
{
    std::vector<T> picked;
    for (const int place : PeekIndexes(static_cast<int>(list.size()), elementsCount))
        picked.push_back(list[place]);
    return picked;
}
}

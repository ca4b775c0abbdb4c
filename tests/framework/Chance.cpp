/*
 * Tests random picks by their statistics and by repeating them from a fixed seed. Since each test
 * sets the seed before it first draws, a result is the same on each run.
 */
#include "framework/RandomUtils.h"
#include "tests/TestGame.h"
#include <algorithm>

TEST_CASE("Chance follows its shares, and the seed alone")
{
    const TestGame game;
    const auto draw = [] {
        RandomUtils::SetSeed(7);
        std::vector<int> counts(3);
        const float shares[] = { 0.2f, 0.3f, 0.5f };
        for (int i = 0; i < 10000; i++)
            counts[RandomUtils::PickRandomIndex(shares)]++;
        return counts;
    };
    const auto counts = draw();
    CHECK(counts == draw());
    // Of 10000 draws a share of 0.2 expects 2000 with a standard deviation of 40, so 200 leaves
    // ample room.
    CHECK(std::abs(counts[0] - 2000) < 200);
    CHECK(std::abs(counts[1] - 3000) < 200);

    int hits = 0;
    for (int i = 0; i < 10000; i++)
        hits += RandomUtils::IsRandomCorrect(0.05);
    CHECK(std::abs(hits - 500) < 100);
}

TEST_CASE("A chance of 0 costs no draw, and several picks never repeat")
{
    const TestGame game;
    const auto next = [](bool isZeroInclude) {
        RandomUtils::SetSeed(1);
        CHECK_FALSE(RandomUtils::IsRandomCorrect(0, isZeroInclude));
        return RandomUtils::Value();
    };
    // Same seed, different next value: only with true does the zero chance use up a draw.
    CHECK(next(false) != next(true));

    for (int i = 0; i < 20; i++) {
        auto picked = RandomUtils::PeekRandoms(std::vector{ 4, 5, 6 }, 3);
        // The order is random; sorted, three picks from three must give back the whole set.
        std::ranges::sort(picked);
        CHECK(picked == std::vector{ 4, 5, 6 });
    }
    // Asking for more than there is gives nothing, not a shorter list.
    CHECK(RandomUtils::PeekRandoms(std::vector{ 4, 5, 6 }, 4).empty());
}

#pragma once

#include <cstdint>

namespace Tavrel
{
// A fast generator that gives the same numbers for the same seed on every machine. GetGlobal is for the main thread;
// others make their own.
class Random
{
public:
    Random(); // seeded by the clock
    explicit Random(uint64_t seed) : state(seed) {}

    static Random& GetGlobal();
    void Seed(uint64_t seed) { state = seed; }
    uint64_t GetState() const { return state; }

    uint32_t Next();
    float NextFloat();                        // from 0 to 1, inclusive
    uint32_t NextBelow(uint32_t count);       // 0 to count - 1; 0 for 0
    int NextBetween(int lowest, int highest); // inclusive; the lowest if lowest > highest
    float NextBetween(float lowest, float highest) { return lowest + (highest - lowest) * NextFloat(); }

private:
    uint64_t state;
};
}

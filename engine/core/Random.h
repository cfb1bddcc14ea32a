#pragma once

#include <cstdint>

namespace Tavrel
{
// A fast generator that gives the same numbers for the same seed on every machine. One for each use; the main thread's
// is GetGlobal.
class Random
{
public:
    Random(); // seeded by the clock
    explicit Random(uint64_t seed) : state(seed) {}

    static Random& GetGlobal();
    void Seed(uint64_t seed) { state = seed; }
    uint64_t GetState() const { return state; }

    uint32_t Next();
    float NextFloat();                        // 0 to 1, both included
    uint32_t NextBelow(uint32_t count);       // 0 to count - 1; 0 for 0
    int NextBetween(int lowest, int highest); // both included; the lowest when they are exchanged
    float NextBetween(float lowest, float highest) { return lowest + (highest - lowest) * NextFloat(); }

private:
    uint64_t state;
};
}

#pragma once

#include "game/defs/JsonSerializer.h"

namespace Tavrel
{
// A number that is masked in memory, so that cheating tools don't find a balance by searching for it.
class MaskedInt
{
public:
    MaskedInt(int value = 0) : masked(uint32_t(value) ^ GetMask()) {}
    operator int() const { return int(masked ^ GetMask()); }

    // Stops at 0 and at the highest int.
    void Add(int amount) { *this = int(std::clamp<int64_t>(int64_t(int(*this)) + amount, 0, INT32_MAX)); }

    void Bind(JsonSerializer& json, const char* key)
    {
        int value = *this;
        json.Field(key, value);
        *this = value;
    }

private:
    static uint32_t GetMask(); // random for each run of the program

    uint32_t masked;
};
}

#pragma once

#include "game/defs/JsonSerializer.h"

namespace Tavrel
{
// A number that doesn't lie open in memory, where tools that search for a balance would find it.
class MaskedInt
{
public:
    MaskedInt(int value = 0) : masked(uint32_t(value) ^ GetMask()) {}
    operator int() const { return int(masked ^ GetMask()); }

    // Balances end at 0, and at the highest number there is.
    void Add(int amount) { *this = int(std::clamp<int64_t>(int64_t(int(*this)) + amount, 0, INT32_MAX)); }

    void Bind(JsonSerializer& json, const char* key)
    {
        int value = *this;
        json.Field(key, value);
        *this = value;
    }

private:
    static uint32_t GetMask(); // another one each time the program runs

    uint32_t masked;
};
}

#pragma once

#include "engine/core/AsciiString.h"

#include <array>

namespace Tavrel
{
// A name that is unique in every file and on every device, and never changes: 16 bytes, all zero if it is empty.
class Guid
{
public:
    Guid() = default;
    static Guid Generate(); // random

    // The text is 32 hexadecimal digits, with dashes anywhere; any other text gives the empty guid.
    static Guid FromString(std::string_view text);
    AsciiString ToString(std::string_view separator = "-") const; // lower case, in groups of 8, 4, 4, 4 and 12

    void Clear() { words = {}; }
    bool IsValid() const { return (words[0] | words[1]) != 0; }
    bool operator==(const Guid&) const = default;
    size_t GetHash() const { return size_t(words[0] ^ words[1] * 0x9E3779B97F4A7C15u); }

private:
    std::array<uint64_t, 2> words{}; // in the order of the text
};
}

template <>
struct std::hash<Tavrel::Guid>
{
    size_t operator()(const Tavrel::Guid& guid) const noexcept { return guid.GetHash(); }
};

#include "engine/core/Base64.h"

#include <array>

namespace Tavrel
{
namespace
{
constexpr std::string_view Alphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

constexpr auto Values = []
{
    std::array<int8_t, 256> values{};
    values.fill(-1);
    for (size_t i = 0; i < Alphabet.size(); ++i)
        values[uint8_t(Alphabet[i])] = int8_t(i);
    return values;
}();
}

AsciiString Base64Encode(std::span<const std::byte> bytes)
{
    AsciiString text;
    text.Reserve((bytes.size() + 2) / 3 * 4);
    for (size_t i = 0; i < bytes.size(); i += 3)
    {
        const size_t count = std::min<size_t>(3, bytes.size() - i);
        uint32_t group = 0;
        for (size_t j = 0; j < 3; ++j)
            group = group << 8 | (j < count ? uint32_t(bytes[i + j]) : 0);
        for (size_t j = 0; j < 4; ++j)
            text.AppendChar(j <= count ? Alphabet[group >> (18 - 6 * j) & 63] : '=');
    }
    return text;
}

FileBytes Base64Decode(std::string_view text)
{
    FileBytes bytes;
    uint32_t group = 0;
    int digits = 0;
    const auto flush = [&](int count)
    {
        for (int i = 0; i < count; ++i)
            bytes.push_back(std::byte(group >> (16 - 8 * i)));
        group = 0;
        digits = 0;
    };
    for (size_t i = 0; i < text.size(); ++i)
    {
        const char c = text[i];
        if (c == '=')
        {
            // Digits after padding mean that the group is damaged.
            const size_t next = i + 1;
            if (next < text.size() && Values[uint8_t(text[next])] >= 0)
                digits = 0;
            break;
        }
        const int value = Values[uint8_t(c)];
        if (value < 0)
            continue;
        group = group << 6 | uint32_t(value);
        if (++digits == 4)
            flush(3);
    }
    if (digits >= 2) // a single digit is less than a byte
    {
        const int left = digits;
        group <<= 6 * (4 - left);
        flush(left - 1);
    }
    return bytes;
}
}

/*
 * Generates random 16-byte identifiers and converts them to and from hexadecimal text. Both
 * directions copy plain bytes with memcpy, so the first two digits are the first byte in memory,
 * whatever the machine's byte order. Parsing looks digits up in a table that is built at compile
 * time.
 */
#include "engine/core/Guid.h"

#include <openssl/rand.h>

namespace Tavrel
{
namespace
{
constexpr size_t Size = 16;

constexpr auto MakeDigitValues()
{
    std::array<int8_t, 256> values{};
    values.fill(-1);
    for (int i = 0; i < 10; ++i)
        values[size_t('0' + i)] = int8_t(i);
    for (int i = 0; i < 6; ++i)
        values[size_t('a' + i)] = values[size_t('A' + i)] = int8_t(10 + i);
    return values;
}
constexpr auto DigitValues = MakeDigitValues();
}

Guid Guid::Generate()
{
    unsigned char bytes[Size];
    RAND_bytes(bytes, Size);
    bytes[6] = (bytes[6] & 0x0F) | 0x40; // version 4 of RFC 4122
    bytes[8] = (bytes[8] & 0x3F) | 0x80;
    Guid guid;
    std::memcpy(guid.words.data(), bytes, Size);
    return guid;
}

Guid Guid::FromString(std::string_view text)
{
    unsigned char bytes[Size];
    size_t digits = 0;
    for (const char c : text)
    {
        if (c == '-')
            continue;
        const int value = DigitValues[static_cast<unsigned char>(c)];
        // Checking the count before the write keeps a 33rd digit from landing past the end of
        // bytes.
        if (value < 0 || digits == 2 * Size)
            return {};
        unsigned char& byte = bytes[digits / 2];
        // The first digit of a pair overwrites the uninitialised byte and the second fills its low
        // half: "7f" gives 0x70, then 0x7f.
        byte = static_cast<unsigned char>(digits % 2 ? byte | value : value << 4);
        ++digits;
    }
    Guid guid;
    if (digits == 2 * Size)
        std::memcpy(guid.words.data(), bytes, Size);
    return guid;
}

AsciiString Guid::ToString(std::string_view separator) const
{
    unsigned char bytes[Size];
    std::memcpy(bytes, words.data(), Size);
    AsciiString text;
    text.Reserve(2 * Size + 4 * separator.size());
    for (size_t i = 0; i < Size; ++i)
    {
        if (i == 4 || i == 6 || i == 8 || i == 10)
            text.Append(separator);
        text.AppendChar("0123456789abcdef"[bytes[i] >> 4]);
        text.AppendChar("0123456789abcdef"[bytes[i] & 15]);
    }
    return text;
}
}

/*
 * Copies bytes that may stand in a URL and writes each other byte as "%" and two digits.
 */
#include "engine/core/UrlEncode.h"

#include <cstdint>

namespace Tavrel
{
std::string UrlEncode(std::string_view text, UrlPart part)
{
    constexpr std::string_view Plain = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789!$'()*,-._&=";
    // Cuts off "&" and "=" for values, so these two must stay last in Plain.
    const std::string_view plain = part == UrlPart::Text ? Plain : Plain.substr(0, Plain.find('&'));

    std::string encoded;
    for (const char c : text)
    {
        if (plain.find(c) != plain.npos)
        {
            encoded += c;
            continue;
        }
        constexpr const char* Digits = "0123456789ABCDEF";
        encoded += '%';
        // The cast keeps bytes from 0x80 up from becoming negative indices: 0xC3 gives "%C3".
        encoded += Digits[uint8_t(c) >> 4];
        encoded += Digits[uint8_t(c) & 15];
    }
    return encoded;
}
}

/*
 * Computes 32-bit hashes of names and paths by adding twelve bytes at a time to three words and
 * mixing them. Characters are folded while the bytes are read, so the text isn't copied. The last
 * 0 to 11 bytes and the length go in before a final mix, and the third word is the result.
 */
#include "engine/core/Hash.h"

namespace Tavrel
{
namespace
{
struct State
{
    uint32_t a = 0x9e3779b9u;
    uint32_t b = 0x9e3779b9u;
    uint32_t c = 2053;

    void Mix()
    {
        a -= b, a -= c, a ^= c >> 13;
        b -= c, b -= a, b ^= a << 8;
        c -= a, c -= b, c ^= b >> 13;
        a -= b, a -= c, a ^= c >> 12;
        b -= c, b -= a, b ^= a << 16;
        c -= a, c -= b, c ^= b >> 5;
        a -= b, a -= c, a ^= c >> 3;
        b -= c, b -= a, b ^= a << 10;
        c -= a, c -= b, c ^= b >> 15;
    }
};

struct FoldName
{
    static char Fold(char c) { return c >= 'A' && c <= 'Z' ? char(c + ('a' - 'A')) : c; }
};

struct FoldPath
{
    static char Fold(char c) { return c == '\\' ? '/' : FoldName::Fold(c); }
};

// Bytes are signed, except the highest one of a word. Files contain such hashes, so it has to stay like this.
template <typename Folding>
uint32_t Word(const char* bytes, size_t count)
{
    uint32_t word = 0;
    // Sign extension makes a byte from 0x80 on borrow from those above it: 0x80, 0x01 gives -128 +
    // 256 = 128, not 0x180.
    for (size_t i = 0; i < count; ++i)
        word += uint32_t(int32_t(static_cast<signed char>(Folding::Fold(bytes[i])))) << (8 * i);
    return word;
}

template <typename Folding>
uint32_t Hash(std::string_view text)
{
    State state;
    const char* bytes = text.data();
    size_t left = text.size();
    for (; left > 11; left -= 12, bytes += 12)
    {
        state.a += Word<Folding>(bytes, 4);
        state.b += Word<Folding>(bytes + 4, 4);
        state.c += Word<Folding>(bytes + 8, 4);
        state.Mix();
    }

    state.c += uint32_t(text.size());
    // The length is already in c, so up to three bytes are shifted past its lowest byte.
    if (left > 8)
        state.c += Word<Folding>(bytes + 8, left - 8) << 8;
    if (left > 4)
        state.b += Word<Folding>(bytes + 4, left > 8 ? 4 : left - 4);
    state.a += Word<Folding>(bytes, left > 4 ? 4 : left);
    state.Mix();
    return state.c;
}
}

uint32_t HashName(std::string_view text) { return text.empty() || text.front() == '\0' ? 0 : Hash<FoldName>(text); }

uint32_t HashPath(std::string_view path) { return Hash<FoldPath>(path); }
}

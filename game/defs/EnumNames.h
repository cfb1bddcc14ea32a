#pragma once

#include <array>
#include <cstddef>
#include <string_view>

namespace Tavrel
{
// The names of an enumeration's values in files, in the order of the values.
template <size_t Count>
struct EnumNames
{
    std::array<std::string_view, Count> texts; // empty for values that files can't contain
    int unknown = int(Count);                  // the value for any other text

    constexpr EnumNames OrElse(int value) const { return {texts, value}; }
};

template <typename... Texts>
constexpr EnumNames<sizeof...(Texts)> MakeNames(Texts... texts)
{
    return {{texts...}};
}

// Specialised next to each enumeration that is used in files.
template <typename E>
inline constexpr int NamesOf = 0;

// The name of a value; empty when it has none.
template <typename E>
constexpr std::string_view NameOf(E value)
{
    const size_t index = size_t(value);
    return index < NamesOf<E>.texts.size() ? NamesOf<E>.texts[index] : std::string_view();
}

template <typename E>
constexpr E FromName(std::string_view text)
{
    for (size_t i = 0; i < NamesOf<E>.texts.size(); ++i)
        if (!text.empty() && NamesOf<E>.texts[i] == text)
            return E(i);
    return E(NamesOf<E>.unknown);
}
}

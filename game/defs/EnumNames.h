#pragma once

#include <array>
#include <cstddef>
#include <string_view>

namespace Tavrel
{
// The texts of an enumeration in files, in the order of its values.
template <size_t Count>
struct EnumNames
{
    std::array<std::string_view, Count> texts; // an empty one for a value that files can't name
    int unknown = int(Count);                  // what any other text gives

    constexpr EnumNames OrElse(int value) const { return {texts, value}; }
};

template <typename... Texts>
constexpr EnumNames<sizeof...(Texts)> MakeNames(Texts... texts)
{
    return {{texts...}};
}

// Specialised beside each enumeration that stands in files.
template <typename E>
inline constexpr int NamesOf = 0;

// The text of a value, empty when it has none.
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

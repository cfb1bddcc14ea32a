#pragma once

#include <algorithm>
#include <array>
#include <vector>

namespace Tavrel
{
// How the other copy of the game compares with this one
struct MergeTerms
{
    int prestige = 0;            // the other's minus this one's
    bool isPlayedLonger = false; // the other

    bool IsOtherAhead() const { return isPlayedLonger || prestige > 0; }
};

template <typename T>
void MergeFields(T& record, const T& other, const MergeTerms& terms); // see ProfileFields

// How to merge a field of two copies of a game. Any function with the same parameters works, too.
namespace Merge
{
template <typename T, typename Function>
void ForEachPlace(T& own, const T& other, Function merge) // each element of an array, or the value itself
{
    if constexpr (requires { std::tuple_size<T>::value; })
        for (size_t i = 0; i < own.size(); ++i)
            merge(own[i], other[i]);
    else
        merge(own, other);
}

inline constexpr auto Local = [](auto&, const auto&, const MergeTerms&) {}; // keep this device's value
inline constexpr auto Together = Local;                                     // see ProfileFields::MergeTogether

// The larger number. A switch is on when either is.
inline constexpr auto Larger = [](auto& own, const auto& other, const MergeTerms&)
{ ForEachPlace(own, other, [](auto& value, const auto& its) { value = std::max(value, its); }); };

// For values that prestige resets: the copy with the higher prestige wins. When equal, the rule decides.
inline constexpr auto ByPrestige = [](auto rule)
{
    return [rule](auto& own, const auto& other, const MergeTerms& terms)
    {
        if (terms.prestige > 0)
            own = other;
        else if (terms.prestige == 0)
            rule(own, other, terms);
    };
};
inline constexpr auto LargerOfPrestige = ByPrestige(Larger);

// For values that can't be compared
inline constexpr auto OfLongerPlayed = [](auto& own, const auto& other, const MergeTerms& terms)
{
    if (terms.isPlayedLonger)
        own = other;
};
inline constexpr auto LargerOfLongerPlayed = [](auto& own, const auto& other, const MergeTerms& terms)
{
    if (terms.isPlayedLonger)
        Larger(own, other, terms);
};
inline constexpr auto OfLeader = [](auto& own, const auto& other, const MergeTerms& terms)
{
    if (terms.IsOtherAhead())
        own = other;
};

// For records with a list of fields: each field by its own rule
inline constexpr auto ByField = [](auto& own, const auto& other, const MergeTerms& terms)
{ ForEachPlace(own, other, [&terms](auto& value, const auto& its) { MergeFields(value, its, terms); }); };

// For lists with a Merge function of their own
inline constexpr auto Joined = [](auto& own, const auto& other, const MergeTerms& terms) { own.Merge(other, terms); };

// For vectors of records with a key. Missing records are added; the rule merges those that both copies have.
template <typename Entry, typename Key, typename Rule = decltype(ByField)>
constexpr auto UnitedBy(Key Entry::*key, Rule rule = ByField)
{
    return [key, rule](std::vector<Entry>& own, const std::vector<Entry>& others, const MergeTerms& terms)
    {
        for (const Entry& other : others)
        {
            const auto known =
                std::find_if(own.begin(), own.end(), [&](const Entry& entry) { return entry.*key == other.*key; });
            if (known == own.end())
                own.push_back(other);
            else
                rule(*known, other, terms);
        }
    };
}
}
}

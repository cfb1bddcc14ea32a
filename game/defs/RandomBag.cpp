#include "game/defs/RandomBag.h"

namespace Tavrel
{
bool HasSameEntries(const SavedBag& a, const SavedBag& b)
{
    return std::is_permutation(a.begin(), a.end(), b.begin(), b.end(),
                               [](const SavedBagEntry& x, const SavedBagEntry& y) { return x.name == y.name; });
}
}

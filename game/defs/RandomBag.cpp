/*
 * Binds the saved entries of a random bag to JSON and tells whether two saved bags name the same
 * entries.
 */
#include "game/defs/RandomBag.h"

#include "game/defs/JsonSerializer.h"

namespace Tavrel
{
void SavedBagEntry::Bind(JsonSerializer& json)
{
    json.Field("id", name);
    json.Field("start_weight", startWeight);
    json.Field("weight", weight);
    json.Field("selected", wasPicked);
    json.Field("first_time_selected", wasPickedInPass);
}

bool HasSameEntries(const SavedBag& a, const SavedBag& b)
{
    // Weights and flags don't count, but repeated names do: A, A, B differs from A, B, B.
    return std::is_permutation(a.begin(), a.end(), b.begin(), b.end(),
                               [](const SavedBagEntry& x, const SavedBagEntry& y) { return x.name == y.name; });
}
}

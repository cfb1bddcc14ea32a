/*
 * Finds random bags by type and id together, with a linear search. Find returns a copy and leaves
 * the list alone, while Get adds an empty bag when there is none.
 */
#include "game/profile/parts/SavedBags.h"

namespace Tavrel
{
void SavedBags::NamedBag::Bind(JsonSerializer& json)
{
    json.Field("type", type);
    json.Field("id", id);
    json.List("elements", elements);
}

void SavedBags::ListFields(ProfileFields<SavedBags>& fields)
{
    fields.Add("random_bags", &SavedBags::bags, Merge::Local);
}

SavedBag SavedBags::Find(const AsciiString& type, const AsciiString& id) const
{
    for (const NamedBag& bag : bags)
        if (bag.type == type && bag.id == id)
            return bag.elements;
    return {};
}

SavedBag& SavedBags::Get(const AsciiString& type, const AsciiString& id)
{
    for (NamedBag& bag : bags)
        if (bag.type == type && bag.id == id)
            return bag.elements;
    // The reference is good only until another bag is added or Clear is called.
    return bags.emplace_back(NamedBag{type, id, {}}).elements;
}
}

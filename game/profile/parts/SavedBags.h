#pragma once

#include "game/defs/RandomBag.h"
#include "game/profile/parts/ProfileFields.h"

namespace Tavrel
{
// Random bags of the gameplay that continue from run to run.
class SavedBags
{
public:
    void ListFields(ProfileFields<SavedBags>& fields);

    SavedBag& Get(const AsciiString& type, const AsciiString& id);
    SavedBag Find(const AsciiString& type, const AsciiString& id) const; // empty if there is none
    void Clear() { bags.clear(); }

private:
    struct NamedBag
    {
        void Bind(JsonSerializer& json);

        AsciiString type;
        AsciiString id;
        SavedBag elements;
    };

    std::vector<NamedBag> bags;
};
}

#pragma once

#include "engine/entity/IDString.h"
#include "engine/entity/UIPropertyType.h"

namespace Tavrel
{
// The part of a property that is the same in all instances of a class. Derived classes share their bases' declarations.
struct PropertyDeclaration
{
    PropertyId name;
    UIPropertyType type = UIPropertyType::Invalid;
    ptrdiff_t offset = 0; // from the entity's property map to the property, in bytes

    bool operator==(const PropertyDeclaration&) const = default;
};

class PropertyDeclarations
{
public:
    // Properties that were added to a single entity use the number of their type instead.
    static constexpr uint16_t FirstDeclared = 16;

    static const PropertyDeclaration& Get(uint16_t number) { return table[number]; }
    static uint16_t FindOrAdd(const PropertyDeclaration& declaration);

private:
    static constexpr uint16_t MaxDeclarations = 16384; // the program needs a few thousand

    static PropertyDeclaration table[MaxDeclarations]; // never reallocated, so any thread can read it
    static uint16_t count;
};
}

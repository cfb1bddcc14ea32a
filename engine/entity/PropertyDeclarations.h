#pragma once

#include "engine/entity/IDString.h"
#include "engine/entity/UIPropertyType.h"

namespace Tavrel
{
// What a property of a class has in common in all instances. Derived classes share the declarations of their bases.
struct PropertyDeclaration
{
    PropertyId name;
    UIPropertyType type = UIPropertyType::Invalid;
    ptrdiff_t offset = 0; // from the entity's property map to the property

    bool operator==(const PropertyDeclaration&) const = default;
};

class PropertyDeclarations
{
public:
    // Properties that an entity has besides those of its class have the number of their type.
    static constexpr uint16_t FirstDeclared = 16;

    static const PropertyDeclaration& Get(uint16_t number) { return table[number]; }
    static uint16_t FindOrAdd(const PropertyDeclaration& declaration);

private:
    static constexpr uint16_t MostDeclarations = 16384; // all classes of the program have some thousand

    static PropertyDeclaration table[MostDeclarations]; // its items never move, so that any thread may read
    static uint16_t count;
};
}

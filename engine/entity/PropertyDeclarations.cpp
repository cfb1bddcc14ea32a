/*
 * Gives each distinct combination of name, type and offset one 16-bit number. The first call of
 * FindOrAdd reserves the numbers below FirstDeclared for plain types. Each call then returns a
 * known number or appends an entry, under one lock.
 */
#include "engine/entity/PropertyDeclarations.h"

#include "engine/core/Log.h"
#include "engine/core/Mutex.h"

#include <cstdlib>

namespace Tavrel
{
constinit PropertyDeclaration PropertyDeclarations::table[MaxDeclarations];
constinit uint16_t PropertyDeclarations::count = 0;

uint16_t PropertyDeclarations::FindOrAdd(const PropertyDeclaration& declaration)
{
    static Mutex& lock = *new Mutex;
    const MutexLock guard(lock);
    if (count == 0)
        for (count = 1; count < FirstDeclared; ++count)
            table[count].type = UIPropertyType(count);
    static auto& numbers = *new std::unordered_multimap<PropertyId, uint16_t>;
    // Classes may share a name but differ in type or offset, so each entry with that name is
    // compared in full.
    const auto [first, last] = numbers.equal_range(declaration.name);
    for (auto known = first; known != last; ++known)
        if (table[known->second] == declaration)
            return known->second;
    if (count == MaxDeclarations)
    {
        Log("The program declares more than {0} properties", MaxDeclarations);
        std::abort();
    }
    table[count] = declaration;
    numbers.emplace(declaration.name, count);
    return count++;
}
}

/*
 * Links a project's SKU definitions into fallback chains and holds the current and primary one.
 * Use keeps pointers into the caller's vector, resolves names through Find and then cuts circles,
 * so that every chain ends. Before Use and after Reset, only the built-in default can be found.
 */
#include "engine/entity/SkuDefinition.h"

#include "engine/core/Log.h"

namespace Tavrel
{
namespace
{
bool HasCircle(const SkuDefinition& start, size_t count)
{
    const SkuDefinition* sku = &start;
    // A chain without a circle passes each definition at most once and then the default, so it
    // ends within count + 1 steps. With two definitions, A to B to default to null takes three.
    for (size_t step = 0; sku && step <= count; ++step)
        sku = sku->fallbackDefinition;
    return sku != nullptr;
}
}

Skus& Skus::GetInstance()
{
    static Skus& skus = *new Skus;
    return skus;
}

void Skus::Use(std::vector<SkuDefinition>& newDefinitions, const AsciiString& currentName,
               const AsciiString& primaryName)
{
    definitions = &newDefinitions;
    uint32_t index = 0;
    for (SkuDefinition& sku : newDefinitions)
    {
        sku.index = index++;
        sku.fallbackDefinition = Find(sku.fallback);
    }
    // Needs all links to be set. Cutting one link opens a circle for the others: once A falls back
    // to the default, B can still fall back to A.
    for (SkuDefinition& sku : newDefinitions)
        if (HasCircle(sku, newDefinitions.size()))
        {
            Log("SKU \"{0}\": its fallbacks lead in a circle; it falls back to \"~default\"", sku.name);
            sku.fallbackDefinition = &defaultSku;
        }

    const auto findOrDefault = [this](const AsciiString& name)
    {
        const SkuDefinition* sku = Find(name);
        return sku ? sku : &defaultSku;
    };
    current = findOrDefault(currentName);
    primary = findOrDefault(primaryName);
}

void Skus::Reset()
{
    definitions = nullptr;
    current = primary = &defaultSku;
}

const SkuDefinition* Skus::Find(const AsciiString& name) const
{
    if (name.EqualsNoCase(defaultSku.name))
        return &defaultSku;
    if (definitions)
        for (const SkuDefinition& sku : *definitions)
            if (sku.name.EqualsNoCase(name))
                return &sku;
    return nullptr;
}
}

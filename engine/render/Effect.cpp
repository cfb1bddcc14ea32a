/*
 * Collects the properties of an effect and tells whether all of them travel in the vertices, which
 * also holds for an effect without properties.
 */
#include "engine/render/Effect.h"

#include <algorithm>

namespace Tavrel
{
void Effect::Declare(EffectProperty property) { properties.push_back(std::move(property)); }

bool Effect::HasOnlyVertexValues() const
{
    return std::all_of(properties.begin(), properties.end(),
                       [](const EffectProperty& property)
                       { return property.vertexComponent != EffectProperty::NoComponent; });
}
}

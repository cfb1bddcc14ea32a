/*
 * Gives each property of an effect a place in the array of its type, and finds it again by name.
 * The constructor reserves the elements first and then sorts the entries, because Find uses a
 * binary search. A name that the parent already knows gets no entry here, so a lookup falls
 * through to the parent's entry and its values.
 */
#include "engine/render/EffectPropertyLayout.h"

#include <algorithm>

namespace Tavrel
{
int ValueBuffer::Add(ShaderParameterType type, int count)
{
    const auto extend = [count](auto& array)
    {
        array.resize(array.size() + size_t(count));
        // The size after growing, less the count, is the old size: 3 floats extended by 4 make 7,
        // and the result is 3.
        return int(array.size()) - count;
    };
    switch (type)
    {
    case ShaderParameterType::Float: return extend(GetArray<float>());
    case ShaderParameterType::Matrix: return extend(GetArray<Matrix44>());
    case ShaderParameterType::Float2: return extend(GetArray<Vector2>());
    case ShaderParameterType::Float3: return extend(GetArray<Vector3>());
    case ShaderParameterType::Float4: return extend(GetArray<Vector4>());
    case ShaderParameterType::Texture: return extend(GetArray<SmartPtr<Texture2D>>());
    }
    return 0;
}

EffectPropertyLayout::EffectPropertyLayout(std::span<const EffectProperty> properties,
                                           SmartPtr<EffectPropertyLayout> parentLayout)
    : parent(std::move(parentLayout))
{
    // Entries point to this object's own buffer, so they must not be used after the layout is
    // gone.
    for (const EffectProperty& property : properties)
        if (!parent || !parent->Find(property.name))
            entries.push_back({property, &values, values.Add(property.type, std::max(property.count, 1))});
    std::sort(entries.begin(), entries.end(),
              [](const Entry& a, const Entry& b) { return a.property.name.View() < b.property.name.View(); });
}

const EffectPropertyLayout::Entry* EffectPropertyLayout::Find(std::string_view name) const
{
    const auto found =
        std::lower_bound(entries.begin(), entries.end(), name,
                         [](const Entry& entry, std::string_view n) { return entry.property.name.View() < n; });
    if (found != entries.end() && found->property.name.View() == name)
        return &*found;
    return parent ? parent->Find(name) : nullptr;
}
}

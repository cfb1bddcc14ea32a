#pragma once

#include "engine/core/Matrix44.h"
#include "engine/render/Effect.h"
#include "engine/render/Texture2D.h"

#include <tuple>

namespace Tavrel
{
// Values of all types that effects have, in one array for each type
class ValueBuffer
{
public:
    template <typename T>
    std::vector<T>& GetArray()
    {
        return std::get<std::vector<T>>(arrays);
    }

    template <typename T>
    const T& Value(int index) const // zero beyond the end
    {
        static const T dummyInstance{};
        const std::vector<T>& array = std::get<std::vector<T>>(arrays);
        return index >= 0 && size_t(index) < array.size() ? array[size_t(index)] : dummyInstance;
    }

    int Add(ShaderParameterType type, int count); // the index of the first new value

private:
    std::tuple<std::vector<float>, std::vector<Matrix44>, std::vector<Vector2>, std::vector<Vector3>,
               std::vector<Vector4>, std::vector<SmartPtr<Texture2D>>>
        arrays;
};

// Where the values of a list of properties are stored. Properties of the parent are shared.
class EffectPropertyLayout : public RefCountedBase
{
public:
    struct Entry
    {
        EffectProperty property;
        ValueBuffer* values;
        int firstIndex;
    };

    explicit EffectPropertyLayout(std::span<const EffectProperty> properties,
                                  SmartPtr<EffectPropertyLayout> parentLayout = nullptr);

    const Entry* Find(std::string_view name) const; // also searches the parents; null if nobody has it
    const std::vector<Entry>& GetEntries() const { return entries; }

private:
    SmartPtr<EffectPropertyLayout> parent;
    ValueBuffer values;
    std::vector<Entry> entries; // in alphabetical order
};
}

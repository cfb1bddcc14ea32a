/*
 * Stores values by property name and type, and offers them to the renderer. Set writes into the
 * layout's buffer, and the drawing methods read from there each time, so a new value shows at the
 * next write.
 */
#pragma once

#include "engine/core/Vertex.h"
#include "engine/render/EffectPropertyLayout.h"
#include "platform/gpu/RenderEncoder.h"

namespace Tavrel
{
// One user's values for an effect
class EffectPropertyValues : public RefCountedBase
{
public:
    explicit EffectPropertyValues(SmartPtr<Effect> usedEffect);

    const Effect& GetEffect() const { return *effect; }

    template <typename T>
    bool Set(std::string_view name, const T& value) // false if the effect has no such property of this type
    {
        const EffectPropertyLayout::Entry* entry = layout->Find(name);
        // The type must match because the index is valid only in the array of the property's own
        // type.
        if (!entry || entry->property.type != TypeOf<T>())
            return false;
        // The layout has reserved this element. Only the first one is written, whatever the
        // property's count.
        entry->values->GetArray<T>()[size_t(entry->firstIndex)] = value;
        return true;
    }

    // For drawing
    bool CanShareDrawWith(const EffectPropertyValues& other) const;
    void WriteTo(std::span<Vertex> vertices) const;
    void WriteTo(UniformBlock& uniforms) const;
    void BindTextures(Gpu::RenderEncoder& encoder, const std::shared_ptr<Gpu::Texture>& diffuse) const;

private:
    // A parameter of the shader and the property of the same name
    struct Binding
    {
        const ShaderParameter* parameter;
        const EffectPropertyLayout::Entry* entry;
    };

    // Types not named here map to Texture. For one without an array in ValueBuffer, such as int,
    // Set doesn't compile.
    template <typename T>
    static constexpr ShaderParameterType TypeOf()
    {
        if constexpr (std::is_same_v<T, float>)
            return ShaderParameterType::Float;
        else if constexpr (std::is_same_v<T, Matrix44>)
            return ShaderParameterType::Matrix;
        else if constexpr (std::is_same_v<T, Vector2>)
            return ShaderParameterType::Float2;
        else if constexpr (std::is_same_v<T, Vector3>)
            return ShaderParameterType::Float3;
        else if constexpr (std::is_same_v<T, Vector4>)
            return ShaderParameterType::Float4;
        else
            return ShaderParameterType::Texture;
    }

    // Must stay before `layout`, which the constructor builds from it: members are initialised in
    // the order of declaration.
    SmartPtr<Effect> effect;
    SmartPtr<EffectPropertyLayout> layout;
    std::vector<Binding> bindings;
};
}

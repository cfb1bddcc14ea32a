/*
 * Keeps one user's values for an effect and hands them to drawing by three routes: floats into
 * vertex normals, values into shader uniforms, and textures into the encoder's slots. The
 * constructor pairs shader parameters with properties by name once, so that writing uniforms only
 * walks the pairs.
 */
#include "engine/render/EffectPropertyValues.h"

#include "engine/render/IRenderer.h"

namespace Tavrel
{
EffectPropertyValues::EffectPropertyValues(SmartPtr<Effect> usedEffect)
    : effect(std::move(usedEffect)), layout(MakeSmart<EffectPropertyLayout>(effect->GetProperties()))
{
    // The pairs hold pointers, so the shader's parameters and the layout's entries must stay in
    // place while this object lives. Properties declared on the effect after this point are not
    // included.
    for (const ShaderParameter& parameter : effect->GetShader().GetParameters())
        if (const EffectPropertyLayout::Entry* entry = layout->Find(parameter.name))
            bindings.push_back({&parameter, entry});
}

bool EffectPropertyValues::CanShareDrawWith(const EffectPropertyValues& other) const
{
    // Uniforms are the same for a whole draw, so different users can share one only if their
    // values are all in the vertices.
    return this == &other || (effect == other.effect && effect->HasOnlyVertexValues());
}

void EffectPropertyValues::WriteTo(std::span<Vertex> vertices) const
{
    for (const EffectPropertyLayout::Entry& entry : layout->GetEntries())
    {
        const int component = entry.property.vertexComponent;
        // A component outside 0 to 2 would miss the normal's three elements, and only a float fits
        // into one.
        if (component < 0 || component > 2 || entry.property.type != ShaderParameterType::Float)
            continue;
        const float value = entry.values->Value<float>(entry.firstIndex);
        for (Vertex& vertex : vertices)
            vertex.normal[component] = value;
    }
}

void EffectPropertyValues::WriteTo(UniformBlock& uniforms) const
{
    for (const Binding& binding : bindings)
    {
        const Uniform* uniform = uniforms.Find(binding.parameter->name);
        // The index counts within the array of the property's type, so reading it as another type
        // would fetch an unrelated value.
        if (!uniform || binding.entry->property.type != binding.parameter->type)
            continue;
        const ValueBuffer& values = *binding.entry->values;
        const int index = binding.entry->firstIndex;
        switch (binding.parameter->type)
        {
        case ShaderParameterType::Float: uniforms.Set(*uniform, values.Value<float>(index)); break;
        case ShaderParameterType::Matrix: uniforms.Set(*uniform, values.Value<Matrix44>(index)); break;
        case ShaderParameterType::Float2: uniforms.Set(*uniform, values.Value<Vector2>(index)); break;
        case ShaderParameterType::Float3: uniforms.Set(*uniform, values.Value<Vector3>(index)); break;
        case ShaderParameterType::Float4:
            if (binding.parameter->name != "displaycolour") // the renderer sets it
                uniforms.Set(*uniform, values.Value<Vector4>(index));
            break;
        case ShaderParameterType::Texture: break;
        }
    }
}

void EffectPropertyValues::BindTextures(Gpu::RenderEncoder& encoder, const std::shared_ptr<Gpu::Texture>& diffuse) const
{
    for (const TextureSlot& slot : effect->GetShader().GetProgram()->GetTextureSlots())
    {
        const EffectPropertyLayout::Entry* entry = layout->Find(slot.name);
        // Slots without a texture property get the caller's diffuse texture, as does "DiffuseMap"
        // even if the effect declares it. A declared texture that isn't set binds null.
        if (slot.name == "DiffuseMap" || !entry || entry->property.type != ShaderParameterType::Texture)
        {
            encoder.SetFragmentTexture(diffuse, slot.index);
            continue;
        }
        const SmartPtr<Texture2D>& texture = entry->values->Value<SmartPtr<Texture2D>>(entry->firstIndex);
        encoder.SetFragmentTexture(texture ? texture->GetGpuTexture() : nullptr, slot.index);
    }
}
}
